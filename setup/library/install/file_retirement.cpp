#include "setup/library/install/file_retirement.h"

#include "platform/base/files.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"
#include "setup/library/machine.h"
#include "setup/library/registry/keys.h"

namespace setup {
namespace {

/// The first that gives a free name is taken.
constexpr std::string_view kOldFileMarks = "!0123456789";

/// A file in use can only move within its drive. Outside the client's folders it does not keep them from going.
std::string AsideFolder(const std::string& path)
{
    const std::string clientPath = ClientPath();
    if (clientPath.empty() || base::EqualsNoCase(clientPath, HomeDirectory()))
        return base::FolderOf(path);

    const std::string drive = path.substr(0, 2);
    const std::string temp = base::ReadEnvironment("tmp").value_or(base::ReadEnvironment("TEMP").value_or(""));
    if (base::StartsWithNoCase(temp, drive) && base::FolderExists(temp))
        return temp;
    const std::string ownTemp = base::JoinPath(clientPath, "TEMP");
    return base::CreateFolders(ownTemp) ? ownTemp : drive + "\\";
}

bool MoveAside(const std::string& path, const std::string& folder)
{
    for (const char mark : kOldFileMarks) {
        const std::string aside = base::JoinPath(folder, base::FileNameOf(MarkedName(path, mark)));
        if (MoveFileExA(path.c_str(), aside.c_str(), 0)) {
            MoveFileExA(aside.c_str(), nullptr, MOVEFILE_DELAY_UNTIL_REBOOT);
            return true;
        }
    }
    return false;
}

} // namespace

std::string MarkedName(const std::string& path, char mark)
{
    constexpr size_t kMarkedCharacter = 3;
    const size_t dot = path.find_last_of(".\\/");
    if (dot == std::string::npos || path[dot] != '.')
        return path + '.' + mark;
    std::string marked = path;
    return dot + kMarkedCharacter < marked.size() ? marked.replace(dot + kMarkedCharacter, 1, 1, mark) : marked + mark;
}

bool RetireFile(const std::string& path)
{
    if (!base::FileExists(path))
        return false;
    if (DeleteFileA(path.c_str()) || MoveAside(path, AsideFolder(path)) || MoveAside(path, base::FolderOf(path)))
        return true;
    MoveFileExA(path.c_str(), nullptr, MOVEFILE_DELAY_UNTIL_REBOOT);
    return false;
}

bool IsLeaving(const std::string& path)
{
    base::RegistryKey::Value pending;
    OpenMachineKey("SYSTEM\\CurrentControlSet\\Control\\Session Manager").Read("PendingFileRenameOperations", pending);
    // Pairs of a source and a target, which is empty for a deletion.
    const std::string operations(pending.data.begin(), pending.data.end());
    const std::string deletion = "\\??\\" + path + std::string(2, '\0');
    return base::ToUpper(operations).find(base::ToUpper(deletion)) != std::string::npos;
}

bool IsSharedWithServer(const std::string& path)
{
    return base::ToUpper(path).find("ORXAPI") != std::string::npos && IsOldServerMachine();
}

} // namespace setup

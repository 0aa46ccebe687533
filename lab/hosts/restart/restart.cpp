/*
 * Carries out the file operations that were put off until a restart, in their stored order, and
 * then clears the list. A failed move or deletion does not stop the ones after it.
 */
#include "lab/hosts/restart/restart.h"

#include "platform/base/registry.h"
#include "platform/base/strings.h"

namespace lab {
namespace {

constexpr char kPendingValue[] = "PendingFileRenameOperations";

std::string DosPath(std::string_view path)
{
    constexpr std::string_view kPrefix = "\\??\\";
    return std::string(path.substr(path.find(kPrefix) + kPrefix.size()));
}

} // namespace

void SimulateRestart()
{
    const auto key =
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SYSTEM\\CurrentControlSet\\Control\\Session Manager");
    // Read as raw bytes because an empty string here is a target, not the end of the list.
    const auto bytes = key.ReadBinary(kPendingValue).value_or(std::vector<uint8_t>());
    const std::string block(bytes.begin(), bytes.end());

    // Pairs of a source and a target. An empty target deletes, and one that starts with "!" may replace a file.
    const auto paths = base::Split(block, '\0');
    // An empty source marks the end.
    for (size_t index = 0; index + 1 < paths.size() && !paths[index].empty(); index += 2) {
        const std::string source = DosPath(paths[index]);
        const std::string_view target = paths[index + 1];
        // DeleteFileA fails on a folder, so RemoveDirectoryA is tried next; it removes only an
        // empty one.
        if (!target.empty())
            MoveFileExA(source.c_str(), DosPath(target).c_str(),
                        target.starts_with('!') ? MOVEFILE_REPLACE_EXISTING : 0);
        else if (!DeleteFileA(source.c_str()))
            RemoveDirectoryA(source.c_str());
    }
    key.DeleteValue(kPendingValue);
}

} // namespace lab

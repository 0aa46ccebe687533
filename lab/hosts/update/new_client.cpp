// REVTHUNK16. It installs all of a source's files side by side in the client's folder.
#include "lab/hosts/update/partner.h"
#include "platform/base/profile_file.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

#include <winver.h>

namespace lab {
namespace {

using base::JoinPath;
using update::FilesIn;
using update::TemporaryFolder;

// It lies inside the temporary folder, which therefore cannot be removed before it.
std::string BackupFolder()
{
    return JoinPath(TemporaryFolder(), "backup");
}

/// As Windows reads it.
std::string VersionOf(const std::string& path)
{
    // The size is 0 for a file that is absent or has no version, and the next call then fails,
    // giving "none". The block found later points into this buffer.
    std::vector<uint8_t> resource(GetFileVersionInfoSizeA(path.c_str(), nullptr));
    VS_FIXEDFILEINFO* block;
    UINT size;
    if (!GetFileVersionInfoA(path.c_str(), 0, resource.size(), resource.data()) ||
        !VerQueryValueA(resource.data(), "\\", reinterpret_cast<void**>(&block), &size))
        return "none";
    // Each DWORD holds two parts: 0x0004000A gives "4.10".
    return base::Format("%u.%u.%u.%u", HIWORD(block->dwFileVersionMS), LOWORD(block->dwFileVersionMS),
                        HIWORD(block->dwFileVersionLS), LOWORD(block->dwFileVersionLS));
}

BOOL WINAPI CopyOrvexFiles(const char* source, DWORD installedRevision, BOOL isUpgrade)
{
    if (!BeginStep("copy", base::Format("%s %s %lu", source, isUpgrade ? "above" : "below", installedRevision)))
        return FALSE;
    base::CreateFolders(TemporaryFolder());
    // The three folders are flattened into one, so a later file replaces an earlier one of the
    // same name. The first failed copy ends the step and leaves the files copied so far.
    for (const char* part : {"WINDOWS", "WINDOWS\\HLPFILES", "WINDOWS\\MESSAGES"}) {
        const std::string folder = JoinPath(source, part);
        for (const update::ListedFile& file : FilesIn(folder)) {
            if (!CopyFileA(JoinPath(folder, file.name).c_str(), JoinPath(TemporaryFolder(), file.name).c_str(), FALSE))
                return FALSE;
        }
    }
    return TRUE;
}

update::SegmentedPointer WINAPI CompareFileList(FileList oldFiles)
{
    if (!BeginStep("compare"))
        return {};
    // Obsolete is an old file whose name the temporary folder lacks, so CopyOrvexFiles must have
    // run before. Names suffice, because MakeFileList adds the client's folder to each.
    std::vector<std::string> obsolete;
    for (const std::string& path : PathsIn(oldFiles)) {
        if (const std::string name = base::FileNameOf(path); !base::FileExists(JoinPath(TemporaryFolder(), name)))
            obsolete.push_back(name);
    }
    return MakeFileList(obsolete);
}

BOOL WINAPI InstallNewClient()
{
    constexpr char kSample[] = "ORXAPI32.DLL";
    if (!BeginStep("install", VersionOf(JoinPath(TemporaryFolder(), kSample)) + " from " +
                                  VersionOf(JoinPath(BackupFolder(), kSample))))
        return FALSE;
    // The revision comes from the new files' own INI file, and 0 stands in when it has none. The
    // registry call returns 0 for success, hence the comparison.
    const int revision = base::ProfileFile(JoinPath(TemporaryFolder(), kRevisionFile)).Number("Client", "Revision", 0);
    return base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar").WriteDword("Version", revision) == 0;
}

/// A file in use is replaced at the restart.
bool Replace(const std::string& source, const std::string& destination)
{
    // The spare copy lies beside its destination because a move delayed until the restart cannot
    // cross volumes.
    const std::string waiting = destination + ".new";
    return CopyFileA(source.c_str(), destination.c_str(), FALSE) ||
           (CopyFileA(source.c_str(), waiting.c_str(), FALSE) &&
            MoveFileExA(waiting.c_str(), destination.c_str(), MOVEFILE_DELAY_UNTIL_REBOOT | MOVEFILE_REPLACE_EXISTING));
}

BOOL WINAPI CopyFilesFromTmpToDest(BOOL)
{
    if (!BeginStep("replace"))
        return FALSE;
    // The files come from the backup folder, not from the temporary folder above it that
    // CopyOrvexFiles fills.
    for (const update::ListedFile& file : FilesIn(BackupFolder())) {
        // The thunk's halves serve only the update, and the C runtime stays Wine's.
        const bool belongs =
            !base::StartsWithNoCase(file.name, "REVTHUNK") && !base::EqualsNoCase(file.name, "MSVCRT.DLL");
        if (belongs && !Replace(JoinPath(BackupFolder(), file.name), InClientFolder(file.name)))
            return FALSE;
    }
    return TRUE;
}

BOOL WINAPI DeleteFiles(FileList files)
{
    if (!BeginStep("delete"))
        return FALSE;
    // Results are ignored, so a file that is already gone does not fail the step.
    for (const std::string& path : PathsIn(files))
        DeleteFileA(path.c_str());
    return TRUE;
}

BOOL WINAPI IniToReg()
{
    if (!BeginStep("restore"))
        return FALSE;
    // Reads back what RegToIni saved. It must run after RemoveOldClient, which deletes the key,
    // and before CleanUp, which deletes the INI file.
    const base::ProfileFile saved(InClientFolder(kSettingsFile));
    const auto key = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, kSettingsKey);
    for (const std::string& name : saved.Keys("Client"))
        key.WriteString(name.c_str(), saved.Text("Client", name));
    return TRUE;
}

BOOL WINAPI CleanUp()
{
    // The inner folder goes first, since RemoveDirectoryA removes only an empty one. The step is
    // recorded last, so the folders are cleared even when it is told to fail.
    for (const std::string& folder : {BackupFolder(), TemporaryFolder()}) {
        for (const update::ListedFile& file : FilesIn(folder))
            DeleteFileA(JoinPath(folder, file.name).c_str());
        RemoveDirectoryA(folder.c_str());
    }
    DeleteFileA(InClientFolder(kSettingsFile).c_str());
    return BeginStep("clean");
}

// Initialized by position, so the order must match the structure's members and not the order of
// definition above.
update::NewClientPartner g_functions{CopyOrvexFiles,   CompareFileList, DeleteFiles, CopyFilesFromTmpToDest,
                                     InstallNewClient, IniToReg,        CleanUp};

} // namespace

extern "C" {
update::ThunkData thk_ThunkData16{sizeof g_functions, &g_functions};
}

} // namespace lab

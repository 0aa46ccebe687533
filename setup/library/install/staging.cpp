#include "orvex/setup.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/trace.h"
#include "setup/library/dialogs/busy_dialog.h"
#include "setup/library/install/file_retirement.h"
#include "setup/library/install/install_set.h"
#include "setup/library/registry/keys.h"
#include "setup/library/resources/resource_ids.h"

#include <algorithm>

namespace setup {
namespace {

using base::JoinPath;

struct StagedFile {
    const char* name;
    bool isRequired;
};

/// What setup needs once the first disk, or the network, is gone. Each lies beside the program or in the folder of
/// setup's location.
constexpr StagedFile kStagedFiles[] = {
    {"guisetup.exe", true}, {"guisetupr.dll", true}, {"orxcmn.dll", true}, {"orxcli.dll", true},
    {"orxclir.dll", true},  {"orvex.ini", false},    {"setup.ini", true},  {"setup.dsc", false},
    {"language.ini", true}, {"orxsetup.hlp", false},
};

std::string StagingFolder()
{
    return JoinPath(ClientPath(), "Setup");
}

bool CopyInto(const std::string& folder, const std::string& relativePath)
{
    const std::string source = ".\\" + relativePath;
    const std::string copy = JoinPath(folder, relativePath);
    const BOOL isCopied = CopyFileA(source.c_str(), copy.c_str(), FALSE);
    base::Trace("Copy from %s to %s, status %d\n", source.c_str(), copy.c_str(), isCopied);
    if (isCopied)
        SetFileAttributesA(copy.c_str(), FILE_ATTRIBUTE_ARCHIVE);
    return isCopied;
}

bool StageFiles()
{
    const std::string folder = StagingFolder();
    const std::string location = SetupLocation();
    base::CreateFolders(JoinPath(folder, location));
    const bool isComplete = std::ranges::all_of(kStagedFiles, [&](const StagedFile& file) {
        return CopyInto(folder, file.name) || CopyInto(folder, JoinPath(location, file.name)) || !file.isRequired;
    });
    if (isComplete) {
        SetSetupValue("SetupPath", folder);
        SetSetupValue("IniPath", folder);
    }
    return isComplete;
}

void RemoveStagedFiles()
{
    const std::string folder = StagingFolder();
    const std::string locationFolder = JoinPath(folder, SetupLocation());
    for (const StagedFile& file : kStagedFiles) {
        if (!RetireFile(JoinPath(folder, file.name)))
            RetireFile(JoinPath(locationFolder, file.name));
    }
    // The copy that is running leaves its files here until the restart.
    for (const std::string& emptied : {locationFolder, folder}) {
        if (!RemoveDirectoryA(emptied.c_str()) && base::FolderExists(emptied))
            MoveFileExA(emptied.c_str(), nullptr, MOVEFILE_DELAY_UNTIL_REBOOT);
    }
}

} // namespace
} // namespace setup

using namespace setup;

BOOL WINAPI VevSetupInstallBegin(HWND owner, BOOL force, BOOL* copied)
{
    return base::Guarded(false, [&] {
        SetSetupValue("IniPath", SetupValue("SourcePath"));
        const bool needsCopy = force || DiskCount(CurrentSetupIni()) != 1;
        if (copied)
            *copied = needsCopy;
        return !needsCopy || (!InstallPath().empty() && WorkBehindNotice(IDD_STAGING, owner, StageFiles));
    });
}

BOOL WINAPI VevSetupInstallCleanup()
{
    base::Guarded([] {
        if (!ClientPath().empty())
            RemoveStagedFiles();
        DeleteMachineKey(kSetupKey);
    });
    return TRUE;
}

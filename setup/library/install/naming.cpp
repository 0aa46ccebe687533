#include "orvex/setup.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"
#include "setup/library/install/file_retirement.h"
#include "setup/library/install/install_list.h"
#include "setup/library/install/install_set.h"
#include "setup/library/registry/keys.h"
#include "setup/library/registry/shared_lists.h"

namespace setup {
namespace {

constexpr size_t kLongestPatchName = 15;

bool PutInPlace(const VEV_INSTALL_ITEM& file)
{
    // Without a replacement the installed file is the best there is.
    if (!base::FileExists(file.temporary))
        return false;
    const auto move = [&](DWORD flags) { return MoveFileExA(file.temporary.c_str(), file.destination.c_str(), flags); };
    const bool canStay = !IsLeaving(file.destination);
    return (canStay && (move(0) || (RetireFile(file.destination) && move(0)))) ||
           move(MOVEFILE_DELAY_UNTIL_REBOOT | MOVEFILE_REPLACE_EXISTING);
}

void PutFilesInPlace(const InstallList& list)
{
    const std::string patch = CurrentSetupIni().Text("install", "patch").substr(0, kLongestPatchName);
    const auto images = CreateMachineKey(kImagesKey);
    const auto patched = patch.empty() ? base::RegistryKey() : CreateMachineKey(base::JoinPath(kPatchesKey, patch));
    for (const VEV_INSTALL_ITEM& file : list.files) {
        if (!PutInPlace(file) || IsSharedWithServer(file.destination))
            continue;
        images.WriteString(file.destination.c_str(), file.destination);
        patched.WriteString(file.destination.c_str(), file.destination);
    }
}

void RecordFolders(const InstallList& list)
{
    const auto tree = CreateMachineKey(kTreeKey);
    for (const std::string& location : list.locations)
        tree.WriteString(location.c_str(), ResourcePath(location));
    tree.WriteString("RcRoot", ResourcePath());
    // A patch finds the folders of the client that it belongs to.
    Strings folders = list.folders;
    const auto name = [](int number) { return base::Format("Dir%d", number); };
    for (int number = 1; const auto recorded = tree.ReadString(name(number).c_str()); ++number) {
        if (!Contains(folders, *recorded))
            folders.push_back(*recorded);
    }
    int number = 0;
    for (const std::string& folder : DeepestFirst(folders))
        tree.WriteString(name(++number).c_str(), folder);
    tree.WriteString("Home", ClientPath());
}

/// In the form that the server's own removal program reads.
void RecordForServer(const InstallList& list)
{
    constexpr DWORD kNominalSize = 1000000;
    const std::string component = "SOFTWARE\\Tolmar\\Uninstall\\Dirvale Client Workstation";
    CreateMachineKey(component).WriteDword("Size", kNominalSize);
    const auto files = CreateMachineKey(component + "\\Files");
    for (const std::string& path : list.keptForServer)
        files.WriteString(path.c_str(), "75050");
}

/// While this file exists neither setup nor the workstation service runs.
void DemandRestart()
{
    const std::string marker = base::JoinPath(ClientPath(), "boot");
    if (base::WriteWholeFile(marker, ""))
        MoveFileExA(marker.c_str(), nullptr, MOVEFILE_DELAY_UNTIL_REBOOT);
}

void NameFiles()
{
    if (ClientPath().empty())
        return;
    const InstallList& list = TheInstallList();
    // Removing the old client has taken the folders that the copying left empty.
    list.CreateFolders();
    PutFilesInPlace(list);
    RecordFolders(list);
    if (IsOldServerMachine())
        RecordForServer(list);
    DemandRestart();
}

} // namespace
} // namespace setup

BOOL WINAPI VevSetupNameFiles(DWORD)
{
    base::Guarded(setup::NameFiles);
    return TRUE;
}

#include "orvex/setup.h"
#include "platform/base/guarded.h"
#include "setup/library/install/file_retirement.h"
#include "setup/library/install/install_list.h"
#include "setup/library/machine.h"
#include "setup/library/registry/keys.h"

#include <map>

namespace setup {
namespace {

/// Removes the folders that a key's values name, and returns the values of those that stay, by path.
std::map<std::string, std::string> RemoveListedFolders(const base::RegistryKey& key)
{
    std::map<std::string, std::string> staying;
    Strings folders;
    for (const std::string& name : key.ValueNames()) {
        folders.push_back(key.ReadString(name.c_str()).value_or(""));
        staying[folders.back()] = name;
    }
    for (const std::string& folder : DeepestFirst(folders)) {
        if (RemoveDirectoryA(folder.c_str()) || GetLastError() == ERROR_PATH_NOT_FOUND ||
            GetLastError() == ERROR_FILE_NOT_FOUND)
            staying.erase(folder);
    }
    return staying;
}

bool RemoveFiles(bool force)
{
    const auto images = OpenMachineKey(kImagesKey);
    for (const std::string& name : images.ValueNames()) {
        const auto path = images.ReadString(name.c_str());
        if (path && (force || !IsSharedWithServer(*path)))
            RetireFile(*path);
    }
    return static_cast<bool>(images);
}

bool RemoveFolders()
{
    const auto tree = OpenMachineKey(kTreeKey);
    for (const auto& [folder, name] : RemoveListedFolders(tree))
        CreateMachineKey(kTrashKey).WriteString(name.c_str(), folder);
    return static_cast<bool>(tree);
}

bool RemoveInstallation(bool force)
{
    HomeDirectory(); // so that ClientPath still knows it afterwards
    OpenMachineKey(kProductKey, KEY_SET_VALUE).DeleteValue("Home");
    if (!RemoveFiles(force))
        return false;
    DeleteMachineKey(kImagesKey);
    if (!RemoveFolders())
        return false;
    DeleteMachineKey(kTreeKey);
    DeleteMachineTree(kPatchesKey);
    DeleteMachineKey(kInstallationKey);
    return true;
}

bool RemoveTrash()
{
    if (!RemoveListedFolders(OpenMachineKey(kTrashKey)).empty())
        return false;
    DeleteMachineKey(kTrashKey);
    return true;
}

} // namespace
} // namespace setup

BOOL WINAPI VevSetupDeleteFiles(BOOL force)
{
    return base::Guarded(false, [&] { return setup::RemoveInstallation(force); });
}

BOOL WINAPI RemoveTrashList(DWORD)
{
    return base::Guarded(false, setup::RemoveTrash);
}

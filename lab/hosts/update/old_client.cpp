// OLDREVRM16. The installed client is whatever its folder holds, and its settings are the texts of its key.
#include "lab/hosts/update/partner.h"
#include "platform/base/profile_file.h"
#include "platform/base/registry.h"

namespace lab {
namespace {

update::SegmentedPointer WINAPI GetOldFileList()
{
    if (!BeginStep("list"))
        return {};
    std::vector<std::string> names;
    for (const update::ListedFile& file : update::FilesIn(update::ClientFolder()))
        names.push_back(file.name);
    // Left in the list, the saved settings would count as obsolete in CompareFileList, since no
    // new file has that name, and DeleteFiles would remove them before IniToReg reads them.
    std::erase(names, kSettingsFile);
    return MakeFileList(names);
}

BOOL WINAPI RegToIni()
{
    if (!BeginStep("save"))
        return FALSE;
    const auto key = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kSettingsKey);
    for (const std::string& name : key.ValueNames()) {
        // A value that cannot be read as text is left out of the INI file.
        if (const auto text = key.ReadString(name.c_str()))
            base::ProfileFile(InClientFolder(kSettingsFile)).Write("Client", name, *text);
    }
    return TRUE;
}

BOOL WINAPI RemoveOldClient()
{
    // A step told to fail leaves the key in place. RegToIni must have saved the values before.
    return BeginStep("remove") && RegDeleteTreeA(HKEY_LOCAL_MACHINE, kSettingsKey) == ERROR_SUCCESS;
}

update::OldClientPartner g_functions{GetOldFileList, RegToIni, RemoveOldClient};

} // namespace

extern "C" {
update::ThunkData thk_ThunkData16{sizeof g_functions, &g_functions};
}

} // namespace lab

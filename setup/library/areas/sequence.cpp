#include "orvex/setup.h"
#include "setup/library/areas/area.h"
#include "setup/library/install/install_list.h"
#include "setup/library/machine.h"
#include "setup/library/registry/keys.h"
#include "setup/library/saved_settings.h"

namespace setup {
namespace {

struct Area {
    decltype(&VevSetupLocGetConfig) getConfig;
    decltype(&VevSetupLocSetConfig) setConfig;
    bool belongsToServer;

    bool Applies() const { return !belongsToServer || !IsServerMachine(); }
};

/// The areas that follow the locations.
constexpr Area kAreas[] = {
    {VevSetupCommsGetConfig, VevSetupCommsSetConfig, true},
    {VevSetupIfsGetConfig, VevSetupIfsSetConfig, false},
    {VevSetupWsGetConfig, VevSetupWsSetConfig, false},
    {VevSetupCpnGetConfig, VevSetupCpnSetConfig, true},
    {VevSetupFileServiceGetConfig, VevSetupFileServiceSetConfig, false},
};

int LoadAreas(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL* fromIni)
{
    // The locations come first, because they decide which variants of each section are installed.
    if (const int result = VevSetupLocGetConfig(owner, showDialogs, setupMode, fromRegistry, fromIni); result != IDOK)
        return result;
    TheInstallList().AddSection("master");
    for (const Area& area : kAreas) {
        const int result = area.Applies() ? area.getConfig(owner, showDialogs, setupMode, fromRegistry, fromIni) : IDOK;
        if (result != IDOK)
            return result;
    }
    TheInstallList().OfferOptions(owner);
    return IDOK;
}

void DeleteSavedSettings()
{
    if (!HomeDirectory().empty())
        DeleteFileA(GetIniFilePath().c_str());
}

void RecordHome()
{
    if (IsServerMachine())
        OpenMachineKey(kProductKey, KEY_SET_VALUE).DeleteValue("Home");
    else if (const std::string home = ClientPath(); !home.empty())
        CreateMachineKey(kProductKey).WriteString("Home", home);
}

} // namespace

bool IsUpgrade(bool keep)
{
    return keep && !InstallPath().empty();
}

} // namespace setup

using namespace setup;

int WINAPI VevSetupGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL* fromIni)
{
    return base::Guarded(IDCANCEL, [&] {
        const int result = LoadAreas(owner, showDialogs, setupMode, fromRegistry, fromIni);
        DeleteSavedSettings();
        if (result != IDOK)
            CreateMachineKey(kSetupKey).WriteDword("Boot", 0);
        return result;
    });
}

int WINAPI VevSetupSetConfig(BOOL full, BOOL skipBindingReview)
{
    if (skipBindingReview)
        SkipBindingReview();
    base::Guarded(RecordHome);
    VevSetupLocSetConfig(full);
    for (const Area& area : kAreas) {
        if (area.Applies())
            area.setConfig(full);
    }
    return 0;
}

int WINAPI VevSetupQueryConfig()
{
    base::Guarded([] {
        if (HomeDirectory().empty())
            return;
        DeleteSavedSettings();
        const std::string path = GetIniFilePath();
        if (!IsServerMachine())
            SaveTransportSettings(path);
        SaveWorkstationSettings(path);
        if (!IsServerMachine())
            SaveComputerSettings(path);
    });
    return 0;
}

int WINAPI VevSetupUnload(BOOL keep)
{
    if (char home[MAX_PATH]; !VevSetupGetHomeDirectory(home))
        return 0;
    VevSetupLocUnload(keep);
    VevSetupWsUnload(keep);
    if (!IsServerMachine())
        VevSetupCpnUnload(keep);
    VevSetupIfsUnload(keep);
    if (!IsServerMachine())
        VevSetupCommsUnload(keep);
    return 0;
}

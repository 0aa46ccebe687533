#include "setup/configuration/areas.h"

#include "orvex/client_support.h"
#include "orvex/dvda_dialogs.h"
#include "orvex/setup.h"
#include "platform/base/library.h"

namespace configuration {
namespace {

using GetConfig = decltype(VevSetupWsGetConfig);
using SetConfig = decltype(VevSetupWsSetConfig);

void Edit(HWND owner, GetConfig* load, SetConfig* store)
{
    BOOL isFromIni;
    if (load(owner, /*showDialogs*/ TRUE, /*setupMode*/ FALSE, /*fromRegistry*/ TRUE, &isFromIni) == IDOK)
        store(/*full*/ FALSE);
}

/// A server's transport is its own, and so is the library that knows its settings.
void EditTransport(HWND owner)
{
    const base::Library serverLibrary(IsMachineDV4NTServer() ? LoadLibraryA(VEV_SETUP_LIBRARY) : nullptr);
    const auto load = base::FindExport<GetConfig>(serverLibrary.Get(), "VevSetupCommsGetConfig");
    const auto store = base::FindExport<SetConfig>(serverLibrary.Get(), "VevSetupCommsSetConfig");
    if (load && store)
        Edit(owner, load, store);
    else
        Edit(owner, VevSetupCommsGetConfig, VevSetupCommsSetConfig);
}

void ChooseLocation(HWND owner)
{
    BOOL wasChosen;
    VevSetupChooseUserLocation(owner, /*setupMode*/ FALSE, &wasChosen);
}

constexpr Area kAreas[] = {
    {"LoginSetup", [](HWND owner) { Edit(owner, VevSetupWsGetConfig, VevSetupWsSetConfig); }},
    {"CommSetup", EditTransport},
    {"MsgsSetup", [](HWND owner) { SetPopupOptions(owner); }},
    {"DvdaSetup", [](HWND owner) { ConfigureDVDASearch(owner, "Dirvale Directory Assistance Subsets"); }},
    {"CpnSetup", [](HWND owner) { Edit(owner, VevSetupCpnGetConfig, VevSetupCpnSetConfig); }},
    {"LocationSetup", ChooseLocation},
    {"ZDrive", [](HWND owner) { Edit(owner, VevSetupFileServiceGetConfig, VevSetupFileServiceSetConfig); }},
};

} // namespace

std::span<const Area> Areas()
{
    return kAreas;
}

} // namespace configuration

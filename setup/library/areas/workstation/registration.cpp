#include "orvex/setup.h"
#include "orvex/workstation_service.h"
#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "platform/base/trace.h"
#include "setup/library/areas/area.h"
#include "setup/library/areas/workstation/settings.h"
#include "setup/library/desktop/autoexec.h"
#include "setup/library/desktop/program_group.h"
#include "setup/library/machine.h"
#include "setup/library/registry/keys.h"
#include "setup/library/registry/services.h"
#include "setup/library/registry/shared_lists.h"

namespace setup {
namespace {

using base::JoinPath;

constexpr char kPrintProvidersKey[] = "SYSTEM\\CurrentControlSet\\Control\\Print\\Providers";
constexpr char kNetworkOrderKey[] = "SYSTEM\\CurrentControlSet\\Control\\NetworkProvider\\Order";
constexpr char kNameSpaceOrderKey[] = "SYSTEM\\CurrentControlSet\\Control\\ServiceProvider\\Order";
constexpr char kSecurityKey[] = "SYSTEM\\CurrentControlSet\\Control\\Lsa";
constexpr char kDosDevicesKey[] = "SYSTEM\\CurrentControlSet\\Control\\VirtualDeviceDrivers";
constexpr char kWinlogonKey[] = "SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion\\WinLogon";
constexpr char kRpcServerKey[] = "SOFTWARE\\Microsoft\\Rpc\\ServerProtocols";
constexpr char kRpcClientKey[] = "SOFTWARE\\Microsoft\\Rpc\\ClientProtocols";

constexpr char kNetworkProviderSubkey[] = VEV_WORKSTATION_SERVICE "\\networkprovider";
constexpr char kProviderOrder[] = "ProviderOrder";
constexpr char kPrintProvider[] = "Orvex Print Services";
constexpr char kRpcProtocol[] = "ncacn_vev_spp";
constexpr char kDosDeviceLibrary[] = "orxws\\orxvdd.dll";

// The classes of provider
constexpr DWORD kNetworkAndCredentials = 3;
constexpr DWORD kNameSpace = 8;

void RegisterProvider(const std::string& subkey, const std::string& home, const char* name, DWORD providerClass)
{
    const auto key = CreateMachineKey(ServiceKey(subkey));
    key.WriteString("ProviderPath", JoinPath(home, "orxws\\orxnet32.dll"), REG_EXPAND_SZ);
    key.WriteString("Name", name);
    key.WriteDword("Class", providerClass);
}

/// Puts ours first, unless the administrator has given it a place already.
void JoinNetworkProviders()
{
    auto order = ReadCommaList(kNetworkOrderKey, kProviderOrder);
    if (!order)
        return;
    for (const std::string& provider : *order)
        base::Trace("[VevSetup] Does provider exist: %s\r\n", provider.c_str());
    if (Contains(*order, VEV_WORKSTATION_SERVICE))
        return;
    order->insert(order->begin(), VEV_WORKSTATION_SERVICE);
    base::Trace("[VevSetup] Writing provider order: %s\r\n", base::Join(*order, ",").c_str());
    WriteCommaList(kNetworkOrderKey, kProviderOrder, *order);
}

void RegisterComponents(const std::string& home, DWORD startType)
{
    RegisterService({VEV_WORKSTATION_SERVICE, SERVICE_WIN32_OWN_PROCESS, startType,
                     QuoteIfBlank(JoinPath(home, "orxws\\orxws.exe")), kWorkstationGroup, kRedirectorGroup});

    // The router finds a resource's provider by this name, so it is spelt as the provider spells it.
    RegisterProvider(kNetworkProviderSubkey, home, "Tolmar ORVEX Network", kNetworkAndCredentials);
    JoinNetworkProviders();
    RegisterProvider(JoinPath(kTransportService, "ServiceProvider"), home, kTransportService, kNameSpace);
    AddToMultiString(kNameSpaceOrderKey, kProviderOrder, kTransportService);
    CreateMachineKey(JoinPath(kPrintProvidersKey, kPrintProvider)).WriteString("Name", "orxprn32.dll");
    AddToMultiString(kPrintProvidersKey, "Order", kPrintProvider);

    AddToMultiString(kSecurityKey, "Authentication Packages", "orxlsa");
    AddToMultiString(kDosDevicesKey, "VDD", JoinPath(home, kDosDeviceLibrary));
    CreateMachineKey(kRpcServerKey).WriteString(kRpcProtocol, "rpclts8.dll");
    CreateMachineKey(kRpcClientKey).WriteString(kRpcProtocol, "rpcltc8.dll");
}

/// The logon package stays registered.
void UnregisterComponents()
{
    DeleteMachineKey(ServiceKey(kNetworkProviderSubkey));
    EditCommaList(kNetworkOrderKey, kProviderOrder, VEV_WORKSTATION_SERVICE, false);
    RemoveFromMultiString(kNameSpaceOrderKey, kProviderOrder, kTransportService);
    DeleteMachineKey(JoinPath(kPrintProvidersKey, kPrintProvider));
    RemoveFromMultiString(kPrintProvidersKey, "Order", kPrintProvider);
    SetupDeleteService(VEV_WORKSTATION_SERVICE);
    for (const char* protocols : {kRpcServerKey, kRpcClientKey})
        OpenMachineKey(protocols, KEY_SET_VALUE).DeleteValue(kRpcProtocol);
}

/// Whether Winlogon runs the workstation's starter at each logon.
void SetStarter(const std::string& home, bool runs)
{
    if (home.empty())
        return;
    // Winlogon runs each element as a command line, where a bare blank would let another program take our place.
    const std::string starter = base::ToLower(JoinPath(home, "apps\\tol.exe"));
    if (QuoteIfBlank(starter) != starter)
        EditCommaList(kWinlogonKey, "Userinit", starter, false);
    EditCommaList(kWinlogonKey, "Userinit", QuoteIfBlank(starter), runs);
}

void DeleteSettings()
{
    for (const char* key : {kLoginKey, kDesktopKey, kDosKey, kTrashKey, kInstallationKey})
        DeleteMachineKey(key);
    if (!IsServerMachine()) {
        for (const char* key : {kComponentRulesKey, kComponentVersionKey, kComponentKey})
            DeleteMachineKey(key);
    }
    DeleteMachineKey(kProductKey);
    for (const char* key : {"SOFTWARE\\Tolmar\\Environment", "SOFTWARE\\Tolmar\\DVDA", kProductKey})
        RegistryDeleteKey(HKEY_CURRENT_USER, key);
    // The report of the last login
    for (const char* key : {".Default\\SOFTWARE\\Tolmar\\Status", ".Default\\SOFTWARE\\Tolmar"})
        RegistryDeleteKey(HKEY_USERS, key);
}

} // namespace

void RegisterWorkstation(WorkstationSettings& settings, bool full)
{
    const std::string home = full ? ClientPath() : HomeDirectory();
    if (full) {
        CreateMachineKey(kProductKey).WriteDword("Version", GetIniVersion());
        RegisterComponents(home, settings.startType);
        settings.DosValues().Write();
        InstallProgramGroup(settings.createProgramGroup ? settings.programGroup : "", settings.previousProgramGroup);
        if (settings.dosSupport)
            EditAutoexecNt(true);
    } else {
        settings.ServiceValues().Write();
    }
    settings.LoginValues().Write();
    SetStarter(home, settings.useWindowsLogon);
}

void UnregisterWorkstation(bool keepProgramGroup)
{
    const std::string home = HomeDirectory();
    if (!IsUpgrade(keepProgramGroup))
        UnregisterComponents();
    RemoveFromMultiString(kDosDevicesKey, "VDD", JoinPath(home, kDosDeviceLibrary));
    SetStarter(home, false);
    EditAutoexecNt(false);
    if (!keepProgramGroup)
        RemoveProgramGroup();
    DeleteSettings();
}

} // namespace setup

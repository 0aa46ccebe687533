#include "client/hooks/socket_helper/mapping.h"
#include "orvex/client_common.h"
#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "platform/base/trace.h"
#include "setup/library/areas/area.h"
#include "setup/library/areas/transport/linkage.h"
#include "setup/library/dialogs/texts.h"
#include "setup/library/machine.h"
#include "setup/library/registry/keys.h"
#include "setup/library/registry/services.h"
#include "setup/library/registry/shared_lists.h"

namespace setup {
namespace {

using base::JoinPath;

constexpr char kAdapterGroup[] = "NDIS";
constexpr char kEventSource[] = "Application\\Orvex Communications";
constexpr char kSocketsSubkey[] = "WinSock\\Parameters";
constexpr char kControlPanelKey[] = "SOFTWARE\\Microsoft\\Ncpa\\CurrentVersion";
/// The script through which the network control panel calls this library.
constexpr char kConfigurationScript[] = "orxcnfg.inf";

/// `arguments` start with a blank: they are the whole command line, whose first word counts as the program's name.
void RunSystemProgram(const char* program, const std::string& arguments, bool hidden, const char* folder = nullptr)
{
    SpawnProgram(JoinPath(base::SystemFolder(), program).c_str(), arguments.c_str(), folder, hidden, TRUE);
}

void UnloadCounterNames()
{
    RunSystemProgram("unlodctr.exe", " vev ", true);
}

void RegisterCounters(const std::string& home)
{
    const auto key = CreateMachineKey(ServiceKey("Vev\\Performance"));
    key.WriteString("Library", "orxperf.dll");
    key.WriteString("Open", "OpenVevPerformanceData");
    key.WriteString("Collect", "CollectVevPerformanceData");
    key.WriteString("Close", "CloseVevPerformanceData");
    CreateEventSource(kEventSource, "%SystemRoot%\\system32\\orxperf.dll");

    UnloadCounterNames();
    const std::string names = JoinPath(ResourcePath(SetupLocation()), "orxctrs.ini");
    const std::string copy = JoinPath(home, "perf\\orxctrs.ini");
    if (!CopyFileA(names.c_str(), copy.c_str(), FALSE))
        ShowMessage(nullptr, base::Format("Error copying %s to %s", names.c_str(), copy.c_str()), "", MB_ICONERROR);
    RunSystemProgram("lodctr.exe", " orxctrs.ini ", true, JoinPath(home, "Perf").c_str());
}

void DescribeToControlPanel(const std::string& home, bool inIpMode)
{
    const auto rules = CreateMachineKey(kComponentRulesKey);
    rules.WriteString("bindform", "\"Vev\" yes yes simple");
    rules.WriteString("class", "vevTransport");
    rules.WriteString("type", "vev vevTransport ndisTransport");
    rules.WriteString("use", inIpMode ? "transport yes no" : "transport yes yes");
    rules.WriteDword("review", TRUE);
    rules.WriteString("InfName", JoinPath(home, kConfigurationScript));
    rules.WriteString("InfOption", kTransportService);

    const auto component = CreateMachineKey(kComponentVersionKey);
    component.WriteString("SoftwareType", "transport");
    component.WriteString("Title", "Orvex IP Protocol");
    component.WriteString("ServiceName", kTransportService);
    component.WriteString("Description", "Tolmar Orvex IP Transport");
}

void RegisterSocketHelper()
{
    using socket_helper::kAddressSize, socket_helper::kMapping;
    const auto key = CreateMachineKey(ServiceKey("Vev\\Parameters\\Winsock"));
    key.WriteString("HelperDllName", JoinPath(base::SystemFolder(), "wshorx.dll"), REG_EXPAND_SZ);
    key.Write("Mapping", REG_BINARY, &kMapping, sizeof kMapping);
    key.WriteDword("MaxSockAddrLength", kAddressSize);
    key.WriteDword("MinSockAddrLength", kAddressSize);
    AddToMultiString(ServiceKey(kSocketsSubkey), "Transports", kTransportService);
}

bool HasSeveralProcessors()
{
    SYSTEM_INFO system;
    GetSystemInfo(&system);
    return system.dwNumberOfProcessors > 1;
}

} // namespace

void RegisterTransport(TransportSettings& settings, bool full, bool reviewBindings)
{
    const std::string home = ClientPath();
    if (full) {
        RegisterDriver({kTransportService, SERVICE_KERNEL_DRIVER, SERVICE_DEMAND_START,
                        JoinPath(home, "drivers\\Vev.sys"), kTransportGroup, kAdapterGroup});
        RegisterCounters(home);
        AddToMultiString(kControlPanelKey, "ReviewPrograms", JoinPath(home, kConfigurationScript));
    }
    if (const Strings dependencies = Dependencies(settings);
        SetupSetTcpipDependency(kTransportService, dependencies, kAdapterGroup))
        CreateMachineKey(ServiceKey(kTransportService)).WriteStrings("DependOnService", dependencies);
    KeepService(kTransportService);

    if (HasSeveralProcessors() && !IsWindowsNt31())
        settings.postThreads = TRUE;
    settings.WriteRegistry();
    DescribeToControlPanel(home, settings.InIpMode());
    RegisterSocketHelper();

    if (reviewBindings && !full && !settings.InIpMode())
        RebuildBinding(settings, /*keepChoice*/ true);
    else
        WriteLinkage(settings);
    if (reviewBindings)
        RunSystemProgram("setup.exe", " /f /i " + QuoteIfBlank(JoinPath(home, "orxbind.inf")), false);
}

void UnregisterTransport(bool keepService)
{
    if (!IsUpgrade(keepService))
        RemoveFromMultiString(ServiceKey(kSocketsSubkey), "Transports", kTransportService);
    DeleteEventSource(kEventSource);
    if (keepService) {
        base::Trace("$orxsetup - comsetup is keeping the old Vev service.\r\n");
    } else {
        UnloadCounterNames();
        DeleteMachineTree(ServiceKey("Vev\\Parameters"));
        UnregisterDriver(kTransportService);
        base::Trace("$orxsetup - comsetup has deleted the old Vev service.\r\n");
    }
    RemoveFromMultiString(kControlPanelKey, "ReviewPrograms", JoinPath(LastKnownHome(), kConfigurationScript));
}

} // namespace setup

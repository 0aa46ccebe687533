#include <winsock2.h>

#include "setup/library/areas/transport/settings.h"

#include "orvex/setup.h"
#include "platform/base/files.h"
#include "platform/base/scope_exit.h"
#include "platform/base/service.h"
#include "setup/library/areas/area.h"
#include "setup/library/areas/transport/linkage.h"
#include "setup/library/install/install_list.h"
#include "setup/library/machine.h"
#include "setup/library/registry/keys.h"

#include <algorithm>

namespace setup {
namespace {

TransportSettings g_transport;
bool g_reviewBindings = true;

std::vector<WSAPROTOCOL_INFOA> InstalledProtocols()
{
    WSADATA started;
    if (WSAStartup(MAKEWORD(2, 0), &started) != 0)
        return {};
    const base::ScopeExit cleanUp(WSACleanup);
    DWORD size = 0;
    WSAEnumProtocolsA(nullptr, nullptr, &size);
    std::vector<WSAPROTOCOL_INFOA> protocols(size / sizeof(WSAPROTOCOL_INFOA) + 1);
    protocols.resize(std::max(WSAEnumProtocolsA(nullptr, protocols.data(), &size), 0));
    return protocols;
}

BOOL Answer(const char** result, const char* text)
{
    if (result)
        *result = text;
    return TRUE;
}

} // namespace

bool HasTcpip()
{
    const auto protocols = InstalledProtocols();
    if (protocols.empty())
        return static_cast<bool>(base::Service(kTcpipService, SERVICE_QUERY_STATUS));
    return std::ranges::count(protocols, IPPROTO_UDP, &WSAPROTOCOL_INFOA::iProtocol) > 0;
}

bool TransportSettings::InIpMode() const
{
    return encapsulate && HasTcpip();
}

Strings TransportSettings::Bindings() const
{
    return adapter.empty() || InIpMode() ? Strings() : Strings{"\\Device\\" + adapter};
}

SettingsKey TransportSettings::Parameters(Strings& bindings)
{
    return {ServiceKey("Vev\\Parameters"),
            {{"HeapSize", &heapSize},
             {"NumberOfSockets", &sockets},
             {"SppConnections", &connections},
             {"EnableSLR", &sourceRouting},
             {"Bind", &bindings},
             {"MacReset", &advanced.macReset},
             {"NumberNDISPackets", &advanced.ndisPackets},
             {"NumberNDISBuffers", &advanced.ndisBuffers},
             {"RoutingMetric", &advanced.routingMetric},
             {"Fragmentation", &advanced.fragmentation},
             {"AcceptAllMulticasts", &advanced.acceptAllMulticasts},
             {"AcceptAllFuncs", &advanced.acceptAllFunctionals},
             {"PostThreads", &postThreads},
             {"IPEncapsulate", &encapsulate},
             {"UseDialUpAddresses", &dialUp.used},
             {"UseLanAddresses", &lan.used},
             {"IPOrxServer1", &lan.addresses[0]},
             {"IPOrxServer2", &lan.addresses[1]},
             {"IPOrxServer3", &lan.addresses[2]},
             {"IPOrxServerRoutingMetric", &lan.routingMetric},
             {"DialUpIPOrxServer1", &dialUp.addresses[0]},
             {"DialUpIPOrxServer2", &dialUp.addresses[1]},
             {"DialUpIPOrxServer3", &dialUp.addresses[2]},
             {"DialUpIPOrxServerRoutingMetric", &dialUp.routingMetric}}};
}

LSTATUS TransportSettings::ReadRegistry()
{
    Strings bindings;
    const LSTATUS error = Parameters(bindings).Read();
    adapter = bindings.empty() || InIpMode() ? "" : base::FileNameOf(bindings.front());
    return error;
}

void TransportSettings::WriteRegistry()
{
    Strings bindings = Bindings();
    Parameters(bindings).Write();
}

IniSections TransportSettings::InIniFile()
{
    return {{"comms",
             {{"bind", &adapter, VEV_NAME_SIZE},
              {"netheap", &heapSize},
              {"connections", &connections},
              {"sockets", &sockets},
              {"enableslr", &sourceRouting}}}};
}

void SaveTransportSettings(const std::string& iniPath)
{
    TransportSettings settings;
    settings.ReadRegistry();
    WriteIniFile(iniPath, settings.InIniFile());
}

void SkipBindingReview()
{
    g_reviewBindings = false;
}

} // namespace setup

using namespace setup;

int WINAPI VevSetupCommsGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL* fromIni)
{
    return base::Guarded(IDCANCEL, [&]() -> int {
        if (setupMode)
            TheInstallList().AddSection(IsWindowsNt31() ? "comms31" : "comms");
        if (fromIni)
            *fromIni = !fromRegistry;
        LSTATUS error = ERROR_SUCCESS;
        if (fromRegistry)
            error = g_transport.ReadRegistry();
        else
            ReadSavedSettings(g_transport.InIniFile());
        if (showDialogs)
            return EditTransportSettings(owner, setupMode, g_transport);
        return error ? error : IDOK;
    });
}

int WINAPI VevSetupCommsSetConfig(BOOL full)
{
    constexpr int kNotAllowed = 2;
    if (!IsUserWorkstationAdministrator())
        return kNotAllowed;
    return Perform([&] { RegisterTransport(g_transport, full, g_reviewBindings); });
}

int WINAPI VevSetupCommsUnload(BOOL keep)
{
    return Perform([&] { UnregisterTransport(keep); });
}

BOOL WINAPI VevConfigOrvexTransport(DWORD, char**, const char** result)
{
    if (VevSetupCommsGetConfig(nullptr, TRUE, FALSE, TRUE, nullptr) != IDOK)
        return Answer(result, "1");
    SkipBindingReview();
    VevSetupCommsSetConfig(FALSE);
    return Answer(result, "0");
}

BOOL WINAPI VevBindingsReview(DWORD, char**, const char** result)
{
    base::Guarded([] {
        g_transport.ReadRegistry();
        if (!g_transport.InIpMode())
            RebuildBinding(g_transport, /*keepChoice*/ false);
    });
    return Answer(result, "1");
}

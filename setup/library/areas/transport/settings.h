// The settings of the transport, the driver that carries the network's protocol over an adapter or over TCP/IP.
#pragma once

#include "setup/library/registry/settings_key.h"
#include "setup/library/saved_settings.h"

#include <array>

namespace setup {

/// A metric, or a number of packets or buffers, that the driver chooses itself.
constexpr DWORD kAutomatic = 0;

struct AdvancedTransportSettings {
    DWORD macReset = FALSE;
    DWORD ndisPackets = kAutomatic;
    DWORD ndisBuffers = kAutomatic;
    DWORD routingMetric = kAutomatic;
    DWORD fragmentation = FALSE;
    DWORD acceptAllMulticasts = FALSE;
    DWORD acceptAllFunctionals = FALSE;
};

/// The servers through which the network is reached over TCP/IP.
struct IpServers {
    DWORD used = FALSE;
    std::array<std::string, 3> addresses;
    DWORD routingMetric = kAutomatic;
};

struct TransportSettings {
    DWORD heapSize = 256;
    DWORD sockets = 100;
    DWORD connections = 300;
    DWORD sourceRouting = FALSE;
    std::string adapter; ///< the name of its service; empty over TCP/IP
    AdvancedTransportSettings advanced;
    DWORD postThreads = FALSE;
    DWORD encapsulate = FALSE;
    IpServers lan;
    IpServers dialUp;

    /// Whether it is to run over TCP/IP, and can.
    bool InIpMode() const;
    /// The adapter's device, if there is one.
    Strings Bindings() const;

    LSTATUS ReadRegistry();
    void WriteRegistry();
    IniSections InIniFile();

private:
    SettingsKey Parameters(Strings& bindings);
};

bool HasTcpip();

/// Returns IDOK, IDCANCEL, or -1 when there are no adapters to choose from.
int EditTransportSettings(HWND owner, bool setupMode, TransportSettings& settings);
/// Warns first.
void EditAdvancedTransportSettings(HWND owner, AdvancedTransportSettings& settings);

void RegisterTransport(TransportSettings& settings, bool full, bool reviewBindings);
void UnregisterTransport(bool keepService);

} // namespace setup

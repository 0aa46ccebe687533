// The transport's bindings. Windows offers it every adapter, but it works with exactly one.
#pragma once

#include "setup/library/areas/transport/settings.h"

namespace setup {

constexpr char kTcpipService[] = "Tcpip";

/// The services that must run before the transport.
Strings Dependencies(const TransportSettings& settings);

/// Enables the chosen adapter's binding, or over TCP/IP none, and keeps the others as disabled.
void WriteLinkage(const TransportSettings& settings);

/// The same, after making a choice where there is none. Without `keepChoice`, a binding that the user has left as the
/// only enabled one becomes the choice.
void RebuildBinding(TransportSettings& settings, bool keepChoice);

} // namespace setup

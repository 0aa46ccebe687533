// The sockets of remote calls: one per call in progress, kept for the next call to the same destination.
// Its operations are the defaults of the hooks v__locate, v__release and v__kill.
#pragma once

#include "orvex/rpc.h"

namespace api {

/// Has the next call to each destination open a socket under the user who is logged in by then. A call in progress
/// keeps its own until it is answered.
void FlushSocketCache();
void CloseAllSockets();

/// Whether a socket has served an earlier call, and so may have gone stale since.
bool WasReused(uint32_t socket, uint32_t kind);

/// The option bits of the port word with which new sockets are opened.
void SetClientPortOptions(uint16_t options);

} // namespace api

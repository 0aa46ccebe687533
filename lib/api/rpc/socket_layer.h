// How remote calls and searches send and receive, so that a server's tasking can put its own functions in place.
#pragma once

#include "lib/wire/status.h"
#include "orvex/rpc.h"

namespace api {

using TransferHook = Status(WINAPI*)(uint32_t kind, uint32_t type, VEV_SOCKET_REQ* request);

void SetTransferHooks(TransferHook send, TransferHook receive);

/// Both return the hook's result or, when that is 0, the request's own status.
Status Send(uint32_t kind, uint32_t type, VEV_SOCKET_REQ& request);
Status Receive(uint32_t kind, uint32_t type, VEV_SOCKET_REQ& request);

} // namespace api

// The process's session with the protocol-stack driver.
#pragma once

#include "lib/wire/status.h"
#include "orvex/devices.h"

namespace api {

/// One request to the driver, opening the session first if need be. Returns the driver's result, or
/// VEV_NO_PROTOCOL_STACK when the driver cannot be reached or fails the request.
Status SocketCall(uint16_t opcode, void* argument, uint32_t threadId = 0) noexcept;

/// The next socket call opens a new one.
void CloseStackSession() noexcept;

} // namespace api

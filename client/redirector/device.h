// What the requests need of a platform's device.
#pragma once

#include "client/redirector/requests.h"

namespace redirector {

/// Sends a finished block to the device, opening it if need be.
uint32_t SendToDevice(VEV_RDR_REQUEST& request);

/// Completes a block and has `send` deliver it. The two value functions send only the value, in a block of their own.
uint32_t Transact(uint16_t function, uint16_t service, VEV_RDR_REQUEST& request, uint32_t (*send)(VEV_RDR_REQUEST&));

} // namespace redirector

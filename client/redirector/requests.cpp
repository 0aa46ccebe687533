/*
 * Puts function and service into a request block and passes it to the sender that the caller
 * supplies, which for RedirRequest is SendToDevice. RedirValueRequest wraps a bare value in such a
 * block.
 */
#include "client/redirector/device.h"

namespace redirector {

uint32_t Transact(uint16_t function, uint16_t service, VEV_RDR_REQUEST& request, uint32_t (*send)(VEV_RDR_REQUEST&))
{
    if (function != VEV_RDR_READ_VALUE && function != VEV_RDR_WRITE_VALUE) {
        request.function = function;
        request.service_id = service;
        return send(request);
    }
    // Takes the driver's answer in place of the caller's block, which changes in nothing but a
    // value that was read.
    VEV_RDR_REQUEST valueOnly{function, service};
    valueOnly.value = request.value;
    const uint32_t status = send(valueOnly);
    if (function == VEV_RDR_READ_VALUE)
        request.value = valueOnly.value;
    // Cut to the low word: 0xC0000034 becomes 0x0034.
    return static_cast<uint16_t>(status);
}

uint32_t RedirRequest(uint16_t function, uint16_t service, VEV_RDR_REQUEST& request)
{
    return Transact(function, service, request, SendToDevice);
}

uint16_t RedirValueRequest(uint16_t function, uint16_t service, uint32_t& value)
{
    VEV_RDR_REQUEST request{};
    request.value = value;
    const uint16_t status = RedirRequest(function, service, request);
    if (function == VEV_RDR_READ_VALUE)
        value = request.value;
    return status;
}

} // namespace redirector

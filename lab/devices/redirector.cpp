#include "lab/devices/redirector.h"

#include "lab/shared/workstation.h"

namespace lab {
namespace {

RedirectorRequest::Handler handlers[256];

NTSTATUS ControlRedirector(ULONG code, std::span<uint8_t> block)
{
    if (code != VEV_RDR_CONTROL_CODE || block.size() < sizeof(VEV_RDR_REQUEST))
        return kNtInvalidRequest;
    auto& request = *reinterpret_cast<VEV_RDR_REQUEST*>(block.data());
    if (request.TolCmd >= std::size(handlers) || !handlers[request.TolCmd])
        return kNtInvalidRequest;
    return handlers[request.TolCmd](request);
}

NTSTATUS AccessVariable(VEV_RDR_REQUEST& request)
{
    auto& variables = FindWorkstation()->variables;
    const auto [id, size, value] = request.variable;
    if (id >= std::size(variables) || size > Variable::kSize || !value)
        return kNtInvalidParameter;
    if (request.TolCmd == VEV_RDR_GET_VARIABLE)
        variables[id].Read(value, size);
    else
        variables[id].Write(value, size);
    return base::kNtSuccess;
}

const DeviceRegistration kDevice(VEV_FILE_REDIRECTOR, ControlRedirector);
const RedirectorRequest kGetVariable(VEV_RDR_GET_VARIABLE, AccessVariable);
const RedirectorRequest kSetVariable(VEV_RDR_SET_VARIABLE, AccessVariable);

} // namespace

RedirectorRequest::RedirectorRequest(uint16_t code, Handler handler)
{
    handlers[code] = handler;
}

} // namespace lab

/*
 * Routes each control of the redirectors to the function that serves it. ControlRedirector checks
 * the control code and the block's size, then treats the block in place as a request, so an answer
 * lands in the caller's own buffer. It looks at the request's function first, then at its service,
 * and only then at a table indexed by TolCmd. Static RedirectorRequest objects fill that table
 * during start-up.
 */
#include "lab/devices/redirector.h"

#include "client/hooks/dos_device/redirector_blocks.h"
#include "lab/shared/host_calls.h"
#include "lab/shared/workstation.h"

#include <array>

namespace lab {
namespace {

// Zeroed before any constructor of a static object runs, so registrations in other source files
// may come in any order. A null entry means that the code has no handler.
RedirectorRequest::Handler handlers[256];

/// Each service keeps one number.
NTSTATUS AccessValue(VEV_RDR_REQUEST& request)
{
    auto& values = SharedBlock<std::array<std::atomic<uint32_t>, 16>>("redirector values");
    // Numbers 0 to 15 are valid.
    if (request.service_id >= values.size())
        return kNtInvalidParameter;
    if (request.function == VEV_RDR_READ_VALUE)
        request.value = values[request.service_id];
    else
        values[request.service_id] = request.value;
    return base::kNtSuccess;
}

NTSTATUS RecordServiceState(const char* state)
{
    RecordHostCall(std::string("driver redirector service ") + state);
    return base::kNtSuccess;
}

NTSTATUS AccessVariable(VEV_RDR_REQUEST& request)
{
    auto& variables = FindWorkstation()->variables;
    const auto [id, size, value] = request.variable;
    if (id >= std::size(variables) || size > Variable::kSize || !value)
        return kNtInvalidParameter;
    // The variable function always reads, whatever TolCmd holds. A write comes only through the
    // table, by way of kSetVariable.
    if (request.TolCmd == VEV_RDR_GET_VARIABLE || request.function == dos::kVariableFunction)
        variables[id].Read(value, size);
    else
        variables[id].Write(value, size);
    return base::kNtSuccess;
}

const DeviceRegistration kDevice(VEV_FILE_REDIRECTOR, ControlRedirector);
const DeviceRegistration kPrintDevice(VEV_PRINT_REDIRECTOR, ControlRedirector);
const RedirectorRequest kStopped(VEV_RDR_SERVICE_STOPPED,
                                 [](VEV_RDR_REQUEST&) { return RecordServiceState("stopped"); });
const RedirectorRequest kGetVariable(VEV_RDR_GET_VARIABLE, AccessVariable);
const RedirectorRequest kSetVariable(VEV_RDR_SET_VARIABLE, AccessVariable);

} // namespace

NTSTATUS ControlRedirector(ULONG code, std::span<uint8_t> block)
{
    if (code == VEV_RDR_SERVICE_STARTED)
        return RecordServiceState("started");
    // A block may be longer than the request. The started notice above is handled first because it
    // needs no block.
    if (code != VEV_RDR_CONTROL_CODE || block.size() < sizeof(VEV_RDR_REQUEST))
        return kNtInvalidRequest;
    auto& request = *reinterpret_cast<VEV_RDR_REQUEST*>(block.data());
    if (request.function == VEV_RDR_READ_VALUE || request.function == VEV_RDR_WRITE_VALUE)
        return AccessValue(request);
    if (request.function == dos::kVariableFunction)
        return AccessVariable(request);
    if (request.function == dos::kServiceFunction)
        return TakeDown(request);
    if (request.service_id == dos::kDirectoryService)
        return ServeDosDirectory(request);
    if (request.TolCmd >= std::size(handlers) || !handlers[request.TolCmd])
        return kNtInvalidRequest;
    return handlers[request.TolCmd](request);
}

RedirectorRequest::RedirectorRequest(uint16_t code, Handler handler)
{
    handlers[code] = handler;
}

} // namespace lab

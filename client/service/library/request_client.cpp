#include "client/service/library/local_port.h"
#include "orvex/workstation_service.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace service {
namespace {

NTSTATUS Call(const char* portName, const void* request, size_t requestLength, PortMessage& reply)
{
    std::string greeting = base::Format("Orvex Workstation Call%lX", GetCurrentProcessId());
    LocalPort port;
    if (const NTSTATUS status = port.Connect(portName, std::as_writable_bytes(std::span(greeting))))
        return status;
    if (const NTSTATUS status = port.Call(request, requestLength, reply))
        return status;
    // This is how the server lets go of a caller whose request it does not know.
    return reply.dataLength == 0 ? base::kNtInvalidParameter : base::kNtSuccess;
}

uint32_t CallWorkstation(VEV_WS_REQUEST& request)
{
    return CallSvc(VEV_WS_PORT_NAME, &request, sizeof request, &request, sizeof request);
}

} // namespace
} // namespace service

uint32_t WINAPI CallSvc(const char* portName, const void* request, uint32_t requestLength, void* reply,
                        uint32_t replyLength)
{
    if (!portName || !request || (!reply && replyLength))
        return base::kNtInvalidParameter;
    if (requestLength > VEV_IP_MAX_DATA)
        return base::kNtMessageTooLong;

    base::PortMessage answer;
    const NTSTATUS status =
        base::Guarded(base::kNtNoMemory, [&] { return service::Call(portName, request, requestLength, answer); });
    if (status == base::kNtSuccess)
        std::copy_n(answer.data, std::min<size_t>(replyLength, VEV_IP_MAX_DATA), static_cast<uint8_t*>(reply));
    return status;
}

uint32_t WINAPI IsOrvexRunning()
{
    VEV_WS_REQUEST request{VEV_WS_IS_RUNNING};
    return service::CallWorkstation(request) != base::kNtSuccess;
}

uint32_t WINAPI InstallOrvexEventLogging()
{
    VEV_WS_REQUEST request{VEV_WS_INSTALL_EVENT_LOGGING};
    const uint32_t status = service::CallWorkstation(request);
    return status ? status : request.call.result;
}

uint32_t WINAPI SendLocalMsg(const char* text, int flags)
{
    VEV_WS_REQUEST request{VEV_WS_LOCAL_MESSAGE};
    request.message.flags = flags;
    base::CopyText(request.message.text, base::OrEmpty(text));
    service::CallWorkstation(request);
    return 0;
}

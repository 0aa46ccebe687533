#include "client/service/program/local_ports.h"

#include "client/service/program/message_filter.h"
#include "orvex/client_common.h"
#include "orvex/setup.h"
#include "orvex/workstation_service.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"

namespace workstation {
namespace {

constexpr uint32_t kWorkers = 2;

VEV_IP_SERVER g_requests;

int WINAPI ServeRequest(void* data)
{
    auto& request = *static_cast<VEV_WS_REQUEST*>(data);
    switch (request.code) {
    case VEV_WS_IS_RUNNING:
        return true;
    case VEV_WS_INSTALL_EVENT_LOGGING:
        request.call.result = VevSetupInitEventLog();
        return true;
    case VEV_WS_LOCAL_MESSAGE:
        base::Guarded([&] { FilterMessage(request.message.flags, base::TextIn(request.message.text)); });
        return true;
    default:
        return false;
    }
}

} // namespace

void OpenLocalPorts()
{
    if (const uint32_t status = StartIpServer(VEV_WS_PORT_NAME, &g_requests, kWorkers, ServeRequest))
        LogFailure(VEV_WS_PORT_NAME, status);
    if (const uint32_t status = StartPopmsgServer())
        LogFailure(VEV_NETMSG_PORT_NAME, status);
}

void CloseLocalPorts()
{
    StopIpServer(&g_requests);
    StopPopmsgServer();
}

void LogFailure(const char* what, unsigned status)
{
    base::Guarded([&] {
        OrvexLogError(base::Format("%s cannot be opened: status 0x%X", what, status).c_str(), VEV_EVENT_SERVICE_ERROR);
    });
}

} // namespace workstation

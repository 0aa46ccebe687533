#include "orvex/workstation_service.h"
#include "platform/base/memory.h"
#include "platform/base/service.h"
#include "platform/base/trace.h"

namespace service {
namespace {

constexpr DWORD kPollInterval = 500;

bool StartsByItself(const base::Service& workstation)
{
    for (DWORD size = 4096;;) {
        const auto buffer = base::Allocate<char>(size);
        auto* config = reinterpret_cast<QUERY_SERVICE_CONFIGA*>(buffer.get());
        if (config && QueryServiceConfigA(workstation.Get(), config, size, &size))
            return config->dwStartType == SERVICE_AUTO_START;
        if (!config || GetLastError() != ERROR_INSUFFICIENT_BUFFER)
            return false;
    }
}

bool IsRunning(const base::Service& workstation)
{
    const auto status = workstation.Status();
    return status && status->dwCurrentState == SERVICE_RUNNING;
}

uint32_t CurrentState(const base::Service& workstation)
{
    const auto status = workstation.Status();
    if (!status)
        return VEV_WS_STOPPED;
    base::Trace("[Orvex32] OrvexWorkstation state is %08lX.\n", status->dwCurrentState);
    if (status->dwCurrentState == SERVICE_RUNNING)
        return VEV_WS_RUNNING;
    return status->dwCurrentState == SERVICE_START_PENDING || StartsByItself(workstation) ? VEV_WS_STARTING
                                                                                          : VEV_WS_STOPPED;
}

} // namespace
} // namespace service

uint32_t WINAPI VevStartWorkstation()
{
    const base::Service workstation(VEV_WORKSTATION_SERVICE, SERVICE_QUERY_STATUS | SERVICE_START);
    if (!workstation)
        return workstation.OpenError();
    return service::IsRunning(workstation) || StartServiceA(workstation.Get(), 0, nullptr) ? ERROR_SUCCESS
                                                                                           : GetLastError();
}

uint32_t WINAPI WaitServiceStart(uint32_t milliseconds)
{
    base::Trace("$orxnt - WaitServiceStart called.\r\n");
    const base::Service workstation(VEV_WORKSTATION_SERVICE, SERVICE_QUERY_CONFIG | SERVICE_QUERY_STATUS);
    if (!workstation) {
        base::Trace(workstation.HasManager() ? "$orxnt - error from OpenServicer, error=%d.\r\n"
                                             : "$orxnt - error from OpenScManager, error=%d.\r\n",
                    static_cast<int>(workstation.OpenError()));
        return VEV_WS_NOT_INSTALLED;
    }

    uint32_t state = service::CurrentState(workstation);
    for (const DWORD start = GetTickCount(); state == VEV_WS_STARTING && GetTickCount() - start < milliseconds;) {
        Sleep(service::kPollInterval);
        if (service::IsRunning(workstation))
            state = VEV_WS_RUNNING;
    }
    return state;
}

uint32_t WINAPI VevGetWorkstationStatus()
{
    return WaitServiceStart(0);
}

int32_t WINAPI VevGetWorkstationExitCode()
{
    const auto status = base::Service(VEV_WORKSTATION_SERVICE, SERVICE_QUERY_STATUS).Status();
    return status ? static_cast<int32_t>(status->dwWin32ExitCode) : -1;
}

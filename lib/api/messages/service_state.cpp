// Whether the workstation service runs.

#include "orvex/messages.h"
#include "orvex/workstation_service.h"
#include "platform/base/service.h"

#include <atomic>

namespace {

enum class ServiceState {
    Unknown,
    Running,
    NotRunning,
};

std::atomic<ServiceState> g_lastState;

bool IsRunningNow(SC_HANDLE manager)
{
    const base::ServiceHandle service(OpenServiceA(manager, VEV_WORKSTATION_SERVICE, SERVICE_QUERY_STATUS));
    SERVICE_STATUS status;
    return service && QueryServiceStatus(service.Get(), &status) && status.dwCurrentState == SERVICE_RUNNING;
}

} // namespace

int WINAPI VevIsClientRunning(int32_t polls)
{
    constexpr DWORD kPollMilliseconds = 1000;
    if (polls <= 0 && g_lastState != ServiceState::Unknown)
        return g_lastState == ServiceState::Running;
    const base::ServiceHandle manager = base::OpenServiceManager(SC_MANAGER_CONNECT);
    if (!manager)
        return false;

    bool running = IsRunningNow(manager.Get());
    for (; polls > 0; --polls) {
        Sleep(kPollMilliseconds);
        running |= IsRunningNow(manager.Get());
    }
    g_lastState = running ? ServiceState::Running : ServiceState::NotRunning;
    return running;
}

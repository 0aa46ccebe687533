// Whether the workstation service runs.

#include "orvex/messages.h"
#include "orvex/workstation_service.h"
#include "platform/base/service.h"

#include <atomic>

namespace {

/// Only this is remembered: a service that did not run may have been started since.
std::atomic<bool> g_ranWhenLastAsked;

/// A paused service goes on serving, and keeps the drives of whoever is logged in.
bool IsRunningNow(SC_HANDLE manager)
{
    const base::ServiceHandle service(OpenServiceA(manager, VEV_WORKSTATION_SERVICE, SERVICE_QUERY_STATUS));
    SERVICE_STATUS status;
    return service && QueryServiceStatus(service.Get(), &status) &&
           (status.dwCurrentState == SERVICE_RUNNING || status.dwCurrentState == SERVICE_PAUSED);
}

} // namespace

int WINAPI VevIsClientRunning(int32_t polls)
{
    constexpr DWORD kPollMilliseconds = 1000;
    if (polls <= 0 && g_ranWhenLastAsked)
        return true;
    const base::ServiceHandle manager = base::OpenServiceManager(SC_MANAGER_CONNECT);
    if (!manager)
        return false;

    bool running = IsRunningNow(manager.Get());
    for (; polls > 0; --polls) {
        Sleep(kPollMilliseconds);
        running |= IsRunningNow(manager.Get());
    }
    g_ranWhenLastAsked = running;
    return running;
}

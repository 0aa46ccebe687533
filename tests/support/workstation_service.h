// The workstation service, which runs in every lab workstation. A test that wants its ports stops it, which also logs
// the user out. Each function returns when the service is as asked, and else throws.
#pragma once

#include "orvex/workstation_service.h"
#include "platform/base/service.h"
#include "tests/support/background.h"

namespace test {

/// A service that is not installed counts as stopped.
inline DWORD WorkstationServiceState()
{
    const auto status = base::Service(VEV_WORKSTATION_SERVICE, SERVICE_QUERY_STATUS).Status();
    return status ? status->dwCurrentState : SERVICE_STOPPED;
}

inline void ControlWorkstationService(DWORD control, DWORD resultingState)
{
    SERVICE_STATUS status;
    ControlService(base::Service(VEV_WORKSTATION_SERVICE, SERVICE_ALL_ACCESS).Get(), control, &status);
    Await("the workstation service to obey", [&] { return WorkstationServiceState() == resultingState; });
}

inline void StopWorkstationService()
{
    ControlWorkstationService(SERVICE_CONTROL_STOP, SERVICE_STOPPED);
}

inline void StartWorkstationService()
{
    // The manager refuses while it still counts the last process as alive.
    Await("the workstation service to start", [] {
        if (WorkstationServiceState() == SERVICE_STOPPED)
            StartServiceA(base::Service(VEV_WORKSTATION_SERVICE, SERVICE_START).Get(), 0, nullptr);
        return WorkstationServiceState() == SERVICE_RUNNING;
    });
}

} // namespace test

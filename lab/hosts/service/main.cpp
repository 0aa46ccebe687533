// A service that does nothing but run and stop, for the services whose state the client asks about.
// Started with an argument, it refuses to stop until it has been sent another control.
#include "platform/base/sync.h"

namespace {

SERVICE_STATUS_HANDLE service;

void Report(DWORD state, DWORD accepted = SERVICE_ACCEPT_STOP)
{
    SERVICE_STATUS status{SERVICE_WIN32_OWN_PROCESS, state, accepted};
    SetServiceStatus(service, &status);
}

void WINAPI OnControl(DWORD control)
{
    Report(control == SERVICE_CONTROL_STOP ? SERVICE_STOPPED : SERVICE_RUNNING);
}

void WINAPI RunService(DWORD count, char** arguments)
{
    service = RegisterServiceCtrlHandlerA(arguments[0], OnControl);
    Report(SERVICE_RUNNING, count > 1 ? 0 : SERVICE_ACCEPT_STOP);
}

} // namespace

int main()
{
    char anyName[] = "";
    const SERVICE_TABLE_ENTRYA services[] = {{anyName, RunService}, {}};
    return StartServiceCtrlDispatcherA(services) ? 0 : 1;
}

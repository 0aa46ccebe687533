// A service that does nothing but run and stop, for the services whose state the client asks about.
#include "platform/base/sync.h"

namespace {

SERVICE_STATUS_HANDLE service;

void Report(DWORD state)
{
    SERVICE_STATUS status{SERVICE_WIN32_OWN_PROCESS, state, SERVICE_ACCEPT_STOP};
    SetServiceStatus(service, &status);
}

void WINAPI OnControl(DWORD control)
{
    Report(control == SERVICE_CONTROL_STOP ? SERVICE_STOPPED : SERVICE_RUNNING);
}

void WINAPI RunService(DWORD, char** arguments)
{
    service = RegisterServiceCtrlHandlerA(arguments[0], OnControl);
    Report(SERVICE_RUNNING);
}

} // namespace

int main()
{
    char anyName[] = "";
    const SERVICE_TABLE_ENTRYA services[] = {{anyName, RunService}, {}};
    return StartServiceCtrlDispatcherA(services) ? 0 : 1;
}

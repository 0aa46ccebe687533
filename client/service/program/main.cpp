// The workstation service: its life under the service control manager.
#include "client/redirector/requests.h"
#include "client/service/program/listener.h"
#include "client/service/program/local_ports.h"
#include "orvex/client_common.h"
#include "orvex/convert.h"
#include "orvex/login.h"
#include "orvex/setup.h"
#include "orvex/workstation.h"
#include "orvex/workstation_service.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/immortal.h"

namespace workstation {
namespace {

/// A service starts on a desktop of its own, where a broadcast would reach nobody.
void JoinUserDesktop()
{
    static const HWINSTA station = OpenWindowStationA("WinSta0", FALSE, MAXIMUM_ALLOWED);
    if (!station || !SetProcessWindowStation(station))
        return;
    static const HDESK desktop = OpenDesktopA("Default", 0, FALSE, MAXIMUM_ALLOWED);
    if (desktop)
        SetThreadDesktop(desktop);
}

void Broadcast(const char* message)
{
    JoinUserDesktop();
    PostMessageA(HWND_BROADCAST, RegisterWindowMessageA(message), 0, 0);
}

bool AwaitsRestart()
{
    char home[MAX_PATH];
    return VevSetupGetHomeDirectory(home) && base::FileExists(base::JoinPath(home, "boot"));
}

class WorkstationService {
public:
    /// On the service's own thread, until it is stopped.
    void Run(LPHANDLER_FUNCTION handler);
    void OnControl(DWORD control);
    DWORD ProcessExitCode() const { return m_processExitCode; }

private:
    bool Start(LPHANDLER_FUNCTION handler);
    void Refuse(DWORD serviceExitCode, DWORD processExitCode);
    void Stop();
    void Report(DWORD state);

    base::CriticalSection m_lock;
    SERVICE_STATUS_HANDLE m_handle = nullptr;
    SERVICE_STATUS m_status{.dwServiceType = SERVICE_WIN32, .dwCurrentState = SERVICE_START_PENDING};
    DWORD m_processExitCode = 0;
    base::KernelHandle m_stopped = base::MakeManualEvent();
    Listener m_listener;
};

void WorkstationService::Run(LPHANDLER_FUNCTION handler)
{
    if (Start(handler))
        WaitForSingleObject(m_stopped.Get(), INFINITE);
}

bool WorkstationService::Start(LPHANDLER_FUNCTION handler)
{
    const std::scoped_lock lock(m_lock);
    m_handle = RegisterServiceCtrlHandlerA(VEV_WORKSTATION_SERVICE, handler);
    if (!m_handle)
        return false;
    if (AwaitsRestart()) {
        Refuse(VEV_WS_AWAITS_RESTART, ERROR_SERVICE_DISABLED);
        return false;
    }
    if (!VevIsLibraryLoadAllowed("ORXWS")) {
        Refuse(VEV_WS_SETUP_RUNS, ERROR_SERVICE_SPECIFIC_ERROR);
        return false;
    }

    if (const VEV_STATUS status = m_listener.Start())
        LogFailure("The socket for network messages", status);
    m_status.dwControlsAccepted = SERVICE_ACCEPT_STOP | SERVICE_ACCEPT_PAUSE_CONTINUE | SERVICE_ACCEPT_SHUTDOWN;
    Report(SERVICE_RUNNING);
    Broadcast(OXM_START);
    redirector::RedirFsControl(VEV_RDR_SERVICE_STARTED, nullptr, 0);
    return true;
}

void WorkstationService::Refuse(DWORD serviceExitCode, DWORD processExitCode)
{
    m_status.dwWin32ExitCode = serviceExitCode;
    m_processExitCode = processExitCode;
    Report(SERVICE_STOPPED);
}

void WorkstationService::OnControl(DWORD control)
{
    const std::scoped_lock lock(m_lock);
    switch (control) {
    case SERVICE_CONTROL_STOP:
    case SERVICE_CONTROL_SHUTDOWN:
        return Stop();
    case SERVICE_CONTROL_PAUSE:
        Broadcast(OXM_PAUSE);
        return Report(SERVICE_PAUSED);
    case SERVICE_CONTROL_CONTINUE:
        Broadcast(OXM_CONTINUE);
        return Report(SERVICE_RUNNING);
    default:
        return Report(m_status.dwCurrentState);
    }
}

void WorkstationService::Stop()
{
    JoinUserDesktop();
    VevPcLogout();
    VEV_RDR_REQUEST request{.TolCmd = VEV_RDR_SERVICE_STOPPED};
    redirector::RedirRequest(VEV_RDR_COMMAND, VEV_RDR_FILE_SERVICE, request);
    Broadcast(OXM_STOP);
    m_listener.Stop();
    SetEvent(m_stopped.Get());
    Report(SERVICE_STOPPED);
}

void WorkstationService::Report(DWORD state)
{
    // A stopped service may be started again at once, before this process has ended.
    if (state == SERVICE_STOPPED)
        CloseLocalPorts();
    m_status.dwCurrentState = state;
    SetServiceStatus(m_handle, &m_status);
}

base::Immortal<WorkstationService> g_service;

void WINAPI OnControl(DWORD control)
{
    base::Guarded([&] { g_service->OnControl(control); });
}

void WINAPI RunService(DWORD, char**)
{
    base::Guarded([] { g_service->Run(OnControl); });
}

} // namespace
} // namespace workstation

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    using namespace workstation;
    const uint32_t version = VevGetClientVersionNumber();
    VevSetGlobalVar(VEV_VAR_SERVICE_VALUE, &version, sizeof version);

    OpenLocalPorts();
    char name[] = VEV_WORKSTATION_SERVICE;
    const SERVICE_TABLE_ENTRYA services[] = {{name, RunService}, {}};
    StartServiceCtrlDispatcherA(services);
    CloseLocalPorts();
    redirector::RedirCloseDevice();
    return g_service->ProcessExitCode();
}

// The library's life in a DOS box, and the translation library that the first box of a workstation starts.
#include "client/hooks/dos_device/services.h"
#include "client/hooks/dos_device/sockets/relay.h"
#include "client/redirector/dos_requests.h"
#include "client/shared/hidden_window.h"
#include "orvex/login.h"
#include "orvex/setup.h"
#include "orvex/workstation.h"
#include "orvex/workstation_service.h"
#include "platform/base/guarded.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"
#include "platform/base/trace.h"

#include <atomic>

namespace dos {
namespace {

/// Null unless this box started it.
std::atomic<HANDLE> g_translator;

/// Returns a Win32 error.
DWORD StartTranslator()
{
    char home[MAX_PATH];
    if (!VevSetupGetHomeDirectory(home))
        return ERROR_PATH_NOT_FOUND;
    const std::string path = std::string(home) + "\\ORXWS\\ORXMAP.DLL";
    constexpr DWORD kFlags = NORMAL_PRIORITY_CLASS | CREATE_NO_WINDOW;
    STARTUPINFOA startup{.cb = sizeof startup};
    PROCESS_INFORMATION started{};
    if (!CreateProcessA(path.c_str(), nullptr, nullptr, nullptr, FALSE, kFlags, nullptr, nullptr, &startup, &started))
        return GetLastError();
    CloseHandle(started.hThread);
    g_translator = started.hProcess;
    return ERROR_SUCCESS;
}

void EndTranslator()
{
    if (const base::KernelHandle process(g_translator.exchange(nullptr)); process)
        TerminateProcess(process.Get(), 0);
}

/// What is needed again is opened again.
void LeaveNetwork()
{
    EndTranslator();
    redirector::RedirFileClose();
    CloseSockets();
    VevDone();
}

LRESULT CALLBACK Listen(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    static const UINT loginOrLogout = RegisterWindowMessageA(VEV_LOGIN_LOGOUT_MESSAGE);
    static const UINT serviceStops = RegisterWindowMessageA(OXM_STOP);
    if (message == loginOrLogout || message == serviceStops)
        ForgetDirectoryAddress();
    if (message == loginOrLogout)
        base::Trace("$ORXVDD - The user has logged %s.\n", wParam ? "in" : "out");
    else if (message == serviceStops)
        base::Guarded(LeaveNetwork);
    return DefWindowProcA(window, message, wParam, lParam);
}

void ServeWindow()
{
    if (!client::RunHiddenWindow("ORXVDD_LISTEN", Listen))
        MessageBoxA(nullptr, "Create Window Failed", "ORXVDD.DLL", MB_ICONERROR);
}

void WINAPI OnProcessCreated(uint16_t program)
{
    if (!base::Guarded(false, [&] { return AddProcess(program), true; }))
        base::Guarded([] { Tell("Out of memory"); });
}

void WINAPI OnProcessEnded(uint16_t program)
{
    base::Guarded([&] { EndProcess(program); });
}

void Attach(HINSTANCE library)
{
    // Open until the box ends, so that it exists for as long as any box does.
    const HANDLE loaded = CreateSemaphoreA(nullptr, 1, MAXLONG, "VevVirtualDeviceLoaded");
    if (loaded && GetLastError() != ERROR_ALREADY_EXISTS) {
        if (const DWORD error = StartTranslator())
            Tell(base::Format("SpawnProcess Failed %lx", error));
    }
    client::KeepLibraryLoaded();
    if (!base::StartThread(ServeWindow))
        Tell("Error Creating Thread.");
    VDDInstallUserHook(library, OnProcessCreated, OnProcessEnded, nullptr, nullptr);
}

void Detach(HINSTANCE library, bool processEnds)
{
    VDDDeInstallUserHook(library);
    // At the end of the process other threads may have died holding locks, and the drivers see their handles close.
    if (processEnds)
        EndTranslator();
    else
        LeaveNetwork();
}

} // namespace
} // namespace dos

extern "C" BOOL WINAPI DllMain(HINSTANCE library, DWORD reason, void* processEnds)
{
    if (reason == DLL_PROCESS_ATTACH)
        base::Guarded([&] { dos::Attach(library); });
    else if (reason == DLL_PROCESS_DETACH)
        base::Guarded([&] { dos::Detach(library, processEnds); });
    return TRUE;
}

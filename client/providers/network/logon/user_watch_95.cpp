#include "client/providers/network/logon/user_watch_95.h"

#include "client/providers/logon_window.h"
#include "client/providers/network/library.h"
#include "client/shared/login_state.h"
#include "orvex/login.h"

namespace provider {
namespace {

HWND g_ownWindow;

LRESULT CALLBACK Watch(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_USERCHANGED && GetWindowLongA(window, GWL_USERDATA) == 0) {
        base::Guarded([] {
            if (!client::LoggedInUser().empty())
                VevPcLogout();
        });
    }
    return DefWindowProcA(window, message, wParam, lParam);
}

} // namespace

void StartUserWatch()
{
    if (FindLogonWindow())
        return;
    const WNDCLASSA windowClass{
        .lpfnWndProc = Watch, .hInstance = base::ThisModule(), .lpszClassName = kLogonWindowClass};
    RegisterClassA(&windowClass);
    g_ownWindow = CreateWindowA(kLogonWindowClass, kLogonWindowTitle, WS_POPUP, 0, 0, 0, 0, GetDesktopWindow(), nullptr,
                                base::ThisModule(), nullptr);
}

void StopUserWatch()
{
    if (!g_ownWindow)
        return;
    // Only its own thread can destroy it; on any other it must at least stop calling into this library.
    if (!DestroyWindow(g_ownWindow)) {
        SetWindowLongA(g_ownWindow, GWL_WNDPROC, reinterpret_cast<LONG>(DefWindowProcA));
        PostMessageA(g_ownWindow, WM_CLOSE, 0, 0);
    }
    UnregisterClassA(kLogonWindowClass, base::ThisModule());
}

void SetLoggedOnThroughWindows(bool loggedOn)
{
    if (const HWND window = FindLogonWindow())
        SetWindowLongA(window, GWL_USERDATA, loggedOn ? kLoggedOnThroughWindows : 0);
}

} // namespace provider

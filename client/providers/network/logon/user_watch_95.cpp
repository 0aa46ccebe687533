#include "client/providers/network/logon/user_watch_95.h"

#include "client/providers/logon_window.h"
#include "client/providers/network/library.h"
#include "client/shared/login_state.h"
#include "orvex/login.h"

namespace provider {
namespace {

HWND g_ownWindow;

void MarkLogin(LONG mark)
{
    if (const HWND window = FindLogonWindow()) {
        SetPropA(window, kMarkedLogin, PresentLogin());
        SetWindowLongA(window, GWL_USERDATA, mark);
    }
}

LRESULT CALLBACK Watch(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_USERCHANGED) {
        base::Guarded([] {
            if (LoginMark() != kLoggedOnThroughWindows && !client::LoggedInUser().empty())
                EndLogin();
        });
    }
    return DefWindowProcA(window, message, wParam, lParam);
}

} // namespace

void StartUserWatch()
{
    g_isLogoutOwed = [] { return LoginMark() == kLogoutOwed; };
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

void NoteLogonThroughWindows()
{
    MarkLogin(kLoggedOnThroughWindows);
}

void EndLogin()
{
    const VEV_STATUS status = VevPcLogout();
    MarkLogin(status == VEV_OK || status == VEV_NOBODY_TO_LOG_OUT ? 0 : kLogoutOwed);
}

bool EndOwedLogin()
{
    if (LoginMark() == kLogoutOwed)
        EndLogin();
    return LoginMark() != kLogoutOwed;
}

} // namespace provider

#include "client/providers/print/listener.h"

#include "client/providers/print/edition.h"
#include "client/providers/print/queue.h"
#include "client/shared/hidden_window.h"
#include "orvex/login.h"
#include "platform/base/guarded.h"

namespace spooler {
namespace {

constexpr UINT_PTR kSweepTimer = 1;

LRESULT CALLBACK Listen(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    static const UINT loginOrLogout = RegisterWindowMessageA(VEV_LOGIN_LOGOUT_MESSAGE);
    if ((message == loginOrLogout && !wParam) || (message == WM_ENDSESSION && wParam))
        base::Guarded(EndAllSessions);
    else if (message == WM_TIMER)
        base::Guarded(EndIdleSessions);
    else if (message == WM_CREATE && kEdition.sweepMilliseconds)
        SetTimer(window, kSweepTimer, kEdition.sweepMilliseconds, nullptr);
    else if (message == WM_DESTROY)
        PostQuitMessage(0);
    return DefWindowProcA(window, message, wParam, lParam);
}

} // namespace

void StartListener()
{
    client::KeepLibraryLoaded();
    base::StartThread([] { client::RunHiddenWindow(kListenerClass, Listen); });
}

} // namespace spooler

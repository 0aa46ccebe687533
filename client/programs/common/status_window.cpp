#include "client/programs/common/status_window.h"

#include <algorithm>

namespace programs {
namespace {

constexpr UINT_PTR kClosingTimer = 1;
constexpr DWORD kSecond = 1000;

} // namespace

void StatusWindow::AwaitDismissal(DWORD seconds)
{
    Enable({IDOK}, true);
    Focus(IDOK);
    if (seconds)
        SetTimer(Window(), kClosingTimer, std::min<DWORD>(seconds, USER_TIMER_MAXIMUM / kSecond) * kSecond, nullptr);

    for (MSG message; !m_isDismissed && GetMessageA(&message, nullptr, 0, 0) > 0;) {
        if (!IsDialogMessageA(Window(), &message)) {
            TranslateMessage(&message);
            DispatchMessageA(&message);
        }
    }
    KillTimer(Window(), kClosingTimer);
}

void StatusWindow::OnCommand(int id, int)
{
    if (id != IDOK && id != IDCANCEL)
        return;
    m_isDismissed = true;
    // A command that another thread has sent does not make GetMessage return.
    PostMessageA(Window(), WM_NULL, 0, 0);
}

std::optional<LRESULT> StatusWindow::OnMessage(UINT message, WPARAM wParam, LPARAM)
{
    m_isDismissed |= message == WM_TIMER && wParam == kClosingTimer;
    return std::nullopt;
}

} // namespace programs

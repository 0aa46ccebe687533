#include "platform/appfw/modal_window.h"

#include "platform/appfw/threads.h"
#include "platform/base/scope_exit.h"

namespace appfw {
namespace {

/// A window property, which unlike a member can be read safely from any thread.
constexpr char kModalProperty[] = "OrvexModal";

thread_local HWND innermostOfThread = nullptr;

HWND VisibleWindowOwnedBy(HWND owner)
{
    for (HWND window = GetTopWindow(nullptr); window; window = GetWindow(window, GW_HWNDNEXT)) {
        const CWnd candidate(window);
        if (GetWindow(window, GW_OWNER) == owner && candidate.IsVisible() && candidate.IsOfClass("#32770"))
            return window;
    }
    return nullptr;
}

} // namespace

int ModalWindow::DoModal(HWND owner)
{
    owner = owner ? GetAncestor(owner, GA_ROOT) : CurrentOwner();
    const bool disablesOwner = owner && IsWindowEnabled(owner);
    if (disablesOwner)
        EnableWindow(owner, FALSE);
    m_modal = true;
    m_result.reset();

    const base::ScopeExit close([&, outer = innermostOfThread] {
        innermostOfThread = outer;
        // Windows activates another program unless the owner is enabled before the window goes.
        if (disablesOwner)
            EnableWindow(owner, TRUE);
        if (Handle())
            RemovePropA(*this, kModalProperty);
        Destroy();
        m_modal = false;
    });

    if (!CreateModeless(owner))
        return m_result.value_or(kNotShown);
    RunLoop();
    return m_result.value_or(IDCANCEL);
}

void ModalWindow::RunLoop()
{
    if (m_result || IsQuitting())
        return;
    Show();
    // The first window of a new thread would open behind the one from which the user asked for it.
    // It became active while it was hidden, so its caption has to be told separately.
    if (!GetWindow(*this, GW_OWNER) && SetForegroundWindow(*this))
        Send(WM_NCACTIVATE, TRUE);
    while (!m_result && Handle() && PumpMessage()) {
    }
}

void ModalWindow::Adopt(HWND window)
{
    Attach(window);
    if (m_modal) {
        innermostOfThread = window;
        SetPropA(window, kModalProperty, window);
    }
    if (auto* thread = MessageThread::Current(); thread && !thread->MainWindow())
        thread->SetMainWindow(window);
}

void ModalWindow::EndModal(int result)
{
    m_result = result;
    // When another thread sent the message that led here, the loop is still waiting for a posted one.
    Post(WM_NULL);
}

bool IsInModalLoop(HWND window)
{
    return window && GetPropA(window, kModalProperty);
}

HWND FindModalWindow(HWND window)
{
    const HWND above = window && !IsWindowEnabled(window) ? VisibleWindowOwnedBy(window) : nullptr;
    return above ? FindModalWindow(above) : window;
}

HWND CurrentOwner()
{
    if (const HWND active = GetActiveWindow(); active && IsWindowEnabled(active))
        return active;
    if (IsWindow(innermostOfThread))
        return innermostOfThread;
    const auto* thread = MessageThread::Current();
    return thread ? thread->MainWindow() : nullptr;
}

} // namespace appfw

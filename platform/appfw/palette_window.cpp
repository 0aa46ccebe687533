#include "platform/appfw/palette_window.h"

namespace appfw {
namespace {

constexpr DWORD kStyle = WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_CLIPCHILDREN;
constexpr DWORD kExtendedStyle = WS_EX_TOOLWINDOW;
constexpr LONG kLeastSize = 36;

} // namespace

PaletteWindow::PaletteWindow(Toolbar& toolbar) : m_toolbar(toolbar)
{
    OnMessage(WM_CLOSE, [this] {
        SetWanted(false);
        return 0;
    });
    // The commands are meant for the view that has the focus.
    OnMessage(WM_MOUSEACTIVATE, [] { return MA_NOACTIVATE; });
    OnMessage(WM_EXITSIZEMOVE, [this] {
        FitToolbar(Width(ClientRect()));
        SetActiveWindow(GetWindow(*this, GW_OWNER));
    });
    // A column of buttons is narrower than a window may usually be.
    OnMessage(WM_GETMINMAXINFO, [](const Message& message) {
        message.Record<MINMAXINFO>().ptMinTrackSize = {kLeastSize, kLeastSize};
        return 0;
    });
}

bool PaletteWindow::Create(HWND owner, const RECT& bounds)
{
    if (!CWnd::Create({.text = m_toolbar.GetText(),
                       .style = kStyle,
                       .extendedStyle = kExtendedStyle,
                       .bounds = bounds,
                       .parent = owner}))
        return false;
    SetParent(m_toolbar, *this);
    m_toolbar.Show();
    FitToolbar(Width(ClientRect()));
    return true;
}

void PaletteWindow::SetWanted(bool wanted)
{
    m_wanted = wanted;
    FollowOwner();
}

void PaletteWindow::FollowOwner() const
{
    ShowWindow(*this, m_wanted && IsWindowVisible(GetWindow(*this, GW_OWNER)) ? SW_SHOWNA : SW_HIDE);
}

void PaletteWindow::FitToolbar(int width) const
{
    const SIZE size = m_toolbar.Wrap(width);
    RECT frame{0, 0, size.cx, size.cy};
    AdjustWindowRectEx(&frame, kStyle, FALSE, kExtendedStyle);
    SetWindowPos(*this, nullptr, 0, 0, Width(frame), Height(frame), SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

} // namespace appfw

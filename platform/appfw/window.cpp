#include "platform/appfw/window.h"

#include "platform/base/focus.h"
#include "platform/base/strings.h"
#include "platform/base/window_placement.h"

#include <algorithm>

namespace appfw {
namespace {

void ChangeBits(HWND window, int index, DWORD remove, DWORD add)
{
    const DWORD before = GetWindowLongA(window, index);
    const DWORD after = (before & ~remove) | add;
    if (after == before)
        return;
    SetWindowLongA(window, index, after);
    SetWindowPos(window, nullptr, 0, 0, 0, 0,
                 SWP_FRAMECHANGED | SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

} // namespace

void RegisterCommonControls()
{
    static constexpr INITCOMMONCONTROLSEX kControls{sizeof kControls, ICC_WIN95_CLASSES | ICC_COOL_CLASSES};
    [[maybe_unused]] static const bool registered = InitCommonControlsEx(&kControls);
}

bool CWnd::IsOfClass(std::string_view className) const
{
    char name[MAX_PATH] = {};
    GetClassNameA(m_window, name, sizeof name);
    return base::EqualsNoCase(name, className);
}

LRESULT CWnd::Send(UINT message, WPARAM wParam, LPARAM lParam) const
{
    return m_window ? SendMessageA(m_window, message, wParam, lParam) : 0;
}

LRESULT CWnd::Send(UINT message, WPARAM wParam, const void* record) const
{
    return Send(message, wParam, reinterpret_cast<LPARAM>(record));
}

bool CWnd::Post(UINT message, WPARAM wParam, LPARAM lParam) const
{
    return m_window && PostMessageA(m_window, message, wParam, lParam);
}

std::string CWnd::GetText() const
{
    std::string text(GetWindowTextLengthA(m_window), '\0');
    text.resize(GetWindowTextA(m_window, text.data(), text.size() + 1));
    return text;
}

void CWnd::SetText(const Text& text) const
{
    SetWindowTextA(m_window, text.c_str());
}

void CWnd::Enable(bool enable) const
{
    if (!enable && (Style() & WS_CHILD))
        base::ReleaseFocus(m_window);
    EnableWindow(m_window, enable);
}

void CWnd::Show(bool show) const
{
    ShowWindow(m_window, show ? SW_SHOW : SW_HIDE);
}

void CWnd::Focus() const
{
    if (m_window)
        SetFocus(m_window);
}

void CWnd::ChangeStyle(DWORD remove, DWORD add) const
{
    ChangeBits(m_window, GWL_STYLE, remove, add);
}

void CWnd::ChangeExtendedStyle(DWORD remove, DWORD add) const
{
    ChangeBits(m_window, GWL_EXSTYLE, remove, add);
}

void CWnd::SetIcon(UINT id, const Module& module) const
{
    Send(WM_SETICON, ICON_BIG, module.Icon(id));
    Send(WM_SETICON, ICON_SMALL, module.Icon(id, GetSystemMetrics(SM_CXSMICON)));
}

RECT CWnd::ClientRect() const
{
    RECT rect{};
    GetClientRect(m_window, &rect);
    return rect;
}

RECT CWnd::ScreenRect() const
{
    RECT rect{};
    GetWindowRect(m_window, &rect);
    return rect;
}

RECT CWnd::Bounds() const
{
    RECT rect = ScreenRect();
    MapWindowPoints(HWND_DESKTOP, GetAncestor(m_window, GA_PARENT), reinterpret_cast<POINT*>(&rect), 2);
    return rect;
}

void CWnd::SetBounds(const RECT& bounds) const
{
    SetWindowPos(m_window, nullptr, bounds.left, bounds.top, std::max(Width(bounds), 0), std::max(Height(bounds), 0),
                 SWP_NOZORDER | SWP_NOACTIVATE);
}

POINT CWnd::ToScreen(POINT client) const
{
    ClientToScreen(m_window, &client);
    return client;
}

POINT CWnd::ToClient(POINT screen) const
{
    ScreenToClient(m_window, &screen);
    return screen;
}

void CWnd::CentreWindow() const
{
    const CWnd owner(GetWindow(m_window, GW_OWNER));
    if (owner.IsVisible() && !IsIconic(owner))
        base::CenterOnWindow(m_window, owner);
    else
        base::CenterOnScreen(m_window);
}

} // namespace appfw

// The list box's keyboard, scroll bar and mouse.
#include "client/support/library/list_box/list_box.h"

#include <windowsx.h>

#include <algorithm>
#include <utility>

namespace support {
namespace {

constexpr UINT_PTR kDragTimer = 1;
constexpr UINT kDragMilliseconds = 10;

bool IsLetterOrDigitKey(UINT key)
{
    return (key >= '0' && key <= '9') || (key >= 'A' && key <= 'Z');
}

} // namespace

std::optional<LRESULT> ListBox::OnInput(UINT message, WPARAM wParam, LPARAM lParam)
{
    const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
    case WM_KEYDOWN:
        OnKey(wParam);
        return 0;
    case WM_VSCROLL:
        OnScroll(LOWORD(wParam), HIWORD(wParam));
        return 0;
    case WM_LBUTTONDOWN:
        OnButtonDown(point);
        return 0;
    case WM_MOUSEMOVE:
        if (!m_drag)
            return 0;
        m_drag = point;
        if (const auto index = IndexAt(point))
            MoveCaret(*index);
        return 0;
    case WM_TIMER:
        OnDragTimer();
        return 0;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
        EndDrag();
        return 0;
    case WM_LBUTTONDBLCLK:
        if (const auto index = IndexAt(point)) {
            MoveCaret(*index);
            Notify(DLN_DBLCLK);
        }
        return 0;
    default:
        return std::nullopt;
    }
}

void ListBox::OnKey(UINT key)
{
    switch (key) {
    case VK_UP:
        return OnScroll(SB_LINEUP, 0);
    case VK_DOWN:
        return OnScroll(SB_LINEDOWN, 0);
    case VK_PRIOR:
        return OnScroll(SB_PAGEUP, 0);
    case VK_NEXT:
        return OnScroll(SB_PAGEDOWN, 0);
    case VK_HOME:
        return OnScroll(SB_TOP, 0);
    case VK_END:
        return OnScroll(SB_BOTTOM, 0);
    case VK_SPACE:
        if (const Entry* caret = CaretEntry())
            ToggleChosen(caret->name);
        return;
    case VK_BACK:
        if (!m_prefix.empty())
            SeekPrefix(m_prefix.substr(0, m_prefix.size() - 1));
        return;
    default:
        if (m_source && IsLetterOrDigitKey(key) && m_prefix.size() < kLongestPrefix)
            SeekPrefix(m_prefix + static_cast<char>(key));
    }
}

void ListBox::OnScroll(UINT request, int position)
{
    const int page = std::max(m_rows - 1, 1);
    switch (request) {
    case SB_LINEUP:
        return MoveCaret(m_caret - 1);
    case SB_LINEDOWN:
        return MoveCaret(m_caret + 1);
    case SB_PAGEUP:
        return MoveCaret(m_caret - page);
    case SB_PAGEDOWN:
        return MoveCaret(m_caret + page);
    case SB_TOP:
        return MoveToPosition(0);
    case SB_BOTTOM:
        return MoveToPosition(kLastScrollPosition);
    case SB_THUMBPOSITION:
        return MoveToPosition(position);
    }
}

void ListBox::OnButtonDown(POINT point)
{
    SetFocus(m_window);
    if (const auto index = IndexAt(point)) {
        ToggleChosen(m_cache.Find(*index)->name);
        MoveCaret(*index);
    }
    SetCapture(m_window);
    SetTimer(m_window, kDragTimer, kDragMilliseconds, nullptr);
    m_drag = point;
}

void ListBox::OnDragTimer()
{
    if (m_drag && m_drag->y < 0)
        MoveCaret(m_top - 1);
    else if (m_drag && m_drag->y >= Client().bottom)
        MoveCaret(m_top + WholeRows());
}

void ListBox::EndDrag()
{
    if (!std::exchange(m_drag, std::nullopt))
        return;
    KillTimer(m_window, kDragTimer);
    if (GetCapture() == m_window)
        ReleaseCapture();
}

std::optional<int> ListBox::IndexAt(POINT point) const
{
    const RECT client = Client();
    const int index = m_top + point.y / m_rowHeight;
    return PtInRect(&client, point) && m_cache.Find(index) ? std::optional(index) : std::nullopt;
}

} // namespace support

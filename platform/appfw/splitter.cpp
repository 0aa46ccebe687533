#include "platform/appfw/splitter.h"

#include <algorithm>

namespace appfw {
namespace {

constexpr int kBarWidth = 4;
constexpr int kKeyStep = 16;

} // namespace

bool Splitter::Create(HWND parent, UINT id)
{
    return CWnd::Create({.style = WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, .parent = parent, .id = id});
}

void Splitter::SetPanes(HWND left, HWND right, int leftWidth)
{
    m_panes = {left, right};
    m_wantedWidth = leftWidth;
    Layout();
}

POINT Splitter::Turned(POINT point) const
{
    return m_arrangement == Arrangement::Stacked ? POINT{point.y, point.x} : point;
}

POINT Splitter::Extent() const
{
    const RECT area = ClientRect();
    return Turned({area.right, area.bottom});
}

void Splitter::ShowSizingCursor() const
{
    SetCursor(LoadCursorA(nullptr, m_arrangement == Arrangement::Stacked ? IDC_SIZENS : IDC_SIZEWE));
}

int Splitter::LeftWidth() const
{
    const int room = Extent().x - kBarWidth;
    return std::max({std::min(m_wantedWidth, room - m_minimums[1]), m_minimums[0], 0});
}

Splitter::Column Splitter::GetColumn(int column) const
{
    // Not the left pane's actual width, which shrinks to nothing while the frame is minimised.
    const int width = column == 0 ? m_wantedWidth : std::max<int>(Extent().x - kBarWidth - LeftWidth(), 0);
    return {width, m_minimums.at(column)};
}

void Splitter::SetColumn(int column, Column sizes)
{
    m_minimums.at(column) = std::max(sizes.minimum, 0);
    if (column == 0)
        m_wantedWidth = sizes.width;
    Layout();
}

void Splitter::Layout() const
{
    const RECT area = ClientRect();
    const POINT firstEnd = Turned({LeftWidth(), Extent().y});
    const POINT secondStart = Turned({LeftWidth() + kBarWidth, 0});
    CWnd(m_panes[0]).SetBounds({0, 0, firstEnd.x, firstEnd.y});
    CWnd(m_panes[1]).SetBounds({secondStart.x, secondStart.y, area.right, area.bottom});
}

void Splitter::MoveBar(int leftWidth)
{
    m_wantedWidth = leftWidth;
    m_wantedWidth = LeftWidth();
    Layout();
}

void Splitter::BeginDrag(int grip)
{
    m_grip = grip;
    m_widthBeforeDrag = m_wantedWidth;
    m_focusBeforeDrag = SetFocus(*this);
    SetCapture(*this);
    ShowSizingCursor();
}

void Splitter::PutCursorOnBar() const
{
    const POINT onBar = ToScreen(Turned({LeftWidth(), Extent().y / 2}));
    SetCursorPos(onBar.x, onBar.y);
}

void Splitter::BeginKeyboardSplit()
{
    PutCursorOnBar();
    BeginDrag(0);
}

void Splitter::DragByKey(WPARAM key)
{
    const POINT step = Turned({(key == VK_RIGHT) - (key == VK_LEFT), (key == VK_DOWN) - (key == VK_UP)});
    if (step.x) {
        MoveBar(LeftWidth() + step.x * kKeyStep);
        // Windows also reports a mouse that has not moved, and the bar follows it.
        PutCursorOnBar();
    }
    if (key == VK_ESCAPE)
        MoveBar(m_widthBeforeDrag);
    if (key == VK_ESCAPE || key == VK_RETURN)
        EndDrag();
}

void Splitter::EndDrag()
{
    if (!std::exchange(m_grip, std::nullopt))
        return;
    if (GetCapture() == Handle())
        ReleaseCapture();
    CWnd(m_focusBeforeDrag).Focus();
}

bool Splitter::PreTranslateMessage(MSG& message)
{
    // The frame's accelerators would take Enter and Escape.
    if (!m_grip || message.message != WM_KEYDOWN)
        return CWnd::PreTranslateMessage(message);
    DragByKey(message.wParam);
    return true;
}

LRESULT Splitter::Default(const Message& message)
{
    switch (message.id) {
    case WM_SIZE:
        Layout();
        break;
    case WM_SETCURSOR:
        if (reinterpret_cast<HWND>(message.wParam) != Handle())
            break;
        ShowSizingCursor();
        return TRUE;
    case WM_LBUTTONDOWN:
        if (!m_grip)
            BeginDrag(Turned(message.Point()).x - LeftWidth());
        break;
    case WM_MOUSEMOVE:
        if (m_grip)
            MoveBar(Turned(message.Point()).x - *m_grip);
        break;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
        EndDrag();
        break;
    }
    return CWnd::Default(message);
}

} // namespace appfw

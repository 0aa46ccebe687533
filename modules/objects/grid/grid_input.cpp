// The grid's keyboard and mouse.
#include "modules/objects/grid/grid.h"

#include <algorithm>

namespace modules {

appfw::Reply CGrid::PressKey(const appfw::Message& message)
{
    switch (const UINT key = message.wParam) {
    case VK_TAB:
        SendMessageA(GetAncestor(*this, GA_ROOT), WM_NEXTDLGCTL, GetKeyState(VK_SHIFT) < 0, FALSE);
        return 0;
    case VK_SPACE:
        SwitchCurrentCell();
        return 0;
    case VK_HOME:
    case VK_END:
    case VK_LEFT:
    case VK_UP:
    case VK_RIGHT:
    case VK_DOWN:
        MoveCursor(key);
        return 0;
    default:
        return std::nullopt;
    }
}

void CGrid::SwitchCurrentCell()
{
    if (m_dragging || !IsValid(m_current) || Cell(m_current).text)
        return;
    SetCellState(m_current, !GetCellState(m_current));
    MoveCursor(VK_RIGHT);
}

/// Past the end of a row or column lies the start of the next, and past the last cell the first.
CellPosition CGrid::Neighbour(CellPosition at, UINT arrow) const
{
    const int count = m_columns * m_rows;
    const int step = arrow == VK_RIGHT || arrow == VK_DOWN ? 1 : count - 1;
    if (arrow == VK_LEFT || arrow == VK_RIGHT) {
        const int index = (at.row * m_columns + at.column + step) % count;
        return {index % m_columns, index / m_columns};
    }
    const int index = (at.column * m_rows + at.row + step) % count;
    return {index / m_rows, index % m_rows};
}

void CGrid::MoveCursor(UINT key)
{
    if (m_dragging || m_cells.empty())
        return;
    CellPosition at = m_current;
    if (!IsValid(at)) {
        at = {0, 0};
        key = VK_HOME;
    }

    const UINT arrow = key == VK_HOME ? VK_RIGHT : key == VK_END ? VK_LEFT : key;
    at = key == arrow ? Neighbour(at, arrow) : CellPosition{key == VK_HOME ? 0 : m_columns - 1, at.row};
    for (size_t tried = 0; tried < m_cells.size(); ++tried, at = Neighbour(at, arrow)) {
        if (IsCellSelectable(at)) {
            InvalidateCell(std::exchange(m_current, at));
            InvalidateCell(at);
            return;
        }
    }
}

std::optional<CellPosition> CGrid::SelectableCellAt(POINT point) const
{
    const auto hit = std::ranges::find_if(m_cells, [&](const CGridCell& cell) { return PtInRect(&cell.area, point); });
    if (hit == m_cells.end() || !hit->selectable)
        return std::nullopt;
    const int index = hit - m_cells.begin();
    return CellPosition{index % m_columns, index / m_columns};
}

CGrid::Block CGrid::BlockUpTo(CellPosition corner) const
{
    const auto [left, right] = std::minmax(m_current.column, corner.column);
    const auto [top, bottom] = std::minmax(m_current.row, corner.row);
    return {{left, top}, {right, bottom}};
}

void CGrid::StartDrag(const appfw::Message& message)
{
    if (!HasFocus())
        SetFocus(*this);
    const auto hit = SelectableCellAt(message.Point());
    if (!hit || m_dragging)
        return;
    InvalidateCell(std::exchange(m_current, *hit));
    SetCapture(*this);
    m_dragging = true;
    m_dragFrame = GetCellRect(*hit);
    Invalidate(false);
}

void CGrid::ContinueDrag(const appfw::Message& message)
{
    if (const auto hit = m_dragging ? SelectableCellAt(message.Point()) : std::nullopt) {
        m_dragFrame = AreaAround(BlockUpTo(*hit));
        Invalidate(false);
    }
}

void CGrid::FinishDrag(const appfw::Message& message)
{
    if (!m_dragging)
        return;
    StopDragging();
    ReleaseCapture();
    if (const auto hit = SelectableCellAt(message.Point()))
        SwitchBlock(BlockUpTo(*hit));
}

void CGrid::StopDragging()
{
    if (!std::exchange(m_dragging, false))
        return;
    // Painting the cells also covers whatever another window wiped out during the drag.
    m_dragFrame = m_drawnDragFrame = {};
    Invalidate(false);
}

void CGrid::SwitchBlock(const Block& block)
{
    const bool on = !GetCellState(block.first);
    for (int row = block.first.row; row <= block.last.row; ++row) {
        for (int column = block.first.column; column <= block.last.column; ++column)
            Switch({column, row}, on);
    }
    NotifyParent();
    Invalidate(AreaAround(block), false);
}

} // namespace modules

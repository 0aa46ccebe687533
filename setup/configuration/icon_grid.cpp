#include "setup/configuration/icon_grid.h"

#include <algorithm>

namespace configuration {
namespace {

constexpr POINT kFirstPlace{30, 10};
constexpr int kColumnWidth = 64;
/// From an icon's left edge: what another icon behind it needs.
constexpr int kRoomForNext = 112;
/// Of an item without the two lines of its label.
constexpr int kItemHeight = 50;
constexpr int kReachLeft = 12, kReachRight = 44;

} // namespace

IconGrid::IconGrid(int items, int clientWidth, int lineHeight)
    : m_items(items), m_columns(1), m_rowHeight(kItemHeight + 2 * lineHeight)
{
    for (int x = kFirstPlace.x; x + kRoomForNext <= clientWidth; x += kColumnWidth)
        ++m_columns;
}

SIZE IconGrid::WindowSize(int items)
{
    constexpr int kColumns = 4, kMargins = 50, kOneRow = 138, kFurtherRow = 74;
    return {std::min(items, kColumns) * kColumnWidth + kMargins, kOneRow + items / kColumns * kFurtherRow};
}

POINT IconGrid::Place(int item) const
{
    return {kFirstPlace.x + item % m_columns * kColumnWidth, kFirstPlace.y + item / m_columns * m_rowHeight};
}

std::optional<int> IconGrid::ItemAt(POINT point) const
{
    for (int item = 0; item < m_items; ++item) {
        const auto [x, y] = Place(item);
        if (point.x >= x - kReachLeft && point.x <= x + kReachRight && point.y >= y && point.y <= y + kItemHeight)
            return item;
    }
    return std::nullopt;
}

int IconGrid::Neighbour(int item, UINT key) const
{
    const int rowStart = item - item % m_columns;
    const int rowLength = std::min(m_columns, m_items - rowStart);
    switch (key) {
    case VK_LEFT:
        return rowStart + (item - rowStart + rowLength - 1) % rowLength;
    case VK_RIGHT:
        return rowStart + (item - rowStart + 1) % rowLength;
    case VK_UP:
        return item >= m_columns ? item - m_columns : item;
    case VK_DOWN:
        return item + m_columns < m_items ? item + m_columns : item;
    default:
        return item;
    }
}

} // namespace configuration

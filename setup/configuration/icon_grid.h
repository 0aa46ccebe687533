// Where the icons stand in a window of some width, and which is meant by a click or an arrow key.
#pragma once

#include <windows.h>

#include <optional>

namespace configuration {

class IconGrid {
public:
    IconGrid(int items, int clientWidth, int lineHeight);

    /// Of the window, frame included, when it opens.
    static SIZE WindowSize(int items);

    /// The top left corner of an item's icon.
    POINT Place(int item) const;
    std::optional<int> ItemAt(POINT point) const;
    /// Left and right wrap at the ends of the rows. Any other key, or a step out of the grid, stays on the item.
    int Neighbour(int item, UINT key) const;

private:
    int m_items;
    int m_columns;
    int m_rowHeight;
};

} // namespace configuration

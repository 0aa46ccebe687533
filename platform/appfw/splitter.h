// Two panes, with a bar between them that the user can drag.
#pragma once

#include "platform/appfw/window.h"

#include <array>

namespace appfw {

class Splitter : public CWnd {
public:
    struct Column {
        int width = 0;
        int minimum = 0;
    };

    /// In a stacked one, read "upper" for "left" and "height" for "width".
    enum class Arrangement {
        SideBySide,
        Stacked,
    };

    explicit Splitter(Arrangement arrangement = Arrangement::SideBySide) : m_arrangement(arrangement) {}

    bool Create(HWND parent, UINT id);
    /// The panes are children of this window. The right one takes the width that the left one leaves.
    void SetPanes(HWND left, HWND right, int leftWidth);

    /// Column 0 or 1.
    Column GetColumn(int column) const;
    void SetColumn(int column, Column sizes);

    /// Lets the user move the bar with the arrow keys or the mouse, until Enter, a click or Escape.
    void BeginKeyboardSplit();

    bool PreTranslateMessage(MSG& message) override;

protected:
    LRESULT Default(const Message& message) override;

private:
    /// From a point of the window to one of a splitter whose panes are side by side, or back.
    POINT Turned(POINT point) const;
    POINT Extent() const;
    void ShowSizingCursor() const;
    int LeftWidth() const;
    void Layout() const;
    void MoveBar(int leftWidth);
    void PutCursorOnBar() const;
    void BeginDrag(int grip);
    void DragByKey(WPARAM key);
    void EndDrag();

    Arrangement m_arrangement;
    std::array<HWND, 2> m_panes{};
    std::array<int, 2> m_minimums{};
    int m_wantedWidth = 0;
    int m_widthBeforeDrag = 0;
    /// Where within the bar the mouse holds it; nothing unless it is being dragged.
    std::optional<int> m_grip;
    HWND m_focusBeforeDrag = nullptr;
};

} // namespace appfw

// A window of cells, each a label or a switch that is set with the mouse or the keyboard.
#pragma once

#include "platform/appfw/graphics.h"
#include "platform/appfw/window.h"

#include <array>
#include <vector>

namespace modules {

struct CellPosition {
    int column = -1;
    int row = -1;

    bool operator==(const CellPosition&) const = default;
};

enum CellSide {
    kLeftSide,
    kTopSide,
    kRightSide,
    kBottomSide,
    kSideCount
};

/// Whatever a cell does not set comes from its grid. Pens and fonts stay their owner's.
struct CGridCell {
    /// A cell without an area is neither drawn nor hit.
    RECT area{};
    std::array<HPEN, kSideCount> sidePens{};
    /// A cell with a text is a label.
    std::optional<std::string> text;
    HFONT font = nullptr;
    std::optional<COLORREF> labelColor;
    std::optional<COLORREF> onColor;
    std::optional<COLORREF> offColor;
    bool on = false;
    bool selectable = true;
    UINT format = DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOCLIP | DT_NOPREFIX;
};

/// Size it and fill its cells, then create its window.
class CGrid : public appfw::CWnd {
public:
    CGrid();

    void SetSize(int columns, int rows);
    SIZE GetGridSize() const { return {m_columns, m_rows}; }
    /// These two move the cells that follow.
    void SetRowHeight(int row, int height);
    void SetColumnWidth(int column, int width);

    RECT GetCellRect(CellPosition at) const { return Cell(at).area; }
    void SetCellRect(CellPosition at, const RECT& area) { Cell(at).area = area; }
    std::string GetCellText(CellPosition at) const { return Cell(at).text.value_or(""); }
    void SetCellText(CellPosition at, const appfw::Text& text) { Cell(at).text = text.str(); }
    bool GetCellState(CellPosition at) const { return Cell(at).on; }
    /// Turns a label into a switch. The parent is notified of a change.
    void SetCellState(CellPosition at, bool on);
    bool IsCellSelectable(CellPosition at) const { return Cell(at).selectable; }
    void SetCellSelectable(CellPosition at, bool selectable) { Cell(at).selectable = selectable; }

    /// By default a cell draws its left and top side, and only the outermost cells close the grid.
    HPEN GetCellSidePen(CellPosition at, CellSide side) const;
    void SetCellSidePen(CellPosition at, CellSide side, HPEN pen) { Cell(at).sidePens[side] = pen; }
    HFONT GetCellFont(CellPosition at) const { return Cell(at).font ? Cell(at).font : m_font; }
    void SetCellFont(CellPosition at, HFONT font) { Cell(at).font = font; }
    UINT GetCellFormat(CellPosition at) const { return Cell(at).format; }
    void SetCellFormat(CellPosition at, UINT format) { Cell(at).format = format; }
    COLORREF GetCellLabelColor(CellPosition at) const { return Cell(at).labelColor.value_or(m_labelColor); }
    void SetCellLabelColor(CellPosition at, COLORREF color) { Cell(at).labelColor = color; }
    COLORREF GetCellOnColor(CellPosition at) const { return Cell(at).onColor.value_or(m_onColor); }
    void SetCellOnColor(CellPosition at, COLORREF color) { Cell(at).onColor = color; }
    COLORREF GetCellOffColor(CellPosition at) const { return Cell(at).offColor.value_or(m_offColor); }
    void SetCellOffColor(CellPosition at, COLORREF color) { Cell(at).offColor = color; }

    /// The keyboard's cursor; there is none at first.
    CellPosition GetCurrentCell() const { return m_current; }
    void SetCurrentCell(CellPosition at) { m_current = at; }

    HFONT GetGridFont() const { return m_font; }
    void SetGridFont(HFONT font) { m_font = font; }
    COLORREF GetBackgroundColor() const { return m_backgroundColor; }
    void SetBackgroundColor(COLORREF color) { m_backgroundColor = color; }
    COLORREF GetOnColor() const { return m_onColor; }
    void SetOnColor(COLORREF color) { m_onColor = color; }
    COLORREF GetOffColor() const { return m_offColor; }
    void SetOffColor(COLORREF color) { m_offColor = color; }
    COLORREF GetLabelColor() const { return m_labelColor; }
    COLORREF GetFocusColor() const { return m_focusColor; }
    void SetFocusColor(COLORREF color) { m_focusColor = color; }
    HPEN GetThinPen() const { return m_thinPen.Get(); }
    HPEN GetThickPen() const { return m_thickPen.Get(); }
    HPEN GetNullPen() const { return m_nullPen.Get(); }

    /// Posted to the parent when cells were switched; 0 is none.
    UINT GetNotifyMessage() const { return m_notifyMessage; }
    void SetNotifyMessage(UINT message) { m_notifyMessage = message; }

    /// Repaints it at once.
    void InvalidateCell(CellPosition at) const;

private:
    struct Block {
        CellPosition first;
        CellPosition last;
    };

    bool IsValid(CellPosition at) const;
    CGridCell& Cell(CellPosition at) { return m_cells[at.column + at.row * m_columns]; }
    const CGridCell& Cell(CellPosition at) const { return m_cells[at.column + at.row * m_columns]; }
    /// Whether that changed it.
    bool Switch(CellPosition at, bool on);
    void NotifyParent() const;
    /// With the margin that thick lines and frames take.
    RECT AreaAround(const Block& block) const;

    LRESULT Erase(const appfw::Message& message) const;
    LRESULT Paint();
    void DrawCell(const appfw::PaintCanvas& canvas, CellPosition at, bool framed) const;

    appfw::Reply PressKey(const appfw::Message& message);
    void SwitchCurrentCell();
    void MoveCursor(UINT key);
    CellPosition Neighbour(CellPosition at, UINT arrow) const;

    std::optional<CellPosition> SelectableCellAt(POINT point) const;
    Block BlockUpTo(CellPosition corner) const;
    void StartDrag(const appfw::Message& message);
    void ContinueDrag(const appfw::Message& message);
    void FinishDrag(const appfw::Message& message);
    void StopDragging();
    void SwitchBlock(const Block& block);

    appfw::CFont m_ownFont;
    HFONT m_font;
    appfw::CPen m_thinPen{PS_SOLID, 1, RGB(0, 0, 0)};
    appfw::CPen m_thickPen{PS_SOLID, 2, RGB(0, 0, 0)};
    appfw::CPen m_nullPen{PS_NULL, 1, RGB(0, 0, 0)};
    COLORREF m_labelColor = GetSysColor(COLOR_BTNFACE);
    COLORREF m_onColor = RGB(0, 255, 0);
    COLORREF m_offColor = RGB(255, 255, 255);
    COLORREF m_focusColor = RGB(255, 255, 0);
    COLORREF m_backgroundColor = GetSysColor(COLOR_BTNFACE);

    int m_columns = 0;
    int m_rows = 0;
    std::vector<CGridCell> m_cells;
    CellPosition m_current;
    UINT m_notifyMessage = 0;

    bool m_dragging = false;
    RECT m_dragFrame{};
    RECT m_drawnDragFrame{};
};

} // namespace modules

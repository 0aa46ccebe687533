// A report list that draws its own rows, so that a selected one can be highlighted beyond its label.
#pragma once

#include "platform/appfw/graphics.h"
#include "platform/appfw/list_control.h"

namespace vt {

/// The window must have the styles LVS_REPORT and LVS_OWNERDRAWFIXED.
class COwnerDrawListCtrl : public appfw::CListCtrl {
public:
    enum class Highlight : unsigned {
        Label,
        Columns,
        /// To the right edge of the control.
        Row,
    };

    COwnerDrawListCtrl();

    /// Returns the former one. An unknown value is ignored.
    Highlight SetViewMode(Highlight highlight);
    /// Repaints the rows whose look depends on the focus.
    void RedrawSelection() const;

private:
    bool OnCreate() override;
    void DrawItem(const DRAWITEMSTRUCT& item) const;
    RECT HighlightedArea(int row, int labelWidth) const;
    void DrawImages(HDC context, const LVITEMA& item, bool highlighted) const;
    void DrawFurtherCells(const appfw::Canvas& canvas, int row, int margin, COLORREF colour) const;
    void InvalidateBeyondColumns() const;
    LRESULT OnFocusChange(const appfw::Message& message);
    bool ShowsSelectionAlways() const { return Style() & LVS_SHOWSELALWAYS; }

    Highlight m_highlight = Highlight::Label;
};

} // namespace vt

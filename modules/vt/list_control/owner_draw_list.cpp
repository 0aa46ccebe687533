/*
 * Draws the rows of a report list and sees to it that enough of them is repainted. DrawItem paints
 * a whole row: background, highlight, images, first column, further cells and focus frame, in that
 * order, as each lies on top of the one before. The highlight mode decides how far the coloured
 * area reaches. The paint and focus handlers invalidate what the control itself would leave stale,
 * namely the strip beyond the columns and the rows whose look depends on the focus.
 */
#include "modules/vt/list_control/owner_draw_list.h"

namespace vt {
namespace {

// DT_VCENTER works only together with DT_SINGLELINE, and DT_NOPREFIX keeps an ampersand in a cell
// from being taken as an underline mark.
constexpr UINT kCellFormat = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;
constexpr int kStateImageShift = 12;

UINT AlignmentOf(const LVCOLUMNA& column)
{
    const int justification = column.fmt & LVCFMT_JUSTIFYMASK;
    return justification == LVCFMT_RIGHT ? DT_RIGHT : justification == LVCFMT_CENTER ? DT_CENTER : DT_LEFT;
}

// This can only narrow the clipping region. Getting a wider one back takes a restored device
// context.
void ClipTo(const appfw::Canvas& canvas, const RECT& area)
{
    IntersectClipRect(canvas.Get(), area.left, area.top, area.right, area.bottom);
}

} // namespace

COwnerDrawListCtrl::COwnerDrawListCtrl()
{
    OnMessage(appfw::Reflected(WM_DRAWITEM), [this](const appfw::Message& message) {
        DrawItem(message.Record<DRAWITEMSTRUCT>());
        return TRUE;
    });
    OnMessage(WM_PAINT, &COwnerDrawListCtrl::InvalidateBeyondColumns);
    OnMessage(WM_SETFOCUS, &COwnerDrawListCtrl::OnFocusChange);
    OnMessage(WM_KILLFOCUS, &COwnerDrawListCtrl::OnFocusChange);
    // An editor over a cell would not move with it; taking the focus ends it.
    for (const UINT scroll : {WM_HSCROLL, WM_VSCROLL}) {
        OnMessage(scroll, [this] {
            if (!HasFocus())
                SetFocus(*this);
        });
    }
}

bool COwnerDrawListCtrl::OnCreate()
{
    ChangeStyle(0, LVS_SHOWSELALWAYS);
    return true;
}

COwnerDrawListCtrl::Highlight COwnerDrawListCtrl::SetViewMode(Highlight highlight)
{
    // The enumeration is unsigned, so this one comparison catches every value outside it.
    if (highlight > Highlight::Row)
        return m_highlight;
    Invalidate();
    return std::exchange(m_highlight, highlight);
}

// The area starts at the label, leaving the images out. In Label mode it ends with the text or the
// column, whichever comes first: a label from 20 to 120 with a width of 48 gives 20 to 68. In
// Columns mode the right edge of the row's bounds stands.
RECT COwnerDrawListCtrl::HighlightedArea(int row, int labelWidth) const
{
    const RECT label = RowRect(row, LVIR_LABEL).value_or(RECT{});
    RECT area = RowRect(row, LVIR_BOUNDS).value_or(RECT{});
    area.left = label.left;
    if (m_highlight == Highlight::Label)
        area.right = std::min(label.left + labelWidth, label.right);
    else if (m_highlight == Highlight::Row)
        area.right = ClientRect().right;
    return area;
}

void COwnerDrawListCtrl::DrawItem(const DRAWITEMSTRUCT& drawing) const
{
    const int row = drawing.itemID;
    // The full state mask also brings the state image and overlay bits, which DrawImages takes
    // from the same item.
    LVITEMA item{.mask = LVIF_IMAGE | LVIF_STATE, .iItem = row, .stateMask = ~0u};
    if (!Send(LVM_GETITEMA, 0, &item))
        return;
    // A drop target is highlighted whether or not the list has the focus; a selected row needs the
    // focus or the style that always shows the selection.
    const bool highlighted =
        (item.state & LVIS_DROPHILITED) || ((item.state & LVIS_SELECTED) && (HasFocus() || ShowsSelectionAlways()));
    const COLORREF plainText = GetSysColor(COLOR_WINDOWTEXT);
    const COLORREF text = highlighted ? GetSysColor(COLOR_HIGHLIGHTTEXT) : plainText;

    const appfw::Canvas canvas(drawing.hDC);
    const std::string label = Cell(row);
    // Two spaces' width, measured in the current font. The label has half of it on its left, and
    // further cells have all of it on both sides.
    const int margin = 2 * canvas.Measure(" ").cx;
    const RECT area = HighlightedArea(row, canvas.Measure(label).cx + margin);
    RECT whole = RowRect(row, LVIR_BOUNDS).value_or(RECT{});
    // In Row mode the highlight can pass the last column, and the clipping has to let it through.
    whole.right = std::max(whole.right, area.right);
    ClipTo(canvas, whole);
    canvas.Fill(whole, GetSysColor(COLOR_WINDOW));
    if (highlighted)
        canvas.Fill(area, GetSysColor(COLOR_HIGHLIGHT));

    {
        // The narrower clipping keeps images and label inside column 0. It has to end with this
        // block, because the further cells lie outside it.
        const appfw::Canvas firstColumn(drawing.hDC);
        ClipTo(firstColumn, {whole.left, whole.top, whole.left + ColumnWidth(0), whole.bottom});
        DrawImages(drawing.hDC, item, highlighted);
        RECT place = RowRect(row, LVIR_LABEL).value_or(RECT{});
        place.left += margin / 2;
        place.right -= margin;
        firstColumn.Write(label, place, kCellFormat | DT_NOCLIP, text);
    }
    // In Label mode the highlight does not reach these cells, so they stand on the window colour
    // and need the plain text colour.
    DrawFurtherCells(canvas, row, margin, m_highlight == Highlight::Label ? plainText : text);
    if ((item.state & LVIS_FOCUSED) && HasFocus())
        canvas.FocusFrame(area);
}

void COwnerDrawListCtrl::DrawImages(HDC context, const LVITEMA& item, bool highlighted) const
{
    const auto draw = [&](int kind, int image, int part, UINT style) {
        const auto images = reinterpret_cast<HIMAGELIST>(Send(LVM_GETIMAGELIST, kind));
        // A missing image list, a part without a rectangle or a negative index means there is
        // nothing to draw.
        if (const auto place = RowRect(item.iItem, part); images && place && image >= 0)
            ImageList_Draw(images, image, context, place->left, place->top, ILD_TRANSPARENT | style);
    };
    // The state image number counts from 1, with 0 for none. State bits of 0x2000 shift down to 2
    // and select image 1, while 0 becomes -1 and is skipped.
    draw(LVSIL_STATE, static_cast<int>((item.state & LVIS_STATEIMAGEMASK) >> kStateImageShift) - 1, LVIR_BOUNDS, 0);
    // The overlay bits of an item's state sit where ImageList_Draw expects them, so they pass
    // through unshifted.
    draw(LVSIL_SMALL, item.iImage, LVIR_ICON, (item.state & LVIS_OVERLAYMASK) | (highlighted ? ILD_BLEND50 : 0));
}

void COwnerDrawListCtrl::DrawFurtherCells(const appfw::Canvas& canvas, int row, int margin, COLORREF colour) const
{
    const RECT bounds = RowRect(row, LVIR_BOUNDS).value_or(RECT{});
    int left = bounds.left + ColumnWidth(0);
    LVCOLUMNA column{.mask = LVCF_FMT | LVCF_WIDTH};
    // Asking for a column past the last one fails and ends the loop. With column 0 from 0 to 100,
    // column 1 being 80 wide and a margin of 8, the text of column 1 gets 108 to 172 and column 2
    // starts at 180.
    for (int index = 1; Send(LVM_GETCOLUMNA, index, &column); ++index, left += column.cx) {
        const RECT place{left + margin, bounds.top, left + column.cx - margin, bounds.bottom};
        canvas.Write(Cell(row, index), place, kCellFormat | AlignmentOf(column), colour);
    }
}

// The control repaints a row only as far as its columns go.
void COwnerDrawListCtrl::InvalidateBeyondColumns() const
{
    const auto first = RowRect(0, LVIR_BOUNDS);
    const int edge = ClientRect().right;
    RECT strip{};
    // Only Row mode draws past the columns. The update rectangle exists only until painting
    // validates the window, so this has to run before the control paints.
    if (m_highlight != Highlight::Row || Mode() != LVS_REPORT || !first || first->right >= edge ||
        !GetUpdateRect(*this, &strip, FALSE))
        return;
    // The strip keeps the height of the update rectangle and reaches at least one pixel into the
    // columns, so that it touches the rows themselves. With columns ending at 300, an update
    // starting at 350 is widened to start at 299.
    strip.left = std::min(first->right - 1, strip.left);
    strip.right = edge;
    Invalidate(strip, false);
}

LRESULT COwnerDrawListCtrl::OnFocusChange(const appfw::Message& message)
{
    const LRESULT result = Default(message);
    const auto other = reinterpret_cast<HWND>(message.wParam);
    // For both messages wParam is the other window involved. When the focus moves to or from an
    // editor inside the list, the rows are left as they are.
    const bool isOwnEditor = other && GetParent(other) == Handle();
    if (!isOwnEditor && Mode() == LVS_REPORT)
        RedrawSelection();
    return result;
}

void COwnerDrawListCtrl::RedrawSelection() const
{
    // If the selection always shows, only the focus frame depends on the focus, so the focused row
    // is enough.
    std::vector<int> rows = ShowsSelectionAlways() ? std::vector<int>() : SelectedRows();
    rows.push_back(FocusedRow());
    for (const int row : rows) {
        if (auto area = row < 0 ? std::nullopt : RowRect(row, LVIR_BOUNDS)) {
            area->left = RowRect(row, LVIR_LABEL).value_or(*area).left;
            Invalidate(*area, false);
        }
    }
    // Painting at once sends WM_PAINT, where InvalidateBeyondColumns adds the part of the rows
    // beyond the columns.
    PaintNow();
}

} // namespace vt

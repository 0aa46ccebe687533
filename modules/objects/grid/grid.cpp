// The grid's cells and their drawing.
#include "modules/objects/grid/grid.h"

namespace modules {
namespace {

constexpr int kFrameWidth = 2;

constexpr LOGFONTA kOwnFont{.lfHeight = 12,
                            .lfWeight = FW_NORMAL,
                            .lfCharSet = ANSI_CHARSET,
                            .lfOutPrecision = OUT_TT_PRECIS,
                            .lfFaceName = "MS Sans Serif"};

} // namespace

CGrid::CGrid() : m_ownFont(kOwnFont), m_font(m_ownFont.Get())
{
    OnMessage(WM_ERASEBKGND, &CGrid::Erase);
    OnMessage(WM_PAINT, &CGrid::Paint);
    for (const UINT focusChange : {WM_SETFOCUS, WM_KILLFOCUS})
        OnMessage(focusChange, [this] { InvalidateCell(m_current); });
    OnMessage(WM_GETDLGCODE, [] { return DLGC_WANTALLKEYS; });
    OnMessage(WM_NCHITTEST, [] { return HTCLIENT; });
    OnMessage(WM_KEYDOWN, &CGrid::PressKey);
    for (const UINT press : {WM_LBUTTONDOWN, WM_LBUTTONDBLCLK})
        OnMessage(press, &CGrid::StartDrag);
    OnMessage(WM_MOUSEMOVE, &CGrid::ContinueDrag);
    OnMessage(WM_LBUTTONUP, &CGrid::FinishDrag);
    OnMessage(WM_CAPTURECHANGED, &CGrid::StopDragging);
}

void CGrid::SetSize(int columns, int rows)
{
    m_columns = columns;
    m_rows = rows;
    m_cells.assign(columns * rows, {});
}

void CGrid::SetRowHeight(int row, int height)
{
    for (int column = 0; column < m_columns; ++column) {
        RECT& area = Cell({column, row}).area;
        const int growth = height - appfw::Height(area);
        area.bottom += growth;
        for (int later = row + 1; later < m_rows; ++later)
            OffsetRect(&Cell({column, later}).area, 0, growth);
    }
}

void CGrid::SetColumnWidth(int column, int width)
{
    for (int row = 0; row < m_rows; ++row) {
        RECT& area = Cell({column, row}).area;
        const int growth = width - appfw::Width(area);
        area.right += growth;
        for (int later = column + 1; later < m_columns; ++later)
            OffsetRect(&Cell({later, row}).area, growth, 0);
    }
}

bool CGrid::IsValid(CellPosition at) const
{
    return at.column >= 0 && at.column < m_columns && at.row >= 0 && at.row < m_rows;
}

bool CGrid::Switch(CellPosition at, bool on)
{
    Cell(at).text.reset();
    return std::exchange(Cell(at).on, on) != on;
}

void CGrid::SetCellState(CellPosition at, bool on)
{
    if (Switch(at, on))
        NotifyParent();
}

void CGrid::NotifyParent() const
{
    if (m_notifyMessage && Handle())
        PostMessageA(Parent(), m_notifyMessage, 0, 0);
}

HPEN CGrid::GetCellSidePen(CellPosition at, CellSide side) const
{
    if (const HPEN own = Cell(at).sidePens[side])
        return own;
    const bool drawnByNeighbour =
        (side == kRightSide && at.column < m_columns - 1) || (side == kBottomSide && at.row < m_rows - 1);
    return drawnByNeighbour ? GetNullPen() : GetThinPen();
}

RECT CGrid::AreaAround(const Block& block) const
{
    const RECT &first = Cell(block.first).area, &last = Cell(block.last).area;
    return {first.left - kFrameWidth, first.top - kFrameWidth, last.right + kFrameWidth, last.bottom + kFrameWidth};
}

void CGrid::InvalidateCell(CellPosition at) const
{
    if (!IsValid(at) || !Handle())
        return;
    Invalidate(AreaAround({at, at}), false);
    PaintNow();
}

LRESULT CGrid::Erase(const appfw::Message& message) const
{
    appfw::Canvas(reinterpret_cast<HDC>(message.wParam)).Fill(ClientRect(), m_backgroundColor);
    return TRUE;
}

LRESULT CGrid::Paint()
{
    const appfw::PaintCanvas canvas(*this);
    if (m_dragging) {
        // Drawing the old frame again removes it.
        for (const RECT& frame : {std::exchange(m_drawnDragFrame, m_dragFrame), m_dragFrame}) {
            if (!IsRectEmpty(&frame))
                canvas.FocusFrame(frame);
        }
        return 0;
    }

    for (int row = 0; row < m_rows; ++row) {
        for (int column = 0; column < m_columns; ++column)
            DrawCell(canvas, {column, row}, false);
    }
    // Last, since its frame reaches into its neighbours.
    if (IsValid(m_current) && IsCellSelectable(m_current) && HasFocus())
        DrawCell(canvas, m_current, true);
    return 0;
}

void CGrid::DrawCell(const appfw::PaintCanvas& canvas, CellPosition at, bool framed) const
{
    const CGridCell& cell = Cell(at);
    const RECT &area = cell.area, reach = AreaAround({at, at});
    if (RECT common; IsRectEmpty(&area) || !IntersectRect(&common, &reach, &canvas.Area()))
        return;

    if (cell.text) {
        canvas.Fill(area, GetCellLabelColor(at));
        canvas.UseFont(GetCellFont(at));
        canvas.Write(*cell.text, area, cell.format, GetSysColor(COLOR_BTNTEXT));
    } else {
        canvas.Fill(area, cell.on ? GetCellOnColor(at) : GetCellOffColor(at));
    }

    const appfw::CPen frame = framed ? appfw::CPen(PS_SOLID, kFrameWidth, m_focusColor) : appfw::CPen();
    const POINT corners[] = {
        {area.left, area.bottom}, {area.left, area.top}, {area.right, area.top}, {area.right, area.bottom}};
    for (const CellSide side : {kLeftSide, kTopSide, kRightSide, kBottomSide}) {
        if (const HPEN pen = framed ? frame.Get() : GetCellSidePen(at, side); pen != GetNullPen())
            canvas.Line(corners[side], corners[(side + 1) % kSideCount], pen);
    }
}

} // namespace modules

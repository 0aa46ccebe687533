#include "modules/objects/grid/login_time_grid.h"

#include "automation/interfaces/values.h"
#include "platform/base/strings.h"

namespace modules {
namespace {

using dirvale::kSaturday;
using dirvale::kSunday;

constexpr int kHeaderRow = 0;
constexpr int kLabelColumn = 0;

constexpr int kRowHeight = 16;
constexpr int kLabelWidth = 35;
constexpr int kQuarterWidth = 4;
/// An hour's last quarter is a pixel wider, to make up for the thick line that follows it.
constexpr int kHourWidth = kQuartersPerHour * kQuarterWidth + 1;

CellPosition CellOf(int day, int quarter)
{
    return {quarter + 1, day};
}

} // namespace

void CLoginTimeGrid::CreateAt(const appfw::CWnd& placeholder)
{
    const RECT place = placeholder.Bounds();
    Layout({place.left, place.top});
    SetWindowPos(m_grid, placeholder, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}

void CLoginTimeGrid::Layout(POINT corner)
{
    m_grid.SetSize(kQuartersPerDay + 1, kSaturday + 1);
    m_font = appfw::CFont(m_page.Font(), FW_NORMAL);
    m_grid.SetGridFont(m_font.Get());

    for (int row = kHeaderRow; row <= kSaturday; ++row)
        m_grid.SetRowHeight(row, kRowHeight);
    m_grid.SetColumnWidth(kLabelColumn, kLabelWidth);
    for (int column = 1; column <= kQuartersPerDay; ++column)
        m_grid.SetColumnWidth(column, kQuarterWidth + (column % kQuartersPerHour == 0));
    LabelHours();
    LabelDays();

    const RECT last = m_grid.GetCellRect(CellOf(kSaturday, kQuartersPerDay - 1));
    m_grid.Create({.text = "Grid",
                   .style = WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP,
                   .bounds = {corner.x, corner.y, corner.x + last.right + 1, corner.y + last.bottom + 1},
                   .parent = m_page});
}

/// The header's first cells are widened to an hour each, and the others vanish.
void CLoginTimeGrid::LabelHours()
{
    for (int quarter = 0; quarter < kQuartersPerDay; ++quarter) {
        m_grid.SetCellRect(CellOf(kHeaderRow, quarter), {});
        m_grid.SetCellSelectable(CellOf(kHeaderRow, quarter), false);
    }
    for (int hour = 0; hour < kHoursPerDay; ++hour) {
        const CellPosition header = CellOf(kHeaderRow, hour);
        const int left = kLabelWidth + hour * kHourWidth;
        m_grid.SetCellRect(header, {left, 0, left + kHourWidth, kRowHeight});
        m_grid.SetCellText(header, base::Format("%2.2d", hour));
        if (hour == 0)
            continue;
        m_grid.SetCellSidePen(header, kLeftSide, m_grid.GetThickPen());
        for (int day = kSunday; day <= kSaturday; ++day)
            m_grid.SetCellSidePen(CellOf(day, hour * kQuartersPerHour), kLeftSide, m_grid.GetThickPen());
    }
    m_grid.SetCellSidePen(CellOf(kHeaderRow, kHoursPerDay - 1), kRightSide, m_grid.GetThinPen());
}

void CLoginTimeGrid::LabelDays()
{
    for (int row = kHeaderRow; row <= kSaturday; ++row) {
        m_grid.SetCellText({kLabelColumn, row}, m_firstLabel + row);
        m_grid.SetCellSelectable({kLabelColumn, row}, false);
    }
    constexpr CellPosition kCorner{kLabelColumn, kHeaderRow};
    m_grid.SetCellFormat(kCorner, DT_RIGHT | DT_VCENTER | DT_SINGLELINE | DT_NOCLIP | DT_NOPREFIX);
    m_grid.SetCellSidePen(kCorner, kLeftSide, m_grid.GetNullPen());
    m_grid.SetCellSidePen(kCorner, kTopSide, m_grid.GetNullPen());
}

void CLoginTimeGrid::ClearAll()
{
    for (int day = kSunday; day <= kSaturday; ++day) {
        for (int quarter = 0; quarter < kQuartersPerDay; ++quarter)
            m_grid.SetCellState(CellOf(day, quarter), false);
    }
    m_grid.Invalidate();
}

void CLoginTimeGrid::SetDayText(int day, std::string_view text)
{
    const Quarters named = QuartersOf(text);
    for (int quarter = 0; quarter < kQuartersPerDay; ++quarter) {
        if (named[quarter])
            m_grid.SetCellState(CellOf(day, quarter), true);
    }
    m_grid.Invalidate(false);
}

bool CLoginTimeGrid::AnySet() const
{
    for (int day = kSunday; day <= kSaturday; ++day) {
        if (QuartersOn(day).any())
            return true;
    }
    return false;
}

Quarters CLoginTimeGrid::QuartersOn(int day) const
{
    Quarters quarters;
    for (int quarter = 0; quarter < kQuartersPerDay; ++quarter)
        quarters[quarter] = m_grid.GetCellState(CellOf(day, quarter));
    return quarters;
}

} // namespace modules

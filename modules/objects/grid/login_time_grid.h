// A grid laid out as a week of quarter hours.
#pragma once

#include "modules/objects/grid/day_text.h"
#include "modules/objects/grid/grid.h"

namespace modules {

/// What the grid posts to its page when the user has switched quarters.
constexpr UINT kLoginTimesChanged = WM_USER + 21;

/// Days count from dirvale::kSunday to dirvale::kSaturday, which are also the grid's rows.
class CLoginTimeGrid {
public:
    /// `firstLabel` is the string that heads the hours; the names of Sunday to Saturday follow it.
    CLoginTimeGrid(const appfw::CWnd& page, UINT firstLabel) : m_page(page), m_firstLabel(firstLabel) {}

    /// Creates the window at the top left corner of a control, and in its place in the tab order.
    void CreateAt(const appfw::CWnd& placeholder);
    void Focus() const { m_grid.Focus(); }
    void EnableNotify(bool enable) { m_grid.SetNotifyMessage(enable ? kLoginTimesChanged : 0); }

    void ClearAll();
    /// Quarters that are on stay on.
    void SetDayText(int day, std::string_view text);

    bool AnySet() const;
    int CountRanges(int day) const { return RangesOf(QuartersOn(day)).size(); }
    std::string GetDayText(int day) const { return DayTextOf(QuartersOn(day)); }

private:
    void Layout(POINT corner);
    void LabelHours();
    void LabelDays();
    Quarters QuartersOn(int day) const;

    const appfw::CWnd& m_page;
    UINT m_firstLabel;
    appfw::CFont m_font;
    CGrid m_grid;
};

} // namespace modules

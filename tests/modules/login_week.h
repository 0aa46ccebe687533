#pragma once

#include "automation/interfaces/values.h"
#include "tests/support/window_driver.h"

namespace test {

enum Day {
    kSun = dirvale::kSunday,
    kMon,
    kTue,
    kWed,
    kThu,
    kFri,
    kSat
};

/// The login times grid of the current page.
class Week {
public:
    struct Quarter {
        int day;
        int hour;
        int minute = 0;
    };

    /// `control` is any other on that page.
    Week(const Window& sheet, UINT control)
        : m_sheet(sheet), m_grid(FindWindowExA(GetParent(sheet.Item(control).Handle()), nullptr, nullptr, "Grid"))
    {
    }

    void Drag(Quarter from, Quarter to, UINT press = WM_LBUTTONDOWN) const
    {
        m_grid.Send(press, MK_LBUTTON, PointOf(from));
        m_grid.Send(WM_MOUSEMOVE, MK_LBUTTON, PointOf(to));
        m_grid.Send(WM_LBUTTONUP, 0, PointOf(to));
    }

    void Press(std::initializer_list<UINT> keys) const
    {
        for (const UINT key : keys)
            m_grid.Send(WM_KEYDOWN, key);
    }

    /// The grid posts its notice.
    void AwaitNotice() const
    {
        Await("the page to be modified", [this] { return m_sheet.IsEnabled(kApplyButton); });
    }

private:
    static LPARAM PointOf(Quarter at)
    {
        return MAKELPARAM(35 + at.hour * 17 + at.minute / 15 * 4 + 2, at.day * 16 + 8);
    }

    Window m_sheet;
    Window m_grid;
};

} // namespace test

#pragma once

#include "platform/appfw/window.h"

namespace installer {

/// A bar that fills and shows its percentage. One with an empty range stays blank.
class CGauge : public appfw::CWnd {
public:
    enum class Fill {
        FromLeft,
        FromTop,
    };

    CGauge(uint32_t minimum, uint32_t maximum, Fill fill = Fill::FromLeft);

    /// Takes over the place and the id of a dialog's control, which is destroyed. Without one it takes `bounds`.
    bool CreateInPlaceOf(const appfw::CWnd& dialog, UINT placeholderId, DWORD style, RECT bounds = {});
    void SetPos(uint32_t position, bool updateNow);

private:
    int Percentage() const;
    LRESULT Paint();

    uint32_t m_minimum;
    uint32_t m_maximum;
    uint32_t m_position;
    Fill m_fill;
};

} // namespace installer

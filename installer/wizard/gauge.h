#pragma once

#include "platform/appfw/window.h"

namespace installer {

/// A bar that fills from the left and shows its percentage. One with an empty range stays blank.
class CGauge : public appfw::CWnd {
public:
    CGauge(uint32_t minimum, uint32_t maximum);

    /// Takes over the place and the id of a dialog's control, which is destroyed.
    bool CreateInPlaceOf(const appfw::CWnd& dialog, UINT placeholderId, DWORD style);
    void SetPos(uint32_t position, bool updateNow);

private:
    int Percentage() const;
    LRESULT Paint();

    uint32_t m_minimum;
    uint32_t m_maximum;
    uint32_t m_position;
};

} // namespace installer

// The small captioned window in which a toolbar floats.
#pragma once

#include "platform/appfw/toolbar.h"

namespace appfw {

/// Closing it only hides it. When the user changes its width, the buttons form other rows.
class PaletteWindow : public CWnd {
public:
    explicit PaletteWindow(Toolbar& toolbar);

    /// Takes the toolbar in, and is still hidden. `bounds` gives the place on the screen, and the most width.
    bool Create(HWND owner, const RECT& bounds);
    Toolbar& Content() const { return m_toolbar; }

    /// It is seen while it is wanted and its owner is seen.
    bool IsWanted() const { return m_wanted; }
    void SetWanted(bool wanted);
    void FollowOwner() const;

private:
    void FitToolbar(int width) const;

    Toolbar& m_toolbar;
    bool m_wanted = false;
};

} // namespace appfw

// The content of the window: an icon for each area, one of them selected, and a strip that explains it.
#pragma once

#include "platform/base/handle.h"
#include "setup/configuration/icon_grid.h"

namespace configuration {

class Panel {
public:
    explicit Panel(HWND window);

    void Paint(HDC context) const;
    /// False when the point is on no icon.
    bool SelectAt(POINT point);
    void MoveSelection(UINT key);
    int Selection() const { return m_selection; }

private:
    RECT ClientArea() const;
    IconGrid Grid() const;
    void Select(int item);
    void PaintItem(HDC context, int item) const;
    void PaintStatus(HDC context) const;

    HWND m_window;
    base::GdiObject<HFONT> m_font;
    int m_lineHeight;
    int m_selection = 0;
};

} // namespace configuration

#pragma once

#include "platform/appfw/graphics.h"
#include "platform/appfw/window.h"

namespace installer {

/// The background of the pages: a ramp from blue to black, with the title on it.
class CMainWnd : public appfw::CWnd {
public:
    CMainWnd();

    bool Create(const std::string& title, int show);
    /// Gives a window the colours of the ramp. True when that changed the display's palette.
    bool RealizePaletteIn(HWND window) const;

private:
    LRESULT Paint();
    void PaintRamp(const appfw::PaintCanvas& canvas) const;
    void PaintTitle(const appfw::Canvas& canvas) const;
    LRESULT TakePalette();

    base::GdiObject<HPALETTE> m_palette;
    appfw::CFont m_titleFont;
    bool m_applicationActive = false;
};

} // namespace installer

#include "installer/wizard/setup_dialog.h"

#include "platform/base/strings.h"

#include <algorithm>

namespace installer {
namespace {

constexpr COLORREF kBackground = RGB(192, 192, 192);
constexpr COLORREF kText = RGB(0, 0, 0);
constexpr int kPointsPerInch = 72;

int Start(int size, int room, Fraction centre)
{
    return std::max(std::min(room * centre.numerator / centre.denominator - size / 2, room - size), 0);
}

} // namespace

void UseSetupColours(appfw::CWnd& dialog)
{
    for (const UINT id : {WM_CTLCOLORDLG, WM_CTLCOLORSTATIC, WM_CTLCOLORBTN}) {
        dialog.OnMessage(id, [](const appfw::Message& message) {
            static const base::GdiObject<HBRUSH> background(CreateSolidBrush(kBackground));
            SetBkColor(reinterpret_cast<HDC>(message.wParam), kBackground);
            SetTextColor(reinterpret_cast<HDC>(message.wParam), kText);
            return reinterpret_cast<LRESULT>(background.Get());
        });
    }
}

CSetupDialog::CSetupDialog(UINT templateId) : CDialog(templateId)
{
    UseSetupColours(*this);
}

void CSetupDialog::SetFontEverywhere(HFONT font) const
{
    SetFont(font);
    for (HWND child = GetWindow(*this, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        CWnd(child).SetFont(font);
}

HFONT DialogFonts::Derived(appfw::CFont& font, const appfw::CWnd& dialog, int weight, const char* face)
{
    if (LOGFONTA description{}; !font && GetObjectA(dialog.Font(), sizeof description, &description)) {
        description.lfWeight = weight;
        if (face)
            base::CopyText(description.lfFaceName, face);
        font = appfw::CFont(description);
    }
    return font.Get();
}

appfw::CFont CreateScaledFont(const char* face, int points, bool bold, bool italic)
{
    const base::Handle<HDC, DeleteDC> screen(CreateCompatibleDC(nullptr));
    LOGFONTA description{.lfHeight = -MulDiv(points, GetDeviceCaps(screen.Get(), LOGPIXELSY), kPointsPerInch),
                         .lfWeight = bold ? FW_BOLD : FW_DONTCARE,
                         .lfItalic = italic,
                         .lfPitchAndFamily = FF_SWISS};
    base::CopyText(description.lfFaceName, face);
    return appfw::CFont(description);
}

void PositionWindow(const appfw::CWnd& window, Fraction across, Fraction down)
{
    const RECT bounds = window.ScreenRect();
    SetWindowPos(window, nullptr, Start(appfw::Width(bounds), GetSystemMetrics(SM_CXSCREEN), across),
                 Start(appfw::Height(bounds), GetSystemMetrics(SM_CYSCREEN), down), 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_NOREDRAW);
}

} // namespace installer

#include "installer/wizard/setup_dialog.h"

#include "platform/base/strings.h"

namespace installer {
namespace {

constexpr COLORREF kBackground = RGB(192, 192, 192);
constexpr COLORREF kText = RGB(0, 0, 0);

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

} // namespace installer

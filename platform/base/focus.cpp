#include "platform/base/focus.h"

namespace base {
namespace {

bool IsButton(HWND control)
{
    return SendMessageA(control, WM_GETDLGCODE, 0, 0) & DLGC_BUTTON;
}

/// The nearest one before `control` that the Tab key reaches and that is no button, or null.
HWND FieldBefore(HWND control)
{
    const HWND dialog = GetParent(control);
    const HWND nearest = GetNextDlgTabItem(dialog, control, TRUE);
    HWND field = nearest;
    while (field && IsButton(field)) {
        field = GetNextDlgTabItem(dialog, field, TRUE);
        if (field == nearest)
            return nullptr;
    }
    return field == control ? nullptr : field;
}

} // namespace

void ReleaseFocus(HWND control)
{
    const HWND focus = GetFocus();
    if (!focus || (focus != control && !IsChild(control, focus)))
        return;
    const HWND field = FieldBefore(control);
    SendMessageA(GetAncestor(control, GA_ROOT), WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(field), field != nullptr);
    // Nor is Space to replace a text that has just been selected.
    SendMessageA(field, EM_SETSEL, -1, -1);
}

void KeepArrowKeysAmongLikes(HWND dialog)
{
    constexpr LRESULT kKinds = DLGC_BUTTON | DLGC_RADIOBUTTON | DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON | DLGC_STATIC;
    LRESULT former = -1;
    for (HWND control = GetWindow(dialog, GW_CHILD); control; control = GetWindow(control, GW_HWNDNEXT)) {
        LRESULT kind = SendMessageA(control, WM_GETDLGCODE, 0, 0) & kKinds;
        if (kind & DLGC_DEFPUSHBUTTON)
            kind ^= DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON;
        if (kind != former)
            SetWindowLongA(control, GWL_STYLE, GetWindowLongA(control, GWL_STYLE) | WS_GROUP);
        former = kind;
    }
}

} // namespace base

#include "platform/appfw/message_box.h"

#include "platform/appfw/modal_window.h"
#include "platform/appfw/threads.h"

namespace appfw {
namespace {

int RefusalOf(UINT style)
{
    switch (style & MB_TYPEMASK) {
    case MB_OK:
        return IDOK;
    case MB_YESNO:
        return IDNO;
    case MB_ABORTRETRYIGNORE:
        return IDABORT;
    default:
        return IDCANCEL;
    }
}

} // namespace

int ShowMessage(const Text& text, UINT style, const Text& caption)
{
    if (!(style & MB_ICONMASK)) {
        const UINT buttons = style & MB_TYPEMASK;
        style |= buttons == MB_YESNO || buttons == MB_YESNOCANCEL ? MB_ICONQUESTION : MB_ICONEXCLAMATION;
    }
    const HWND owner = CurrentOwner();
    const bool disablesOwner = owner && IsWindowEnabled(owner);
    const int answer = MessageBoxA(owner, text.c_str(), caption.c_str(), style);
    // A box that nobody has answered, because the thread or the owner ended, answers OK and leaves the owner disabled.
    const bool isAnswered = !IsQuitting() && (!owner || IsWindow(owner));
    if (!isAnswered && disablesOwner)
        EnableWindow(owner, TRUE);
    return isAnswered ? answer : RefusalOf(style);
}

bool Confirm(const Text& question, const Text& caption)
{
    return ShowMessage(question, MB_YESNO | MB_DEFBUTTON2, caption) == IDYES;
}

void ShowHelpOrComplain(const Module& module, HWND window, UINT command, ULONG_PTR data)
{
    if (!module.ShowHelp(window, command, data))
        ShowMessage("The help file " + module.HelpFile() + " could not be opened.", MB_OK, module.Title());
}

} // namespace appfw

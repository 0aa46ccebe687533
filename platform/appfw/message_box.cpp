#include "platform/appfw/message_box.h"

#include "platform/appfw/modal_window.h"

namespace appfw {

int ShowMessage(const Text& text, UINT style, const Text& caption)
{
    if (!(style & MB_ICONMASK)) {
        const UINT buttons = style & MB_TYPEMASK;
        style |= buttons == MB_YESNO || buttons == MB_YESNOCANCEL ? MB_ICONQUESTION : MB_ICONEXCLAMATION;
    }
    return MessageBoxA(CurrentOwner(), text.c_str(), caption.c_str(), style);
}

bool Confirm(const Text& question, const Text& caption)
{
    return ShowMessage(question, MB_YESNO, caption) == IDYES;
}

void ShowHelpOrComplain(const Module& module, HWND window, UINT command, ULONG_PTR data)
{
    if (!module.ShowHelp(window, command, data))
        ShowMessage("The help file " + module.HelpFile() + " could not be opened.", MB_OK, module.Title());
}

} // namespace appfw

// Message boxes, owned by the window in which the user works on this thread.
#pragma once

#include "platform/appfw/texts.h"

namespace appfw {

/// Returns the button pressed; Cancel or No when the thread or the owner ends first. Without an icon in `style` a
/// question gets the question mark, all else the warning.
int ShowMessage(const Text& text, UINT style = MB_OK, const Text& caption = ThisModule().Title());

/// Asks with Yes and No; true for Yes. Enter, or the second press of a hurried Space, answers No.
bool Confirm(const Text& question, const Text& caption = ThisModule().Title());

/// Module::ShowHelp, with a message when the help viewer cannot be started.
void ShowHelpOrComplain(const Module& module, HWND window, UINT command, ULONG_PTR data = 0);

} // namespace appfw

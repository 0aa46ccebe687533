// The strings of the resource library, and the message boxes made of them.
#pragma once

#include "setup/library/resources/resource_ids.h"

#include <windows.h>

#include <string>

namespace setup {

HMODULE Resources();
std::string LoadText(int id);

int ShowMessage(HWND owner, const std::string& text, const std::string& caption, UINT style);
bool AskYesNo(HWND owner, const std::string& question, int captionId, UINT icon = MB_ICONQUESTION);
/// Asks whether the user really wants to leave setup.
bool ConfirmQuit(HWND owner);

} // namespace setup

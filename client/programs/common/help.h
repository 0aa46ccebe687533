// The help file that login and logout share.
#pragma once

#include <windows.h>

namespace programs {

void ShowHelp(HWND owner, DWORD topic);
void CloseHelp(HWND owner);

} // namespace programs

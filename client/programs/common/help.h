// The programs' help files, which the two clients keep in different folders.
#pragma once

#include <windows.h>

namespace programs {

constexpr char kMessagesHelp[] = "MESSAGES.HLP";

/// WinHelp on a file of the client.
void CallHelp(HWND owner, const char* file, UINT command, DWORD data = 0);

/// The file that login and logout share.
void ShowHelp(HWND owner, DWORD topic);
void CloseHelp(HWND owner);

} // namespace programs

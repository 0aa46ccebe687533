// The hidden window of the Windows 95 provider, whose user value says who made the network login.
#pragma once

#include <windows.h>

namespace provider {

constexpr char kLogonWindowClass[] = "ORVEXWindowClass";
constexpr char kLogonWindowTitle[] = "TolmarORVEXLogonWindow";
/// The user value while the login is one that Windows' own logon made; else it is 0.
constexpr LONG kLoggedOnThroughWindows = -1;

inline HWND FindLogonWindow()
{
    return FindWindowA(kLogonWindowClass, kLogonWindowTitle);
}

} // namespace provider

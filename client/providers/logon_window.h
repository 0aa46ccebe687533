// The hidden window of the Windows 95 provider, whose user value says who made the network login.
#pragma once

#include "orvex/workstation.h"

#include <windows.h>

namespace provider {

constexpr char kLogonWindowClass[] = "ORVEXWindowClass";
constexpr char kLogonWindowTitle[] = "TolmarORVEXLogonWindow";

// The user value, which is 0 for any other login
/// Windows' own logon has made the login.
constexpr LONG kLoggedOnThroughWindows = -1;
/// The login should have ended with its Windows user, but the logout was refused.
constexpr LONG kLogoutOwed = 1;

/// The window's property that tells which login the user value is about; without it, any.
constexpr char kMarkedLogin[] = "TolmarORVEXMarkedLogin";

inline HWND FindLogonWindow()
{
    return FindWindowA(kLogonWindowClass, kLogonWindowTitle);
}

/// Differs for each login.
inline HANDLE PresentLogin()
{
    VEV_NONCE credential{};
    VevGetNonce(&credential);
    return reinterpret_cast<HANDLE>(credential.first ^ credential.second);
}

/// The user value, or 0 when another login has taken the place of the marked one.
inline LONG LoginMark()
{
    const HWND window = FindLogonWindow();
    const HANDLE marked = GetPropA(window, kMarkedLogin);
    return window && (!marked || marked == PresentLogin()) ? GetWindowLongA(window, GWL_USERDATA) : 0;
}

} // namespace provider

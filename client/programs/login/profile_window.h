#pragma once

#include <windows.h>

#include <string>

namespace login {

/// Runs the logged-in user's profile in a window that lists what it does and tells of new mail, and waits until the
/// user has seen it. False, with nothing run, when the window cannot be shown.
bool RunProfile(HWND owner, const std::string& lastLogin);

} // namespace login

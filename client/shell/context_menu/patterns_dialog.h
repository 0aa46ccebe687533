#pragma once

#include <windows.h>

namespace shell {

/// Lets the user keep the workstation's search patterns. Each change is saved at once.
void EditPatterns(HWND owner);

} // namespace shell

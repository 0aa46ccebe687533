// Where windows go. A window keeps its size and is not repainted.
#pragma once

#include <windows.h>

namespace base {

bool CenterOnScreen(HWND window);

/// Centres over `other`, else over the parent, else on the screen, and never leaves the screen.
bool CenterOnWindow(HWND window, HWND other = nullptr);

} // namespace base

// The window class TOLSPINBUTTON, and the stepping of the number field that stands beside one.
#pragma once

#include <windows.h>

namespace support {

void RegisterSpinButton();

/// Add or take away one. At a bound or beyond it they wrap around to the other bound.
void StepFieldUp(HWND dialog, int itemId, UINT low, UINT high, bool isSigned);
void StepFieldDown(HWND dialog, int itemId, UINT low, UINT high, bool isSigned);

} // namespace support

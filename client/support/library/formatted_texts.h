// Message boxes and other texts that are made from a format. All but this one are exported.
#pragma once

#include <windows.h>

namespace support {

/// SetDlgItemTextf for any window, such as a dialog with a placeholder in its caption.
void FillWindowText(HWND window, ...);

} // namespace support

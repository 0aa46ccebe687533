// The one version of Windows for which dialogs make allowances.
#pragma once

#include <windows.h>

namespace support {

/// Version 3.0 has neither sounds nor STM_SETICON.
inline bool IsWindows30()
{
    return LOWORD(GetVersion()) == MAKEWORD(3, 0);
}

} // namespace support

// The native calls of the local ports of Windows NT, which Wine lacks.
#pragma once

#include <windows.h>

namespace lab {

/// Does what closing a port's handle does, except to close the handle. Other handles are passed over.
void ClosePort(HANDLE handle);

} // namespace lab

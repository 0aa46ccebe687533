// The virtual devices of Windows 95, opened and controlled through the system-call seam.
#pragma once

#include "platform/base/handle.h"

namespace base {

/// Closes a handle that came through the seam.
BOOL CloseVirtualDevice(HANDLE device);
using VirtualDevice = Handle<HANDLE, CloseVirtualDevice, -1>;

/// Opens "\\.\NAME" for writing. Empty on failure, whose cause is in GetLastError.
VirtualDevice OpenVirtualDevice(const char* name);

/// Sends a block, which with `answered` the device overwrites. Returns a Win32 error.
DWORD ControlVirtualDevice(HANDLE device, DWORD code, void* block, size_t size, bool answered = true);

} // namespace base

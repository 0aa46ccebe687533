// Kernel devices, opened and controlled through the system-call seam.
#pragma once

#include "platform/base/handle.h"

#include <winternl.h>

#include <string_view>

namespace base {

constexpr NTSTATUS kNtSuccess = 0;
constexpr NTSTATUS kNtPending = 0x103;

/// Closes a handle that came through the seam.
NTSTATUS CloseNtHandle(HANDLE handle);
using NtHandle = Handle<HANDLE, CloseNtHandle>;

/// Opens a device of the NT name space, by default for reading and writing and shared with everybody.
NTSTATUS OpenDevice(std::string_view name, NtHandle& device,
                    ACCESS_MASK access = SYNCHRONIZE | FILE_READ_DATA | FILE_WRITE_DATA,
                    ULONG sharing = FILE_SHARE_READ | FILE_SHARE_WRITE);

/// Sends one block as both input and output of a device control, and returns the request's final status.
/// A request that the driver leaves pending is waited for, alertably, on `event` or else on the device.
NTSTATUS ControlDevice(HANDLE device, ULONG code, void* block, size_t size, HANDLE event = nullptr);
/// The same for a file-system control.
NTSTATUS ControlFileSystem(HANDLE device, ULONG code, void* block, size_t size);

} // namespace base

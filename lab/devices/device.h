// The lab's devices. They run inside the calling process, because requests carry pointers into it.
#pragma once

#include "platform/base/nt_device.h"

#include <span>
#include <string_view>

namespace lab {

constexpr NTSTATUS kNtInvalidParameter = 0xC000000D;
constexpr NTSTATUS kNtNoSuchDevice = 0xC000000E;
constexpr NTSTATUS kNtInvalidRequest = 0xC0000010;
constexpr NTSTATUS kNtNameNotFound = 0xC0000034;

/// A static object of this type adds a device, which serves every name that starts with `prefix`.
struct DeviceRegistration {
    /// Gets the request's block, which is both input and output.
    using Control = NTSTATUS (*)(ULONG code, std::span<uint8_t> block);

    DeviceRegistration(std::string_view prefix, Control control);
};

} // namespace lab

#include "platform/base/virtual_device.h"

#include "platform/base/system_call.h"

namespace base {
namespace {

constexpr char kKernelLibrary[] = "kernel32.dll";

} // namespace

BOOL CloseVirtualDevice(HANDLE device)
{
    static const auto close = BindSystemCall<decltype(CloseHandle)>(kKernelLibrary, "CloseHandle");
    return close(device);
}

VirtualDevice OpenVirtualDevice(const char* name)
{
    static const auto open = BindSystemCall<decltype(CreateFileA)>(kKernelLibrary, "CreateFileA");
    return VirtualDevice(open(name, GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr));
}

DWORD ControlVirtualDevice(HANDLE device, DWORD code, void* block, size_t size, bool answered)
{
    static const auto control = BindSystemCall<decltype(DeviceIoControl)>(kKernelLibrary, "DeviceIoControl");
    DWORD returned = 0;
    return control(device, code, block, size, answered ? block : nullptr, answered ? size : 0, &returned, nullptr)
               ? ERROR_SUCCESS
               : GetLastError();
}

} // namespace base

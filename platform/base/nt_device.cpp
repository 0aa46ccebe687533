#include "platform/base/nt_device.h"

#include "platform/base/system_call.h"
#include "platform/base/wide_strings.h"

namespace base {
namespace {

constexpr char kNativeLibrary[] = "ntdll.dll";

using ControlCall = decltype(NtDeviceIoControlFile);

NTSTATUS RunControl(ControlCall* control, HANDLE device, ULONG code, void* block, size_t size, HANDLE event)
{
    IO_STATUS_BLOCK outcome{};
    const NTSTATUS status = control(device, event, nullptr, nullptr, &outcome, code, block, size, block, size);
    if (status != kNtPending)
        return status;

    // The driver owns both blocks until it signals, so an APC must not end the wait.
    DWORD waited;
    do {
        waited = WaitForSingleObjectEx(event ? event : device, INFINITE, TRUE);
    } while (waited == WAIT_IO_COMPLETION);
    return waited == WAIT_OBJECT_0 ? outcome.Status : static_cast<NTSTATUS>(STATUS_INVALID_HANDLE);
}

} // namespace

NTSTATUS CloseNtHandle(HANDLE handle)
{
    static const auto close = BindSystemCall<decltype(NtClose)>(kNativeLibrary, "NtClose");
    return close(handle);
}

NTSTATUS OpenDevice(std::string_view name, NtHandle& device, ACCESS_MASK access, ULONG sharing)
{
    static const auto open = BindSystemCall<decltype(NtOpenFile)>(kNativeLibrary, "NtOpenFile");

    std::wstring wideName = Widen(name);
    const auto size = static_cast<USHORT>(wideName.size() * sizeof(wchar_t));
    UNICODE_STRING objectName{size, size, wideName.data()};
    OBJECT_ATTRIBUTES attributes{sizeof attributes, nullptr, &objectName, OBJ_CASE_INSENSITIVE};
    IO_STATUS_BLOCK outcome{};
    return open(device.Receive(), access, &attributes, &outcome, sharing, 0);
}

NTSTATUS ControlDevice(HANDLE device, ULONG code, void* block, size_t size, HANDLE event)
{
    static const auto control = BindSystemCall<ControlCall>(kNativeLibrary, "NtDeviceIoControlFile");
    return RunControl(control, device, code, block, size, event);
}

NTSTATUS ControlFileSystem(HANDLE device, ULONG code, void* block, size_t size)
{
    static const auto control = BindSystemCall<ControlCall>(kNativeLibrary, "NtFsControlFile");
    return RunControl(control, device, code, block, size, nullptr);
}

} // namespace base

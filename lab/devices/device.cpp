// The native calls through which the product reaches devices. What is not the lab's goes on to the system.
#include "lab/devices/device.h"

#include "lab/devices/local_ports.h"
#include "lab/shared/workstation.h"
#include "platform/base/immortal.h"
#include "platform/base/library.h"
#include "platform/base/strings.h"
#include "platform/base/wide_strings.h"

#include <cstring>
#include <map>

namespace lab {
namespace {

using Control = DeviceRegistration::Control;

struct Devices {
    /// A prefix comes before the shorter ones with which it starts.
    std::map<std::string_view, Control, std::greater<>> byPrefix;
    base::CriticalSection lock;
    std::map<HANDLE, Control> byHandle;
};

Devices& TheDevices()
{
    static base::Immortal<Devices> devices;
    return *devices;
}

template <typename Function>
Function* SystemCall(const char* name)
{
    return base::FindExport<Function>(GetModuleHandleA("ntdll.dll"), name);
}

Control DeviceNamed(std::string_view name)
{
    for (const auto& [prefix, control] : TheDevices().byPrefix) {
        if (base::StartsWithNoCase(name, prefix))
            return control;
    }
    return nullptr;
}

Control DeviceBehind(HANDLE handle)
{
    const std::scoped_lock lock(TheDevices().lock);
    const auto found = TheDevices().byHandle.find(handle);
    return found == TheDevices().byHandle.end() ? nullptr : found->second;
}

bool DriversAreRunning()
{
    const Workstation* workstation = FindWorkstation();
    return workstation && workstation->driversRunning;
}

/// A real handle, so that a caller who leaks devices shows in the process's handle count.
HANDLE Open(Control control)
{
    const HANDLE handle = base::MakeManualEvent().Release();
    const std::scoped_lock lock(TheDevices().lock);
    TheDevices().byHandle[handle] = control;
    return handle;
}

NTSTATUS Complete(Control control, ULONG code, std::span<uint8_t> block, IO_STATUS_BLOCK& outcome) noexcept
{
    outcome.Information = block.size();
    try {
        return outcome.Status = DriversAreRunning() ? control(code, block) : kNtNoSuchDevice;
    } catch (const std::exception&) {
        return outcome.Status = STATUS_NO_MEMORY;
    }
}

} // namespace

DeviceRegistration::DeviceRegistration(std::string_view prefix, Control control)
{
    TheDevices().byPrefix[prefix] = control;
}

extern "C" NTSTATUS NTAPI LabOpenFile(HANDLE* handle, ACCESS_MASK access, OBJECT_ATTRIBUTES* attributes,
                                      IO_STATUS_BLOCK* outcome, ULONG sharing, ULONG options)
{
    const UNICODE_STRING& name = *attributes->ObjectName;
    const Control control = DeviceNamed(base::Narrow({name.Buffer, name.Length / sizeof(wchar_t)}));
    if (!control)
        return SystemCall<decltype(NtOpenFile)>("NtOpenFile")(handle, access, attributes, outcome, sharing, options);
    if (!DriversAreRunning())
        return outcome->Status = kNtNameNotFound;
    *handle = Open(control);
    return outcome->Status = base::kNtSuccess;
}

extern "C" NTSTATUS NTAPI LabDeviceIoControlFile(HANDLE handle, HANDLE event, PIO_APC_ROUTINE routine, void* context,
                                                 IO_STATUS_BLOCK* outcome, ULONG code, void* input, ULONG inputSize,
                                                 void* output, ULONG outputSize)
{
    const Control control = DeviceBehind(handle);
    if (!control) {
        return SystemCall<decltype(NtDeviceIoControlFile)>("NtDeviceIoControlFile")(
            handle, event, routine, context, outcome, code, input, inputSize, output, outputSize);
    }
    if (input && output && input != output)
        std::memmove(output, input, std::min(inputSize, outputSize));
    const auto block = output ? std::span(static_cast<uint8_t*>(output), outputSize)
                              : std::span(static_cast<uint8_t*>(input), inputSize);
    if (!event || !FindWorkstation()->leaveRequestsPending)
        return Complete(control, code, block, *outcome);

    ResetEvent(event);
    const auto worker = base::StartThread([=] {
        Complete(control, code, block, *outcome);
        SetEvent(event);
    });
    return worker ? base::kNtPending : STATUS_NO_MEMORY;
}

extern "C" NTSTATUS NTAPI LabClose(HANDLE handle)
{
    ClosePort(handle);
    const std::scoped_lock lock(TheDevices().lock);
    TheDevices().byHandle.erase(handle);
    return SystemCall<decltype(NtClose)>("NtClose")(handle);
}

// The product makes the next three calls through the seam only for the devices of Windows 95.

extern "C" HANDLE WINAPI LabCreateFile(const char* name, DWORD, DWORD, SECURITY_ATTRIBUTES*, DWORD, DWORD, HANDLE)
{
    if (const Control control = DeviceNamed(name); control && DriversAreRunning())
        return Open(control);
    SetLastError(ERROR_FILE_NOT_FOUND);
    return INVALID_HANDLE_VALUE;
}

extern "C" BOOL WINAPI LabDeviceIoControl(HANDLE handle, DWORD code, void* input, DWORD inputSize, void* output,
                                          DWORD outputSize, DWORD* returned, OVERLAPPED*)
{
    IO_STATUS_BLOCK outcome{};
    const NTSTATUS status =
        LabDeviceIoControlFile(handle, nullptr, nullptr, nullptr, &outcome, code, input, inputSize, output, outputSize);
    *returned = outputSize;
    SetLastError(SystemCall<decltype(RtlNtStatusToDosError)>("RtlNtStatusToDosError")(status));
    return status == base::kNtSuccess;
}

extern "C" BOOL WINAPI LabCloseHandle(HANDLE handle)
{
    return LabClose(handle) == base::kNtSuccess;
}

} // namespace lab

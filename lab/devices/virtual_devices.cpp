// What Windows 95 has and Wine lacks: the client's virtual devices, and the router's password dialog.
#include "client/providers/password_change.h"
#include "lab/devices/redirector.h"
#include "lab/shared/host_calls.h"
#include "orvex/devices.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"

namespace lab {
namespace {

NTSTATUS RecordText(const char* device, std::span<uint8_t> block)
{
    if (block.size() != sizeof(VEV_DRIVER_TEXT))
        return kNtInvalidParameter;
    const auto& message = *reinterpret_cast<const VEV_DRIVER_TEXT*>(block.data());
    RecordHostCall(base::Format("driver %s text %u %s", device, message.index, message.text));
    return base::kNtSuccess;
}

NTSTATUS ControlStack(ULONG code, std::span<uint8_t> block)
{
    if (code == VEV_CONTROL_TEXT_95)
        return RecordText("stack", block);
    if (code != VEV_CONTROL_REQUEST_95 || block.size() != sizeof(uint16_t))
        return kNtInvalidRequest;
    RecordHostCall(base::Format("driver stack notifies %u", *reinterpret_cast<const uint16_t*>(block.data())));
    return base::kNtSuccess;
}

/// The same redirector as under Windows NT, with the same state.
NTSTATUS ControlRedirector95(ULONG code, std::span<uint8_t> block)
{
    if (code == VEV_CONTROL_TEXT_95)
        return RecordText("redirector", block);
    return code == VEV_CONTROL_REQUEST_95 ? ControlRedirector(VEV_RDR_CONTROL_CODE, block) : kNtInvalidRequest;
}

const DeviceRegistration kStack(VEV_STACK_95, ControlStack);
const DeviceRegistration kRedirector(VEV_REDIRECTOR_95, ControlRedirector95);

} // namespace

/// The user "types" what the environment variable LAB_NEW_PASSWORD holds, and without it cancels. The provider that is
/// named must be loaded, or lie beside the program.
extern "C" DWORD WINAPI LabChangePassword(const char* name, HWND, DWORD, provider::PasswordChange* change)
{
    constexpr DWORD kCheckOld = 2;
    constexpr DWORD kSetNew = 3;
    RecordHostCall(base::Format("password %s %s", name, change->user));
    auto typed = base::ReadEnvironment("LAB_NEW_PASSWORD");
    if (!typed)
        return ERROR_CANCELLED;

    using Entry = DWORD WINAPI(provider::PasswordChange*, provider::PasswordChange*, DWORD);
    const base::Library library(LoadLibraryA(name));
    const auto entry = base::FindExport<Entry>(library.Get(), "NPChangePassword");
    if (!entry)
        return ERROR_BAD_PROVIDER;
    provider::PasswordChange wanted{change->user, typed->data()};
    for (const DWORD action : {kCheckOld, kSetNew}) {
        if (const DWORD error = entry(&wanted, change, action))
            return error;
    }
    base::CopyText({change->password, change->passwordSize}, *typed);
    return ERROR_SUCCESS;
}

} // namespace lab

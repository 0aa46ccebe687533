#include "orvex/setup.h"
#include "platform/base/guarded.h"
#include "platform/base/system_call.h"

namespace {

void SetShutdownPrivilege(bool enabled)
{
    base::KernelHandle token;
    TOKEN_PRIVILEGES privileges{1, {{{}, enabled ? SE_PRIVILEGE_ENABLED : 0ul}}};
    if (OpenProcessToken(GetCurrentProcess(), TOKEN_ADJUST_PRIVILEGES | TOKEN_QUERY, token.Receive()) &&
        LookupPrivilegeValueA(nullptr, SE_SHUTDOWN_NAME, &privileges.Privileges[0].Luid))
        AdjustTokenPrivileges(token.Get(), FALSE, &privileges, 0, nullptr, nullptr);
}

} // namespace

BOOL WINAPI VevSetupBootSystem()
{
    return base::Guarded(FALSE, [] {
        static const auto shutDown =
            base::BindSystemCall<decltype(InitiateSystemShutdownA)>("advapi32.dll", "InitiateSystemShutdownA");
        char message[] = "ORVEX Setup restarting the Windows NT\xAE workstation.";
        SetShutdownPrivilege(true);
        shutDown(nullptr, message, 0, /*forceAppsClosed*/ FALSE, /*restart*/ TRUE);
        SetShutdownPrivilege(false);
        return TRUE;
    });
}

// The password dialog of the Windows 95 provider router, reached through the system-call seam.
#pragma once

#include "platform/base/system_call.h"

namespace provider {

struct PasswordChange {
    char* user;
    char* password; ///< the current one, which the new one replaces
    DWORD passwordSize;
};

using PwdChangePasswordCall = DWORD WINAPI(const char* provider, HWND owner, DWORD flags, PasswordChange* change);

/// Has Windows ask for a new network password and hand it to the provider. Returns a Win32 error.
inline DWORD AskForNewPassword(HWND owner, PasswordChange change)
{
    static const auto ask = base::BindSystemCall<PwdChangePasswordCall>("mpr.dll", "PwdChangePasswordA");
    return ask ? ask("ORXNET32", owner, 0, &change) : ERROR_NOT_SUPPORTED;
}

} // namespace provider

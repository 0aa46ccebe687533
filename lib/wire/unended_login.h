// What a lost credential leaves behind.
#pragma once

#include "orvex/login.h"
#include "orvex/workstation.h"

namespace wire {

/// Logins, logouts and profile runs lock each other out under this prefix.
constexpr char kLoginLockout[] = "__VEV_LOCK_LOGIN__";

/// Takes back what a login whose credential was lost has left, like its drives and printers. A login that is under way
/// does so itself, and must go on.
inline void EndLostLogin()
{
    void* const lockout = VevLockoutOtherUsers(kLoginLockout, 0);
    if (!lockout)
        return;
    if (char user[VEV_NAME_SIZE]; VevGetUserName(user) == VEV_OK && !*user)
        VevPcLogout();
    VevReleaseLockout(lockout);
}

} // namespace wire

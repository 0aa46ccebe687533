/*
 * Settles a due password change, runs the profile and completes the login, stopping at the first
 * step that says no.
 */
#include "client/programs/login/session_start.h"

#include "client/programs/login/edition.h"
#include "client/programs/login/profile_window.h"
#include "orvex/login.h"
#include "platform/base/memory.h"

namespace login {
namespace {

/// False when the user may not stay.
bool SettlePassword(HWND owner, const Admission& admission, Password& password)
{
    // Wipes the caller's password however this function ends.
    const base::WipeOnExit wipe(password);
    if (!kEdition.changeNeedsPassword)
        base::Wipe(password.data(), Password::kSize);
    // A change that did not come about keeps the user out only in the state
    // VEV_PASSWORD_MUST_CHANGE; otherwise the login goes on.
    return !admission.changePassword || ChangePassword(owner, admission.passwordState, password) ||
           admission.passwordState != VEV_PASSWORD_MUST_CHANGE;
}

} // namespace

bool StartSession(HWND owner, const Admission& admission, Password& password)
{
    if (!SettlePassword(owner, admission, password)) {
        VevPcLogout();
        return false;
    }
    if (!RunProfile(owner, admission.lastLogin))
        return false;
    FinishLogin();
    return true;
}

} // namespace login

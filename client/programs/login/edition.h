// Where the Windows NT and the Windows 95 build of login differ.
#pragma once

#include "client/programs/login/options.h"
#include "orvex/status.h"

#include <windows.h>

namespace login {

struct Edition {
    bool takesQuotedValues;
    /// Whether ChangePassword must be given the current password, or asks the user for it.
    bool changeNeedsPassword;
    /// How far the profile's lines scroll sideways, in pixels.
    int lineWidth;
};

extern const Edition kEdition;

/// False, after a message, when login must not run.
bool PrepareToRun();

/// Returns the exit code of logout, which is told not to ask.
int RunLogout();

/// Updates the client when that is what a login's status demands; false when it is not, or this build cannot.
bool UpdateClientFor(HWND owner, VEV_STATUS status);

/// Has the logged-in user choose a new password, with the urgency of a VEV_PASSWORD_... state.
bool ChangePassword(HWND owner, uint16_t state, Password& current);

/// After how many seconds the profile's window closes by itself; 0 for never.
DWORD ProfileWindowTimeout();

/// Makes the end of a wait cursor visible.
void RedrawPointer();

/// The last step of a login.
void FinishLogin();

} // namespace login

// What follows once the network has let a user in.
#pragma once

#include "client/programs/login/options.h"

#include <windows.h>

namespace login {

struct Admission {
    /// VEV_PASSWORD_...
    uint16_t passwordState = 0;
    bool changePassword = false;
    std::string lastLogin;
};

/// Has the password changed if that is due, wipes `password`, and runs the profile. False when the profile was not run;
/// a user who keeps an expired password has then been logged out.
bool StartSession(HWND owner, const Admission& admission, Password& password);

} // namespace login

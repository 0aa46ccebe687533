// What the workstation knows of its network login.
#pragma once

#include "orvex/workstation.h"

#include <string>

namespace client {

/// Empty when nobody is logged in to the network.
inline std::string LoggedInUser()
{
    char user[VEV_NAME_SIZE] = "";
    return VevGetUserName(user) == VEV_OK ? user : "";
}

inline void ForgetFailedLogins()
{
    const uint16_t none = 0;
    VevSetGlobalVar(VEV_VAR_FAILED_LOGINS, &none, sizeof none);
}

} // namespace client

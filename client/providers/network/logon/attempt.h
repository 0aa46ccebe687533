// One attempt to log in to the network for Windows.
#pragma once

#include "orvex/login.h"
#include "platform/base/fixed_string.h"

namespace provider {

using UserName = base::FixedString<VEV_NAME_SIZE>;

struct LogonAttempt {
    VEV_STATUS status = VEV_OK;
    uint16_t passwordState = VEV_PASSWORD_GOOD;
    /// When the user last logged in, on one line.
    std::string lastLogin;
};

LogonAttempt LogOn(UserName user, const char* password);

/// Whether a status says that the name or the password is at fault.
bool BlamesCredentials(VEV_STATUS status);
/// The message for any other status.
std::string DescribeFailure(VEV_STATUS status);

/// Runs what a login profile can do before the user has a desktop.
void RunProfileSilently();

} // namespace provider

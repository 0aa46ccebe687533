#pragma once

#include "client/providers/network/logon/attempt.h"
#include "platform/base/memory.h"

#include <windows.h>

namespace provider {

struct Credentials {
    UserName user;
    base::FixedString<VEV_PASSWORD_SIZE> password;

    ~Credentials() { ForgetPassword(); }
    void ForgetPassword() { base::Wipe(&password, sizeof password); }
};

/// Asks for name and password, proposing the name. False when the user cancels.
bool AskForCredentials(HWND owner, Credentials& credentials);

} // namespace provider

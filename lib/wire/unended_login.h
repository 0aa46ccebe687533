// What a lost credential leaves behind.
#pragma once

#include "orvex/workstation.h"

namespace wire {

/// Whether a login was never logged out, though its user may be gone: only a logout forgets the session that it opened.
/// Ask before you look for a user, because a login under way stores the name first.
inline bool HasUnendedLogin()
{
    uint32_t session = 0;
    return VevGetGlobalVar(VEV_VAR_DIRECTORY_SESSION, &session, sizeof session) == VEV_OK && session != 0;
}

} // namespace wire

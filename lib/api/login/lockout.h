#pragma once

#include "orvex/login.h"
#include "platform/base/handle.h"

namespace api {

/// Keeps the logins, logouts and profile runs of one user from overlapping. Tests false when the wait ran out.
using LoginLockout = base::Handle<void*, VevReleaseLockout>;

LoginLockout TakeLoginLockout();

/// Whether the workstation variables name a user.
bool SomebodyIsLoggedIn();

} // namespace api

// A password is set through the network's own code page, but a login sends it in the OEM code page of Windows.
#pragma once

#include "lib/api/directory/caller_text.h"

namespace api {

/// What a login makes of a typed password.
void ConvertTypedPassword(const char* ansi, Password& oem);

/// Whether typing a password logs in, once the directory has `stored` for it from a caller of this session. The code
/// pages differ in a few characters.
bool CanLogInWith(const VEV_DV_SESS* session, const Password& stored);

} // namespace api

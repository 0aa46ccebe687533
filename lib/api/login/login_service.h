// What other parts of the toolkit share with the calls that stand on the login service.
#pragma once

#include "lib/api/login/login_procedures.h"

#include <optional>

namespace api {

/// The login service on the server of the workstation's default directory service, if there is one.
std::optional<VEV_PORT> DefaultLoginPort();

/// VevGetDvProfileEntryEx at `loginPort`. Null means any login service; the null port receives the one found.
Status GetProfileEntryEx(VEV_PORT* loginPort, const char* user, const char* keyword,
                         const ProfileConditions& conditions, char* value, char* text);

} // namespace api

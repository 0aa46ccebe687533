// What login is asked to do, by its command line and by ORVEX.INI.
#pragma once

#include "orvex/directory_records.h"
#include "platform/base/fixed_string.h"

namespace login {

using UserName = base::FixedString<VEV_NAME_SIZE>;
using Password = base::FixedString<VEV_PASSWORD_SIZE>;

struct Options {
    UserName user;
    Password password;
    /// Somebody has been logged in already, and only the profile is left to run.
    bool profileOnly = false;
    /// When that user had logged in before, for display.
    std::optional<std::string> lastLogin;
    bool changePassword = false;
    bool passwordExpired = false;
    bool beginAtOnce = false;
};

/// Takes the whole command line, since the client's starters put no program name in front of the switches.
/// With `quotedValues` a name or password may stand in quotation marks.
Options ParseCommandLine(std::string_view line, bool quotedValues);

/// Fills what the command line has left empty.
void AddDefaults(Options& options);

} // namespace login

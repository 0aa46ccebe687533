// The changes that login profiles make to the user's environment, recorded so that logout can take them back.
#pragma once

#include "orvex/login.h"

#include <string>

namespace api {

/// Sets a variable for this process and for the user's new programs; one that the user already has is left alone.
/// For "Path", adds the elements of `value` that are missing. False when nothing was done.
bool SetUserEnvironmentVariable(const std::string& name, const std::string& value);

} // namespace api

// Who is meant by what the user has typed.
#pragma once

#include "orvex/status.h"

#include <functional>
#include <string>
#include <vector>

namespace sendmsg {

struct Recipients {
    /// Full names; none when there is a complaint.
    std::vector<std::string> names;
    /// The string that says why there are none, and the status that goes with it, if any.
    unsigned complaint = 0;
    VEV_STATUS status = VEV_OK;
};

using OnFound = std::function<void(const char* name)>;

/// The users who match a pattern, the members of a list, or the one name. Members that are lists or patterns
/// themselves are not expanded.
Recipients FindRecipients(const std::string& typed, const OnFound& onFound);

} // namespace sendmsg

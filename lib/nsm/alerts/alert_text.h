// The message of an alert. It looks like a printf format but comes from a server, so it is never used as one.
#pragma once

#include "lib/wire/codec.h"

#include <string>

namespace nsm {

struct AlertParameter {
    uint16_t type;
    /// Without the length of a counted value. Numbers have their lowest byte first.
    wire::ByteView content;
};

/// Fills the parameters in. A conversion whose parameter is missing or of the wrong type prints nothing.
std::string FormatAlertText(std::string_view message, std::span<const AlertParameter> parameters);

} // namespace nsm

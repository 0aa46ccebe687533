// What becomes of a message for the user, from the network or from a local program.
#pragma once

#include "orvex/types.h"

#include <string_view>

namespace workstation {

/// Notes new mail, and passes the message through the receivers unless it is unwanted. Returns when they have answered.
/// `sender` is all zero for a local message.
void FilterMessage(uint8_t flags, std::string_view text, const VEV_PORT& sender = {});

} // namespace workstation

// Whose a session is. A logout may not have reached the servers, and the next user must not inherit what it left open.
#pragma once

#include "orvex/types.h"

namespace wire {

/// Whether the calling thread acts for the user whose credential has opened a session.
bool OwnsSessionOf(const VEV_NONCE& opener);

} // namespace wire

// What the daemon's receive loop shares with the reply routines and the statistics.
#pragma once

#include "orvex/tasking.h"

namespace api {

/// Those that the server program has not registered are null.
const VEV_TASKER_FUNCTIONS& TaskerFunctions();

/// Lets the daemon receive into a call's request record again. Any other record is left alone.
void FreeReceiveSlot(const VEV_SOCKET_REQ* request);

} // namespace api

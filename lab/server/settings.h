#pragma once

#include "lab/server/network.h"

namespace lab {

/// Puts the drivers as they are after a boot, on the network of the file's first server. Open sockets stay.
void ResetWorkstation(Config file);

} // namespace lab

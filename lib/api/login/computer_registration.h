#pragma once

#include "orvex/types.h"

namespace api {

/// Records this computer, and who has just logged in on it, in the directory object that the registry names. When
/// another machine holds that name the user is asked what to do. What fails goes to the event log.
void RegisterComputer(uint32_t directorySession, const VEV_PORT& directory);

} // namespace api

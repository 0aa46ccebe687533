// The requests of DOS programs, which go to the file redirector itself and not to its control file.
#pragma once

#include "orvex/devices.h"

namespace redirector {

/// Like RedirRequest. A request that the driver does not accept is shown to the user.
uint32_t RedirFileRequest(uint16_t function, uint16_t service, VEV_RDR_REQUEST& request);
/// Forgets the device whatever the status of closing it.
uint32_t RedirFileClose();

} // namespace redirector

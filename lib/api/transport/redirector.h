// Requests to the file redirector driver.
#pragma once

#include "lib/wire/status.h"
#include "orvex/devices.h"

namespace api {

/// Sends a request whose TolCmd and data are filled in. Returns the low word of the device's status, or
/// VEV_NO_REDIRECTOR when the device cannot be opened; a status field in the block is the caller's to read.
Status CallRedirector(VEV_RDR_REQUEST& request) noexcept;

/// The next request opens the device again.
void CloseRedirector() noexcept;

} // namespace api

// Turning a port's device name into the print redirector's pipe, and back.
#pragma once

#include "orvex/print_backend.h"

namespace psb {

VEV_STATUS StartCapture(uint32_t port, VEV_PSB_SLOT& slot);
VEV_STATUS EndCapture(uint32_t port, VEV_PSB_SLOT& slot);

} // namespace psb

// Turning a port's device name into the print redirector's pipe, and back.
#pragma once

#include "orvex/print_backend.h"

namespace psb {

/// Afterwards a program can print to the port at once. Without a printer the port keeps the one that it has.
VEV_STATUS StartCapture(uint32_t port, VEV_PSB_SLOT& slot, const char* printer = nullptr);
VEV_STATUS EndCapture(uint32_t port, VEV_PSB_SLOT& slot);

} // namespace psb

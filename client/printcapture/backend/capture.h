// Turning a port's device name into the print redirector's pipe, and back.
#pragma once

#include "orvex/print_backend.h"

namespace psb {

/// Afterwards a program can print to the port at once. Without a printer the port keeps the one that it has.
VEV_STATUS StartCapture(uint32_t port, VEV_PSB_SLOT& slot, const char* printer = nullptr);
/// Without a redirector the port is given back at once.
VEV_STATUS EndCapture(uint32_t port, VEV_PSB_SLOT& slot);
/// Gives a port's device name the meaning that it had before all captures.
void UncoverDevice(uint32_t port);

} // namespace psb

#pragma once

#include "lab/devices/device.h"
#include "orvex/devices.h"

namespace lab {

/// What the protocol stack does for Windows programs.
VEV_STATUS PerformSocketCall(const VEV_SOCKET_CALL& call);

/// Checks a control of the protocol stack, and has `perform` carry it out.
NTSTATUS ControlStack(ULONG code, std::span<uint8_t> block, VEV_STATUS (*perform)(const VEV_SOCKET_CALL&));

} // namespace lab

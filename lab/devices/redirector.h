// The file redirector's stand-in, which hands each request to the function for its code.
#pragma once

#include "lab/devices/device.h"
#include "orvex/devices.h"

namespace lab {

/// Serves a control of the redirectors of Windows NT.
NTSTATUS ControlRedirector(ULONG code, std::span<uint8_t> block);

/// Records a request among the host calls, and counts its first byte of data up.
NTSTATUS TakeDown(VEV_RDR_REQUEST& request);
/// Tells the workstation's address record. Any other command is recorded, and gets its number all over its buffer.
NTSTATUS ServeDosDirectory(VEV_RDR_REQUEST& request);

/// A static object of this type adds a request code.
struct RedirectorRequest {
    using Handler = NTSTATUS (*)(VEV_RDR_REQUEST& request);

    RedirectorRequest(uint16_t code, Handler handler);
};

} // namespace lab

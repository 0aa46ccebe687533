// Requests to the redirectors, for the programs that need more of them than the toolkit offers. Link `redirector` or
// `redirector_95`. The device opens with the first request and stays open; use it from one thread at a time.
//
// Results are 0, VEV_NO_REDIRECTOR when the device cannot be opened, or else the driver's NT status or Win32 error.
#pragma once

#include "orvex/devices.h"

namespace redirector {

/// `service` is VEV_RDR_FILE_SERVICE or VEV_RDR_PRINT_SERVICE.
uint32_t RedirOpenDevice(uint16_t service);
/// VEV_NO_REDIRECTOR when the device stays open.
uint32_t RedirCloseDevice();

/// Sends a block, which the driver's answer replaces.
uint32_t RedirRequest(uint16_t function, uint16_t service, VEV_RDR_REQUEST& request);
/// VEV_RDR_READ_VALUE or VEV_RDR_WRITE_VALUE. Returns the low word of the status.
uint16_t RedirValueRequest(uint16_t function, uint16_t service, uint32_t& value);

/// Windows NT only: a file-system control of the file redirector, with one buffer as input and output.
uint32_t RedirFsControl(uint32_t code, void* buffer, uint32_t length);

} // namespace redirector

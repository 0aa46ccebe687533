// The DOS processes of the box, and the numbers under which the driver knows them.
#pragma once

#include "client/hooks/dos_device/dos_call.h"

namespace dos {

/// Gives a process a new number, and ends what it had under an earlier one. `program` is 0 when it is not known.
/// Requests that carry no number will name the process by `data`, their segment.
Result RegisterProcess(uint16_t program, uint16_t data, uint16_t& number);

/// 0 when no such process has registered.
uint16_t ProcessWithData(uint16_t data);
bool IsRegistered(uint16_t number);

} // namespace dos

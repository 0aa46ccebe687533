// Relays the socket requests of the box's DOS processes to the protocol stack, and its notices back as interrupts.
#pragma once

#include "client/hooks/dos_device/dos_call.h"

namespace dos {

/// The groups of service calls. The first has a long form too.
constexpr uint8_t kSocketGroup = 1;
constexpr uint8_t kShortSocketGroup = 15;

Result SocketCall(uint8_t group);

/// Where the DOS side wants the record of each notification.
void SetNotificationAddress(FarPointer address);

/// A DOS process is known by its program segment.
void AddProcess(uint16_t program);
void EndProcess(uint16_t program);

/// Gives up everything that the box has in the protocol stack.
void CloseSockets();

} // namespace dos

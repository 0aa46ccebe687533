// The threads that wait for the driver's notices and raise an interrupt for each.
#pragma once

#include "client/hooks/dos_device/sockets/records.h"

namespace dos {

/// `recipient` is what every record for the process starts out as. Takes the place of an earlier routine.
Result StartNotifications(const NotificationRecord& recipient, uint16_t firstValue);
void StopNotifications(uint16_t process);
/// For all processes, without telling the driver.
void ForgetNotifications();

} // namespace dos

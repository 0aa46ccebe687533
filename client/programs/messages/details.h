#pragma once

#include "orvex/workstation_service.h"

#include <windows.h>

#include <span>

namespace messages {

/// Says of each message, in a box of its own, when it came and who is logged in where it came from.
void ShowDetails(HWND owner, std::span<const VEV_NETMSG_BODY> messages);

} // namespace messages

#pragma once

#include "orvex/workstation_service.h"

#include <string>

namespace popmsg {

/* VEV_NETMSG_BODY.flags */
constexpr uint8_t kSignalFlag = 0x02;
constexpr uint8_t kWaitSilentlyFlag = 0x40;
constexpr uint8_t kQuitFlag = 0x80;

struct Arrival {
    VEV_NETMSG_BODY message;
    /// Who was logged in.
    std::string user;
};

/// Tells the redirector that the program runs.
void GreetRedirector();

/// Shows a message, beeps or does nothing, as the user's settings and the redirector say. Returns when its box is gone,
/// which it is once somebody else logs in.
void PopUp(const Arrival& arrival);

} // namespace popmsg

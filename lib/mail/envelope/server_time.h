// Messages are dated by a server's clock, and in its words.
#pragma once

#include "orvex/mail.h"

#include <string>

namespace mail {

/// When no server answers: the workstation's time, in an unknown zone.
VEV_MAIL_TIME_STAMP CurrentTime();
/// Empty when no server answers.
std::string DateText(uint32_t time);

} // namespace mail

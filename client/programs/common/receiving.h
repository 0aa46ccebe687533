// What the two programs that receive network messages have in common.
#pragma once

#include "orvex/workstation_service.h"

namespace programs {

/// Their settings in the client's INI file.
constexpr char kClientIni[] = "ORVEX.INI";
constexpr char kMessagesSection[] = "messages";

/// Hands each message to `receive`, on the calling thread. Returns 0 when told to quit, else why it could not go on.
uint32_t ReceiveMessages(const char* name, VEV_NETMSG_CALLBACK receive);

/// The workstation's message flags; 0 when they cannot be read.
uint8_t MessageFlags();

void PlayTones();

/// The user's sound for a message if they have asked for it, else the tones.
void SignalMessage();

} // namespace programs

// Where the Windows NT and the Windows 95 build of messages differ.
#pragma once

#include "orvex/workstation_service.h"

#include <windows.h>

namespace messages {

constexpr char kReceiverName[] = "ORXMESSAGES";

extern const UINT kContentsHelpCommand;

/// Whether a new message is scrolled into view, and shows in the icon of a minimised window.
extern const bool kDrawsAttention;

/// Has `receive` called on another thread for each message. `ended` may be told there why no more will come.
void StartReceiving(VEV_NETMSG_CALLBACK receive, void (*ended)(uint32_t error));

/// Puts a received text into the character set of the list.
void ConvertText(char* text);

} // namespace messages

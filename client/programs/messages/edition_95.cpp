/*
 * Registers the callback directly under the receiver's name, reports to `ended` only if that
 * fails, and leaves received texts unconverted.
 */
#include "client/programs/messages/edition.h"

#include "orvex/messages.h"

namespace messages {

const UINT kContentsHelpCommand = HELP_CONTENTS;
const bool kDrawsAttention = true;

void StartReceiving(VEV_NETMSG_CALLBACK receive, void (*ended)(uint32_t error))
{
    if (const uint32_t error = VevRegisterPopMsgHandler(kReceiverName, receive))
        ended(error);
}

void ConvertText(char*) {}

} // namespace messages

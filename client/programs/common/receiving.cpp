#include "client/programs/common/receiving.h"

#include "orvex/client_support.h"
#include "orvex/workstation.h"
#include "platform/base/late_call.h"

#include <mmsystem.h>

namespace programs {

uint32_t ReceiveMessages(const char* name, VEV_NETMSG_CALLBACK receive)
{
    const base::LateCall<decltype(VevPopmsgConnect)> connect(VEV_SERVICE_LIBRARY, "VevPopmsgConnect");
    return connect ? connect(name, receive) : connect.Error();
}

uint8_t MessageFlags()
{
    uint8_t flags = 0;
    return VevGetMsgFlags(&flags) == VEV_OK ? flags : 0;
}

void PlayTones()
{
    constexpr DWORD kMilliseconds = 150;
    for (const DWORD hertz : {440, 660})
        Beep(hertz, kMilliseconds);
}

void SignalMessage()
{
    if (!GetPrivateProfileBool(kMessagesSection, "mmsound", FALSE, kClientIni))
        PlayTones();
    else if (!sndPlaySoundA("ORVEXMessage", SND_ASYNC))
        MessageBeep(MB_OK);
}

} // namespace programs

#include "client/programs/messages/edition.h"

#include "client/programs/common/receiving.h"
#include "orvex/convert.h"
#include "orvex/messages.h"
#include "platform/base/sync.h"

namespace messages {

const UINT kContentsHelpCommand = HELP_FINDER;
const bool kDrawsAttention = false;

void StartReceiving(VEV_NETMSG_CALLBACK receive, void (*ended)(uint32_t error))
{
    // The name may still be held by an instance on another desktop.
    VevUnregisterPopMsgHandler(kReceiverName);
    // Not the toolkit's thread: its broadcast does not say whose receiver it is about.
    if (!base::StartThread([=] { ended(programs::ReceiveMessages(kReceiverName, receive)); }))
        ended(GetLastError());
}

void ConvertText(char* text)
{
    constexpr UINT kJapanese = 932;
    constexpr UINT kChinese = 936;
    constexpr UINT kKorean = 949;
    if (const UINT page = GetOEMCP(); page == kJapanese || page == kChinese || page == kKorean)
        VevConvLatin1ToPcm(text);
}

} // namespace messages

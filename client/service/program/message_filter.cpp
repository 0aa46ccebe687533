#include "client/service/program/message_filter.h"

#include "orvex/workstation.h"
#include "orvex/workstation_service.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

#include <ctime>

namespace workstation {
namespace {

/// For programs that watch the mailbox, not for the user.
constexpr std::string_view kMailboxChanged = "You have new mail updates";
constexpr std::string_view kMailArrived = "You have new mail from ";

void NoteNewMail()
{
    struct {
        uint32_t changed;
        uint32_t registered;
    } watchers{};
    if (VevGetGlobalVar(VEV_VAR_MAIL_CHANGES, &watchers, sizeof watchers) == VEV_OK) {
        watchers.changed = UINT32_MAX;
        VevSetGlobalVar(VEV_VAR_MAIL_CHANGES, &watchers, sizeof watchers);
    }
    VevSetGlobalVar(VEV_VAR_NEW_MAIL, "y", 1);
}

bool HoldsUnwantedPhrase(std::string_view text)
{
    constexpr DWORD kMostPhrases = 10;
    const auto key = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "Software\\Tolmar\\MsgFilter");
    for (DWORD index = 0; key && index < kMostPhrases; ++index) {
        char name[40];
        char data[40];
        DWORD nameSize = sizeof name;
        DWORD dataSize = sizeof data;
        if (RegEnumValueA(key.Get(), index, name, &nameSize, nullptr, nullptr, reinterpret_cast<BYTE*>(data),
                          &dataSize) != ERROR_SUCCESS)
            break;
        const std::string_view phrase = base::TextIn({data, dataSize});
        if (!phrase.empty() && text.find(phrase) != text.npos)
            return true;
    }
    return false;
}

} // namespace

void FilterMessage(uint8_t flags, std::string_view text, const VEV_PORT& sender)
{
    VEV_NETMSG message{VEV_NETMSG_MESSAGE,
                       {sender, static_cast<VEV_TIME_T>(std::time(nullptr)), flags, static_cast<uint8_t>(text.size())}};
    text = base::TextIn(text);
    base::CopyText(message.body.text, text);

    const bool onlyForWatchers = base::StartsWithNoCase(text, kMailboxChanged);
    if (onlyForWatchers || base::StartsWithNoCase(text, kMailArrived))
        NoteNewMail();
    if (!onlyForWatchers && !HoldsUnwantedPhrase(text))
        SendPopmsg(&message);
}

} // namespace workstation

// The recipient lists of an open envelope.

#include "lib/mail/session/places.h"

namespace mail {
namespace {

template <typename Body>
Status InList(Session* session, const char* id, uint16_t kind, const Body& body)
{
    return InEnvelope(session, id, [&](Envelope& envelope) -> Status {
        if (kind < VEV_MAIL_TO || kind > VEV_MAIL_BCC)
            return VEV_MAIL_BAD_RECIPIENT_KIND;
        return body(envelope.recipients[kind - VEV_MAIL_TO]);
    });
}

Status CheckKeepsValues(Session* session)
{
    if (session && session->revision < since::kRecipientFields)
        return VEV_MAIL_OLD_SERVICE;
    return VevIsMailCapabilitySupported(session, VEV_MAIL_CAN_KEEP_RECIPIENT_VALUES);
}

/// With a separator after every name.
size_t RunningLength(const RecipientList& list)
{
    size_t length = 0;
    for (const Recipient& recipient : list)
        length += recipient.name.size() + 1;
    return length;
}

enum class Limit {
    OneText,
    None,
};

Status Append(Session* session, const char* id, uint16_t kind, std::string_view text, uint32_t value, Limit limit)
{
    std::string_view name;
    if (const Status status = TakeRecipient(text, name))
        return status;
    return InList(session, id, kind, [&](RecipientList& list) {
        if (limit == Limit::OneText && RunningLength(list) + name.size() + 1 > kLongestRecipientText)
            return VEV_MAIL_DATA_TOO_LONG;
        list.push_back({std::string(name), value});
        return VEV_OK;
    });
}

Status Read(Session* session, const char* id, uint16_t kind, uint16_t position, char* text, uint32_t* value)
{
    return InList(session, id, kind, [&](const RecipientList& list) {
        if (position < list.size()) {
            GiveText(text, VEV_MAIL_RECIPIENT_SIZE, list[position].name);
            Give(value, list[position].first);
        }
        return VEV_OK;
    });
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevStoreMailRecipient(VEV_MAIL_SESSION* session, const char* id, uint16_t kind, const char* text)
{
    constexpr uint32_t kUsualValue = 1;
    return Append(session, id, kind, base::OrEmpty(text), kUsualValue, Limit::OneText);
}

VEV_STATUS WINAPI VevStoreMailRecipient2(VEV_MAIL_SESSION* session, const char* id, uint16_t kind, const char* text,
                                         uint32_t value)
{
    if (const Status status = CheckKeepsValues(session))
        return status;
    return Append(session, id, kind, base::OrEmpty(text), value, Limit::None);
}

VEV_STATUS WINAPI VevGetMailRecipient(VEV_MAIL_SESSION* session, const char* id, uint16_t kind, uint16_t position,
                                      char* text)
{
    Give(text, '\0');
    return Read(session, id, kind, position, text, nullptr);
}

VEV_STATUS WINAPI VevGetMailRecipient2(VEV_MAIL_SESSION* session, const char* id, uint16_t kind, uint16_t position,
                                       char* text, uint32_t* value)
{
    Give(text, '\0');
    if (const Status status = CheckKeepsValues(session))
        return status;
    return Read(session, id, kind, position, text, value);
}

VEV_STATUS WINAPI VevDeleteMailRecipient(VEV_MAIL_SESSION* session, const char* id, uint16_t kind, const char* text)
{
    return InList(session, id, kind, [&](RecipientList& list) {
        const auto found = std::ranges::find(list, base::OrEmpty(text), &Recipient::name);
        if (found == list.end())
            return VEV_MAIL_NO_RECIPIENT;
        list.erase(found);
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevParseMailRecipient(const char* text, char* recipient, const char** rest)
{
    std::string_view remaining = base::OrEmpty(text);
    std::string_view first;
    const Status status = TakeRecipient(remaining, first);
    if (status == VEV_OK)
        GiveText(recipient, VEV_MAIL_RECIPIENT_SIZE, first);
    Give(rest, status == VEV_OK ? remaining.data() : nullptr);
    return status;
}

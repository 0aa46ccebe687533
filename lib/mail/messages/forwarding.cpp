// Forwarding: the service sends the stored message on, so only recipients and comments travel.

#include "lib/mail/session/places.h"

namespace mail {
namespace {

using RecipientTexts = std::array<std::string, kRecipientListCount>;

constexpr size_t kRecipientTextSize = 1024;
constexpr std::string_view kLineEnd = "\r\n";

/// Runs `body(folder, duplicate)`.
template <typename Body>
Status InDuplicate(Session* session, const char* mailbox, const char* folderName, const char* id, const Body& body)
{
    return InFolder(session, mailbox, folderName, [&](const Folder& folder) {
        return InEnvelope(session, id, [&](Envelope& envelope) -> Status {
            return envelope.kind == EnvelopeKind::Duplicate ? body(folder, envelope) : VEV_MAIL_NO_MESSAGE;
        });
    });
}

Status SendComments(const Folder& folder, Envelope& duplicate, std::string_view comments, bool continued)
{
    if (comments.size() > VEV_MAIL_PIECE_SIZE)
        return VEV_MAIL_DATA_TOO_LONG;
    const uint16_t position = continued ? duplicate.commentPosition : 0;
    uint16_t next = 0;
    const Status status =
        folder.Ask(kStoreComments, rpc::In(duplicate.sourceId, Piece{std::string(comments)}, position), rpc::Out(next));
    duplicate.commentPosition = status == VEV_OK ? next : position;
    return status;
}

/// Older services take the comments with the forward itself.
Status KeepComments(Envelope& duplicate, std::string_view comments, bool continued)
{
    if (continued || comments.size() + kLineEnd.size() > VEV_MAIL_PIECE_SIZE)
        return VEV_MAIL_DATA_TOO_LONG;
    comments = comments.substr(0, comments.find_last_not_of('\0') + 1);
    if (!comments.empty())
        duplicate.comments.assign(comments).append(kLineEnd);
    return VEV_OK;
}

uint16_t OptionWord(uint16_t flags, char mode)
{
    constexpr uint16_t kFlagBits = 0x0003;
    constexpr int kModeShift = 14;
    const uint16_t modeBits = mode == '2' ? 1 : mode == '4' ? 3 : 2;
    return static_cast<uint16_t>(modeBits << kModeShift | (flags & kFlagBits));
}

/// The service delivers on the last request, which is therefore not sent once a list has been refused.
Status SendLists(const Folder& folder, const Envelope& duplicate, const RecipientTexts& texts, uint16_t options)
{
    for (const std::string& text : texts) {
        const uint16_t position = &text == &texts.back() ? kLastPosition : 0;
        MessageId forwardedId;
        uint16_t next = 0;
        if (const Status status = folder.Ask(
                kForward, rpc::In(duplicate.sourceId, options, wire::Text(text, kRecipientTextSize), position, kSpare),
                rpc::Out(forwardedId, next)))
            return status;
    }
    return VEV_OK;
}

Status Forward(const Folder& folder, const Envelope& duplicate, uint16_t flags, char mode)
{
    RecipientTexts texts;
    for (size_t list = 0; list < texts.size(); ++list) {
        if (const Status status = JoinRecipients(duplicate.recipients[list], texts[list]))
            return status;
        texts[list] = ToService(texts[list]);
    }
    const std::string& to = texts.front();
    if (to.empty())
        return VEV_MAIL_NO_RECIPIENT;
    // The lists are told apart by their order alone, so one that may have arrived cannot be sent again by itself.
    if (folder.mailbox.session.revision >= since::kForwardToAllLists)
        return Retried([&] { return SendLists(folder, duplicate, texts, OptionWord(flags, mode)); });
    return folder.Tell(kForwardOlder, duplicate.sourceId, wire::Text(to, kRecipientTextSize), Piece{duplicate.comments},
                       static_cast<uint16_t>(flags & 1));
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevDuplicateMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                      const char* sourceId, char* id)
{
    const MessageId source = sourceId;
    Give(id, '\0');
    return InFolder(session, mailbox, folder, [&](const Folder&) {
        if (const Status status = VevInitNewMailEnvelope(session, id))
            return status;
        return InEnvelope(session, id, [&](Envelope& envelope) {
            envelope.kind = EnvelopeKind::Duplicate;
            envelope.sourceId = source;
            return VEV_OK;
        });
    });
}

VEV_STATUS WINAPI VevStoreMailForwardComments(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                              const char* id, const void* data, uint16_t length, uint16_t continued)
{
    if (!data && length > 0)
        return VEV_MAIL_BAD_ARGUMENT;
    return InDuplicate(session, mailbox, folderName, id, [&](const Folder& folder, Envelope& duplicate) {
        if (session->revision < since::kForwardToAllLists)
            return KeepComments(duplicate, BytesAt(data, length), continued != 0);
        return SendComments(folder, duplicate, BytesAt(data, length), continued != 0);
    });
}

VEV_STATUS WINAPI VevForwardMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id,
                                    int16_t flag)
{
    return VevForwardMailMsg2(session, mailbox, folder, id, flag != 0, '3');
}

VEV_STATUS WINAPI VevForwardMailMsg2(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                     const char* id, uint16_t flags, char mode)
{
    return InDuplicate(session, mailbox, folderName, id, [&](const Folder& folder, const Envelope& duplicate) {
        return Forward(folder, duplicate, flags, mode);
    });
}

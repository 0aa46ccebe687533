// The text and the attachments of a message, and an envelope's descriptors of them.

#include "lib/mail/session/places.h"

namespace mail {
namespace {

/// A part as the service names it.
struct Part {
    MessageId id;
    bool isText;

    uint16_t Kind() const
    {
        constexpr uint16_t kTextKind = 3;
        constexpr uint16_t kNamedKind = 4;
        return isText ? kTextKind : kNamedKind;
    }
};

Status CheckReadable(Session* session, uint16_t number)
{
    if (number == VEV_MAIL_EXTRA_PART)
        return VevIsMailCapabilitySupported(session, VEV_MAIL_CAN_KEEP_EXTRA_PART);
    return number < VEV_MAIL_MAX_PARTS ? VEV_OK : VEV_MAIL_BAD_BODY_PART;
}

Status CheckWritable(Session* session, uint16_t number, uint16_t position, size_t length, size_t longest)
{
    const bool isWholeStatus = number == VEV_MAIL_STATUS_PART && position == 0;
    if (const Status status = isWholeStatus ? VEV_OK : CheckReadable(session, number))
        return status;
    return length > longest ? VEV_MAIL_DATA_TOO_LONG : VEV_OK;
}

char Suffix(uint16_t number)
{
    if (number == VEV_MAIL_STATUS_PART)
        return 'c';
    return number == VEV_MAIL_EXTRA_PART ? 'd' : static_cast<char>('0' + number - 1);
}

/// Runs `body(folder, part)`.
template <typename Body>
Status InPart(Session* session, const char* mailbox, const char* folderName, const char* id, uint16_t number,
              const Body& body)
{
    return InFolder(session, mailbox, folderName, [&](const Folder& folder) -> Status {
        std::string identifier(base::OrEmpty(id));
        if (number != VEV_MAIL_TEXT_PART)
            identifier += Suffix(number);
        // Cut to fit, it would name the message's text.
        if (identifier.size() >= VEV_MAIL_ID_SIZE)
            return VEV_MAIL_BAD_BODY_PART;
        return body(folder, Part{identifier, number == VEV_MAIL_TEXT_PART});
    });
}

Status ReadPiece(Session* session, const char* mailbox, const char* folderName, const char* id, uint16_t number,
                 void* buffer, int16_t position, int16_t* length)
{
    return InPart(session, mailbox, folderName, id, number, [&](const Folder& folder, const Part& part) {
        Piece piece;
        uint16_t next = 0;
        const Status status =
            folder.Ask(part.isText ? kReadText : kReadPart, rpc::In(part.id, position), rpc::Out(piece, next));
        if (status == VEV_OK)
            GivePiece(buffer, length, piece.bytes);
        return status;
    });
}

Status CheckDescriptors(std::span<const VEV_MAIL_BODY_PART> parts)
{
    constexpr size_t kRoomForNames = 599;
    size_t namesLength = 0;
    for (size_t slot = 0; slot < parts.size(); ++slot) {
        const std::string_view name = base::TextIn(parts[slot].name);
        if (slot >= VEV_MAIL_MAX_PARTS || parts[slot].number != slot || (slot != VEV_MAIL_TEXT_PART && name.empty()))
            return VEV_MAIL_BAD_BODY_PART;
        // Older services keep the names in one text, with these between them.
        if (name.find_first_of(",\r\n") != name.npos)
            return VEV_MAIL_BAD_BODY_PART;
        namesLength += name.size();
        if (namesLength >= kRoomForNames)
            return VEV_MAIL_DATA_TOO_LONG;
    }
    return VEV_OK;
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevGetMailBodyPart(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id,
                                     uint16_t part, void* buffer, int16_t position, int16_t* length)
{
    Give(length, 0);
    if (const Status status = CheckReadable(session, part))
        return status;
    return ReadPiece(session, mailbox, folder, id, part, buffer, position, length);
}

VEV_STATUS WINAPI VevGetMailMsgStatus(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                      const char* id, void* buffer, int16_t position, int16_t* length)
{
    Give(length, 0);
    return ReadPiece(session, mailbox, folder, id, VEV_MAIL_STATUS_PART, buffer, position, length);
}

VEV_STATUS WINAPI VevGetMailBodyPart2(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                      const char* id, uint16_t number, void* buffer, int16_t position, int16_t* length)
{
    Give(length, 0);
    if (const Status status = CheckReadable(session, number))
        return status;
    return InPart(session, mailbox, folderName, id, number, [&](const Folder& folder, const Part& part) {
        LargePiece piece;
        uint16_t trailer[2] = {};
        const Status status =
            folder.Ask(kReadLargePiece, rpc::In(part.id, position, part.Kind(), kSpare), rpc::Out(piece, trailer));
        if (status == VEV_OK)
            GivePiece(buffer, length, piece.bytes);
        return status;
    });
}

VEV_STATUS WINAPI VevGetMailBodyPartSize(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                         const char* id, uint16_t number, uint32_t* size)
{
    Give(size, 0);
    if (number >= VEV_MAIL_MAX_PARTS)
        return VEV_MAIL_BAD_BODY_PART;
    return InPart(session, mailbox, folderName, id, number, [&](const Folder& folder, const Part& part) {
        uint32_t reported = 0;
        Status status = VEV_MAIL_BAD_BODY_PART;
        if (session->revision >= since::kPartSizes)
            status = folder.Ask(kGetPartSize, rpc::In(part.id, part.Kind(), kSpare), rpc::Out(reported));
        else if (part.isText)
            status = folder.Ask(kGetTextSize, rpc::In(part.id), rpc::Out(wire::As<uint16_t>(reported)));
        Give(size, reported);
        return status;
    });
}

VEV_STATUS WINAPI VevStoreMailBodyPart(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                       const char* id, uint16_t number, const void* data, uint16_t length,
                                       int16_t position)
{
    if (const Status status = CheckWritable(session, number, position, length, VEV_MAIL_PIECE_SIZE))
        return status;
    if (!data && length > 0)
        return VEV_MAIL_BAD_ARGUMENT;
    return InPart(session, mailbox, folderName, id, number, [&](const Folder& folder, const Part& part) {
        const Piece piece{std::string(BytesAt(data, length))};
        uint16_t next = 0;
        return folder.Ask(part.isText ? kStoreText : kStorePart, rpc::In(part.id, piece, position), rpc::Out(next));
    });
}

VEV_STATUS WINAPI VevStoreMailBodyPart2(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                        const char* id, uint16_t number, const void* data, uint16_t length,
                                        uint16_t position, uint16_t flagA, uint16_t flagB)
{
    if (const Status status = CheckWritable(session, number, position, length, VEV_MAIL_LARGE_PIECE_SIZE))
        return status;
    if (!data && length > 0)
        return VEV_MAIL_BAD_ARGUMENT;
    return InPart(session, mailbox, folderName, id, number, [&](const Folder& folder, const Part& part) {
        const LargePiece piece{std::string(BytesAt(data, length))};
        const uint16_t flags[] = {flagA == 1, flagB != 0};
        uint16_t next = 0;
        return folder.Ask(kStoreLargePiece, rpc::In(part.id, piece, position, part.Kind(), flags), rpc::Out(next));
    });
}

VEV_STATUS WINAPI VevGetMailBodyPartCount(VEV_MAIL_SESSION* session, const char* id, int16_t* count)
{
    return VevGetMailBodyPartList(session, id, nullptr, count);
}

VEV_STATUS WINAPI VevGetMailBodyPartList(VEV_MAIL_SESSION* session, const char* id, VEV_MAIL_BODY_PART* parts,
                                         int16_t* count)
{
    Give(count, 0);
    return InEnvelope(session, id, [&](const Envelope& envelope) {
        if (parts)
            std::ranges::copy(envelope.parts, parts);
        Give(count, envelope.parts.size());
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevStoreMailBodyPartList(VEV_MAIL_SESSION* session, const char* id, const VEV_MAIL_BODY_PART* parts,
                                           uint16_t count)
{
    return InEnvelope(session, id, [&](Envelope& envelope) {
        if (!parts && count > 0)
            return VEV_MAIL_BAD_ARGUMENT;
        envelope.parts.clear();
        if (const Status status = CheckDescriptors({parts, count}))
            return status;
        envelope.parts.assign(parts, parts + count);
        for (VEV_MAIL_BODY_PART& part : envelope.parts)
            part.inUse = 1;
        return VEV_OK;
    });
}

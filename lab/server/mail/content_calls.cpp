// The parts of a message. A position is the number of a piece, from 0.
#include "lab/server/mail/legacy_form.h"
#include "lab/server/mail/mail_call.h"

namespace lab::mail {
namespace {

constexpr uint16_t kTextKind = 3;
constexpr uint16_t kNamedKind = 4;

struct PartName {
    std::string id;
    char suffix = kTextPart;

    PartName(const std::string& identifier, uint16_t kind) : id(identifier)
    {
        if (id.empty() || (kind != kTextKind && kind != kNamedKind))
            Fail(VEV_MAIL_BAD_BODY_PART);
        if (kind == kNamedKind) {
            suffix = id.back();
            id.pop_back();
        }
    }

    const std::string& In(Folder& folder) const
    {
        const Message& message = folder.MessageNamed(id);
        if (!message.parts.contains(suffix))
            Fail(VEV_MAIL_BAD_BODY_PART);
        return message.parts.at(suffix);
    }
};

/// Reading its text is what makes a message read.
void Read(MailCall& call, const PartName& part, uint16_t position, size_t pieceSize)
{
    call.PutPieceOf(part.In(*call.folder), position, pieceSize);
    if (part.suffix == kTextPart)
        call.folder->MessageNamed(part.id).unread = false;
}

template <uint16_t kKind>
void ReadPiece(MailCall& call)
{
    call.TakeFolder();
    const PartName part(call.in.Text(), kKind);
    Read(call, part, call.in.U16(), VEV_MAIL_PIECE_SIZE);
}

void ReadLargePiece(MailCall& call)
{
    call.TakeFolder();
    const std::string identifier = call.in.Text();
    const uint16_t position = call.in.U16();
    Read(call, {identifier, call.in.U16()}, position, VEV_MAIL_LARGE_PIECE_SIZE);
    call.out.U16(call.in.U16());
}

void GetTextSize(MailCall& call)
{
    Folder& folder = call.TakeFolder();
    call.out.U16(PartName(call.in.Text(), kTextKind).In(folder).size());
}

void GetPartSize(MailCall& call)
{
    Folder& folder = call.TakeFolder();
    const PartName part{call.in.Text(), call.in.U16()};
    call.in.U16();
    call.out.U32(part.In(folder).size());
}

template <uint16_t kKind>
void StorePiece(MailCall& call)
{
    Folder& folder = call.TakeFolder();
    const PartName part(call.in.Text(), kKind);
    const std::string piece = call.TakeCounted();
    const uint16_t position = call.in.U16();
    Message& message = folder.Draft(part.id);
    if (kKind == kTextKind && position == kLastPosition)
        StoreLegacyForm(message, message.incoming);
    else
        PutPiece(message.parts[part.suffix], position, VEV_MAIL_PIECE_SIZE, piece);
    call.out.U16(position + 1);
}

void StoreLargePiece(MailCall& call)
{
    Folder& folder = call.TakeFolder();
    const std::string identifier = call.in.Text();
    const std::string piece = call.TakeCounted();
    const uint16_t position = call.in.U16();
    const PartName part(identifier, call.in.U16());
    call.in.Raw(4);
    PutPiece(folder.Draft(part.id).parts[part.suffix], position, VEV_MAIL_LARGE_PIECE_SIZE, piece);
    call.out.U16(position + 1);
}

void GetInformation(MailCall& call)
{
    const Message& message = call.TakeMessage();
    const std::string report = "From: " + message.Text(kOriginatorField) +
                               "\r\nSubject: " + message.Text(kSubjectField) +
                               "\r\nSize: " + std::to_string(message.Size()) + "\r\n";
    call.PutPieceOf(report, call.in.U16(), VEV_MAIL_PIECE_SIZE);
}

/// The request has no session id.
void CopyAttachments(MailCall& call)
{
    Mailbox& mailbox = call.MailboxNamed(call.in.Text());
    const Message& source = mailbox.FolderNamed(call.in.Text()).MessageNamed(call.in.Text());
    Message& destination = mailbox.FolderNamed(call.in.Text()).Draft(call.in.Text());
    for (const auto& [suffix, bytes] : source.parts) {
        if (suffix >= '0' && suffix <= '9')
            destination.parts[suffix] = bytes;
    }
}

} // namespace

void ServeContent(Procedures procedures)
{
    procedures.Serve(kMailInterface, 8, kEver, ReadPiece<kTextKind>);
    procedures.Serve(kMailInterface, 16, kEver, ReadPiece<kNamedKind>);
    procedures.Serve(kMailInterface, 67, 7, ReadLargePiece);
    procedures.Serve(kMailInterface, 6, kEver, GetTextSize);
    procedures.Serve(kMailInterface, 63, 7, GetPartSize);
    procedures.Serve(kOlderInterface, 14, kEver, StorePiece<kTextKind>);
    procedures.Serve(kOlderInterface, 15, kEver, StorePiece<kNamedKind>);
    procedures.Serve(kOlderInterface, 52, 7, StoreLargePiece);
    procedures.Serve(kMailInterface, 35, kEver, GetInformation);
    procedures.Serve(kMailInterface, 93, 12, CopyAttachments);
}

} // namespace lab::mail

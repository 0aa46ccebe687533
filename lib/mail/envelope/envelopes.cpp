// Opening, storing, reading and releasing envelopes.

#include "lib/mail/envelope/legacy_texts.h"
#include "lib/mail/fields/field_writer.h"
#include "lib/mail/fields/known_fields.h"
#include "lib/mail/fields/reading.h"
#include "lib/mail/paging.h"
#include "platform/base/scope_exit.h"

namespace mail {
namespace {

Status OpenUnderNewId(Session& session, EnvelopeKind kind, char* id)
{
    if (!id)
        return VEV_MAIL_BAD_ARGUMENT;
    MessageId newId;
    if (const Status status = Call(session.port, kNewMessageId, rpc::In(), rpc::Out(newId)))
        return status;
    Envelope& envelope = OpenEnvelope(session, newId, kind);
    if (kind != EnvelopeKind::New) {
        AddOwnFieldsOnce(session, envelope);
        envelope.state = kStateImported;
    }
    GiveText(id, VEV_MAIL_ID_SIZE, newId);
    return VEV_OK;
}

/// Sends the fields that wait in the envelope, then `items`, the recipients and the parts.
Status StoreAsFields(const Folder& folder, Envelope& envelope, FieldItems items, uint32_t time, char* id)
{
    if (const Status status = AppendRecipientFields(envelope, folder.mailbox.session.revision, items))
        return status;
    AppendPartFields(envelope, items);
    AddOwnFieldsOnce(folder.mailbox.session, envelope);

    // Even a store that fails part of the way may have renamed the message.
    const base::ScopeExit tellId([&] { GiveText(id, VEV_MAIL_ID_SIZE, envelope.id); });
    FieldWriter writer(folder, envelope);
    for (const FieldItem& item : items) {
        if (const Status status = writer.Add(item))
            return status;
    }
    return writer.Flush(time);
}

Status SendLegacyTexts(const Folder& folder, std::string_view texts, MessageId& id)
{
    uint16_t continuation = 0;
    for (size_t at = 0; at < texts.size(); at += VEV_MAIL_PIECE_SIZE) {
        const Piece piece{std::string(texts.substr(at, VEV_MAIL_PIECE_SIZE))};
        MessageId returnedId;
        uint16_t next = 0;
        if (const Status status =
                folder.Ask(kStoreLegacyPiece, rpc::In(id, piece, continuation), rpc::Out(returnedId, next)))
            return status;
        id = returnedId;
        continuation = next;
    }
    return folder.Ask(kStoreText, rpc::In(id, Piece{}, kLastPosition), rpc::Out(continuation));
}

Status StoreAsLegacyTexts(const Folder& folder, Envelope& envelope, const VEV_MAIL_ENVELOPE& record, char* id)
{
    std::string texts;
    if (const Status status = EncodeLegacyTexts(record, envelope, folder.mailbox.session.revision, texts))
        return status;
    MessageId storedId = id;
    const bool underOwnId = storedId == envelope.id.View();
    const Status status = SendLegacyTexts(folder, texts, storedId);
    if (underOwnId)
        envelope.id = storedId;
    GiveText(id, VEV_MAIL_ID_SIZE, storedId);
    return status;
}

Status ReadLegacyTexts(const Folder& folder, Envelope& envelope, VEV_MAIL_ENVELOPE& record)
{
    std::string texts;
    const auto fetch = [&](uint16_t continuation, Piece& piece, uint16_t& next) {
        return folder.Ask(kReadLegacyPiece, rpc::In(envelope.id, continuation), rpc::Out(piece, next));
    };
    if (const Status status = ReadPieces<Piece>(texts, fetch))
        return status;
    // A legacy text has room for only the start of a long list, and storing the envelope again would lose the rest.
    if (folder.mailbox.session.revision >= since::kFields) {
        if (const Status status = ReadEnvelopeFields(folder, envelope))
            return status;
    }
    const Status status = DecodeLegacyTexts(texts, folder.mailbox.session.revision, record, envelope);
    base::CopyText(record.id, envelope.id);
    return status;
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevInitNewMailEnvelope(VEV_MAIL_SESSION* handle, char* id)
{
    return InSession(handle, [&](Session& session) { return OpenUnderNewId(session, EnvelopeKind::New, id); });
}

VEV_STATUS WINAPI VevInitImportMailEnvelope(VEV_MAIL_SESSION* handle, char* id, int32_t mode)
{
    const EnvelopeKind kind = mode == VEV_MAIL_IMPORT_VERBATIM ? EnvelopeKind::VerbatimImport : EnvelopeKind::Import;
    return InSession(handle, [&](Session& session) { return OpenUnderNewId(session, kind, id); });
}

VEV_STATUS WINAPI VevStoreNewMailEnvelope(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                          char* id, int16_t* detail)
{
    Give(detail, 0);
    return InFolder(session, mailbox, folderName, [&](const Folder& folder) {
        return InEnvelope(session, id, [&](Envelope& envelope) {
            const bool keepsTime = envelope.kind == EnvelopeKind::VerbatimImport && envelope.state != kStateComposed;
            return StoreAsFields(folder, envelope, {}, keepsTime ? envelope.importedTime : 0, id);
        });
    });
}

VEV_STATUS WINAPI VevStoreMailEnvelope(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName, char* id,
                                       const VEV_MAIL_ENVELOPE* record)
{
    return InFolder(session, mailbox, folderName, [&](const Folder& folder) {
        if (!record || !CanReach(*session, base::TextIn(record->originator), Reach::OwnOrShared))
            return VEV_MAIL_BAD_ARGUMENT;
        Envelope* envelope = FindEnvelope(*session, base::TextIn(record->id));
        if (!envelope)
            return VEV_MAIL_NO_MESSAGE;
        if (session->revision < since::kFields)
            return id ? StoreAsLegacyTexts(folder, *envelope, *record, id) : VEV_MAIL_BAD_ARGUMENT;
        const bool isStored = std::exchange(envelope->hasRecordFields, true) || envelope->kind == EnvelopeKind::Read;
        return StoreAsFields(folder, *envelope, RecordFields(*record, isStored), 0, id);
    });
}

VEV_STATUS WINAPI VevGetMailEnvelope(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                     const char* id, VEV_MAIL_ENVELOPE* record)
{
    return InFolder(session, mailbox, folderName, [&](const Folder& folder) {
        if (!record)
            return VEV_MAIL_BAD_ARGUMENT;
        Envelope read{.id = id, .kind = EnvelopeKind::Read};
        if (const Envelope* stale = FindEnvelope(*session, read.id))
            CloseEnvelope(*session, *stale);
        const Status status = ReadLegacyTexts(folder, read, *record);
        if (status == VEV_OK)
            session->envelopes.push_front(std::move(read));
        return status;
    });
}

VEV_STATUS WINAPI VevReleaseMailEnvelope(VEV_MAIL_SESSION* session, const char* id)
{
    return InEnvelope(session, id, [&](const Envelope& envelope) {
        CloseEnvelope(*session, envelope);
        return VEV_OK;
    });
}

// Reading and listing the fields of a stored message.
#include "lib/mail/fields/reading.h"

#include "lib/mail/fields/known_fields.h"
#include "lib/mail/fields/value_decoding.h"
#include "lib/mail/fields/value_types.h"
#include "lib/mail/paging.h"
#include "lib/mail/session/places.h"

#include <functional>

void Fields(auto& io, wire::Record<VEV_MAIL_FIELD_INFO> auto& entry)
{
    io(entry.name, entry.numbers);
}

namespace mail {
namespace {

Status Exchange(const Folder& folder, const MessageId& id, const std::vector<VEV_MAIL_FIELD_ITEM>& requests,
                FieldItems& answers)
{
    std::string stream;
    const auto fetch = [&](uint16_t continuation, LargePiece& piece, uint16_t& next) {
        return folder.Ask(kReadFields, rpc::In(id, wire::List(requests), continuation), rpc::Out(piece, next));
    };
    if (const Status status = ReadPieces<LargePiece>(stream, fetch))
        return status;
    return ParseFieldStream(stream, answers);
}

Status OpenFromFields(const Folder& folder, const MessageId& id)
{
    Envelope envelope{.id = id, .kind = EnvelopeKind::Read};
    const Status status = ReadEnvelopeFields(folder, envelope);
    if (status == VEV_OK)
        folder.mailbox.session.envelopes.push_front(std::move(envelope));
    return status;
}

/// What the caller's value record is ready to take: the type that it gives, else that of the code. A field with only a
/// name has a text.
ValueType PreparedType(const VEV_MAIL_FIELD& field)
{
    ValueType type = Describe(field.type);
    if (type.form == Form::Unknown)
        type = Describe(TypeInCode(field.code));
    return type.form == Form::Unknown ? Describe(VEV_MAIL_TYPE_TEXT) : type;
}

Status Deliver(const FieldItem& answer, VEV_MAIL_FIELD& field)
{
    // The sender of the message chose the answer's type. Written as another one than was prepared for, a number would
    // replace the record's pointer, and the content of a buffer be taken for pointers.
    const ValueType prepared = PreparedType(field);
    const ValueType received = Describe(answer.type);
    const bool fits =
        received.form == prepared.form && received.size == prepared.size && received.isList == prepared.isList;
    if (!fits && !answer.value.empty())
        return VEV_MAIL_BAD_VALUE_TYPE;
    if (fits)
        field.type = answer.type;
    field.index = static_cast<int16_t>(answer.index);
    const Status status = DecodeValue(answer.type, answer.value, field.value);
    field.cut = status == VEV_MAIL_VALUE_CUT;
    return field.cut ? VEV_OK : status;
}

/// How many of the answers are the values of one whole field.
size_t CountValues(std::span<const FieldItem> answers)
{
    size_t count = 1;
    while (count < answers.size() && answers[count].code == answers.front().code &&
           answers[count].index > answers[count - 1].index && !answers[count].value.empty())
        ++count;
    return count;
}

Status ReadBatch(const Folder& folder, const MessageId& id, std::span<VEV_MAIL_FIELD> fields, int16_t* detail)
{
    std::vector<VEV_MAIL_FIELD_ITEM> requests;
    for (const VEV_MAIL_FIELD& field : fields)
        requests.push_back({field.code, static_cast<uint16_t>(field.index)});
    FieldItems answers;
    if (const Status status = Exchange(folder, id, requests, answers))
        return status;

    std::span<const FieldItem> rest = answers;
    for (VEV_MAIL_FIELD& field : fields) {
        if (rest.empty())
            return VEV_MAIL_NO_MESSAGE;
        // An item has room for one value, so of a whole field it gets the first.
        const size_t used = field.index == kWholeField ? CountValues(rest) : 1;
        if (const Status status = Deliver(rest.front(), field))
            return status;
        if (field.cut)
            Give(detail, VEV_MAIL_VALUE_CUT);
        rest = rest.subspan(used);
    }
    return VEV_OK;
}

} // namespace

Status ReadEnvelopeFields(const Folder& folder, Envelope& envelope)
{
    FieldItems answers;
    if (const Status status =
            Exchange(folder, envelope.id, EnvelopeFieldRequests(folder.mailbox.session.revision), answers))
        return status;
    for (const FieldItem& answer : answers) {
        if (const Status status = ApplyField(answer, envelope))
            return status;
    }
    return VEV_OK;
}

} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevGetMailEnvelopeFields(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                           const char* id, VEV_MAIL_FIELD* fields, uint16_t count, int16_t* detail)
{
    constexpr size_t kBatchSize = 64;
    Give(detail, 0);
    return InFolder(session, mailbox, folderName, [&](const Folder& folder) {
        if (!fields && count > 0)
            return VEV_MAIL_BAD_ARGUMENT;
        const std::span wanted(fields, count);
        if (!std::ranges::all_of(wanted, IsFieldCode, &VEV_MAIL_FIELD::code))
            return VEV_MAIL_BAD_PARAMETER;
        Status status = FindEnvelope(*session, base::OrEmpty(id)) ? VEV_OK : OpenFromFields(folder, id);
        for (size_t done = 0; done < count && status == VEV_OK; done += kBatchSize)
            status = ReadBatch(folder, id, wanted.subspan(done, std::min(kBatchSize, count - done)), detail);
        return status;
    });
}

VEV_STATUS WINAPI VevListMailEnvelopeFields(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                            const char* id, VEV_MAIL_FIELD_INFO* entries, uint16_t start,
                                            uint16_t maximum, int16_t* count, int16_t* total)
{
    constexpr size_t kPageSize = 100;
    Give(count, 0);
    Give(total, 0);
    const auto list = [&](const Folder& folder) {
        const auto fetch = [&](uint16_t position, std::vector<VEV_MAIL_FIELD_INFO>& page) {
            const auto wanted = static_cast<uint16_t>(std::min<size_t>(kPageSize, maximum - (position - start)));
            uint16_t reported = 0;
            uint16_t delivered = 0;
            const Status status = folder.Ask(kListFields, rpc::In(MessageId(id), position, wanted),
                                             rpc::Out(wire::List(page, kPageSize), reported, delivered));
            Give(total, reported);
            return status;
        };
        return ReadPages<VEV_MAIL_FIELD_INFO>({start, maximum, count, kPageSize}, entries, fetch, std::identity());
    };
    return InFolder(session, mailbox, folderName, list, Reach::AnyWithAdminAccess);
}

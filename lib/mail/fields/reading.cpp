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

/// The caller has prepared its value record for what the field's code says, but the sender of the message chose the
/// answer's type. Read as another type, a number in the record or the content of a buffer might be taken for a pointer.
bool IsSafeToDecode(const VEV_MAIL_FIELD& field, const FieldItem& answer)
{
    const std::string_view code = base::OrEmpty(field.code);
    const bool isOnlyName = VevGetMailFieldId(field.code, nullptr) != VEV_OK;
    const ValueType expected = isOnlyName ? ValueType{} : Describe(static_cast<uint8_t>(TypeInCode(code)));
    const ValueType received = Describe(answer.type);
    if (answer.value.empty() || received.IsInline() || expected.form == Form::Unknown)
        return true;
    const bool takesList = expected.isList || code.substr(2).starts_with('M') || field.type == answer.type;
    return expected.form == received.form && expected.size == received.size && (takesList || !received.isList);
}

Status Deliver(const FieldItem& answer, VEV_MAIL_FIELD& field)
{
    if (!IsSafeToDecode(field, answer))
        return VEV_MAIL_BAD_VALUE_TYPE;
    field.index = static_cast<int16_t>(answer.index);
    field.type = answer.type;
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
        Status status = FindEnvelope(*session, base::OrEmpty(id)) ? VEV_OK : OpenFromFields(folder, id);
        for (size_t done = 0; done < count && status == VEV_OK; done += kBatchSize)
            status = ReadBatch(folder, id, {fields + done, std::min(kBatchSize, count - done)}, detail);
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

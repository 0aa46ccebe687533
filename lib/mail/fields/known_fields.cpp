#include "lib/mail/fields/known_fields.h"

#include "lib/mail/envelope/server_time.h"
#include "lib/mail/fields/value_decoding.h"
#include "lib/mail/fields/value_encoding.h"
#include "lib/mail/fields/value_types.h"

namespace mail {
namespace {

constexpr const char* kFrom = "-6S0000";
constexpr const char* kSubject = "+8S0001";
constexpr const char* kCertify = "+0S0004";
constexpr const char* kPriority = "+0S0006";
constexpr const char* kMode = "+0S0007";
constexpr const char* kRecipientTexts[kRecipientListCount] = {"-8S0009", "-8S000A", "$8S000B"};
constexpr const char* kState = "-0S000E";
constexpr const char* kParts = "$!M0010";
constexpr const char* kRecipients[kRecipientListCount] = {"$=M0011", "$=M0012", "$=M0013"};
constexpr const char* kDate = "$8S0103";
constexpr const char* kOriginator = "-6S0203";
constexpr const char* kTime = "+BS0204";
constexpr const char* kFirstStamp = "+BS0206";
constexpr const char* kImporter = "-6S020C";
constexpr const char* kSecondStamp = "+BS020E";

FieldItem Item(const char* code, std::string value, uint16_t index = kFirstValue, uint16_t operation = 0)
{
    return {code, static_cast<uint16_t>(TypeInCode(code)), std::move(value), index, operation};
}

FieldItems OwnFields(const Session& session, EnvelopeKind kind)
{
    if (kind == EnvelopeKind::VerbatimImport)
        return {Item(kImporter, EncodeText(session.ownMailbox))};
    if (kind != EnvelopeKind::New && kind != EnvelopeKind::Import)
        return {};
    const VEV_MAIL_TIME_STAMP now = CurrentTime();
    const Name& originator = session.sharedMailbox.empty() ? session.ownMailbox : session.sharedMailbox;
    return {Item(kTime, EncodeTimeStamp(now)), DateField(now.time), Item(kOriginator, EncodeText(originator)),
            Item(kState, {kStateComposed})};
}

/// Replaces all values of a field.
template <typename Values, typename Encode>
void AppendValues(const char* code, const Values& values, const Encode& encode, FieldItems& items)
{
    items.push_back(Item(code, "", kWholeField, VEV_MAIL_CLEAR_FIELD));
    uint16_t index = kFirstValue;
    for (const auto& value : values)
        items.push_back(Item(code, encode(value), index++));
}

} // namespace

void AddOwnFieldsOnce(const Session& session, Envelope& envelope)
{
    if (envelope.hasOwnFields)
        return;
    // They come first, and so always fit.
    for (const FieldItem& item : OwnFields(session, envelope.kind))
        envelope.stream.TryAdd(item);
    envelope.hasOwnFields = true;
}

FieldItem DateField(uint32_t time)
{
    return Item(kDate, EncodeText(DateText(time)));
}

FieldItems RecordFields(const VEV_MAIL_ENVELOPE& record, bool isStored)
{
    FieldItems items{Item(kFrom, EncodeText(base::TextIn(record.from))),
                     Item(kSubject, EncodeText(base::TextIn(record.subject)))};
    if (isStored) {
        for (const char* code : {kCertify, kPriority, kMode, kFirstStamp, kSecondStamp})
            items.push_back(Item(code, "", kWholeField, VEV_MAIL_CLEAR_FIELD));
        if (record.marker == 'S' || record.marker == kStateComposed)
            items.push_back(Item(kState, {kStateComposed}));
    }
    if (record.certify == 'Y')
        items.push_back(Item(kCertify, "Y"));
    if (record.priority >= '2' && record.priority <= '4')
        items.push_back(Item(kPriority, {record.priority}));
    if (record.marker == 'S' && record.mode == 'S')
        items.insert(items.end(), {Item(kMode, "S"), Item(kState, "S")});
    if (record.firstStamp.time != 0)
        items.push_back(Item(kFirstStamp, EncodeTimeStamp(record.firstStamp)));
    if (record.secondStamp.time != 0)
        items.push_back(Item(kSecondStamp, EncodeTimeStamp(record.secondStamp)));
    return items;
}

Status AppendRecipientFields(const Envelope& envelope, int16_t revision, FieldItems& items)
{
    for (size_t list = 0; list < kRecipientListCount; ++list) {
        if (revision >= since::kRecipientFields) {
            AppendValues(kRecipients[list], envelope.recipients[list], EncodeRecipient, items);
            continue;
        }
        std::string text;
        if (const Status status = JoinRecipients(envelope.recipients[list], text))
            return status;
        items.push_back(Item(kRecipientTexts[list], EncodeText(text)));
    }
    return VEV_OK;
}

void AppendPartFields(const Envelope& envelope, FieldItems& items)
{
    AppendValues(kParts, envelope.parts, EncodeBodyPart, items);
}

std::vector<VEV_MAIL_FIELD_ITEM> EnvelopeFieldRequests(int16_t revision)
{
    std::vector<VEV_MAIL_FIELD_ITEM> requests;
    for (size_t list = 0; list < kRecipientListCount; ++list) {
        if (revision >= since::kRecipientFields)
            requests.push_back({kRecipients[list], kWholeField});
        else
            requests.push_back({kRecipientTexts[list], kFirstValue});
    }
    requests.push_back({kDate, kFirstValue});
    requests.push_back({kParts, kWholeField});
    return requests;
}

Status ApplyField(const FieldItem& item, Envelope& envelope)
{
    if (item.value.empty())
        return VEV_OK;
    HexReader reader(item.value);
    for (size_t list = 0; list < kRecipientListCount; ++list) {
        if (item.code == kRecipientTexts[list])
            return SplitRecipients(DecodeText(item.value), envelope.recipients[list]);
        if (item.code == kRecipients[list]) {
            const VEV_MAIL_RECIPIENT recipient = DecodeRecipient(reader);
            envelope.recipients[list].push_back({recipient.name, recipient.first, recipient.second});
        }
    }
    if (item.code == kDate)
        envelope.dateText = DecodeText(item.value);
    if (item.code == kParts && envelope.parts.size() < VEV_MAIL_MAX_PARTS)
        envelope.parts.push_back(DecodeBodyPart(reader));
    return reader.Ok() ? VEV_OK : VEV_BAD_MESSAGE;
}

} // namespace mail

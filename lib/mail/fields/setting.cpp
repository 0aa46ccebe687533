// Setting the fields that a caller chooses.

#include "lib/mail/fields/field_writer.h"
#include "lib/mail/fields/known_fields.h"
#include "lib/mail/fields/value_encoding.h"
#include "lib/mail/fields/value_types.h"

namespace mail {
namespace {

bool MaySet(std::string_view code, int32_t id, EnvelopeKind kind)
{
    switch (id) {
    case kStateId:
        return true;
    case kOriginatorId:
        return kind != EnvelopeKind::New;
    case kTimeId:
        return kind == EnvelopeKind::VerbatimImport;
    case kImporterId:
        return false;
    }
    if (code.starts_with('-'))
        return kind == EnvelopeKind::VerbatimImport;
    return code.find_first_of("$#*") != 0;
}

Status SetField(const VEV_MAIL_FIELD& field, Envelope& envelope, FieldWriter& writer)
{
    int32_t id = -1;
    VevGetMailFieldId(field.code, &id);
    if (!MaySet(field.code, id, envelope.kind))
        return VEV_OK;

    FieldItem item{field.code, static_cast<uint16_t>(field.type), "", static_cast<uint16_t>(field.index),
                   static_cast<uint16_t>(field.operation)};
    // For a number, a record of zeros is a value, unless the whole field is addressed.
    const bool hasValue = field.value.as.data || (field.index != kWholeField && Describe(field.type).IsInline());
    if (field.operation == VEV_MAIL_CLEAR_FIELD && !hasValue)
        return writer.Add(item);
    if (const Status status = EncodeValue(field.type, field.value, item.value))
        return status;

    if (id == kStateId)
        envelope.state = field.value.as.character;
    if (id == kTimeId) {
        if (field.type != VEV_MAIL_TYPE_TIME_STAMP)
            return VEV_MAIL_BAD_VALUE_TYPE;
        envelope.importedTime = static_cast<const VEV_MAIL_TIME_STAMP*>(field.value.as.data)->time;
        if (const Status status = writer.Add(DateField(envelope.importedTime)))
            return status;
    }
    return writer.Add(item);
}

Status SetFields(const Folder& folder, Envelope& envelope, std::span<const VEV_MAIL_FIELD> fields)
{
    if (!std::ranges::all_of(fields, IsFieldCode, &VEV_MAIL_FIELD::code))
        return VEV_MAIL_BAD_PARAMETER;
    AddOwnFieldsOnce(folder.mailbox.session, envelope);
    FieldWriter writer(folder, envelope);
    for (const VEV_MAIL_FIELD& field : fields) {
        if (const Status status = SetField(field, envelope, writer))
            return status;
    }
    return envelope.kind == EnvelopeKind::Temporary ? writer.Flush() : VEV_OK;
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevSetMailEnvelopeFields(VEV_MAIL_SESSION* session, const char* mailboxName, const char* folder,
                                           const char* id, const VEV_MAIL_FIELD* fields, uint16_t count,
                                           int16_t* detail)
{
    Give(detail, 0);
    return InMailbox(session, mailboxName, [&](const Mailbox& mailbox) {
        if (!fields && count > 0)
            return VEV_MAIL_BAD_ARGUMENT;
        Envelope temporary{.id = id};
        Envelope* open = FindEnvelope(*session, base::OrEmpty(id));
        return SetFields({mailbox, folder}, open ? *open : temporary, {fields, count});
    });
}

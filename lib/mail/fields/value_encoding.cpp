#include "lib/mail/fields/value_encoding.h"

#include "lib/mail/caller.h"
#include "lib/mail/fields/value_types.h"

#include <cinttypes>
#include <cstring>

namespace mail {
namespace {

std::string Hex32(uint32_t number)
{
    return base::Format("%08" PRIX32, number);
}

std::string EncodeNumber(const ValueType& type, const void* number)
{
    uint64_t pattern = 0;
    std::memcpy(&pattern, number, type.size);
    const bool negative = type.isSigned && pattern >> (8 * type.size - 1);
    return base::Format("%s%0*" PRIX64, negative ? "-" : "", static_cast<int>(2 * type.size), pattern);
}

/// Texts, bytes and tagged bytes. In a list they carry their length.
Status EncodeBuffer(const ValueType& type, const VEV_MAIL_VALUE& value, std::string& encoded)
{
    const auto* buffer = type.form == Form::Tagged ? static_cast<const VEV_MAIL_VALUE*>(value.as.data) : &value;
    if (!buffer || (!buffer->as.data && buffer->length > 0))
        return VEV_MAIL_BAD_PARAMETER;
    if (type.form == Form::Tagged)
        encoded += Hex32(value.length);
    if (type.isList)
        encoded += Hex32(buffer->length);
    const std::string_view bytes = BytesAt(buffer->as.data, buffer->length);
    encoded += type.form == Form::Text ? ToService(bytes) : std::string(bytes);
    return VEV_OK;
}

/// Appends the one value that lies at `at`.
Status EncodeElement(const ValueType& type, const void* at, std::string& encoded)
{
    if (!at)
        return VEV_MAIL_BAD_PARAMETER;
    switch (type.form) {
    case Form::Character:
        encoded += *static_cast<const char*>(at);
        break;
    case Form::Number:
        encoded += EncodeNumber(type, at);
        // A single signed value always takes the room of its sign.
        if (type.isSigned && !type.isList)
            encoded.resize(1 + 2 * type.size);
        break;
    case Form::TimeStamp:
        encoded += EncodeTimeStamp(*static_cast<const VEV_MAIL_TIME_STAMP*>(at));
        if (type.isList)
            encoded.pop_back();
        break;
    case Form::Recipient: {
        const auto& recipient = *static_cast<const VEV_MAIL_RECIPIENT*>(at);
        encoded += EncodeRecipient({std::string(base::TextIn(recipient.name)), recipient.first, recipient.second});
        break;
    }
    case Form::BodyPart:
        encoded += EncodeBodyPart(*static_cast<const VEV_MAIL_BODY_PART*>(at));
        break;
    default:
        return EncodeBuffer(type, *static_cast<const VEV_MAIL_VALUE*>(at), encoded);
    }
    return VEV_OK;
}

Status EncodeList(const ValueType& type, const VEV_MAIL_VALUE& list, std::string& encoded)
{
    encoded += Hex32(list.length);
    const auto* elements = static_cast<const char*>(list.as.data);
    for (size_t i = 0; i < list.length; ++i) {
        if (const Status status = EncodeElement(type, elements + i * type.size, encoded))
            return status;
    }
    return VEV_OK;
}

} // namespace

Status EncodeValue(int32_t typeCode, const VEV_MAIL_VALUE& value, std::string& encoded)
{
    constexpr int32_t kReadOnlyList = 'G' + VEV_MAIL_TYPE_LIST;
    encoded.clear();
    const ValueType type = Describe(typeCode);
    if (type.form == Form::Unknown || typeCode == kReadOnlyList)
        return VEV_MAIL_BAD_VALUE_TYPE;
    if (type.form == Form::Nothing)
        return VEV_OK;
    if (type.isList)
        return EncodeList(type, value, encoded);
    if (type.IsBuffer())
        return EncodeBuffer(type, value, encoded);
    return EncodeElement(type, type.IsInline() ? &value.as : value.as.data, encoded);
}

Status EncodeSearchValue(const char* code, const VEV_MAIL_VALUE* value, SearchValue& encoded)
{
    if (!value || !IsFieldCode(code))
        return VEV_MAIL_BAD_PARAMETER;
    const char type = TypeInCode(code);
    if (const Status status = EncodeValue(type ? type : VEV_MAIL_TYPE_TEXT, *value, encoded.bytes))
        return status;
    return encoded.bytes.size() > SearchValue::kLongest ? VEV_MAIL_BAD_PARAMETER : VEV_OK;
}

std::string EncodeText(std::string_view text)
{
    return ToService(text) + '\0';
}

std::string EncodeTimeStamp(const VEV_MAIL_TIME_STAMP& stamp)
{
    std::string zoneName(base::TextIn(stamp.zoneName).substr(0, VEV_MAIL_ZONE_NAME_SIZE - 1));
    zoneName.resize(VEV_MAIL_ZONE_NAME_SIZE);
    return Hex32(stamp.time) + base::Format("%04X", static_cast<uint16_t>(stamp.zoneOffset)) + zoneName;
}

std::string EncodeRecipient(const Recipient& recipient)
{
    return Hex32(recipient.first) + Hex32(recipient.second) + EncodeText(recipient.name);
}

std::string EncodeBodyPart(const VEV_MAIL_BODY_PART& part)
{
    return base::Format("%04X%04X%04X", part.number, part.first, part.second)
        .append(BytesAt(part.attributes, sizeof part.attributes))
        .append(EncodeText(base::TextIn(part.name)));
}

} // namespace mail

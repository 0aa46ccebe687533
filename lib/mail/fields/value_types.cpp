#include "lib/mail/fields/value_types.h"

#include "platform/base/strings.h"

namespace mail {
namespace {

ValueType DescribeSingle(int32_t type)
{
    switch (type) {
    case VEV_MAIL_TYPE_NONE:
        return {Form::Nothing};
    case VEV_MAIL_TYPE_CHARACTER:
    case VEV_MAIL_TYPE_BYTE:
        return {Form::Character, sizeof(char)};
    case VEV_MAIL_TYPE_INT16:
        return {Form::Number, sizeof(int16_t), true};
    case VEV_MAIL_TYPE_UINT16:
        return {Form::Number, sizeof(uint16_t)};
    case VEV_MAIL_TYPE_INT32:
    case VEV_MAIL_TYPE_FLOAT:
        return {Form::Number, sizeof(int32_t), true};
    case VEV_MAIL_TYPE_UINT32:
        return {Form::Number, sizeof(uint32_t)};
    case VEV_MAIL_TYPE_DOUBLE:
        return {Form::Number, sizeof(double), true};
    case VEV_MAIL_TYPE_UINT64:
    case 'E':
    case 'G':
    case 'I':
    case 'J':
        return {Form::Number, sizeof(uint64_t)};
    case VEV_MAIL_TYPE_NAME:
    case VEV_MAIL_TYPE_TEXT:
        return {Form::Text, sizeof(VEV_MAIL_VALUE)};
    case VEV_MAIL_TYPE_BYTES:
        return {Form::Bytes, sizeof(VEV_MAIL_VALUE)};
    case VEV_MAIL_TYPE_TAGGED:
        return {Form::Tagged, sizeof(VEV_MAIL_VALUE)};
    case VEV_MAIL_TYPE_TIME_STAMP:
        return {Form::TimeStamp, sizeof(VEV_MAIL_TIME_STAMP)};
    case VEV_MAIL_TYPE_RECIPIENT:
        return {Form::Recipient, sizeof(VEV_MAIL_RECIPIENT)};
    case VEV_MAIL_TYPE_BODY_PART:
        return {Form::BodyPart, sizeof(VEV_MAIL_BODY_PART)};
    default:
        return {};
    }
}

bool IsAccessClass(char character)
{
    return character >= '!' && character <= '/';
}

constexpr size_t kCodeLength = 7;
constexpr size_t kNumberAt = 3;
constexpr char kDigits[] = "0123456789ABCDEFabcdef";

/// The digits that end a code such as "-8S0009".
std::optional<uint32_t> NumberInCode(std::string_view code)
{
    if (code.size() != kCodeLength)
        return std::nullopt;
    const std::string_view digits = code.substr(kNumberAt);
    return base::ParseUnsigned(digits.substr(0, digits.find_first_not_of(kDigits)), 16);
}

} // namespace

ValueType Describe(int32_t type)
{
    ValueType described = DescribeSingle(type & ~VEV_MAIL_TYPE_LIST);
    described.isList = type & VEV_MAIL_TYPE_LIST;
    return described.isList && !described.CanBeListed() ? ValueType{} : described;
}

bool IsFieldCode(const char* code)
{
    return code && std::string_view(code).size() < VEV_MAIL_FIELD_CODE_SIZE;
}

char TypeInCode(std::string_view code)
{
    // A plain name may look much like a code: "#9 Cats".
    const bool isCode = code.size() == kCodeLength && (IsAccessClass(code[0]) || code[0] == '=') &&
                        (code[2] == 'S' || code[2] == 'M') && code.find_first_not_of(kDigits, kNumberAt) == code.npos;
    return isCode ? code[1] : '\0';
}

} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevGetMailFieldId(const char* code, int32_t* id)
{
    constexpr uint32_t kIdOfEqualsSign = 600;

    const std::string_view text = base::OrEmpty(code);
    std::optional<uint32_t> found;
    if (text.starts_with('='))
        found = kIdOfEqualsSign;
    else if (!text.empty() && IsAccessClass(text[0]))
        found = NumberInCode(text);
    if (id)
        *id = found ? static_cast<int32_t>(*found) : -1;
    return found ? VEV_OK : VEV_MAIL_UNKNOWN_FIELD;
}

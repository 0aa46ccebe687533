// Splitting, checking, hashing and completing names.
#include "lib/api/directory/session.h"

#include <cstring>

using namespace api;

namespace {

constexpr rpc::Procedure kCompleteName{kDirectory, 15, 75_ticks};
constexpr rpc::Procedure kLocalName{kDirectory, 51, 75_ticks};

Status Complete(VEV_DV_SESS* session, const char* name, uint16_t level, char* fullName, uint16_t* size)
{
    Name partial;
    if (const Status status = TakeName(session, name, partial))
        return status;
    Name complete;
    if (const Status status = CallDirectory(session, kCompleteName, rpc::In(partial, level), rpc::Out(complete)))
        return status;
    return GiveName(session, complete, fullName, size);
}

bool IsPlainNameCharacter(char c)
{
    constexpr std::string_view kPunctuation = "@ !#%()+,-.;^_{|}~'";
    const char upper = base::ToUpper(c);
    return (upper >= 'A' && upper <= 'Z') || (c >= '0' && c <= '9') || kPunctuation.find(c) != kPunctuation.npos;
}

bool IsLatin1Letter(uint8_t c)
{
    constexpr uint8_t kFirstLetter = 192;
    constexpr uint8_t kMultiplicationSign = 215;
    constexpr uint8_t kDivisionSign = 247;
    return c >= kFirstLetter && c != kMultiplicationSign && c != kDivisionSign;
}

} // namespace

VEV_STATUS WINAPI VevFormatSDvName(VEV_DV_SESS* session, const char* name, char* fullName, uint16_t* size)
{
    return Complete(session, name, VEV_LEVEL_ITEM, fullName, size);
}

VEV_STATUS WINAPI VevFormatSDvGroup(VEV_DV_SESS* session, const char* name, char* fullName, uint16_t* size)
{
    return Complete(session, name, VEV_LEVEL_GROUP, fullName, size);
}

VEV_STATUS WINAPI VevFormatSDvOrg(VEV_DV_SESS* session, const char* name, char* fullName, uint16_t* size)
{
    return Complete(session, name, VEV_LEVEL_ORG, fullName, size);
}

VEV_STATUS WINAPI VevBreakDvName(const char* name, char* buffer, uint16_t* size, char** parts, uint16_t* count)
{
    if (!name || !buffer || !size || !parts || !count)
        return VEV_DV_BAD_NAME;
    const size_t capacity = *size;
    const size_t needed = std::strlen(name) + 1;
    *size = static_cast<uint16_t>(std::min<size_t>(needed, UINT16_MAX));
    if (needed > capacity)
        return VEV_DV_NAME_CUT;

    std::memmove(buffer, name, needed);
    char* rest = buffer;
    for (uint16_t found = 0; found < *count;) {
        parts[found++] = rest;
        rest = std::strchr(rest, '@');
        if (!rest) {
            *count = found;
            return VEV_OK;
        }
        *rest++ = '\0';
    }
    return VEV_DV_BAD_NAME;
}

VEV_STATUS WINAPI VevValidateDvName(uint16_t option, const char* name, uint16_t allowStar)
{
    const std::string_view text = base::OrEmpty(name);
    const auto allowed = [&](char c) {
        return IsPlainNameCharacter(c) || (c == '*' && allowStar == 1) ||
               (option != VEV_CHARSET_ASCII && IsLatin1Letter(c));
    };
    const bool valid = !text.empty() && text.size() < VEV_NAME_SIZE && std::ranges::count(text, '@') <= 2 &&
                       std::ranges::all_of(text, allowed);
    return valid ? VEV_OK : VEV_DV_BAD_NAME;
}

// Weak, but stored in every nickname and matched by the directory's listing filter.
uint16_t WINAPI VevHashDvName(const char* name)
{
    constexpr unsigned kShiftStep = 7;
    constexpr unsigned kShiftCycle = 11;
    uint16_t hash = 0;
    unsigned shift = 0;
    for (const char c : base::OrEmpty(name)) {
        hash += (c & 0xF) << shift;
        shift = (shift + kShiftStep) % kShiftCycle;
    }
    return hash;
}

VEV_STATUS WINAPI VevGetSDvLocalName(VEV_DV_SESS* session, uint16_t firstValue, const char* name,
                                     char firstText[VEV_NAME_SIZE], char secondText[VEV_NAME_SIZE],
                                     uint16_t secondValue)
{
    using LocalText = base::FixedString<48>;
    Name object;
    if (const Status status = TakeNewName(session, name, object))
        return status;
    LocalText first;
    if (const Status status = TakeText(session, Conversion::ToPc, firstText, first))
        return status;
    LocalText second;
    if (const Status status = TakeText(session, Conversion::ToAscii, secondText, second))
        return status;
    return CallDirectory(session, kLocalName, rpc::In(firstValue, object, first, second, secondValue),
                         rpc::Out(wire::Text(firstText, VEV_NAME_SIZE), wire::Text(secondText, VEV_NAME_SIZE)));
}

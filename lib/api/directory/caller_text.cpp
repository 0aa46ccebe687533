#include "lib/api/directory/caller_text.h"

#include "orvex/convert.h"

#include <algorithm>

namespace api {
namespace {

using Converter = void(WINAPI*)(char*);
constexpr size_t kConversionCount = 5;

// By character set, then in the order of Conversion.
constexpr Converter kConverters[][kConversionCount] = {
    {nullptr, nullptr, nullptr, VevConvLatin1ToAscii, VevConvPcmToAscii},
    {VevConvLatin1ToAscii, nullptr, VevConvLatin1ToPcm, nullptr, VevConvPcmToLatin1},
    {VevConvLatin1ToAscii, nullptr, VevConvLatin1ToPcm, nullptr, VevConvPcmToLatin1},
    {VevConvPcmToAscii, VevConvPcmToLatin1, nullptr, VevConvLatin1ToPcm, nullptr},
};

} // namespace

void Convert(uint16_t option, Conversion conversion, char* text)
{
    if (!text || option >= std::size(kConverters))
        return;
    if (const Converter convert = kConverters[option][static_cast<size_t>(conversion)])
        convert(text);
}

void Convert(const VEV_DV_SESS* session, Conversion conversion, char* text)
{
    if (session)
        Convert(session->option, conversion, text);
}

void ConvertStrings(uint16_t option, Conversion conversion, std::span<uint8_t> strings)
{
    std::string terminated(strings.begin(), strings.end());
    for (size_t start = 0; start < strings.size(); start = std::min(terminated.find('\0', start), strings.size()) + 1)
        Convert(option, conversion, &terminated[start]);
    std::ranges::copy(terminated, strings.begin());
}

void ConvertStrings(const VEV_DV_SESS* session, Conversion conversion, std::span<char> strings)
{
    if (session)
        ConvertStrings(session->option, conversion, {reinterpret_cast<uint8_t*>(strings.data()), strings.size()});
}

Status GiveText(std::string_view text, char* buffer, uint16_t* size, Status cut)
{
    if (!buffer)
        return VEV_OK;
    if (!size)
        return cut;
    const size_t capacity = *size;
    *size = static_cast<uint16_t>(text.size() + 1);
    base::CopyText({buffer, capacity}, text);
    return text.size() < capacity ? VEV_OK : cut;
}

Status GiveName(const VEV_DV_SESS* session, Name name, char* buffer, uint16_t* size)
{
    Convert(session, Conversion::FromLatin1, name.data());
    return GiveText(name, buffer, size, VEV_DV_NAME_CUT);
}

Status GiveDescription(const VEV_DV_SESS* session, Description description, char* buffer, uint16_t* size)
{
    Convert(session, Conversion::FromPc, description.data());
    return GiveText(description, buffer, size);
}

std::string_view ParentOf(std::string_view name)
{
    const size_t separator = name.find('@');
    return separator == name.npos ? "" : name.substr(separator + 1);
}

} // namespace api

#include "attredit/values/integer_text.h"

#include "platform/base/strings.h"

#include <charconv>

namespace attredit {
namespace {

using namespace std::string_view_literals;

constexpr auto kDigits = "0123456789"sv;
/// 0x1A ends the text files of DOS.
constexpr auto kSignsAndSeparators = "+-\0\n\r\x1A ,:;"sv;

} // namespace

Integers IntegersOfBytes(std::string_view bytes)
{
    Integers values(bytes.size() / sizeof(int32_t));
    bytes.copy(reinterpret_cast<char*>(values.data()), std::span(values).size_bytes());
    return values;
}

std::string BytesOfIntegers(std::span<const int32_t> values)
{
    return std::string(std::string_view(reinterpret_cast<const char*>(values.data()), values.size_bytes()));
}

std::optional<int32_t> ParseIntegerEntry(std::string_view text)
{
    int32_t value = 0;
    const char* const end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, value);
    return text.empty() || (result.ec == std::errc() && result.ptr == end) ? std::optional(value) : std::nullopt;
}

std::optional<Integers> FindIntegers(std::string_view text)
{
    Integers values;
    for (size_t start, end = 0; (start = text.find_first_of(kDigits, end)) != text.npos;) {
        end = text.find_first_not_of(kDigits, start);
        if (start > 0 && text[start - 1] == '-')
            --start;
        const auto value = ParseIntegerEntry(text.substr(start, end - start));
        if (!value)
            return std::nullopt;
        values.push_back(*value);
    }
    return values;
}

bool BelongsInIntegerFile(char c)
{
    return kDigits.find(c) != kDigits.npos || kSignsAndSeparators.find(c) != kSignsAndSeparators.npos;
}

std::string FormatIntegers(std::span<const int32_t> values, std::string_view separator)
{
    std::string text;
    for (const int32_t value : values)
        text.append(std::to_string(value)).append(separator);
    return text;
}

std::string_view SeparatorForFile(std::string_view path)
{
    return base::EndsWithNoCase(path, ".csv") ? "," : "\r\n";
}

} // namespace attredit

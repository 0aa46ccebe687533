#include "modules/dvda/formats/lines.h"

#include "platform/base/strings.h"

#include <algorithm>

namespace dvda {
namespace {

/// What DOS editors put after the last line.
constexpr std::string_view kEndOfFileMark = "\x1A";

std::vector<std::string_view> LinesOf(std::string_view text)
{
    auto lines = base::Split(text, '\n');
    if (lines.back().empty())
        lines.pop_back();
    return lines;
}

} // namespace

std::vector<std::string_view> StoredLines(std::string_view value)
{
    return LinesOf(base::TextIn(value));
}

std::vector<std::string_view> FileLines(std::string_view content)
{
    auto lines = LinesOf(WithoutTrailing(content, kEndOfFileMark));
    for (std::string_view& line : lines)
        line = WithoutTrailing(line, "\r");
    return lines;
}

std::string_view After(std::string_view text, size_t count)
{
    return text.substr(std::min(count, text.size()));
}

std::string_view WithoutLeading(std::string_view text, std::string_view characters)
{
    return After(text, text.find_first_not_of(characters));
}

std::string_view WithoutTrailing(std::string_view text, std::string_view characters)
{
    return text.substr(0, text.find_last_not_of(characters) + 1);
}

std::optional<uint32_t> TakeNumber(std::string_view& text)
{
    text = WithoutLeading(text);
    const std::string_view digits = text.substr(0, text.find_first_not_of(kDigits));
    text.remove_prefix(digits.size());
    return base::ParseUnsigned(digits);
}

} // namespace dvda

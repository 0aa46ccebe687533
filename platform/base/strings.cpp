#include "platform/base/strings.h"

#include <algorithm>
#include <charconv>
#include <cstdarg>
#include <cstdio>
#include <cstring>

namespace base {

std::string Format(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    const int length = std::vsnprintf(nullptr, 0, format, arguments);
    va_end(arguments);

    std::string text(std::max(length, 0), '\0');
    va_start(arguments, format);
    std::vsnprintf(text.data(), text.size() + 1, format, arguments);
    va_end(arguments);
    return text;
}

std::string ToUpper(std::string_view text)
{
    std::string result(text);
    for (char& c : result)
        c = ToUpper(c);
    return result;
}

std::string ToLower(std::string_view text)
{
    std::string result(text);
    for (char& c : result)
        c = ToLower(c);
    return result;
}

int CompareNoCase(std::string_view left, std::string_view right)
{
    const auto folded = [](char c) { return static_cast<unsigned char>(ToLower(c)); };
    for (size_t i = 0; i < std::min(left.size(), right.size()); ++i) {
        if (const int difference = folded(left[i]) - folded(right[i]))
            return difference;
    }
    return (left.size() > right.size()) - (left.size() < right.size());
}

bool EqualsNoCase(std::string_view left, std::string_view right)
{
    return left.size() == right.size() && CompareNoCase(left, right) == 0;
}

bool StartsWithNoCase(std::string_view text, std::string_view prefix)
{
    return EqualsNoCase(text.substr(0, prefix.size()), prefix);
}

bool EndsWithNoCase(std::string_view text, std::string_view suffix)
{
    return text.size() >= suffix.size() && EqualsNoCase(text.substr(text.size() - suffix.size()), suffix);
}

std::string_view Trim(std::string_view text, std::string_view blanks)
{
    const size_t first = text.find_first_not_of(blanks);
    if (first == std::string_view::npos)
        return text.substr(text.size());
    return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::vector<std::string_view> Split(std::string_view text, char separator)
{
    std::vector<std::string_view> pieces;
    for (size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

std::string Join(std::span<const std::string> pieces, std::string_view separator)
{
    std::string text;
    for (const std::string& piece : pieces) {
        if (&piece != pieces.data())
            text += separator;
        text += piece;
    }
    return text;
}

std::optional<uint32_t> ParseUnsigned(std::string_view text, int radix)
{
    uint32_t value = 0;
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, value, radix);
    if (error != std::errc() || stop != end)
        return std::nullopt;
    return value;
}

std::string_view TextIn(std::span<const char> buffer)
{
    return {buffer.begin(), std::ranges::find(buffer, '\0')};
}

bool CopyText(std::span<char> buffer, std::string_view text)
{
    if (buffer.empty())
        return false;
    const size_t length = std::min(text.size(), buffer.size() - 1);
    if (length > 0)
        std::memmove(buffer.data(), text.data(), length);
    buffer[length] = '\0';
    return length == text.size();
}

} // namespace base

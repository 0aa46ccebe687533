// Byte strings. Case is folded for "a" to "z" only, whatever the locale. Free of windows.h.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace base {

/// printf into a string.
[[gnu::format(gnu_printf, 1, 2)]] std::string Format(const char* format, ...);

constexpr char ToUpper(char c)
{
    return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
}

constexpr char ToLower(char c)
{
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

/// Negative, zero or positive, like strcmp.
int CompareNoCase(std::string_view left, std::string_view right);
bool EqualsNoCase(std::string_view left, std::string_view right);
bool StartsWithNoCase(std::string_view text, std::string_view prefix);
bool EndsWithNoCase(std::string_view text, std::string_view suffix);

/// Orders the keys of a map or set without regard to case.
struct LessNoCase {
    using is_transparent = void;
    bool operator()(std::string_view left, std::string_view right) const { return CompareNoCase(left, right) < 0; }
};

std::string_view Trim(std::string_view text, std::string_view blanks = " \t\r\n");

/// The pieces between separators, empty ones included. They point into `text`.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string Join(std::span<const std::string> pieces, std::string_view separator);

/// The number that the whole of `text` spells, if it fits.
std::optional<uint32_t> ParseUnsigned(std::string_view text, int radix = 10);

/// The text in a fixed buffer that need not be terminated.
std::string_view TextIn(std::span<const char> buffer);

/// Copies as much as fits and terminates it; an empty buffer stays untouched. False when the text was cut.
bool CopyText(std::span<char> buffer, std::string_view text);

/// A caller's string, with null read as empty.
inline std::string_view OrEmpty(const char* text)
{
    return text ? text : "";
}

} // namespace base

// Taking texts apart. What is returned points into the argument.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace dvda {

constexpr std::string_view kBlanks = " \t";
constexpr std::string_view kDigits = "0123456789";

/// The lines of a stored value, which ends at its first zero.
std::vector<std::string_view> StoredLines(std::string_view value);
/// The lines of a text file, whichever line ends it has. They may hold zeros, which no stored text can.
std::vector<std::string_view> FileLines(std::string_view content);

/// What follows the first so many characters; empty when there are no more.
std::string_view After(std::string_view text, size_t count);
std::string_view WithoutLeading(std::string_view text, std::string_view characters = kBlanks);
std::string_view WithoutTrailing(std::string_view text, std::string_view characters = kBlanks);

/// Takes blanks and then digits off the front of a text. Nothing when there are no digits, or too many.
std::optional<uint32_t> TakeNumber(std::string_view& text);

} // namespace dvda

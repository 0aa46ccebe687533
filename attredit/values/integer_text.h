// Lists of 32-bit integers: as the directory stores them, as the user types them, and in files.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace attredit {

using Integers = std::vector<int32_t>;

Integers IntegersOfBytes(std::string_view bytes);
std::string BytesOfIntegers(std::span<const int32_t> values);

/// What was typed for one value: digits, perhaps after a minus sign. Nothing at all is 0.
std::optional<int32_t> ParseIntegerEntry(std::string_view text);
/// The numbers in a text, whatever stands between them. Nothing when one of them does not fit.
std::optional<Integers> FindIntegers(std::string_view text);
/// Whether a character may stand in a file of integers.
bool BelongsInIntegerFile(char c);

/// Each value is followed by the separator, the last one too.
std::string FormatIntegers(std::span<const int32_t> values, std::string_view separator);
std::string_view SeparatorForFile(std::string_view path);

} // namespace attredit

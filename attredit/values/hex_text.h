// Bytes as hexadecimal text: for the automation objects, for editing, and for a glance.
#pragma once

#include <string>
#include <string_view>

namespace attredit {

/// Two upper-case digits for each byte, which is what the automation objects take and give.
std::string ToHex(std::string_view bytes);
std::string FromHex(std::string_view digits);

/// Lines of 16 bytes, each after its offset: "00000010  : 41 42 ".
std::string HexDump(std::string_view bytes);
/// The same lines with a character for each byte.
std::string CharacterDump(std::string_view bytes);

/// A line may start beyond the end of a value, up to here. The gap is filled with zeros.
constexpr size_t kFarthestOffset = 0x100000;

/// Stores the bytes of each line of an edited dump at that line's offset. Bytes that no line mentions stay.
/// False, with nothing changed, when an offset is out of reach.
bool ApplyHexDump(std::string_view dump, std::string& bytes);

/// Digits and characters on a single line, in groups of 16 bytes.
std::string FormatHexLines(std::string_view bytes);

} // namespace attredit

#include "attredit/values/hex_text.h"

#include "platform/base/strings.h"

#include <algorithm>

namespace attredit {
namespace {

constexpr size_t kBytesPerLine = 16;
constexpr std::string_view kDigits = "0123456789abcdef";

void AppendDigits(std::string& text, uint8_t byte)
{
    text += kDigits[byte >> 4];
    text += kDigits[byte & 0xF];
}

/// The values of the hexadecimal digits in a text; all else is passed over.
std::vector<uint8_t> DigitsIn(std::string_view text)
{
    std::vector<uint8_t> digits;
    for (const char c : text) {
        if (const size_t value = kDigits.find(base::ToLower(c)); value != kDigits.npos)
            digits.push_back(value);
    }
    return digits;
}

std::string SpacedDigits(std::string_view bytes)
{
    std::string text;
    for (const char byte : bytes) {
        AppendDigits(text, byte);
        text += ' ';
    }
    return text;
}

std::string Characters(std::string_view bytes, uint8_t lastShown)
{
    std::string text(bytes);
    std::ranges::replace_if(
        text, [lastShown](uint8_t byte) { return byte < ' ' || byte > lastShown; }, '.');
    return text;
}

std::string Dump(std::string_view bytes, const auto& format)
{
    std::string dump;
    for (size_t offset = 0; offset < bytes.size(); offset += kBytesPerLine)
        dump += base::Format("%08zx  : ", offset) + format(bytes.substr(offset, kBytesPerLine)) + "\r\n";
    return dump;
}

std::optional<size_t> OffsetIn(std::string_view text, size_t farthest)
{
    uint64_t offset = 0;
    for (const uint8_t digit : DigitsIn(text)) {
        offset = offset << 4 | digit;
        if (offset > farthest)
            return std::nullopt;
    }
    return offset;
}

} // namespace

std::string ToHex(std::string_view bytes)
{
    std::string digits;
    for (const char byte : bytes)
        AppendDigits(digits, byte);
    return base::ToUpper(digits);
}

std::string FromHex(std::string_view digits)
{
    const auto values = DigitsIn(digits);
    std::string bytes;
    for (size_t at = 0; at + 1 < values.size(); at += 2)
        bytes += static_cast<char>(values[at] << 4 | values[at + 1]);
    return bytes;
}

std::string HexDump(std::string_view bytes)
{
    return Dump(bytes, SpacedDigits);
}

std::string CharacterDump(std::string_view bytes)
{
    return Dump(bytes, [](std::string_view line) { return Characters(line, 0x7F); });
}

bool ApplyHexDump(std::string_view dump, std::string& bytes)
{
    std::string edited = bytes;
    for (const std::string_view line : base::Split(dump, '\n')) {
        const size_t colon = line.find(':');
        const std::string piece = colon == line.npos ? "" : FromHex(line.substr(colon));
        if (piece.empty())
            continue;
        const auto offset = OffsetIn(line.substr(0, colon), std::max(edited.size(), kFarthestOffset));
        if (!offset)
            return false;
        edited.resize(std::max(edited.size(), *offset + piece.size()));
        edited.replace(*offset, piece.size(), piece);
    }
    bytes = std::move(edited);
    return true;
}

std::string FormatHexLines(std::string_view bytes)
{
    std::string text;
    for (size_t offset = 0; offset < bytes.size(); offset += kBytesPerLine) {
        const std::string_view line = bytes.substr(offset, kBytesPerLine);
        const size_t missing = kBytesPerLine - line.size();
        text += SpacedDigits(line) + std::string(3 * missing, ' ');
        text += "> " + Characters(line, '~') + std::string(missing, '.') + " <  |  ";
    }
    return text;
}

} // namespace attredit

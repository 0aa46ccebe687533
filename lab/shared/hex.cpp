#include "lab/shared/hex.h"

#include "platform/base/strings.h"

namespace lab {

std::vector<uint8_t> FromHex(std::string_view hex)
{
    std::string digits(hex);
    std::erase(digits, ' ');
    std::vector<uint8_t> bytes;
    for (size_t i = 0; i < digits.size(); i += 2)
        bytes.push_back(base::ParseUnsigned(std::string_view(digits).substr(i, 2), 16).value());
    return bytes;
}

std::string ToHex(std::span<const uint8_t> bytes)
{
    constexpr char kDigits[] = "0123456789abcdef";
    std::string hex;
    for (const uint8_t byte : bytes)
        hex.append({kDigits[byte >> 4], kDigits[byte & 0xF]});
    return hex;
}

} // namespace lab

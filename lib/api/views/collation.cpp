#include "lib/api/views/collation.h"

#include "platform/base/strings.h"

#include <algorithm>

namespace api {
namespace {

constexpr uint8_t kFirstHighByte = 0x80;
constexpr uint8_t kFirstLetter = 0xC0;
constexpr int kSymbolWeight = 1;
constexpr std::string_view kLetterWeights = "AAAAAAACEEEEIIIIDNOOOOO\1OUUUUYPS"
                                            "AAAAAAACEEEEIIIIDNOOOOO\1OUUUUYPY";

int Weight(char character)
{
    const auto byte = static_cast<uint8_t>(character);
    if (byte < kFirstHighByte)
        return base::ToUpper(character);
    return byte < kFirstLetter ? kSymbolWeight : kLetterWeights[byte - kFirstLetter];
}

} // namespace

int Collate(std::string_view left, std::string_view right)
{
    const auto [l, r] = std::ranges::mismatch(left, right, {}, Weight, Weight);
    return (l == left.end() ? 0 : Weight(*l)) - (r == right.end() ? 0 : Weight(*r));
}

} // namespace api

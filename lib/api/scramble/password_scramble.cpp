#include "lib/api/scramble/password_scramble.h"

#include "platform/base/strings.h"

#include <algorithm>
#include <compare>

namespace api {
namespace {

using Password = std::span<char, kPasswordBufferSize>;

constexpr size_t kHashLength = 11;
constexpr unsigned kBitsPerCharacter = 6;
constexpr unsigned kCharacterMask = 63;

// A character stands for the low six bits of its shifted code. The digits, which would collide with "p" to "y", take
// values that no letter has. At the end of a password the value 0 counts for nothing, so it falls to a rare character.
constexpr std::string_view kAlphabet = "^01abcdefghijklmnopqrstuvwxyz234567ABCDEFGHIJKLMNOPQRSTUVWXYZ89]";
constexpr unsigned kCodeShift = 34;
constexpr uint8_t kDigitValues[] = {1, 2, 29, 30, 31, 32, 33, 34, 61, 62};
constexpr std::string_view kSalt = "Ox";

struct Wide {
    uint64_t high;
    uint64_t low;

    auto operator<=>(const Wide&) const = default;
};

/// 2^64 less the prime modulus, and so what a carry out of the lower half is worth.
constexpr uint64_t kFoldMultiplier = 59;
constexpr uint64_t kPrime = 0 - kFoldMultiplier;
/// 32, 16, 8, 4, 2 and 1 times the prime: enough for a folded value, which stays below 60 times 2^64.
constexpr Wide kPrimeMultiples[] = {{31, kPrime << 5}, {15, kPrime << 4}, {7, kPrime << 3},
                                    {3, kPrime << 2},  {1, kPrime << 1},  {0, kPrime}};

/// Clear, so that every bit of the input counts.
constexpr uint64_t kStartValue = 0;

struct Exponent {
    int squarings;
    int addedPower;
};
constexpr Exponent kFirstExponent{24, 17};
constexpr Exponent kSecondExponent{24, 3};
constexpr uint64_t kCoefficients[] = {0x6C1F9B37D2A8450B, 0xB84E2D917F3C06A5, 0x2975E0CA48B1D36F, 0xD30A6F5C91E7824D};
constexpr uint64_t kConstantTerm = 0x4FB2871E0D6935C3;

unsigned Decode(char character)
{
    if (character >= '0' && character <= '9')
        return kDigitValues[character - '0'];
    return (static_cast<uint8_t>(character) + kCodeShift) & kCharacterMask;
}

char Combine(char left, char right)
{
    return kAlphabet[(Decode(left) + Decode(right)) & kCharacterMask];
}

Wide WideSum(Wide left, Wide right)
{
    const uint64_t low = left.low + right.low;
    return {left.high + right.high + (low < left.low), low};
}

Wide WideDifference(Wide left, Wide right)
{
    return {left.high - right.high - (left.low < right.low), left.low - right.low};
}

Wide WideProduct(uint64_t left, uint64_t right)
{
    const uint64_t leftLow = left & UINT32_MAX, leftHigh = left >> 32;
    const uint64_t rightLow = right & UINT32_MAX, rightHigh = right >> 32;
    Wide product{leftHigh * rightHigh, leftLow * rightLow};
    for (const uint64_t middle : {leftHigh * rightLow, leftLow * rightHigh})
        product = WideSum(product, {middle >> 32, middle << 32});
    return product;
}

uint64_t Reduce(Wide value)
{
    value = WideSum(WideProduct(value.high, kFoldMultiplier), {0, value.low});
    for (const Wide multiple : kPrimeMultiples) {
        if (value >= multiple)
            value = WideDifference(value, multiple);
    }
    return value.low;
}

uint64_t Times(uint64_t left, uint64_t right)
{
    return Reduce(WideProduct(left, right));
}

uint64_t Plus(uint64_t left, uint64_t right)
{
    return Reduce(WideSum({0, left}, {0, right}));
}

uint64_t Power(uint64_t x, Exponent exponent)
{
    uint64_t power = x;
    for (int i = 0; i < exponent.squarings; ++i)
        power = Times(power, power);
    for (int i = 0; i < exponent.addedPower; ++i)
        power = Times(power, x);
    return power;
}

/// A sparse polynomial of very high degree, modulo the prime.
uint64_t Transform(uint64_t x)
{
    const uint64_t square = Times(x, x);
    uint64_t sum = Power(x, kFirstExponent);
    sum = Plus(sum, Times(kCoefficients[0], Power(x, kSecondExponent)));
    sum = Plus(sum, Times(kCoefficients[1], Times(square, x)));
    sum = Plus(sum, Times(kCoefficients[2], square));
    sum = Plus(sum, Times(kCoefficients[3], x));
    return Plus(sum, kConstantTerm);
}

/// Fills the value from its top, with each character's lowest bit first.
uint64_t Pack(std::string_view text)
{
    uint64_t value = kStartValue;
    uint64_t position = uint64_t{1} << 63;
    for (const char character : text) {
        for (unsigned bit = 0; bit < kBitsPerCharacter; ++bit, position >>= 1)
            value |= Decode(character) >> bit & 1 ? position : 0;
    }
    return value;
}

void HashInPlace(Password text)
{
    const size_t length = base::TextIn(text.first<kHashLength>()).size();
    for (size_t i = 0; i < std::min(length, kSalt.size()); ++i)
        text[i] = Combine(text[i], kSalt[i]);

    uint64_t value = Transform(Pack({text.data(), length}));
    std::ranges::fill(text, '\0');
    for (char& character : text.first<kHashLength>()) {
        character = kAlphabet[value >> (64 - kBitsPerCharacter)];
        value <<= kBitsPerCharacter;
    }
}

} // namespace

void ScramblePassword(Password password, uint32_t challenge)
{
    const size_t length = base::TextIn(password.first<kPasswordBufferSize - 1>()).size();
    for (size_t i = kHashLength; i < length; ++i)
        password[i - kHashLength] = Combine(password[i - kHashLength], password[i]);
    HashInPlace(password);

    constexpr std::string_view kHexDigits = "0123456789abcdef";
    for (char& character : password.first<2 * sizeof challenge>()) {
        character = Combine(character, kHexDigits[challenge >> 28]);
        challenge <<= 4;
    }
    HashInPlace(password);
}

} // namespace api

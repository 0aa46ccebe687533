#include "lib/nsm/alerts/alert_text.h"

#include "lib/nsm/values.h"
#include "orvex/alerts.h"

#include <algorithm>

namespace nsm {
namespace {

/// No text is longer, so no width or precision need be.
constexpr int kWidest = sizeof VEV_DECODED_ALERT::text;
constexpr size_t kLongestCountedText = 128;

/// A piece of the message, from a percent sign up to the next.
struct Conversion {
    std::string flags;
    int width = 0;
    int precision = -1;
    char size = 0;
    char letter = 0;
    std::string_view trailingText;
};

bool IsOneOf(char c, std::string_view set)
{
    return set.find(c) != set.npos;
}

/// The next character if it is one of `set`, else 0.
char TakeOneOf(std::string_view& text, std::string_view set)
{
    if (text.empty() || !IsOneOf(text.front(), set))
        return 0;
    const char taken = text.front();
    text.remove_prefix(1);
    return taken;
}

int TakeNumber(std::string_view& text)
{
    int number = 0;
    while (const char digit = TakeOneOf(text, "0123456789"))
        number = std::min(number * 10 + (digit - '0'), kWidest);
    return number;
}

Conversion Parse(std::string_view piece)
{
    Conversion conversion;
    piece.remove_prefix(1);
    while (const char flag = TakeOneOf(piece, " #+-0"))
        conversion.flags += flag;
    conversion.width = TakeNumber(piece);
    if (TakeOneOf(piece, "."))
        conversion.precision = TakeNumber(piece);
    TakeOneOf(piece, "FN");
    conversion.size = TakeOneOf(piece, "hlL");
    conversion.letter = TakeOneOf(piece, "diuoxXscabefgEG");
    conversion.trailingText = piece;
    return conversion;
}

bool IsNumber(const AlertParameter& parameter)
{
    return parameter.type == VEV_ALERT_U16 || parameter.type == VEV_ALERT_U32;
}

std::string PrintNumber(const Conversion& conversion, const AlertParameter& parameter)
{
    if (!IsNumber(parameter))
        return {};
    uint32_t number = NumberIn(parameter.content);
    if (conversion.size != 'l')
        number = IsOneOf(conversion.letter, "di") ? static_cast<int16_t>(number) : static_cast<uint16_t>(number);
    // Made only of flags and a letter that Parse has recognised.
    const std::string format = '%' + conversion.flags + "*.*" + conversion.letter;
    return base::Format(format.c_str(), conversion.width, conversion.precision, number);
}

std::string PrintText(const Conversion& conversion, const AlertParameter& parameter)
{
    const bool counted = IsOneOf(conversion.letter, "ab");
    if (counted ? parameter.type != VEV_ALERT_TEXT : conversion.letter == 's' && IsNumber(parameter))
        return {};
    const size_t most = counted ? kLongestCountedText : conversion.letter == 'c' ? 1 : kWidest;
    const std::string text(
        base::TextIn({reinterpret_cast<const char*>(parameter.content.data()), parameter.content.size()})
            .substr(0, most));
    const bool toTheLeft = IsOneOf('-', conversion.flags);
    return base::Format("%*.*s", toTheLeft ? -conversion.width : conversion.width, conversion.precision, text.c_str());
}

/// Takes the parameter that it uses from the front of `parameters`.
std::string PrintPiece(std::string_view piece, std::span<const AlertParameter>& parameters)
{
    const Conversion conversion = Parse(piece);
    if (!conversion.letter)
        return std::string(piece);
    const bool isInteger = IsOneOf(conversion.letter, "diuoxX");
    if (IsOneOf(conversion.letter, "efgEG") || (isInteger && conversion.size == 'L'))
        return {};

    std::string text;
    if (!parameters.empty()) {
        text = isInteger ? PrintNumber(conversion, parameters.front()) : PrintText(conversion, parameters.front());
        parameters = parameters.subspan(1);
    }
    return text.append(conversion.trailingText);
}

} // namespace

std::string FormatAlertText(std::string_view message, std::span<const AlertParameter> parameters)
{
    std::string text;
    while (!message.empty()) {
        const bool doubledSign = message.starts_with("%%");
        message.remove_prefix(doubledSign);
        const std::string_view piece = message.substr(0, message.find('%', 1));
        message.remove_prefix(piece.size());
        if (piece.starts_with('%') && !doubledSign)
            text += PrintPiece(piece, parameters);
        else
            text += piece;
    }
    return text;
}

} // namespace nsm

/*
 * Turns an event's descriptor and arguments into its message and, for audit events, an additional
 * line with the outcome. DescribeEvent takes the descriptor's fields from the front in a fixed
 * order, and what follows the 's' is the format of the message. DescribeAudit uses up the first
 * three arguments of an audit event, and FormatMessageText gets the rest. It rebuilds each
 * directive to fit the argument before snprintf sees it, so a format that disagrees with its
 * arguments cannot make snprintf read a wrong type.
 */
#include "lib/api/hosting/event_text.h"

#include "orvex/logs.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstdio>
#include <cstring>

namespace api {
namespace {

constexpr uint32_t kMostArguments = 13;
constexpr size_t kAuditArguments = 3;
constexpr size_t kMessageSize = 512;
constexpr size_t kLongestByteString = 128;
constexpr std::string_view kDigits = "0123456789";

/// Takes the leading characters that are among `characters`.
std::string_view TakeRun(std::string_view& text, std::string_view characters)
{
    const std::string_view run = text.substr(0, text.find_first_not_of(characters));
    text.remove_prefix(run.size());
    return run;
}

/// Takes a delimiter and the number behind it.
std::optional<uint32_t> TakeField(std::string_view& text, char delimiter)
{
    // Without the delimiter the text stays as it is. With it, "l8c0" gives 8 and leaves "c0".
    if (!text.starts_with(delimiter))
        return std::nullopt;
    text.remove_prefix(1);
    return base::ParseUnsigned(TakeRun(text, kDigits));
}

// An argument of the other type counts as empty here and as 0 in AsNumber, so a mismatch with the
// descriptor costs only the value.
std::string_view AsText(const EventArgument& argument)
{
    const auto* text = std::get_if<std::string_view>(&argument);
    return text ? *text : "";
}

uint32_t AsNumber(const EventArgument& argument)
{
    const auto* number = std::get_if<uint32_t>(&argument);
    return number ? *number : 0;
}

std::string_view CountedBytes(std::string_view counted)
{
    uint16_t length = 0;
    if (counted.size() < sizeof length)
        return {};
    std::memcpy(&length, counted.data(), sizeof length);
    // The length is limited twice, to 128 and by substr to the bytes present: a length of 200 with
    // 50 bytes behind it yields 50.
    return counted.substr(sizeof length, std::min<size_t>(length, kLongestByteString));
}

/// `directive` is complete, and was built to fit the type of `value`.
template <typename Value>
std::string Print(const std::string& directive, Value value)
{
    char text[kMessageSize] = {};
    std::snprintf(text, sizeof text, directive.c_str(), value);
    return text;
}

/// `layout` is the directive up to its precision. Nothing for a conversion that is not known.
std::optional<std::string> Convert(const std::string& layout, std::string_view size, char conversion,
                                   const EventArgument& argument)
{
    // At the end of the format the conversion is '\0', which none of these lists contains.
    const auto among = [&](std::string_view conversions) { return conversions.find(conversion) != conversions.npos; };
    // Values have 32 bits, so an "l" is dropped and "%ld" prints as "%d"; "h" is kept. "L" prints
    // nothing but still uses up its argument.
    if (among("diouxX"))
        return size == "L" ? "" : Print(layout + (size == "h" ? "h" : "") + conversion, AsNumber(argument));
    if (among("c"))
        return Print(layout + 'c', AsNumber(argument));
    // Copied into a string because a view need not end in a zero. Counted bytes also print as %s
    // and thus stop at their first zero.
    if (among("sab"))
        return Print(layout + 's', std::string(among("s") ? AsText(argument) : CountedBytes(AsText(argument))).c_str());
    // An argument cannot hold a floating-point value. The empty text, unlike nullopt, still uses
    // up the argument, so the later directives keep theirs.
    if (among("efgEG"))
        return "";
    return std::nullopt;
}

std::string FormatMessageText(std::string_view format, std::span<const EventArgument> arguments)
{
    std::string message;
    for (size_t percent; (percent = format.find('%')) != format.npos;) {
        message += format.substr(0, percent);
        const std::string_view start = format.substr(percent);
        // `format` remains a view into the same characters as `start`, which allows the pieces
        // below to be cut out between the two data pointers.
        format = start.substr(1);
        TakeRun(format, " #+-");
        TakeRun(format, kDigits);
        if (format.starts_with('.')) {
            format.remove_prefix(1);
            TakeRun(format, kDigits);
        }
        // "%-5.2lx" has the layout "%-5.2", the size "l" and the conversion 'x', and prints as
        // "%-5.2x". A '*' is no digit, so it ends up as an unknown conversion and never makes
        // snprintf look for a further argument.
        const std::string layout(start.data(), format.data());
        TakeRun(format, "FN");
        const std::string_view size = TakeRun(format, "hlL");
        const char conversion = format.empty() ? '\0' : format.front();
        format.remove_prefix(format.empty() ? 0 : 1);

        const auto converted = arguments.empty() ? std::nullopt : Convert(layout, size, conversion, arguments.front());
        // An unknown conversion, or one for which no argument is left, is copied as written and
        // uses up nothing. This also keeps %n away from snprintf.
        message += converted.value_or(std::string(start.data(), format.data()));
        if (converted)
            arguments = arguments.subspan(1);
    }
    return message.append(format).substr(0, kMessageSize - 1);
}

// Needs at least three arguments. "LOGIN", "VOL1" and 1 give "Event below SUCCEEDED: LOGIN on
// VOL1"; an outcome other than 1 or 2 leaves `event.outcome` at None and is worded as an error.
void DescribeAudit(std::span<const EventArgument> arguments, EventText& event)
{
    const char* word = "created an ERROR";
    if (const auto outcome = static_cast<AuditOutcome>(AsNumber(arguments[2]));
        outcome == AuditOutcome::Succeeded || outcome == AuditOutcome::Failed) {
        event.outcome = outcome;
        word = outcome == AuditOutcome::Succeeded ? "SUCCEEDED" : "FAILED";
    }
    const EventArgument parts[] = {word, arguments[0], arguments[1]};
    event.auditLine = FormatMessageText("Event below %s: %s on %s", parts);
}

} // namespace

std::optional<EventText> DescribeEvent(std::string_view descriptor, std::span<const EventArgument> arguments)
{
    // Skips what precedes the first 'l'. In "1.1el8c0#2a3a3s" that is "1.1e", which leaves kind 8,
    // flags 0 and a count of 2. Without an 'l' nothing remains, and the fields below are missing.
    descriptor.remove_prefix(std::min(descriptor.find('l'), descriptor.size()));
    const auto kind = TakeField(descriptor, 'l');
    const auto flags = TakeField(descriptor, 'c');
    const auto count = TakeField(descriptor, '#');
    if (!kind || !flags || !count || *count > kMostArguments || *count > arguments.size())
        return std::nullopt;
    // One 'a' field must be present for each argument counted; its number is not used.
    for (uint32_t index = 0; index < *count; ++index) {
        if (!TakeField(descriptor, 'a'))
            return std::nullopt;
    }
    if (!descriptor.starts_with('s'))
        return std::nullopt;

    EventText event;
    event.kind = *kind;
    // Arguments beyond the descriptor's count are dropped, so the message cannot use them.
    arguments = arguments.first(*count);
    if (event.kind == VEV_LOG_AUDIT && arguments.size() >= kAuditArguments) {
        DescribeAudit(arguments, event);
        arguments = arguments.subspan(kAuditArguments);
    }
    event.message = FormatMessageText(descriptor.substr(1), arguments);
    return event;
}

} // namespace api

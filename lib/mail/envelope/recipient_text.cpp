#include "lib/mail/envelope/recipient_text.h"

#include "orvex/mail.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace mail {
namespace {

constexpr std::string_view kSeparators = " ,\t\n\r";
/// Blanks and tabs may be part of a name.
constexpr std::string_view kEndsOfName = ",\n\r";
constexpr size_t kLongestName = 63;
constexpr size_t kLongestWithAddress = 511;

struct Extent {
    /// Up to the separator or the end of the text.
    size_t length = 0;
    /// The part in square brackets; both 0 without one.
    size_t addressStart = 0;
    size_t addressEnd = 0;
};

Status Measure(std::string_view text, Extent& extent)
{
    bool inQuotes = text.starts_with('"');
    int depth = 0;
    for (size_t& at = extent.length; at < text.size(); ++at) {
        const char c = text[at];
        if (inQuotes) {
            inQuotes = c != '"' || at == 0;
        } else if (c == '[') {
            if (at == 0 || extent.addressEnd != 0)
                return VEV_MAIL_BAD_OPEN_BRACKET;
            if (depth++ == 0)
                extent.addressStart = at;
        } else if (c == ']') {
            if (depth == 0)
                return VEV_MAIL_BAD_CLOSE_BRACKET;
            if (--depth == 0)
                extent.addressEnd = at + 1;
        } else if (depth == 0 && kEndsOfName.find(c) != kEndsOfName.npos) {
            break;
        }
    }
    if (depth > 0)
        return VEV_MAIL_BAD_OPEN_BRACKET;
    return inQuotes ? VEV_MAIL_BAD_RECIPIENT : VEV_OK;
}

} // namespace

Status TakeRecipient(std::string_view& text, std::string_view& recipient)
{
    text.remove_prefix(std::min(text.find_first_not_of(kSeparators), text.size()));
    if (text.empty())
        return VEV_MAIL_NO_RECIPIENT;
    Extent extent;
    if (const Status status = Measure(text, extent))
        return status;

    const bool hasAddress = extent.addressEnd != 0;
    const std::string_view name =
        base::Trim(text.substr(0, hasAddress ? extent.addressStart : extent.length), kSeparators);
    if (name.size() > kLongestName || extent.length > (hasAddress ? kLongestWithAddress : kLongestName))
        return VEV_MAIL_BAD_RECIPIENT;
    recipient = hasAddress ? text.substr(0, extent.addressEnd) : name;
    text.remove_prefix(std::min(extent.length + 1, text.size()));
    return VEV_OK;
}

Status SplitRecipients(std::string_view text, RecipientList& list)
{
    for (;;) {
        std::string_view recipient;
        if (const Status status = TakeRecipient(text, recipient))
            return status == VEV_MAIL_NO_RECIPIENT ? VEV_OK : status;
        list.push_back({std::string(recipient)});
    }
}

Status JoinRecipients(const RecipientList& list, std::string& text)
{
    text.clear();
    for (const Recipient& recipient : list)
        text.append(text.empty() ? "" : ",").append(recipient.name);
    return text.size() > kLongestRecipientText ? VEV_MAIL_DATA_TOO_LONG : VEV_OK;
}

} // namespace mail

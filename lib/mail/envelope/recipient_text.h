// Recipients as text: `Ann@Sales@Acme, "Doe, Jo", Gateway[far,away]`.
#pragma once

#include "lib/wire/status.h"

#include <string>
#include <string_view>
#include <vector>

namespace mail {

struct Recipient {
    std::string name;
    /// The service's.
    uint32_t first = 0;
    uint32_t second = 0;
};

using RecipientList = std::vector<Recipient>;

constexpr size_t kLongestRecipientText = 999;

/// Takes the first recipient off `text`; VEV_MAIL_NO_RECIPIENT when only separators are left.
Status TakeRecipient(std::string_view& text, std::string_view& recipient);
/// Appends every recipient of the text.
Status SplitRecipients(std::string_view text, RecipientList& list);
/// VEV_MAIL_DATA_TOO_LONG beyond kLongestRecipientText.
Status JoinRecipients(const RecipientList& list, std::string& text);

} // namespace mail

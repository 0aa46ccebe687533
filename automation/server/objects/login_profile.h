// A user's login profile in the pieces in which clients read and write it.
#pragma once

#include "automation/server/directory/lookup.h"
#include "platform/appfw/automation/bstr.h"

namespace ole {

Status ReadProfile(const ObjectAddress& user, std::string& profile);

/// The piece at `position`, counted in the text with "\r\n" line ends. After the last piece the position is 0.
Status ReadProfilePiece(const ObjectAddress& user, int16_t& length, int16_t& position, appfw::TextBuffer piece);

/// Writes the first `length` characters without their carriage returns. At position 0 they replace the profile.
Status WriteProfilePiece(const ObjectAddress& user, int16_t& length, int16_t& position, const std::string& text);

} // namespace ole

// From the text that the service keeps to the caller's values.
#pragma once

#include "lib/mail/fields/hex_reader.h"
#include "lib/wire/status.h"
#include "orvex/mail.h"

namespace mail {

/// Writes no more than the value record has room for, and gives VEV_MAIL_VALUE_CUT when there was more.
/// VEV_MAIL_BAD_VALUE_TYPE for a type that cannot be read; VEV_BAD_MESSAGE for a text that is not of the type.
Status DecodeValue(int32_t type, std::string_view encoded, VEV_MAIL_VALUE& value);

/// Up to the terminator.
std::string DecodeText(std::string_view encoded);
VEV_MAIL_RECIPIENT DecodeRecipient(HexReader& reader);
VEV_MAIL_BODY_PART DecodeBodyPart(HexReader& reader);

} // namespace mail

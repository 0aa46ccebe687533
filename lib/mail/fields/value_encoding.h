// From the caller's values to the text that the service keeps.
#pragma once

#include "lib/mail/envelope/recipient_text.h"
#include "lib/mail/records.h"

namespace mail {

/// VEV_MAIL_BAD_VALUE_TYPE for a type that cannot be written; VEV_MAIL_BAD_PARAMETER when a pointer is missing.
Status EncodeValue(int32_t type, const VEV_MAIL_VALUE& value, std::string& encoded);

/// A value that selects messages or folders.
using SearchValue = Counted<80>;
/// Encodes it by the type that the field's code names, or else as a text.
Status EncodeSearchValue(const char* code, const VEV_MAIL_VALUE* value, SearchValue& encoded);

/// Adds the terminator.
std::string EncodeText(std::string_view text);
std::string EncodeTimeStamp(const VEV_MAIL_TIME_STAMP& stamp);
std::string EncodeRecipient(const Recipient& recipient);
std::string EncodeBodyPart(const VEV_MAIL_BODY_PART& part);

} // namespace mail

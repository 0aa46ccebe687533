// An envelope as 24 terminated texts, one after the other: the form in which services up to revision 6 store it and
// every service hands it out.
#pragma once

#include "lib/mail/envelope/envelope.h"

namespace mail {

/// VEV_MAIL_NO_RECIPIENT without a To list.
Status EncodeLegacyTexts(const VEV_MAIL_ENVELOPE& record, const Envelope& envelope, int16_t revision,
                         std::string& encoded);
/// Fills the record, but for its id, and the envelope's date and those of its lists that are still empty.
Status DecodeLegacyTexts(std::string_view encoded, int16_t revision, VEV_MAIL_ENVELOPE& record, Envelope& envelope);

} // namespace mail

#pragma once

#include "lib/mail/session/places.h"

namespace mail {

/// Fills a new envelope with the recipients, the date and the parts of the stored message that has its id.
Status ReadEnvelopeFields(const Folder& folder, Envelope& envelope);

} // namespace mail

// A message's envelope as 24 terminated texts.
#pragma once

#include "lab/server/mail/message.h"

namespace lab::mail {

/// Keeps the texts, and sets from them the fields that delivery and listings need.
void StoreLegacyForm(Message& message, const std::string& texts);
/// The texts as they were stored, or else made from the fields.
std::string LegacyFormOf(const Message& message);

} // namespace lab::mail

// What a session remembers of a message that is being composed or read. Its texts are in the caller's code page.
#pragma once

#include "lib/mail/envelope/recipient_text.h"
#include "lib/mail/fields/field_stream.h"
#include "lib/mail/records.h"

namespace mail {

enum class EnvelopeKind {
    /// Stands in for a stored message while its fields are changed.
    Temporary,
    New,
    Read,
    Duplicate,
    VerbatimImport,
    Import,
};

/// Values of the state field.
constexpr char kStateImported = '1';
constexpr char kStateComposed = '2';

/// The To, Cc and Bcc lists.
constexpr size_t kRecipientListCount = 3;

struct Envelope {
    MessageId id;
    EnvelopeKind kind = EnvelopeKind::Temporary;
    std::array<RecipientList, kRecipientListCount> recipients;
    /// At most VEV_MAIL_MAX_PARTS, the text first.
    std::vector<VEV_MAIL_BODY_PART> parts;
    std::string dateText;

    /// The fields that have not yet reached the service.
    FieldStream stream;
    bool hasOwnFields = false;
    bool hasRecordFields = false;
    char state = '\0';
    uint32_t importedTime = 0;

    /// Of a duplicate: the message that it stands for, and the comments to forward with it.
    MessageId sourceId;
    std::string comments;
    uint16_t commentPosition = 0;
};

} // namespace mail

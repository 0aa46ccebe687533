// The fields that the library itself writes and reads.
#pragma once

#include "lib/mail/session/session.h"

namespace mail {

/// The ids of those that a caller cannot simply set.
enum FieldId : int32_t {
    kStateId = 14,
    kOriginatorId = 515,
    kTimeId = 516,
    kImporterId = 524,
};

/// Starts a new or imported message's stream with its time and its origin.
void AddOwnFieldsOnce(const Session& session, Envelope& envelope);
FieldItem DateField(uint32_t time);
/// Of a message that is stored already, they first take back those that this record might not have.
FieldItems RecordFields(const VEV_MAIL_ENVELOPE& record, bool isStored);
Status AppendRecipientFields(const Envelope& envelope, int16_t revision, FieldItems& items);
void AppendPartFields(const Envelope& envelope, FieldItems& items);

/// Names one value of a field, or with kWholeField all of them.
struct VEV_MAIL_FIELD_ITEM {
    FieldCode code;
    uint16_t index;

    void WriteTo(wire::Writer& writer) const { writer(code, wire::Unused{2 * sizeof(uint32_t)}, kSpare, index); }
};

/// What to ask for to fill an envelope: its recipients, its date and its parts.
std::vector<VEV_MAIL_FIELD_ITEM> EnvelopeFieldRequests(int16_t revision);
/// Takes one of the answers into the envelope.
Status ApplyField(const FieldItem& item, Envelope& envelope);

} // namespace mail

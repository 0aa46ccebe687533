// Gets an envelope's fields to the service, in as many requests as they need.
#pragma once

#include "lib/mail/session/places.h"

namespace mail {

class FieldWriter {
public:
    FieldWriter(const Folder& folder, Envelope& envelope) : m_folder(folder), m_envelope(envelope) {}

    /// Flushes first when the stream has no room for the item.
    Status Add(const FieldItem& item);
    /// The service may rename the message. After a failure the fields stay in the stream, so that a second store
    /// does not succeed without them.
    Status Flush(uint32_t time = 0);

private:
    const Folder& m_folder;
    Envelope& m_envelope;
};

} // namespace mail

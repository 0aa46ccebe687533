// The session record, and the first step of every call that works on one.
#pragma once

#include "lib/mail/envelope/envelope.h"
#include "lib/mail/procedures.h"
#include "lib/mail/session/directory_session.h"
#include "lib/wire/session_owner.h"

#include <list>

struct VEV_MAIL_SESSION {
    uint32_t id = 0;
    VEV_PORT port{};
    /// With which the session was opened.
    VEV_NONCE credential{};
    mail::Name ownMailbox;
    mail::Name sharedMailbox;
    mail::Name service;
    int16_t revision = -1;
    uint32_t capabilities = 0;
    bool hasAdminAccess = false;
    /// The newest first.
    std::list<mail::Envelope> envelopes;
    mail::DirectorySession directory;
};

namespace mail {

using Session = VEV_MAIL_SESSION;

/// The first revision of the service that has each feature.
namespace since {
constexpr int16_t kPartProperties = 4;
constexpr int16_t kForwardToAllLists = 5;
constexpr int16_t kAdministration = 6;
constexpr int16_t kMaskedLists = 6;
constexpr int16_t kTimeStamps = 6;
constexpr int16_t kFields = 7;
constexpr int16_t kPartSizes = 7;
constexpr int16_t kRecipientFields = 12;
constexpr int16_t kCapabilities = 12;
} // namespace since

/// Runs `body(session)` for the session's own user and lets no exception out.
template <typename Body>
Status InSession(Session* session, const Body& body)
{
    if (!session || !wire::OwnsSessionOf(session->credential))
        return VEV_MAIL_NO_SESSION;
    return Guarded([&]() -> Status { return body(*session); }, VEV_MAIL_NO_MEMORY);
}

/// Null when the message is not open.
Envelope* FindEnvelope(Session& session, std::string_view id);
Envelope& OpenEnvelope(Session& session, const MessageId& id, EnvelopeKind kind);
void CloseEnvelope(Session& session, const Envelope& envelope);

/// Runs `body(envelope)` on an open envelope.
template <typename Body>
Status InEnvelope(Session* handle, const char* id, const Body& body)
{
    return InSession(handle, [&](Session& session) -> Status {
        Envelope* envelope = FindEnvelope(session, base::OrEmpty(id));
        return envelope ? body(*envelope) : VEV_MAIL_NO_MESSAGE;
    });
}

} // namespace mail

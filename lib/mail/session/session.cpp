#include "lib/mail/session/session.h"

#include <algorithm>

namespace mail {

Envelope* FindEnvelope(Session& session, std::string_view id)
{
    const auto found = std::ranges::find(session.envelopes, id, [](const Envelope& open) { return open.id.View(); });
    return found == session.envelopes.end() ? nullptr : &*found;
}

Envelope& OpenEnvelope(Session& session, const MessageId& id, EnvelopeKind kind)
{
    return session.envelopes.emplace_front(Envelope{.id = id, .kind = kind});
}

void CloseEnvelope(Session& session, const Envelope& envelope)
{
    session.envelopes.remove_if([&](const Envelope& open) { return &open == &envelope; });
}

} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevRequestAdminAccess(VEV_MAIL_SESSION* handle)
{
    return InSession(handle, [](Session& session) {
        if (session.revision < since::kAdministration)
            return VEV_MAIL_OLD_SERVICE;
        const Status status = Call(session.port, kRequestAdminAccess, rpc::In(session.id), rpc::Out());
        if (status == VEV_OK)
            session.hasAdminAccess = true;
        return status;
    });
}

VEV_STATUS WINAPI VevIsMailCapabilitySupported(VEV_MAIL_SESSION* handle, uint16_t capability)
{
    return InSession(handle, [&](const Session& session) {
        const bool supported = capability < 32 && (session.capabilities >> capability & 1);
        return supported ? VEV_OK : VEV_MAIL_NO_CAPABILITY;
    });
}

// Finding a mail service, and opening and ending a session with it.

#include "lib/mail/session/places.h"
#include "lib/wire/port.h"
#include "orvex/rpc.h"
#include "orvex/services.h"

namespace mail {
namespace {

struct Opening {
    const Procedure& procedure;
    uint32_t counters[2] = {};
};

/// The id that opens a session tells the service's revision in its top byte, which later requests must not repeat.
void AdoptId(Session& session, uint32_t id)
{
    constexpr uint32_t kHasRevision = 0x80000000;
    constexpr uint32_t kSessionBits = 0x00FFFFFF;
    constexpr uint32_t kClientRevision = 8;
    constexpr int kRevisionShift = 24;
    session.revision = id & kHasRevision ? static_cast<int16_t>((id & ~kHasRevision) >> kRevisionShift) : -1;
    session.id = kClientRevision << kRevisionShift | (id & kSessionBits);
}

Status OpenAtPort(Session& session, Opening& opening)
{
    if (const Status status = VevGetNonce(&session.credential))
        return status;
    uint32_t id = 0;
    const Status status = Retried([&] {
        const Status newer =
            Call(session.port, opening.procedure, rpc::In(session.credential), rpc::Out(id, opening.counters));
        if (newer != VEV_NO_SUCH_PROCEDURE)
            return newer;
        return Call(session.port, kOpenOlderSession, rpc::In(session.credential), rpc::Out(id));
    });
    if (status == VEV_OK)
        AdoptId(session, id);
    return status;
}

Status EndAtService(const Session& session)
{
    const auto end = [&] { return Call(session.port, kEndSession, rpc::In(session.id), rpc::Out()); };
    return end() == VEV_OK ? VEV_OK : end();
}

Status OpenNamed(Session& session, Opening& opening)
{
    Name fullName;
    if (const Status status = VevGetRpcPort(session.service.c_str(), &session.port, fullName.data()))
        return status;
    return OpenAtPort(session, opening);
}

Status OpenAndAskName(Session& session, Opening& opening)
{
    if (const Status status = OpenAtPort(session, opening))
        return status;
    VEV_SVC_STATUS report{};
    if (const Status status = VevGetSvcStatus(&session.port, "", &report)) {
        EndAtService(session);
        return status;
    }
    session.service = base::TextIn(report.name);
    return VEV_OK;
}

/// A workstation has the network number of its server, and any socket tells that number.
Status FindOwnServer(VEV_PORT& port)
{
    uint32_t socket = 0;
    VEV_PORT local;
    if (const Status status =
            VevOpenSocket(&socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, &local, VEV_ANY_PORT))
        return status;
    VevCloseSocket(socket);
    port = wire::ServerPort(wire::AddressOf(local).network, VEV_SERVICE_MAIL);
    return VEV_OK;
}

Status SearchByBroadcast(VEV_PORT& port)
{
    constexpr uint8_t kFirstScope = 2;
    constexpr uint8_t kSecondScope = 5;
    constexpr uint32_t kLowestRevision = 60000;
    return VevFindSvc(VEV_SERVICE_MAIL, &port, kFirstScope, kSecondScope, kLowestRevision, VEV_HIGHEST_REVISION, 0,
                      nullptr, 0, nullptr, 0, nullptr, 0, nullptr);
}

Status OpenNearest(Session& session, Opening& opening)
{
    if (FindOwnServer(session.port) == VEV_OK && OpenAndAskName(session, opening) == VEV_OK)
        return VEV_OK;
    if (const Status status = SearchByBroadcast(session.port))
        return status;
    return OpenAndAskName(session, opening);
}

uint32_t ReadCapabilities(const Session& session)
{
    uint32_t masks[3] = {};
    if (session.revision < since::kCapabilities || Call(session.port, kGetCapabilities, rpc::In(), rpc::Out(masks)))
        return 0;
    return masks[0];
}

Status Start(const char* user, char* service, Opening& opening, int16_t* revision, Session** handle)
{
    Give(revision, 0);
    Give(handle, nullptr);
    if (const Status status = CheckLoggedInUser(user))
        return status;
    if (const Status status = CheckNameLength(service))
        return status;
    if (!handle)
        return VEV_MAIL_BAD_ARGUMENT;

    auto session = std::make_unique<Session>();
    session->ownMailbox = user;
    session->service = service;
    const bool named = !session->service.empty();
    if (const Status status = session->directory.Start())
        return status;
    if (const Status status = named ? OpenNamed(*session, opening) : OpenNearest(*session, opening))
        return status;
    session->capabilities = ReadCapabilities(*session);

    if (!named)
        GiveText(service, VEV_NAME_SIZE, session->service);
    Give(revision, session->revision);
    *handle = session.release();
    return VEV_OK;
}

Status StartCounting(const Procedure& procedure, const char* user, char* service, int16_t* revision, Session** handle,
                     uint32_t* firstCounter, uint32_t* secondCounter)
{
    Opening opening{procedure};
    const Status status = Guarded([&] { return Start(user, service, opening, revision, handle); }, VEV_MAIL_NO_MEMORY);
    Give(firstCounter, status ? 0 : opening.counters[0]);
    Give(secondCounter, status ? 0 : opening.counters[1]);
    return status;
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevStartMailSession(const char* user, char* service, int16_t* revision, VEV_MAIL_SESSION** session)
{
    return StartCounting(kOpenSession, user, service, revision, session, nullptr, nullptr);
}

VEV_STATUS WINAPI VevStartMailSession2(const char* user, char* service, int16_t* revision, VEV_MAIL_SESSION** session,
                                       uint32_t* firstCounter, uint32_t* secondCounter)
{
    return StartCounting(kOpenSession, user, service, revision, session, firstCounter, secondCounter);
}

VEV_STATUS WINAPI VevStartMailSession3(const char* user, char* service, int16_t* revision, VEV_MAIL_SESSION** session,
                                       uint32_t* firstCounter, uint32_t* secondCounter)
{
    return StartCounting(kOpenSessionVariant, user, service, revision, session, firstCounter, secondCounter);
}

VEV_STATUS WINAPI VevEndMailSession(VEV_MAIL_SESSION* session)
{
    const std::unique_ptr<Session> owned(session);
    // Also the one of a user who has logged out.
    return session ? Guarded([&] { return EndAtService(*session); }, VEV_MAIL_NO_MEMORY) : VEV_MAIL_NO_SESSION;
}

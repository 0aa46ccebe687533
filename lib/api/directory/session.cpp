#include "lib/api/directory/session.h"

#include "lib/api/rpc/location.h"
#include "lib/api/variables/variable_store.h"
#include "lib/wire/port.h"
#include "lib/wire/session_owner.h"
#include "orvex/servers.h"
#include "platform/base/immortal.h"
#include "platform/base/sync.h"

#include <array>
#include <cstring>
#include <map>
#include <mutex>
#include <set>

namespace api {
namespace {

constexpr rpc::Procedure kEndSession{kDirectory, 14, 75_ticks};
constexpr rpc::Procedure kOpenSession{kDirectory, 28, 75_ticks};
constexpr rpc::Procedure kProbeRevision{kDirectory, 111, 20_ticks};

constexpr uint32_t kPreferredRevision = 60000;
constexpr uint32_t kOldestRevision = 30000;
/// The first revision that routes names with accents.
constexpr uint32_t kAccentsRevision = 40000;

using Credential = std::array<uint8_t, sizeof(VEV_NONCE)>;
using SessionKey = std::array<uint8_t, sizeof(VEV_PORT) + sizeof(VEV_DV_SESS::id)>;

SessionKey KeyOf(const VEV_DV_SESS& session)
{
    SessionKey key;
    std::memcpy(key.data(), &session.port, sizeof session.port);
    std::memcpy(key.data() + sizeof session.port, session.id, sizeof session.id);
    return key;
}

VEV_DV_SESS g_implicitSession{.port = wire::kNullPort, .option = VEV_CHARSET_LATIN1};
/// Those of the threads that act for a user of their own. They stay after the logout, for a caller may know their
/// address.
base::Immortal<std::map<Credential, VEV_DV_SESS>> g_implicitSessionOf;
/// Held while a session record is copied or changed, never during a request.
base::Immortal<base::CriticalSection> g_recordLock;
/// The open sessions that go with the logged-in user, each with the credential that opened it.
base::Immortal<std::map<SessionKey, VEV_NONCE>> g_credentials;
/// The records whose sessions are with one server only.
base::Immortal<std::set<const VEV_DV_SESS*>> g_boundToServer;

VEV_DV_SESS CopyOf(const VEV_DV_SESS& session)
{
    const std::scoped_lock lock(*g_recordLock);
    return session;
}

VEV_PORT PortToReopen(const VEV_DV_SESS& session)
{
    const std::scoped_lock lock(*g_recordLock);
    return g_boundToServer->contains(&session) ? session.port : wire::kNullPort;
}

/// Moves a freshly opened session into a closed record. False when another thread was quicker.
bool Adopt(VEV_DV_SESS& session, const VEV_DV_SESS& fresh)
{
    const std::scoped_lock lock(*g_recordLock);
    if (session.open)
        return false;
    session.port = fresh.port;
    std::ranges::copy(fresh.id, session.id);
    session.open = 1;
    return true;
}

Status Remember(const VEV_DV_SESS& session, const VEV_NONCE& credential)
{
    const std::scoped_lock lock(*g_recordLock);
    g_credentials->insert_or_assign(KeyOf(session), credential);
    return VEV_OK;
}

/// Copies the session. False when it is closed, or open for somebody else than the calling thread's user.
bool CopyOwn(const VEV_DV_SESS& session, VEV_DV_SESS& copy)
{
    VEV_NONCE opener;
    {
        const std::scoped_lock lock(*g_recordLock);
        copy = session;
        const auto opened = g_credentials->find(KeyOf(copy));
        if (!copy.open || copy.credential || opened == g_credentials->end())
            return copy.open;
        opener = opened->second;
    }
    return wire::OwnsSessionOf(opener);
}

/// Success, or a refusal by the directory itself, which another server would only repeat.
bool IsFinal(Status status)
{
    constexpr Status kFirstDirectoryStatus = 1000;
    constexpr Status kLastDirectoryStatus = 1099;
    return !status || (status >= kFirstDirectoryStatus && status <= kLastDirectoryStatus);
}

Status Open(VEV_DV_SESS& session, const VEV_NONCE& credential)
{
    return rpc::Call(session.port, kOpenSession, rpc::In(credential), rpc::Out(session.id));
}

bool ReadCachedPort(VEV_PORT& port)
{
    uint32_t revision = 0;
    if (GetVariable(VEV_VAR_DIRECTORY_REVISION, revision) || revision < kPreferredRevision)
        return false;
    return !GetVariable(VEV_VAR_DIRECTORY_PORT, port) && port != wire::kNullPort && wire::AddressOf(port).family != 0;
}

void CachePort(const VEV_PORT& port)
{
    // The revision vouches for the port, so other processes must see it last.
    SetVariable(VEV_VAR_DIRECTORY_PORT, port);
    SetVariable(VEV_VAR_DIRECTORY_REVISION, kPreferredRevision);
}

Status OpenByBroadcast(VEV_DV_SESS& session, const VEV_NONCE& credential)
{
    constexpr uint8_t kFirstScope = 0;
    constexpr uint8_t kSecondScope = 5;
    Status status = VEV_OK;
    for (const uint32_t lowest : {kPreferredRevision, kPreferredRevision, kOldestRevision, kOldestRevision}) {
        status = FindService(VEV_SERVICE_DIRECTORY, session.port, kFirstScope, kSecondScope, lowest);
        if (status == VEV_TIMED_OUT)
            continue;
        if (status)
            return status;
        status = Open(session, credential);
        if (IsFinal(status))
            break;
    }
    if (!status)
        CachePort(session.port);
    return status;
}

Status FindAndOpen(VEV_DV_SESS& session, const VEV_NONCE& credential)
{
    if (!ReadCachedPort(session.port) && VevGetProtocolPref() == VEV_PROTOCOL_NATIVE) {
        if (const Status status = VevCreateLocalWkp(VEV_SERVICE_DIRECTORY, &session.port))
            return status;
        VevSetPortFields(nullptr, nullptr, &wire::kServerSubnetwork, nullptr, nullptr, nullptr, nullptr, &session.port);
        // The probe gives up on a silent server sooner than the opening would.
        uint32_t revision = 0;
        if (ProbeDirectoryRevision(session.port, revision) == VEV_TIMED_OUT)
            return OpenByBroadcast(session, credential);
    }
    const Status status = Open(session, credential);
    return IsFinal(status) ? status : OpenByBroadcast(session, credential);
}

Status RequireAccentsRevision(const VEV_PORT& port, Status tooOld)
{
    uint32_t revision = 0;
    if (const Status status = VevGetSvrLRev(&port, nullptr, nullptr, &revision, nullptr, nullptr, nullptr))
        return status;
    return revision < kAccentsRevision ? tooOld : VEV_OK;
}

Status VerifyRouteRevision(VEV_DV_SESS& session, const char* name)
{
    std::string plain = name;
    Convert(&session, Conversion::ToAscii, plain.data());
    if (plain == name)
        return VEV_OK;
    VEV_DV_SESS open;
    if (const Status status = EnsureOpen(session, &open))
        return status;
    if (const Status status = RequireAccentsRevision(open.port, VEV_DV_OLD_SERVER))
        return status;

    const char* separator = std::strchr(name, '@');
    if (!separator)
        return VEV_OK;
    ServerName server;
    uint16_t size = server.kSize;
    if (const Status status = VevGetSDvGroup(&session, separator + 1, server.data(), &size))
        return status;
    VEV_PORT port;
    if (const Status status = VevCreateSvrWkp(server.c_str(), VEV_SERVICE_SERVER, &port))
        return status;
    return RequireAccentsRevision(port, VEV_DV_OLD_GROUP_SERVER);
}

} // namespace

VEV_DV_SESS& ImplicitSession()
{
    if (!TaskGlobals())
        return g_implicitSession;
    VEV_NONCE nonce{};
    VevGetNonce(&nonce);
    const std::scoped_lock lock(*g_recordLock);
    const VEV_DV_SESS closed{.port = wire::kNullPort, .option = g_implicitSession.option};
    return g_implicitSessionOf->try_emplace(std::bit_cast<Credential>(nonce), closed).first->second;
}

Status EnsureOpen(VEV_DV_SESS& session, VEV_DV_SESS* copy)
{
    VEV_DV_SESS current;
    while (!CopyOwn(session, current)) {
        EndUnlessReplaced(session, current);
        VEV_DV_SESS fresh;
        VEV_PORT port = PortToReopen(session);
        if (const Status status = VevStartDvSession(&port, current.option, current.credential, &fresh))
            return status;
        // Looked at again in any case: the user may have logged out meanwhile.
        if (!Adopt(session, fresh))
            VevEndDvSession(&fresh);
    }
    GiveValue(current, copy);
    return VEV_OK;
}

Status EndUnlessReplaced(VEV_DV_SESS& session, const VEV_DV_SESS& copy)
{
    {
        const std::scoped_lock lock(*g_recordLock);
        if (!session.open || session.port != copy.port || !std::ranges::equal(session.id, copy.id))
            return VEV_OK;
        session.open = 0;
        g_credentials->erase(KeyOf(copy));
    }
    return rpc::Call(copy.port, kEndSession, rpc::In(copy.id));
}

bool MeansLostSession(Status status)
{
    return status == VEV_DV_NO_SESSION || status == VEV_UNREACHABLE || status == VEV_NO_SUCH_PORT ||
           status == VEV_TIMED_OUT;
}

Status TemporarySession::StartAt(VEV_PORT port)
{
    const Status status = VevStartDvSession(&port, m_session.option, nullptr, &m_session);
    const std::scoped_lock lock(*g_recordLock);
    g_boundToServer->insert(&m_session);
    return status;
}

TemporarySession::~TemporarySession()
{
    VevEndDvSession(&m_session);
    const std::scoped_lock lock(*g_recordLock);
    g_boundToServer->erase(&m_session);
}

Status ProbeDirectoryRevision(const VEV_PORT& port, uint32_t& revision)
{
    return rpc::Call(port, kProbeRevision, rpc::In(uint32_t{0}), rpc::Out(revision));
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevInitDvSession(uint16_t option, const VEV_NONCE* credential, VEV_DV_SESS* session)
{
    GiveValue({.port = wire::kNullPort, .option = option, .credential = credential}, session);
    return VEV_OK;
}

VEV_STATUS WINAPI VevStartDvSession(VEV_PORT* port, uint16_t option, const VEV_NONCE* credential, VEV_DV_SESS* session)
{
    if (!session)
        return VEV_OK;
    VevInitDvSession(option, credential, session);
    VEV_NONCE nonce{};
    if (credential)
        nonce = *credential;
    else if (VevGetNonce(&nonce) != VEV_OK)
        return VEV_NOT_LOGGED_IN;

    const bool fixedPort = port && *port != wire::kNullPort;
    if (fixedPort)
        session->port = *port;
    if (const Status status = fixedPort ? Open(*session, nonce) : FindAndOpen(*session, nonce))
        return status;
    if (const Status status = credential ? VEV_OK : Guarded([&] { return Remember(*session, nonce); }))
        return status;
    session->open = 1;
    if (!fixedPort)
        GiveValue(session->port, port);
    return VEV_OK;
}

VEV_STATUS WINAPI VevEndDvSession(VEV_DV_SESS* session)
{
    return session ? EndUnlessReplaced(*session, CopyOf(*session)) : VEV_OK;
}

VEV_STATUS WINAPI VevGetImplicitDvSession(VEV_DV_SESS** session)
{
    if (!session)
        return VEV_OK;
    return Guarded([&] {
        *session = &ImplicitSession();
        return EnsureOpen(**session);
    });
}

VEV_STATUS WINAPI VevGetIntl(uint16_t* option)
{
    VEV_DV_SESS* session = nullptr;
    if (const Status status = VevGetImplicitDvSession(&session))
        return status;
    GiveValue(session->option, option);
    return VEV_OK;
}

VEV_STATUS WINAPI VevSetIntl(uint16_t option)
{
    const std::scoped_lock lock(*g_recordLock);
    g_implicitSession.option = option;
    for (auto& [credential, session] : *g_implicitSessionOf)
        session.option = option;
    return VEV_OK;
}

VEV_STATUS WINAPI VevVerifySRouteRev(VEV_DV_SESS* session, const char* name)
{
    if (!session)
        return VEV_DV_NO_SESSION;
    if (!name)
        return VEV_DV_BAD_NAME;
    return Guarded([&] { return VerifyRouteRevision(*session, name); });
}

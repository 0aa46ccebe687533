#include "lab/server/directory/sessions.h"

#include "lab/server/credentials.h"
#include "orvex/rpc.h"
#include "platform/base/strings.h"

namespace lab {
namespace {

const ServiceRegistration<DirectorySessions> kRegistration;

constexpr uint16_t kEndSession = 14;
constexpr uint16_t kOpenSession = 28;
constexpr uint16_t kServerRevision = 65;
constexpr uint16_t kProbeRevision = 111;

/// Workstations register themselves at login, whoever logs in.
constexpr uint16_t kComputerType = 13;

/// Passwords arrive XORed with the id. Bytes from 1 to 31 equal no printable character, so that can be undone.
SessionId NextId()
{
    constexpr uint32_t kValues = 31;
    // The count survives a reset, so that a session from before it never becomes somebody else's.
    static uint32_t opened;
    SessionId id;
    uint32_t rest = opened++;
    for (uint8_t& byte : id) {
        byte = 1 + rest % kValues;
        rest /= kValues;
    }
    return id;
}

void AnswerServerRevision(Call& call)
{
    const uint32_t revision = call.server.revision;
    const std::string text = base::Format("%u.%02u", revision / 10000, revision / 100 % 100);
    call.out.Text(call.server.name).U32(revision).Text(text).U32(call.server.network);
}

} // namespace

std::string DirectoryCall::Complete(const std::string& name, uint16_t level) const
{
    const size_t wanted = level / VEV_LEVEL_ORG;
    if (PartCount(name) >= wanted)
        return name;
    const auto own = base::Split(user, '@');
    std::string full = name;
    while (PartCount(full) < wanted && wanted <= own.size())
        full += '@' + std::string(own[own.size() - (wanted - PartCount(full))]);
    return full;
}

DirectoryObject& DirectoryCall::Require(const std::string& name, uint16_t objectClass) const
{
    const bool isGroup = objectClass == VEV_CLASS_GROUP || (objectClass == VEV_CLASS_ANY && directory.Find(name));
    const std::string full = Complete(name, isGroup ? VEV_LEVEL_GROUP : VEV_LEVEL_ITEM);
    DirectoryObject* object = directory.Resolve(full, objectClass);
    if (!object)
        Fail(name.empty() ? VEV_DV_BAD_NAME : directory.WhyMissing(full));
    return *object;
}

bool DirectoryCall::IsAdministrator(const DirectoryObject& object) const
{
    return (object.objectClass == VEV_CLASS_SERVICE && object.subtype == kComputerType) ||
           directory.IsAdministrator(user, object.name);
}

bool DirectoryCall::MayChangeOwn(const DirectoryObject& object, OwnRight right) const
{
    constexpr size_t kFlagsOffset = 958;
    const auto security = directory.SecurityOf(object);
    return IsSelf(object) &&
           (security.size() <= kFlagsOffset || (security[kFlagsOffset] & static_cast<uint8_t>(right)));
}

void DirectoryCall::RequireAdministrator(const DirectoryObject& object) const
{
    if (!IsAdministrator(object))
        Fail(VEV_DV_ACCESS_DENIED);
}

void DirectoryCall::RequireModernServer() const
{
    if (server.revision < kAttributesRevision)
        Reject(VEV_NO_SUCH_PROCEDURE);
}

DirectorySessions::DirectorySessions(Network& network) : m_network(network)
{
    const auto serve = [&](uint16_t procedure, Network::CallHandler handler) {
        network.Serve(VEV_SERVICE_DIRECTORY, kDirectoryInterface, procedure, std::move(handler));
    };
    serve(kOpenSession, [this](Call& call) {
        const VEV_NONCE nonce = call.in.Nonce();
        if (!m_network.Service<Credentials>().UserOf(nonce))
            Fail(VEV_NOT_LOGGED_IN);
        call.out.Raw(Open(nonce));
    });
    serve(kProbeRevision, [](Call& call) { call.out.U32(call.server.revision); });
    serve(kServerRevision, AnswerServerRevision);
    Serve({{kEndSession, [this](DirectoryCall& call) { m_sessions.erase(call.session); }}});

    network.Advertise(VEV_SERVICE_DIRECTORY);
    network.OnSessionLoss([this] { m_sessions.clear(); });
    network.OnCommand("directory.sessions", [this](const auto&) { return std::to_string(m_sessions.size()); });
}

SessionId DirectorySessions::Open(const VEV_NONCE& nonce)
{
    const SessionId id = NextId();
    m_sessions[id] = nonce;
    return id;
}

void DirectorySessions::Serve(const std::map<uint16_t, Handler>& procedures, uint16_t interfaceId)
{
    for (const auto& [number, handler] : procedures)
        m_network.Serve(VEV_SERVICE_DIRECTORY, interfaceId, number,
                        [this, handler](Call& call) { Perform(call, handler); });
}

void DirectorySessions::Perform(Call& call, const Handler& handler)
{
    const SessionId id{call.in.U8(), call.in.U8(), call.in.U8(), call.in.U8()};
    const auto session = m_sessions.find(id);
    const std::string* user =
        session == m_sessions.end() ? nullptr : m_network.Service<Credentials>().UserOf(session->second);
    if (!user)
        Fail(VEV_DV_NO_SESSION);
    DirectoryCall onSession{call.server, call.in, call.out, m_network.Service<Directory>(), id, *user};
    handler(onSession);
}

} // namespace lab

#include "lib/api/login/login_procedures.h"

#include "lib/wire/rpc.h"
#include "orvex/rpc.h"

namespace wire {

void Fields(auto& io, Record<api::VEV_LOGIN_NAMES> auto& list)
{
    io(CountedArray(list.count, list.names), list.password);
}

void Fields(auto& io, Record<api::LoginClient> auto& client)
{
    io(client.version, Unused{sizeof(uint32_t)}, client.kind);
}

void Fields(auto& io, Record<api::ProfileKey> auto& key)
{
    io(key.kind, key.keyword);
}

void Fields(auto& io, Record<api::ProfileValue> auto& value)
{
    io(value.status, List(value.data), value.text);
}

void Fields(auto& io, Record<VEV_PHYS_LOC> auto& place)
{
    io(place.name, place.location, place.first, place.second, place.port);
}

void Fields(auto& io, Record<VEV_USER_PORT> auto& entry)
{
    io(entry.first, entry.port, entry.value, entry.last);
}

} // namespace wire

namespace api {
namespace {

constexpr rpc::Interface kLogin{19};
constexpr rpc::Interface kWorkstation{3};

constexpr rpc::Procedure kPresentCredentials{kLogin, 1, 600_ticks};
constexpr rpc::Procedure kReturnNonce{kLogin, 2, rpc::kNoReply};
constexpr rpc::Procedure kReadProfile{kLogin, 4, 600_ticks};
constexpr rpc::Procedure kForwardMessage{kLogin, 8, rpc::kNoReply};
constexpr rpc::Procedure kKillLogins{kLogin, 9, 75_ticks};
constexpr rpc::Procedure kStreamProfile{kLogin, 10, 75_ticks};
constexpr rpc::Procedure kLocateService{kLogin, 13, 75_ticks};
constexpr rpc::Procedure kResetCapabilities{kLogin, 20, 75_ticks};
constexpr rpc::Procedure kPhysicalLocation{kLogin, 21, 75_ticks};
constexpr rpc::Procedure kFinishLogin{kLogin, 23, 75_ticks};
constexpr rpc::Procedure kOldestRequestNonce{kLogin, 27, 75_ticks};
constexpr rpc::Procedure kIdentifyNonce{kLogin, 28, 300_ticks};
constexpr rpc::Procedure kOldBeginLogin{kLogin, 29, 75_ticks};
constexpr rpc::Procedure kOldUserPorts{kLogin, 32, 75_ticks};
constexpr rpc::Procedure kOldRequestNonce{kLogin, 33, 75_ticks};
constexpr rpc::Procedure kBeginLogin{kLogin, 37, 75_ticks};
constexpr rpc::Procedure kReadProfileUnderConditions{kLogin, 38, 600_ticks};
constexpr rpc::Procedure kUserPorts{kLogin, 39, 75_ticks};
constexpr rpc::Procedure kRequestNonce{kLogin, 46, 75_ticks};
constexpr rpc::Procedure kRemoteUserName{kWorkstation, 1, 75_ticks};

constexpr size_t kMostProfileValues = 5;

/// Services send every family in network order; the workstation keeps only the native one so.
void RestoreIpFamily(VEV_PORT& port)
{
    if (port.bytes[0] == 0 && port.bytes[1] == VEV_FAMILY_IP)
        std::swap(port.bytes[0], port.bytes[1]);
}

/// The older list lacks each entry's last word.
void ReadOldUserPorts(wire::Reader& reply, VEV_USER_PORTS& ports)
{
    const auto count = reply.Read<uint16_t>();
    if (count > std::size(ports.entries))
        return reply.Fail();
    ports.count = count;
    for (VEV_USER_PORT& entry : std::span(ports.entries, count)) {
        reply(entry.first, entry.port, entry.value);
        entry.last = 1;
    }
}

} // namespace

Status BeginLogin(const VEV_PORT& port, const VEV_LOGIN_NAMES& candidates, const LoginClient& client, LoginOffer& offer)
{
    Status status = rpc::Call(port, kBeginLogin, rpc::In(candidates, client),
                              rpc::Out(offer.nonce, offer.names, VEV_PHYS_LOC{}, offer.loginPort, offer.disposition));
    if (status == VEV_NO_SUCH_PROCEDURE)
        status = rpc::Call(port, kOldBeginLogin, rpc::In(candidates, client.version),
                           rpc::Out(offer.nonce, offer.names, offer.loginPort, offer.disposition));
    RestoreIpFamily(offer.loginPort);
    return status;
}

Status RequestNonce(const VEV_PORT& port, const LoginClient& client, std::span<const VEV_PORT> addresses,
                    VEV_NONCE& nonce)
{
    Status status = VEV_NO_SUCH_PROCEDURE;
    if (!addresses.empty())
        status =
            rpc::Call(port, kRequestNonce, rpc::In(client, wire::List(addresses)), rpc::Out(VEV_PHYS_LOC{}, nonce));
    if (status == VEV_NO_SUCH_PROCEDURE)
        status = rpc::Call(port, kOldRequestNonce, rpc::In(client), rpc::Out(VEV_PHYS_LOC{}, nonce));
    if (status == VEV_NO_SUCH_PROCEDURE)
        status = rpc::Call(port, kOldestRequestNonce, rpc::In(client.version), rpc::Out(nonce));
    return status;
}

Status FinishLogin(const VEV_PORT& port, const VEV_NONCE& nonce, VEV_LOGIN_NAMES& names, LoginResult& result)
{
    VEV_LOGIN_NAMES accepted;
    const base::WipeOnExit wipe(accepted);
    const Status status =
        rpc::Call(port, kFinishLogin, rpc::In(nonce, names),
                  rpc::Out(accepted, result.lastLogin, wire::Raw(&result.directorySession, sizeof(uint32_t)),
                           result.passwordState));
    if (status)
        return status;
    if (accepted.names[0].empty())
        return VEV_BAD_MESSAGE;
    names = accepted;
    return VEV_OK;
}

Status PresentCredentials(const VEV_PORT& port, const VEV_NONCE& nonce, const Name& user, const Password& scrambled,
                          Status& verdict)
{
    return rpc::Call(port, kPresentCredentials, rpc::In(nonce, user, scrambled),
                     rpc::Out(Name(), Password(), LastLoginText(), verdict));
}

Status ReturnNonce(const VEV_PORT& port, const VEV_NONCE& nonce)
{
    return rpc::Call(port, kReturnNonce, rpc::In(nonce));
}

Status LocateLoginService(const VEV_PORT& port, const Name& user, VEV_PORT& responsible)
{
    return rpc::Call(port, kLocateService, rpc::In(user), rpc::Out(responsible));
}

Status ReadProfileValues(const VEV_PORT& port, const Name& user, VEV_PROFILE_KEYS keys, VEV_PROFILE_VALUES& values)
{
    return rpc::Call(port, kReadProfile, rpc::In(user, wire::List(keys)),
                     rpc::Out(wire::List(values, kMostProfileValues)));
}

Status ReadProfileValues(const VEV_PORT& port, const Name& user, VEV_PROFILE_KEYS keys,
                         const ProfileConditions& conditions, VEV_PROFILE_VALUES& values)
{
    return rpc::Call(
        port, kReadProfileUnderConditions,
        rpc::In(user, wire::List(keys), wire::Unused{sizeof(uint32_t)}, conditions.b, conditions.c, conditions.a),
        rpc::Out(wire::List(values, kMostProfileValues)));
}

Status StreamProfile(const VEV_PORT& port, const Name& user, const VEV_PORT& receiver)
{
    return rpc::Call(port, kStreamProfile, rpc::In(user, receiver));
}

Status IdentifyNonce(const VEV_PORT& port, const VEV_NONCE& nonce, const VEV_PORT& holder, Name& user, uint16_t& detail)
{
    const VEV_PROFILE_KEYS noKeys;
    VEV_PROFILE_VALUES values;
    return rpc::Call(port, kIdentifyNonce, rpc::In(nonce, holder, wire::List(noKeys)),
                     rpc::Out(user, wire::Unused{sizeof(uint32_t)}, detail, wire::Unused{sizeof(uint16_t)},
                              wire::List(values, kMostProfileValues)));
}

Status KillLogins(const VEV_PORT& port, const VEV_NONCE& administrator, const Name& user)
{
    return rpc::Call(port, kKillLogins, rpc::In(administrator, user));
}

Status ForwardUserMessage(const VEV_PORT& port, const Name& sender, const Name& recipient, wire::ByteView message)
{
    const std::span recipients(&recipient, 1);
    return rpc::Call(port, kForwardMessage, rpc::In(sender, wire::List(recipients), wire::List(message)));
}

Status ResetCapabilities(const VEV_PORT& port, const Name& user, uint16_t value)
{
    return rpc::Call(port, kResetCapabilities, rpc::In(user, value));
}

Status ReadPhysicalLocation(const VEV_PORT& port, const VEV_PORT& asked, VEV_PHYS_LOC& location)
{
    return rpc::Call(port, kPhysicalLocation, rpc::In(asked), rpc::Out(location));
}

Status ReadUserPorts(const VEV_PORT& port, const Name& user, VEV_USER_PORTS& ports)
{
    const Status status =
        rpc::Call(port, kUserPorts, rpc::In(user), rpc::Out(wire::CountedArray(ports.count, ports.entries)));
    if (status != VEV_NO_SUCH_PROCEDURE)
        return status;
    return rpc::Call(port, kOldUserPorts, rpc::In(user), [&](wire::Reader& reply) { ReadOldUserPorts(reply, ports); });
}

Status ReadRemoteUserName(const VEV_PORT& port, Name& user)
{
    return rpc::Call(port, kRemoteUserName, rpc::In(), rpc::Out(user));
}

} // namespace api

#include "lib/api/directory/groups.h"

#include "lib/api/directory/attribute_fields.h"
#include "lib/api/directory/records.h"
#include "lib/wire/port.h"
#include "orvex/rpc.h"

namespace api {
namespace {

constexpr rpc::Procedure kChangeGroup{kDirectory, 5, 75_ticks};
constexpr rpc::Procedure kMoveGroup{kDirectory, 48, 1200_ticks};
constexpr rpc::Procedure kGroupOperation{kDirectory, 55, 75_ticks};

enum class GroupChange : uint16_t {
    Create = 0,
    Delete = 261,
};

constexpr uint32_t kListServers = 7;

struct Operation {
    uint32_t code;
    uint32_t argument = 0;
    Name group;
    Name server;
};

Status ReadOwnServer(VEV_DV_SESS* session, const Name& group, ServerName& server)
{
    VEV_ASSOC_RECORD record;
    if (const Status status = ReadMainRecord(session, VEV_CLASS_GROUP, group, record))
        return status;
    server = record.group.servers[0];
    return VEV_OK;
}

bool IsOwnServer(VEV_DV_SESS* session, const Name& group, std::string_view server)
{
    ServerName own;
    return !ReadOwnServer(session, group, own) && base::EqualsNoCase(own, server);
}

template <typename Check>
Status ChangeGroup(VEV_DV_SESS* session, GroupChange change, const Name& group, const ServerName& server,
                   const Name& administeringGroup, const Check& isMade)
{
    return Guarded([&] {
        const Name serverObject = base::Format("%s@Servers", server.c_str());
        const wire::Text cutGroup(administeringGroup.View(), VEV_NAME_PART_SIZE);
        return ChangeDirectory(session, kChangeGroup, rpc::In(group, serverObject, cutGroup, change), isMade);
    });
}

/// Whether the directory shows the effect of an operation on a shadow.
bool IsMade(VEV_DV_SESS* session, const Operation& operation)
{
    if (operation.code == VEV_SHADOW_PROMOTE)
        return IsOwnServer(session, operation.group, operation.server);
    if (operation.code != VEV_SHADOW_ADD && operation.code != VEV_SHADOW_DELETE)
        return false;
    VEV_PORT port;
    std::vector<uint32_t> networks;
    if (VevCreateSSvrWkp(session, operation.server.c_str(), VEV_SERVICE_DIRECTORY, &port) ||
        ReadGroupNetworks(session, operation.group, networks))
        return false;
    const bool isHeld = std::ranges::count(networks, wire::AddressOf(port).network);
    return isHeld == (operation.code == VEV_SHADOW_ADD);
}

Status Send(VEV_DV_SESS* session, const Operation& operation, wire::Bytes& data)
{
    constexpr uint32_t kSpare = 0;
    constexpr uint16_t kNoData = 0;
    Operation echo{};
    return ChangeDirectory(
        session, kGroupOperation,
        rpc::In(operation.server, operation.group, operation.code, operation.argument, kSpare, kNoData, kNoOptions),
        [&](Status) { return IsMade(session, operation); },
        rpc::Out(echo.server, echo.group, echo.code, echo.argument, wire::Unused{sizeof kSpare}, wire::List(data),
                 kReplyTrailer));
}

Status RunShadowOperation(VEV_DV_SESS* session, const char* group, const char* server, Operation operation,
                          bool onShadowServer, wire::Bytes& data)
{
    if (const Status status = TakeName(session, group, operation.group))
        return status;
    if (const Status status = TakeName(session, server, operation.server))
        return status;
    VEV_PORT port;
    if (const Status status = onShadowServer
                                  ? VevCreateSSvrWkp(session, operation.server.c_str(), VEV_SERVICE_DIRECTORY, &port)
                                  : LocateGroup(session, operation.group, port))
        return status;
    TemporarySession there;
    if (const Status status = there.StartAt(port))
        return status;
    return Send(there.Get(), operation, data);
}

Status AskOwnServerForNetworks(VEV_DV_SESS* session, const Name& group, VEV_PORT& port, std::vector<uint32_t>& networks)
{
    if (const Status status = LocateGroup(session, group, port))
        return status;
    TemporarySession there;
    if (const Status status = there.StartAt(port))
        return status;
    return ReadGroupNetworks(there.Get(), group, networks);
}

} // namespace

Status LocateGroup(VEV_DV_SESS* session, const Name& group, VEV_PORT& port)
{
    ServerName server;
    if (const Status status = ReadOwnServer(session, group, server))
        return status;
    return VevCreateSSvrWkp(session, server.c_str(), VEV_SERVICE_DIRECTORY, &port);
}

Status ReadGroupNetworks(VEV_DV_SESS* session, const Name& group, std::vector<uint32_t>& networks)
{
    return Guarded([&] {
        wire::Bytes data;
        if (const Status status = Send(session, {.code = kListServers, .group = group}, data))
            return status;
        networks.resize(data.size() / sizeof(uint32_t));
        wire::Reader reader(data);
        for (uint32_t& network : networks)
            reader(network);
        return VEV_OK;
    });
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevAddSDvGroup(VEV_DV_SESS* session, const char* group, const char* server,
                                 const char* administeringGroup)
{
    Name name;
    if (const Status status = TakeNewName(session, group, name))
        return status;
    Name administering;
    if (const Status status = TakeNewName(session, administeringGroup, administering))
        return status;
    ServerName home;
    if (const Status status = TakeText(session, Conversion::ToAscii, server, home, VEV_DV_GROUP_TOO_LONG))
        return status;
    // Only a name that is free now can be found taken by our own request.
    ServerName existing;
    const Status before = ReadOwnServer(session, name, existing);
    const bool isFree = wire::MeansNoObject(before);
    Status proof = VEV_DV_GROUP_EXISTS;
    const auto isMade = [&](Status) {
        proof = isFree ? ReadOwnServer(session, name, existing) : before;
        return isFree && !proof && base::EqualsNoCase(existing, home);
    };
    const Status status = ChangeGroup(session, GroupChange::Create, name, home, administering, isMade);
    // Without a proof it may be ours, and would be left without administrators.
    return status == VEV_DV_GROUP_EXISTS && wire::IsOutage(proof) ? VEV_TIMED_OUT : status;
}

VEV_STATUS WINAPI VevDeleteSDvGroup(VEV_DV_SESS* session, const char* group)
{
    Name name;
    if (const Status status = TakeName(session, group, name))
        return status;
    ServerName home;
    if (const Status status = ReadOwnServer(session, name, home))
        return status;
    return ChangeGroup(session, GroupChange::Delete, name, home, {}, wire::MeansNoObject);
}

VEV_STATUS WINAPI VevMoveSDvGroup(VEV_DV_SESS* session, const char* group, const char* server, uint32_t value)
{
    Name name;
    if (const Status status = TakeName(session, group, name))
        return status;
    base::FixedString<VEV_GROUP_NAME_SIZE> destination;
    if (const Status status = TakeText(session, Conversion::ToAscii, server, destination))
        return status;
    return ChangeDirectory(session, kMoveGroup, rpc::In(name, destination, value),
                           [&](Status) { return IsOwnServer(session, name, destination); });
}

VEV_STATUS WINAPI VevGetSDvGroup(VEV_DV_SESS* session, const char* group, char* server, uint16_t* size)
{
    Name name;
    if (const Status status = TakeName(session, group, name))
        return status;
    ServerName home;
    if (const Status status = ReadOwnServer(session, name, home))
        return status;
    return GiveText(home, server, size);
}

VEV_STATUS WINAPI VevGetSDvGroupServers(VEV_DV_SESS* session, const char* group, uint16_t capacity, uint32_t* networks,
                                        uint32_t* answering)
{
    const std::span slots(networks, networks ? capacity : 0);
    std::ranges::fill(slots, 0);
    Name name;
    if (const Status status = TakeName(session, group, name))
        return status;
    if (!session)
        return VEV_DV_NO_SESSION;

    VEV_PORT asked{};
    std::vector<uint32_t> found;
    Status status = AskOwnServerForNetworks(session, name, asked, found);
    if (status && status != VEV_NO_SUCH_PROCEDURE) {
        status = ReadGroupNetworks(session, name, found);
        asked = session->port;
    }
    const uint32_t askedNetwork = wire::AddressOf(asked).network;
    GiveValue(askedNetwork, answering);
    if (status && status != VEV_NO_SUCH_PROCEDURE)
        return status;

    // A server that knows nothing of shadows holds the only copy.
    const auto holders = status ? std::span(&askedNetwork, 1) : std::span<const uint32_t>(found);
    std::ranges::replace_copy(holders.first(std::min(holders.size(), slots.size())), slots.begin(), wire::kEveryNetwork,
                              0u);
    return VEV_OK;
}

VEV_STATUS WINAPI VevGetSDvShadowInfo(VEV_DV_SESS* session, const char* group, const char* server, uint32_t operation,
                                      uint32_t* value)
{
    wire::Bytes data;
    if (const Status status =
            RunShadowOperation(session, group, server, {operation}, operation == VEV_SHADOW_UPDATE_TIME, data))
        return status;
    uint32_t answer = 0;
    if (!wire::Reader(data)(answer))
        return VEV_BAD_MESSAGE;
    GiveValue(answer, value);
    return VEV_OK;
}

VEV_STATUS WINAPI VevAdminSDvGroup(VEV_DV_SESS* session, const char* group, const char* server, uint32_t operation,
                                   uint32_t argument)
{
    wire::Bytes ignored;
    return RunShadowOperation(session, group, server, {operation, argument}, operation == VEV_SHADOW_PROMOTE, ignored);
}

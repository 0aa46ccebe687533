// Groups on servers: creating, moving and listing them, their shadows, and the servers' addresses.
#include "lab/server/directory/sessions.h"
#include "orvex/rpc.h"

#include <algorithm>

namespace lab {
namespace {

constexpr uint16_t kCreateGroup = 0;
constexpr uint16_t kDeleteGroup = 261;
constexpr uint32_t kListServers = 7;
constexpr uint32_t kNoNetwork = 0xFFFFFFFF;

// AddShadow stores the server's name unchanged, so an exact comparison finds it again. The
// reference leads into the group, and callers change the slot through it.
Shadow& RequireShadow(DirectoryObject& group, const Server& server)
{
    const auto shadow = std::ranges::find(group.shadows, server.name, &Shadow::server);
    if (shadow == group.shadows.end())
        Fail(VEV_DV_NOT_FOUND);
    return *shadow;
}

// Slots count from 1, so slot 2 is shadows[1], and the range has to be checked before the slot is
// read. A server may hold a group once, as its home or as one shadow, and a slot in use is not
// overwritten.
void AddShadow(DirectoryObject& group, const Server& server, uint32_t slot)
{
    if (slot < 1 || slot > group.shadows.size())
        Fail(VEV_DV_BAD_ARGUMENT);
    if (server.name == group.server || std::ranges::count(group.shadows, server.name, &Shadow::server) ||
        !group.shadows[slot - 1].server.empty())
        Fail(VEV_DV_EXISTS);
    group.shadows[slot - 1] = {server.name, DirectoryTime()};
}

// The group's administrator list does not count as content and goes with the group; another item
// makes the deletion fail. Exact comparison with the parent is enough because Add gives items the
// group's own spelling.
void DeleteGroup(DirectoryCall& call, const DirectoryObject& group)
{
    call.RequireAdministrator(group);
    for (const auto& [key, object] : call.directory.All()) {
        if (ParentOf(object.name) == group.name && !SameName(FirstPartOf(object.name), VEV_ADMIN_LIST_NAME))
            Fail(VEV_DV_GROUP_NOT_EMPTY);
    }
    call.directory.Remove(group.name);
}

class GroupProcedures {
public:
    explicit GroupProcedures(Network& network) : m_network(network)
    {
        // The bound procedures keep a pointer to this object, so it must stay in place for as long
        // as they can be called.
        const auto own = [this](auto member) { return std::bind_front(member, this); };
        network.Service<DirectorySessions>().Serve({{5, own(&GroupProcedures::CreateOrDelete)},
                                                    {26, own(&GroupProcedures::ServerAddress)},
                                                    {48, own(&GroupProcedures::Move)},
                                                    {52, own(&GroupProcedures::ListGroups)},
                                                    {54, own(&GroupProcedures::ListGroupsPaged)},
                                                    {55, own(&GroupProcedures::Operate)}});
    }

private:
    /// With or without "@Servers".
    const Server& RequireServer(const std::string& name) const
    {
        const Server* server = m_network.FindServer(FirstPartOf(name));
        if (!server)
            Fail(VEV_DV_NO_SUCH_SERVER);
        return *server;
    }

    // The rights are checked with the server's own name, so it makes no difference whether the
    // caller wrote "S1" or "S1@Servers".
    const Server& RequireAdministeredServer(DirectoryCall& call, const std::string& name) const
    {
        const Server& server = RequireServer(name);
        if (!call.directory.IsServerAdministrator(call.user, server.name))
            Fail(VEV_DV_ACCESS_DENIED);
        return server;
    }

    void ServerAddress(DirectoryCall& call) const
    {
        // Both fields are read before either is used, because the request holds them in this
        // order. The network number counts only when the name is empty.
        const uint32_t network = Address::From(call.in.Port()).network;
        const std::string name = call.in.Text();
        const Server* server = name.empty() ? m_network.FindServer(network) : &RequireServer(name);
        if (!server)
            Fail(VEV_DV_NO_SUCH_SERVER);
        call.out.Port(server->AddressOf(VEV_SERVICE_DIRECTORY).Record()).Text(server->name);
    }

    void CreateOrDelete(DirectoryCall& call) const
    {
        const std::string name = call.Complete(call.in.Text(), VEV_LEVEL_GROUP);
        const std::string server = call.in.Text();
        // Read only to get past this text to the operation behind it.
        call.in.Text();
        const uint16_t operation = call.in.U16();
        // Deleting returns before the server's name is looked up, so that text has no effect here.
        if (operation == kDeleteGroup)
            return DeleteGroup(call, call.Require(name, VEV_CLASS_GROUP));
        if (operation != kCreateGroup)
            Fail(VEV_DV_BAD_ARGUMENT);
        // The server is looked up and its rights checked while the argument is built, so these
        // failures come before those of Add, such as a bad or existing group name.
        if (const VEV_STATUS status = call.directory.Add(
                {.name = name, .objectClass = VEV_CLASS_GROUP, .server = RequireAdministeredServer(call, server).name}))
            Fail(status);
    }

    void Move(DirectoryCall& call) const
    {
        DirectoryObject& group = call.Require(call.in.Text(), VEV_CLASS_GROUP);
        call.RequireAdministrator(group);
        // Moving takes rights on both the group and the new server. If the second check fails, the
        // group keeps its old server.
        group.server = RequireAdministeredServer(call, call.in.Text()).name;
        // A home server must not also be a shadow, the same rule that AddShadow keeps. A group on
        // S1 with a shadow on S2 that moves to S2 ends with that slot free.
        for (Shadow& shadow : group.shadows) {
            if (shadow.server == group.server)
                shadow = {};
        }
    }

    /// A page of names after the continuation, which is the last name of a page that another follows.
    void SendGroups(DirectoryCall& call, bool paged) const
    {
        const Server& server = RequireServer(call.in.Text());
        const std::string after = FoldName(call.in.Text());
        std::vector<std::string> names;
        // The map is ordered by folded name, so the names come out sorted, and comparing keys with
        // the folded continuation resumes right behind it.
        for (const auto& [key, object] : call.directory.All()) {
            if (object.objectClass == VEV_CLASS_GROUP && object.server == server.name && key > after)
                names.push_back(object.name);
        }
        // This must look at the full list, before the cut to one page. With one name more than a
        // page, the page's last name is sent as the continuation; with exactly one page it stays
        // empty, as nothing follows.
        call.out.Text(names.size() > VEV_GROUPS_PER_PAGE ? names[VEV_GROUPS_PER_PAGE - 1] : "");
        names.resize(std::min<size_t>(names.size(), VEV_GROUPS_PER_PAGE));
        // The paged form carries one more number behind the two texts, which goes back to the
        // caller unchanged.
        if (paged)
            call.out.U32(call.in.U32());
        call.out.U16(names.size());
        for (const std::string& name : names)
            call.out.Text(name);
    }

    void ListGroups(DirectoryCall& call) const { SendGroups(call, false); }

    void ListGroupsPaged(DirectoryCall& call) const
    {
        call.RequireModernServer();
        SendGroups(call, true);
        call.out.U16(0);
    }

    Bytes NetworksOf(const DirectoryObject& group) const
    {
        Encoder data;
        // The position tells the role: first the home server, then the two shadow slots. An empty
        // slot still takes its place as kNoNetwork, so the data is always three numbers long.
        for (const std::string& name : {group.server, group.shadows[0].server, group.shadows[1].server})
            data.U32(name.empty() ? kNoNetwork : RequireServer(name).network);
        return data.Written();
    }

    // The two queries return one number, and the changes return no data. Only adding uses the
    // slot; the other operations find the shadow by its server. Promoting swaps names: with home
    // S1 and a shadow on S2, S2 becomes the home and S1 takes over the slot, whose update time
    // stays.
    static Bytes OperateOnShadow(DirectoryCall& call, DirectoryObject& group, const Server& server, uint32_t operation,
                                 uint32_t slot)
    {
        // These only read, so they come before the administrator check. Asking for the state still
        // fails when the server has no shadow of the group, and otherwise answers 0.
        if (operation == VEV_SHADOW_STATE || operation == VEV_SHADOW_UPDATE_TIME) {
            const uint32_t updated = RequireShadow(group, server).updated;
            return Encoder().U32(operation == VEV_SHADOW_STATE ? 0 : updated).Written();
        }
        call.RequireAdministrator(group);
        if (operation == VEV_SHADOW_ADD)
            AddShadow(group, server, slot);
        else if (operation == VEV_SHADOW_DELETE)
            RequireShadow(group, server) = {};
        else if (operation == VEV_SHADOW_PROMOTE)
            std::swap(RequireShadow(group, server).server, group.server);
        else if (operation == VEV_SHADOW_UPDATE)
            RequireShadow(group, server).updated = DirectoryTime();
        else
            Fail(VEV_DV_BAD_ARGUMENT);
        return {};
    }

    void Operate(DirectoryCall& call) const
    {
        call.RequireModernServer();
        const std::string server = call.in.Text();
        DirectoryObject& group = call.Require(call.in.Text(), VEV_CLASS_GROUP);
        const uint32_t operation = call.in.U32();
        const uint32_t argument = call.in.U32();
        // Listing the servers does not look up the server named in the request; the other
        // operations fail if it is unknown.
        const Bytes data = operation == kListServers
                               ? NetworksOf(group)
                               : OperateOnShadow(call, group, RequireServer(server), operation, argument);
        // The reply repeats the request's fields, but with the group's stored spelling, and the
        // length goes ahead of the data.
        call.out.Text(server).Text(group.name).U32(operation).U32(argument).U32(0).U16(data.size()).Raw(data).U16(0);
    }

    Network& m_network;
};

const ServiceRegistration<GroupProcedures> kRegistration;

} // namespace
} // namespace lab

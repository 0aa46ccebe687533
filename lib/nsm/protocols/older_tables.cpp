#include "lib/nsm/older/interface_types.h"
#include "lib/nsm/older/older_agent.h"
#include "lib/nsm/protocols/stack_tables.h"

namespace wire {

void Fields(auto& io, Record<VEV_PSTK_NEIGHBOR> auto& neighbor)
{
    io(neighbor.serverNetwork, neighbor.address, neighbor.stationAddress, neighbor.a, neighbor.b, neighbor.c,
       neighbor.interfaceType, neighbor.slot, neighbor.line, neighbor.d);
}

void Fields(auto& io, Record<VEV_PSTK_ROUTE_1> auto& route)
{
    io(route.a, route.b, route.c, route.d);
}

void Fields(auto& io, Record<VEV_PSTK_IP_ROUTE> auto& route)
{
    io(route.a, route.b, route.c, route.d, route.e, route.f);
}

void Fields(auto& io, Record<VEV_PSTK_ENTRY_9> auto& entry)
{
    io(entry.origin, entry.instance, entry.a, entry.b);
}

void Fields(Reader& reader, Record<VEV_PSTK_ROUTE_ENTRY> auto& route)
{
    constexpr size_t kLongestRoute = 32;
    reader(route.key, CountedArray(route.length, route.bytes));
    if (route.length > kLongestRoute)
        reader.Fail();
}

void Fields(Reader& reader, Record<nsm::RouteGroup> auto& group)
{
    auto& entry = group.entry;
    reader(entry.origin, entry.instance, entry.key, entry.a, entry.b, entry.c, entry.d, entry.routeCount,
           entry.olderAgentData);
    while (reader.Ok() && group.routes.size() < entry.routeCount)
        reader(group.routes.emplace_back());
}

} // namespace wire

namespace nsm {
namespace {

constexpr rpc::Procedure kGetRouteGroups{kOlderProtocolAgent, 22, 300_ticks};
constexpr rpc::Procedure kGetRoutingOptions{kOlderProtocolAgent, 23, 75_ticks};
constexpr rpc::Procedure kGetProtocolTable{kOlderProtocolAgent, 93, 300_ticks};
constexpr rpc::Procedure kOpenNeighbors{kOlderAgent, 19, 75_ticks};
constexpr rpc::Procedure kGetNeighbors{kOlderAgent, 20, 75_ticks};
constexpr rpc::Procedure kOpenRoutes{kOlderAgent, 21, 75_ticks};
constexpr rpc::Procedure kGetRoutes{kOlderAgent, 22, 75_ticks};

/// A table of the older agent: one procedure gives it an instance, the other reads that in pieces.
struct OlderTable {
    rpc::Procedure open;
    rpc::Procedure read;
    /// Leads both requests, where the procedures serve more than one table.
    std::optional<uint16_t> code;
    size_t mostEntries;

    void WriteTo(wire::Writer& writer) const
    {
        if (code)
            writer(*code);
    }
};

constexpr OlderTable kNeighbors{kOpenNeighbors, kGetNeighbors, std::nullopt, 50};
constexpr OlderTable kOrvexRoutes{kOpenRoutes, kGetRoutes, 3, 40};
constexpr OlderTable kIpRoutes{kOpenRoutes, kGetRoutes, 9, 40};

template <typename Entry>
Status ReadPiece(Query& query, const OlderTable& table, uint32_t& instance, std::vector<Entry>& entries)
{
    if (instance == 0) {
        if (const Status status = CallAgent(query.server, table.open, rpc::In(table), rpc::Out(instance)))
            return status;
    }
    uint16_t isLast = 0;
    const Status status = CallAgent(query.server, table.read, rpc::In(table, instance, query.cursor),
                                    rpc::Out(query.nextCursor, isLast, wire::List(entries, table.mostEntries)));
    if (isLast)
        query.nextCursor = 0;
    return status;
}

template <typename Entry>
Status GivePiece(Query& query, const OlderTable& table, uint32_t& instance)
{
    std::vector<Entry> entries;
    if (const Status status = ReadPiece(query, table, instance, entries))
        return status;
    return query.answer.GiveList(entries);
}

/// A neighbor on a serial line comes with the agent's own number for the interface in place of a slot.
Status LocateSerialLines(const VEV_PORT& server, std::vector<VEV_PSTK_NEIGHBOR>& neighbors)
{
    if (std::ranges::none_of(neighbors, [](const auto& neighbor) { return IsSerialType(neighbor.interfaceType); }))
        return VEV_OK;
    std::vector<OlderInterface> interfaces;
    if (const Status status = ReadOlderInterfaces(server, interfaces))
        return status;
    for (VEV_PSTK_NEIGHBOR& neighbor : neighbors) {
        const auto found = std::ranges::find_if(interfaces, [&](const OlderInterface& record) {
            return IsSerialType(record.type) && record.type == neighbor.interfaceType &&
                   record.address[0] == neighbor.slot;
        });
        if (found != interfaces.end()) {
            neighbor.slot = found->slot;
            neighbor.line = found->line;
        }
    }
    return VEV_OK;
}

Status GiveNeighbors(Query& query, uint32_t& instance)
{
    std::vector<VEV_PSTK_NEIGHBOR> neighbors;
    if (const Status status = ReadPiece(query, kNeighbors, instance, neighbors))
        return status;
    if (const Status status = LocateSerialLines(query.server, neighbors))
        return status;
    return query.answer.GiveList(neighbors);
}

template <typename Entry>
Status AskProtocolAgent(Query& query, const rpc::Procedure& procedure, std::vector<Entry>& entries)
{
    const Status status = query.Ask(procedure, rpc::In(query.cursor), rpc::Out(query.nextCursor, wire::List(entries)));
    if (status == VEV_OK)
        query.AdoptSpokenLevel();
    return status;
}

} // namespace

Status ReadOlderTable(Query& query, VEV_PSTK_SELECTOR& selector)
{
    switch (selector.type) {
    case VEV_PSTK_NEIGHBORS:
        return GiveNeighbors(query, selector.instance);
    case VEV_PSTK_ROUTES:
    case VEV_PSTK_IP_ROUTES:
        return selector.family == VEV_PSTK_FAMILY_ORVEX
                   ? GivePiece<VEV_PSTK_ROUTE_1>(query, kOrvexRoutes, selector.instance)
                   : GivePiece<VEV_PSTK_IP_ROUTE>(query, kIpRoutes, selector.instance);
    case VEV_PSTK_TABLE_18:
    case VEV_PSTK_TABLE_19:
    case VEV_PSTK_TABLE_20:
        return VEV_NSM_UNKNOWN_SELECTOR;
    default:
        return VEV_NSM_NOT_AT_THIS_LEVEL;
    }
}

Status ReadProtocolAgentTable(Query& query, const VEV_PSTK_SELECTOR& selector)
{
    if (selector.type == VEV_PSTK_TABLE_9) {
        std::vector<VEV_PSTK_ENTRY_9> entries;
        const Status status = AskProtocolAgent(query, kGetProtocolTable, entries);
        return status ? status : query.answer.GiveList(entries);
    }
    if (selector.type == VEV_PSTK_ROUTE_GROUPS) {
        std::vector<RouteGroup> groups;
        const Status status = AskProtocolAgent(query, kGetRouteGroups, groups);
        return status ? status : GiveRouteGroups(query.answer, groups);
    }
    return VEV_NSM_NOT_AT_THIS_LEVEL;
}

Status ReadRoutingOptions(Query& query, const VEV_PSTK_SELECTOR& selector)
{
    constexpr uint16_t kAllOptions = 0;
    const uint16_t wanted = selector.table;
    std::array<uint16_t, 3> sent{};
    if (selector.family != VEV_PSTK_FAMILY_ROUTED)
        return VEV_NSM_NOT_AT_THIS_LEVEL;
    if (wanted > sent.size())
        return VEV_NSM_UNKNOWN_SELECTOR;
    if (const Status status = query.answer.Need(sizeof(VEV_PSTK_OPTIONS)))
        return status;
    if (const Status status = query.Ask(kGetRoutingOptions, rpc::In(wanted), rpc::Out(sent)))
        return status;

    const int options[] = {sent[0] == 1 ? 1 : 0, sent[1] == 2 ? 2 : 1, sent[2] == 1 ? 1 : 2};
    for (size_t i = 0; i < std::size(options); ++i) {
        if (wanted == kAllOptions || wanted == i + 1)
            query.answer.Write(i * sizeof(uint16_t), static_cast<uint16_t>(options[i]));
    }
    return VEV_OK;
}

} // namespace nsm

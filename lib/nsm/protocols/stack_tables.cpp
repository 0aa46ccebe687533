#include "lib/nsm/protocols/stack_tables.h"

#include "lib/nsm/protocols/table.h"

namespace wire {

void Fields(auto& io, Record<VEV_PSTK_FAMILY> auto& family)
{
    io(family.id, family.name, family.opaque, family.text);
}

} // namespace wire

namespace nsm {
namespace {

constexpr rpc::Procedure kListFamilies{kCurrentAgent, 14, 75_ticks};
constexpr rpc::Procedure kGetNamedTable{kCurrentAgent, 29, 75_ticks};

Status ReadFamilies(Query& query, uint16_t family)
{
    std::vector<VEV_PSTK_FAMILY> families;
    if (const Status status = query.Ask(kListFamilies, rpc::In(family), rpc::Out(wire::List(families))))
        return status;
    return query.answer.GiveList(families);
}

Status ReadCurrentInfo(Query& query, VEV_PSTK_SELECTOR& selector)
{
    if (selector.type == VEV_PSTK_FAMILIES)
        return ReadFamilies(query, selector.family);
    if (selector.type == VEV_PSTK_ROUTING_OPTIONS)
        return ReadRoutingOptions(query, selector);
    return selector.currentAgent ? ReadCurrentTable(query, selector) : ReadProtocolAgentTable(query, selector);
}

Status ReadStackInfo(Query& query, VEV_PSTK_SELECTOR& selector)
{
    if (selector.type < VEV_PSTK_FAMILIES || selector.type > VEV_PSTK_TABLE_22)
        return VEV_NSM_UNKNOWN_SELECTOR;
    return StackStatus(ReadAtEitherLevel(
        query, [&](Query& current) { return ReadCurrentInfo(current, selector); },
        [&](Query& older) { return ReadOlderTable(older, selector); }));
}

struct NamedTable {
    uint16_t group;
    uint16_t table;
    base::FixedString<16> name;
};

Status ReadNamedTable(Query& query, uint16_t kind, const NamedTable& address, char* text)
{
    if (kind != VEV_PSTK_COLUMNS && kind != VEV_PSTK_ROWS)
        return VEV_NSM_UNKNOWN_SELECTOR;

    uint32_t instance = 0;
    base::FixedString<VEV_IF_TABLE_TEXT_SIZE> remark;
    Table table([&](const TablePage& page, TableReply& reply) {
        return query.Ask(kGetNamedTable,
                         rpc::In(address.group, address.table, address.name, page.mode, page.IsFirst(), instance,
                                 page.cursor, WorkstationLocation()),
                         rpc::Out(instance, reply.nextCursor, wire::Unused{4}, reply, remark));
    });
    const Status status = kind == VEV_PSTK_COLUMNS ? table.GiveColumns(query.answer, query.cursor, query.nextCursor)
                                                   : table.GiveRows(query.answer, query.cursor, query.nextCursor);
    if (text)
        base::CopyText({text, VEV_IF_TABLE_TEXT_SIZE}, remark);
    return StackStatus(status);
}

} // namespace

Status GiveRouteGroups(const Answer& answer, const std::vector<RouteGroup>& groups)
{
    const size_t routesStart = sizeof(VEV_NSM_LIST) + groups.size() * sizeof(VEV_PSTK_ROUTE_GROUP);
    std::vector<VEV_PSTK_ROUTE_GROUP> entries;
    std::vector<VEV_PSTK_ROUTE_ENTRY> routes;
    const auto routesEnd = [&] { return routesStart + routes.size() * sizeof(VEV_PSTK_ROUTE_ENTRY); };
    for (const RouteGroup& group : groups) {
        VEV_PSTK_ROUTE_GROUP& entry = entries.emplace_back(group.entry);
        entry.routeCount = group.routes.size();
        entry.routes = answer.At<VEV_PSTK_ROUTE_ENTRY>(routesEnd());
        routes.insert(routes.end(), group.routes.begin(), group.routes.end());
    }
    if (const Status status = answer.Need(routesEnd()))
        return status;

    answer.WriteList(entries);
    answer.WriteEach(routesStart, routes);
    return VEV_OK;
}

} // namespace nsm

VEV_STATUS WINAPI VevGetPstkInfo(uint32_t* level, const VEV_NSM_SERVER* server, VEV_PSTK_SELECTOR* selector,
                                 void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor)
{
    return nsm::RunServerQuery({level, server, selector, buffer, size, needed, cursor}, VEV_NSM_LEVEL_EXTENDED,
                               [&](nsm::Query& query) { return nsm::ReadStackInfo(query, *selector); });
}

VEV_STATUS WINAPI VevGetIfTableInfo(uint32_t* level, const VEV_NSM_SERVER* server, const uint16_t* kind,
                                    const uint16_t* group, const uint16_t* table, const char* tableName, void* buffer,
                                    uint16_t size, uint16_t* needed, uint32_t* cursor,
                                    char text[VEV_IF_TABLE_TEXT_SIZE])
{
    if (!group || !table)
        return VEV_BAD_ARGUMENT;
    const nsm::NamedTable address{*group, *table, tableName};
    const auto read = [&](nsm::Query& query) { return nsm::ReadNamedTable(query, *kind, address, text); };
    return nsm::RunServerQuery(
        {level, server, kind, buffer, size, needed, cursor}, VEV_NSM_LEVEL_CURRENT,
        [&](nsm::Query& query) { return nsm::ReadAtEitherLevel(query, read, nsm::NoOlderForm); });
}

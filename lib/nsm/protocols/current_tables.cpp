#include "lib/nsm/protocols/stack_tables.h"
#include "lib/nsm/protocols/table.h"
#include "lib/nsm/reply_fields.h"

namespace nsm {
namespace {

constexpr rpc::Procedure kGetTable{kCurrentAgent, 15, 75_ticks};

// Where the columns of each table go, in their order.

void Columns(Row& row, VEV_PSTK_NEIGHBOR& to)
{
    row(to.address, to.c, to.a, to.b, to.interfaceType, to.line, to.d, to.slot, to.stationAddress);
}

void Columns(Row& row, VEV_PSTK_ROUTE& to)
{
    row(to.a, to.b, to.c, to.d, to.e);
}

void Columns(Row& row, VEV_PSTK_IP_ROUTE& to)
{
    row(to.b, to.a, to.c, to.d, to.e, to.f);
}

void Columns(Row& row, VEV_PSTK_IP_ROUTE_3& to)
{
    row(to.a, to.c, to.d, to.e, to.f, to.j, to.k, to.h, to.i, to.b, to.g);
}

void Columns(Row& row, VEV_PSTK_ENTRY_9& to)
{
    row(to.a, to.b);
}

void Columns(Row& row, VEV_PSTK_ROUTE_GROUP& to)
{
    row(to.key, to.a, to.b, to.d, to.e, to.c, to.f, to.routeCount);
}

void Columns(Row& row, VEV_PSTK_ROUTE_ENTRY& to)
{
    row(to.key, Counted(to.length, to.bytes));
}

void Columns(Row& row, VEV_PSTK_ENTRY_15& to)
{
    row(to.a, to.b, to.c, to.d, to.e, to.f);
}

void Columns(Row& row, VEV_PSTK_ENTRY_15_3& to)
{
    row(to.a, to.b, to.c, to.d, to.e, to.f, to.g, to.j, to.i, to.h);
}

void Columns(Row& row, VEV_PSTK_ENTRY_16& to)
{
    row(to.a, to.b, to.c, to.d, to.e, to.f);
}

void Columns(Row& row, VEV_PSTK_ENTRY_16_3& to)
{
    row(to.a, to.b, to.c, to.e, to.i, to.j, to.f, to.g, to.h, to.d, to.k, to.l);
}

void Columns(Row& row, VEV_PSTK_ENTRY_17& to)
{
    row(to.a, Counted(to.length, to.text));
}

void Columns(Row& row, VEV_PSTK_ENTRY_18& to)
{
    row(to.a, to.b, to.c);
}

void Columns(Row& row, VEV_PSTK_ENTRY_19& to)
{
    row(to.a, Counted(to.length, to.text));
}

void Columns(Row& row, VEV_PSTK_ENTRY_20& to)
{
    row(to.a, to.b, to.c, to.d, Counted(to.length, to.text), Counted(to.count, to.words));
}

void Columns(Row& row, VEV_PSTK_ENTRY_21& to)
{
    row(to.a, to.b);
}

void Columns(Row& row, VEV_PSTK_ENTRY_22& to)
{
    row(to.a, to.b, to.c);
}

struct TableAddress {
    uint16_t family;
    uint16_t group;
    uint16_t table;
};

/// Every request sends `instance`, and every reply replaces it.
Table OpenTable(Query& query, TableAddress address, uint32_t& instance)
{
    return Table([&query, address, &instance](const TablePage& page, TableReply& reply) {
        uint32_t answered = 0;
        const Status status = query.Ask(kGetTable,
                                        rpc::In(address.family, address.group, address.table, page.mode, page.IsFirst(),
                                                instance, page.cursor, WorkstationLocation()),
                                        rpc::Out(answered, reply.nextCursor, wire::Unused{2}, wire::kUnusedText,
                                                 wire::kUnusedText, wire::kUnusedText, wire::Unused{2}, reply));
        if (status == VEV_OK) {
            instance = answered;
            query.AdoptSpokenLevel();
        }
        return status;
    });
}

/// One page of a table.
struct Page {
    Query& query;
    uint32_t instance;
    std::vector<Row> rows;
};

template <typename Entry>
Status BuildEntries(Page& page, std::vector<Entry>& entries)
{
    for (Row& row : page.rows) {
        Entry& entry = entries.emplace_back();
        if constexpr (requires { entry.serverNetwork; })
            entry.serverNetwork = wire::AddressOf(page.query.server).network;
        if constexpr (requires { entry.origin; }) {
            entry.origin = VEV_PSTK_NO_ORIGIN;
            entry.instance = page.instance;
        }
        Columns(row, entry);
        if (!row.Ok())
            return VEV_BAD_MESSAGE;
    }
    return VEV_OK;
}

template <typename Entry>
Status GiveEntries(Page& page)
{
    std::vector<Entry> entries;
    if (const Status status = BuildEntries(page, entries))
        return status;
    return page.query.answer.GiveList(entries);
}

template <typename Entry, typename LongerEntry>
Status GiveEntriesOfLevel(Page& page)
{
    return page.query.level == VEV_NSM_LEVEL_EXTENDED ? GiveEntries<LongerEntry>(page) : GiveEntries<Entry>(page);
}

/// The routes of all groups are a table of their own, whose pages have nothing to do with those of the groups.
Status ReadAllRoutes(Query& query, uint32_t instance, std::vector<VEV_PSTK_ROUTE_ENTRY>& routes)
{
    constexpr TableAddress kRoutes{VEV_PSTK_FAMILY_ROUTED, 2, 20};
    constexpr int kMostPages = 1000;

    Page all{query, instance};
    Table table = OpenTable(query, kRoutes, all.instance);
    uint32_t cursor = 0;
    for (int i = 0; i < kMostPages; ++i) {
        if (const Status status = table.ReadRows(cursor, all.rows, cursor))
            return status;
        if (cursor == 0)
            return BuildEntries(all, routes);
    }
    return VEV_BAD_MESSAGE;
}

Status GiveGroupsWithRoutes(Page& page)
{
    std::vector<VEV_PSTK_ROUTE_GROUP> entries;
    if (const Status status = BuildEntries(page, entries))
        return status;
    std::vector<VEV_PSTK_ROUTE_ENTRY> routes;
    if (const Status status = ReadAllRoutes(page.query, page.instance, routes))
        return status;

    std::vector<RouteGroup> groups;
    for (const auto& entry : entries) {
        std::ranges::copy_if(routes, std::back_inserter(groups.emplace_back(entry).routes),
                             [&](const auto& route) { return route.key == entry.key; });
    }
    return GiveRouteGroups(page.query.answer, groups);
}

struct KnownTable {
    uint16_t type;
    TableAddress address;
    Status (*give)(Page&);
};

constexpr KnownTable kKnownTables[] = {
    {VEV_PSTK_NEIGHBORS, {VEV_PSTK_FAMILY_ORVEX, 3, 1}, GiveEntries<VEV_PSTK_NEIGHBOR>},
    {VEV_PSTK_ROUTES, {VEV_PSTK_FAMILY_ORVEX, 3, 2}, GiveEntries<VEV_PSTK_ROUTE>},
    {VEV_PSTK_IP_ROUTES, {VEV_PSTK_FAMILY_TCPIP, 2, 6}, GiveEntriesOfLevel<VEV_PSTK_IP_ROUTE, VEV_PSTK_IP_ROUTE_3>},
    {VEV_PSTK_TABLE_9, {VEV_PSTK_FAMILY_ROUTED, 6, 7}, GiveEntries<VEV_PSTK_ENTRY_9>},
    {VEV_PSTK_ROUTE_GROUPS, {VEV_PSTK_FAMILY_ROUTED, 2, 11}, GiveGroupsWithRoutes},
    {VEV_PSTK_TABLE_15, {VEV_PSTK_FAMILY_TCPIP, 1, 12}, GiveEntriesOfLevel<VEV_PSTK_ENTRY_15, VEV_PSTK_ENTRY_15_3>},
    {VEV_PSTK_TABLE_16, {VEV_PSTK_FAMILY_TCPIP, 2, 13}, GiveEntriesOfLevel<VEV_PSTK_ENTRY_16, VEV_PSTK_ENTRY_16_3>},
    {VEV_PSTK_TABLE_17, {VEV_PSTK_FAMILY_TCPIP, 2, 14}, GiveEntries<VEV_PSTK_ENTRY_17>},
    {VEV_PSTK_TABLE_18, {VEV_PSTK_FAMILY_ROUTED, 1, 10}, GiveEntries<VEV_PSTK_ENTRY_18>},
    {VEV_PSTK_TABLE_19, {VEV_PSTK_FAMILY_ROUTED, 3, 9}, GiveEntries<VEV_PSTK_ENTRY_19>},
    {VEV_PSTK_TABLE_20, {VEV_PSTK_FAMILY_ROUTED, 5, 8}, GiveEntries<VEV_PSTK_ENTRY_20>},
    {VEV_PSTK_TABLE_21, {VEV_PSTK_FAMILY_TCPIP, 5, 28}, GiveEntries<VEV_PSTK_ENTRY_21>},
    {VEV_PSTK_TABLE_22, {VEV_PSTK_FAMILY_TCPIP, 6, 29}, GiveEntries<VEV_PSTK_ENTRY_22>},
};

} // namespace

Status ReadCurrentTable(Query& query, VEV_PSTK_SELECTOR& selector)
{
    if (selector.type == VEV_PSTK_COLUMNS || selector.type == VEV_PSTK_ROWS) {
        Table table = OpenTable(query, {selector.family, selector.group, selector.table}, selector.instance);
        return selector.type == VEV_PSTK_COLUMNS ? table.GiveColumns(query.answer, query.cursor, query.nextCursor)
                                                 : table.GiveRows(query.answer, query.cursor, query.nextCursor);
    }

    const auto* known = std::ranges::find(kKnownTables, selector.type, &KnownTable::type);
    if (known == std::end(kKnownTables))
        return VEV_NSM_UNKNOWN_SELECTOR;
    Page page{query};
    if (const Status status =
            OpenTable(query, known->address, selector.instance).ReadRows(query.cursor, page.rows, query.nextCursor))
        return status;
    page.instance = selector.instance;
    return known->give(page);
}

} // namespace nsm

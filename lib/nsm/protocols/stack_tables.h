// The tables of the protocol stacks, by the agent that has them.
#pragma once

#include "lib/nsm/query.h"
#include "orvex/management_protocols.h"

namespace nsm {

/// The columns, the rows or the fixed entries of a table of the current agent.
Status ReadCurrentTable(Query& query, VEV_PSTK_SELECTOR& selector);
/// The two tables of the older protocol agent.
Status ReadProtocolAgentTable(Query& query, const VEV_PSTK_SELECTOR& selector);
Status ReadRoutingOptions(Query& query, const VEV_PSTK_SELECTOR& selector);
/// The tables that have a form at level 1.
Status ReadOlderTable(Query& query, VEV_PSTK_SELECTOR& selector);

struct RouteGroup {
    VEV_PSTK_ROUTE_GROUP entry;
    std::vector<VEV_PSTK_ROUTE_ENTRY> routes;
};

Status GiveRouteGroups(const Answer& answer, const std::vector<RouteGroup>& groups);

/// A status in this library's terms: the agents have their own ways of saying that they lack a table.
constexpr Status StackStatus(Status status)
{
    constexpr Status kNoSuchTable = 5503;
    if (status == kNoSuchTable)
        return VEV_NSM_UNKNOWN_SELECTOR;
    return status == VEV_NO_SUCH_PROCEDURE ? VEV_NSM_NOT_AT_THIS_LEVEL : status;
}

} // namespace nsm

// The current agent's two procedures that answer one of several classes, page by page.
#pragma once

#include "lib/nsm/query.h"
#include "lib/nsm/reply_fields.h"

namespace nsm {

/// A class and the procedure that has it. The reply's tag repeats the class.
struct StatisticsClass {
    rpc::Procedure procedure;
    uint16_t number;
};

constexpr rpc::Procedure kGetSystemStatistics{kCurrentAgent, 4, 75_ticks};
constexpr rpc::Procedure kGetNetworkSummary{kCurrentAgent, 11, 75_ticks};

constexpr StatisticsClass kOperatingSystemClass{kGetSystemStatistics, 1};
constexpr StatisticsClass kFileSystemClass{kGetSystemStatistics, 2};
constexpr StatisticsClass kDiskClass{kGetSystemStatistics, 3};
constexpr StatisticsClass kResourceClass{kGetNetworkSummary, 1};
constexpr StatisticsClass kLineSummaryClass{kGetNetworkSummary, 3};
constexpr StatisticsClass kLanSummaryClass{kGetNetworkSummary, 4};

template <typename... Field>
Status AskClass(Query& query, const StatisticsClass& wanted, Field&&... fields)
{
    return query.Ask(wanted.procedure, rpc::In(wanted.number, query.cursor),
                     rpc::Out(query.nextCursor, wire::Unused{2}, Tag(wanted.number), fields...));
}

} // namespace nsm

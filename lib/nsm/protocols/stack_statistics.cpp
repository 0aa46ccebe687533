#include "lib/nsm/older/older_agent.h"
#include "lib/nsm/older/protocols.h"
#include "lib/nsm/protocols/stack_tables.h"
#include "lib/nsm/reply_fields.h"
#include "lib/nsm/statistics.h"

namespace wire {

void Fields(Reader& reader, Record<VEV_PSTK_PROTOCOL> auto& protocol)
{
    reader(protocol.id, protocol.name, protocol.layer, nsm::FlaggedCounters(protocol.traffic));
}

} // namespace wire

namespace nsm {
namespace {

constexpr rpc::Procedure kListProtocols{kCurrentAgent, 19, 75_ticks};
constexpr rpc::Procedure kGetProtocolStatistics{kCurrentAgent, 20, 75_ticks};

constexpr size_t kCounterNameSize = 48;

/// These calls report the agent's level even when it is higher than the caller's, as their records have one form.
void ReportSpokenLevel(Query& query)
{
    query.level = query.spokenProtocol == kFirstProtocol ? VEV_NSM_LEVEL_CURRENT : VEV_NSM_LEVEL_EXTENDED;
}

Status GiveProtocols(const Answer& answer, std::string_view family, const std::vector<VEV_PSTK_PROTOCOL>& protocols)
{
    VEV_PSTK_PROTOCOLS head{.count = static_cast<uint16_t>(protocols.size()),
                            .protocols = answer.At<VEV_PSTK_PROTOCOL>(sizeof head)};
    base::CopyText(head.family, family);
    return answer.Give(head, protocols);
}

Status ReadProtocols(Query& query, uint16_t family)
{
    base::FixedString<16> name;
    std::vector<VEV_PSTK_PROTOCOL> protocols;
    if (const Status status = query.Ask(kListProtocols, rpc::In(family), rpc::Out(name, wire::List(protocols))))
        return status;
    ReportSpokenLevel(query);
    return GiveProtocols(query.answer, name, protocols);
}

Status ReadProtocol(Query& query, const VEV_PSTK_STATS_SELECTOR& selector)
{
    const Mode mode = selector.kind == VEV_PSTK_STATS_NAMES ? Mode::Names : Mode::Values;
    Statistics statistics;
    if (const Status status =
            query.Ask(kGetProtocolStatistics, rpc::In(selector.family, selector.protocol, mode, WorkstationLocation()),
                      rpc::Out(statistics)))
        return status;
    ReportSpokenLevel(query);
    if (mode == Mode::Names)
        return statistics.GiveNames(query.answer, kCounterNameSize);
    return selector.kind == VEV_PSTK_STATS_COUNTERS ? statistics.GiveCounters(query.answer)
                                                    : statistics.GiveValues(query.answer);
}

Status ReadOlderFamily(const VEV_PORT& server, uint16_t family, std::vector<OlderInterface>& records)
{
    if (family == VEV_PSTK_FAMILY_ORVEX)
        return ReadOlderInterfaces(server, records);
    return family == VEV_PSTK_FAMILY_TCPIP ? ReadOlderTcpIpCounters(server, records) : VEV_NSM_NOT_AT_THIS_LEVEL;
}

Status ReadOlderProtocols(Query& query, uint16_t family)
{
    constexpr uint16_t kCounted = VEV_NSM_RECEIVED_VALID | VEV_NSM_SENT_VALID | VEV_NSM_RECEIVE_ERRORS_VALID;

    std::vector<OlderInterface> records;
    if (const Status status = ReadOlderFamily(query.server, family, records))
        return status;
    std::vector<VEV_PSTK_PROTOCOL> entries;
    for (const OlderProtocol& protocol : kOlderProtocols) {
        const bool hasCounters = protocol.interfaceType != kAnyInterface;
        const auto record =
            hasCounters ? std::ranges::find(records, protocol.interfaceType, &OlderInterface::type) : records.begin();
        if (protocol.family != family || record == records.end())
            continue;
        auto& entry = entries.emplace_back(VEV_PSTK_PROTOCOL{.id = protocol.id, .layer = protocol.layer});
        base::CopyText(entry.name, protocol.name);
        if (hasCounters)
            entry.traffic = {record->counters[0], record->counters[1], record->counters[2], 0, kCounted};
    }
    return GiveProtocols(query.answer, OlderFamilyName(family), entries);
}

Status ReadOlderSppCounters(Query& query)
{
    OlderResources resources{};
    if (const Status status = ReadOlderResources(query.server, resources))
        return status;
    const auto& counters = resources.sppCounters;
    return query.answer.GiveList(std::vector<uint32_t>(std::begin(counters), std::end(counters)));
}

Status ReadOlderCounters(Query& query, const VEV_PSTK_STATS_SELECTOR& selector)
{
    const auto* protocol = std::ranges::find_if(kOlderProtocols, [&](const OlderProtocol& known) {
        return known.family == selector.family && known.id == selector.protocol;
    });
    if (protocol == std::end(kOlderProtocols))
        return VEV_NSM_NOT_AT_THIS_LEVEL;
    if (protocol->interfaceType == kAnyInterface)
        return ReadOlderSppCounters(query);

    std::vector<OlderInterface> records;
    if (const Status status = ReadOlderFamily(query.server, selector.family, records))
        return status;
    std::erase_if(records, [&](const OlderInterface& record) { return record.type != protocol->interfaceType; });
    return records.empty() ? VEV_NSM_NOT_AT_THIS_LEVEL : query.answer.GiveList(records.back().Counters());
}

Status ReadStackStatistics(Query& query, const VEV_PSTK_STATS_SELECTOR& selector)
{
    if (selector.kind < VEV_PSTK_STATS_PROTOCOLS || selector.kind > VEV_PSTK_STATS_VALUES)
        return VEV_NSM_UNKNOWN_CLASS;
    const bool wholeFamily = selector.kind == VEV_PSTK_STATS_PROTOCOLS;
    const auto readCurrent = [&](Query& current) {
        return wholeFamily ? ReadProtocols(current, selector.family) : ReadProtocol(current, selector);
    };
    const auto readOlder = [&](Query& older) {
        if (wholeFamily)
            return ReadOlderProtocols(older, selector.family);
        return selector.kind == VEV_PSTK_STATS_COUNTERS ? ReadOlderCounters(older, selector) : VEV_NSM_UNKNOWN_CLASS;
    };
    return StackStatus(ReadAtEitherLevel(query, readCurrent, readOlder));
}

} // namespace
} // namespace nsm

VEV_STATUS WINAPI VevGetPstkStats(uint32_t* level, const VEV_NSM_SERVER* server,
                                  const VEV_PSTK_STATS_SELECTOR* selector, void* buffer, uint16_t size,
                                  uint16_t* needed, uint32_t* cursor)
{
    return nsm::RunServerQuery({level, server, selector, buffer, size, needed, cursor}, VEV_NSM_LEVEL_EXTENDED,
                               [&](nsm::Query& query) { return nsm::ReadStackStatistics(query, *selector); });
}

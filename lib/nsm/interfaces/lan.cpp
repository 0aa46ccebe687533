#include "lib/nsm/older/interface_types.h"
#include "lib/nsm/older/older_agent.h"
#include "lib/nsm/statistics.h"
#include "lib/nsm/statistics_classes.h"
#include "orvex/management_interfaces.h"

namespace wire {

void Fields(Reader& reader, Record<VEV_LAN_IF_INFO> auto& lan)
{
    reader(lan.slot, lan.type, lan.opaque, lan.name, kUnusedText, Unused{6}, lan.address, lan.addressLength);
}

void Fields(Reader& reader, Record<VEV_LAN_IF_SUMMARY> auto& lan)
{
    reader(lan.slot, lan.type, lan.name, nsm::FlaggedCounters(lan.traffic));
}

} // namespace wire

namespace nsm {
namespace {

constexpr rpc::Procedure kListInterfaces{kCurrentAgent, 7, 75_ticks};
constexpr rpc::Procedure kGetSlotStatistics{kCurrentAgent, 10, 75_ticks};
constexpr rpc::Procedure kGetInstanceStatistics{kCurrentAgent, 28, 75_ticks};

constexpr size_t kNameSize = 64;

Status ReadOlderLanInterfaces(const VEV_PORT& server, std::vector<OlderInterface>& interfaces)
{
    const Status status = ReadOlderInterfaces(server, interfaces);
    std::erase_if(interfaces, [](const OlderInterface& record) { return !IsLanType(record.type); });
    return status;
}

/// A list with an entry for each of the older agent's LAN interfaces. `fill` adds what follows the name.
template <typename Entry>
Status GiveOlderList(Query& query, void (*fill)(const OlderInterface&, Entry&))
{
    std::vector<OlderInterface> interfaces;
    if (const Status status = ReadOlderLanInterfaces(query.server, interfaces))
        return status;
    std::vector<Entry> entries;
    for (const OlderInterface& record : interfaces) {
        Entry& entry = entries.emplace_back(record.slot, record.type);
        base::CopyText(entry.name, DescribeType(record.type).name);
        fill(record, entry);
    }
    return query.answer.GiveList(entries);
}

Status ReadInterfaces(Query& query)
{
    std::vector<VEV_LAN_IF_INFO> entries;
    if (const Status status = query.Ask(kListInterfaces, rpc::In(wire::Unused{2}, query.cursor),
                                        rpc::Out(query.nextCursor, wire::List(entries))))
        return status;
    return query.answer.GiveList(entries);
}

void FillAddress(const OlderInterface& record, VEV_LAN_IF_INFO_1& entry)
{
    std::ranges::copy(record.address, entry.address);
    entry.addressLength = record.addressLength;
}

Status ReadSummary(Query& query)
{
    std::vector<VEV_LAN_IF_SUMMARY> entries;
    if (const Status status = AskClass(query, kLanSummaryClass, wire::List(entries)))
        return status;
    return query.answer.GiveList(entries);
}

/// Where a statistics class counts the messages received; those sent come next.
size_t ReceivedCounter(uint16_t statisticsClass)
{
    switch (statisticsClass) {
    case 7:
        return 6;
    case 9:
        return 1;
    default:
        return 0;
    }
}

void FillTraffic(const OlderInterface& record, VEV_LAN_IF_SUMMARY& entry)
{
    constexpr uint16_t kClassesWithReceiveErrors[] = {1, 2, 3, 4, 6, 8, 11, 12, 14};
    constexpr uint16_t kClassesWithSendErrors[] = {1, 2, 3, 4, 6, 8, 9, 12, 14};

    const uint16_t statisticsClass = DescribeType(record.type).statisticsClass;
    VEV_NSM_TRAFFIC& traffic = entry.traffic;
    traffic.received = record.counters[ReceivedCounter(statisticsClass)];
    traffic.sent = record.counters[ReceivedCounter(statisticsClass) + 1];
    traffic.valid = record.type == kBridgeInterface ? 0 : VEV_NSM_RECEIVED_VALID | VEV_NSM_SENT_VALID;
    if (record.type == kUbNicInterface)
        return;
    if (std::ranges::count(kClassesWithReceiveErrors, statisticsClass)) {
        traffic.receiveErrors = record.counters[2];
        traffic.valid |= VEV_NSM_RECEIVE_ERRORS_VALID;
    }
    if (std::ranges::count(kClassesWithSendErrors, statisticsClass)) {
        traffic.sendErrors = record.counters[3];
        traffic.valid |= VEV_NSM_SEND_ERRORS_VALID;
    }
}

Status ReadSlot(Query& query, const VEV_LAN_SELECTOR& selector)
{
    const Mode mode = selector.kind == VEV_LAN_STATS_NAMES ? Mode::Names : Mode::Values;
    const Location location = WorkstationLocation();
    const auto request = rpc::In(selector.slot, mode, location);
    Statistics statistics;
    const bool oneInstance = query.level == VEV_NSM_LEVEL_EXTENDED && selector.instance[0] != '\0';
    if (const Status status =
            oneInstance ? query.Ask(kGetInstanceStatistics, rpc::In(request, selector.instance), rpc::Out(statistics))
                        : query.Ask(kGetSlotStatistics, request, rpc::Out(statistics)))
        return status;
    return mode == Mode::Names ? statistics.GiveNames(query.answer, kNameSize) : statistics.GiveValues(query.answer);
}

Status ReadOlderSlot(Query& query, const VEV_LAN_SELECTOR& selector)
{
    if (selector.kind == VEV_LAN_STATS_NAMES)
        return VEV_NSM_UNKNOWN_CLASS;
    std::vector<OlderInterface> interfaces;
    if (const Status status = ReadOlderLanInterfaces(query.server, interfaces))
        return status;
    std::erase_if(interfaces, [&](const OlderInterface& record) { return record.slot != selector.slot; });

    const auto isBridge = [](const OlderInterface& record) { return record.type == kBridgeInterface; };
    const auto card = std::ranges::find_if_not(interfaces, isBridge);
    if (card == interfaces.end())
        return VEV_NSM_NO_SUCH_SLOT;
    std::vector<uint32_t> counters = card->Counters();
    const auto bridge = std::ranges::find_if(interfaces, isBridge);
    if (bridge != interfaces.end() && (card->type == kTokenRingInterface || card->type == kTokenRingMcInterface))
        std::ranges::copy(bridge->Counters(), std::back_inserter(counters));
    return query.answer.GiveList(counters);
}

Status ReadLanInfo(Query& query, uint16_t infoClass)
{
    if (infoClass != VEV_LAN_INFO_INTERFACES)
        return VEV_NSM_UNKNOWN_SELECTOR;
    return ReadAtEitherLevel(query, ReadInterfaces, [](Query& older) { return GiveOlderList(older, FillAddress); });
}

Status ReadLanStatistics(Query& query, const VEV_LAN_SELECTOR& selector)
{
    switch (selector.kind) {
    case VEV_LAN_STATS_VALUES:
    case VEV_LAN_STATS_NAMES:
        return ReadAtEitherLevel(
            query, [&](Query& current) { return ReadSlot(current, selector); },
            [&](Query& older) { return ReadOlderSlot(older, selector); });
    case VEV_LAN_STATS_SUMMARY:
        return ReadAtEitherLevel(query, ReadSummary, [](Query& older) { return GiveOlderList(older, FillTraffic); });
    default:
        return VEV_NSM_UNKNOWN_CLASS;
    }
}

} // namespace
} // namespace nsm

VEV_STATUS WINAPI VevGetLanIfInfo(uint32_t* level, const VEV_NSM_SERVER* server, const uint16_t* infoClass,
                                  void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor)
{
    return nsm::RunServerQuery({level, server, infoClass, buffer, size, needed, cursor}, VEV_NSM_LEVEL_CURRENT,
                               [&](nsm::Query& query) { return nsm::ReadLanInfo(query, *infoClass); });
}

VEV_STATUS WINAPI VevGetLanIfStats(uint32_t* level, const VEV_NSM_SERVER* server, const VEV_LAN_SELECTOR* selector,
                                   void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor)
{
    return nsm::RunServerQuery({level, server, selector, buffer, size, needed, cursor}, VEV_NSM_LEVEL_EXTENDED,
                               [&](nsm::Query& query) { return nsm::ReadLanStatistics(query, *selector); });
}

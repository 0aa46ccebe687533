#include "lib/nsm/older/interface_types.h"
#include "lib/nsm/older/older_agent.h"
#include "lib/nsm/statistics_classes.h"
#include "orvex/management_interfaces.h"

namespace wire {

void Fields(auto& io, Record<VEV_SERIAL_LINE_STATS> auto& line)
{
    io(line.slot, line.line, line.assignment, line.framesReceived, line.framesSent, line.framesResent, line.crcErrors,
       line.drops, line.underruns, line.overruns, line.framingErrors);
}

void Fields(auto& io, Record<VEV_X25_STATS> auto& circuit)
{
    io(Unused{4}, circuit.slot, circuit.line, circuit.session, circuit.channel, circuit.remoteAddress, circuit.opaque,
       circuit.messagesIn, circuit.messagesOut, circuit.errorsIn, circuit.errorsOut, circuit.packetsOut,
       circuit.packetsUnacknowledged, circuit.bytesOut, circuit.bytesUnacknowledged, circuit.packetsIn, circuit.bytesIn,
       circuit.resetsIn, circuit.resetsOut);
}

void Fields(Reader& reader, Record<VEV_SERIAL_SUMMARY> auto& line)
{
    reader(line.slot, line.line, line.assignment, Unused{4}, nsm::FlaggedCounters(line.traffic));
}

} // namespace wire

namespace nsm {
namespace {

constexpr rpc::Procedure kGetLines{kCurrentAgent, 5, 75_ticks};
constexpr rpc::Procedure kGetCircuits{kCurrentAgent, 6, 75_ticks};
constexpr rpc::Procedure kGetOlderLines{kOlderAgent, 14, 75_ticks};

constexpr size_t kMostOlderLines = 36;

/// A line as the current agent sends it.
struct LineRecord {
    VEV_SERIAL_LINE_STATS line;

    void ReadFrom(wire::Reader& reader) { reader(wire::Unused{4}, line); }
};
static_assert(sizeof(LineRecord) == sizeof(VEV_SERIAL_LINE_STATS));

template <typename Entry>
Status ReadSelected(Query& query, const rpc::Procedure& procedure, const VEV_SERIAL_SELECTOR& selector)
{
    std::vector<Entry> entries;
    if (const Status status = query.Ask(procedure, rpc::In(query.cursor, selector.slot, selector.line),
                                        rpc::Out(query.nextCursor, wire::List(entries))))
        return status;
    return query.answer.GiveList(entries);
}

Status ReadSummary(Query& query)
{
    std::vector<VEV_SERIAL_SUMMARY> entries;
    if (const Status status = AskClass(query, kLineSummaryClass, wire::List(entries)))
        return status;
    return query.answer.GiveList(entries);
}

/// The older agent counts lines from 0, its callers from 1.
template <typename Entry>
void NumberLinesFromOne(std::vector<Entry>& entries)
{
    for (Entry& entry : entries)
        ++entry.line;
}

/// The older agent always sends every line.
template <typename Entry>
Status KeepSelected(std::vector<Entry>& entries, const VEV_SERIAL_SELECTOR& selector, Status noSuchLine)
{
    if (selector.slot == 0)
        return VEV_OK;
    std::erase_if(entries, [&](const Entry& entry) { return entry.slot != selector.slot; });
    if (entries.empty())
        return VEV_NSM_NO_SUCH_SLOT;
    std::erase_if(entries, [&](const Entry& entry) { return selector.line != 0 && entry.line != selector.line; });
    return entries.empty() ? noSuchLine : VEV_OK;
}

Status AskOlderLines(const VEV_PORT& server, std::vector<VEV_SERIAL_LINE_STATS>& lines)
{
    const Status status = CallAgent(server, kGetOlderLines, rpc::In(), rpc::Out(wire::List(lines, kMostOlderLines)));
    NumberLinesFromOne(lines);
    return status;
}

Status ReadOlderLines(Query& query, const VEV_SERIAL_SELECTOR& selector)
{
    std::vector<VEV_SERIAL_LINE_STATS> lines;
    if (const Status status = AskOlderLines(query.server, lines))
        return status;
    if (const Status status = KeepSelected(lines, selector, VEV_NSM_NO_SUCH_SLOT))
        return status;
    return query.answer.GiveList(lines);
}

Status ReadOlderCircuits(Query& query, const VEV_SERIAL_SELECTOR& selector)
{
    std::vector<OlderInterface> interfaces;
    if (const Status status = ReadOlderInterfaces(query.server, interfaces))
        return status;
    std::erase_if(interfaces, [](const OlderInterface& record) { return record.type != kX25Interface; });
    NumberLinesFromOne(interfaces);
    if (const Status status = KeepSelected(interfaces, selector, VEV_NSM_NO_SUCH_LINE))
        return status;

    std::vector<VEV_X25_STATS_1> entries;
    for (const OlderInterface& record : interfaces) {
        auto& entry = entries.emplace_back(VEV_X25_STATS_1{.slot = record.slot});
        std::copy_n(record.counters, std::size(entry.counters), entry.counters);
    }
    return query.answer.GiveList(entries);
}

Status ReadOlderSummary(Query& query)
{
    std::vector<VEV_SERIAL_LINE_STATS> lines;
    if (const Status status = AskOlderLines(query.server, lines))
        return status;
    std::vector<VEV_SERIAL_SUMMARY> entries;
    for (const auto& line : lines) {
        const VEV_NSM_TRAFFIC traffic{.received = line.framesReceived,
                                      .sent = line.framesSent,
                                      .valid = VEV_NSM_RECEIVED_VALID | VEV_NSM_SENT_VALID};
        entries.push_back({line.slot, line.line, line.assignment, traffic});
    }
    return query.answer.GiveList(entries);
}

Status ReadSerialStatistics(Query& query, const VEV_SERIAL_SELECTOR& selector)
{
    switch (selector.kind) {
    case VEV_SERIAL_STATS_LINES:
        return ReadAtEitherLevel(
            query, [&](Query& current) { return ReadSelected<LineRecord>(current, kGetLines, selector); },
            [&](Query& older) { return ReadOlderLines(older, selector); });
    case VEV_SERIAL_STATS_CIRCUITS:
        return ReadAtEitherLevel(
            query, [&](Query& current) { return ReadSelected<VEV_X25_STATS>(current, kGetCircuits, selector); },
            [&](Query& older) { return ReadOlderCircuits(older, selector); });
    case VEV_SERIAL_STATS_SUMMARY:
        return ReadAtEitherLevel(query, ReadSummary, ReadOlderSummary);
    default:
        return VEV_NSM_UNKNOWN_CLASS;
    }
}

} // namespace
} // namespace nsm

VEV_STATUS WINAPI VevGetSerialIfStats(uint32_t* level, const VEV_NSM_SERVER* server,
                                      const VEV_SERIAL_SELECTOR* selector, void* buffer, uint16_t size,
                                      uint16_t* needed, uint32_t* cursor)
{
    return nsm::RunServerQuery({level, server, selector, buffer, size, needed, cursor}, VEV_NSM_LEVEL_CURRENT,
                               [&](nsm::Query& query) { return nsm::ReadSerialStatistics(query, *selector); });
}

// The management agent and the protocol agent of older servers. Every lab server has them beside the current one.
#include "lab/server/management/managed_servers.h"
#include "orvex/management_interfaces.h"

namespace lab {
namespace {

constexpr uint16_t kServerService = 7;
constexpr uint16_t kAgent = 18;
constexpr uint16_t kProtocolAgent = 24;
// Sent as the status of a failed call when disks are asked for before a sample was taken.
constexpr uint16_t kNoSampleYet = 0xFFFF;

// Interface types; the negative ones stand for protocols.
constexpr int16_t kHdlc = 11;
constexpr int16_t kDialIn = 12;
constexpr int16_t kX25 = 16;
constexpr int16_t kOrvexIp = -1;
constexpr int16_t kIp = -3;
constexpr int16_t kIcmp = -4;
constexpr int16_t kArp = -5;

/// The agent's own number for the first serial line.
constexpr uint16_t kFirstLineIndex = 20;

// Writes 98 bytes: the count 12, twelve counters that go up from the given figure, and 48 zero
// bytes for the twelve places that are not kept. A first figure of 101 gives 101 to 112.
void PutCounters(Encoder& out, uint32_t first)
{
    constexpr size_t kKept = 12;
    constexpr size_t kRoom = 24;
    Figures(out.U16(kKept), first).Longs(kKept);
    out.Zeros((kRoom - kKept) * sizeof(uint32_t));
}

/// The counters of the n-th record start at 100 n + 1. A serial line keeps its slot at the end of its address.
std::vector<Bytes> InterfaceRecords(const Server& host, const ManagedServer& server)
{
    std::vector<Bytes> records;
    // Every field has a fixed width, so each record has the same 111 bytes whatever its type. The
    // number of records so far sets the first counter: the third record starts at 201.
    const auto add = [&](uint16_t type, uint16_t slot, uint16_t index, uint16_t line) {
        Encoder record;
        PutCounters(record.Raw(StationAddress(host, slot)).U8(6).U16(type).U16(index).U16(line),
                    records.size() * 100 + 1);
        records.push_back(record.Written());
    };
    for (const NetworkInterface& card : server.cards)
        add(card.type, card.slot, card.slot, 0);
    // The index goes up from 20 with each line, whatever its slot. Lines count from 1 in the
    // network file and from 0 in the record. An assignment that is neither X.25 nor HDLC counts as
    // dial-in.
    for (uint16_t index = kFirstLineIndex; const auto& [slot, line, assignment] : server.lines)
        add(assignment == VEV_LINE_X25 ? kX25 : assignment == VEV_LINE_HDLC ? kHdlc : kDialIn, slot, index++, line - 1);
    // Protocols come after the cards and lines, and have no slot or index. Their negative types
    // travel as 16 bits, so -1 is sent as 0xFFFF. The first is there on every server, the second
    // only where the network file turns TCP/IP on.
    add(kOrvexIp, 0, 0, 0);
    if (server.settings["tcpIp"].Flag())
        add(kIp, 0, 0, 0);
    return records;
}

// The page must have been made with the size of this same list, because the records are indexed
// unchecked.
void PutRecords(Encoder& out, const std::vector<Bytes>& records, const Page& page)
{
    out.U16(page.Count());
    for (size_t i = page.first; i < page.end; ++i)
        out.Raw(records[i]);
}

// Writes 1 to 8 in two bytes each, 9 in four and 10 in two.
void TellFileSystem(Call& call)
{
    Figures(call.out).Words(8).Longs(1).Words(1);
}

void TellTcpIpCounters(Call& call)
{
    call.out.U16(3);
    // The type sets the first counter, so the three groups can be told apart: IP starts at 301,
    // ICMP at 401 and ARP at 501.
    for (const int16_t type : {kIp, kIcmp, kArp})
        PutCounters(call.out.U8(0).U16(type), -type * 100 + 1);
}

/// One neighbor, on the first serial line.
void TellNeighbors(Call& call)
{
    call.out.U32(1).U16(true).U16(1).U32(call.server.network).Zeros(12).U32(1).U16(2).U8(3);
    // The type and index are those that InterfaceRecords gives to a first line that runs HDLC, so
    // a caller can match the neighbor to that interface.
    call.out.U16(kHdlc).U16(kFirstLineIndex).U16(0).U16(4);
}

void TellRoutes(Call& call)
{
    constexpr uint16_t kOrvexRoutes = 3;
    const bool orvex = call.in.U16() == kOrvexRoutes;
    call.in.U32();
    // The 120 routes take three replies, for the cursors 0, 40 and 80.
    const Page page(call.in.U32(), 120, 40);
    // The caller gets the end of the page as its next cursor, and a flag for the last page. The
    // first reply says 40, 0 and 40 rows; the third says 120, 1 and 40 rows.
    call.out.U32(page.end).U16(page.nextCursor == 0).U16(page.Count());
    for (size_t row = page.first; row < page.end; ++row) {
        Figures figures(call.out, row * 100 + 1);
        // A row takes 14 bytes in the first form and 18 in the second. Its figures start at 100
        // times the row plus 1, counted over the whole list, so row 40 starts at 4001 on whichever
        // page it comes.
        orvex ? figures.Longs(3).Words(1) : figures.Longs(2).Words(3).Longs(1);
    }
}

// The agreed protocol is ignored, as the reply has one form. ServeAgent has already written the
// protocol word when this runs.
void TellRouteGroups(Call& call, uint32_t)
{
    Figures(call.out.U32(0).U16(1)).Longs(2).Words(5);
    call.out.U16(1).Zeros(32).U16(3).U16(4).Raw("Main");
}

// Procedures of the first agent and the one of the server service take neither a protocol word nor
// a credential and are registered directly. Those of the protocol agent go through
// ManagedServers::ServeAgent, so they answer only a known user.
class OlderAgents {
public:
    explicit OlderAgents(Network& network) : m_servers(network.Service<ManagedServers>())
    {
        // The port and the interface id are the same number for this agent.
        const auto serve = [&](uint16_t procedure, Network::CallHandler handler) {
            network.Serve(kAgent, kAgent, procedure, std::move(handler));
        };
        serve(0, std::bind_front(&OlderAgents::TellLoad, this));
        serve(1, std::bind_front(&OlderAgents::TakeSample, this));
        serve(13, std::bind_front(&OlderAgents::TellDisks, this));
        serve(14, std::bind_front(&OlderAgents::TellLines, this));
        serve(15, TellTcpIpCounters);
        serve(16, std::bind_front(&OlderAgents::TellFirstInterfaces, this));
        serve(17, [](Call& call) { Figures(call.out).Longs(1).Words(8); });
        serve(18, TellFileSystem);
        serve(19, [](Call& call) { call.out.U32(1); });
        serve(20, TellNeighbors);
        serve(21, [](Call& call) { call.out.U32(call.in.U16()); });
        serve(22, TellRoutes);
        serve(26, std::bind_front(&OlderAgents::TellInterfaces, this));

        // What the current agent's identity has beyond the server's revision.
        network.Serve(kServerService, kServerService, 6,
                      [](Call& call) { Figures(call.out.Text(call.server.name)).Longs(2); });

        m_servers.ServeAgent(kProtocolAgent, 22, TellRouteGroups);
        m_servers.ServeAgent(kProtocolAgent, 23, [](Call& call, uint32_t) { Figures(call.out).Words(3); });
        m_servers.ServeAgent(kProtocolAgent, 93,
                             [](Call& call, uint32_t) { Figures(call.out.U32(0).U16(1)).Longs(2).Words(9).Longs(1); });
    }

private:
    // Opens TellDisks for this server. The note is not taken back, so one call is enough for as
    // long as the object lives.
    void TakeSample(Call& call)
    {
        m_sampled.insert(call.server.name);
        call.out.U16(0);
    }

    void TellLoad(Call& call) const
    {
        const auto loads = m_servers.Of(call).settings["loads"].Texts();
        // Each load is text in a field of 30 bytes: "1.25" is followed by 26 zeros. A load in the
        // network file must not be longer than 30 characters, since the difference is unsigned.
        // Loads that the file leaves out read "0.00".
        const auto putLoad = [&](size_t index) {
            const std::string text = index < loads.size() ? loads[index] : "0.00";
            call.out.Raw(text).Zeros(30 - text.size());
        };
        for (size_t i = 0; i < 4; ++i)
            putLoad(i);
        // Three figures stand between the fourth load and the fifth, so the loads cannot be
        // written in one loop.
        Figures(call.out).Longs(3);
        putLoad(4);
        putLoad(5);
        call.out.U16(0);
    }

    void TellDisks(Call& call) const
    {
        // Samples count for each server apart: one taken on another server does not help here.
        if (!m_sampled.contains(call.server.name))
            Fail(kNoSampleYet);
        const size_t count = m_servers.Of(call).disks.size();
        call.out.U16(count);
        // Only the number of disks comes from the network file. The figures start again at 1 for
        // every disk.
        for (size_t i = 0; i < count; ++i)
            Figures(call.out).Words(1).Longs(2).Words(2).Longs(1);
    }

    void TellLines(Call& call) const
    {
        const auto& lines = m_servers.Of(call).lines;
        call.out.U16(lines.size());
        for (const SerialLine& line : lines)
            Figures(call.out.U16(line.slot).U16(line.line - 1).U16(line.assignment)).Longs(8);
    }

    // There is no cursor in this procedure, so it gives the first 20 records at most.
    // TellInterfaces reaches the others.
    void TellFirstInterfaces(Call& call) const
    {
        const auto records = InterfaceRecords(call.server, m_servers.Of(call));
        PutRecords(call.out, records, Page(0, records.size(), 20));
    }

    void TellInterfaces(Call& call) const
    {
        const auto records = InterfaceRecords(call.server, m_servers.Of(call));
        // Nine records take three replies of 4, 4 and 1, with the next cursors 4, 8 and 0.
        const Page page(call.in.U16(), records.size(), 4);
        PutRecords(call.out.Zeros(7), records, page);
        // The cursor comes after the records here, not before them.
        call.out.U16(page.nextCursor);
    }

    ManagedServers& m_servers;
    // Names of the servers on which TakeSample was called.
    std::set<std::string> m_sampled;
};

const ServiceRegistration<OlderAgents> kRegistration;

} // namespace
} // namespace lab

// The current management agent's procedures about the server itself and its interfaces.
#include "lab/server/management/managed_servers.h"
#include "orvex/management_interfaces.h"
#include "platform/base/strings.h"

namespace lab {
namespace {

// Answers questions put to the management agent about the server, its disks, cards and lines.
// CurrentAgent's constructor ties procedure numbers to the functions above it, and its wrapper
// looks up the called server's description for each request. What the network file describes, such
// as families, is sent from there, and the remaining statistics are filled in through Figures.
// StartClass and StartLines read the common start of a request and write the start of the reply,
// so they must run before rows are written.
constexpr uint16_t kAgent = 25;
constexpr uint16_t kUnknownSetting = 7003;

void Identify(Call& call, const ManagedServer& server, uint32_t)
{
    const uint32_t revision = call.server.revision;
    call.out.Text(call.server.name).U16(0).U32(call.server.network).U32(0).U16(VEV_PROCESSOR_486).U16(0);
    call.out.Text(server.settings["platform"].Text()).U32(0).Text("").U32(revision);
    // 40201 gives 4.02 and 65135 gives 6.51: the last two digits are left out.
    call.out.Text(base::Format("%u.%02u", revision / 10000, revision / 100 % 100));
    call.out.U16(1).Text("Lab").U32(2).Text("Acme").U32(3).U32(4).U32(5);
}

void ListFamilies(Call& call, const Config& families)
{
    Figures(call.out).Longs(1).Words(1);
    // Both the families and the protocols inside each are preceded by their count, which a caller
    // needs to find where one family ends and the next begins.
    call.out.U16(families.Items().size());
    for (const Config& family : families.Items()) {
        call.out.U16(family["id"].Number()).Text(family["name"].Text()).U16(family["protocols"].Items().size());
        for (const Config& protocol : family["protocols"].Items())
            call.out.U16(protocol["id"].Number()).Text(protocol["name"].Text());
    }
}

void TellSetting(Call& call, const ManagedServer& server, const Config& families)
{
    enum {
        kKernel = 1,
        kCache,
        kFamilies,
        kProcessors
    };
    const uint16_t setting = call.in.U16();
    call.out.U16(setting);
    // Number 4 is answered just when the network file gives a processor count; otherwise it is
    // refused like an unknown number.
    if (setting == kKernel)
        Figures(call.out).Words(7).Longs(2);
    else if (setting == kCache)
        Figures(call.out).Longs(1).Words(1);
    else if (setting == kFamilies)
        ListFamilies(call, families);
    else if (setting == kProcessors && server.settings["processors"])
        call.out.U16(server.settings["processors"].Number());
    else
        Fail(kUnknownSetting);
}

/// Reads a class and a cursor, and starts a reply that is complete on one page.
uint16_t StartClass(Call& call)
{
    const uint16_t wanted = call.in.U16();
    call.in.U32();
    call.out.U32(0).U16(0).U16(wanted);
    return wanted;
}

void TellDisks(Call& call, const ManagedServer& server, uint32_t protocol)
{
    call.out.U16(server.disks.size());
    for (const Config& sent : server.disks) {
        // Protocol 1 still gets a row for each disk, but from an empty description, so name, size
        // and use are read from settings that are not there.
        const Config disk = protocol > 1 ? sent : Config();
        call.out.U32(0).U32(1).Text(disk["name"].Text()).U32(disk["size"].Number()).U16(0);
        call.out.U32(disk["used"].Number()).U16(0);
        Figures(call.out).Longs(12);
    }
}

void TellSystemStatistics(Call& call, const ManagedServer& server, uint32_t protocol)
{
    switch (StartClass(call)) {
    case VEV_SVR_STATS_OS:
        Figures(call.out).Longs(9).Words(2).Longs(26);
        break;
    case VEV_SVR_STATS_FILE_SYSTEM:
        Figures(call.out).Longs(1).Words(4).Longs(1).Words(3);
        break;
    case VEV_SVR_STATS_DISKS:
        return TellDisks(call, server, protocol);
    default:
        Fail(VEV_NSM_UNKNOWN_CLASS);
    }
}

void TellNetworkSummary(Call& call, const ManagedServer& server, uint32_t)
{
    // The numbers are 1, 3 and 4; class 2 has no case and is refused.
    enum {
        kResources = 1,
        kLines = 3,
        kCards
    };
    switch (StartClass(call)) {
    case kResources:
        Figures(call.out).Longs(1).Words(6).Longs(1);
        break;
    case kLines:
        call.out.U16(server.lines.size());
        for (const SerialLine& line : server.lines)
            Figures(call.out.U16(line.slot).U16(line.line).U16(line.assignment).U32(0)).Traffic();
        break;
    case kCards:
        call.out.U16(server.cards.size());
        for (const NetworkInterface& card : server.cards)
            Figures(call.out.U16(card.slot).U16(card.type).Text(card.name)).Traffic();
        break;
    default:
        Fail(VEV_NSM_UNKNOWN_CLASS);
    }
}

void TellCounters(Call& call, const ManagedServer&, uint32_t)
{
    constexpr size_t kRows = 2;
    call.out.U32(0).U16(0).U16(call.in.U16()).U16(kRows);
    // The sum is 2 * 8 + 90 = 106 figures, whichever class was asked for.
    Figures(call.out).Longs(kRows * 8 + 44 + 22 + 24);
}

/// Reads a cursor, a slot and a line, and starts the reply for the lines that they select.
std::vector<SerialLine> StartLines(Call& call, const ManagedServer& server, bool onlyX25)
{
    call.in.U32();
    const uint16_t slot = call.in.U16();
    const uint16_t number = call.in.U16();
    std::vector<SerialLine> lines = server.lines;
    std::erase_if(lines, [&](const SerialLine& line) {
        return (slot && line.slot != slot) || (number && line.line != number) ||
               (onlyX25 && line.assignment != VEV_LINE_X25);
    });
    // Refusal needs a slot that was named and left nothing; with slot 0 an empty result is a
    // normal reply with a count of 0.
    if (slot && lines.empty())
        Fail(VEV_NSM_NO_SUCH_SLOT);
    call.out.U32(0).U16(lines.size());
    return lines;
}

void TellLines(Call& call, const ManagedServer& server, uint32_t)
{
    // The range is evaluated once, so the header and the count go out before the first row.
    for (const SerialLine& line : StartLines(call, server, false))
        Figures(call.out.U32(0).U16(line.slot).U16(line.line).U16(line.assignment)).Longs(8);
}

void TellCircuits(Call& call, const ManagedServer& server, uint32_t)
{
    // One row for each line keeps the circuits equal to the count that StartLines wrote.
    for (const SerialLine& line : StartLines(call, server, true))
        Figures(call.out.U32(0).U16(line.slot).U16(line.line).U16(1).U16(1).Raw("31106170012345").Zeros(4)).Longs(12);
}

void ListCards(Call& call, const ManagedServer& server, uint32_t)
{
    call.out.U32(0).U16(server.cards.size());
    for (const NetworkInterface& card : server.cards) {
        const Bytes address = StationAddress(call.server, card.slot);
        call.out.U16(card.slot).U16(card.type).U16(1).Text(card.name).Text("lan").Zeros(6);
        // The length comes after the address, not before it.
        call.out.Raw(address).U8(address.size());
    }
}

struct CurrentAgent {
    explicit CurrentAgent(Network& network)
    {
        ManagedServers& servers = network.Service<ManagedServers>();
        const auto serve = [&](uint16_t procedure, auto answer) {
            servers.ServeAgent(kAgent, procedure, [&servers, answer](Call& call, uint32_t protocol) {
                answer(call, servers.Of(call), protocol);
            });
        };
        const Config families = network.Section("management")["families"];
        serve(0, Identify);
        // TellSetting needs the families as well, and the lambda keeps its own copy, since the
        // local one ends with the constructor.
        serve(1,
              [families](Call& call, const ManagedServer& server, uint32_t) { TellSetting(call, server, families); });
        serve(4, TellSystemStatistics);
        serve(5, TellLines);
        serve(6, TellCircuits);
        serve(7, ListCards);
        serve(11, TellNetworkSummary);
        serve(26, TellCounters);
    }
};

const ServiceRegistration<CurrentAgent> kRegistration;

} // namespace
} // namespace lab

/*
 * Builds a record for each server from the network file and gives the management agents what they
 * share: a credential check, counting figures, paging and counted blocks. Agents register through
 * ServeAgent, which settles the protocol and checks the user before the agent's own handler runs.
 * The helpers below it keep no state beyond the object they are called on.
 */
#include "lab/server/management/managed_servers.h"

#include "lab/server/credentials.h"
#include "orvex/status.h"

#include <algorithm>

namespace lab {
namespace {

const ServiceRegistration<ManagedServers> kRegistration;

} // namespace

ManagedServers::ManagedServers(Network& network) : m_network(network)
{
    for (const Server& server : network.Servers()) {
        const Config settings = network.Section("management")["servers"][server.name];
        ManagedServer& managed = m_servers[server.name] = {settings, settings["protocol"].Number(2)};
        managed.disks = network.Section("serverService")["servers"][server.name]["disks"].Items();
        for (const Config& card : settings["cards"].Items())
            managed.cards.emplace_back(card["slot"].Number(), card["type"].Number(), card["name"].Text());
        for (const Config& line : settings["lines"].Items())
            managed.lines.emplace_back(line["slot"].Number(), line["line"].Number(), line["assignment"].Number());
    }
}

void ManagedServers::ServeAgent(uint16_t agent, uint16_t procedure, AgentHandler handler)
{
    m_network.Serve(agent, agent, procedure, [this, handler](Call& call) {
        // A caller that speaks 5 and a server that speaks 3 go on with 3. The word has to be read
        // before the credential, which follows it.
        const uint32_t protocol = std::min(call.in.U32(), Of(call).protocol);
        ReadUser(call);
        call.out.U32(protocol);
        handler(call, protocol);
    });
}

// Takes the credential from the input even when the caller has no use for the name.
const std::string& ManagedServers::ReadUser(Call& call)
{
    const std::string* user = m_network.Service<Credentials>().UserOf(call.in.Nonce());
    if (!user)
        Fail(VEV_NOT_LOGGED_IN);
    return *user;
}

// Each figure is one higher than the last, whatever its width: Words(2).Longs(1) writes 1 and 2 in
// two bytes each, then 3 in four.
Figures& Figures::Words(size_t count)
{
    while (count-- > 0)
        m_out.U16(m_next++);
    return *this;
}

Figures& Figures::Longs(size_t count)
{
    while (count-- > 0)
        m_out.U32(m_next++);
    return *this;
}

// From a fresh object this writes 1 1, 2 1, 3 1, 4 0.
Figures& Figures::Traffic()
{
    for (const bool kept : {true, true, true, false})
        m_out.U32(m_next++).U16(kept);
    return *this;
}

Bytes StationAddress(const Server& server, uint16_t slot)
{
    return Encoder().U8(2).U32(server.network).U8(slot).Written();
}

// A cursor of 100 with 120 items and 40 a page gives items 100 to 119 and the next cursor 0. A
// cursor past the end gives an empty page. Each member is computed from the one before, so their
// order of declaration in the class must stay.
Page::Page(uint32_t cursor, size_t total, size_t most)
    : first(std::min<size_t>(cursor, total)), end(std::min(first + most, total)), nextCursor(end < total ? end : 0)
{
}

// Unlike Encoder::Text, adds no pad byte after an odd length.
void PutBlock(Encoder& out, std::span<const uint8_t> bytes)
{
    out.U16(bytes.size()).Raw(bytes);
}

} // namespace lab

/*
 * Runs the lab's servers: takes each frame from the workstation, finds the server it is for and
 * sends back a reply, a failure or word that none will come. Services start with the network and
 * register their procedures, datagram handlers and advertised ports. Deliver offers a frame to the
 * datagram handlers first; a frame that none takes is read as a search if it was broadcast and as
 * a call otherwise. Calls pass through Faults, which can drop, change or delay the answer, and
 * Perform runs the handler between.
 */
#include "lab/server/network.h"

#include "lab/server/faults.h"
#include "lab/shared/workstation.h"
#include "orvex/rpc.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <stdexcept>

namespace lab {
namespace {

/// Services hold references to servers, which must not move when one is added.
constexpr size_t kMostServers = 32;

// The list is built on first use, so it is ready for registrations that run before main, in
// whatever order the files are initialized.
std::vector<void (*)(Network&)>& RegisteredServices()
{
    static std::vector<void (*)(Network&)> services;
    return services;
}

Bytes RefusalReply(const Refusal& refusal)
{
    return Encoder().U16(refusal.replyType).U16(0).U16(refusal.status).Written();
}

} // namespace

void RegisterService(void (*start)(Network&))
{
    RegisteredServices().push_back(start);
}

uint32_t ToNumber(const std::string& word)
{
    if (const auto number = base::ParseUnsigned(word))
        return *number;
    throw std::invalid_argument("not a number: " + word);
}

// Servers must be complete before the services start, because Serve and Advertise open ports on
// the servers that are there at that moment.
Network::Network(Config file, Transmit transmit) : m_file(file), m_transmit(std::move(transmit))
{
    m_servers.reserve(kMostServers);
    for (const Config& server : Section("servers").Items())
        m_servers.push_back({server["name"].Text(), server["network"].Number(), server["revision"].Number()});
    // Checked here because AddServer takes its numbers from the last server.
    if (m_servers.empty())
        throw std::runtime_error("the network has no servers");
    for (const auto start : RegisteredServices())
        start(*this);
}

// Releases the services last to first, so a service that holds references to those added before it
// ends while they still exist. A vector alone does not promise that order.
Network::~Network()
{
    while (!m_startOrder.empty())
        m_startOrder.pop_back();
}

void Network::AddService(const void* type, std::shared_ptr<void> service)
{
    // The plain pointer is for lookup by type; the list of the start order holds the ownership.
    m_services[type] = service.get();
    m_startOrder.push_back(std::move(service));
}

Server* Network::FindServer(uint32_t network)
{
    const auto found = std::ranges::find(m_servers, network, &Server::network);
    // The pointer stays valid when a server is added, since the list does not grow past the room
    // reserved for it.
    return found == m_servers.end() ? nullptr : &*found;
}

Server* Network::FindServer(std::string_view name)
{
    const auto found =
        std::ranges::find_if(m_servers, [&](const Server& s) { return base::EqualsNoCase(s.name, name); });
    return found == m_servers.end() ? nullptr : &*found;
}

// For names that must exist, such as those in commands: throws where FindServer returns null.
Server& Network::ServerNamed(std::string_view name)
{
    if (Server* server = FindServer(name))
        return *server;
    throw std::invalid_argument("no server named " + std::string(name));
}

Server& Network::AddServer(const std::string& name)
{
    // A full list is refused because growing it would move the servers. Names that differ only in
    // case count as the same.
    if (FindServer(name) || m_servers.size() == m_servers.capacity())
        throw std::invalid_argument("cannot add the server " + name);
    // The new server gets the network number after the last one's and the same revision: after
    // network 7 comes 8.
    return m_servers.emplace_back(Server{name, m_servers.back().network + 1, m_servers.back().revision});
}

void Network::Serve(uint16_t port, uint16_t interfaceId, uint16_t procedure, CallHandler handler)
{
    // The status interface is filed under 0, which is what AnswerCall must find in the upper half
    // of the interface word. Serving the same key again replaces the handler.
    m_procedures[{port, interfaceId == VEV_RPC_STATUS_INTERFACE ? 0 : interfaceId, procedure}] = std::move(handler);
    for (const Server& server : m_servers) {
        // A handler for any port opens none. It answers on ports that others have opened.
        if (port != kAnyPort)
            OpenPort(server, port);
    }
}

void Network::OnDatagram(uint16_t port, DatagramHandler handler)
{
    m_datagramHandlers.emplace(port, std::move(handler));
}

void Network::Advertise(const Server& server, uint16_t type, uint16_t port)
{
    OpenPort(server, port);
    // The key is an address with the service type in place of the port, so that AnswerSearch can
    // look up a server and a type together.
    m_advertised.emplace(server.AddressOf(type), port);
}

void Network::Advertise(uint16_t type)
{
    for (const Server& server : m_servers)
        Advertise(server, type, type);
}

void Network::Send(const Address& from, const Address& to, std::span<const uint8_t> data, uint32_t kind)
{
    m_transmit({.kind = kind, .source = from, .destination = to}, data);
}

std::string Network::RunCommand(const Words& words)
{
    const auto command = m_commands.find(words.at(0));
    if (command == m_commands.end())
        throw std::invalid_argument("no such command: " + words[0]);
    // The handler gets the words after the command's name, so its first argument is word 0.
    return command->second({words.begin() + 1, words.end()});
}

void Network::Deliver(const FrameHeader& header, std::span<const uint8_t> data)
{
    const Address& to = header.destination;
    Server* server = to.subnetwork == kServerSubnetwork ? FindServer(to.network) : nullptr;
    try {
        // Must be tested before the server, since a broadcast address need not belong to one.
        if (to.network == kBroadcastNetwork)
            Broadcast(header, data);
        else if (!server)
            TellSender(header, FrameType::Failure, VEV_UNREACHABLE);
        else if (!server->up)
            TellSender(header, FrameType::Silence);
        else if (!OfferDatagram(*server, header, data))
            AnswerCall(*server, header, Decoder(data));
    } catch (const Refusal&) {
        // Reached when a message ends inside the header of a call or search. Refusals from a
        // procedure are turned into replies by Perform and do not come this far.
        TellSender(header, FrameType::Silence);
    }
}

bool Network::OfferDatagram(Server& server, const FrameHeader& header, std::span<const uint8_t> data)
{
    const uint16_t port = header.destination.port;
    const Datagram datagram{server, port, header.source, header.kind, header.destination.network == kBroadcastNetwork,
                            data};
    return std::ranges::any_of(m_datagramHandlers, [&](const auto& entry) {
        // A handler for its own port gets the datagram even if the port is not open; one for any
        // port only where it is. The first that returns true takes it, and later ones do not see
        // it.
        return (entry.first == port || (entry.first == kAnyPort && IsOpen(server, port))) && entry.second(datagram);
    });
}

void Network::Broadcast(const FrameHeader& header, std::span<const uint8_t> data)
{
    for (Server& server : m_servers) {
        // Each server that is up gets the datagram for itself, and only what its handlers leave is
        // treated as a search.
        if (server.up && !OfferDatagram(server, header, data))
            AnswerSearch(server, header, Decoder(data));
    }
    // A program of the workstation that listens on this port may still answer.
    if (FindWorkstation()->ports[header.destination.port].process == 0)
        TellSender(header, FrameType::Silence);
}

void Network::AnswerSearch(const Server& server, const FrameHeader& header, Decoder query)
{
    constexpr uint16_t kAnswer = 5;
    const uint16_t kind = query.U16();
    query.Raw(8);
    const uint32_t lowest = query.U32();
    const uint32_t highest = query.U32();
    // With a range of 3 to 4 a server of revision 5 stays quiet. Other kinds of query get no
    // answer either.
    if ((kind != VEV_QUERY_USUAL && kind != VEV_QUERY_PATIENT) || server.revision < lowest || server.revision > highest)
        return;
    // The port of the broadcast carries the type that is sought, not a real port.
    for (auto [entry, end] = m_advertised.equal_range(server.AddressOf(header.destination.port)); entry != end;
         ++entry) {
        // The answer names the port where the service listens and is sent from it, and is held
        // back if that port is not open.
        const Address service = server.AddressOf(entry->second);
        Encoder answer;
        answer.U16(kAnswer).U16(3).U16(server.revision).Port(service.Record()).U32(server.revision);
        if (IsOpen(server, service.port))
            Send(service, header.source, answer.Written());
    }
}

void Network::AnswerCall(Server& server, const FrameHeader& header, Decoder message)
{
    if (!IsOpen(server, header.destination.port))
        return TellSender(header, FrameType::Failure, VEV_NO_SUCH_PORT);
    if (message.U32() != VEV_RPC_CALL)
        return TellSender(header, FrameType::Silence);
    // Only the upper half of the word is the interface: 0x002B0000 gives 43.
    const uint16_t interfaceId = message.U32() >> 16;
    const uint16_t version = message.U16();
    const uint16_t procedure = message.U16();
    // The decoder has passed the header by now, so the handler starts at its own first field.
    Call call{server, header.destination.port, header.source, interfaceId, version, procedure, message};

    // A reply held back earlier goes out before this call is answered. It is cleared before it is
    // sent, so it cannot go out twice.
    if (const auto send = std::exchange(m_sendLateReply, nullptr))
        send();
    Faults& faults = Service<Faults>();
    const Fault fault = faults.Receive(call);
    // These two faults return before Perform, so the procedure does not run and changes nothing.
    if (fault.kind == FaultKind::Ignore)
        return TellSender(header, FrameType::Silence);
    if (fault.kind == FaultKind::Transport)
        return TellSender(header, FrameType::Failure, fault.value);
    // Sessions are forgotten before the procedure runs, so this same call already finds its
    // session gone.
    if (fault.kind == FaultKind::LoseSession)
        std::ranges::for_each(m_sessionKeepers, [](const auto& forget) { forget(); });

    // A Fail fault takes the place of the procedure, which is not run.
    Bytes reply = fault.kind == FaultKind::Fail ? RefusalReply({VEV_RPC_ERROR, static_cast<uint16_t>(fault.value)})
                                                : Perform(call);
    // When the call is marked as not answered, nothing is sent from here, not even word of
    // silence.
    if (!call.answered)
        return;
    faults.Answer(fault, reply);
    if (fault.kind == FaultKind::Forge) {
        // The forged bytes go out ahead of the real reply, from the same port on the next network
        // number.
        Address stranger = header.destination;
        ++stranger.network;
        Send(stranger, header.source, fault.bytes);
    }
    if (fault.kind != FaultKind::Late)
        return Send(header.destination, header.source, reply);
    // The header and reply are copied because they are gone when the next call sends them. Until
    // then the sender is told that no answer came.
    m_sendLateReply = [this, header, reply] { Send(header.destination, header.source, reply); };
    TellSender(header, FrameType::Silence);
}

Bytes Network::Perform(Call& call)
{
    // A handler for the exact port goes before one for any port, so a service can replace a common
    // procedure on its own port.
    auto handler = m_procedures.find({call.port, call.interfaceId, call.procedure});
    if (handler == m_procedures.end())
        handler = m_procedures.find({kAnyPort, call.interfaceId, call.procedure});
    if (handler == m_procedures.end())
        return RefusalReply({VEV_RPC_REJECTION, VEV_NO_SUCH_PROCEDURE});
    try {
        handler->second(call);
        return Encoder().U16(VEV_RPC_RESULT).U16(0).Raw(call.out.Written()).Written();
    } catch (const Refusal& refusal) {
        // What the handler wrote before it failed is dropped, so a handler may fail at any point.
        return RefusalReply(refusal);
    }
}

void Network::TellSender(const FrameHeader& about, FrameType type, uint16_t status)
{
    // The addresses are swapped, so the notice seems to come from where the frame was sent.
    // Sequence and kind are repeated to tie it to that frame.
    m_transmit({type, status, about.sequence, about.kind, about.destination, about.source}, {});
}

} // namespace lab

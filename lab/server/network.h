// The lab's servers and what their services answer.
//
// A service is a class with a constructor that takes the Network, reads its section of the network file and says what
// it serves. One line in its source file has it started:
//
//     const ServiceRegistration<Clock> kRegistration;
//
//     Clock::Clock(Network& network)
//     {
//         network.Serve(kClockPort, kClockInterface, kGetTime, [this](Call& call) { call.out.U32(Now()); });
//     }
//
// A reset destroys the Network with its services and builds them again. Only one handler runs at a time.
#pragma once

#include "lab/server/config.h"
#include "lab/server/message.h"

#include <functional>
#include <map>
#include <memory>
#include <set>

namespace lab {

struct Server {
    std::string name;
    uint32_t network = 0;
    uint32_t revision = 0;
    bool up = true;

    Address AddressOf(uint16_t port) const { return {network, kServerSubnetwork, port}; }
};

struct Call {
    Server& server;
    uint16_t port;
    Address sender;
    uint16_t interfaceId;
    uint16_t version;
    uint16_t procedure;
    Decoder in;
    /// The fields of the result.
    Encoder out;
    /// False for a procedure that sends no reply.
    bool answered = true;
};

struct Datagram {
    Server& server;
    uint16_t port;
    Address sender;
    uint32_t kind;
    bool isBroadcast;
    std::span<const uint8_t> data;
};

/// In place of a port: every port that is open.
constexpr uint16_t kAnyPort = 0;

class Network {
public:
    using CallHandler = std::function<void(Call&)>;
    /// Returns whether the datagram was its business; if not, it is treated as a call or a search.
    using DatagramHandler = std::function<bool(const Datagram&)>;
    using Words = std::vector<std::string>;
    /// Gets the words after the command's name. An exception's text goes back to the test as the failure.
    using CommandHandler = std::function<std::string(const Words&)>;
    using Transmit = std::function<void(const FrameHeader&, std::span<const uint8_t>)>;

    Network(Config file, Transmit transmit);
    Network(const Network&) = delete;
    Network& operator=(const Network&) = delete;
    ~Network();

    /// A top-level value of the network file.
    Config Section(const std::string& key) const { return m_file[key]; }

    std::span<Server> Servers() { return m_servers; }
    Server* FindServer(uint32_t network);
    Server* FindServer(std::string_view name);
    /// Throws when there is none.
    Server& ServerNamed(std::string_view name);
    /// Like the last one, but with every port closed.
    Server& AddServer(const std::string& name);

    /// Another service, started now if it has not been yet.
    template <typename T>
    T& Service()
    {
        // Its address stands for the type. Every request comes by here, and type_index would compare names.
        static char key;
        if (!m_services.contains(&key))
            AddService(&key, std::make_shared<T>(*this));
        return *static_cast<T*>(m_services.at(&key));
    }

    /// Answers a procedure, and opens the port on every server. A call to a closed port ends with status 157, one for
    /// a procedure that nobody serves there with 101.
    void Serve(uint16_t port, uint16_t interfaceId, uint16_t procedure, CallHandler handler);
    void OnDatagram(uint16_t port, DatagramHandler handler);
    void OpenPort(const Server& server, uint16_t port) { m_openPorts.insert(server.AddressOf(port)); }
    void ClosePort(const Server& server, uint16_t port) { m_openPorts.erase(server.AddressOf(port)); }
    bool IsOpen(const Server& server, uint16_t port) const { return m_openPorts.contains(server.AddressOf(port)); }

    /// Has searches for a service type answered from a port, with the server's revision, while that port is open.
    void Advertise(const Server& server, uint16_t type, uint16_t port);
    /// The same on every server, from the type's well-known port.
    void Advertise(uint16_t type);

    /// Sends a datagram from a server's port to a port of the workstation.
    void Send(const Address& from, const Address& to, std::span<const uint8_t> data, uint32_t kind = 1);

    /// A command for tests, named "service.verb".
    void OnCommand(const std::string& name, CommandHandler handler) { m_commands[name] = std::move(handler); }
    /// What a service does when a test has the next call lose its session: forget the open ones.
    void OnSessionLoss(std::function<void()> forget) { m_sessionKeepers.push_back(std::move(forget)); }

    void Deliver(const FrameHeader& header, std::span<const uint8_t> data);
    std::string RunCommand(const Words& words);

private:
    void AddService(const void* type, std::shared_ptr<void> service);
    bool OfferDatagram(Server& server, const FrameHeader& header, std::span<const uint8_t> data);
    void Broadcast(const FrameHeader& header, std::span<const uint8_t> data);
    void AnswerSearch(const Server& server, const FrameHeader& header, Decoder query);
    void AnswerCall(Server& server, const FrameHeader& header, Decoder message);
    Bytes Perform(Call& call);
    void TellSender(const FrameHeader& about, FrameType type, uint16_t status = 0);

    Config m_file;
    Transmit m_transmit;
    std::function<void()> m_sendLateReply;
    std::vector<Server> m_servers;
    std::set<Address> m_openPorts;
    /// The answering port, by the address that searches name.
    std::multimap<Address, uint16_t> m_advertised;
    std::map<std::tuple<uint16_t, uint16_t, uint16_t>, CallHandler> m_procedures;
    std::multimap<uint16_t, DatagramHandler> m_datagramHandlers;
    std::map<std::string, CommandHandler> m_commands;
    std::vector<std::function<void()>> m_sessionKeepers;
    std::map<const void*, void*> m_services;
    std::vector<std::shared_ptr<void>> m_startOrder;
};

/// A command's word as a number; throws when it is none.
uint32_t ToNumber(const std::string& word);

void RegisterService(void (*start)(Network&));

template <typename T>
struct ServiceRegistration {
    ServiceRegistration()
    {
        RegisterService([](Network& network) { network.Service<T>(); });
    }
};

} // namespace lab

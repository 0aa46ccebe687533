// What the management agents know about their servers: the section "management" of the network file.
#pragma once

#include "lab/server/network.h"

namespace lab {

struct NetworkInterface {
    uint16_t slot;
    uint16_t type;
    std::string name;
};

struct SerialLine {
    uint16_t slot;
    uint16_t line; ///< from 1
    uint16_t assignment;
};

struct ManagedServer {
    Config settings;
    /// The highest protocol word that the current agent speaks.
    uint32_t protocol;
    std::vector<NetworkInterface> cards;
    std::vector<SerialLine> lines;
    /// Those that the server service reports.
    std::vector<Config> disks;
};

class ManagedServers {
public:
    using AgentHandler = std::function<void(Call&, uint32_t protocol)>;

    explicit ManagedServers(Network& network);

    const ManagedServer& Of(const Call& call) const { return m_servers.at(call.server.name); }

    /// Serves a procedure whose request starts with a protocol word and a credential, which is checked, and whose
    /// reply starts with the word that both sides speak. The port number is the interface id.
    void ServeAgent(uint16_t agent, uint16_t procedure, AgentHandler handler);

    /// Reads a credential and returns its user; fails the call when there is none.
    const std::string& ReadUser(Call& call);

private:
    Network& m_network;
    std::map<std::string, ManagedServer> m_servers;
};

/// The lab measures nothing. Its figures count up through a record, so that a test can tell where each one went.
class Figures {
public:
    explicit Figures(Encoder& out, uint32_t first = 1) : m_out(out), m_next(first) {}

    Figures& Words(size_t count);
    Figures& Longs(size_t count);
    /// Four counters, each with a word that says whether it is kept. The last is not.
    Figures& Traffic();

private:
    Encoder& m_out;
    uint32_t m_next;
};

/// A station address that is unique in the lab.
Bytes StationAddress(const Server& server, uint16_t slot);

/// The part of a list that one reply carries.
struct Page {
    Page(uint32_t cursor, size_t total, size_t most);

    size_t first;
    size_t end;
    /// 0 after the last page.
    uint32_t nextCursor;

    uint16_t Count() const { return end - first; }
};

/// A length and the bytes.
void PutBlock(Encoder& out, std::span<const uint8_t> bytes);

} // namespace lab

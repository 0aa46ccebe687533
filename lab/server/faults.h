// The calls that the servers have received, and the faults that tests have ordered for coming ones.
#pragma once

#include "lab/server/network.h"

#include <deque>

namespace lab {

enum class FaultKind {
    None,
    Fail,        ///< an error reply with the status `value`; the procedure does not run
    Transport,   ///< the network reports the status `value`; likewise
    Ignore,      ///< no answer; likewise
    Late,        ///< the reply goes out only when the next call arrives
    LoseSession, ///< the services forget their sessions first
    Cut,         ///< the reply has at most `value` bytes
    Shorten,     ///< the reply lacks its last `value` bytes
    Garble,      ///< some of the reply's fields are changed, by the seed `value`
    Replace,     ///< the reply is `bytes`
    Forge,       ///< `bytes` arrive first, as another machine's reply
};

struct Fault {
    FaultKind kind = FaultKind::None;
    uint32_t value = 0;
    Bytes bytes;
};

class Faults {
public:
    explicit Faults(Network& network);

    /// Notes a call and says what is to go wrong with it.
    Fault Receive(const Call& call);
    /// Notes the reply to the latest call and damages it as ordered.
    void Answer(const Fault& fault, Bytes& reply);

private:
    struct Order {
        uint16_t interfaceId;
        uint16_t procedure;
        uint32_t skip;
        uint32_t times;
        Fault fault;
    };

    struct Received {
        std::string server;
        uint16_t port;
        uint16_t interfaceId;
        uint16_t version;
        uint16_t procedure;
        Bytes body;
        size_t replyLength = 0;
    };

    void AddOrder(const Network::Words& words);
    std::string ListReceived() const;

    std::vector<Order> m_orders;
    std::deque<Received> m_received;
};

} // namespace lab

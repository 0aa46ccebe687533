// The procedures of the older agent that several calls use. Its requests carry neither protocol word nor nonce.
#pragma once

#include "lib/nsm/agents.h"

namespace nsm {

struct OlderResources {
    uint32_t total;
    uint16_t first;
    uint16_t bufferUse;
    uint16_t sppCounters[3];
    uint16_t sixth;
    uint16_t seventh;
    uint16_t eighth;
};

Status ReadOlderResources(const VEV_PORT& server, OlderResources& resources);

struct OlderFileSystem {
    VEV_SVR_CACHE_INFO cache;
    VEV_SVR_FS_STATS statistics;
};

Status ReadOlderFileSystem(const VEV_PORT& server, OlderFileSystem& fileSystem);

/// An interface, or one of the pseudo-interfaces through which the agent reports a protocol's counters.
struct OlderInterface {
    uint8_t address[6];
    uint8_t addressLength;
    int16_t type;
    uint16_t slot;
    uint16_t line;
    uint16_t counterCount;
    uint32_t counters[24];

    std::vector<uint32_t> Counters() const { return {counters, counters + counterCount}; }
    void ReadFrom(wire::Reader& reader);
};

/// Every interface of the server. That of a serial line has the agent's own number for it in its first address byte.
Status ReadOlderInterfaces(const VEV_PORT& server, std::vector<OlderInterface>& interfaces);
/// The pseudo-interfaces of TCP/IP, which have only a type and counters.
Status ReadOlderTcpIpCounters(const VEV_PORT& server, std::vector<OlderInterface>& interfaces);

} // namespace nsm

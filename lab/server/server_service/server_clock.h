// The servers' clocks. Each runs with the host's until it is set; all are in the network file's time zone.
#pragma once

#include "lab/server/network.h"

#include <ctime>

namespace lab {

class ServerClock {
public:
    explicit ServerClock(Network& network);

    uint32_t Now(const Server& server) const;
    /// A raw time in the servers' zone, by a format of strftime.
    std::string Spell(uint32_t raw, const char* format) const;

private:
    std::tm Local(uint32_t raw) const;
    void SendTime(Call& call, uint32_t raw) const;
    std::string Expand(std::string text, uint32_t raw) const;

    std::string m_zoneName;
    uint32_t m_minutesWest;
    std::map<const Server*, uint32_t> m_offsets;
};

} // namespace lab

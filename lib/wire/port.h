// The fields of a VEV_PORT as plain values. Free of windows.h.
#pragma once

#include "orvex/types.h"

#include <cstring>

inline bool operator==(const VEV_PORT& left, const VEV_PORT& right)
{
    return std::memcmp(left.bytes, right.bytes, sizeof left.bytes) == 0;
}

namespace wire {

constexpr VEV_PORT kNullPort{{255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255}};
constexpr uint32_t kEveryNetwork = 0xFFFFFFFF;
constexpr uint16_t kEverySubnetwork = 0xFFFF;
/// The subnetwork number of a server itself.
constexpr uint16_t kServerSubnetwork = 1;
/// The bits of a port number that count.
constexpr uint16_t kPortNumberMask = 0x1FF;

struct Address {
    uint16_t family = VEV_FAMILY_NATIVE;
    uint32_t network = 0;
    uint16_t subnetwork = 0;
    uint16_t number = 0;
    uint8_t firstExtra = 0;
    uint8_t secondExtra = 0;
    uint32_t extraWord = 0;
};

Address AddressOf(const VEV_PORT& port);
VEV_PORT PortAt(const Address& address);

/// Servers write "no port" as one that starts with the characters "000000". This makes it the null port.
VEV_PORT NullIfBlank(const VEV_PORT& port);
/// The port with this number on the server of this network.
VEV_PORT ServerPort(uint32_t network, uint16_t number);
/// Another port of the same machine.
VEV_PORT WithNumber(const VEV_PORT& port, uint16_t number);

bool IsSameMachine(const VEV_PORT& left, const VEV_PORT& right);
bool IsBroadcast(const VEV_PORT& port);
/// Whether a datagram from `sender` can answer a request to `called`. Only the machine that was called can, but a
/// broadcast is for every machine to answer, and IP ports name theirs in another way.
bool CanAnswer(const VEV_PORT& sender, const VEV_PORT& called);

} // namespace wire

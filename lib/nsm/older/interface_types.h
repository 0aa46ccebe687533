// The older agent reports an interface by its type alone; the names and the order of the counters are known here.
#pragma once

#include <cstdint>

namespace nsm {

constexpr int16_t kUbNicInterface = 4;
constexpr int16_t kHdlcInterface = 11;
constexpr int16_t kDialInInterface = 12;
constexpr int16_t kTokenRingInterface = 15;
constexpr int16_t kX25Interface = 16;
constexpr int16_t kTokenRingMcInterface = 40;
constexpr int16_t kBridgeInterface = 43;
constexpr int16_t kServerToServerInterface = 303;

// Pseudo-interfaces
constexpr int16_t kOrvexIpCounters = -1;
constexpr int16_t kTcpIpMarker = -2;
constexpr int16_t kIpCounters = -3;
constexpr int16_t kIcmpCounters = -4;
constexpr int16_t kArpCounters = -5;

struct InterfaceType {
    int16_t type;
    const char* name;
    /// Interfaces of one class keep the same counters in the same order.
    uint16_t statisticsClass;
};

const InterfaceType& DescribeType(int16_t type);
bool IsSerialType(int16_t type);
bool IsLanType(int16_t type);

} // namespace nsm

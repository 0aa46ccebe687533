// The sockets that the helper serves. Setup writes the same table into the registry.
#pragma once

#include <cstdint>

namespace socket_helper {

constexpr int32_t kFamily = 21;
constexpr int32_t kAddressSize = 16;

// Socket types
constexpr int32_t kStream = 1;
constexpr int32_t kDatagram = 2;
constexpr int32_t kSequenced = 5;

// Protocols
constexpr int32_t kUsualProtocol = 0;
constexpr int32_t kDatagramProtocol = 1;
constexpr int32_t kReliableDatagramProtocol = 2;
constexpr int32_t kConnectionProtocol = 3;

struct SocketKind {
    int32_t family;
    int32_t type;
    int32_t protocol;

    bool operator==(const SocketKind&) const = default;
};

constexpr struct {
    uint32_t rows = 7;
    uint32_t columns = 3;
    SocketKind sockets[7] = {
        {kFamily, kSequenced, kUsualProtocol},
        {kFamily, kStream, kUsualProtocol},
        {kFamily, kDatagram, kUsualProtocol},
        {kFamily, kDatagram, kDatagramProtocol},
        {kFamily, kDatagram, kReliableDatagramProtocol},
        {kFamily, kSequenced, kConnectionProtocol},
        {kFamily, kStream, kConnectionProtocol},
    };
} kMapping;

} // namespace socket_helper

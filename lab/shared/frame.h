// The lab's network is UDP on the loopback address. Each native datagram travels behind one of these headers.
#pragma once

#include "orvex/types.h"

namespace lab {

constexpr uint16_t kPortCount = 512;
constexpr uint32_t kBroadcastNetwork = 0xFFFFFFFF;
constexpr uint16_t kServerSubnetwork = 1;

/// A native port.
struct Address {
    uint32_t network = 0;
    uint16_t subnetwork = 0;
    uint16_t port = 0;

    static Address From(const VEV_PORT& record);
    VEV_PORT Record() const;

    bool IsSameMachine(const Address& other) const
    {
        return network == other.network && subnetwork == other.subnetwork;
    }
    auto operator<=>(const Address&) const = default;
};

enum class FrameType : uint16_t {
    Datagram,
    /// The socket's latest send could not be delivered; `status` says why.
    Failure,
    /// Nothing more will come of the socket's latest send, so a test need not sit out the time-out.
    Silence,
    /// Ends the receive that is waiting.
    Cancel,
};

struct FrameHeader {
    FrameType type = FrameType::Datagram;
    uint16_t status = 0;
    /// Counts the socket's sends; a Failure or Silence repeats the number of the send that it is about.
    uint32_t sequence = 0;
    /// VEV_SOCKET_REQ's datagram kind.
    uint32_t kind = 1;
    Address source;
    Address destination;
};

constexpr size_t kLargestDatagram = 65'000;

} // namespace lab

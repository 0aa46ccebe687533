#pragma once

#include "lab/shared/frame.h"
#include "platform/base/socket_handle.h"

#include <optional>
#include <span>
#include <vector>

namespace lab {

struct Frame {
    FrameHeader header;
    std::vector<uint8_t> data;
    uint16_t udpSender = 0;
};

/// A UDP socket on 127.0.0.1, at a port that the system picks.
class UdpSocket {
public:
    UdpSocket();

    uint16_t Port() const { return m_port; }
    SOCKET Get() const { return m_socket.Get(); }

    void Send(uint16_t udpPort, const FrameHeader& header, std::span<const uint8_t> data = {}) const;
    /// Nothing when no frame arrives in time. The wait may be 0 or INFINITE.
    std::optional<Frame> Receive(DWORD milliseconds);

private:
    base::SocketHandle m_socket;
    uint16_t m_port = 0;
    DWORD m_timeout = INFINITE;
};

} // namespace lab

#pragma once

#include "lab/shared/udp_socket.h"
#include "lab/shared/workstation.h"
#include "orvex/sockets.h"

#include <memory>

namespace lab {

/// One socket of the protocol stack: a native port of the workstation, and the UDP socket that stands for it.
class NativeSocket {
public:
    /// Port 0 asks for any. Null when the port, or every port, is taken.
    static std::shared_ptr<NativeSocket> Open(uint16_t port, uint32_t ownerThread);

    Address OwnAddress() const;
    uint32_t OwnerThread() const { return m_ownerThread; }

    VEV_STATUS Send(VEV_SOCKET_REQ& request);
    VEV_STATUS Receive(VEV_SOCKET_REQ& request);
    /// Until a datagram is queued, for at most so many ticks.
    VEV_STATUS Wait(uint32_t ticks);
    /// True once for each datagram that is queued while nobody receives.
    bool TakeNotice();

    void Cancel();
    /// Gives the port up and ends a receive that is waiting.
    void Close();

private:
    VEV_STATUS Fill(uint32_t ticks);
    VEV_STATUS SendToWorkstation(const FrameHeader& header, std::span<const uint8_t> data);

    UdpSocket m_udp;
    uint16_t m_port = 0;
    uint32_t m_ownerThread = 0;
    std::atomic<uint32_t> m_sequence = 0;
    std::atomic<bool> m_silent = false;
    std::atomic<bool> m_closed = false;
    std::atomic<int> m_waiters = 0;

    base::CriticalSection m_receiveLock;
    std::optional<Frame> m_queued;
    bool m_announced = false;
};

} // namespace lab

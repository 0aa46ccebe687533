// The workstation's well-known socket, at which servers and other workstations reach it.
#pragma once

#include "lib/wire/codec.h"
#include "orvex/sockets.h"
#include "platform/base/sync.h"

#include <atomic>

namespace workstation {

class Listener {
public:
    /// Opens the socket, publishes its address and serves it on a thread. The calling thread must outlive the socket.
    VEV_STATUS Start();
    /// Frees the port for the next start of the service.
    void Stop();

private:
    void Listen();
    void Answer(wire::Bytes& answer, const VEV_PORT& caller) const;
    void Close();

    uint32_t m_socket = 0;
    std::atomic<bool> m_open = false;
    base::KernelHandle m_stopping = base::MakeManualEvent();
};

} // namespace workstation

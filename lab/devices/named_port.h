// The server's side of a local port: the messages of all its connections, in one queue.
#pragma once

#include "lab/devices/port_pipe.h"
#include "platform/base/sync.h"

#include <atomic>
#include <deque>
#include <map>
#include <vector>

namespace lab {

class NamedPort {
public:
    struct Connection {
        std::shared_ptr<PortPipe> pipe;
        /// What the server gave when it accepted the connection.
        std::atomic<void*> context = nullptr;
    };

    /// Null when the name is taken.
    static std::shared_ptr<NamedPort> Create(const std::string& name);

    void Post(base::PortMessage message, const std::shared_ptr<Connection>& from);
    /// Waits for a message; false once the port is closed.
    bool Take(base::PortMessage& message, void*& context);
    /// Breaks every connection, and returns when the name is free again.
    void Close();

    /// The connection that waits for the answer to a request, once; null when its client has gone.
    static std::shared_ptr<Connection> Asker(const base::PortMessage& request);

private:
    struct Queued {
        base::PortMessage message;
        void* context;
    };

    void Listen(const std::string& name, std::shared_ptr<PortPipe> offered);
    void Relay(const std::shared_ptr<Connection>& connection);
    bool Track(const std::shared_ptr<PortPipe>& pipe);
    void Run(std::function<void()> body);

    base::KernelHandle m_claim;
    base::KernelHandle m_hasNews = base::MakeManualEvent();
    base::CriticalSection m_lock;
    std::deque<Queued> m_queue;
    std::vector<std::weak_ptr<PortPipe>> m_pipes;
    std::vector<base::KernelHandle> m_threads;
    bool m_closed = false;
};

} // namespace lab

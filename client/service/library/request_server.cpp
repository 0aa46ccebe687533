#include "client/service/library/local_port.h"
#include "orvex/workstation_service.h"
#include "platform/base/guarded.h"
#include "platform/base/sync.h"
#include "platform/base/trace.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <memory>
#include <vector>

namespace service {
namespace {

/// A port with a pool of workers. The one that holds the turn listens; when a request arrives it passes the turn on
/// and serves the request itself.
class RequestServer {
public:
    RequestServer(size_t workers, VEV_IP_CALLBACK callback) : m_workers(workers), m_callback(callback) {}
    ~RequestServer();

    uint32_t Start(const char* portName);

private:
    struct Worker {
        base::KernelHandle turn = base::MakeAutoEvent();
        base::KernelHandle thread;
        std::atomic<bool> busy = false;
    };

    void Work(Worker& self);
    bool AwaitRequest(PortMessage& request);
    void PassTurn();
    void Serve(PortMessage& request) const;

    LocalPort m_port;
    std::vector<Worker> m_workers;
    VEV_IP_CALLBACK m_callback;
    std::atomic<bool> m_stopping = false;

    // These belong to the worker that holds the turn.
    std::map<LocalPort::ConnectionId, LocalPort> m_connections;
    LocalPort::ConnectionId m_lastId = 0;
};

uint32_t RequestServer::Start(const char* portName)
{
    if (const NTSTATUS status = m_port.Create(portName))
        return status;
    for (Worker& worker : m_workers) {
        if (worker.turn)
            worker.thread = base::StartThread([this, &worker] { Work(worker); });
        if (!worker.thread)
            return ERROR_NOT_ENOUGH_MEMORY;
    }
    SetEvent(m_workers.front().turn.Get());
    return ERROR_SUCCESS;
}

RequestServer::~RequestServer()
{
    m_stopping = true;
    if (m_port)
        m_port.Wake();
    for (const Worker& worker : m_workers) {
        SetEvent(worker.turn.Get());
        if (worker.thread)
            WaitForSingleObject(worker.thread.Get(), INFINITE);
    }
}

void RequestServer::Work(Worker& self)
{
    while (WaitForSingleObject(self.turn.Get(), INFINITE) == WAIT_OBJECT_0 && !m_stopping) {
        self.busy = true;
        PortMessage request;
        const bool received = base::Guarded(false, [&] { return AwaitRequest(request); });
        PassTurn();
        if (!received)
            return; // It stays busy, so that the turn goes to the others.
        Serve(request);
        self.busy = false;
    }
}

bool RequestServer::AwaitRequest(PortMessage& request)
{
    while (!m_stopping) {
        LocalPort::ConnectionId from = 0;
        if (const NTSTATUS status = m_port.Receive(request, &from)) {
            base::Trace("[VevWs] Listen failed - Status = %08X\r\n", static_cast<unsigned>(status));
            return false;
        }
        if (request.type == PortMessageType::Request)
            return true;
        if (request.type == PortMessageType::PortClosed) {
            m_connections.erase(from);
        } else if (request.type == PortMessageType::ConnectionRequest) {
            LocalPort connection;
            if (connection.Accept(request, ++m_lastId) == base::kNtSuccess)
                m_connections[m_lastId] = std::move(connection);
        }
    }
    return false;
}

void RequestServer::PassTurn()
{
    auto next = std::ranges::find_if(m_workers, [](const Worker& worker) { return !worker.busy; });
    if (next == m_workers.end()) {
        base::Trace("[LPC] No idle IPSERVER threads, going to set zero as active.\r\n");
        next = m_workers.begin();
    }
    SetEvent(next->turn.Get());
}

void RequestServer::Serve(PortMessage& request) const
{
    // The caller waits without a limit, so even a request that is not answered gets a reply: an empty one.
    if (!m_callback(request.data))
        SetData(request, nullptr, 0);
    m_port.Reply(request);
}

} // namespace
} // namespace service

uint32_t WINAPI StartIpServer(const char* portName, VEV_IP_SERVER* server, uint32_t workers, VEV_IP_CALLBACK callback)
{
    constexpr uint32_t kBadWorkerCount = 1;
    if (!portName || !server || !callback)
        return ERROR_INVALID_PARAMETER;
    server->state = nullptr;
    if (workers == 0 || workers > VEV_IP_MAX_WORKERS)
        return kBadWorkerCount;

    return base::Guarded<uint32_t>(ERROR_NOT_ENOUGH_MEMORY, [&] {
        auto started = std::make_unique<service::RequestServer>(workers, callback);
        const uint32_t error = started->Start(portName);
        if (!error)
            server->state = started.release();
        return error;
    });
}

void WINAPI StopIpServer(VEV_IP_SERVER* server)
{
    if (server)
        std::unique_ptr<service::RequestServer>(static_cast<service::RequestServer*>(std::exchange(server->state, {})));
}

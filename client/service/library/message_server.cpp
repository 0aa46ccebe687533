#include "client/service/library/local_port.h"
#include "orvex/workstation_service.h"
#include "platform/base/guarded.h"
#include "platform/base/immortal.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <optional>
#include <vector>

namespace service {
namespace {

/// A receiver that is slower still gets the message, but its answer no longer counts.
constexpr DWORD kAnswerTimeout = 5000;

using ConnectionId = LocalPort::ConnectionId;

struct Receiver {
    ConnectionId id = 0; ///< 0 in a free slot
    LocalPort port;
    std::string name;
    DWORD registeredAt = 0;
    unsigned answersOwed = 0;
};

/// Hands each network message to the registered receivers. Its thread is the only reader of the port, and passes the
/// receivers' answers to the delivering thread through a mailbox.
class MessageServer {
public:
    uint32_t Start();
    void Stop();
    void Deliver(VEV_NETMSG& message);

private:
    void Serve();
    void OnConnection(PortMessage& request);
    void OnAnswer(ConnectionId from, const PortMessage& answer);
    void Drop(Receiver& receiver);
    void Dismiss(Receiver& receiver);
    Receiver* Find(ConnectionId id);
    std::vector<ConnectionId> NewestFirst();
    std::optional<VEV_NETMSG> Ask(ConnectionId id, VEV_NETMSG message);

    LocalPort m_port;
    base::KernelHandle m_thread;
    std::atomic<bool> m_stopping = false;
    base::CriticalSection m_delivery;
    base::KernelHandle m_answered;

    base::CriticalSection m_lock; ///< for all that follows
    std::array<Receiver, VEV_NETMSG_MAX_RECEIVERS> m_receivers;
    ConnectionId m_lastId = 0;
    ConnectionId m_awaited = 0;
    std::optional<VEV_NETMSG> m_mailbox;
};

uint32_t MessageServer::Start()
{
    LocalPort port;
    if (const NTSTATUS status = port.Create(VEV_NETMSG_PORT_NAME))
        return status;
    m_port = std::move(port);
    m_stopping = false;
    if (!m_answered)
        m_answered = base::MakeAutoEvent();
    if (m_answered)
        m_thread = base::StartThread([this] { Serve(); });
    if (m_thread)
        return ERROR_SUCCESS;
    m_port = {};
    return ERROR_NOT_ENOUGH_MEMORY;
}

void MessageServer::Stop()
{
    if (!m_thread)
        return;
    m_stopping = true;
    m_port.Wake();
    WaitForSingleObject(m_thread.Get(), INFINITE);
    m_thread.Reset();

    const std::scoped_lock lock(m_lock);
    for (Receiver& receiver : m_receivers) {
        if (receiver.id)
            Dismiss(receiver);
    }
    m_port = {};
}

void MessageServer::Serve()
{
    PortMessage message;
    ConnectionId from = 0;
    while (!m_stopping && m_port.Receive(message, &from) == base::kNtSuccess) {
        const std::scoped_lock lock(m_lock);
        if (message.type == PortMessageType::ConnectionRequest) {
            OnConnection(message);
        } else if (message.type == PortMessageType::Datagram) {
            OnAnswer(from, message);
        } else if (Receiver* receiver = Find(from); receiver && message.type == PortMessageType::PortClosed) {
            Drop(*receiver);
        }
    }
}

void MessageServer::OnConnection(PortMessage& request)
{
    auto connect = DataOf<VEV_NETMSG_CONNECT>(request);
    const uint32_t operation = connect.operation;
    const std::string name(base::TextIn(connect.name));
    const auto answered = [&](uint32_t answer) -> PortMessage& {
        connect.operation = answer;
        SetData(request, &connect, sizeof connect);
        return request;
    };
    const auto namesake = std::ranges::find_if(
        m_receivers, [&](const Receiver& receiver) { return receiver.id && base::EqualsNoCase(receiver.name, name); });
    const bool isRegistered = namesake != m_receivers.end();

    if (operation == VEV_NETMSG_UNREGISTER) {
        if (isRegistered)
            Dismiss(*namesake);
        return LocalPort::Refuse(isRegistered ? request : answered(VEV_NETMSG_NO_SUCH_NAME));
    }
    if (operation != VEV_NETMSG_REGISTER)
        return LocalPort::Refuse(request);
    if (isRegistered)
        return LocalPort::Refuse(answered(VEV_NETMSG_NAME_TAKEN));
    const auto slot = std::ranges::find(m_receivers, ConnectionId{0}, &Receiver::id);
    if (slot == m_receivers.end())
        return LocalPort::Refuse(answered(VEV_NETMSG_TABLE_FULL));

    // Ids are never used again: news of a connection may arrive after its slot has gone to another.
    Receiver receiver{.id = ++m_lastId, .name = name, .registeredAt = GetTickCount()};
    if (receiver.port.Accept(answered(VEV_NETMSG_ACCEPTED), receiver.id) == base::kNtSuccess)
        *slot = std::move(receiver);
}

void MessageServer::OnAnswer(ConnectionId from, const PortMessage& answer)
{
    Receiver* receiver = Find(from);
    if (!receiver || receiver->answersOwed == 0)
        return;
    // Late answers to earlier messages come first.
    if (--receiver->answersOwed > 0 || from != m_awaited)
        return;
    if (answer.dataLength >= sizeof(VEV_NETMSG))
        m_mailbox = DataOf<VEV_NETMSG>(answer);
    SetEvent(m_answered.Get());
}

void MessageServer::Drop(Receiver& receiver)
{
    if (receiver.id == m_awaited)
        SetEvent(m_answered.Get());
    receiver = {};
}

void MessageServer::Dismiss(Receiver& receiver)
{
    const VEV_NETMSG quit{VEV_NETMSG_QUIT};
    receiver.port.Send(&quit, sizeof quit);
    Drop(receiver);
}

Receiver* MessageServer::Find(ConnectionId id)
{
    const auto receiver = std::ranges::find(m_receivers, id, &Receiver::id);
    return id && receiver != m_receivers.end() ? &*receiver : nullptr;
}

std::vector<ConnectionId> MessageServer::NewestFirst()
{
    const std::scoped_lock lock(m_lock);
    std::vector<ConnectionId> ids;
    for (const Receiver& receiver : m_receivers) {
        if (receiver.id)
            ids.push_back(receiver.id);
    }
    // By age, which stays right when the tick count wraps.
    const DWORD now = GetTickCount();
    std::ranges::stable_sort(ids, {}, [&](ConnectionId id) { return now - Find(id)->registeredAt; });
    return ids;
}

std::optional<VEV_NETMSG> MessageServer::Ask(ConnectionId id, VEV_NETMSG message)
{
    std::unique_lock lock(m_lock);
    Receiver* receiver = Find(id);
    if (!receiver)
        return std::nullopt;
    message.kind = VEV_NETMSG_MESSAGE;
    if (receiver->port.Send(&message, sizeof message) != base::kNtSuccess) {
        Drop(*receiver);
        return std::nullopt;
    }
    ++receiver->answersOwed;
    m_awaited = id;
    ResetEvent(m_answered.Get());

    lock.unlock();
    WaitForSingleObject(m_answered.Get(), kAnswerTimeout);
    lock.lock();
    m_awaited = 0;
    return std::exchange(m_mailbox, std::nullopt);
}

void MessageServer::Deliver(VEV_NETMSG& message)
{
    const std::scoped_lock oneAtATime(m_delivery);
    for (const ConnectionId id : NewestFirst())
        message = Ask(id, message).value_or(message);
}

base::Immortal<MessageServer> g_server;

} // namespace
} // namespace service

uint32_t WINAPI StartPopmsgServer()
{
    return base::Guarded<uint32_t>(ERROR_NOT_ENOUGH_MEMORY, [] { return service::g_server->Start(); });
}

void WINAPI StopPopmsgServer()
{
    base::Guarded([] { service::g_server->Stop(); });
}

void WINAPI SendPopmsg(VEV_NETMSG* message)
{
    if (message)
        base::Guarded([&] { service::g_server->Deliver(*message); });
}

/*
 * Gathers the messages of a port's clients into one queue. A listening thread offers pipe ends and
 * starts a relay thread for each client; the relays post what they read, and Take hands it to the
 * server. Post also numbers each request and notes its connection, which Asker later gives back
 * for the reply. Closing sets m_closed and hangs up the pipes, which ends the threads that wait on
 * them.
 */
#include "lab/devices/named_port.h"

#include "platform/base/files.h"
#include "platform/base/immortal.h"

namespace lab {
namespace {

using base::PortMessage;
using base::PortMessageType;

/// The requests of this process's ports that have not been answered, by message id.
struct OpenRequests {
    base::CriticalSection lock;
    // Weak, so that an unanswered request does not keep a connection alive after its relay has
    // ended.
    std::map<uint32_t, std::weak_ptr<NamedPort::Connection>> askers;
    uint32_t lastId = 0;
};

OpenRequests& TheOpenRequests()
{
    static base::Immortal<OpenRequests> requests;
    return *requests;
}

} // namespace

std::shared_ptr<NamedPort> NamedPort::Create(const std::string& name)
{
    // Wine would let two servers share a pipe's name.
    base::KernelHandle claim(
        CreateEventA(base::OpenToEveryone(), TRUE, FALSE, ("Global\\OrvexLabPort" + base::FileNameOf(name)).c_str()));
    // An event that exists already is still opened with success, so the last error alone tells
    // that the name is taken. It has to be read before another call changes it.
    auto offered = GetLastError() == ERROR_ALREADY_EXISTS ? nullptr : PortPipe::Offer(name);
    if (!offered)
        return nullptr;
    auto port = std::make_shared<NamedPort>();
    port->m_claim = std::move(claim);
    // The thread holds a bare pointer to the port, so Close must have run before the last
    // reference goes.
    port->Run(
        [self = port.get(), name, offered = std::move(offered)]() mutable { self->Listen(name, std::move(offered)); });
    return port;
}

void NamedPort::Listen(const std::string& name, std::shared_ptr<PortPipe> offered)
{
    // Track comes before the wait: either Close finds this pipe in the list and hangs it up, or
    // Track sees m_closed and the loop ends.
    while (offered && Track(offered) && offered->AwaitClient()) {
        // The next end is offered before this one can go, so that the name never lapses.
        auto connection = std::make_shared<Connection>(std::exchange(offered, PortPipe::Offer(name)));
        Run([this, connection = std::move(connection)] { Relay(connection); });
    }
}

void NamedPort::Relay(const std::shared_ptr<Connection>& connection)
{
    for (PortMessage message; connection->pipe->Read(message);)
        Post(message, connection);
    // The server hears of a lost connection only if it accepted it with a context that is not
    // null.
    if (connection->context)
        Post({.type = PortMessageType::PortClosed}, connection);
}

bool NamedPort::Track(const std::shared_ptr<PortPipe>& pipe)
{
    const std::scoped_lock lock(m_lock);
    std::erase_if(m_pipes, [](const auto& tracked) { return tracked.expired(); });
    m_pipes.push_back(pipe);
    return !m_closed;
}

void NamedPort::Run(std::function<void()> body)
{
    const std::scoped_lock lock(m_lock);
    // Threads that have ended are dropped here, so the list does not grow with every client that
    // came and went.
    std::erase_if(m_threads, [](const auto& thread) { return WaitForSingleObject(thread.Get(), 0) == WAIT_OBJECT_0; });
    if (!m_closed)
        m_threads.push_back(base::StartThread(std::move(body)));
}

void NamedPort::Post(PortMessage message, const std::shared_ptr<Connection>& from)
{
    if (message.type == PortMessageType::Request || message.type == PortMessageType::ConnectionRequest) {
        OpenRequests& requests = TheOpenRequests();
        const std::scoped_lock lock(requests.lock);
        message.messageId = ++requests.lastId;
        // The asker is noted before the message is queued, since the server may take it and reply
        // at once.
        requests.askers[message.messageId] = from;
    }
    const std::scoped_lock lock(m_lock);
    m_queue.push_back({message, from ? from->context.load() : nullptr});
    SetEvent(m_hasNews.Get());
}

bool NamedPort::Take(PortMessage& message, void*& context)
{
    for (;; WaitForSingleObject(m_hasNews.Get(), INFINITE)) {
        const std::scoped_lock lock(m_lock);
        if (m_closed)
            return false;
        if (!m_queue.empty()) {
            message = m_queue.front().message;
            context = m_queue.front().context;
            m_queue.pop_front();
            return true;
        }
        // Reset under the lock that Post holds when it sets the event, so a message that arrives
        // before the wait still wakes it.
        ResetEvent(m_hasNews.Get());
    }
}

void NamedPort::Close()
{
    std::unique_lock lock(m_lock);
    m_closed = true;
    SetEvent(m_hasNews.Get());
    for (const auto& tracked : m_pipes) {
        if (const auto pipe = tracked.lock())
            pipe->HangUp();
    }
    // The threads need m_lock to post or to start a relay, so it is released before the wait for
    // them. None of them may call Close, or it would wait for itself.
    const auto threads = std::move(m_threads);
    lock.unlock();
    for (const base::KernelHandle& thread : threads)
        WaitForSingleObject(thread.Get(), INFINITE);
    m_claim.Reset();
}

std::shared_ptr<NamedPort::Connection> NamedPort::Asker(const PortMessage& request)
{
    OpenRequests& requests = TheOpenRequests();
    const std::scoped_lock lock(requests.lock);
    const auto asker = requests.askers.extract(request.messageId);
    // Null also for an id that is unknown or has been answered.
    return asker ? asker.mapped().lock() : nullptr;
}

} // namespace lab

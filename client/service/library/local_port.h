// The local ports of Windows NT, as this library uses them. Calls return NT statuses.
#pragma once

#include "platform/base/nt_port.h"

#include <cstring>
#include <span>

namespace service {

using base::PortMessage;
using base::PortMessageType;

constexpr size_t kMaxConnectionData = 32;

/// Puts at most VEV_IP_MAX_DATA bytes into a message and leaves the rest of its header as it is.
void SetData(PortMessage& message, const void* data, size_t size);

/// The record with which a message's data starts; zero where the data is shorter.
template <typename Record>
Record DataOf(const PortMessage& message)
{
    Record record{};
    std::memcpy(&record, message.data, std::min<size_t>(sizeof record, message.dataLength));
    return record;
}

/// A named port that a server listens on, or either end of a connection to one.
class LocalPort {
public:
    /// The number that the server gave a connection when it accepted it, which is never 0.
    using ConnectionId = uintptr_t;

    /// Every local process may connect.
    NTSTATUS Create(std::string_view name);
    /// The server's answer comes back in `data`, also when it refuses.
    NTSTATUS Connect(std::string_view name, std::span<std::byte> data);
    /// Becomes the server's end of a connection that was asked for. The request's data goes back as the answer.
    NTSTATUS Accept(PortMessage& request, ConnectionId id);
    static void Refuse(PortMessage& request);

    /// Waits without a limit. A named port receives the messages of all its connections, and says whose each is.
    NTSTATUS Receive(PortMessage& message, ConnectionId* from = nullptr) const;
    /// Sends a datagram.
    NTSTATUS Send(const void* data, size_t size) const;
    /// Sends a request and waits without a limit for its reply.
    NTSTATUS Call(const void* data, size_t size, PortMessage& reply) const;
    NTSTATUS Reply(PortMessage& request) const;
    /// Makes a thread return from Receive on a named port, which closing the handle would not.
    void Wake() const { Send(nullptr, 0); }

    explicit operator bool() const { return static_cast<bool>(m_handle); }

private:
    base::NtHandle m_handle;
};

} // namespace service

/*
 * Wraps the native Windows NT calls for local ports, which carry short messages between processes
 * of one machine. A server calls Create and then Receive, and answers a connection request with
 * Accept or Refuse and a call with Reply. A client calls Connect and then Send, or Call when it
 * wants an answer. Each native function is looked up in ntdll.dll at its first use and kept in a
 * static variable.
 */
#include "client/service/library/local_port.h"

#include "orvex/workstation_service.h"
#include "platform/base/sync.h"
#include "platform/base/system_call.h"
#include "platform/base/wide_strings.h"

#include <algorithm>

namespace service {
namespace {

constexpr ULONG kMaxMessage = PortMessage::kHeaderSize + VEV_IP_MAX_DATA;
constexpr ULONG kPoolSize = 8192;

template <typename Call>
Call* Bind(const char* name)
{
    return base::BindSystemCall<Call>("ntdll.dll", name);
}

// The sizes are in bytes and leave out the terminator, so 5 characters give 10. The result points
// into `text`, which must outlive it.
UNICODE_STRING Counted(std::wstring& text)
{
    const auto size = static_cast<USHORT>(text.size() * sizeof(wchar_t));
    return {size, size, text.data()};
}

PortMessage NewMessage(const void* data, size_t size)
{
    PortMessage message{.processId = GetCurrentProcessId(), .threadId = GetCurrentThreadId()};
    SetData(message, data, size);
    return message;
}

NTSTATUS Answer(HANDLE* port, LocalPort::ConnectionId id, PortMessage& request, bool accepted)
{
    static const auto accept = Bind<base::NtAcceptConnectPortCall>("NtAcceptConnectPort");
    // The system hands the id back as the context of later messages on this connection, which is
    // how Receive can tell whom they are from.
    return accept(port, reinterpret_cast<void*>(id), &request, accepted, nullptr, nullptr);
}

} // namespace

void SetData(PortMessage& message, const void* data, size_t size)
{
    // Longer data is cut to VEV_IP_MAX_DATA without an error. Only the lengths and the data
    // change, so a received message keeps the ids by which its reply finds the caller.
    message.dataLength = std::min<size_t>(size, VEV_IP_MAX_DATA);
    message.totalLength = PortMessage::kHeaderSize + message.dataLength;
    std::copy_n(static_cast<const uint8_t*>(data), message.dataLength, message.data);
}

NTSTATUS LocalPort::Create(std::string_view name)
{
    static const auto create = Bind<base::NtCreatePortCall>("NtCreatePort");

    std::wstring wideName = base::Widen(name);
    UNICODE_STRING objectName = Counted(wideName);
    OBJECT_ATTRIBUTES attributes{.Length = sizeof attributes,
                                 .ObjectName = &objectName,
                                 .SecurityDescriptor = base::OpenToEveryone()->lpSecurityDescriptor};
    return create(m_handle.Receive(), &attributes, kMaxConnectionData, kMaxMessage, kPoolSize);
}

NTSTATUS LocalPort::Connect(std::string_view name, std::span<std::byte> data)
{
    static const auto connect = Bind<base::NtConnectPortCall>("NtConnectPort");

    std::wstring wideName = base::Widen(name);
    UNICODE_STRING objectName = Counted(wideName);
    // This level lets the server learn who the client is but not act in its name.
    SECURITY_QUALITY_OF_SERVICE quality{sizeof quality, SecurityIdentification, SECURITY_DYNAMIC_TRACKING, TRUE};
    // The buffer serves both ways: the server's connection data comes back in it. Its length stays
    // in this local, so the caller does not learn it.
    ULONG size = std::min(data.size(), kMaxConnectionData);
    return connect(m_handle.Receive(), &objectName, &quality, nullptr, nullptr, nullptr, data.data(), &size);
}

NTSTATUS LocalPort::Accept(PortMessage& request, ConnectionId id)
{
    static const auto complete = Bind<base::NtCompleteConnectPortCall>("NtCompleteConnectPort");

    // This object receives the new connection's own port, so it has to be another one than the
    // port that is being listened on.
    const NTSTATUS status = Answer(m_handle.Receive(), id, request, true);
    // The client stays blocked in its connect call until the connection is completed.
    return status == base::kNtSuccess ? complete(m_handle.Get()) : status;
}

void LocalPort::Refuse(PortMessage& request)
{
    // A refusal creates no port, so there is no handle to keep or close.
    HANDLE none = nullptr;
    Answer(&none, 0, request, false);
}

NTSTATUS LocalPort::Receive(PortMessage& message, ConnectionId* from) const
{
    // No reply is passed along with the wait, so answering is left to Reply.
    static const auto receive = Bind<base::NtReplyWaitReceivePortCall>("NtReplyWaitReceivePort");

    message = {};
    // Stays null if the system supplies no context, and `from` then receives 0.
    void* context = nullptr;
    const NTSTATUS status = receive(m_handle.Get(), &context, nullptr, &message);
    if (from)
        *from = reinterpret_cast<ConnectionId>(context);
    // Newer systems keep flags in the upper byte of the type.
    message.type = static_cast<PortMessageType>(static_cast<uint8_t>(message.type));
    return status;
}

NTSTATUS LocalPort::Send(const void* data, size_t size) const
{
    static const auto send = Bind<base::NtSendPortCall>("NtRequestPort");

    PortMessage message = NewMessage(data, size);
    // Returns without waiting for an answer, unlike Call.
    return send(m_handle.Get(), &message);
}

NTSTATUS LocalPort::Call(const void* data, size_t size, PortMessage& reply) const
{
    static const auto call = Bind<base::NtRequestWaitReplyPortCall>("NtRequestWaitReplyPort");

    PortMessage request = NewMessage(data, size);
    // Blocks until the server replies, and the answer goes to `reply`, apart from the request.
    return call(m_handle.Get(), &request, &reply);
}

NTSTATUS LocalPort::Reply(PortMessage& request) const
{
    static const auto reply = Bind<base::NtSendPortCall>("NtReplyPort");
    // Takes the received message itself, with the answer put into it, because the system matches a
    // reply to its waiting caller by the ids in the header.
    return reply(m_handle.Get(), &request);
}

} // namespace service

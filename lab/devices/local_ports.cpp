/*
 * Serves the calls of local ports from two kinds of objects, named ports and pipe ends, which one
 * locked map finds by handle. A server creates a named port and takes messages from its queue; a
 * client's connect call dials a pipe, sends a connection request and blocks until the server
 * accepts or refuses it. Replies find their way back by the message id of the request, not by the
 * handle. The map's lock is held for lookups alone, so that a call that blocks does not hold up
 * the others.
 */
#include "lab/devices/local_ports.h"

#include "lab/devices/named_port.h"
#include "platform/base/immortal.h"
#include "platform/base/wide_strings.h"

#include <algorithm>
#include <cstring>

namespace lab {
namespace {

using base::kNtInvalidPort;
using base::kNtPortDisconnected;
using base::kNtSuccess;
using base::PortMessage;
using base::PortMessageType;

/// What a handle stands for: a named port, or either end of a connection.
struct Port {
    // Which of the two is set tells the kind of handle; both are null for a handle that is not in
    // the map.
    std::shared_ptr<NamedPort> named;
    std::shared_ptr<PortPipe> pipe;
};

struct Ports {
    base::CriticalSection lock;
    std::map<HANDLE, Port> byHandle;
};

Ports& ThePorts()
{
    static base::Immortal<Ports> ports;
    return *ports;
}

HANDLE HandleFor(Port port)
{
    // The event is there to give a real kernel handle, whose value no other open handle of the
    // process shares.
    const HANDLE handle = base::MakeManualEvent().Release();
    const std::scoped_lock lock(ThePorts().lock);
    ThePorts().byHandle[handle] = std::move(port);
    return handle;
}

Port PortBehind(HANDLE handle)
{
    const std::scoped_lock lock(ThePorts().lock);
    const auto found = ThePorts().byHandle.find(handle);
    // The copy shares ownership, so the port or pipe outlives a ClosePort that comes while the
    // caller still uses it.
    return found == ThePorts().byHandle.end() ? Port() : found->second;
}

std::string NameIn(const UNICODE_STRING& name)
{
    // Length counts bytes, and the buffer need not end in a null: a length of 24 gives 12
    // characters.
    return base::Narrow({name.Buffer, name.Length / sizeof(wchar_t)});
}

/// Carries no more of the data than the header admits to.
PortMessage Stamped(const PortMessage& message, PortMessageType type)
{
    // The sender's ids are filled in here, and the message id is not copied, since NamedPort::Post
    // numbers requests on arrival.
    PortMessage stamped{.dataLength = std::min<uint16_t>(message.dataLength, sizeof message.data),
                        .totalLength = message.totalLength,
                        .type = type,
                        .processId = GetCurrentProcessId(),
                        .threadId = GetCurrentThreadId()};
    std::memcpy(stamped.data, message.data, stamped.dataLength);
    return stamped;
}

NTSTATUS Outcome(bool isCarried)
{
    return isCarried ? kNtSuccess : kNtPortDisconnected;
}

} // namespace

void ClosePort(HANDLE handle)
{
    std::unique_lock lock(ThePorts().lock);
    // Taking the entry out under the lock makes a second close find nothing. The lock goes before
    // Close, which waits for the port's threads.
    const auto closed = ThePorts().byHandle.extract(handle);
    lock.unlock();
    if (closed && closed.mapped().named)
        closed.mapped().named->Close();
    else if (closed)
        closed.mapped().pipe->HangUp();
}

extern "C" NTSTATUS NTAPI LabCreatePort(HANDLE* handle, OBJECT_ATTRIBUTES* attributes, ULONG, ULONG, ULONG)
{
    auto named = NamedPort::Create(NameIn(*attributes->ObjectName));
    if (!named)
        return base::kNtNameCollision;
    *handle = HandleFor({.named = std::move(named)});
    return kNtSuccess;
}

extern "C" NTSTATUS NTAPI LabConnectPort(HANDLE* handle, UNICODE_STRING* name, SECURITY_QUALITY_OF_SERVICE*, void*,
                                         void*, ULONG*, void* data, ULONG* dataLength)
{
    auto pipe = PortPipe::Dial(NameIn(*name));
    if (!pipe)
        return base::kNtNameNotFound;

    // The length goes in as the size of the caller's data and comes back as that of the answer,
    // cut to what the caller offered: 40 offered and 100 answered gives 40.
    PortMessage message{.dataLength = static_cast<uint16_t>(std::min<size_t>(*dataLength, sizeof message.data))};
    std::memcpy(message.data, data, message.dataLength);
    if (!pipe->Write(Stamped(message, PortMessageType::ConnectionRequest)) || !pipe->Read(message))
        return kNtPortDisconnected;
    *dataLength = std::min<ULONG>(*dataLength, message.dataLength);
    std::memcpy(data, message.data, *dataLength);
    // A refusal comes as PortClosed, after its data has been handed back.
    if (message.type != PortMessageType::Reply)
        return base::kNtConnectionRefused;
    *handle = HandleFor({.pipe = std::move(pipe)});
    return kNtSuccess;
}

extern "C" NTSTATUS NTAPI LabAcceptConnectPort(HANDLE* handle, void* context, PortMessage* request, BOOLEAN accept,
                                               void*, void*)
{
    const auto asker = NamedPort::Asker(*request);
    if (!asker)
        return kNtPortDisconnected;
    // The context must be in place before the reply is written, because the client may send at
    // once and Post reads the context for each message.
    if (accept)
        asker->context = context;
    if (!asker->pipe->Write(Stamped(*request, accept ? PortMessageType::Reply : PortMessageType::PortClosed)))
        return kNtPortDisconnected;
    if (accept)
        *handle = HandleFor({.pipe = asker->pipe});
    return kNtSuccess;
}

extern "C" NTSTATUS NTAPI LabCompleteConnectPort(HANDLE handle)
{
    return PortBehind(handle).pipe ? kNtSuccess : kNtInvalidPort;
}

extern "C" NTSTATUS NTAPI LabReplyPort(HANDLE, PortMessage* reply)
{
    // The reply must keep the message id of the request. Asker gives a connection up once, so a
    // second reply to the same request fails.
    const auto asker = NamedPort::Asker(*reply);
    return Outcome(asker && asker->pipe->Write(Stamped(*reply, PortMessageType::Reply)));
}

extern "C" NTSTATUS NTAPI LabReplyWaitReceivePort(HANDLE handle, void** context, PortMessage* reply,
                                                  PortMessage* received)
{
    // The outcome of the reply is dropped, so that a client that has gone does not keep the server
    // from its next message.
    if (reply)
        LabReplyPort(handle, reply);
    const Port port = PortBehind(handle);
    if (port.pipe)
        return Outcome(port.pipe->Read(*received));
    return port.named && port.named->Take(*received, *context) ? kNtSuccess : kNtInvalidPort;
}

extern "C" NTSTATUS NTAPI LabRequestPort(HANDLE handle, PortMessage* message)
{
    const Port port = PortBehind(handle);
    const PortMessage datagram = Stamped(*message, PortMessageType::Datagram);
    if (!port.named)
        return port.pipe ? Outcome(port.pipe->Write(datagram)) : kNtInvalidPort;
    // A datagram to the server's own port skips the pipes and is queued with a null context.
    port.named->Post(datagram, nullptr);
    return kNtSuccess;
}

extern "C" NTSTATUS NTAPI LabRequestWaitReplyPort(HANDLE handle, PortMessage* request, PortMessage* reply)
{
    const auto pipe = PortBehind(handle).pipe;
    if (!pipe)
        return kNtInvalidPort;
    // The answer is whichever message the pipe brings next; no ids are compared.
    return Outcome(pipe->Write(Stamped(*request, PortMessageType::Request)) && pipe->Read(*reply));
}

} // namespace lab

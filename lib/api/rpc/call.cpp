// One remote call: a datagram out, a datagram back. Replies carry no identifier, so a call keeps its socket to itself
// until it has its answer, and a socket on which an answer may still arrive is never used again.
#include "lib/api/rpc/socket_cache.h"
#include "lib/api/rpc/socket_layer.h"
#include "lib/api/tasking/trace.h"
#include "lib/wire/await_answer.h"
#include "lib/wire/codec.h"
#include "lib/wire/port.h"
#include "platform/base/memory.h"

#include <algorithm>
#include <atomic>
#include <utility>

namespace api {
namespace {

using Buffer = base::MallocPtr<uint8_t>;

constexpr uint32_t kType = VEV_SOCKET_DATAGRAM;
constexpr uint32_t kUsualReplySize = 1500;

/// Large replies come in runs, so the next buffer is as large as the last reply needed.
std::atomic<uint32_t> replySize = kUsualReplySize;

void StampHeader(uint8_t* request, uint16_t interfaceId, uint16_t version, uint16_t procedure)
{
    _Header(request, VEV_RPC_CALL, procedure, version);
    if (interfaceId != VEV_RPC_STATUS_INTERFACE)
        reinterpret_cast<VEV_RPC_HEADER*>(request)->interfaceId = __builtin_bswap16(interfaceId);
}

/// On success the request's socket stays busy.
Status SendCall(uint32_t kind, const VEV_PORT& destination, std::span<uint8_t> message, VEV_SOCKET_REQ& request)
{
    for (;;) {
        request = {.data = message.data(),
                   .length = message.size(),
                   .flags = wire::IsBroadcast(destination) ? 0u : VEV_SOCKET_DIRECTED,
                   .peer = destination,
                   .kind = VEV_DATAGRAM_DATA};
        if (const Status status = v__locate(kind, kType, &destination, &request.socket, 0))
            return status;
        const Status status = Send(kind, kType, request);
        if (status == VEV_OK)
            return VEV_OK;
        const bool wasStale = status == VEV_NOT_A_SOCKET && WasReused(request.socket, kind);
        v__kill(request.socket, kind, kType);
        if (!wasStale)
            return status;
    }
}

/// Receives the next datagram, whatever its size.
Status ReceiveDatagram(uint32_t kind, VEV_SOCKET_REQ& request, uint32_t timeout, Buffer& buffer)
{
    uint32_t size = replySize;
    if (buffer = base::Allocate<uint8_t>(size); !buffer)
        buffer = base::Allocate<uint8_t>(size = replySize = kUsualReplySize);
    while (buffer) {
        request.data = buffer.get();
        request.length = size;
        request.flags = 0;
        request.timeout = timeout;
        request.kind = VEV_DATAGRAM_DATA;
        const Status status = Receive(kind, kType, request);
        if (status == VEV_OK && request.count <= kUsualReplySize)
            replySize = kUsualReplySize;
        if (status == VEV_OK && request.count > std::min<uint32_t>(size, UINT16_MAX))
            return VEV_BAD_MESSAGE;
        if (status != VEV_MESSAGE_TOO_LONG || request.count <= size)
            return status;
        buffer = base::Allocate<uint8_t>(size = replySize = request.count);
    }
    return VEV_NO_MEMORY;
}

struct Outcome {
    Status status;
    bool answered; ///< by the service or the network, so that nothing more will come for this call
};

/// Passes over what is no reply, and what comes from a machine that was not called.
Outcome ReceiveReply(uint32_t kind, const VEV_PORT& called, VEV_SOCKET_REQ& request, uint32_t timeout, Buffer& buffer)
{
    const auto receive = [&](uint32_t ticks) { return ReceiveDatagram(kind, request, ticks, buffer); };
    const auto isFromCalled = [&] { return wire::CanAnswer(request.peer, called); };
    for (uint32_t wait = timeout + request.count;; wait = timeout) {
        if (const Status status = wire::AwaitAnswer(wait, receive, isFromCalled))
            return {status, status == VEV_NO_SUCH_PORT || status == VEV_UNREACHABLE};

        wire::Reader header({buffer.get(), request.count});
        const auto type = header.Read<uint16_t>();
        if (header.Ok() && type != VEV_RPC_RESULT && type != VEV_RPC_REJECTION && type != VEV_RPC_ERROR)
            continue;
        header.TakeBytes(2);
        if (type == VEV_RPC_RESULT)
            return {header.Ok() ? VEV_OK : VEV_BAD_MESSAGE, true};
        const auto status = header.Read<Status>();
        return {status ? status : VEV_BAD_MESSAGE, true};
    }
}

} // namespace
} // namespace api

VEV_STATUS WINAPI _CallRemoteDg(const VEV_PORT* destination, uint16_t procedure, uint8_t** buffer,
                                VEV_RPC_CONTEXT* context, uint16_t length, int32_t timeout, uint16_t version, int32_t)
{
    using namespace api;

    Buffer message(buffer ? std::exchange(*buffer, nullptr) : nullptr);
    if (!message || !context || length < VEV_RPC_CALL_HEADER_SIZE)
        return VEV_BAD_ARGUMENT;
    StampHeader(message.get(), context->interfaceId, version, procedure);
    context->dataOffset = VEV_RPC_REPLY_HEADER_SIZE;
    context->replyLength = 0;
    if (IsTracing(TraceTopic::Calls)) {
        Trace(TraceTopic::Calls, "(_CallRemoteDg) Send %d bytes to %s, proc %d\n", length, VevAddrToStr(destination),
              procedure);
    }

    // Native and IP sockets are numbered apart, so a handle means something only together with its kind.
    const VEV_PORT& service = destination ? *destination : wire::kNullPort;
    const uint32_t kind = wire::AddressOf(service).family;
    VEV_SOCKET_REQ request;
    const Status sent = SendCall(kind, service, {message.get(), length}, request);
    base::Wipe(message.get(), length);
    if (sent != VEV_OK)
        return sent;
    if (timeout < 1)
        return v__kill(request.socket, kind, kType);

    const auto [status, answered] = ReceiveReply(kind, service, request, timeout, message);
    (answered ? v__release : v__kill)(request.socket, kind, kType);
    Trace(TraceTopic::Calls, "(_CallRemoteDg) Rcvd %d bytes, status %d\n", static_cast<int>(request.count), status);
    if (status == VEV_OK) {
        context->replyLength = request.count;
        *buffer = message.release();
    }
    return status;
}

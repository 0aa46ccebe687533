// How a dispatch function builds and sends its reply.
#include "lib/api/tasking/daemon.h"
#include "lib/api/tasking/tasker.h"
#include "lib/api/tasking/trace.h"
#include "lib/wire/port.h"
#include "lib/wire/status.h"
#include "platform/base/immortal.h"
#include "platform/base/memory.h"
#include "platform/base/sync.h"

namespace api {
namespace {

constexpr uint16_t kRefusalSize = 6;
constexpr int32_t kLargestReply = 12'000;
constexpr uint32_t kReplySocketType = 7;

/// With it a call can still be told that memory has run out. Its lock is held until the reply is sent.
struct Fallback {
    base::CriticalSection lock;
    uint8_t buffer[kLargestReply];
};

base::Immortal<Fallback> fallback;

void ReportError(Status status, const VEV_PORT* caller)
{
    if (const auto report = TaskerFunctions().reportError)
        report(status, caller);
}

void ReleaseBuffer(uint8_t* buffer)
{
    if (buffer == fallback->buffer)
        fallback->lock.unlock();
    else
        std::free(buffer);
}

void SendReply(VEV_SOCKET_REQ& request, bool isDatagram)
{
    const VEV_PORT caller = request.peer;
    request.flags = VEV_SOCKET_DIRECTED;
    Status status = RpcSocketSend(wire::AddressOf(caller).family, kReplySocketType, &request);
    if (status == VEV_OK)
        status = request.status;
    if (IsTracing(TraceTopic::Calls)) {
        Trace(TraceTopic::Calls, "(VevFinishUpDg) Send%s %d bytes to %s, status %d\n", isDatagram ? "DG" : "RL",
              request.length, VevAddrToStr(&caller), status);
    }
    if (status != VEV_OK)
        ReportError(status, &caller);
}

} // namespace
} // namespace api

using namespace api;

uint16_t WINAPI VevReject(uint8_t* buffer, VEV_STATUS status)
{
    _Header(buffer, VEV_RPC_REJECTION, 0, status);
    return kRefusalSize;
}

uint16_t WINAPI VevGuaranteeBuf(uint8_t** buffer, VEV_STATUS* status, int32_t size, uint32_t currentSize)
{
    const uint32_t wanted = *status                             ? kRefusalSize
                            : size <= 0 || size > kLargestReply ? kLargestReply
                                                                : std::max<int32_t>(size, kRefusalSize);
    if (currentSize < wanted && IsTasking())
        ReleaseBuffer(std::exchange(*buffer, base::Allocate<uint8_t>(wanted).release()));
    else if (currentSize < wanted)
        *buffer = nullptr;
    if (!*buffer) {
        ReportError(*status = VEV_NO_MEMORY, nullptr);
        *buffer = WhileOthersRun([] { return fallback->lock.lock(), fallback->buffer; });
    }
    _Header(*buffer, *status ? VEV_RPC_ERROR : VEV_RPC_RESULT, 0, *status);
    return *status ? kRefusalSize : VEV_RPC_REPLY_HEADER_SIZE;
}

void WINAPI VevFinishUpDg(VEV_SOCKET_REQ* request, uint32_t length, uint8_t* buffer, uint16_t isDatagram)
{
    request->data = buffer;
    request->length = length;
    if (length > 0)
        SendReply(*request, isDatagram);
    if (length == 0 || buffer == fallback->buffer || (IsTasking() && !isDatagram))
        ReleaseBuffer(buffer);
    FreeReceiveSlot(request);
}

int WINAPI VevTestDynSize(int32_t length, uint8_t* buffer)
{
    constexpr size_t kOverhead = 100;
    // Volatile, or the compiler would drop an allocation that nobody uses.
    if (void* volatile probe = length < 0 ? nullptr : std::malloc(length + kOverhead)) {
        std::free(probe);
        return 0;
    }
    ReportError(VEV_NO_MEMORY, nullptr);
    _Header(buffer, VEV_RPC_ERROR, 0, VEV_NO_MEMORY);
    return 1;
}

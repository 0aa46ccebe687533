// The daemon: its sockets, and the loop that receives from each into a fixed number of slots.
#include "lib/api/tasking/daemon.h"

#include "lib/api/rpc/socket_cache.h"
#include "lib/api/rpc/socket_layer.h"
#include "lib/api/tasking/search_query.h"
#include "lib/api/tasking/tasker.h"
#include "lib/api/tasking/trace.h"
#include "lib/wire/port.h"
#include "platform/base/immortal.h"
#include "platform/base/memory.h"
#include "platform/base/sync.h"

#include <atomic>
#include <cstdio>

namespace api {
namespace {

constexpr uint32_t kUsualCallSize = 1500;
constexpr uint32_t kFewestSlots = 10;
constexpr uint16_t kMostFunctions = 16;
/// A second message type for calls, which the daemon takes like the first.
constexpr uint16_t kAlternateCall = 7;

struct Slot {
    VEV_SOCKET_REQ request;
    VEV_PARSED_CALL call;
    std::atomic<bool> busy;
};

struct Listener {
    uint32_t socket;
    VEV_PORT port;
};

int WINAPI AcceptOwnRevision(uint32_t lowest, uint32_t highest, uint16_t, const uint8_t*, VEV_SOCKET_REQ*, uint16_t,
                             uint16_t)
{
    return lowest <= VEV_DAEMON_REVISION && VEV_DAEMON_REVISION <= highest;
}

/// Set up before the daemon runs; only the slots change afterwards.
struct Daemon {
    VEV_TASKER_FUNCTIONS functions{};
    uint16_t highestVersion = 0;
    uint16_t lowestVersion = 0;
    VEV_ACCEPT_CALL accept = AcceptOwnRevision;
    uint32_t taskFlags = 0;
    uint32_t mostTasks = 0;
    Listener listeners[VEV_DAEMON_SOCKETS];
    size_t listenerCount = 0;
    VEV_PORT ownPort{};
    std::span<Slot> slots;
};

base::Immortal<Daemon> state;

template <typename Function>
VEV_TASK_FUNCTION AsTask(Function* function)
{
    return reinterpret_cast<VEV_TASK_FUNCTION>(function);
}

uint32_t SlotFreedEvent()
{
    return reinterpret_cast<uintptr_t>(state->slots.data());
}

Slot& TakeSlot()
{
    Slot* taken = nullptr;
    AwaitTaskEvent(SlotFreedEvent(), [&] {
        for (Slot& slot : state->slots) {
            if (!slot.busy.exchange(true)) {
                taken = &slot;
                break;
            }
        }
        return taken != nullptr;
    });
    return *taken;
}

void AnswerSearch(VEV_SOCKET_REQ* request, uint32_t isShort)
{
    Guarded([&] {
        wire::Bytes answer = EncodeSearchAnswer(state->ownPort, isShort);
        request->data = answer.data();
        request->length = answer.size();
        return Send(wire::AddressOf(request->peer).family, VEV_SOCKET_DATAGRAM, *request);
    });
    FreeReceiveSlot(request);
}

/// Each of these two says whether the slot has been passed on.
bool TakeSearch(Slot& slot, wire::ByteView datagram, uint32_t taskFlags)
{
    const auto query = SearchQuery::Parse(datagram);
    if (!query ||
        !state->accept(query->lowest, query->highest, query->selectors[0].size(), query->selectors[0].data(),
                       &slot.request, query->kind, query->version) ||
        !query->AdmitsAnyService())
        return false;
    if (query->kind == VEV_QUERY_USUAL) {
        AnswerSearch(&slot.request, query->isShort);
        return true;
    }
    slot.request.flags = VEV_SOCKET_DIRECTED;
    return VevCreateTask(taskFlags, AsTask(AnswerSearch), 2, &slot.request, uint32_t{query->isShort}) != nullptr;
}

bool TakeCall(Slot& slot, base::MallocPtr<uint8_t>& buffer, uint32_t taskFlags)
{
    uint16_t version, procedure;
    slot.call = {.dataOffset = VEV_RPC_CALL_HEADER_SIZE};
    const bool served = wire::Reader({buffer.get(), slot.request.count})(wire::Unused{4}, slot.call.interfaceId,
                                                                         wire::Unused{2}, version, procedure) &&
                        state->lowestVersion <= version && version <= state->highestVersion;
    constexpr int kDispatched = 3, kBadVersion = 7;
    if (IsTracing(TraceTopic::Calls)) {
        Trace(TraceTopic::Calls, "(VevParseSockReq) Recv %d bytes from %s, proc# %d, sequence# %d status %d\n",
              slot.request.count, VevAddrToStr(&slot.request.peer), procedure, slot.call.sequence,
              served ? kDispatched : kBadVersion);
    }
    const uint32_t index = (state->highestVersion - version) * 256 + procedure;
    if (!served || !VevCreateTask(taskFlags, AsTask(state->functions.dispatch), 5, &slot.request, index,
                                  &slot.request.peer, buffer.get(), &slot.call))
        return false;
    buffer.release();
    return true;
}

bool TakeDatagram(Slot& slot, base::MallocPtr<uint8_t>& buffer, uint32_t taskFlags)
{
    if (const wire::Address sender = wire::AddressOf(slot.request.peer);
        sender.family == VEV_FAMILY_NATIVE && sender.number == 0) {
        if (state->functions.rawMessage)
            state->functions.rawMessage(&slot.request, buffer.get());
        return false;
    }
    const wire::ByteView datagram(buffer.get(), slot.request.count);
    const auto type = wire::Reader(datagram).Read<uint16_t>();
    return type == VEV_RPC_CALL || type == kAlternateCall ? TakeCall(slot, buffer, taskFlags)
                                                          : TakeSearch(slot, datagram, taskFlags);
}

[[noreturn]] void ReceiveForever(uint32_t socket, uint32_t kind, uint32_t type, uint32_t taskFlags)
{
    for (uint32_t size = kUsualCallSize;;) {
        Slot& slot = TakeSlot();
        auto buffer = base::Allocate<uint8_t>(size);
        VEV_SOCKET_REQ& request = slot.request = {.socket = socket,
                                                  .data = buffer.get(),
                                                  .length = size,
                                                  .flags = VEV_SOCKET_NO_WAIT,
                                                  .timeout = VEV_WAIT_FOREVER,
                                                  .kind = VEV_DATAGRAM_DATA};
        const unsigned address = reinterpret_cast<uintptr_t>(&request);
        Trace(TraceTopic::Daemon, "(VevStartDaemon) Post receive req %x sock %x\n", address, socket);
        const Status status = buffer ? Receive(kind, type, request) : VEV_NO_MEMORY;
        if (status != request.status) {
            Trace(TraceTopic::Daemon, "(VevStartDaemon) GOT  err %d\n", status);
        } else {
            Trace(TraceTopic::Daemon, "(VevStartDaemon) GOT  receive req %x sock %x error %d cc %d\n", address, socket,
                  status, request.count);
        }

        if (status == VEV_MESSAGE_TOO_LONG)
            size = std::max(size, request.count);
        if (status != VEV_OK || !TakeDatagram(slot, buffer, taskFlags | VEV_TASK_DAEMON | VEV_TASK_YIELD))
            FreeReceiveSlot(&request);
        if (status == VEV_NO_MEMORY || status == VEV_NO_PROTOCOL_STACK || status == VEV_NOT_A_SOCKET)
            VevDelayTask(1);
    }
}

} // namespace

const VEV_TASKER_FUNCTIONS& TaskerFunctions()
{
    return state->functions;
}

void FreeReceiveSlot(const VEV_SOCKET_REQ* request)
{
    for (Slot& slot : state->slots) {
        if (&slot.request == request) {
            slot.busy = false;
            VevPostTaskEvent(SlotFreedEvent(), TRUE);
        }
    }
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevRegisterTaskerFunctions(uint16_t count, uint16_t highestVersion, uint16_t lowestVersion,
                                             const VEV_TASKER_FUNCTIONS* functions)
{
    if (count > kMostFunctions || !functions)
        return VEV_TASKER_UNSUPPORTED;
    state->highestVersion = highestVersion;
    state->lowestVersion = lowestVersion;
    const auto take = [&](auto... member) {
        ((functions->*member && (state->functions.*member = functions->*member)), ...);
    };
    using F = VEV_TASKER_FUNCTIONS;
    take(&F::dispatch, &F::reportError, &F::initialise, &F::callStarted, &F::callEnded, &F::rawMessage);
    return VEV_OK;
}

void WINAPI VevConfigDaemon(int32_t taskFlags, uint32_t mostTasks, uint32_t preallocated)
{
    if (taskFlags < 0)
        FatalTaskerError(VEV_TASKER_BAD_FLAGS);
    state->taskFlags = taskFlags;
    state->mostTasks = mostTasks;
    ConfigureDaemonTasks(mostTasks, preallocated);
}

VEV_STATUS WINAPI VevInitDaemonMP(const VEV_DAEMON_DESCRIPTION* description, VEV_DAEMON_ADDRESSES* addresses)
{
    if (!description || !addresses)
        return VEV_BAD_ARGUMENT;
    UseTaskSockets();
    VEV_PORT workstation;
    uint16_t known;
    VevGetNetAddrs(&workstation, &known);

    Status failure = VEV_OK;
    addresses->count = 0;
    state->listenerCount = 0;
    for (const auto& wanted :
         std::span(description->sockets, std::min<size_t>(description->count, VEV_DAEMON_SOCKETS))) {
        Listener& listener = state->listeners[state->listenerCount];
        if (const Status status = RpcOpenSocket(&listener.socket, wanted.kind, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL,
                                                &listener.port, wanted.portWord)) {
            failure = status;
            continue;
        }
        ++state->listenerCount;
        const uint16_t family = wire::AddressOf(listener.port).family;
        if (family != VEV_FAMILY_NATIVE && family != VEV_FAMILY_IP)
            FatalTaskerError(VEV_TASKER_BAD_FAMILY);
        if (known > 0 && wire::AddressOf(workstation).family == family)
            addresses->addresses[addresses->count++] = {0, listener.port};
    }
    if (addresses->count > 0)
        state->ownPort = addresses->addresses[0].port;
    return failure;
}

uint32_t WINAPI VevInitDaemon(uint32_t portWord, VEV_PORT* port)
{
    constexpr uint16_t kDaemonOnlyOption = 0x4000;
    SetClientPortOptions(portWord & ~(wire::kPortNumberMask | kDaemonOnlyOption));
    const VEV_DAEMON_DESCRIPTION description{1, {{VEV_FAMILY_NATIVE, static_cast<uint16_t>(portWord)}}};
    VEV_DAEMON_ADDRESSES addresses{};
    if (const Status status = VevInitDaemonMP(&description, &addresses)) {
        std::printf("daemon: fatal socket error: %d\n", status);
        std::exit(EXIT_FAILURE);
    }
    VevCopyPort(&addresses.addresses[0].port, port);
    return addresses.addresses[0].reserved;
}

void WINAPI VevBecomeDaemon(uint32_t, uint32_t taskFlags)
{
    const VEV_TASKER_FUNCTIONS& functions = state->functions;
    if (!functions.dispatch || !functions.reportError || !functions.initialise || state->highestVersion == 0 ||
        state->lowestVersion == 0)
        FatalTaskerError(VEV_TASKER_NOT_SET_UP);
    functions.initialise();
    if ((state->taskFlags != 0 && state->taskFlags != taskFlags) || state->listenerCount == 0)
        FatalTaskerError(VEV_TASKER_NOT_SET_UP);

    const uint32_t count = std::max(kFewestSlots, state->mostTasks);
    const auto slots = base::Allocate<Slot>(count);
    if (!slots)
        FatalTaskerError(VEV_TASKER_NO_MEMORY);
    state->slots = {slots.get(), count};

    const auto familyOf = [](const Listener& listener) -> uint32_t { return wire::AddressOf(listener.port).family; };
    for (const Listener& other : std::span(state->listeners, state->listenerCount).subspan(1))
        VevCreateTask(taskFlags, AsTask(ReceiveForever), 4, other.socket, familyOf(other), VEV_SOCKET_DATAGRAM,
                      taskFlags);
    ReceiveForever(state->listeners[0].socket, familyOf(state->listeners[0]), VEV_SOCKET_DATAGRAM, taskFlags);
}

VEV_ACCEPT_CALL WINAPI VevSetAcceptCall(VEV_ACCEPT_CALL accept)
{
    state->accept = accept ? accept : AcceptOwnRevision;
    return accept;
}

VEV_TASK_FUNCTION WINAPI VevSetWaitCall(VEV_TASK_FUNCTION wait)
{
    return wait;
}

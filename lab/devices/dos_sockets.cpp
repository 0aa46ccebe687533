// The protocol stack as DOS processes know it: requests stay pending, and are named when they have completed.
#include "client/hooks/dos_device/sockets/records.h"
#include "lab/devices/protocol_stack.h"
#include "lab/shared/host_calls.h"
#include "lab/shared/workstation.h"
#include "platform/base/immortal.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <list>
#include <map>

namespace lab {
namespace {

struct Pending {
    VEV_SOCKET_REQ* request;
    bool isReceive;
    ULONGLONG deadline;
};

struct DosProcess {
    std::list<Pending> pending;
    /// Counts registrations for notices, so that whoever serves an earlier one stops.
    uint32_t registration = 0;
};

base::Immortal<base::CriticalSection> lock;
base::Immortal<std::map<uint32_t, DosProcess>> processes;

std::vector<dos::SocketBuffer> BuffersOf(const VEV_SOCKET_REQ& request)
{
    if (!(request.flags & dos::kVectored))
        return {{static_cast<char*>(request.data), request.length}};
    const auto* list = static_cast<const dos::SocketBuffer*>(request.data);
    return {list, list + request.length};
}

/// Through one buffer of its own. Returns the request as it has ended.
VEV_SOCKET_REQ Transfer(uint16_t opcode, const VEV_SOCKET_REQ& request, uint32_t flags)
{
    std::string data;
    for (const dos::SocketBuffer& buffer : BuffersOf(request))
        data.append(buffer.data, buffer.length);
    VEV_SOCKET_REQ plain = request;
    plain.data = data.data();
    plain.length = data.size();
    plain.flags = flags;
    if (const VEV_STATUS status = PerformSocketCall({.opcode = opcode, .argument = &plain}))
        plain.status = status;
    if (opcode == VEV_OP_RECEIVE && plain.status == VEV_OK) {
        std::string_view rest(data.data(), plain.count);
        for (const dos::SocketBuffer& buffer : BuffersOf(request))
            rest.remove_prefix(rest.copy(buffer.data, buffer.length));
    }
    plain.data = request.data;
    plain.length = request.length;
    plain.flags = request.flags;
    return plain;
}

VEV_STATUS Start(const VEV_SOCKET_CALL& call)
{
    auto& request = *static_cast<VEV_SOCKET_REQ*>(call.argument);
    const bool isReceive = call.opcode == VEV_OP_RECEIVE;
    if (!(request.flags & dos::kLeavePending) || !isReceive)
        request = Transfer(call.opcode, request, 0);
    if (request.flags & dos::kLeavePending && request.status == VEV_OK) {
        const std::scoped_lock held(*lock);
        const ULONGLONG patience = ULONGLONG{request.timeout} * FindWorkstation()->tickMilliseconds;
        (*processes)[call.threadId].pending.push_back(
            {&request, isReceive, request.timeout == VEV_WAIT_FOREVER ? UINT64_MAX : GetTickCount64() + patience});
    }
    return VEV_OK;
}

bool Completes(const Pending& pending)
{
    if (!pending.isReceive)
        return true;
    VEV_SOCKET_REQ outcome = Transfer(VEV_OP_RECEIVE, *pending.request, VEV_SOCKET_NO_WAIT);
    if (outcome.status == VEV_WOULD_BLOCK) {
        if (GetTickCount64() < pending.deadline)
            return false;
        outcome.status = VEV_TIMED_OUT;
    }
    *pending.request = outcome;
    return true;
}

/// The address of a request that has completed, or 0.
uint32_t TakeCompleted(DosProcess& process)
{
    const auto completed = std::ranges::find_if(process.pending, Completes);
    if (completed == process.pending.end())
        return 0;
    const auto address = reinterpret_cast<uintptr_t>(completed->request);
    process.pending.erase(completed);
    return address;
}

VEV_STATUS AwaitNotice(uint32_t number, VEV_SOCKET_NOTIFY& block)
{
    constexpr int kPolls = 100;
    for (int poll = 0; poll < kPolls; ++poll, Sleep(10)) {
        const std::scoped_lock held(*lock);
        const auto process = processes->find(number);
        if (process == processes->end() || process->second.registration != block.reserved)
            return VEV_INTERRUPTED;
        if ((block.notice = TakeCompleted(process->second)))
            return VEV_OK;
    }
    return VEV_TIMED_OUT;
}

VEV_STATUS Notify(const VEV_SOCKET_CALL& call)
{
    auto& block = *static_cast<VEV_SOCKET_NOTIFY*>(call.argument);
    if (block.state == VEV_NOTIFY_REGISTER) {
        const std::scoped_lock held(*lock);
        block.reserved = ++(*processes)[call.threadId].registration;
        return VEV_OK;
    }
    if (block.notice = 0; block.state == VEV_NOTIFY_NEXT_WAIT)
        RecordHostCall(base::Format("driver stack answer %u", block.value));
    return AwaitNotice(call.threadId, block);
}

/// The calls that do not wait.
VEV_STATUS Administer(const VEV_SOCKET_CALL& call)
{
    const std::scoped_lock held(*lock);
    switch (call.opcode) {
    case VEV_OP_OPEN_SESSION:
        (*processes)[call.threadId] = {};
        return VEV_OK;
    case VEV_OP_WAIT: {
        auto& block = *static_cast<VEV_SOCKET_WAIT*>(call.argument);
        block.first = TakeCompleted((*processes)[call.threadId]);
        return block.first ? VEV_OK : VEV_WOULD_BLOCK;
    }
    case VEV_OP_CANCEL: {
        // A send has gone already.
        const auto isIt = [&](const Pending& pending) { return pending.request == call.argument && pending.isReceive; };
        return (*processes)[call.threadId].pending.remove_if(isIt) ? VEV_OK : VEV_NOT_SUPPORTED;
    }
    case VEV_OP_DONE:
        RecordHostCall(base::Format("driver stack done %u", call.threadId));
        std::erase_if(*processes,
                      [&](const auto& entry) { return call.threadId == 0 || entry.first == call.threadId; });
        return PerformSocketCall(call);
    default:
        return PerformSocketCall(call);
    }
}

VEV_STATUS PerformForDos(const VEV_SOCKET_CALL& call)
{
    if (call.opcode == VEV_OP_SEND || call.opcode == VEV_OP_RECEIVE)
        return Start(call);
    return call.opcode == VEV_OP_NOTIFY ? Notify(call) : Administer(call);
}

const DeviceRegistration kDevice(dos::kDosStackDevice, [](ULONG code, std::span<uint8_t> block) {
    return ControlStack(code, block, PerformForDos);
});

} // namespace
} // namespace lab

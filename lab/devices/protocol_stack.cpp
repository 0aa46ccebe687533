// The protocol-stack driver's stand-in. A socket's handle is its port number.
#include "lab/devices/protocol_stack.h"

#include "lab/devices/native_socket.h"
#include "platform/base/immortal.h"

#include <map>

namespace lab {
namespace {

using SocketMap = std::map<uint32_t, std::shared_ptr<NativeSocket>>;

struct Process {
    // Guards the map alone; calls that block run on a socket from Find without it.
    base::CriticalSection lock;
    SocketMap sockets;
    /// Counts registrations for notices, so that whoever serves an earlier one stops.
    std::atomic<uint32_t> registration;
};

base::Immortal<Process> process;

std::shared_ptr<NativeSocket> Find(uint32_t handle)
{
    const std::scoped_lock lock(process->lock);
    const auto found = process->sockets.find(handle);
    // The shared pointer keeps the socket alive through a call that blocks, even if it is closed
    // and erased meanwhile.
    return found == process->sockets.end() ? nullptr : found->second;
}

template <typename Predicate>
size_t CloseWhere(const Predicate& predicate)
{
    const std::scoped_lock lock(process->lock);
    return std::erase_if(process->sockets, [&](const auto& entry) {
        if (!predicate(*entry.second))
            return false;
        // Closing wakes a receive that is waiting, which still holds its own reference and returns
        // as interrupted.
        entry.second->Close();
        return true;
    });
}

VEV_STATUS Open(const VEV_SOCKET_OPEN& block, uint32_t thread)
{
    if (block.family != VEV_FAMILY_NATIVE)
        return VEV_BAD_FAMILY;
    if (block.type != VEV_SOCKET_DATAGRAM && block.type != VEV_SOCKET_SEQUENCED)
        return VEV_BAD_SOCKET_TYPE;
    // Wraps larger numbers into the table: kPortCount + 5 asks for port 5, and kPortCount itself,
    // like 0, for any.
    const uint16_t wanted = block.portWord % kPortCount;
    const auto socket = NativeSocket::Open(wanted, thread);
    // A named port fails because it is in use, a request for any because none could be claimed.
    if (!socket)
        return wanted ? VEV_PORT_IN_USE : VEV_NO_BUFFERS;
    *block.socket = socket->OwnAddress().port;
    *block.local = socket->OwnAddress().Record();
    const std::scoped_lock lock(process->lock);
    process->sockets[*block.socket] = socket;
    return VEV_OK;
}

VEV_STATUS Close(uint16_t handle)
{
    return CloseWhere([&](const NativeSocket& s) { return s.OwnAddress().port == handle; }) ? VEV_OK : VEV_NOT_A_SOCKET;
}

VEV_STATUS Transfer(uint16_t opcode, VEV_SOCKET_REQ& request)
{
    const auto socket = Find(request.socket);
    if (!socket)
        return VEV_NOT_A_SOCKET;
    if (opcode == VEV_OP_CANCEL)
        socket->Cancel();
    else
        request.status = opcode == VEV_OP_SEND ? socket->Send(request) : socket->Receive(request);
    return VEV_OK;
}

/// Here the two values are a socket and a time-out in ticks.
VEV_STATUS Wait(const VEV_SOCKET_WAIT& block)
{
    const auto socket = Find(block.first);
    return socket ? socket->Wait(block.second) : VEV_NOT_A_SOCKET;
}

/// A notice is the handle of a socket on which a datagram has arrived.
VEV_STATUS AwaitNotice(uint32_t registration, uint32_t& notice)
{
    constexpr int kPolls = 100;
    // A hundred polls with 10 milliseconds between them last about a second. The lock is released
    // before each sleep, so that other calls can open, find and close sockets.
    for (int poll = 0; poll < kPolls && registration == process->registration; ++poll, Sleep(10)) {
        const std::scoped_lock lock(process->lock);
        for (const auto& [handle, socket] : process->sockets) {
            // Sockets are asked in the order of their handles, and the first with news ends the
            // call; the others keep theirs for the next one.
            if (socket->TakeNotice()) {
                notice = handle;
                return VEV_OK;
            }
        }
    }
    // A newer registration is reported as an interruption, so that the caller can tell it from a
    // quiet second.
    return registration == process->registration ? VEV_TIMED_OUT : VEV_INTERRUPTED;
}

VEV_STATUS Notify(VEV_SOCKET_NOTIFY& block)
{
    // A call that does not register waits under the registration in force when it starts.
    if (block.state != VEV_NOTIFY_REGISTER)
        return AwaitNotice(process->registration, block.notice);
    ++process->registration;
    return VEV_OK;
}

VEV_STATUS NotifyWindow(const VEV_SOCKET_NOTIFY& block)
{
    // The number is raised and captured before the thread starts, which retires earlier watchers
    // at once. The time-out of AwaitNotice brings the loop back about once a second to see whether
    // the window still exists.
    base::StartThread([window = static_cast<HWND>(block.window), message = block.value, own = ++process->registration] {
        while (own == process->registration && IsWindow(window)) {
            if (uint32_t notice = 0; AwaitNotice(own, notice) == VEV_OK)
                PostMessageA(window, message, notice, 0);
        }
    });
    return VEV_OK;
}

VEV_STATUS Done(uint32_t thread)
{
    // Thread 0 stands for the whole process: all its sockets are closed, and the waits for notices
    // are ended too. Another thread id closes just the sockets opened under it.
    CloseWhere([&](const NativeSocket& socket) { return thread == 0 || socket.OwnerThread() == thread; });
    if (thread == 0)
        ++process->registration;
    return VEV_OK;
}

VEV_STATUS ReadAdapterAddress(VEV_NIC_ADDRESS& block)
{
    block.length = sizeof block.bytes;
    std::copy_n(FindWorkstation()->adapter, sizeof block.bytes, block.bytes);
    return VEV_OK;
}

const DeviceRegistration kDevice(VEV_STACK_DEVICE, [](ULONG code, std::span<uint8_t> block) {
    return ControlStack(code, block, PerformSocketCall);
});

} // namespace

VEV_STATUS PerformSocketCall(const VEV_SOCKET_CALL& call)
{
    // The opcode alone decides what type the argument is cast to, so the caller must pass the
    // block that belongs to it.
    switch (call.opcode) {
    case VEV_OP_OPEN_SOCKET:
        return Open(*static_cast<VEV_SOCKET_OPEN*>(call.argument), call.threadId);
    case VEV_OP_SEND:
    case VEV_OP_RECEIVE:
    case VEV_OP_CANCEL:
        return Transfer(call.opcode, *static_cast<VEV_SOCKET_REQ*>(call.argument));
    case VEV_OP_CLOSE_SOCKET:
        return Close(*static_cast<uint16_t*>(call.argument));
    case VEV_OP_WAIT:
        return Wait(*static_cast<VEV_SOCKET_WAIT*>(call.argument));
    case VEV_OP_NOTIFY_WINDOW:
        return NotifyWindow(*static_cast<VEV_SOCKET_NOTIFY*>(call.argument));
    case VEV_OP_NOTIFY:
        return Notify(*static_cast<VEV_SOCKET_NOTIFY*>(call.argument));
    case VEV_OP_DONE:
        return Done(call.threadId);
    case VEV_OP_NIC_ADDRESS:
        return ReadAdapterAddress(*static_cast<VEV_NIC_ADDRESS*>(call.argument));
    // These succeed without doing anything, and their argument is left untouched.
    case VEV_OP_OPEN_SESSION:
    case VEV_OP_IS_DIALIN:
    case VEV_OP_IOCTL:
    case VEV_OP_CONFIGURE:
    case VEV_OP_GET_PARAMETER:
        return VEV_OK;
    default:
        return VEV_NOT_SUPPORTED;
    }
}

NTSTATUS ControlStack(ULONG code, std::span<uint8_t> block, VEV_STATUS (*perform)(const VEV_SOCKET_CALL&))
{
    // The size has to match exactly before the bytes are read as a call.
    if (code != VEV_STACK_CONTROL_CODE || block.size() != sizeof(VEV_SOCKET_CALL))
        return kNtInvalidRequest;
    auto& call = *reinterpret_cast<VEV_SOCKET_CALL*>(block.data());
    // The call holds a pointer to its argument, which means something only in the process that
    // made it.
    if (call.processId != GetCurrentProcessId())
        return kNtInvalidParameter;
    // The result of the call travels in the block; the status returned here only says that the
    // control was accepted.
    call.result = perform(call);
    return base::kNtSuccess;
}

} // namespace lab

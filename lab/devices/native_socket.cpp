/*
 * Carries the datagrams of native sockets in frames over UDP. Opening claims an entry of the
 * workstation's port table and publishes the UDP port there, where senders on the same machine
 * look it up; traffic for other machines goes to the server's UDP port. Receive, Wait and
 * TakeNotice share Fill, which under m_receiveLock brings in at most one datagram and leaves it in
 * m_queued until Receive takes it. Failures of a send arrive later as frames, and Fill reports
 * them.
 */
#include "lab/devices/native_socket.h"

#include "platform/base/process.h"
#include "platform/base/scope_exit.h"

#include <algorithm>

namespace lab {
namespace {

/// The ports from here up are handed out to sockets that ask for any.
constexpr uint16_t kFirstFreePort = 320;

bool IsRunning(DWORD processId)
{
    if (processId == GetCurrentProcessId())
        return true;
    const base::KernelHandle process(OpenProcess(SYNCHRONIZE, FALSE, processId));
    // A process object is signalled when the process ends, so a time-out means that it still runs.
    // A process that cannot be opened counts as ended.
    return process && WaitForSingleObject(process.Get(), 0) == WAIT_TIMEOUT;
}

/// A port whose process has ended is free.
bool Claim(PortBinding& binding)
{
    DWORD owner = binding.process;
    // The exchange succeeds only if the owner is still the one that was checked, so of two
    // processes that want the same abandoned port one gets it.
    return (owner == 0 || !IsRunning(owner)) && binding.process.compare_exchange_strong(owner, GetCurrentProcessId());
}

/// Goes round the free ports, so that a stale handle seldom names a live socket. The port that was closed last may
/// still get an answer.
uint16_t ClaimAnyPort(Workstation& workstation)
{
    constexpr uint16_t kFreePorts = kPortCount - kFirstFreePort;
    for (int tries = 0; tries < kFreePorts; ++tries) {
        // The counter is kept in the workstation and moves on with every try: at 5 it gives port
        // 325, and the next search starts at 326.
        const uint16_t port = kFirstFreePort + workstation.nextFreePort++ % kFreePorts;
        if (port != workstation.lastClosedPort && Claim(workstation.ports[port]))
            return port;
    }
    return 0;
}

} // namespace

std::shared_ptr<NativeSocket> NativeSocket::Open(uint16_t port, uint32_t ownerThread)
{
    Workstation& workstation = *FindWorkstation();
    auto socket = std::make_shared<NativeSocket>();
    // Zero stands for "any" in the argument and for failure in the result.
    socket->m_port = port == 0 ? ClaimAnyPort(workstation) : Claim(workstation.ports[port]) ? port : 0;
    socket->m_ownerThread = ownerThread;
    if (socket->m_port == 0)
        return nullptr;
    workstation.ports[socket->m_port].udpPort = socket->m_udp.Port();
    return socket;
}

Address NativeSocket::OwnAddress() const
{
    Address address = FindWorkstation()->address;
    address.port = m_port;
    return address;
}

VEV_STATUS NativeSocket::Send(VEV_SOCKET_REQ& request)
{
    request.count = 0;
    if (request.length > kLargestDatagram)
        return VEV_MESSAGE_TOO_LONG;
    // The new sequence number lets Fill tell a failure of this send from a late one of an earlier
    // send, which it ignores.
    const FrameHeader header{.sequence = ++m_sequence,
                             .kind = request.kind,
                             .source = OwnAddress(),
                             .destination = Address::From(request.peer)};
    const std::span data(static_cast<const uint8_t*>(request.data), request.length);
    m_silent = false;

    if (header.destination.IsSameMachine(header.source))
        return SendToWorkstation(header, data);
    // A broadcast goes to this machine as well as to the server. Its local status is dropped, as
    // having no listener here is no failure.
    if (header.destination.network == kBroadcastNetwork)
        SendToWorkstation(header, data);
    m_udp.Send(FindWorkstation()->serverUdpPort, header, data);
    return VEV_OK;
}

VEV_STATUS NativeSocket::SendToWorkstation(const FrameHeader& header, std::span<const uint8_t> data)
{
    const PortBinding& binding = FindWorkstation()->ports[header.destination.port];
    if (!IsRunning(binding.process))
        return VEV_NO_SUCH_PORT;
    m_udp.Send(binding.udpPort, header, data);
    return VEV_OK;
}

VEV_STATUS NativeSocket::Fill(uint32_t ticks)
{
    // Counted before m_closed is read, while Close sets m_closed before it reads the count, so one
    // of the two notices the other.
    ++m_waiters;
    const base::ScopeExit leave([this] { --m_waiters; });
    const Workstation& workstation = *FindWorkstation();
    while (!m_queued) {
        if (m_closed)
            return VEV_INTERRUPTED;
        // Chosen anew for each frame, as m_silent may have changed, and the full time-out starts
        // again. With a tick of 50 milliseconds, 20 ticks wait for one second; 0 ticks only poll.
        const uint64_t tick = m_silent ? workstation.silentTickMilliseconds : workstation.tickMilliseconds;
        auto frame = m_udp.Receive(ticks == VEV_WAIT_FOREVER ? INFINITE : std::min<uint64_t>(ticks * tick, INT32_MAX));
        if (!frame)
            return VEV_TIMED_OUT;
        const FrameHeader& header = frame->header;
        if (header.type == FrameType::Cancel)
            return VEV_INTERRUPTED;
        if (header.type == FrameType::Datagram)
            m_queued = std::move(frame);
        else if (header.sequence == m_sequence && header.type == FrameType::Failure)
            return header.status;
        else if (header.sequence == m_sequence)
            m_silent = true;
    }
    return VEV_OK;
}

VEV_STATUS NativeSocket::Receive(VEV_SOCKET_REQ& request)
{
    const std::scoped_lock lock(m_receiveLock);
    const bool noWait = request.flags & VEV_SOCKET_NO_WAIT;
    request.count = 0;
    if (const VEV_STATUS status = Fill(noWait ? 0 : request.timeout))
        return noWait && status == VEV_TIMED_OUT ? VEV_WOULD_BLOCK : status;

    request.count = m_queued->data.size();
    // The datagram stays queued and the count tells its size: 500 bytes into a buffer of 200 fail
    // with a count of 500, and a second call with room for 500 gets them.
    if (request.count > request.length)
        return VEV_MESSAGE_TOO_LONG;
    std::ranges::copy(m_queued->data, static_cast<uint8_t*>(request.data));
    request.peer = m_queued->header.source.Record();
    request.hops = m_queued->header.source.network == OwnAddress().network ? 0 : 1;
    request.kind = m_queued->header.kind;
    m_queued.reset();
    m_announced = false;
    return VEV_OK;
}

VEV_STATUS NativeSocket::Wait(uint32_t ticks)
{
    const std::scoped_lock lock(m_receiveLock);
    return Fill(ticks);
}

bool NativeSocket::TakeNotice()
{
    // A receive that is waiting holds this lock and will take the datagram itself, so no notice is
    // due, and the caller must not block here.
    if (!TryEnterCriticalSection(m_receiveLock.Get()))
        return false;
    const std::scoped_lock lock(std::adopt_lock, m_receiveLock);
    return Fill(0) == VEV_OK && !std::exchange(m_announced, true);
}

void NativeSocket::Cancel()
{
    // Without a waiter no frame is sent, since it would stay in the UDP socket and interrupt a
    // later receive.
    if (m_waiters > 0)
        m_udp.Send(m_udp.Port(), {.type = FrameType::Cancel});
}

void NativeSocket::Close()
{
    m_closed = true;
    Workstation& workstation = *FindWorkstation();
    // Noted before the port is freed, so that a search for any port passes over it from the moment
    // it is free.
    workstation.lastClosedPort = m_port;
    workstation.ports[m_port].process = 0;
    Cancel();
}

} // namespace lab

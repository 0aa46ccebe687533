#include "lib/api/rpc/winsock.h"

#include "lib/api/tasking/tasker.h"
#include "lib/api/tasking/trace.h"
#include "platform/base/socket_handle.h"

#include <cstring>

namespace api {
namespace {

static_assert(sizeof(sockaddr_in) == sizeof(VEV_PORT));

base::SocketHandle NewDatagramSocket()
{
    [[maybe_unused]] static const int started = [] {
        WSADATA data;
        return WSAStartup(MAKEWORD(1, 1), &data);
    }();
    // Not every IP stack has the reliable datagrams that the servers prefer.
    constexpr int kReliableDatagram = 7;
    base::SocketHandle handle(socket(AF_INET, kReliableDatagram, 0));
    return handle ? std::move(handle) : base::SocketHandle(socket(AF_INET, SOCK_DGRAM, 0));
}

bool SetBlocking(SOCKET socket, bool blocking)
{
    u_long nonBlocking = !blocking;
    return ioctlsocket(socket, FIONBIO, &nonBlocking) == 0;
}

Status WaitUntilReadable(const VEV_SOCKET_REQ& request)
{
    constexpr uint32_t kTicksPerSecond = 5;
    constexpr uint32_t kMicrosecondsPerTick = 200'000;
    timeval limit{static_cast<long>(request.timeout / kTicksPerSecond),
                  static_cast<long>(request.timeout % kTicksPerSecond * kMicrosecondsPerTick)};
    return WhileOthersRun([&] {
        fd_set readable{1, {request.socket}};
        const int ready = select(0, &readable, nullptr, nullptr, request.timeout >= INT32_MAX ? nullptr : &limit);
        if (ready != SOCKET_ERROR)
            return ready > 0 ? VEV_OK : VEV_TIMED_OUT;
        const int error = WSAGetLastError();
        Trace(TraceTopic::WinSock, "(RpcSocketReceive) select returned error %d %d\n", error, VevMapIpErrno(error));
        return VevMapIpErrno(error);
    });
}

} // namespace

Status LastIpStatus()
{
    return VevMapIpErrno(WSAGetLastError());
}

Status OpenIpSocket(uint32_t& handle, VEV_PORT* local, uint16_t port)
{
    base::SocketHandle opened = NewDatagramSocket();
    sockaddr_in address{AF_INET, htons(port)};
    int size = sizeof address;
    const BOOL broadcast = TRUE;
    if (!opened || bind(opened.Get(), reinterpret_cast<sockaddr*>(&address), size) ||
        getsockname(opened.Get(), reinterpret_cast<sockaddr*>(&address), &size) ||
        setsockopt(opened.Get(), SOL_SOCKET, SO_BROADCAST, reinterpret_cast<const char*>(&broadcast), sizeof broadcast))
        return LastIpStatus();
    if (local)
        std::memcpy(local, &address, sizeof address);
    handle = opened.Release();
    return VEV_OK;
}

Status SendIp(VEV_SOCKET_REQ& request)
{
    const auto* peer = reinterpret_cast<const sockaddr*>(&request.peer);
    const auto* data = static_cast<const char*>(request.data);
    bool sent = SetBlocking(request.socket, !(request.flags & VEV_SOCKET_NO_WAIT));
    if (sent && (request.flags & VEV_SOCKET_CONNECTED)) {
        sent = connect(request.socket, peer, sizeof request.peer) == 0 &&
               send(request.socket, data, request.length, 0) != SOCKET_ERROR;
    } else if (sent) {
        sent = sendto(request.socket, data, request.length, 0, peer, sizeof request.peer) != SOCKET_ERROR;
    }
    request.count = 0;
    return request.status = sent ? VEV_OK : LastIpStatus();
}

Status ReceiveIp(VEV_SOCKET_REQ& request)
{
    if (!SetBlocking(request.socket, false)) {
        const Status status = LastIpStatus();
        Trace(TraceTopic::WinSock, "(RpcSocketWait) ioctlsocket returned error: %d\n", status);
        return status;
    }
    auto* data = static_cast<char*>(request.data);
    for (;;) {
        int size = sizeof request.peer;
        const int count =
            (request.flags & VEV_SOCKET_CONNECTED)
                ? recv(request.socket, data, request.length, 0)
                : recvfrom(request.socket, data, request.length, 0, reinterpret_cast<sockaddr*>(&request.peer), &size);
        if (count == SOCKET_ERROR && WSAGetLastError() != WSAEWOULDBLOCK)
            return LastIpStatus();
        if (count != SOCKET_ERROR || (request.flags & VEV_SOCKET_NO_WAIT)) {
            request.count = count == SOCKET_ERROR ? VEV_NOTHING_RECEIVED : count;
            return VEV_OK;
        }
        if (const Status status = WaitUntilReadable(request))
            return status;
    }
}

Status CloseIpSocket(uint32_t handle)
{
    return closesocket(handle) == 0 ? VEV_OK : LastIpStatus();
}

} // namespace api

// Native sockets and WinSock's behind one interface.
#include "lib/api/rpc/socket_layer.h"

#include "lib/api/rpc/winsock.h"
#include "lib/api/tasking/tasker.h"

#include <atomic>

namespace api {
namespace {

std::atomic<TransferHook> sendHook = RpcSocketSend;
std::atomic<TransferHook> receiveHook = RpcSocketReceive;

Status Outcome(Status result, const VEV_SOCKET_REQ& request)
{
    return result ? result : static_cast<Status>(request.status);
}

Status TransferNative(decltype(VevSocketSend)* transfer, VEV_SOCKET_REQ* request)
{
    if (request->flags & VEV_SOCKET_NO_WAIT)
        return transfer(request);
    return WhileOthersRun([&] { return transfer(request); });
}

} // namespace

void SetTransferHooks(TransferHook send, TransferHook receive)
{
    sendHook = send;
    receiveHook = receive;
}

Status Send(uint32_t kind, uint32_t type, VEV_SOCKET_REQ& request)
{
    return Outcome(sendHook.load()(kind, type, &request), request);
}

Status Receive(uint32_t kind, uint32_t type, VEV_SOCKET_REQ& request)
{
    return Outcome(receiveHook.load()(kind, type, &request), request);
}

} // namespace api

VEV_STATUS WINAPI RpcOpenSocket(uint32_t* socket, uint32_t kind, uint32_t type, uint16_t protocol, VEV_PORT* local,
                                uint16_t portWord)
{
    if (kind == VEV_FAMILY_NATIVE)
        return VevOpenSocket(socket, kind, type, protocol, local, portWord);
    return socket ? api::OpenIpSocket(*socket, local, portWord) : VEV_BAD_ARGUMENT;
}

VEV_STATUS WINAPI RpcSocketSend(uint32_t kind, uint32_t, VEV_SOCKET_REQ* request)
{
    if (!request)
        return VEV_BAD_ARGUMENT;
    return kind == VEV_FAMILY_NATIVE ? api::TransferNative(VevSocketSend, request) : api::SendIp(*request);
}

VEV_STATUS WINAPI RpcSocketReceive(uint32_t kind, uint32_t, VEV_SOCKET_REQ* request)
{
    if (!request)
        return VEV_BAD_ARGUMENT;
    if (kind == VEV_FAMILY_NATIVE)
        return api::TransferNative(VevSocketReceive, request);
    request->status = api::ReceiveIp(*request);
    return VEV_OK;
}

VEV_STATUS WINAPI RpcSocketWait(uint32_t first, uint16_t second)
{
    return api::WhileOthersRun([&] { return VevSocketWait(first, second); });
}

VEV_STATUS WINAPI RpcCloseSocket(uint32_t socket, uint32_t kind, uint32_t)
{
    return kind == VEV_FAMILY_NATIVE ? VevCloseSocket(socket) : api::CloseIpSocket(socket);
}

// Socket operations for tasks: they always wait, and let the other tasks run meanwhile.
#include "lib/api/rpc/socket_layer.h"
#include "lib/api/rpc/winsock.h"
#include "lib/api/tasking/tasker.h"

#include <winsock2.h>

namespace api {
namespace {

VEV_SOCKET_REQ* Waiting(VEV_SOCKET_REQ* request)
{
    if (request)
        request->flags &= ~VEV_SOCKET_NO_WAIT;
    return request;
}

Status WINAPI TaskSend(uint32_t kind, uint32_t type, VEV_SOCKET_REQ* request)
{
    return RpcSocketSend(kind, type, Waiting(request));
}

Status WINAPI TaskReceive(uint32_t kind, uint32_t type, VEV_SOCKET_REQ* request)
{
    return RpcSocketReceive(kind, type, Waiting(request));
}

/// `operation` returns a byte count or SOCKET_ERROR.
template <typename Operation>
Status OnStream(VEV_SOCKET_REQ* request, const Operation& operation)
{
    if (!Waiting(request))
        return VEV_BAD_ARGUMENT;
    return WhileOthersRun([&] {
        const int count = operation(reinterpret_cast<sockaddr*>(&request->peer), static_cast<char*>(request->data));
        const Status status = count == SOCKET_ERROR ? LastIpStatus() : VEV_OK;
        request->count = status ? 0 : count;
        request->status = status;
        return status;
    });
}

} // namespace

void UseTaskSockets()
{
    SetTransferHooks(TaskSend, TaskReceive);
}

} // namespace api

VEV_STATUS WINAPI VevTaskSocketAccept(uint32_t listener, VEV_SOCKET_REQ* request)
{
    return api::OnStream(request, [&](sockaddr* peer, char*) {
        int size = sizeof request->peer;
        request->socket = accept(listener, peer, &size);
        return request->socket == INVALID_SOCKET ? SOCKET_ERROR : 0;
    });
}

VEV_STATUS WINAPI VevTaskSocketConnect(VEV_SOCKET_REQ* request)
{
    return api::OnStream(request,
                         [&](sockaddr* peer, char*) { return connect(request->socket, peer, sizeof(VEV_PORT)); });
}

VEV_STATUS WINAPI VevTaskSocketTcpReceive(VEV_SOCKET_REQ* request)
{
    return api::OnStream(request,
                         [&](sockaddr*, char* data) { return recv(request->socket, data, request->length, 0); });
}

VEV_STATUS WINAPI VevTaskSocketTcpSend(VEV_SOCKET_REQ* request)
{
    return api::OnStream(request,
                         [&](sockaddr*, char* data) { return send(request->socket, data, request->length, 0); });
}

VEV_STATUS WINAPI VevTaskSocketReceive(VEV_SOCKET_REQ* request)
{
    return api::TaskReceive(VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, request);
}

VEV_STATUS WINAPI VevTaskSocketSend(VEV_SOCKET_REQ* request)
{
    return api::TaskSend(VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, request);
}

void WINAPI VevTaskSocketWait()
{
    api::FatalTaskerError(VEV_TASKER_UNSUPPORTED);
}

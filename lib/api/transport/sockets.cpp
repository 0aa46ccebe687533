// Native sockets: each function is one request to the protocol stack.
#include "lib/api/transport/protocol_stack.h"
#include "platform/base/service.h"

#include <algorithm>

using api::SocketCall;

namespace {

Status Submit(uint16_t opcode, VEV_SOCKET_REQ* request, uint32_t threadId)
{
    if (!request)
        return VEV_BAD_ARGUMENT;
    request->status = VEV_OK;
    return SocketCall(opcode, request, threadId);
}

} // namespace

VEV_STATUS WINAPI VevOpenSocketEx(uint32_t* socket, uint16_t family, uint16_t type, uint16_t protocol, VEV_PORT* local,
                                  uint16_t portWord, uint32_t threadId)
{
    if (!socket)
        return VEV_BAD_ARGUMENT;
    *socket = 0;
    VEV_PORT unwanted;
    VEV_SOCKET_OPEN block{0, family, type, protocol, 0, portWord, socket, local ? local : &unwanted};
    return SocketCall(VEV_OP_OPEN_SOCKET, &block, threadId);
}

VEV_STATUS WINAPI VevOpenSocket(uint32_t* socket, uint16_t family, uint16_t type, uint16_t protocol, VEV_PORT* local,
                                uint16_t portWord)
{
    return VevOpenSocketEx(socket, family, type, protocol, local, portWord, 0);
}

VEV_STATUS WINAPI VevCloseSocketEx(uint16_t socket, uint32_t threadId)
{
    return SocketCall(VEV_OP_CLOSE_SOCKET, &socket, threadId);
}

VEV_STATUS WINAPI VevCloseSocket(uint16_t socket)
{
    return VevCloseSocketEx(socket, 0);
}

VEV_STATUS WINAPI VevSocketSendEx(VEV_SOCKET_REQ* request, uint32_t threadId)
{
    return Submit(VEV_OP_SEND, request, threadId);
}

VEV_STATUS WINAPI VevSocketSend(VEV_SOCKET_REQ* request)
{
    return VevSocketSendEx(request, 0);
}

VEV_STATUS WINAPI VevSocketReceiveEx(VEV_SOCKET_REQ* request, uint32_t threadId)
{
    return Submit(VEV_OP_RECEIVE, request, threadId);
}

VEV_STATUS WINAPI VevSocketReceive(VEV_SOCKET_REQ* request)
{
    return VevSocketReceiveEx(request, 0);
}

VEV_STATUS WINAPI VevSocketWaitEx(uint32_t first, uint16_t second, uint32_t threadId)
{
    VEV_SOCKET_WAIT block{0, second, first};
    return SocketCall(VEV_OP_WAIT, &block, threadId);
}

VEV_STATUS WINAPI VevSocketWait(uint32_t first, uint16_t second)
{
    return VevSocketWaitEx(first, second, 0);
}

VEV_STATUS WINAPI VevCancelSocketRequestEx(VEV_SOCKET_REQ* request, uint32_t threadId)
{
    return Submit(VEV_OP_CANCEL, request, threadId);
}

VEV_STATUS WINAPI VevCancelSocketRequest(VEV_SOCKET_REQ* request)
{
    return VevCancelSocketRequestEx(request, 0);
}

VEV_STATUS WINAPI VevThreadDoneEx(uint32_t threadId)
{
    return SocketCall(VEV_OP_DONE, nullptr, threadId);
}

VEV_STATUS WINAPI VevIsDialin(void* block)
{
    return SocketCall(VEV_OP_IS_DIALIN, block);
}

VEV_STATUS WINAPI VevGetNicAddress(uint8_t* address, int32_t* length)
{
    if (!address || !length)
        return VEV_BAD_ARGUMENT;
    VEV_NIC_ADDRESS block{sizeof block.bytes};
    if (const Status status = SocketCall(VEV_OP_NIC_ADDRESS, &block))
        return status;
    const int32_t capacity = std::exchange(*length, std::clamp<int32_t>(block.length, 0, sizeof block.bytes));
    std::copy_n(block.bytes, std::min(capacity, *length), address);
    return capacity < *length ? VEV_WOULD_BLOCK : VEV_OK;
}

VEV_STATUS WINAPI VevGetNetAddrs(VEV_PORT* address, uint16_t* count)
{
    if (!address || !count)
        return VEV_BAD_ARGUMENT;
    *count = 0;
    uint32_t socket;
    if (VEV_PORT own; VevOpenSocket(&socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, &own,
                                    VEV_ANY_PORT) == VEV_OK) {
        *address = own;
        *count = 1;
        VevCloseSocket(socket);
    }
    return VEV_OK;
}

VEV_STATUS WINAPI soioctl(uint32_t a, uint32_t b, uint32_t c, uint32_t d, uint32_t e, uint32_t f)
{
    uint32_t block[] = {a, b, c, d, e, f};
    return SocketCall(VEV_OP_IOCTL, block);
}

VEV_STATUS WINAPI soconfig(uint32_t selector, uint32_t a, uint32_t b)
{
    if (selector == VEV_CONFIG_PRIVILEGED && !base::OpenServiceManager(SC_MANAGER_ALL_ACCESS))
        return VEV_ACCESS_DENIED;
    uint32_t block[] = {selector, a, b};
    return SocketCall(VEV_OP_CONFIGURE, block);
}

VEV_STATUS WINAPI sogparam(uint32_t a, uint32_t b, uint32_t c, uint32_t d, uint32_t e, uint32_t f, uint32_t g,
                           uint32_t h)
{
    uint32_t block[] = {a, b, c, d, e, f, g, h};
    return SocketCall(VEV_OP_GET_PARAMETER, block);
}

// The IP side of the socket layer. An IP port record is a WinSock address.
#pragma once

#include "lib/wire/status.h"
#include "orvex/sockets.h"

namespace api {

/// The status for the calling thread's last WinSock error.
Status LastIpStatus();

Status OpenIpSocket(uint32_t& handle, VEV_PORT* local, uint16_t port);
Status SendIp(VEV_SOCKET_REQ& request);
Status ReceiveIp(VEV_SOCKET_REQ& request);
Status CloseIpSocket(uint32_t handle);

} // namespace api

#pragma once

#include <winsock2.h>

#include "platform/base/handle.h"

namespace base {

using SocketHandle = Handle<SOCKET, closesocket, -1>;

} // namespace base

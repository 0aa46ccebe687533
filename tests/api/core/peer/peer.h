// usage: api_peer ping | name USER | daemon MODE
#pragma once

#include <cstdint>

namespace peer {

/// Where "ping" sends its four bytes.
constexpr uint16_t kPingPort = 300;

/// "daemon" serves versions 1 and 2 of an interface on this port, with at most two tasks, in a tasking mode.
constexpr uint16_t kDaemonPort = 200;
constexpr uint16_t kInterface = 200;
constexpr uint16_t kEcho = 1;
constexpr uint16_t kLargeReply = 2;
constexpr uint16_t kLargeReplySize = 3000;

} // namespace peer

// Where the Windows NT and the Windows 95 build of SENDMSG differ.
#pragma once

#include <cstdint>

namespace sendmsg {

/// Every byte of the port that is tried when the default assistance service's own cannot be found.
extern const uint8_t kUnknownPortByte;

} // namespace sendmsg

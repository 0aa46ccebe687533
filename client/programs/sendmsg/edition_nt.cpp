#include "client/programs/sendmsg/edition.h"

namespace sendmsg {

const uint8_t kUnknownPortByte = 0xFF;

} // namespace sendmsg

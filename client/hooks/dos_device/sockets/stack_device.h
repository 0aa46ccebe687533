// The box's line to the protocol-stack driver, which opens at its first use. Any thread may call.
#pragma once

#include "orvex/types.h"

namespace dos {

VEV_STATUS CallStack(uint16_t opcode, uint16_t process, void* argument = nullptr);
/// Tells the driver that the whole box is done, if it has ever heard of it.
void CloseStack();

} // namespace dos

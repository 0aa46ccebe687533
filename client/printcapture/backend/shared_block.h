// The state of the printer ports, in memory that every process shares. Any of them may write it at any time, so its
// texts are never trusted to be terminated.
#pragma once

#include "orvex/print_backend.h"

namespace psb {

constexpr VEV_PSB_SLOT kInitialSlot{0, 0, 0, 0, 0, "", "(input)", "Standard", "PCText", 0, 10, 0, 1, 3, -1, 0};

struct SharedBlock {
    VEV_PSB_SLOT slots[VEV_PSB_PORTS];
    char batchDestination[VEV_PSB_TEXT_SIZE];
    char batchBanner[VEV_PSB_TEXT_SIZE];
};
static_assert(sizeof(SharedBlock) == 69760);

/// Opens the block at first use, and keeps it until the library is freed. Null when it cannot be had.
SharedBlock* Block();

/// Null also for a port that does not exist.
VEV_PSB_SLOT* Slot(uint32_t port);

} // namespace psb

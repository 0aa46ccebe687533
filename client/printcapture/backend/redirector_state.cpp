#include "client/printcapture/backend/shared_block.h"

namespace psb {
namespace {

uint32_t* State(uint32_t port, uint32_t kind)
{
    VEV_PSB_SLOT* slot = Slot(port);
    if (!slot)
        return nullptr;
    switch (kind) {
    case VEV_PSB_STATE_JOB_OPEN:
        return &slot->jobOpen;
    case VEV_PSB_STATE_SERVING:
        return &slot->serving;
    case VEV_PSB_STATE_BUSY:
        return &slot->busy;
    default:
        return nullptr;
    }
}

} // namespace
} // namespace psb

uint32_t WINAPI PsbGetSignal(uint32_t port)
{
    VEV_PSB_SLOT* slot = psb::Slot(port);
    return slot ? __atomic_exchange_n(&slot->signal, VEV_PSB_SIGNAL_NONE, __ATOMIC_SEQ_CST) : VEV_PSB_SIGNAL_NONE;
}

void WINAPI PsbSetState(uint32_t port, uint32_t kind, uint32_t value)
{
    if (uint32_t* state = psb::State(port, kind))
        *state = value;
}

uint32_t WINAPI PsbGetState(uint32_t port, uint32_t kind)
{
    const uint32_t* state = psb::State(port, kind);
    return state ? *state : 0;
}

int32_t WINAPI PsbGetTimeout(uint32_t port)
{
    constexpr int32_t kNever = -1;
    const VEV_PSB_SLOT* slot = psb::Slot(port);
    if (!slot)
        return 0;
    return slot->timeout ? static_cast<int32_t>(slot->timeout) : kNever;
}

void WINAPI PsbSetCounter(uint32_t port, uint32_t value)
{
    if (VEV_PSB_SLOT* slot = psb::Slot(port))
        slot->countDown = value;
}

uint32_t WINAPI PsbCountDown(uint32_t port)
{
    VEV_PSB_SLOT* slot = psb::Slot(port);
    uint32_t count = slot ? slot->countDown : 0;
    // Another program may end the document at the same moment.
    while (count && !__atomic_compare_exchange_n(&slot->countDown, &count, count - 1, false, __ATOMIC_SEQ_CST,
                                                 __ATOMIC_SEQ_CST)) {
    }
    return count;
}

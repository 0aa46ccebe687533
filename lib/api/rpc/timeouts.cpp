#include "lib/api/rpc/timeouts.h"

#include "lib/wire/rpc.h"
#include "orvex/rpc_statistics.h"
#include "platform/base/immortal.h"
#include "platform/base/sync.h"

namespace api {
namespace {

constexpr uint16_t kTicksPerSecond = 5;
constexpr rpc::Procedure kControl{{VEV_RPC_CONTROL_INTERFACE}, VEV_RPC_CONTROL_PROCEDURE, 900_ticks};

base::Immortal<base::CriticalSection> timeoutLock;
TimeoutTicks timeouts{25, 75, 1500};

bool AreUsable(const TimeoutTicks& ticks)
{
    return ticks.front() != 0 && ticks.back() != 0;
}

Status ControlTimeouts(const VEV_PORT& service, uint16_t type, TimeoutTicks& ticks)
{
    uint16_t answeredType;
    const Status status = rpc::Call(service, kControl, rpc::In(type, ticks), rpc::Out(answeredType, ticks));
    return status == VEV_OK && answeredType != type ? VEV_BAD_MESSAGE : status;
}

} // namespace

TimeoutTicks LocalTimeouts()
{
    const std::scoped_lock lock(*timeoutLock);
    return timeouts;
}

bool SetLocalTimeouts(const TimeoutTicks& ticks)
{
    const std::scoped_lock lock(*timeoutLock);
    if (AreUsable(ticks))
        timeouts = ticks;
    return AreUsable(ticks);
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevGetNetrpcTimeOutValues(const VEV_PORT* service, uint16_t* first, uint16_t* second, uint16_t* third)
{
    if (!first || !second || !third)
        return VEV_BAD_ARGUMENT;
    TimeoutTicks ticks{};
    if (!service)
        ticks = LocalTimeouts();
    else if (const Status status = ControlTimeouts(*service, VEV_CONTROL_GET_TIMEOUTS, ticks))
        return status;
    *first = ticks[0] / kTicksPerSecond;
    *second = ticks[1] / kTicksPerSecond;
    *third = ticks[2] / kTicksPerSecond;
    return VEV_OK;
}

VEV_STATUS WINAPI VevSetNetrpcTimeOutValues(const VEV_PORT* service, uint16_t first, uint16_t second, uint16_t third)
{
    TimeoutTicks ticks{first, second, third};
    if (!AreUsable(ticks) || std::ranges::max(ticks) > UINT16_MAX / kTicksPerSecond)
        return VEV_BAD_ARGUMENT;
    for (uint16_t& value : ticks)
        value *= kTicksPerSecond;
    if (service)
        return ControlTimeouts(*service, VEV_CONTROL_SET_TIMEOUTS, ticks);
    SetLocalTimeouts(ticks);
    return VEV_OK;
}

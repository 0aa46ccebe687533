// The process's three time-out values, which the toolkit only keeps for a server program's administrators.
#pragma once

#include <array>
#include <cstdint>

namespace api {

using TimeoutTicks = std::array<uint16_t, 3>;

TimeoutTicks LocalTimeouts();
/// False, and nothing changes, when the first or the third is 0.
bool SetLocalTimeouts(const TimeoutTicks& ticks);

} // namespace api

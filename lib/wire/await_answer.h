// Waiting for an answer on a socket to which anybody can send.
#pragma once

#include "lib/wire/status.h"

#include <windows.h>

namespace wire {

/// Runs `receive(ticks)` until it fails or `isAnswer()`. What is no answer leaves only the rest of the time.
template <typename Receive, typename Check>
Status AwaitAnswer(uint32_t timeout, const Receive& receive, const Check& isAnswer)
{
    constexpr DWORD kTickMilliseconds = 200;
    const DWORD start = GetTickCount();
    uint32_t passed = 0;
    do {
        if (const Status status = receive(timeout - passed); status || isAnswer())
            return status;
        passed = (GetTickCount() - start) / kTickMilliseconds;
    } while (passed < timeout);
    return VEV_TIMED_OUT;
}

} // namespace wire

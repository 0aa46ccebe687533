#pragma once

#include "platform/appfw/automation/com_ptr.h"
#include "platform/base/sync.h"

#include <gtest/gtest.h>

namespace test {

/// Runs `body` on a thread with an apartment of its own, and serves its calls to this thread's objects meanwhile.
inline void InOtherApartment(const std::function<void()>& body)
{
    const base::KernelHandle thread = base::StartThread([&] {
        const appfw::OleApartment apartment;
        EXPECT_NO_THROW(body());
    });
    HANDLE handle = thread.Get();
    DWORD index = 0;
    CoWaitForMultipleHandles(0, INFINITE, 1, &handle, &index);
}

} // namespace test

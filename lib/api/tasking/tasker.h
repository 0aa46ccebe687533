// Cooperative tasking: only the task that holds the tasker lock runs, and it gives the lock up while it blocks.
#pragma once

#include "orvex/tasking.h"

#include <functional>

namespace api {

/// True when the calling thread is a cooperative task, which then no longer holds the lock.
bool LeaveTasker();
/// Takes the lock back. A task that was marked for deletion meanwhile ends here.
void ReenterTasker();

/// Runs a call that may block, letting the other tasks run meanwhile.
template <typename Call>
auto WhileOthersRun(const Call& call)
{
    const bool left = LeaveTasker();
    const auto result = call();
    if (left)
        ReenterTasker();
    return result;
}

bool IsTasking();
[[noreturn]] void FatalTaskerError(VEV_STATUS error);

/// Limits the daemon tasks that run at once, and starts idle threads for some of them.
void ConfigureDaemonTasks(uint32_t most, uint32_t preallocated);

/// Waits for posts of a task event until `claim` succeeds. It is tried under the lock that posting takes, so a post
/// that follows the change which `claim` waits for cannot be lost.
void AwaitTaskEvent(uint32_t id, const std::function<bool()>& claim);

/// Has remote calls and searches block as tasks do.
void UseTaskSockets();

} // namespace api

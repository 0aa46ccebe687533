// Cooperative tasking: only the task that holds the tasker lock runs, and it gives the lock up while it blocks.
#pragma once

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

} // namespace api

/*
 * Keeps one atomic count, which each ComObject raises when made and lowers when destroyed.
 */
#include "platform/appfw/automation/com_object.h"

namespace appfw {
namespace {

std::atomic<long> serverLocks = 0;

} // namespace

void LockServer()
{
    ++serverLocks;
}

void UnlockServer()
{
    --serverLocks;
}

bool IsServerLocked()
{
    return serverLocks > 0;
}

} // namespace appfw

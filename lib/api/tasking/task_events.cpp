// How tasks wait for each other: numbered events, and the program's own critical sections.
#include "lib/api/tasking/tasker.h"
#include "lib/api/tasking/trace.h"
#include "lib/wire/status.h"
#include "platform/base/immortal.h"
#include "platform/base/sync.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <memory>

namespace api {
namespace {

struct TaskEvent {
    uint32_t id = 0;
    long waiters = 0;
    base::KernelHandle wakeOne;
    /// Shared with the present waiters. A post takes it away, so that a task that waits again is not woken again.
    std::shared_ptr<base::KernelHandle> wakeAll;
};

struct Table {
    base::CriticalSection lock;
    std::array<TaskEvent, 256> events;
};

base::Immortal<Table> table;

/// An id keeps its entry for the life of the process. Null when the table is full.
TaskEvent* EventFor(uint32_t id)
{
    const auto event =
        std::ranges::find_if(table->events, [&](const TaskEvent& e) { return !e.wakeOne || e.id == id; });
    if (event == table->events.end())
        return nullptr;
    if (!event->wakeOne)
        *event = {id, 0, base::MakeAutoEvent()};
    return event;
}

/// Entered with the table locked.
Status Wait(std::unique_lock<base::CriticalSection> lock, uint32_t id, DWORD milliseconds)
{
    TaskEvent* event = EventFor(id);
    if (!event)
        return VEV_TASKER_TOO_MANY_EVENTS;
    ++event->waiters;
    if (!event->wakeAll)
        event->wakeAll = std::make_shared<base::KernelHandle>(base::MakeManualEvent());
    const auto wakeAll = event->wakeAll;
    lock.unlock();

    return WhileOthersRun([&] {
        const HANDLE either[] = {event->wakeOne.Get(), wakeAll->Get()};
        if (WaitForMultipleObjects(std::size(either), either, FALSE, milliseconds) == WAIT_FAILED)
            std::printf("(VevWaitTimeoutTaskEvent) WaitForMultipleObjects failed: \t\t    %ld\n", GetLastError());
        const std::scoped_lock again(table->lock);
        if (--event->waiters == 0)
            ResetEvent(event->wakeOne.Get());
        return VEV_OK;
    });
}

Status OnSection(void* section, decltype(EnterCriticalSection)* operation)
{
    operation(static_cast<CRITICAL_SECTION*>(section));
    return VEV_OK;
}

} // namespace

void AwaitTaskEvent(uint32_t id, const std::function<bool()>& claim)
{
    for (;;) {
        std::unique_lock lock(table->lock);
        if (claim())
            return;
        if (Wait(std::move(lock), id, INFINITE) != VEV_OK)
            VevDelayTask(1);
    }
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevPostTaskEvent(uint32_t id, uint16_t all)
{
    const std::scoped_lock lock(table->lock);
    TaskEvent* event = EventFor(id);
    if (!event)
        return VEV_TASKER_TOO_MANY_EVENTS;
    Trace(TraceTopic::Events, "(VevPostTaskEvent) Pulse event %ld, match %d, waiters %ld\n", static_cast<long>(id), all,
          event->waiters);
    if (all && event->wakeAll)
        SetEvent(std::exchange(event->wakeAll, nullptr)->Get());
    else if (!all && event->waiters > 0)
        SetEvent(event->wakeOne.Get());
    return VEV_OK;
}

VEV_STATUS WINAPI VevWaitTaskEvent(uint32_t id)
{
    return VevTimeoutWaitTaskEvent(id, -1);
}

VEV_STATUS WINAPI VevTimeoutWaitTaskEvent(uint32_t id, int32_t seconds)
{
    const DWORD milliseconds = seconds == -1 ? INFINITE : std::clamp<int64_t>(seconds * 1000ll, 0, INFINITE - 1);
    return Wait(std::unique_lock(table->lock), id, milliseconds);
}

VEV_STATUS WINAPI VevInitMutex(void* section)
{
    return OnSection(section, InitializeCriticalSection);
}

VEV_STATUS WINAPI VevDeleteMutex(void* section)
{
    return OnSection(section, DeleteCriticalSection);
}

VEV_STATUS WINAPI VevLockMutex(void* section)
{
    return OnSection(section, EnterCriticalSection);
}

VEV_STATUS WINAPI VevUnlockMutex(void* section)
{
    return OnSection(section, LeaveCriticalSection);
}

// Tasks are threads with a control block.
#include "lib/api/tasking/tasker.h"
#include "lib/api/tasking/trace.h"
#include "platform/base/immortal.h"
#include "platform/base/memory.h"
#include "platform/base/sync.h"

#include <process.h>

#include <atomic>
#include <cstdarg>
#include <cstdio>

namespace api {
namespace {

constexpr uint32_t kDaemonTaskEnded = 0xFFFFFFFF;

struct Tasker {
    std::atomic<bool> initialised;
    std::atomic<bool> cooperative;
    base::CriticalSection running;

    base::CriticalSection lock; ///< guards what follows
    VEV_TASK* idle = nullptr;
    uint32_t daemonTasks = 0;
    uint32_t mostDaemonTasks = 0;
};

base::Immortal<Tasker> tasker;

DWORD Slot()
{
    static const DWORD slot = TlsAlloc();
    return slot;
}

VEV_TASK* CurrentTask()
{
    return static_cast<VEV_TASK*>(TlsGetValue(Slot()));
}

unsigned AddressOf(const VEV_TASK* task)
{
    return reinterpret_cast<uintptr_t>(task);
}

void Release(VEV_TASK* task)
{
    const base::MallocPtr<VEV_TASK> block(task);
    const base::KernelHandle thread(task->thread);
    const base::KernelHandle startEvent(task->startEvent);
}

unsigned WINAPI RunTaskThread(void* task)
{
    VevStartTask(static_cast<VEV_TASK*>(task));
    return 0;
}

/// A block whose thread waits to be started; null when there is no thread to be had.
VEV_TASK* NewTask(uint32_t flags)
{
    VEV_TASK* task = base::Allocate<VEV_TASK>().release();
    if (!task || !(task->startEvent = base::MakeManualEvent().Release()))
        FatalTaskerError(VEV_TASKER_NO_MEMORY);
    task->flags = flags;
    task->thread = reinterpret_cast<HANDLE>(_beginthreadex(nullptr, 0, RunTaskThread, task, 0, nullptr));
    if (task->thread)
        return task;
    Release(task);
    return nullptr;
}

void AddIdle(VEV_TASK* task)
{
    const std::scoped_lock lock(tasker->lock);
    task->next = std::exchange(tasker->idle, task);
}

VEV_TASK* TakeIdle()
{
    const std::scoped_lock lock(tasker->lock);
    return tasker->idle ? std::exchange(tasker->idle, tasker->idle->next) : nullptr;
}

void RemoveIdle(const VEV_TASK* task)
{
    const std::scoped_lock lock(tasker->lock);
    for (VEV_TASK** link = &tasker->idle; *link; link = &(*link)->next) {
        if (*link == task) {
            *link = task->next;
            return;
        }
    }
}

void CountOut()
{
    {
        const std::scoped_lock lock(tasker->lock);
        --tasker->daemonTasks;
    }
    VevPostTaskEvent(kDaemonTaskEnded, TRUE);
}

VEV_TASK* TakeDaemonTask()
{
    AwaitTaskEvent(kDaemonTaskEnded, [] {
        const std::scoped_lock lock(tasker->lock);
        if (tasker->mostDaemonTasks == 0)
            FatalTaskerError(VEV_TASKER_NOT_SET_UP);
        return tasker->daemonTasks < tasker->mostDaemonTasks && ++tasker->daemonTasks;
    });
    VEV_TASK* task = TakeIdle();
    if (task) {
        Trace(TraceTopic::Tasks, "(VevCreateTask) using prealloc'd tcb 0x%x from daemontcbQ\n", AddressOf(task));
    } else {
        Trace(TraceTopic::Tasks, "Preallocated resources gone. Mallocing.\n");
        task = NewTask(0);
    }
    if (task)
        task->flags |= VEV_TCB_COUNTED;
    else
        CountOut();
    return task;
}

/// The caller removes the arguments, so a function may take fewer than it is given.
template <size_t... kIndex>
void Call(const VEV_TASK& task, std::index_sequence<kIndex...>)
{
    reinterpret_cast<void (*)(decltype(kIndex)...)>(task.function)(task.arguments[kIndex]...);
}

} // namespace

bool LeaveTasker()
{
    if (!tasker->cooperative || !CurrentTask())
        return false;
    tasker->running.unlock();
    return true;
}

void ReenterTasker()
{
    tasker->running.lock();
    if (CurrentTask()->flags & VEV_TCB_DELETED)
        VevTerminateTask();
}

bool IsTasking()
{
    return tasker->initialised;
}

void FatalTaskerError(VEV_STATUS error)
{
    std::printf("Fatal tasker error: %d\n", error);
    std::fflush(stdout);
    ExitProcess(error);
}

void ConfigureDaemonTasks(uint32_t most, uint32_t preallocated)
{
    const std::scoped_lock lock(tasker->lock);
    tasker->mostDaemonTasks = most;
    while (preallocated-- > 0) {
        VEV_TASK* task = NewTask(VEV_TCB_PREALLOCATED);
        if (!task)
            FatalTaskerError(VEV_TASKER_NO_MEMORY);
        AddIdle(task);
    }
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevInitTasking()
{
    return VevInitTaskingEx(VEV_TASKING_COOPERATIVE);
}

VEV_STATUS WINAPI VevInitTaskingEx(uint16_t mode)
{
    // A second call must not take the lock twice.
    LeaveTasker();
    if (!CurrentTask()) {
        VEV_TASK* task = base::Allocate<VEV_TASK>().release();
        if (!task || !TlsSetValue(Slot(), task))
            FatalTaskerError(VEV_TASKER_NO_MEMORY);
        task->flags = VEV_TCB_MAIN;
        task->thread = OpenThread(THREAD_TERMINATE | SYNCHRONIZE, FALSE, GetCurrentThreadId());
    }
    UseTaskSockets();
    tasker->cooperative = mode == VEV_TASKING_COOPERATIVE;
    tasker->initialised = true;
    if (tasker->cooperative)
        ReenterTasker();
    return VEV_OK;
}

VEV_TASK* VevCreateTask(uint32_t flags, VEV_TASK_FUNCTION function, unsigned count, ...)
{
    if (!IsTasking())
        FatalTaskerError(VEV_TASKER_NOT_SET_UP);
    if (count > VEV_TASK_ARGUMENTS)
        FatalTaskerError(VEV_TASKER_NO_MEMORY);
    VEV_TASK* task = (flags & VEV_TASK_DAEMON) ? TakeDaemonTask() : NewTask(0);
    if (!task)
        return nullptr;

    task->function = function;
    va_list arguments;
    va_start(arguments, count);
    for (unsigned i = 0; i < VEV_TASK_ARGUMENTS; ++i)
        task->arguments[i] = i < count ? va_arg(arguments, uint32_t) : 0;
    va_end(arguments);
    SetEvent(task->startEvent);
    if (flags & VEV_TASK_YIELD)
        VevDelayTask(0);
    return task;
}

void WINAPI VevStartTask(VEV_TASK* task)
{
    SetThreadPriority(GetCurrentThread(), THREAD_PRIORITY_NORMAL);
    TlsSetValue(Slot(), task);
    for (;;) {
        WaitForSingleObject(task->startEvent, INFINITE);
        ResetEvent(task->startEvent);
        if (tasker->cooperative)
            ReenterTasker();
        Call(*task, std::make_index_sequence<VEV_TASK_ARGUMENTS>());
        if (!(task->flags & VEV_TCB_PREALLOCATED))
            VevTerminateTask();

        Trace(TraceTopic::Tasks, "(VevStartTask) saving tcb 0x%x on daemontcbQ\n", AddressOf(task));
        task->flags &= ~VEV_TCB_COUNTED;
        AddIdle(task);
        CountOut();
        LeaveTasker();
    }
}

void WINAPI VevTerminateTask()
{
    if (VEV_TASK* task = CurrentTask()) {
        if (const auto cleanUp = std::exchange(task->cleanUp, nullptr))
            cleanUp();
        RemoveIdle(task);
        if (task->flags & VEV_TCB_COUNTED)
            CountOut();
        LeaveTasker();
        TlsSetValue(Slot(), nullptr);
        Release(task);
    }
    _endthreadex(0);
}

void WINAPI VevDeleteTask(VEV_TASK* task)
{
    if (!task)
        return;
    if (task == CurrentTask())
        VevTerminateTask();
    RemoveIdle(task);
    if (tasker->cooperative) {
        task->flags |= VEV_TCB_DELETED;
        SetEvent(task->startEvent);
        return;
    }
    TerminateThread(task->thread, 0);
    WaitForSingleObject(task->thread, INFINITE);
    if (task->flags & VEV_TCB_COUNTED)
        CountOut();
    Release(task);
}

void WINAPI VevDelayTask(uint32_t seconds)
{
    WhileOthersRun([&] { return SleepEx(std::min<uint64_t>(seconds * 1000ull, INFINITE - 1), FALSE); });
}

void WINAPI VevTaskDebug(uint32_t topics)
{
    SetTraceTopics(topics);
}

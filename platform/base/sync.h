// Locks, events and threads.
#pragma once

#include "platform/base/handle.h"

#include <functional>
#include <mutex>

namespace base {

/// A recursive lock within one process, for std::scoped_lock and std::unique_lock.
class CriticalSection {
public:
    CriticalSection() { InitializeCriticalSection(&m_section); }
    CriticalSection(const CriticalSection&) = delete;
    CriticalSection& operator=(const CriticalSection&) = delete;
    ~CriticalSection() { DeleteCriticalSection(&m_section); }

    void lock() { EnterCriticalSection(&m_section); }
    void unlock() { LeaveCriticalSection(&m_section); }
    CRITICAL_SECTION* Get() { return &m_section; }

private:
    CRITICAL_SECTION m_section;
};

/// Holds a kernel mutex for a scope; tests false when the wait ran out. A mutex whose holder died counts as obtained.
class MutexHold {
public:
    MutexHold(HANDLE mutex, DWORD milliseconds);
    explicit operator bool() const { return static_cast<bool>(m_held); }

private:
    Handle<HANDLE, ReleaseMutex> m_held;
};

/// Security for named objects that the programs of every account on the machine share.
SECURITY_ATTRIBUTES* OpenToEveryone();

KernelHandle MakeManualEvent(bool signalled = false);
KernelHandle MakeAutoEvent(bool signalled = false);

/// Runs `body` on a new thread, which lives on when the handle is closed. An exception ends only the thread.
/// The handle is empty when the thread could not be started.
KernelHandle StartThread(std::function<void()> body, DWORD flags = 0, size_t stackSize = 0);

} // namespace base

// Threads, with and without windows, and the wait that keeps COM objects reachable.
#pragma once

#include "platform/base/handle.h"

#include <atomic>
#include <cstdlib>
#include <functional>
#include <memory>

namespace appfw {

/// Waits for a kernel object. In a single-threaded apartment, other threads can meanwhile call its COM objects and
/// send to its windows, but neither input nor other posted messages are dispatched. False when the time ran out.
bool WaitServingCom(HANDLE object, DWORD milliseconds = INFINITE);

/// A thread that runs one function. It goes on when this object is destroyed.
class WorkerThread {
public:
    bool Start(std::function<void()> body, int priority = THREAD_PRIORITY_NORMAL);
    bool IsRunning() const;
    /// Serves COM calls meanwhile. True when the thread has ended or was never started.
    bool Wait(DWORD milliseconds = INFINITE) const;
    HANDLE Handle() const { return m_thread.Get(); }

private:
    base::KernelHandle m_thread;
};

/// A thread with a message loop. Make it with std::make_shared: it holds a share of itself while it runs, so whoever
/// is handed a plain pointer to a running one can keep it safely through shared_from_this.
class MessageThread : public std::enable_shared_from_this<MessageThread> {
public:
    MessageThread() = default;
    MessageThread(const MessageThread&) = delete;
    MessageThread& operator=(const MessageThread&) = delete;
    virtual ~MessageThread() = default;

    /// The calling thread's object, if it has one.
    static MessageThread* Current();

    /// Returns once the thread can take messages.
    bool Start(int priority = THREAD_PRIORITY_NORMAL);
    bool IsRunning() const { return m_worker.IsRunning(); }
    bool Post(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    /// Serves COM calls meanwhile. False when it still runs.
    bool Wait(DWORD milliseconds) const { return m_worker.Wait(milliseconds); }
    /// Posts WM_QUIT, which also ends the thread's dialogs, and waits serving COM calls. False when it still runs.
    bool Stop(DWORD milliseconds);

    /// For any thread to read. The first dialog, sheet or frame of the thread is its main window, until it is gone.
    HWND MainWindow() const { return m_mainWindow; }
    void SetMainWindow(HWND window);
    /// Whether InitInstance is still at work on the first window.
    bool IsOpening() const { return m_opening; }

    /// Sees every queued message first, also during DoModal; true swallows it.
    virtual bool PreTranslateMessage(MSG&) { return false; }

protected:
    /// Runs on the thread before its message loop; false ends the thread.
    virtual bool InitInstance() { return true; }
    virtual void ExitInstance() {}

    /// InitInstance, the message loop and ExitInstance on the calling thread. Returns the code of WM_QUIT.
    int Run();
    /// What Run returns when InitInstance answers false: failure, unless the work was done without a loop.
    void SetExitCode(int code) { m_exitCode = code; }

private:
    WorkerThread m_worker;
    int m_exitCode = EXIT_FAILURE;
    std::atomic<DWORD> m_id = 0;
    std::atomic<HWND> m_mainWindow = nullptr;
    std::atomic<bool> m_opening = false;
};

/// Waits for one message and dispatches it. False on WM_QUIT, which stays in the queue.
bool PumpMessage();
/// Dispatches what is queued, to keep a window alive during long work. False on WM_QUIT, which stays in the queue.
bool PumpPendingMessages();

/// Whether the calling thread has been told to end.
bool IsQuitting();

/// What a thread's main window is sent when the queue has run empty.
UINT IdleMessage();

} // namespace appfw

#include "platform/appfw/threads.h"

#include "platform/appfw/guarded.h"
#include "platform/appfw/window.h"
#include "platform/base/scope_exit.h"
#include "platform/base/sync.h"

#include <objbase.h>

namespace appfw {
namespace {

/// The message by which a caret blinks.
constexpr UINT kSystemTimer = 0x118;

thread_local MessageThread* currentThread = nullptr;

bool IsSignalled(HANDLE object)
{
    return WaitForSingleObject(object, 0) == WAIT_OBJECT_0;
}

bool QueueIsEmpty()
{
    MSG message;
    return !PeekMessageA(&message, nullptr, 0, 0, PM_NOREMOVE);
}

bool PreTranslate(MSG& message)
{
    if (currentThread && currentThread->PreTranslateMessage(message))
        return true;
    for (HWND window = message.hwnd; window; window = CWnd(window).Style() & WS_CHILD ? GetParent(window) : nullptr) {
        if (CWnd* object = CWnd::FromHandle(window); object && object->PreTranslateMessage(message))
            return true;
    }
    return false;
}

/// False for WM_QUIT, which is put back for the loops further out.
bool Deliver(MSG& message)
{
    if (message.message == WM_QUIT) {
        PostQuitMessage(message.wParam);
        return false;
    }
    if (!ReportingFailure(true, [&] { return PreTranslate(message); })) {
        TranslateMessage(&message);
        DispatchMessageA(&message);
    }
    return true;
}

int RunMessageLoop(const MessageThread& thread)
{
    // Updating the bars causes painting, which must not cause another update.
    bool stale = true;
    for (MSG message;;) {
        if (stale && QueueIsEmpty()) {
            CWnd(thread.MainWindow()).Send(IdleMessage());
            stale = false;
        }
        if (GetMessageA(&message, nullptr, 0, 0) <= 0)
            return message.wParam;
        stale |= message.message != WM_PAINT && message.message != kSystemTimer;
        Deliver(message);
    }
}

} // namespace

bool WaitServingCom(HANDLE object, DWORD milliseconds)
{
    if (IsSignalled(object))
        return true;
    // The wait wakes only for new messages, and a call may have been queued before the last one was fetched.
    PostThreadMessageA(GetCurrentThreadId(), WM_NULL, 0, 0);
    DWORD index = 0;
    return CoWaitForMultipleHandles(0, milliseconds, 1, &object, &index) == S_OK;
}

bool WorkerThread::Start(std::function<void()> body, int priority)
{
    m_thread = base::StartThread(std::move(body));
    if (m_thread)
        SetThreadPriority(m_thread.Get(), priority);
    return static_cast<bool>(m_thread);
}

bool WorkerThread::IsRunning() const
{
    return m_thread && !IsSignalled(m_thread.Get());
}

bool WorkerThread::Wait(DWORD milliseconds) const
{
    return !m_thread || WaitServingCom(m_thread.Get(), milliseconds);
}

MessageThread* MessageThread::Current()
{
    return currentThread;
}

bool MessageThread::Start(int priority)
{
    m_opening = true;
    const base::KernelHandle ready = base::MakeManualEvent();
    const auto body = [self = shared_from_this(), ready = ready.Get()] {
        // Looking at the queue makes it.
        QueueIsEmpty();
        self->m_id = GetCurrentThreadId();
        SetEvent(ready);
        self->Run();
    };
    return ready && m_worker.Start(body, priority) && WaitForSingleObject(ready.Get(), INFINITE) == WAIT_OBJECT_0;
}

bool MessageThread::Post(UINT message, WPARAM wParam, LPARAM lParam) const
{
    const DWORD id = m_id;
    return id && PostThreadMessageA(id, message, wParam, lParam);
}

bool MessageThread::Stop(DWORD milliseconds)
{
    const auto keepAlive = weak_from_this().lock();
    Post(WM_QUIT);
    return m_worker.Wait(milliseconds);
}

void MessageThread::SetMainWindow(HWND window)
{
    m_mainWindow = window;
    m_opening = false;
}

int MessageThread::Run()
{
    m_id = GetCurrentThreadId();
    const base::ScopeExit leave([this, outer = std::exchange(currentThread, this)] {
        currentThread = outer;
        m_id = 0;
    });
    const bool started = ReportingFailure(false, [this] { return InitInstance(); });
    m_opening = false;
    const int code = started ? RunMessageLoop(*this) : m_exitCode;
    ExitInstance();
    return code;
}

bool PumpMessage()
{
    MSG message;
    return GetMessageA(&message, nullptr, 0, 0) != -1 && Deliver(message);
}

bool PumpPendingMessages()
{
    for (MSG message; PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE);) {
        if (!Deliver(message))
            return false;
    }
    return true;
}

bool IsQuitting()
{
    MSG message;
    return PeekMessageA(&message, nullptr, WM_QUIT, WM_QUIT, PM_NOREMOVE);
}

UINT IdleMessage()
{
    static const UINT id = RegisterWindowMessageA("OrvexIdle");
    return id;
}

} // namespace appfw

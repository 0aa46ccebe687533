// The console's share of a thread on which a module shows a sheet, a wizard or a question.
#pragma once

#include "platform/appfw/threads.h"

namespace console {

/// For the main thread only.
class ModuleThread {
public:
    explicit ModuleThread(appfw::MessageThread& thread) : m_thread(thread.weak_from_this().lock()) {}
    ModuleThread(const ModuleThread&) = delete;
    ModuleThread& operator=(const ModuleThread&) = delete;
    /// Closes the window. The thread goes on until it is done, for which it may need a server's answer.
    ~ModuleThread();

    /// Also while the window is still to come. A thread lives on when its window has closed.
    bool IsShowing() const;
    /// Brings the window to the front, or the dialog that it has opened.
    void Raise() const;

    /// Waits a while for all the threads whose windows were closed. False when one still runs.
    static bool AwaitClosed();

private:
    std::shared_ptr<appfw::MessageThread> m_thread;
};

} // namespace console

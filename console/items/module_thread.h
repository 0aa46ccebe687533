// The console's share of a thread on which a module shows a sheet or a wizard.
#pragma once

#include "platform/appfw/threads.h"

namespace console {

class ModuleThread {
public:
    /// Takes what a module's Show export returned, null included.
    explicit ModuleThread(appfw::MessageThread* thread);
    ModuleThread(const ModuleThread&) = delete;
    ModuleThread& operator=(const ModuleThread&) = delete;
    /// Stops the thread, by force when asking does not help.
    ~ModuleThread();

    /// A thread lives on when its window has closed.
    bool IsShowing() const;
    /// Brings the window to the front, or the dialog that it has opened.
    void Raise() const;
    /// Closes the window, and waits a while for the thread. False when it still runs.
    bool AskToStop() const;

private:
    std::shared_ptr<appfw::MessageThread> m_thread;
};

} // namespace console

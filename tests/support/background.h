// Lets a test go on while code that blocks, such as a modal dialog, runs on another thread.
#pragma once

#include "platform/base/handle.h"

#include <functional>
#include <string>

namespace test {

/// Like Eventually, but dispatches this thread's messages, and gives up when an unexpected message box was met.
bool EventuallyPumping(const std::function<bool()>& condition);
/// The same, throwing "Waited in vain for WHAT".
void Await(const std::string& what, const std::function<bool()>& condition);

/// Runs a function on a thread of its own, in a single-threaded apartment. What it throws fails the test.
class Background {
public:
    explicit Background(std::function<void()> body);
    /// Posts WM_QUIT, so that a failed test leaves no dialog behind, and waits.
    ~Background();

    bool IsDone() const;
    void Join() const;

private:
    base::KernelHandle m_thread;
};

} // namespace test

/*
 * Waits for conditions while this thread's messages keep flowing, so that windows and COM calls
 * that depend on it are not held up. Poll does the waiting for everything here, including the end
 * of a Background thread.
 */
#include "tests/support/background.h"

#include "platform/appfw/automation/com_ptr.h"
#include "platform/base/sync.h"
#include "tests/support/message_boxes.h"
#include "tests/support/wait.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace test {
namespace {

constexpr DWORD kPollInterval = 10;

void DispatchQueued()
{
    for (MSG message; PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE);) {
        TranslateMessage(&message);
        DispatchMessageA(&message);
    }
}

bool Poll(const std::function<bool()>& condition)
{
    const ULONGLONG start = GetTickCount64();
    for (DispatchQueued(); !condition(); DispatchQueued()) {
        if (GetTickCount64() - start > kPatience)
            return false;
        // Wakes early for a message; the 10 ms limit catches conditions that change without one.
        MsgWaitForMultipleObjects(0, nullptr, FALSE, kPollInterval, QS_ALLINPUT);
    }
    return true;
}

} // namespace

bool EventuallyPumping(const std::function<bool()>& condition)
{
    const int boxesBefore = UnexpectedMessageBoxes();
    bool holds = false;
    // A new message box also ends the polling, but `holds` keeps the condition's own result, so
    // the caller then gets false.
    Poll([&] { return (holds = condition()) || UnexpectedMessageBoxes() != boxesBefore; });
    return holds;
}

void Await(const std::string& what, const std::function<bool()>& condition)
{
    if (!EventuallyPumping(condition))
        throw std::runtime_error("Waited in vain for " + what);
}

Background::Background(std::function<void()> body)
    : m_thread(base::StartThread([body = std::move(body)] {
          // Outlives `body`, whose COM objects need the apartment until they are released.
          const appfw::OleApartment apartment;
          try {
              body();
          } catch (const std::exception& failure) {
              ADD_FAILURE() << "In the background: " << failure.what();
          }
      }))
{
}

Background::~Background()
{
    // Posting fails until the thread has a queue.
    bool posted = false;
    // Uses Poll, not Await, since a destructor must not throw. Each round retries the post until
    // it succeeds once.
    const bool ended = Poll([&] {
        posted = posted || PostThreadMessageA(GetThreadId(m_thread.Get()), WM_QUIT, 0, 0);
        return IsDone();
    });
    EXPECT_TRUE(ended) << "A background thread did not end";
}

bool Background::IsDone() const
{
    return WaitForSingleObject(m_thread.Get(), 0) == WAIT_OBJECT_0;
}

void Background::Join() const
{
    Await("a background thread to end", [this] { return IsDone(); });
}

} // namespace test

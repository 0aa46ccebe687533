#include "tests/support/message_boxes.h"

#include "platform/base/scope_exit.h"
#include "platform/base/sync.h"
#include "tests/support/window_access.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>

namespace test {
namespace {

constexpr DWORD kWatchInterval = 500;
/// How many looks a box may stand before it counts as unexpected. A test may first take a screenshot of it.
constexpr int kLooksOfGrace = 12;

/// Looked up early: that needs the loader's lock, which a library that complains while it starts is holding.
const HMODULE kUser32 = GetModuleHandleA("user32.dll");

std::atomic<int> unexpected = 0;
std::atomic<int> answering = 0;

HWND FindMessageBox()
{
    const auto windows = VisibleTopLevelWindows();
    const auto found = std::ranges::find_if(windows, IsMessageBox);
    return found == windows.end() ? nullptr : *found;
}

ShownMessage Read(HWND box)
{
    ShownMessage shown{TextOfWindow(box)};
    for (const HWND child : ChildrenOf(box)) {
        if (HasClass(child, "Static") && (StyleOf(child) & SS_TYPEMASK) != SS_ICON)
            shown.text += TextOfWindow(child);
    }
    return shown;
}

bool HasButton(HWND box, int button)
{
    return IsWindowVisible(GetDlgItem(box, button));
}

void FailAndDismiss(HWND box)
{
    const ShownMessage shown = Read(box);
    ADD_FAILURE() << "Unexpected message box \"" << shown.caption << "\": " << shown.text;
    ++unexpected;
    for (const int button : {IDCANCEL, IDNO, IDABORT, IDOK}) {
        if (HasButton(box, button)) {
            SendNotifyMessageA(box, WM_COMMAND, button, 0);
            return;
        }
    }
}

void Watch()
{
    HWND standing = nullptr;
    for (int looks = 0;; Sleep(kWatchInterval)) {
        const HWND box = answering ? nullptr : FindMessageBox();
        looks = box && box == std::exchange(standing, box) ? looks + 1 : 0;
        if (looks == kLooksOfGrace)
            FailAndDismiss(box);
    }
}

/// A box must not outlive its test, or the next one would answer it.
class LeftoverCheck : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override
    {
        if (const HWND box = FindMessageBox())
            FailAndDismiss(box);
    }
};

ShownMessage PressButton(int button)
{
    ++answering;
    const base::ScopeExit done([] { --answering; });

    HWND box = nullptr;
    Await("a message box", [&] { return (box = FindMessageBox()) != nullptr; });
    const ShownMessage shown = Read(box);
    if (!HasButton(box, button))
        throw std::runtime_error("No button " + std::to_string(button) + " in the message box: " + shown.text);
    // When a sent message ends a box, Wine drops the next one in its thread's queue, which may be a COM call.
    PostMessageA(box, WM_COMMAND, button, 0);
    Await("the message box to close", [&] { return !IsWindow(box); });
    return shown;
}

} // namespace

bool IsMessageBox(HWND window)
{
    // It belongs to no module, or to a system library, which has the same address in every process.
    const auto module = reinterpret_cast<HMODULE>(GetWindowLongPtrA(window, GWLP_HINSTANCE));
    const auto isTextOrButton = [](HWND child) { return HasClass(child, "Static") || HasClass(child, "Button"); };
    return HasClass(window, kDialogClass) && (!module || module == kUser32) &&
           std::ranges::all_of(ChildrenOf(window), isTextOrButton);
}

ShownMessage AnswerCaptionedMessageBox(int button)
{
    const ShownMessage shown = PressButton(button);
    AwaitActions();
    return shown;
}

std::string AnswerMessageBox(int button)
{
    return AnswerCaptionedMessageBox(button).text;
}

ExpectedMessageBox::ExpectedMessageBox(int button) : m_answering([this, button] { m_shown = PressButton(button); }) {}

const ShownMessage& ExpectedMessageBox::Shown() const
{
    m_answering.Join();
    // What the box held up goes on now.
    AwaitActions();
    return m_shown;
}

int UnexpectedMessageBoxes()
{
    return unexpected;
}

void WatchForMessageBoxes()
{
    testing::UnitTest::GetInstance()->listeners().Append(std::make_unique<LeftoverCheck>().release());
    // Wine loads its display driver on the first use of the desktop. Were that the watcher's, it would deadlock with
    // a test that is loading a library which registers a window class.
    GetDesktopWindow();
    base::StartThread(Watch);
}

} // namespace test

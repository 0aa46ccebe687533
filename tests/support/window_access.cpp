#include "tests/support/window_access.h"

#include "platform/base/strings.h"
#include "platform/base/sync.h"
#include "tests/support/background.h"

#include <algorithm>
#include <atomic>
#include <list>
#include <memory>
#include <stdexcept>

namespace test {
namespace {

constexpr size_t kRecordRoom = 256;

struct Action {
    std::shared_ptr<std::atomic<bool>> done;
    DWORD targetThread;
    std::vector<HWND> windowsBefore;
};

/// Only the test's thread acts.
std::list<Action> actions;

bool IsDone(const Action& action)
{
    return *action.done;
}

bool OpenedDialog(const Action& action)
{
    return std::ranges::any_of(VisibleTopLevelWindows(), [&](HWND window) {
        return GetWindowThreadProcessId(window, nullptr) == action.targetThread && HasClass(window, kDialogClass) &&
               std::ranges::count(action.windowsBefore, window) == 0;
    });
}

BOOL CALLBACK CollectIfVisible(HWND window, LPARAM list)
{
    if (IsWindowVisible(window))
        reinterpret_cast<std::vector<HWND>*>(list)->push_back(window);
    return TRUE;
}

using Body = std::function<void()>;

DWORD WINAPI RunBody(void* body)
{
    (*std::unique_ptr<Body>(static_cast<Body*>(body)))();
    return 0;
}

base::KernelHandle OpenProcessOf(HWND window)
{
    DWORD id = 0;
    GetWindowThreadProcessId(window, &id);
    return base::KernelHandle(OpenProcess(PROCESS_VM_OPERATION | PROCESS_VM_READ | PROCESS_VM_WRITE, FALSE, id));
}

} // namespace

std::vector<HWND> VisibleTopLevelWindows()
{
    std::vector<HWND> windows;
    EnumWindows(CollectIfVisible, reinterpret_cast<LPARAM>(&windows));
    return windows;
}

std::vector<HWND> ChildrenOf(HWND parent)
{
    std::vector<HWND> children;
    for (HWND child = GetWindow(parent, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        children.push_back(child);
    return children;
}

bool HasClass(HWND window, std::string_view className)
{
    char name[MAX_PATH] = {};
    GetClassNameA(window, name, sizeof name);
    return base::EqualsNoCase(name, className);
}

DWORD StyleOf(HWND window)
{
    return GetWindowLongA(window, GWL_STYLE);
}

std::string TextOfWindow(HWND window)
{
    std::string text(std::max<LRESULT>(SendMessageA(window, WM_GETTEXTLENGTH, 0, 0), 0), '\0');
    SendMessageA(window, WM_GETTEXT, text.size() + 1, reinterpret_cast<LPARAM>(text.data()));
    return text.c_str();
}

void Act(HWND target, std::function<void()> action)
{
    Action& started = actions.emplace_back(std::make_shared<std::atomic<bool>>(false));
    started.targetThread = GetWindowThreadProcessId(target, nullptr);
    started.windowsBefore = VisibleTopLevelWindows();
    Body body = [=, action = std::move(action), done = started.done, targetThread = started.targetThread,
                 caller = GetCurrentThreadId()] {
        action();
        // A message that is sent does not wake the loop that updates toolbars and status panes.
        PostThreadMessageA(targetThread, WM_NULL, 0, 0);
        *done = true;
        PostThreadMessageA(caller, WM_NULL, 0, 0);
    };
    // The pool's threads wait for more, since starting one takes the emulator longer than most actions.
    QueueUserWorkItem(RunBody, std::make_unique<Body>(std::move(body)).release(), WT_EXECUTELONGFUNCTION);
    AwaitActions();
}

void AwaitActions()
{
    Await("a window to finish its work", [] {
        actions.remove_if(IsDone);
        return std::ranges::all_of(actions, OpenedDialog);
    });
}

int AwaitText(const std::string& text, const std::function<std::vector<std::string>()>& list)
{
    std::vector<std::string> texts;
    if (!EventuallyPumping([&] { return std::ranges::count(texts = list(), text) > 0; }))
        throw std::runtime_error("No \"" + text + "\" among: " + base::Join(texts, ", "));
    return std::ranges::find(texts, text) - texts.begin();
}

RemoteMemory::RemoteMemory(HWND window)
    : m_window(window), m_process(OpenProcessOf(window)),
      m_block(static_cast<char*>(
          VirtualAllocEx(m_process.Get(), nullptr, kTextSize + kRecordRoom, MEM_COMMIT | MEM_RESERVE, PAGE_READWRITE)))
{
}

RemoteMemory::~RemoteMemory()
{
    VirtualFreeEx(m_process.Get(), m_block, 0, MEM_RELEASE);
}

LRESULT RemoteMemory::Send(UINT message, WPARAM wParam, void* record, size_t size) const
{
    if (!m_block)
        return 0;
    char* const copy = m_block + kTextSize;
    WriteProcessMemory(m_process.Get(), copy, record, size, nullptr);
    const LRESULT result = SendMessageA(m_window, message, wParam, reinterpret_cast<LPARAM>(copy));
    ReadProcessMemory(m_process.Get(), copy, record, size, nullptr);
    return result;
}

std::string RemoteMemory::Text() const
{
    char text[kTextSize] = {};
    ReadProcessMemory(m_process.Get(), m_block, text, sizeof text, nullptr);
    return std::string(base::TextIn(text));
}

} // namespace test

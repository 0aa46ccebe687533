// What the window driver is made of: looking at, and acting on, the windows of any thread or process.
#pragma once

#include "platform/base/handle.h"

#include <functional>
#include <string>
#include <vector>

namespace test {

constexpr char kDialogClass[] = "#32770";

/// From the top down.
std::vector<HWND> VisibleTopLevelWindows();
std::vector<HWND> ChildrenOf(HWND parent);
bool HasClass(HWND window, std::string_view className);
DWORD StyleOf(HWND window);
std::string TextOfWindow(HWND window);

/// Runs `action`, which sends messages to `target`, on a thread of its own, and then calls AwaitActions.
/// The action may outlive the call, so it must capture by value.
void Act(HWND target, std::function<void()> action);
/// Waits until every action is done, or is held up by a dialog that it opened.
void AwaitActions();

/// Waits until a list holds a text, and returns its position.
int AwaitText(const std::string& text, const std::function<std::vector<std::string>()>& list);

/// Memory in a window's process, for the messages of common controls, whose pointers Windows does not carry across.
class RemoteMemory {
public:
    static constexpr int kTextSize = 1024;

    explicit RemoteMemory(HWND window);
    RemoteMemory(const RemoteMemory&) = delete;
    RemoteMemory& operator=(const RemoteMemory&) = delete;
    ~RemoteMemory();

    /// Sends a message whose lParam points at a copy of `record`, and copies the record back.
    template <typename Record>
    LRESULT Send(UINT message, WPARAM wParam, Record& record) const
    {
        return Send(message, wParam, &record, sizeof record);
    }

    /// Where a record may have the control write a text, which Text then reads.
    char* TextAddress() const { return m_block; }
    std::string Text() const;

private:
    LRESULT Send(UINT message, WPARAM wParam, void* record, size_t size) const;

    HWND m_window;
    base::KernelHandle m_process;
    char* m_block;
};

} // namespace test

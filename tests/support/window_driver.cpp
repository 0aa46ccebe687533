// Windows, and the standard controls of dialogs.
#include "tests/support/window_driver.h"

#include "platform/base/strings.h"
#include "platform/base/wide_strings.h"
#include "tests/support/screenshot.h"
#include "tests/support/window_access.h"

#include <commctrl.h>

#include <algorithm>
#include <stdexcept>

namespace test {
namespace {

/// Breadth first, and not into hidden pages or the parts of a combo box.
HWND FindInside(HWND root, const std::function<bool(HWND)>& wanted)
{
    std::vector<HWND> queue = ChildrenOf(root);
    for (size_t next = 0; next < queue.size(); ++next) {
        const HWND window = queue[next];
        if (wanted(window))
            return window;
        const bool hiddenPage = HasClass(window, kDialogClass) && !(StyleOf(window) & WS_VISIBLE);
        if (!hiddenPage && !HasClass(window, WC_COMBOBOXA))
            std::ranges::copy(ChildrenOf(window), std::back_inserter(queue));
    }
    return nullptr;
}

HWND FocusOfThread(HWND window)
{
    GUITHREADINFO thread{sizeof thread};
    GetGUIThreadInfo(GetWindowThreadProcessId(window, nullptr), &thread);
    return thread.hwndFocus;
}

void GiveFocus(HWND control)
{
    SendMessageA(GetAncestor(control, GA_ROOT), WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(control), TRUE);
}

void NotifyParent(HWND control, UINT code)
{
    SendMessageA(GetParent(control), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(control), code),
                 reinterpret_cast<LPARAM>(control));
}

bool IsComboBox(HWND control)
{
    return HasClass(control, WC_COMBOBOXA);
}

void ChooseLine(HWND control, int line)
{
    GiveFocus(control);
    if (IsComboBox(control)) {
        SendMessageA(control, CB_SETCURSEL, line, 0);
        NotifyParent(control, CBN_SELENDOK);
    } else if (StyleOf(control) & (LBS_MULTIPLESEL | LBS_EXTENDEDSEL)) {
        SendMessageA(control, LB_SETSEL, !SendMessageA(control, LB_GETSEL, line, 0), line);
        SendMessageA(control, LB_SETCARETINDEX, line, FALSE);
    } else {
        SendMessageA(control, LB_SETCURSEL, line, 0);
    }
    NotifyParent(control, LBN_SELCHANGE);
}

} // namespace

std::optional<Window> Window::Find(std::string_view title)
{
    for (const HWND window : VisibleTopLevelWindows()) {
        // This reads the title without a message, which a busy window would not answer.
        wchar_t caption[RemoteMemory::kTextSize] = {};
        InternalGetWindowText(window, caption, std::size(caption));
        if (base::Narrow(caption).find(title) != title.npos && !IsMessageBox(window))
            return Window(window);
    }
    return std::nullopt;
}

Window Window::Await(std::string_view title)
{
    std::optional<Window> found;
    test::Await("the window \"" + std::string(title) + '"', [&] { return (found = Find(title)).has_value(); });
    return *found;
}

Window Window::Item(UINT id) const
{
    const HWND control =
        FindInside(m_window, [id](HWND window) { return GetDlgCtrlID(window) == static_cast<int>(id); });
    if (!control)
        throw std::runtime_error(base::Format("No control %u in \"%s\"", id, Text().c_str()));
    return Window(control);
}

Window Window::ItemOfClass(std::string_view className) const
{
    const HWND control = FindInside(m_window, [&](HWND window) { return HasClass(window, className); });
    if (!control)
        throw std::runtime_error("No " + std::string(className) + " in \"" + Text() + '"');
    return Window(control);
}

HWND Window::Usable(UINT id) const
{
    test::Await(base::Format("control %u to be usable", id),
                [&] { return IsVisible(id) && IsEnabled(id) && IsWindowEnabled(m_window); });
    return Item(id).m_window;
}

std::string Window::Text() const
{
    return TextOfWindow(m_window);
}

bool Window::IsEnabled(UINT id) const
{
    // A control is as good as disabled on a page that is.
    for (HWND window = Item(id).m_window; window && window != m_window; window = GetParent(window)) {
        if (!IsWindowEnabled(window))
            return false;
    }
    return true;
}

bool Window::IsChecked(UINT id) const
{
    return SendMessageA(Item(id).m_window, BM_GETCHECK, 0, 0) == BST_CHECKED;
}

bool Window::HasFocus(UINT id) const
{
    const HWND control = Item(id).m_window;
    const HWND focus = FocusOfThread(control);
    return focus == control || IsChild(control, focus);
}

void Window::Type(UINT id, const std::string& text) const
{
    const HWND control = Usable(id);
    const HWND edit = IsComboBox(control) ? Window(control).ItemOfClass(WC_EDITA).m_window : control;
    Act(control, [=] {
        GiveFocus(control);
        SendMessageA(edit, EM_SETSEL, 0, -1);
        SendMessageA(edit, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(text.c_str()));
    });
}

void Window::Focus(UINT id) const
{
    const HWND control = Usable(id);
    if (HasClass(GetAncestor(control, GA_ROOT), kDialogClass))
        return Act(control, [=] { GiveFocus(control); });
    // Only a dialog moves its focus on request; elsewhere it takes a thread that shares the window's input.
    Act(control, [=] {
        const DWORD owner = GetWindowThreadProcessId(control, nullptr);
        AttachThreadInput(GetCurrentThreadId(), owner, TRUE);
        SetFocus(control);
        AttachThreadInput(GetCurrentThreadId(), owner, FALSE);
    });
}

void Window::Click(UINT id) const
{
    Window(Usable(id)).Send(BM_CLICK);
}

void Window::Check(UINT id, bool checked) const
{
    if (IsChecked(id) != checked)
        Click(id);
}

void Window::CloseWith(UINT id) const
{
    Click(id);
    AwaitClosed();
}

void Window::Close() const
{
    Send(WM_CLOSE);
    AwaitClosed();
}

void Window::AwaitClosed() const
{
    test::Await("a window to close", [this] { return !IsWindow(m_window); });
    AwaitActions();
}

void Window::Command(UINT id) const
{
    Send(WM_COMMAND, id);
}

void Window::Notify(UINT id, UINT code) const
{
    const HWND control = Usable(id);
    Act(control, [=] { NotifyParent(control, code); });
}

void Window::Press(UINT virtualKey) const
{
    const HWND focus = FocusOfThread(m_window);
    const HWND target = IsChild(m_window, focus) ? focus : m_window;
    PostMessageA(target, WM_KEYDOWN, virtualKey, 1);
    PostMessageA(target, WM_KEYUP, virtualKey, MAKELPARAM(1, KF_UP | KF_REPEAT));
}

void Window::Send(UINT message, WPARAM wParam, LPARAM lParam) const
{
    Act(m_window, [=, window = m_window] { SendMessageA(window, message, wParam, lParam); });
}

Texts Window::Lines(UINT id) const
{
    const HWND control = Item(id).m_window;
    const bool combo = IsComboBox(control);
    Texts lines(std::max<LRESULT>(SendMessageA(control, combo ? CB_GETCOUNT : LB_GETCOUNT, 0, 0), 0));
    for (size_t line = 0; line < lines.size(); ++line) {
        // From another process the text arrives wide, whichever form is asked for.
        wchar_t text[RemoteMemory::kTextSize] = {};
        SendMessageW(control, combo ? CB_GETLBTEXT : LB_GETTEXT, line, reinterpret_cast<LPARAM>(text));
        lines[line] = base::Narrow(text);
    }
    return lines;
}

Texts Window::SelectedLines(UINT id) const
{
    const HWND control = Item(id).m_window;
    Texts selected;
    for (int line = 0; const std::string& text : Lines(id)) {
        if (IsComboBox(control) ? SendMessageA(control, CB_GETCURSEL, 0, 0) == line
                                : SendMessageA(control, LB_GETSEL, line, 0) > 0)
            selected.push_back(text);
        ++line;
    }
    return selected;
}

void Window::Choose(UINT id, const std::string& line) const
{
    const HWND control = Usable(id);
    const int index = AwaitText(line, [&] { return Lines(id); });
    Act(control, [=] { ChooseLine(control, index); });
}

void Window::Screenshot(const std::string& name) const
{
    SaveScreenshot(m_window, name);
}

} // namespace test

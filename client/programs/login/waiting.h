// How windows and the pointer show, for a scope, that the user has to wait.
#pragma once

#include <windows.h>

namespace login {

/// The window may be null.
class DisabledWindow {
public:
    explicit DisabledWindow(HWND window) : m_window(window) { EnableWindow(m_window, FALSE); }
    DisabledWindow(const DisabledWindow&) = delete;
    DisabledWindow& operator=(const DisabledWindow&) = delete;
    ~DisabledWindow() { EnableWindow(m_window, TRUE); }

private:
    HWND m_window;
};

class WaitCursor {
public:
    WaitCursor() : m_previous(SetCursor(LoadCursorA(nullptr, IDC_WAIT))) {}
    WaitCursor(const WaitCursor&) = delete;
    WaitCursor& operator=(const WaitCursor&) = delete;
    ~WaitCursor() { SetCursor(m_previous); }

private:
    HCURSOR m_previous;
};

} // namespace login

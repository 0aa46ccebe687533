// How a window shows, for a scope, that the user has to wait.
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

} // namespace login

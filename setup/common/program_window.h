// The frame of a setup program: a window that stands for it, while another thread does the work.
#pragma once

#include <windows.h>

#include <functional>
#include <string>

namespace setup {

struct ProgramWindow {
    const char* className;
    const char* title;
    /// The name of one of the program's icons.
    const char* icon;
    /// Minimised, or else hidden.
    bool isShown;
    WNDPROC procedure = DefWindowProcA;
};

/// Returns the result of `work`, or `failure` when it gave none.
int WorkBehind(const ProgramWindow& window, int failure, const std::function<int()>& work);

/// What the switch DEBUG shows.
void ShowDebugNote(const std::string& text, const char* caption = "Debug");

} // namespace setup

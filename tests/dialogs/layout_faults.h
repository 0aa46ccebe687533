// What is wrong with the way that a dialog's controls are laid out.
#pragma once

#include <windows.h>

#include <string>
#include <vector>

namespace test {

/// One line for each control that leaves the dialog, overlaps another or cuts its text. Hidden controls may overlap.
std::vector<std::string> LayoutFaults(HWND dialog);

} // namespace test

// Pictures of windows, for people to look at.
#pragma once

#include <windows.h>

#include <string>

namespace test {

/// Raises a window, lets it paint, and writes NAME.png to the folder that ORVEX_SCREENSHOTS names, if it names one.
void SaveScreenshot(HWND window, const std::string& name);

} // namespace test

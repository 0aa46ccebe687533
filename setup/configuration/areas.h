// The settings that the window offers. Their dialogs, and all that is done with them, belong to the libraries.
#pragma once

#include <windows.h>

#include <span>

namespace configuration {

struct Area {
    /// The name of an icon of the resource library.
    const char* icon;
    void (*edit)(HWND owner);
};

/// In the order in which they are shown.
std::span<const Area> Areas();

} // namespace configuration

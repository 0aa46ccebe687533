#pragma once

#include <windows.h>

#include <string_view>

namespace logout {

struct Options {
    /// The owner of the messages.
    HWND parent = nullptr;
    bool confirm = true;
};

/// Reads switches up to the first that it does not understand. Other words end the scan too, unless they are skipped.
Options ParseSwitches(std::string_view text, bool skipOtherWords);

} // namespace logout

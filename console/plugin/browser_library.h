// Finds the browse library for the modules and the attribute editor.
#pragma once

#include <windows.h>

namespace console {

/// The one beside the program, or else the installed one; null when there is neither. The caller may free it.
HMODULE LoadBrowserLibrary();

} // namespace console

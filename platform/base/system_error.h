// The words for the errors of Windows.
#pragma once

#include <windows.h>

#include <string>

namespace base {

/// In the user's language; the number when Windows has no text for it.
std::string SystemErrorText(DWORD error);

} // namespace base

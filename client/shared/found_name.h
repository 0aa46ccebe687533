#pragma once

#include "platform/base/wide_strings.h"

#include <windows.h>

namespace client {

/// By what name ANSI calls find a file: its short name when its own has characters that they lack. Those could turn
/// into others, and make it a neighbour's name or a path. Empty when there is no such name.
inline std::string FoundName(const WIN32_FIND_DATAW& found)
{
    const std::string name = base::Narrow(found.cFileName);
    return base::Widen(name) == found.cFileName ? name : base::Narrow(found.cAlternateFileName);
}

} // namespace client

#pragma once

#include "platform/base/wide_strings.h"

#include <windows.h>

namespace client {

/// By what name ANSI calls find a file: its short name when its own has characters that they lack, or ends in a dot or
/// a blank, which Windows drops. Either could make it a neighbour's name or a path. Empty when there is no such name,
/// as for "." and "..".
inline std::string FoundName(const WIN32_FIND_DATAW& found)
{
    const std::string name = base::Narrow(found.cFileName);
    const bool isKept = base::Widen(name) == found.cFileName && !name.ends_with('.') && !name.ends_with(' ');
    return isKept ? name : base::Narrow(found.cAlternateFileName);
}

} // namespace client

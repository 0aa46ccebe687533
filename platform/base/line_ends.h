// From the servers' line ends to those of Windows.
#pragma once

#include <string>
#include <string_view>

namespace base {

/// Puts a carriage return before every line feed that has none.
inline std::string WithCarriageReturns(std::string_view text)
{
    std::string widened;
    for (const char c : text) {
        if (c == '\n' && !widened.ends_with('\r'))
            widened += '\r';
        widened += c;
    }
    return widened;
}

} // namespace base

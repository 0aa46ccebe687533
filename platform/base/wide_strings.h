// Between the ANSI code page, in which the system works, and the UTF-16 that COM and NT want.
#pragma once

#include <string>
#include <string_view>

namespace base {

std::wstring Widen(std::string_view text);
std::string Narrow(std::wstring_view text);

} // namespace base

// A setting as the registry and the saved INI file both see it: a number, a text or a list, somewhere in an area.
#pragma once

#include <windows.h>

#include <string>
#include <variant>
#include <vector>

namespace setup {

using Strings = std::vector<std::string>;
using SettingField = std::variant<DWORD*, std::string*, Strings*>;

} // namespace setup

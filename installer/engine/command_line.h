#pragma once

#include <map>
#include <string>
#include <string_view>

namespace installer {

/// The switches by name, as "/Xvalue" or "/NAME:value", in their own case; other words as "#0", "#1" and so on.
/// Every blank ends a word.
std::map<std::string, std::string> ParseCommandLine(std::string_view arguments);

} // namespace installer

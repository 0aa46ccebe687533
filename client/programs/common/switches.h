// The command lines of the programs whose switches are plain words.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace programs {

/// What follows each "/" or "-" up to the next blank or line end, in upper case and cut to 63 characters. The
/// program's name may be missing from the line, as it is when the starter runs it.
std::vector<std::string> SwitchesIn(std::string_view commandLine);

} // namespace programs

// The starter's command line.
#pragma once

#include <string>
#include <string_view>

namespace starter {

struct Options {
    bool stop = false;
    bool popUpMessages = true;
    /// The switches that are meant for the login program, each after " /".
    std::string loginSwitches;
};

/// Takes the whole command line, which need not begin with the program's name.
Options ParseOptions(std::string_view commandLine);

} // namespace starter

// How one setup program runs the next.
#pragma once

#include <string>

namespace setup {

constexpr int kNotStarted = -1;

enum class Environment {
    Inherited,
    Empty,
};

/// Runs a program in its own folder and returns its exit code, or kNotStarted. This thread's windows go on working.
int RunChild(const std::string& path, std::string_view arguments, Environment environment = Environment::Inherited);

} // namespace setup

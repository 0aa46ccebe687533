// The command line of the setup programs.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

namespace setup {

/// The words that follow a "/" or a "-", in any case.
class Switches {
public:
    explicit Switches(std::string_view commandLine);

    bool Has(std::string_view word) const { return !LastOf({word}).empty(); }
    /// Of alternatives, the one that was given last; empty when none was.
    std::string_view LastOf(std::initializer_list<std::string_view> words) const;

private:
    std::vector<std::string> m_words;
};

} // namespace setup

// The lines of a login profile. Free of windows.h.
#pragma once

#include "orvex/profile.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace api::profile {

constexpr std::string_view kBlanks = " \t";
constexpr size_t kLongestArguments = 255;

/// A single blank for the codes that cannot be written as a word.
const char* NameOf(uint32_t code);

/// Takes the next line that holds a command off the front of `text`, without its comment and outer blanks.
/// Empty at the end.
std::string_view TakeLine(std::string_view& text);

/// The prefix to use when the registry names this one.
std::string UsablePrefix(std::string_view configured);

struct Command {
    uint32_t code = VEV_CMD_UNKNOWN;
    std::string arguments;
    /// A prefixed line is meant for clients that know the prefix; the others pass over it.
    bool prefixed = false;
};

/// Nothing for a line that is marked as another program's, with an exclamation mark.
std::optional<Command> ParseCommand(std::string_view line, std::string_view prefix);

/// Cuts at blanks, except between double quotes, which stay in the word. They point into `text`.
std::vector<std::string_view> SplitWords(std::string_view text, size_t most = 8);

/// A word's value: without leading blanks and colons, without double quotes, and at most `longest` characters.
std::string ValueOf(std::string_view word, size_t longest);

} // namespace api::profile

// What a profile's reading needs to know of the workstation.
#pragma once

#include <optional>
#include <string>

namespace api::profile {

std::string CommandPrefix();

bool RunsOnWindows95();

/// Guessed from how long a few datagrams take to leave; nothing when there is no socket to be had.
std::optional<bool> IsDialledIn();

} // namespace api::profile

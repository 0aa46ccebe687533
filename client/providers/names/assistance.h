// Where the providers start to browse.
#pragma once

#include "orvex/types.h"

#include <array>
#include <string>
#include <vector>

namespace provider {

/// The user's search patterns for directory assistance, as far as they fit into `size` bytes.
std::vector<std::string> SearchPatterns(uint32_t size);

/// The item, group and organization of a search pattern, as directory assistance takes them; "*" for one that is
/// missing.
std::array<std::string, 3> PatternParts(std::string_view pattern);

/// Of the workstation's directory-assistance service; the null port, which stands for any, when none is chosen.
VEV_PORT AssistancePort();

} // namespace provider

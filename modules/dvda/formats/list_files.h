// The files to which a pair of lists is exported: each list that has entries, under its heading.
#pragma once

#include "modules/dvda/formats/entries.h"

namespace dvda {

// Reading passes over what precedes the first heading, and over lines that could not be stored as entries.

ServerLists ParseServerFile(std::string_view content);
std::string FormatServerFile(const ServerLists& lists);

PatternLists ParseExclusionFile(std::string_view content);
std::string FormatExclusionFile(const PatternLists& lists);

PatternLists ParseDisplayFile(std::string_view content);
std::string FormatDisplayFile(const PatternLists& lists);

} // namespace dvda

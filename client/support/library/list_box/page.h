// What a list box fetches at a time.
#pragma once

#include "orvex/dvda.h"

#include <optional>
#include <string>
#include <vector>

namespace support {

constexpr int kPageSize = VEV_DVDA_PAGE_SIZE;
constexpr int kLastPosition = 100;

struct Entry {
    std::string name;
    /// Nothing in the modes that carry none.
    std::optional<std::string> description;
    /// Within the whole result, in percent.
    int position = 0;
};

using Page = std::vector<Entry>;

struct PageRequest {
    uint16_t op;
    /// For VEV_DVDA_PAGE_AT_PREFIX.
    std::string prefix;
    /// Where a next page starts.
    uint16_t position = VEV_DVDA_CONTINUE;
};

} // namespace support

// The two styles in which a log mask names its five levels.
#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>

namespace api {

struct LogLevel {
    uint32_t newStyle;
    uint32_t oldStyle;
};

/// The level that a mask of either style names. Any other mask is the same in both.
inline LogLevel LevelOf(uint32_t mask)
{
    static constexpr LogLevel kLevels[] = {{1, 0xFE}, {3, 0xFF}, {7, 0xFFFF}, {15, 0xFFFFFF}, {31, 0xFFFFFFFF}};
    const auto level = std::ranges::find_if(
        kLevels, [&](const LogLevel& known) { return known.newStyle == mask || known.oldStyle == mask; });
    return level != std::end(kLevels) ? *level : LogLevel{mask, mask};
}

} // namespace api

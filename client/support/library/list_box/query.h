// Which names a list box asks for, and the record in which that travels in its messages.
#pragma once

#include "orvex/dvda.h"

#include <optional>
#include <string>
#include <vector>

namespace support {

constexpr VEV_ATTR_ID kDescriptionAttribute{0, 1};

constexpr bool SameAttribute(const VEV_ATTR_ID& left, const VEV_ATTR_ID& right)
{
    return left.vendor == right.vendor && left.attribute == right.attribute;
}

/// The most that a name pattern or a condition's value may hold.
constexpr size_t kLongestQueryText = VEV_NAME_SIZE - 1;

struct Condition {
    uint16_t match = VEV_DVDA_MATCH_PATTERN;
    VEV_ATTR_ID attribute{};
    std::string value;
};

struct Query {
    /// Nothing when the record has another header, holds too much, or compares with something that is no text.
    static std::optional<Query> FromRecord(const VEV_DVDA_ATTR_SEL& record);

    /// A VEV_DVDA_ATTR_SEL followed by the values to which it points.
    size_t RecordSize() const;
    void WriteRecord(void* record) const;
    std::vector<char> Record() const;

    std::string pattern = "*";
    std::vector<Condition> conditions;
};

} // namespace support

// Attribute ids and typed values on the wire, for the directory and for directory assistance.
#pragma once

#include "lib/wire/fields.h"
#include "orvex/attributes.h"

#include <compare>

inline bool operator==(const VEV_ATTR_ID& left, const VEV_ATTR_ID& right)
{
    return left.vendor == right.vendor && left.attribute == right.attribute;
}

inline std::strong_ordering operator<=>(const VEV_ATTR_ID& left, const VEV_ATTR_ID& right)
{
    return left.vendor != right.vendor ? left.vendor <=> right.vendor : left.attribute <=> right.attribute;
}

namespace wire {

void Fields(auto& io, Record<VEV_ATTR_ID> auto& id)
{
    io(id.vendor, id.attribute);
}

/// Sends a caller's value.
void Fields(Writer& writer, const VEV_ATTR_VALUE& value);

} // namespace wire

namespace api {

constexpr size_t ElementSize(uint32_t type)
{
    return type == VEV_ATTR_INTEGER ? sizeof(uint32_t) : 1;
}

/// A typed value that was received, with its elements as a caller has them in memory.
struct TypedValue {
    uint16_t type = VEV_ATTR_NONE;
    wire::Bytes data;

    size_t Count() const { return data.size() / ElementSize(type); }
    void ReadFrom(wire::Reader& reader);
};

/// The option list that ends several requests, always empty, and the unused word after it.
constexpr wire::Unused kNoOptions{4};
/// The unused word that ends their replies.
constexpr wire::Unused kReplyTrailer{2};

} // namespace api

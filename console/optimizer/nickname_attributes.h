// A copy of a nickname's attributes, its description among them, which go when the nickname is deleted.
#pragma once

#include "console/optimizer/session.h"
#include "orvex/attributes.h"

#include <string>
#include <vector>

namespace optimizer {

struct Attribute {
    VEV_ATTR_ID id{};
    uint32_t type = VEV_ATTR_NONE;
    std::string bytes;

    bool operator==(const Attribute& other) const
    {
        return id.vendor == other.id.vendor && id.attribute == other.id.attribute && type == other.type &&
               bytes == other.bytes;
    }
};

using Attributes = std::vector<Attribute>;

/// After a failure `attributes` holds those that were read until then.
VEV_STATUS ReadAttributes(Session& session, const char* nickname, Attributes& attributes);
/// Passes over those that the directory gives every object itself.
VEV_STATUS WriteAttribute(Session& session, const char* nickname, const Attribute& attribute);
/// Its value: strings as they are, and anything else byte by byte in hexadecimal.
std::string TextOf(const Attribute& attribute);

} // namespace optimizer

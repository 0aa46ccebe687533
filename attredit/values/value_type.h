#pragma once

#include "orvex/attributes.h"

namespace attredit {

/// The directory may report numbers besides these.
enum ValueType : int32_t {
    kNoType = -1,
    kBoolean = VEV_ATTR_BOOLEAN,
    kRaw = VEV_ATTR_BINARY,
    kString = VEV_ATTR_STRING,
    kInteger = VEV_ATTR_INTEGER,
    kAsn1 = VEV_ATTR_ASN1,
};

constexpr bool IsKnown(ValueType type)
{
    return type >= kBoolean && type <= kAsn1;
}

} // namespace attredit

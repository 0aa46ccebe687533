// The calls to directory assistance, with the buffers that they need.
#pragma once

#include "orvex/dvda.h"

#include <string>
#include <string_view>
#include <vector>

namespace support {

/// Whom a request asks, and about which kind of object.
struct Scope {
    VEV_DVDA_SESSION session = nullptr;
    uint16_t category = VEV_DVDA_USERS;
};

struct Value {
    /// Strings as they are, integers in decimal, anything else in hexadecimal.
    std::string Text() const;
    /// The first number of an integer value.
    uint32_t Number() const;

    uint16_t type = VEV_ATTR_NONE;
    std::string bytes;
};

struct Found {
    std::string name;
    /// One for each attribute wanted; empty where the object has none.
    std::vector<Value> values;
};

VEV_DVDA_QUERY MakePageQuery(const Scope& scope, uint16_t op, uint16_t count, std::string_view prefix = "");

VEV_STATUS RequestData(const Scope& scope, VEV_DVDA_QUERY& query, const VEV_DVDA_ATTR_SEL& selection,
                       const VEV_DVDA_ATTR_LIST& wanted, std::vector<Found>& found);
VEV_STATUS RequestIndex(const Scope& scope, VEV_DVDA_QUERY& query, const VEV_DVDA_ATTR_LIST& wanted,
                        std::vector<Value>& values);

/// Some attributes of one object. `values` gets one for each, also when the call fails.
VEV_STATUS LookUp(const Scope& scope, std::string_view name, std::initializer_list<VEV_ATTR_ID> attributes,
                  std::vector<Value>& values);

/// Changes with every request above. The service keeps one cursor, so a list that finds this changed since its own
/// last request no longer knows where a next page would start.
unsigned RequestSerial();

} // namespace support

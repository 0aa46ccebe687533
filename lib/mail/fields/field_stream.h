// The form in which fields travel: a header of 100 bytes with the number of items, then the items.
#pragma once

#include "lib/wire/status.h"

#include <string>
#include <vector>

namespace mail {

constexpr uint16_t kWholeField = 0;
constexpr uint16_t kFirstValue = 1;

/// One value of a field, or an operation on the field.
struct FieldItem {
    std::string code;
    uint16_t type = 0;
    /// Encoded.
    std::string value;
    uint16_t index = kFirstValue;
    uint16_t operation = 0;
};

using FieldItems = std::vector<FieldItem>;

/// As many items as one request takes.
class FieldStream {
public:
    /// Whether any stream can take the item.
    static bool CanCarry(const FieldItem& item);

    /// False, adding nothing, when the item does not fit.
    bool TryAdd(const FieldItem& item);
    std::string Encoded() const;

private:
    std::string m_items;
    unsigned m_count = 0;
};

/// VEV_BAD_MESSAGE unless the stream holds as many whole items as it announces.
Status ParseFieldStream(std::string_view stream, FieldItems& items);

} // namespace mail

// What a page writes when it is applied.
#pragma once

#include <optional>
#include <utility>

namespace modules {

/// Has `write` store a value, unless `stored` says that it is stored already. That is forgotten first, because a write
/// that fails may have been carried out all the same. False when it fails.
template <typename Value, typename Write>
bool StoreChange(std::optional<Value>& stored, const Value& value, const Write& write)
{
    if (std::exchange(stored, std::nullopt) != value && !write())
        return false;
    stored = value;
    return true;
}

} // namespace modules

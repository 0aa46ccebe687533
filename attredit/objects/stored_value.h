// Reads and writes an attribute's value whole. Every failure throws DirectoryError.
#pragma once

#include "attredit/objects/attr_object.h"
#include "attredit/objects/directory_error.h"

namespace attredit {

struct StoredValue {
    ValueType type = kBoolean;
    std::string bytes;
};

/// The object's last failure.
DirectoryError ErrorOf(const CAttrObject& object);
/// The same after a write, which may have cost the former value.
DirectoryError WriteErrorOf(const CAttrObject& object);

/// Also selects the attribute.
bool Exists(CAttrObject& object, const AttributeKey& key);
/// Nothing when the attribute does not exist.
std::optional<StoredValue> ReadValue(CAttrObject& object, const AttributeKey& key);
/// Also changes the type of an attribute that exists. After a failure the former value is back.
void WriteValue(CAttrObject& object, const AttributeKey& key, const StoredValue& value);
/// It is no failure when there is nothing to delete.
void DeleteValue(CAttrObject& object, const AttributeKey& key);

/// The user's name for a type; empty when it is not known.
std::string GetTypeName(ValueType type);

} // namespace attredit

// The attributes that a service collects, in its three records and in the files that carry them to another.
#pragma once

#include "modules/dvda/formats/entries.h"

namespace dvda {

/// The service reads vendors and attributes as signed numbers, and drops the sign.
constexpr uint32_t kLargestAttributeNumber = INT32_MAX;

struct CollectedAttribute {
    NameClass nameClass = NameClass::Users;
    uint32_t vendor = 0;
    uint32_t attribute = 0;

    bool operator==(const CollectedAttribute&) const = default;
};

/// Nothing unless all three are there, and the numbers are ones that the service can read.
std::optional<CollectedAttribute> CheckedAttribute(std::optional<NameClass> nameClass, std::optional<uint32_t> vendor,
                                                   std::optional<uint32_t> attribute);

/// What is done with an attribute besides collecting it.
struct AttributeUse {
    bool display = false;
    bool index = false;

    bool operator==(const AttributeUse&) const = default;
};

struct CDvdaAttrEntry {
    CollectedAttribute key;
    AttributeUse use;

    bool operator==(const CDvdaAttrEntry&) const = default;
};

class AttributeCollection {
public:
    const std::vector<CDvdaAttrEntry>& Entries() const { return m_entries; }

    /// These two append an entry that is new. Merging leaves the uses on that it had.
    void SetAttrEntry(const CollectedAttribute& key, AttributeUse use) { UseOf(key) = use; }
    void MergeAttrEntry(const CollectedAttribute& key, AttributeUse use);
    void RemoveAttrEntry(const CollectedAttribute& key);
    void ClearAttrEntries() { m_entries.clear(); }

    /// Merges the lines of a record, up to the first that is not one of its kind.
    void MergeRecord(std::string_view value, AttributeUse use);
    /// These two list the entries that have at least the given uses.
    std::string FormatRecord(AttributeUse use) const;
    std::string FormatFile(AttributeUse use) const;

private:
    AttributeUse& UseOf(const CollectedAttribute& key);
    std::vector<CollectedAttribute> KeysWith(AttributeUse use) const;

    std::vector<CDvdaAttrEntry> m_entries;
};

/// A line such as "USERS:<1:5>". A class that is not known stands for all.
std::optional<CollectedAttribute> ParseAttributeLine(std::string_view line);

} // namespace dvda

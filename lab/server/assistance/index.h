// What directory assistance knows: the directory's live content, and the names that change files have included.
#pragma once

#include "lab/server/directory/directory.h"
#include "lab/server/network.h"

namespace lab {

struct IndexEntry {
    std::string name;
    std::map<AttributeId, Attribute> attributes;
    uint16_t subtype = 0;

    /// Null when the entry has none.
    const Attribute* Find(const AttributeId& id) const;
};

class AssistanceIndex {
public:
    explicit AssistanceIndex(Network& network);

    /// The directory-assistance service that a server runs; null when it has none.
    const DirectoryObject* ServiceOn(const Server& server) const;

    /// The entries of a category whose names match, in order. Parts that the pattern leaves out match anything.
    std::vector<IndexEntry> Select(uint16_t category, std::string pattern) const;

    /// Included names are listed among the users.
    void Include(const IndexEntry& entry);
    void Exclude(std::string_view name);

private:
    Directory& m_directory;
    std::map<std::string, IndexEntry> m_inclusions;
};

/// Whether a text matches a pattern in which "@" is a character like any other.
bool MatchesText(std::string pattern, std::string text);

Attribute ReadValue(Decoder& in);
void WriteValue(Encoder& out, const Attribute& value);

} // namespace lab

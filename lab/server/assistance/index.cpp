/*
 * Answers lookups over the directory's live objects, joined by a list of included names that is
 * kept here. A selection filters the objects by category, matches their names against a pattern,
 * turns each hit into an entry and sorts the result by folded name, the order that paging relies
 * on. The functions that read and write a value share one wire layout and must change together.
 */
#include "lab/server/assistance/index.h"

#include "orvex/dvda.h"

#include <algorithm>

namespace lab {
namespace {

// Types of service
constexpr uint16_t kFileService = 2;
constexpr uint16_t kPrintService = 3;
constexpr uint16_t kAssistanceService = 18;

constexpr size_t kNameParts = 3;

bool IsInCategory(const DirectoryObject& object, uint16_t category)
{
    const bool isService = object.objectClass == VEV_CLASS_SERVICE;
    switch (category) {
    case VEV_DVDA_USERS:
        return object.objectClass == VEV_CLASS_USER;
    case VEV_DVDA_LISTS:
        return object.objectClass == VEV_CLASS_LIST;
    case VEV_DVDA_PRINT_SERVICES:
        return isService && object.subtype == kPrintService;
    case VEV_DVDA_FILE_SERVICES:
        return isService && object.subtype == kFileService;
    case VEV_DVDA_ALL_SERVICES:
        return isService;
    case VEV_DVDA_NICKNAMES:
        return object.objectClass == VEV_CLASS_NICKNAME;
    default:
        Fail(VEV_DVDA_BAD_MODE);
    }
}

/// The index describes a nickname by the name that it stands for.
IndexEntry EntryOf(const DirectoryObject& object)
{
    IndexEntry entry{object.name, object.AllAttributes(), object.subtype};
    if (object.objectClass == VEV_CLASS_NICKNAME)
        entry.attributes[kDescriptionAttribute] = Attribute::OfText(object.target);
    return entry;
}

// Fills a name up to three parts: with "*" for the missing ones, "anna" becomes "anna@*@*".
std::string WithAllParts(std::string name, std::string_view missingPart)
{
    while (PartCount(name) < kNameParts)
        name.append("@").append(missingPart);
    return name;
}

} // namespace

const Attribute* IndexEntry::Find(const AttributeId& id) const
{
    const auto found = attributes.find(id);
    return found == attributes.end() ? nullptr : &found->second;
}

AssistanceIndex::AssistanceIndex(Network& network) : m_directory(network.Service<Directory>()) {}

const DirectoryObject* AssistanceIndex::ServiceOn(const Server& server) const
{
    // The first match in the directory's order wins if a server has several.
    for (const auto& [key, object] : m_directory.All()) {
        if (object.objectClass == VEV_CLASS_SERVICE && object.subtype == kAssistanceService &&
            SameName(object.server, server.name))
            return &object;
    }
    return nullptr;
}

std::vector<IndexEntry> AssistanceIndex::Select(uint16_t category, std::string pattern) const
{
    pattern = WithAllParts(pattern.empty() ? "*" : pattern, "*");
    std::vector<IndexEntry> entries;
    for (const auto& [key, object] : m_directory.All()) {
        if (IsInCategory(object, category) && MatchesPattern(pattern, object.name))
            entries.push_back(EntryOf(object));
    }
    for (const auto& [key, entry] : m_inclusions) {
        // The added parts are empty here, so "anna" is matched as "anna@@" and has as many parts
        // as the pattern. The entry itself keeps its short name.
        if (category == VEV_DVDA_USERS && MatchesPattern(pattern, WithAllParts(entry.name, "")))
            entries.push_back(entry);
    }
    std::ranges::sort(entries, {}, [](const IndexEntry& entry) { return FoldName(entry.name); });
    return entries;
}

void AssistanceIndex::Include(const IndexEntry& entry)
{
    // Keyed by folded name, so including a name again replaces its entry, and Exclude finds it
    // under the same key.
    m_inclusions[FoldName(entry.name)] = entry;
}

void AssistanceIndex::Exclude(std::string_view name)
{
    m_inclusions.erase(FoldName(name));
}

bool MatchesText(std::string pattern, std::string text)
{
    // Both texts get the same replacement, so an "@" still matches an "@" but no longer divides
    // the text into parts.
    std::ranges::replace(pattern, '@', '\t');
    std::ranges::replace(text, '@', '\t');
    return MatchesPattern(pattern, text);
}

Attribute ReadValue(Decoder& in)
{
    Attribute value{in.U16()};
    // A value of type none consists of its type alone. Others carry a count of elements, which
    // becomes a length in bytes here.
    if (value.type != VEV_ATTR_NONE)
        value.data = in.Raw(in.U16() * value.ElementSize());
    return value;
}

void WriteValue(Encoder& out, const Attribute& value)
{
    out.U16(value.type);
    if (value.type != VEV_ATTR_NONE)
        out.U16(value.Count()).Raw(value.data);
}

} // namespace lab

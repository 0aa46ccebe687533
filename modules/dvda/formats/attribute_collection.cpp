#include "modules/dvda/formats/attribute_collection.h"

#include "modules/dvda/formats/lines.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace dvda {
namespace {

std::optional<CollectedAttribute> ParseRecordLine(std::string_view line)
{
    if (!line.starts_with("A = "))
        return std::nullopt;
    const auto takeNext = [&line] {
        line = After(line, line.find_first_of(kDigits));
        return TakeNumber(line);
    };
    const auto number = takeNext();
    const auto vendor = takeNext();
    return CheckedAttribute(number ? ClassOfNumber(*number) : std::nullopt, vendor, takeNext());
}

/// Takes what precedes a separator, and the separator. Nothing unless there are both.
std::optional<std::string_view> TakeUpTo(std::string_view& text, char separator)
{
    const size_t end = text.find(separator);
    if (end == 0 || end == text.npos)
        return std::nullopt;
    const std::string_view taken = text.substr(0, end);
    text.remove_prefix(end + 1);
    return taken;
}

} // namespace

std::optional<CollectedAttribute> CheckedAttribute(std::optional<NameClass> nameClass, std::optional<uint32_t> vendor,
                                                   std::optional<uint32_t> attribute)
{
    if (!nameClass || !vendor || !attribute || std::max(*vendor, *attribute) > kLargestAttributeNumber)
        return std::nullopt;
    return CollectedAttribute{*nameClass, *vendor, *attribute};
}

AttributeUse& AttributeCollection::UseOf(const CollectedAttribute& key)
{
    const auto known = std::ranges::find(m_entries, key, &CDvdaAttrEntry::key);
    return known == m_entries.end() ? m_entries.emplace_back(CDvdaAttrEntry{key}).use : known->use;
}

void AttributeCollection::MergeAttrEntry(const CollectedAttribute& key, AttributeUse use)
{
    AttributeUse& merged = UseOf(key);
    merged.display |= use.display;
    merged.index |= use.index;
}

void AttributeCollection::RemoveAttrEntry(const CollectedAttribute& key)
{
    std::erase_if(m_entries, [&](const CDvdaAttrEntry& entry) { return entry.key == key; });
}

void AttributeCollection::MergeRecord(std::string_view value, AttributeUse use)
{
    for (const std::string_view line : StoredLines(value)) {
        const auto key = ParseRecordLine(line);
        if (!key)
            return;
        MergeAttrEntry(*key, use);
    }
}

std::vector<CollectedAttribute> AttributeCollection::KeysWith(AttributeUse use) const
{
    std::vector<CollectedAttribute> keys;
    for (const CDvdaAttrEntry& entry : m_entries) {
        if ((entry.use.display || !use.display) && (entry.use.index || !use.index))
            keys.push_back(entry.key);
    }
    return keys;
}

std::string AttributeCollection::FormatRecord(AttributeUse use) const
{
    std::string text;
    for (const auto& [nameClass, vendor, attribute] : KeysWith(use))
        text += base::Format("A = %d %u %u\n", static_cast<int>(nameClass), vendor, attribute);
    return text;
}

std::string AttributeCollection::FormatFile(AttributeUse use) const
{
    std::string text;
    for (const auto& [nameClass, vendor, attribute] : KeysWith(use))
        text += base::Format("%s:<%u:%u>\n", KeywordOf(nameClass).c_str(), vendor, attribute);
    return text;
}

std::optional<CollectedAttribute> ParseAttributeLine(std::string_view line)
{
    std::string_view numbers = line;
    const auto keyword = TakeUpTo(line, ':');
    auto vendor = TakeUpTo(numbers, '<') ? TakeUpTo(numbers, ':') : std::nullopt;
    if (!keyword || !vendor)
        return std::nullopt;
    return CheckedAttribute(ClassOfKeyword(*keyword).value_or(NameClass::All), TakeNumber(*vendor),
                            TakeNumber(numbers));
}

} // namespace dvda

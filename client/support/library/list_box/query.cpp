/*
 * Converts between the service's selection record and a Query that owns its text. FromRecord()
 * copies names and values out, so the record may go away afterwards. WriteRecord() does the
 * reverse and places the values right behind the record, with the criteria pointing at them. A
 * written record therefore holds pointers into itself and is valid only where it was written.
 */
#include "client/support/library/list_box/query.h"

#include "platform/base/strings.h"

namespace support {

std::optional<Query> Query::FromRecord(const VEV_DVDA_ATTR_SEL& record)
{
    if (record.match != VEV_DVDA_MATCH_PATTERN || record.selector != VEV_DVDA_ANY_SELECTOR ||
        record.criterionCount > VEV_DVDA_MAX_CRITERIA)
        return std::nullopt;

    Query query{std::string(base::TextIn(record.namePattern))};
    for (const VEV_DVDA_CRITERION& criterion : std::span(record.criteria, record.criterionCount)) {
        const auto* data = static_cast<const char*>(criterion.value.data);
        // Match codes below VEV_DVDA_MATCH_PATTERN may come with a value of another type;
        // WriteRecord() gives it back as a string.
        const bool comparesValue = criterion.match >= VEV_DVDA_MATCH_PATTERN;
        const std::string value(data ? base::TextIn({data, criterion.value.count}) : "");
        if (value.size() > kLongestQueryText || (comparesValue && criterion.value.type != VEV_ATTR_STRING))
            return std::nullopt;
        query.conditions.push_back({criterion.match, {criterion.vendor, criterion.attribute}, value});
    }
    return query;
}

size_t Query::RecordSize() const
{
    // Each value takes its terminator along: "ab" and an empty value add 3 + 1 bytes.
    size_t size = sizeof(VEV_DVDA_ATTR_SEL);
    for (const Condition& condition : conditions)
        size += condition.value.size() + 1;
    return size;
}

void Query::WriteRecord(void* record) const
{
    // The caller must provide RecordSize() bytes; nothing here checks the room.
    auto* selection = static_cast<VEV_DVDA_ATTR_SEL*>(record);
    *selection = {.match = VEV_DVDA_MATCH_PATTERN, .selector = VEV_DVDA_ANY_SELECTOR};
    base::CopyText(selection->namePattern, pattern);
    char* text = reinterpret_cast<char*>(selection + 1);
    for (const auto& [match, id, value] : conditions) {
        const uint16_t size = value.size() + 1;
        base::CopyText({text, size}, value);
        selection->criteria[selection->criterionCount++] = {
            match, id.vendor, id.attribute, {VEV_ATTR_STRING, size, text}};
        text += size;
    }
}

std::vector<char> Query::Record() const
{
    std::vector<char> record(RecordSize());
    WriteRecord(record.data());
    return record;
}

} // namespace support

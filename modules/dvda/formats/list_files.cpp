#include "modules/dvda/formats/list_files.h"

#include "modules/dvda/formats/lines.h"
#include "modules/dvda/formats/stored_texts.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace dvda {
namespace {

using Headings = std::array<std::string_view, 2>;

constexpr Headings kServerHeadings{"SERVERS", "NOSERVERS"};
constexpr Headings kExclusionHeadings{"EXCLUDE", "EXCEPT"};
constexpr Headings kDisplayHeadings{"SORT", "IGNORE"};

std::optional<std::string> ParseServer(std::string_view line)
{
    return line.empty() ? std::nullopt : std::optional<std::string>(line);
}

std::optional<CDvdaPatternEntry> ParsePattern(std::string_view line)
{
    const size_t colon = line.find(':');
    const auto nameClass = ClassOfKeyword(base::ToUpper(base::Trim(line.substr(0, colon))));
    if (colon == line.npos || !nameClass)
        return std::nullopt;
    return CDvdaPatternEntry{*nameClass, std::string(base::Trim(line.substr(colon + 1)))};
}

std::string LineOf(const std::string& server)
{
    return server + '\n';
}

std::string LineOf(const CDvdaPatternEntry& entry)
{
    return KeywordOf(entry.nameClass) + ':' + entry.text + '\n';
}

template <typename Entry>
ListPair<Entry> ParseFile(std::string_view content, const Headings& headings,
                          std::optional<Entry> (*parse)(std::string_view))
{
    ListPair<Entry> lists;
    std::vector<Entry>* section = nullptr;
    for (const std::string_view whole : FileLines(content)) {
        const std::string_view line = base::TextIn(whole);
        if (const auto heading = std::ranges::find(headings, line); heading != headings.end())
            section = &lists[heading - headings.begin()];
        else if (const auto entry = parse(line); entry && section)
            section->push_back(*entry);
    }
    return lists;
}

template <typename Entry>
std::string FormatFile(const ListPair<Entry>& lists, const Headings& headings)
{
    std::string text;
    for (size_t list = 0; list < lists.size(); ++list) {
        if (!lists[list].empty())
            text.append(headings[list]) += '\n';
        for (const Entry& entry : lists[list])
            text += LineOf(entry);
    }
    return text;
}

} // namespace

ServerLists ParseServerFile(std::string_view content)
{
    return ParseFile(content, kServerHeadings, ParseServer);
}

std::string FormatServerFile(const ServerLists& lists)
{
    return FormatFile(lists, kServerHeadings);
}

PatternLists ParseExclusionFile(std::string_view content)
{
    return ParseFile(content, kExclusionHeadings, ParsePattern);
}

std::string FormatExclusionFile(const PatternLists& lists)
{
    return FormatFile(lists, kExclusionHeadings);
}

PatternLists ParseDisplayFile(std::string_view content)
{
    PatternLists lists = ParseFile(content, kDisplayHeadings, ParsePattern);
    std::erase_if(lists[kSortKeys], [](const CDvdaPatternEntry& key) { return !IsSortKey(key.text); });
    return lists;
}

std::string FormatDisplayFile(const PatternLists& lists)
{
    return FormatFile(lists, kDisplayHeadings);
}

} // namespace dvda

#include "modules/dvda/formats/stored_texts.h"

#include "modules/dvda/formats/lines.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <utility>

namespace dvda {
namespace {

/// What the lines of the included and of the excluded servers start with.
constexpr std::string_view kServerKeys = "SN";
constexpr size_t kServerPrefixLength = std::size("S=") - 1;

constexpr size_t kSortPrefixLength = std::size("P0.") - 1;
constexpr size_t kIgnorePrefixLength = std::size("I0.0F=") - 1;

constexpr char kRebuildLine[] = "BUILD";
constexpr char kNoRebuildLine[] = "NOBUILD";
constexpr std::string_view kNamesSuffix = ",s";
constexpr std::string_view kInclusionsSuffix = ",i";

Source ParseDownload(std::string_view entry)
{
    const bool inclusions = base::EndsWithNoCase(entry, kInclusionsSuffix);
    if (inclusions || base::EndsWithNoCase(entry, kNamesSuffix))
        entry.remove_suffix(kNamesSuffix.size());
    return {std::string(entry), {.names = !inclusions, .inclusions = inclusions}};
}

} // namespace

ServerLists ParseServerLists(std::string_view value)
{
    ServerLists lists;
    for (const std::string_view line : StoredLines(value)) {
        if (line.find_first_of(kServerKeys) == 0)
            lists[kServerKeys.find(line[0])].emplace_back(After(line, kServerPrefixLength));
    }
    return lists;
}

std::string FormatServerLists(const ServerLists& lists)
{
    std::string text;
    for (const size_t list : {kIncludedServers, kExcludedServers}) {
        for (const std::string& server : lists[list])
            text += std::string{kServerKeys[list], '='} + server + '\n';
    }
    return text;
}

size_t CostOf(const std::string& server)
{
    return kServerPrefixLength + server.size() + 1;
}

PatternLists ParseDisplayRecord(std::string_view value)
{
    PatternLists lists;
    for (const std::string_view line : StoredLines(value)) {
        const auto nameClass = line.size() > 1 ? ClassOfNumber(line[1] - '0') : std::nullopt;
        const std::string_view key = After(line, kSortPrefixLength);
        if (nameClass && line[0] == 'P' && !key.empty())
            lists[kSortKeys].push_back({*nameClass, {key[0], After(key, 1).starts_with('F') ? 'F' : 'B'}});
        else if (nameClass && line[0] == 'I')
            lists[kIgnoreFields].push_back({*nameClass, std::string(After(line, kIgnorePrefixLength))});
    }
    return lists;
}

std::string FormatDisplayRecord(const PatternLists& lists)
{
    std::string text;
    for (const CDvdaPatternEntry& key : lists[kSortKeys])
        text += base::Format("P%d.%s=0\n", static_cast<int>(key.nameClass), key.text.c_str());
    for (const CDvdaPatternEntry& field : lists[kIgnoreFields])
        text += base::Format("I%d.0F=%s\n", static_cast<int>(field.nameClass), field.text.c_str());
    return text;
}

bool IsSortKey(std::string_view text)
{
    return text.size() == 2 && text[0] >= '1' && text[0] <= '3' && (text[1] == 'F' || text[1] == 'B');
}

QuietPeriod ParseQuietPeriod(std::string_view value)
{
    const size_t dash = value.find('-');
    std::string_view end = dash == 0 ? "" : After(After(value, dash), 1);
    return {TakeNumber(value).value_or(0), TakeNumber(end).value_or(0)};
}

std::string FormatQuietPeriod(const QuietPeriod& period)
{
    return period == QuietPeriod{} ? "" : base::Format("%u:00-%u:00", period.start, period.end);
}

void MergeSource(std::vector<Source>& sources, const Source& source)
{
    const auto known = std::ranges::find(sources, source.name, &Source::name);
    if (known == sources.end())
        return sources.push_back(source);
    known->kinds.names |= source.kinds.names;
    known->kinds.inclusions |= source.kinds.inclusions;
}

RequestList ParseRequestList(std::string_view value, Gathering gathering)
{
    // A line without its line feed is no entry.
    auto lines = base::Split(base::TextIn(value), '\n');
    lines.pop_back();

    RequestList requests;
    bool isFirst = true;
    for (const std::string_view line : lines) {
        const std::string_view entry = base::Trim(line);
        if (entry.empty())
            continue;
        const Source source = gathering == Gathering::Download ? ParseDownload(entry) : Source{std::string(entry)};
        if (std::exchange(isFirst, false))
            requests.rebuild = base::EqualsNoCase(source.name, kRebuildLine);
        else if (!source.name.empty())
            MergeSource(requests.sources, source);
    }
    return requests;
}

std::string FormatRequestList(const RequestList& requests, Gathering gathering)
{
    std::string text = base::Format("%s\n", requests.rebuild ? kRebuildLine : kNoRebuildLine);
    for (const Source& source : requests.sources) {
        const auto addLine = [&](std::string_view suffix) { text.append(source.name).append(suffix) += '\n'; };
        if (gathering == Gathering::Enumeration)
            addLine("");
        if (gathering == Gathering::Download && source.kinds.names)
            addLine(kNamesSuffix);
        if (gathering == Gathering::Download && source.kinds.inclusions)
            addLine(kInclusionsSuffix);
    }
    return text;
}

} // namespace dvda

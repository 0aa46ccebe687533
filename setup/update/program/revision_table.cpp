#include "setup/update/program/revision_table.h"

#include "platform/base/strings.h"

#include <algorithm>
#include <set>
#include <tuple>

namespace update {
namespace {

constexpr size_t kMostEntries = 50;

bool IsControl(unsigned char c)
{
    return c < ' ';
}

} // namespace

std::string REV_LIST_ENTRY::ServerList() const
{
    constexpr size_t kShown = 10;
    const std::string list = base::Join(std::span(servers).first(std::min(servers.size(), kShown)), ", ");
    return servers.size() > kShown ? list + ", ..." : list;
}

std::string REV_LIST_ENTRY::Source() const
{
    return "\\\\ORVEX FILES@" + servers.front() + "@Servers\\WIN32\\" + location + "\\PCINIT";
}

bool IsPlainName(std::string_view name)
{
    return !name.empty() && name.find_first_of("\\/:@") == name.npos && name.find("..") == name.npos &&
           std::ranges::none_of(name, IsControl);
}

void RevisionTable::Add(const std::string& server, uint32_t revision, const std::string& location,
                        std::string configuration)
{
    if (!IsPlainName(server) || !IsPlainName(location))
        return;
    // It becomes one line of an INI file.
    std::erase_if(configuration, IsControl);
    if (configuration.empty())
        configuration = kNoConfiguration;

    const auto entry = std::ranges::find_if(m_entries, [&](const REV_LIST_ENTRY& each) {
        return each.revision == revision && base::EqualsNoCase(each.location, location) &&
               base::EqualsNoCase(each.configuration, configuration);
    });
    const auto isThisServer = [&](const std::string& each) { return base::EqualsNoCase(each, server); };
    if (entry == m_entries.end()) {
        if (HasRoomFor(location))
            m_entries.push_back({revision, location, configuration, {server}});
    } else if (entry->servers.size() < kMostServers && std::ranges::none_of(entry->servers, isThisServer)) {
        entry->servers.push_back(server);
    }
}

std::vector<REV_LIST_ENTRY> RevisionTable::Sorted(std::string_view userLocation) const
{
    std::vector<REV_LIST_ENTRY> sorted = m_entries;
    std::ranges::stable_sort(sorted, {}, [&](const REV_LIST_ENTRY& entry) {
        return std::tuple(!base::EqualsNoCase(entry.location, userLocation), base::ToUpper(entry.location),
                          -int64_t{entry.revision});
    });
    return sorted;
}

bool RevisionTable::HasRoomFor(const std::string& location) const
{
    std::set<std::string_view, base::LessNoCase> locations{location};
    for (const REV_LIST_ENTRY& entry : m_entries)
        locations.insert(entry.location);
    return m_entries.size() < kMostEntries && locations.size() <= kMostLocations;
}

} // namespace update

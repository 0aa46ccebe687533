// Under Windows 95 the network is the directory's own tree of organizations, groups and services, or the user's search
// patterns and the services that match them.
#include "client/providers/network/browsing/scopes.h"

#include "client/providers/names/directory_session.h"
#include "client/providers/names/unc_name.h"
#include "client/providers/network/browsing/sources.h"
#include "client/providers/network/connections.h"
#include "client/shared/settings.h"
#include "orvex/directory_listing.h"
#include "platform/base/files.h"
#include "platform/base/registry.h"

namespace provider {
namespace {

constexpr Portions kSearchPortions{.mostEntries = VEV_DVDA_PAGE_SIZE, .demandedPerEntry = 437};
constexpr Portions kListingPortions{.mostEntries = VEV_NAMES_PER_PAGE, .demandedPerEntry = 181};

constexpr uint16_t kFileService = 2;
constexpr uint16_t kPrintService = 3;

std::optional<DWORD> BrowseSetting(const char* name)
{
    return base::RegistryKey::Open(HKEY_CURRENT_USER, "Software\\Tolmar\\Network").ReadDword(name);
}

bool BrowsesDirectory()
{
    return BrowseSetting("DirvaleBrowse").value_or(0) != 0;
}

/// Further types of service that hold files.
std::vector<uint16_t> FileCategories()
{
    constexpr size_t kMost = 8;
    const auto bytes = client::Settings().ReadBinary("FileCategories");
    std::vector<DWORD> stored(bytes ? std::min(bytes->size() / sizeof(DWORD), kMost) : 0);
    if (!stored.empty())
        std::memcpy(stored.data(), bytes->data(), stored.size() * sizeof(DWORD));
    std::erase(stored, 0);
    return {stored.begin(), stored.end()};
}

std::string Prefixed(std::string_view name)
{
    return std::string(kUncPrefix).append(name);
}

Resource Container(std::string remote, DWORD displayType = RESOURCEDISPLAYTYPE_GENERIC)
{
    return {RESOURCE_GLOBALNET, RESOURCETYPE_ANY, displayType, RESOURCEUSAGE_CONTAINER, std::move(remote)};
}

/// A resource of no type is an organization or a group.
Resource ResourceFor(DWORD type, std::string_view name, std::string_view description = "")
{
    if (type == RESOURCETYPE_ANY)
        return Container(Prefixed(name));
    return Share(type, type == RESOURCETYPE_DISK ? MakeUncName(name) : Prefixed(name), description);
}

Enumeration Connections(DWORD types)
{
    std::deque<Source> sources;
    if (types & RESOURCETYPE_DISK)
        sources.push_back(ConnectedDrives());
    if (types & RESOURCETYPE_PRINT)
        sources.push_back(ConnectedPrinters());
    return {std::move(sources), {}};
}

Enumeration Patterns()
{
    constexpr uint32_t kListSize = 6400;
    std::vector<Resource> entries;
    for (const std::string& name : SearchPatterns(kListSize))
        entries.push_back(Container(name, IsPattern(name) ? RESOURCEDISPLAYTYPE_GENERIC : RESOURCEDISPLAYTYPE_SERVER));
    return {{Listed(std::move(entries))}, {}};
}

Enumeration Context()
{
    const auto key = client::Settings();
    std::vector<Resource> entries;
    for (const char* value : {"LoginSearchGroup1", "LoginSearchGroup2", "LoginSearchGroup3"}) {
        if (const auto group = key.ReadString(value); group && !group->empty() && group->size() < VEV_NAME_SIZE)
            entries.push_back(Container(Prefixed(*group)));
    }
    entries.push_back(Container(std::string(kSearchPatternsEntry), RESOURCEDISPLAYTYPE_TREE));
    return {{Listed(std::move(entries))}, {}};
}

/// The services of one category of directory assistance whose names match a pattern.
class DataSearch {
public:
    DataSearch(AssistanceSession session, std::string_view pattern, uint16_t category,
               uint16_t selector = VEV_DVDA_ANY_SELECTOR)
        : m_session(std::move(session)), m_category(category), m_selection{VEV_DVDA_MATCH_PATTERN, selector}
    {
        base::CopyText(m_selection.namePattern, pattern);
    }

    std::vector<Resource> operator()()
    {
        constexpr VEV_ATTR_ID kDescription{0, 1};
        constexpr VEV_DVDA_ATTR_LIST kWanted{5000, VEV_DESCRIPTION_SIZE, 1, {kDescription}};
        struct {
            char name[VEV_NAME_SIZE];
            char description[VEV_DESCRIPTION_SIZE];
        } texts[VEV_DVDA_PAGE_SIZE] = {};
        VEV_DVDA_RESULT records[VEV_DVDA_PAGE_SIZE] = {};
        for (size_t i = 0; i < std::size(records); ++i) {
            records[i].name = texts[i].name;
            records[i].values[0].value.data = texts[i].description;
        }

        m_query.op = std::exchange(m_operation, VEV_DVDA_NEXT_PAGE);
        m_query.category = m_category;
        m_query.maxRecords = VEV_DVDA_PAGE_SIZE;
        m_query.startPosition = m_query.endPosition = VEV_DVDA_CONTINUE;
        VEV_DVDA_RECORD_LIST page{0, records};
        if (m_ended || VevGetDvdaData(m_session.get(), &m_query, &m_selection, &kWanted, &page) != VEV_OK)
            return {};
        m_ended = page.count < VEV_DVDA_PAGE_SIZE;

        const DWORD type = m_category == VEV_DVDA_PRINT_SERVICES ? RESOURCETYPE_PRINT : RESOURCETYPE_DISK;
        std::vector<Resource> found;
        for (const auto& text : std::span(texts, page.count))
            found.push_back(ResourceFor(type, text.name, base::TextIn(text.description)));
        return found;
    }

private:
    AssistanceSession m_session;
    uint16_t m_category;
    VEV_DVDA_ATTR_SEL m_selection;
    VEV_DVDA_QUERY m_query{};
    uint16_t m_operation = VEV_DVDA_FIRST_PAGE;
    bool m_ended = false;
};

DWORD OpenSearch(DWORD types, std::string_view pattern, Enumeration& enumeration)
{
    const AssistanceSession session = StartAssistance();
    if (!session)
        return WN_NO_NETWORK;
    std::deque<Source> sources;
    if (types & RESOURCETYPE_PRINT)
        sources.push_back(DataSearch(session, pattern, VEV_DVDA_PRINT_SERVICES));
    if (types & RESOURCETYPE_DISK) {
        sources.push_back(DataSearch(session, pattern, VEV_DVDA_FILE_SERVICES));
        for (const uint16_t category : FileCategories())
            sources.push_back(DataSearch(session, pattern, VEV_DVDA_ALL_SERVICES, category));
    }
    enumeration = {std::move(sources), kSearchPortions};
    return WN_SUCCESS;
}

Source Listing(const std::shared_ptr<DirectorySession>& session, const std::string& pattern, uint16_t level,
               DWORD type = RESOURCETYPE_ANY, const VEV_LIST_FILTER& filter = {})
{
    const uint16_t objectClass = level == VEV_LEVEL_ITEM ? VEV_CLASS_SERVICE : VEV_CLASS_ANY;
    auto names = orvex::DirectoryListing::Names(session->Get(), pattern, level, objectClass, filter);
    return [session, type, names = std::move(names)]() mutable {
        const char* name = names.Next();
        return name ? std::vector{ResourceFor(type, name)} : std::vector<Resource>();
    };
}

VEV_LIST_FILTER DiskFilter()
{
    const std::vector<uint16_t> further = FileCategories();
    return further.empty() ? VEV_LIST_FILTER{0, 1, {kFileService}} : VEV_LIST_FILTER{0, 2, {kFileService, further[0]}};
}

/// The pattern's number of parts says what is listed.
DWORD OpenListing(DWORD types, const std::string& pattern, Enumeration& enumeration)
{
    const auto session = std::make_shared<DirectorySession>();
    if (!*session)
        return WN_NO_NETWORK;
    std::deque<Source> sources;
    const auto separators = std::ranges::count(pattern, '@');
    if (separators < 2)
        sources.push_back(Listing(session, pattern, separators == 0 ? VEV_LEVEL_ORG : VEV_LEVEL_GROUP));
    if (separators == 2 && types & RESOURCETYPE_PRINT)
        sources.push_back(Listing(session, pattern, VEV_LEVEL_ITEM, RESOURCETYPE_PRINT, {0, 1, {kPrintService}}));
    if (separators == 2 && types & RESOURCETYPE_DISK)
        sources.push_back(Listing(session, pattern, VEV_LEVEL_ITEM, RESOURCETYPE_DISK, DiskFilter()));
    enumeration = {std::move(sources), kListingPortions};
    return WN_SUCCESS;
}

DWORD OpenGlobalScope(DWORD types, const Resource& container, Enumeration& enumeration)
{
    const std::string& name = container.remote;
    if (name.empty() && BrowsesDirectory())
        return OpenListing(types, "*", enumeration);
    if (name.empty() || base::EqualsNoCase(name, kSearchPatternsEntry)) {
        enumeration = Patterns();
        return WN_SUCCESS;
    }
    if (IsPattern(name))
        return OpenSearch(types, WithoutUncKey(name), enumeration);
    if (container.scope == RESOURCE_GLOBALNET && container.usage && !(container.usage & RESOURCEUSAGE_CONTAINER))
        return WN_NOT_CONTAINER;
    return OpenListing(types, "*@" + base::FileNameOf(name), enumeration);
}

} // namespace

DWORD OpenScope(DWORD scope, DWORD type, const Resource& container, Enumeration& enumeration)
{
    const DWORD types = type == RESOURCETYPE_ANY ? RESOURCETYPE_DISK | RESOURCETYPE_PRINT : type;
    if (scope == RESOURCE_GLOBALNET)
        return OpenGlobalScope(types & BrowseSetting("BrowseTypes").value_or(MAXDWORD), container, enumeration);
    if (scope == RESOURCE_CONNECTED)
        enumeration = Connections(types);
    else if (scope == RESOURCE_CONTEXT && BrowsesDirectory())
        enumeration = Context();
    return WN_SUCCESS;
}

} // namespace provider

// Under Windows NT the network is the user's search patterns, the services that match them, and their folders.
#include "client/providers/network/browsing/scopes.h"

#include "client/providers/names/unc_name.h"
#include "client/providers/network/browsing/sources.h"
#include "client/providers/network/connections.h"
#include "client/shared/found_name.h"
#include "platform/base/immortal.h"
#include "platform/base/sync.h"

namespace provider {
namespace {

constexpr DWORD kProviderBytes = (sizeof kProviderName - 1) * sizeof(wchar_t);
constexpr Portions kConnectionPortions{.reckonedPerEntry = 172 + kProviderBytes};
constexpr Portions kPatternPortions{.leastBuffer = 584 + kProviderBytes};
constexpr Portions kSearchPortions{.leastBuffer = VEV_DVDA_PAGE_SIZE * (200 + kProviderBytes),
                                   .mostEntries = VEV_DVDA_PAGE_SIZE};

Enumeration Connections(DWORD type, const Resource& container)
{
    std::deque<Source> sources;
    if (container.local.empty() || type & RESOURCETYPE_DISK)
        sources.push_back(ConnectedDrives());
    if (type & RESOURCETYPE_PRINT)
        sources.push_back(ConnectedPrinters());
    return {std::move(sources), kConnectionPortions};
}

Enumeration TopLevel(DWORD type)
{
    constexpr uint32_t kListSize = 12800;
    std::vector<Resource> entries;
    for (const std::string& name : SearchPatterns(kListSize)) {
        entries.push_back(
            IsPattern(name)
                ? Resource{RESOURCE_GLOBALNET, type, RESOURCEDISPLAYTYPE_DOMAIN, RESOURCEUSAGE_CONTAINER, name}
                : Resource{RESOURCE_GLOBALNET, type, RESOURCEDISPLAYTYPE_SHARE, RESOURCEUSAGE_CONNECTABLE, name});
    }
    return {{Listed(std::move(entries))}, kPatternPortions};
}

/// The services of one type whose names match a pattern.
class NameSearch {
public:
    NameSearch(AssistanceSession session, std::string_view pattern, DWORD type)
        : m_session(std::move(session)), m_type(type), m_parts(PatternParts(pattern))
    {
    }

    std::vector<Resource> operator()()
    {
        const uint8_t category = m_type == RESOURCETYPE_PRINT ? VEV_DVDA_PRINT_SERVICES : VEV_DVDA_FILE_SERVICES;
        const uint16_t mode = VEV_DVDA_WITH_DESCRIPTIONS;
        uint8_t count = VEV_DVDA_PAGE_SIZE;
        const auto page = std::make_unique<VEV_DVDA_NAME_LIST>();
        if (m_ended || VevGetDvdaNames(m_session.get(), std::exchange(m_operation, VEV_DVDA_NEXT_PAGE), category,
                                       &count, &mode, m_parts[0].c_str(), m_parts[1].c_str(), m_parts[2].c_str(),
                                       &m_context, page.get()) != VEV_OK)
            return {};
        m_ended = count < VEV_DVDA_PAGE_SIZE;
        std::vector<Resource> found;
        for (const VEV_DVDA_NAME_ENTRY& entry : std::span(page->entries, count))
            found.push_back(Share(m_type, MakeUncName(entry.name), entry.hasDescription ? entry.description : ""));
        return found;
    }

private:
    AssistanceSession m_session;
    DWORD m_type;
    std::array<std::string, 3> m_parts;
    uint8_t m_operation = VEV_DVDA_FIRST_PAGE;
    VEV_DVDA_NAMES_CONTEXT m_context{};
    bool m_ended = false;
};

DWORD OpenSearch(DWORD type, std::string_view pattern, Enumeration& enumeration)
{
    const AssistanceSession session = StartAssistance();
    if (!session)
        return WN_NO_NETWORK;
    std::deque<Source> sources;
    if (!(type & RESOURCETYPE_PRINT))
        sources.push_back(NameSearch(session, pattern, RESOURCETYPE_DISK));
    if (type & RESOURCETYPE_PRINT || !(type & RESOURCETYPE_DISK))
        sources.push_back(NameSearch(session, pattern, RESOURCETYPE_PRINT));
    enumeration = {std::move(sources), kSearchPortions};
    return WN_SUCCESS;
}

/// Windows lists a folder several times in a row, and the user should hear of a refusal once.
bool IsNewRefusal(const std::string& folder)
{
    static base::Immortal<base::CriticalSection> guard;
    static base::Immortal<std::string> lastRefused;
    const std::scoped_lock lock(*guard);
    return !base::EqualsNoCase(std::exchange(*lastRefused, folder), folder);
}

void ForgetRefusal()
{
    IsNewRefusal("");
}

std::vector<Resource> Subfolders(const std::string& folder)
{
    WIN32_FIND_DATAW entry;
    const base::FindHandle search(FindFirstFileW(base::Widen(folder + "\\*.*").c_str(), &entry));
    if (!search) {
        if (GetLastError() == ERROR_ACCESS_DENIED && IsNewRefusal(folder)) {
            MessageBoxA(nullptr, ("Access denied to network connection\r\n" + folder).c_str(), "ORVEX Browse",
                        MB_ICONWARNING);
        }
        return {};
    }
    ForgetRefusal();
    std::vector<Resource> subfolders;
    do {
        const std::string name = client::FoundName(entry);
        if (entry.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY && !name.empty() && name != "." && name != "..") {
            subfolders.push_back({RESOURCE_GLOBALNET, RESOURCETYPE_DISK, RESOURCEDISPLAYTYPE_FILE,
                                  RESOURCEUSAGE_CONNECTABLE | RESOURCEUSAGE_CONTAINER, JoinUncRemainder(folder, name)});
        }
    } while (FindNextFileW(search.Get(), &entry));
    return subfolders;
}

DWORD OpenGlobalScope(DWORD type, const Resource& container, Enumeration& enumeration)
{
    if (container.scope == RESOURCE_GLOBALNET && !(container.usage & RESOURCEUSAGE_CONTAINER))
        return WN_NOT_CONTAINER;
    if (IsPattern(container.remote))
        return OpenSearch(type, WithoutUncKey(container.remote), enumeration);
    enumeration = container.remote.empty() ? TopLevel(type) : Enumeration({Listed(Subfolders(container.remote))}, {});
    return WN_SUCCESS;
}

} // namespace

DWORD OpenScope(DWORD scope, DWORD type, const Resource& container, Enumeration& enumeration)
{
    if (scope == RESOURCE_GLOBALNET)
        return OpenGlobalScope(type, container, enumeration);
    if (scope == RESOURCE_CONNECTED)
        enumeration = Connections(type, container);
    return WN_SUCCESS;
}

} // namespace provider

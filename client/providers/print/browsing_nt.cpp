/*
 * Builds the lists that the spooler shows when a user looks for printers or ports. BrowsePrinters
 * checks the request, then ListContainer picks one of three levels by the container's name and
 * asks directory assistance for print services only at the lowest. Both entries gather Records and
 * leave it to Deliver to fill the caller's buffer, passing it a least size to ask for.
 */
#include "client/providers/print/browsing_nt.h"

#include "client/providers/names/assistance.h"
#include "client/providers/print/library.h"
#include "client/providers/print/queue.h"
#include "client/providers/print/records.h"
#include "orvex/dvda.h"
#include "platform/base/scope_exit.h"
#include "platform/base/strings.h"

#include <memory>

namespace spooler {
namespace {

constexpr char kTopContainer[] = "ORVEX Printers";

// The least that the spooler is asked to provide, so that its second call succeeds although the list has grown.
constexpr DWORD kPatternsSize = 14'400;
// This comes to 144 bytes for each of the 1024 services that FindPrintServices returns at most.
constexpr DWORD kServicesSize = 147'456;

/// Nothing when directory assistance fails.
std::optional<std::vector<std::string>> FindPrintServices(const std::string& pattern)
{
    constexpr size_t kMostServices = 1024;
    const VEV_PORT port = provider::AssistancePort();
    VEV_DVDA_SESSION session = nullptr;
    if (VevStartDvdaSession(&port, &session) != VEV_OK)
        return std::nullopt;
    const base::ScopeExit end([&] { VevEndDvdaSession(session); });

    const uint16_t mode = VEV_DVDA_NAMES_ONLY;
    const auto [item, group, organization] = provider::PatternParts(pattern);
    const auto page = std::make_unique<VEV_DVDA_NAME_LIST>();
    VEV_DVDA_NAMES_CONTEXT context{};
    std::vector<std::string> names;
    // `count` goes in as the page size and comes back as the number of entries read, so a full
    // page means that there may be another and a short one ends the search.
    for (uint8_t count = VEV_DVDA_PAGE_SIZE; count == VEV_DVDA_PAGE_SIZE && names.size() < kMostServices;) {
        const VEV_STATUS status =
            VevGetDvdaNames(session, names.empty() ? VEV_DVDA_FIRST_PAGE : VEV_DVDA_NEXT_PAGE, VEV_DVDA_PRINT_SERVICES,
                            &count, &mode, item.c_str(), group.c_str(), organization.c_str(), &context, page.get());
        // After a full last page this is the normal end, and the names found so far are kept; any
        // other failure discards them.
        if (status == VEV_DVDA_NO_MATCH)
            break;
        if (status != VEV_OK)
            return std::nullopt;
        for (const VEV_DVDA_NAME_ENTRY& entry : std::span(page->entries, count))
            names.push_back(entry.name);
    }
    // The last page can carry the list past the limit.
    names.resize(std::min(names.size(), kMostServices));
    return names;
}

DWORD ListContainer(const std::string& container, Records& records, DWORD& least)
{
    constexpr uint32_t kPatternListSize = 8192;
    if (container.empty()) {
        AddPrinterSummary(records, PRINTER_ENUM_CONTAINER | PRINTER_ENUM_ICON1, kTopContainer, "Print Services",
                          kNetworkName);
    } else if (base::EqualsNoCase(container, kTopContainer)) {
        least = kPatternsSize;
        for (const std::string& pattern : provider::SearchPatterns(kPatternListSize))
            AddPrinterSummary(records, PRINTER_ENUM_CONTAINER | PRINTER_ENUM_ICON2, pattern);
    } else {
        least = kServicesSize;
        // Any other container name is taken for a search pattern.
        const auto services = FindPrintServices(container);
        if (!services)
            return ERROR_BAD_NETPATH;
        for (const std::string& service : *services)
            AddPrinterSummary(records, PRINTER_ENUM_ICON8, service);
    }
    return ERROR_SUCCESS;
}

} // namespace

BOOL WINAPI BrowsePrinters(DWORD flags, wchar_t* name, DWORD level, BYTE* buffer, DWORD size, DWORD* needed,
                           DWORD* returned)
{
    *needed = *returned = 0;
    return Entry([&]() -> DWORD {
        if (flags & PRINTER_ENUM_DEFAULT || (flags & PRINTER_ENUM_LOCAL && flags & PRINTER_ENUM_NETWORK && !name))
            return ERROR_INVALID_NAME;
        // The list is empty here, since both counts were set to 0 above.
        if (flags & PRINTER_ENUM_CONNECTIONS)
            return ERROR_SUCCESS;
        if (!(flags & PRINTER_ENUM_REMOTE))
            return ERROR_BAD_NETPATH;
        if (level != 1)
            return ERROR_INVALID_LEVEL;
        Records records;
        DWORD least = 0;
        // Without PRINTER_ENUM_NAME the name is ignored and the listing starts at the top.
        if (const DWORD error = ListContainer(flags & PRINTER_ENUM_NAME ? ReadText(name) : "", records, least))
            return error;
        return records.Deliver(buffer, size, least, needed, returned);
    });
}

BOOL WINAPI ListPorts(wchar_t*, DWORD level, BYTE* buffer, DWORD size, DWORD* needed, DWORD* returned)
{
    constexpr DWORD kSizePerPort = 260;
    constexpr DWORD kSpare = 2048;
    *needed = *returned = 0;
    return Entry([&]() -> DWORD {
        if (level != 1)
            return ERROR_INVALID_LEVEL;
        const std::vector<std::string> ports = PortNames();
        Records records;
        for (const std::string& port : ports)
            records.Add(PORT_INFO_1A{}, {{&PORT_INFO_1A::pName, port}});
        // Three ports, for example, make the least size 3 * 260 + 2048 = 2828 bytes.
        return records.Deliver(buffer, size, ports.size() * kSizePerPort + kSpare, needed, returned);
    });
}

} // namespace spooler

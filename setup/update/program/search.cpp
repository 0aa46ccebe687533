#include "setup/update/program/search.h"

#include "client/shared/settings.h"
#include "lib/wire/rpc.h"
#include "orvex/directory.h"
#include "orvex/rpc.h"
#include "orvex/services.h"
#include "setup/update/program/texts.h"

namespace update {
namespace {

constexpr rpc::Interface kSystemFiles{469, 2};
constexpr rpc::Procedure kListLocations{kSystemFiles, 1, 75_ticks};
constexpr rpc::Procedure kDescribeRevision{kSystemFiles, 11, 75_ticks};

constexpr char kPlatform[] = "WIN32";
/// With its terminator.
constexpr size_t kNameSize = 17;

/// Shows the hourglass in place of the pointer that Windows shows while a program starts.
class SearchCursor {
public:
    SearchCursor() { SetSystemCursor(CopyCursor(LoadCursorA(nullptr, IDC_WAIT)), kStartingCursor); }
    SearchCursor(const SearchCursor&) = delete;
    SearchCursor& operator=(const SearchCursor&) = delete;
    ~SearchCursor()
    {
        SetSystemCursor(m_original, kStartingCursor);
        SetCursor(LoadCursorA(nullptr, IDC_ARROW));
    }

private:
    static constexpr DWORD kStartingCursor = 32650;

    HCURSOR m_original = CopyCursor(LoadCursorA(nullptr, IDC_APPSTARTING));
};

Status FindNamedService(const std::string& server, std::vector<VEV_FOUND_SERVICE>& found)
{
    return VevGetRpcPort(("ORVEX FILES@" + server + "@SERVERS").c_str(), &found.emplace_back().port, nullptr);
}

Status FindAllServices(std::vector<VEV_FOUND_SERVICE>& found)
{
    constexpr uint16_t kSystemFilesType = 6;
    constexpr uint8_t kWidestScope = 7;
    constexpr uint32_t kFirstRevisionWithClients = 40000, kNativeSocket = 3;
    // The services expect the terminator too.
    constexpr char kSelector[] = "WIN32/*";

    found.resize(kMostServers);
    int32_t count = found.size();
    const Status status =
        VevFindServices(VEV_QUERY_PATIENT, kSystemFilesType, client::Settings().ReadDword("ZHopHigh").value_or(1),
                        kWidestScope, kFirstRevisionWithClients, UINT32_MAX, sizeof kSelector, kSelector, 0, nullptr, 0,
                        nullptr, 0, nullptr, &count, found.data(), kNativeSocket);
    found.resize(status == VEV_OK ? count : 0);
    return status == VEV_TIMED_OUT ? VEV_OK : status;
}

/// The S1 of Orvex Files@S1@Servers; empty when the service does not say.
std::string ServerOf(const VEV_PORT& service)
{
    VEV_SVC_STATUS record;
    if (VevGetSvcStatus(&service, "", &record) != VEV_OK)
        return "";
    const auto parts = base::Split(base::TextIn(record.name), '@');
    return std::string(parts.size() == 3 ? parts[1] : "");
}

std::vector<std::string> LocationsOf(const VEV_PORT& service)
{
    uint16_t count;
    std::string names;
    if (rpc::Call(service, kListLocations, rpc::In(kPlatform), rpc::Out(count, wire::List(names))) != VEV_OK)
        return {};
    const auto pieces = base::Split(names, '\0');
    return {pieces.begin(), pieces.begin() + std::min({size_t{count}, pieces.size(), kMostLocations})};
}

void AddOffers(const VEV_PORT& service, RevisionTable& table)
{
    const std::string server = ServerOf(service);
    if (server.empty())
        return;
    for (const std::string& location : LocationsOf(service)) {
        uint32_t revision;
        std::string configuration;
        if (location.size() < kNameSize &&
            rpc::Call(service, kDescribeRevision, rpc::In(kPlatform, wire::Text(location, kNameSize)),
                      rpc::Out(wire::Unused{2}, revision, wire::Text(configuration, kNameSize))) == VEV_OK)
            table.Add(server, revision, location, configuration);
    }
}

} // namespace

std::vector<REV_LIST_ENTRY> FindRevisions(const std::string& server)
{
    const SearchCursor hourglass;
    std::vector<VEV_FOUND_SERVICE> services;
    if (const Status status = server.empty() ? FindAllServices(services) : FindNamedService(server, services))
        throw Failure{Text(IDS_NETWORK_ERROR, long{status})};
    if (services.empty())
        throw Failure{Text(IDS_NO_SERVERS)};

    RevisionTable table;
    for (const VEV_FOUND_SERVICE& service : services)
        AddOffers(service.port, table);
    auto entries = table.Sorted(client::Settings().ReadString("Location").value_or("USA"));
    if (entries.empty())
        throw Failure{Text(IDS_NO_REVISIONS)};
    return entries;
}

} // namespace update

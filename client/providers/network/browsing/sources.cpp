#include "client/providers/network/browsing/sources.h"

#include "client/providers/network/connections.h"
#include "client/providers/network/resources/resource_ids.h"
#include "orvex/client_support.h"

namespace provider {
namespace {

/// The devices `prefix` + first + `suffix` to `prefix` + last + `suffix` that are connected.
Source Connected(DWORD type, const char* prefix, char first, char last, const char* suffix)
{
    std::vector<Resource> connections;
    for (char mark = first; mark <= last; ++mark) {
        const std::string local = base::Format("%s%c%s", prefix, mark, suffix);
        if (const auto remote = RemoteNameOf(local)) {
            connections.push_back(
                {RESOURCE_CONNECTED, type, RESOURCEDISPLAYTYPE_SHARE, RESOURCEUSAGE_CONNECTABLE, *remote, local});
        }
    }
    return Listed(std::move(connections));
}

void ShowAssistanceFailure(VEV_STATUS status)
{
    constexpr VEV_STATUS kNoServiceAnswers = 1810;
    if (status == kNoServiceAnswers || status == VEV_TIMED_OUT) {
        if (const auto show = base::FindExport<decltype(IDMessageBox)>(SupportLibrary(), "IDMessageBox"))
            show(Resources(), nullptr, IDS_NO_ASSISTANCE, IDS_CAPTION, MB_ICONERROR);
    } else if (const auto show = base::FindExport<decltype(IDErrorMessageBox)>(SupportLibrary(), "IDErrorMessageBox")) {
        show(Resources(), nullptr, status, IDS_ASSISTANCE_FAILED, IDS_CAPTION, MB_ICONERROR);
    }
}

} // namespace

Source ConnectedDrives()
{
    return Connected(RESOURCETYPE_DISK, "", 'A', 'Z', ":");
}

Source ConnectedPrinters()
{
    return Connected(RESOURCETYPE_PRINT, "LPT", '1', '9', kConnectionRules.portSuffix);
}

AssistanceSession StartAssistance()
{
    const VEV_PORT port = AssistancePort();
    VEV_DVDA_SESSION session = nullptr;
    if (const VEV_STATUS status = VevStartDvdaSession(&port, &session)) {
        ShowAssistanceFailure(status);
        return nullptr;
    }
    return AssistanceSession(session, VevEndDvdaSession);
}

Resource Share(DWORD type, std::string remote, std::string_view description)
{
    const DWORD usage = RESOURCEUSAGE_CONNECTABLE | (type == RESOURCETYPE_DISK ? RESOURCEUSAGE_NOLOCALDEVICE : 0);
    return {RESOURCE_GLOBALNET, type, RESOURCEDISPLAYTYPE_SHARE, usage,
            std::move(remote),  "",   std::string(description)};
}

} // namespace provider

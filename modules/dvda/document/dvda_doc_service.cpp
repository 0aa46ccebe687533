#include "automation/client/server_enumeration_driver.h"
#include "modules/dvda/document/dvda_doc.h"
#include "modules/dvda/resource.h"
#include "orvex/directory_listing.h"
#include "orvex/dvda_changes.h"
#include "platform/appfw/message_box.h"
#include "platform/base/wait_cursor.h"

namespace dvda {
namespace {

constexpr uint16_t kAdministrativeRebuild = 2;
/// The milliseconds that a service is given to end before it is started again.
constexpr DWORD kStoppingTime = 10'000;

} // namespace

const std::vector<std::string>& CZelDVDADoc::LoadServerNames()
{
    if (m_servers.empty()) {
        const base::WaitCursor wait;
        m_servers = dirvale::CDvServerEnumerationDriver().Names();
    }
    return m_servers;
}

std::vector<std::string> CZelDVDADoc::LoadGroupNames(const std::string& pattern)
{
    std::vector<std::string> groups;
    for (const char* group : orvex::DirectoryListing::Names(GetDvSession(), pattern, VEV_LEVEL_GROUP, VEV_CLASS_GROUP))
        groups.emplace_back(group);
    return groups;
}

Status CZelDVDADoc::FindOwnPort(VEV_PORT& port)
{
    if (const Status status = FindPort(port))
        return status;
    // That of a stopped service, which to the toolkit would mean any service at all.
    return port == wire::kNullPort ? VEV_NO_DESTINATION : VEV_OK;
}

DvdaSession CZelDVDADoc::GetDvdaSession()
{
    DvdaSession session;
    if (VEV_PORT port; Succeeded(FindOwnPort(port)))
        Succeeded(VevStartDvdaSession(&port, session.Receive()));
    return session;
}

Status CZelDVDADoc::RebuildNow()
{
    VEV_PORT port;
    const Status status = FindOwnPort(port);
    return status ? status : VevRebuildDvda(&port, kAdministrativeRebuild);
}

bool CZelDVDADoc::NotifyNewConfig()
{
    VEV_PORT port;
    if (FindOwnPort(port) != VEV_OK)
        return false;
    modules::CServerService service;
    service.SetServer(port);
    return service.ControlNTService(GetServiceName(), port, modules::kNewConfigCommand) == VEV_OK;
}

void CZelDVDADoc::AskRestartService()
{
    if (appfw::ShowMessage(IDS_CONFIRM_RESTART, MB_YESNO | MB_DEFBUTTON2) != IDYES)
        return;
    const base::WaitCursor wait;
    const bool stopped = Stop();
    if (stopped)
        Sleep(kStoppingTime);
    if (!stopped || !Start())
        appfw::ShowMessage(GetErrorString());
}

} // namespace dvda

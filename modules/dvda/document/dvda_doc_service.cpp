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

Status CZelDVDADoc::FindOwnPort()
{
    if (!IsServiceName())
        return GetResult();
    // To the toolkit the null port means any service at all.
    return GetSvcPort() == wire::kNullPort ? VEV_NO_DESTINATION : VEV_OK;
}

VEV_DVDA_SESSION CZelDVDADoc::GetDvdaSession()
{
    if (!m_dvdaSession && Succeeded(FindOwnPort()))
        Succeeded(VevStartDvdaSession(&GetSvcPort(), m_dvdaSession.Receive()));
    return m_dvdaSession.Get();
}

Status CZelDVDADoc::RebuildNow()
{
    const Status status = FindOwnPort();
    return status ? status : VevRebuildDvda(&GetSvcPort(), kAdministrativeRebuild);
}

bool CZelDVDADoc::NotifyNewConfig()
{
    // The service may have been started again, on another port, since the sheet was opened.
    VEV_PORT port;
    if (VevGetSRpcPort(GetDvSession(), GetServiceName().c_str(), &port, nullptr, nullptr) != VEV_OK)
        return false;
    port = modules::NullIfBlank(port);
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
    if (stopped) {
        EndDvdaSession();
        Sleep(kStoppingTime);
    }
    if (!stopped || !Start())
        appfw::ShowMessage(GetErrorString());
}

} // namespace dvda

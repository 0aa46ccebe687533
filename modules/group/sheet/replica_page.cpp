#include "modules/group/sheet/replica_page.h"

#include "automation/client/server_driver.h"
#include "lib/wire/outcome.h"
#include "modules/group/resource.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace group {
namespace {

/// In dialog units.
constexpr int kTabStops[] = {48, 154, 194, 226};
constexpr char kFirstShadowRelease = '6';

std::string PresentTime()
{
    SYSTEMTIME now;
    GetLocalTime(&now);
    return base::Format("%d/%d/%02d %d:%02d:%02d %s", now.wMonth, now.wDay, now.wYear % 100, (now.wHour + 11) % 12 + 1,
                        now.wMinute, now.wSecond, now.wHour < 12 ? "AM" : "PM");
}

bool Refuse(const appfw::Text& complaint)
{
    appfw::ShowMessage(complaint);
    return false;
}

} // namespace

CReplicaPage::CReplicaPage(CGroupDoc& document) : CCountedPage(IDD_SITES), m_document(document)
{
    OnSelect(IDC_REPLICAS, [this] {
        SetItemText(IDC_STATUS, "");
        EnableControls();
    });
    const auto noteServer = [this] {
        m_serverEntered = true;
        EnableControls();
    };
    OnChange(IDC_SHADOW_SERVER, noteServer);
    OnSelect(IDC_SHADOW_SERVER, noteServer);
    OnControl(IDC_SHADOW_SERVER, CBN_CLOSEUP, noteServer);
    EnterPresses(IDC_SHADOW_SERVER, IDC_ADD_SHADOW);
    EnterPresses(IDC_PRIORITY, IDC_ADD_SHADOW);
    OnClick(IDC_ADD_SHADOW, &CReplicaPage::Add);
    OnClick(IDC_REMOVE_SHADOW, &CReplicaPage::Remove);
    OnClick(IDC_UPDATE_SHADOW, &CReplicaPage::Update);
    OnClick(IDC_GRADUATE, &CReplicaPage::Graduate);
}

void CReplicaPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Control(IDC_SHADOW_SERVER, m_servers);
}

void CReplicaPage::OnInitDialog()
{
    List().Send(LB_SETTABSTOPS, std::size(kTabStops), kTabStops);
    m_servers.LimitText(modules::kLongestServerName);
    const auto priority = Item<appfw::CComboBox>(IDC_PRIORITY);
    priority.SetLines({"1", "2"});
    priority.Select(0);
    EnableItems({IDC_REPLICA_HEADING, IDC_SERVER_HEADING, IDC_STATE_HEADING, IDC_PENDING_HEADING,
                 IDC_LAST_UPDATE_HEADING, IDC_REPLICAS, IDC_SHADOW_FRAME, IDC_SHADOW_SERVER_LABEL, IDC_PRIORITY_LABEL,
                 IDC_STATUS_LABEL},
                m_document.MayChange());
    ReadReplicas();
}

void CReplicaPage::ReadReplicas()
{
    const appfw::WaitCursor wait;
    const int line = List().Selection();
    const std::string selected = line < 0 ? "" : m_replicas.at(line).server;
    m_replicas.clear();
    m_shadowsChanged = false;
    m_sites.SetContainerName(m_document.Group().ContainerName());
    if (const auto master = m_sites.ObjectErrorCode() ? std::nullopt : m_sites.ReadNextShadow())
        m_replicas.push_back({*master});
    for (int precedence = 1; !m_replicas.empty() && precedence < VEV_MAX_GROUP_SERVERS; ++precedence) {
        if (const auto shadow = m_sites.ReadNextShadow())
            m_replicas.push_back({*shadow, precedence});
    }
    const bool readAll = !m_replicas.empty() && !m_sites.ObjectErrorCode();
    SetItemText(IDC_STATUS, readAll ? "" : appfw::LoadText(IDS_SITES_NOT_READ));
    // Its line may be another one by now.
    const auto found = FindServer(selected);
    ShowReplicas(found == m_replicas.end() ? -1 : found - m_replicas.begin());
}

std::string CReplicaPage::LineOf(const Replica& replica)
{
    const std::string columns[] = {
        replica.precedence ? appfw::SubstituteText(IDS_SHADOW, std::to_string(replica.precedence))
                           : appfw::LoadText(IDS_MASTER),
        replica.server,
        appfw::LoadText(replica.available ? IDS_AVAILABLE : IDS_NOT_AVAILABLE),
        std::to_string(replica.updatesPending),
        replica.lastUpdate,
    };
    return base::Join(columns, "\t");
}

void CReplicaPage::ShowReplicas(int selection)
{
    List().Clear();
    for (const Replica& replica : m_replicas)
        List().Add(LineOf(replica));
    List().Select(selection);
    EnableControls();
}

void CReplicaPage::EnableControls()
{
    // One shadow can be added for each Apply.
    const bool mayAdd = m_document.MayChange() && !m_replicas.empty() && !AddedShadow();
    EnableItem(IDC_REMOVE_SHADOW, SelectedShadow());
    EnableItem(IDC_UPDATE_SHADOW, SelectedShadow() && mayAdd);
    EnableItem(IDC_GRADUATE, SelectedShadow() && m_mayGraduate);
    EnableItems({IDC_SHADOW_SERVER, IDC_PRIORITY}, mayAdd);
    EnableItem(IDC_ADD_SHADOW, mayAdd && m_serverEntered);
}

void CReplicaPage::NoteChange(int selection)
{
    m_shadowsChanged = true;
    m_mayGraduate = false;
    SetModified();
    ShowReplicas(selection);
}

void CReplicaPage::ReportFailure(const std::string& text) const
{
    SetItemText(IDC_STATUS, text);
    appfw::ShowMessage(text);
}

CReplicaPage::Replica* CReplicaPage::SelectedShadow()
{
    const int line = List().Selection();
    return line > 0 ? &m_replicas.at(line) : nullptr;
}

const CReplicaPage::Replica* CReplicaPage::AddedShadow() const
{
    const auto added = std::ranges::find(m_replicas, false, &Replica::available);
    return added == m_replicas.end() ? nullptr : &*added;
}

std::vector<CReplicaPage::Replica>::const_iterator CReplicaPage::FindServer(const std::string& server) const
{
    return std::ranges::find_if(m_replicas,
                                [&](const Replica& held) { return base::EqualsNoCase(held.server, server); });
}

appfw::CListBox CReplicaPage::List() const
{
    return Item<appfw::CListBox>(IDC_REPLICAS);
}

void CReplicaPage::Add()
{
    SetItemText(IDC_STATUS, "");
    const std::string server(base::Trim(m_servers.GetText()));
    if (!AcceptsShadowOn(server))
        return appfw::FocusMistake(m_servers);
    const auto precedence = base::ParseUnsigned(GetItemText(IDC_PRIORITY));
    if (!precedence || !m_sites.AddShadow(server, *precedence)) {
        appfw::ShowMessage(precedence ? IDS_PRECEDENCE_TAKEN : IDS_PRIORITY_MISSING);
        return Item(IDC_PRIORITY).Focus();
    }
    m_replicas.push_back({{server, 0, PresentTime()}, static_cast<int>(*precedence), false});
    NoteChange(m_replicas.size() - 1);
}

bool CReplicaPage::AcceptsShadowOn(const std::string& server) const
{
    if (server.empty())
        return Refuse(IDS_SERVER_MISSING);
    if (m_replicas.size() >= VEV_MAX_GROUP_SERVERS)
        return Refuse(IDS_TOO_MANY_REPLICAS);

    const appfw::WaitCursor wait;
    const std::string serverGroup = server + "@Servers";
    auto& name = m_document.Name();
    name.SetASCIIName(serverGroup);
    const int32_t status = name.ObjectErrorCode();
    if (status ? wire::MeansNoObject(status) : name.ObjectType() != dirvale::kGroup)
        return Refuse(appfw::SubstituteText(IDS_NOT_A_SERVER, server));
    if (!Succeeded(name))
        return false;
    if (!SupportsShadows(serverGroup))
        return false;
    if (FindServer(server) != m_replicas.end())
        return Refuse(appfw::SubstituteText(IDS_ALREADY_ON_SERVER, m_sites.ContainerName(), server));
    return true;
}

/// A server that does not tell its revision gets the benefit of the doubt.
bool CReplicaPage::SupportsShadows(const std::string& serverGroup)
{
    dirvale::CDirvaleServerDriver server;
    server.SetServerName(serverGroup);
    const std::string revision = server.ServerRevision() ? server.ServerRevisionString() : "";
    return revision.empty() || revision.front() >= kFirstShadowRelease ||
           Refuse(appfw::SubstituteText(IDS_SERVER_TOO_OLD, serverGroup, revision));
}

void CReplicaPage::Remove()
{
    SetItemText(IDC_STATUS, "");
    const Replica* const shadow = SelectedShadow();
    if (!shadow || !m_sites.DeleteShadow(shadow->server, shadow->precedence))
        return;
    m_replicas.erase(m_replicas.begin() + List().Selection());
    List().Focus();
    NoteChange(-1);
}

void CReplicaPage::Update()
{
    Replica* const shadow = SelectedShadow();
    if (!shadow)
        return;
    if (const appfw::WaitCursor wait; !m_sites.UpdateShadow(shadow->server, shadow->precedence)) {
        SetItemText(IDC_STATUS, appfw::SubstituteText(IDS_SHADOW_NOT_UPDATED, shadow->server, m_sites.ErrorString()));
        return;
    }
    shadow->updatesPending = 0;
    shadow->lastUpdate = PresentTime();
    SetItemText(IDC_STATUS, "");
    ShowReplicas(List().Selection());
}

void CReplicaPage::Graduate()
{
    SetItemText(IDC_STATUS, "");
    const Replica* const shadow = SelectedShadow();
    if (!shadow)
        return;
    const std::string question =
        appfw::SubstituteText(IDS_CONFIRM_GRADUATION, shadow->server, std::to_string(shadow->precedence));
    if (appfw::ShowMessage(question, MB_OKCANCEL | MB_DEFBUTTON2) != IDOK)
        return;
    if (const appfw::WaitCursor wait; !m_sites.PromoteShadow(shadow->server, shadow->precedence)) {
        ReportFailure(appfw::SubstituteText(IDS_SHADOW_NOT_GRADUATED, shadow->server, m_sites.ErrorString()));
        return;
    }
    m_document.SetMaster(shadow->server);
    ReadReplicas();
}

bool CReplicaPage::CommitShadows()
{
    if (!m_shadowsChanged)
        return true;
    const bool committed = m_sites.CommitChanges();
    std::string failure = m_sites.ErrorString();
    if (const Replica* const added = AddedShadow())
        failure = appfw::SubstituteText(IDS_SHADOW_NOT_CREATED, added->server, failure);
    // What an outage has stopped stays for the next try.
    if (wire::IsOutage(m_sites.ObjectErrorCode())) {
        ReportFailure(failure);
        return false;
    }

    // A commit may fail half way; reading again both undoes the rest and shows which half it was.
    m_mayGraduate = committed;
    ReadReplicas();
    if (!committed)
        ReportFailure(failure);
    return committed;
}

} // namespace group

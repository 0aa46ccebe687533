#include "modules/group/move_dialog.h"

#include "automation/client/server_driver.h"
#include "modules/group/resource.h"
#include "modules/objects/server_combo_box.h"
#include "platform/appfw/guarded.h"
#include "platform/base/strings.h"

namespace group {

using appfw::CComboBox;

CMoveGroupDlg::CMoveGroupDlg(CGroupDoc& document)
    : CModuleDialog(IDD_MOVE), m_document(document), m_name(document.Group().ContainerName()), m_home(document.Master())
{
    OnControl(IDC_MOVE_TO, CBN_DROPDOWN, &CMoveGroupDlg::ListServers);
    OnSelect(IDC_MOVE_TO, [this] { ChooseTarget(Item<CComboBox>(IDC_MOVE_TO).SelectedText()); });
    OnChange(IDC_MOVE_TO, [this] { ChooseTarget(TypedServer()); });
}

void CMoveGroupDlg::OnInitDialog()
{
    SetIcon(IDI_GROUP);
    SetText(GetText() + m_name);
    SetItemText(IDC_MOVE_FROM, GetItemText(IDC_MOVE_FROM) + m_home);
    // The dialog opens without its list too; dropping that down asks again.
    appfw::ReportingFailure(false, [this] {
        ListServers();
        return Item<CComboBox>(IDC_MOVE_TO).SelectText(m_home);
    });
    ChooseTarget(m_home);
}

void CMoveGroupDlg::ListServers() const
{
    modules::FillServers(Item<CComboBox>(IDC_MOVE_TO));
}

std::string CMoveGroupDlg::TypedServer() const
{
    const auto servers = Item<CComboBox>(IDC_MOVE_TO);
    const std::string typed = servers.GetText();
    if (typed.empty())
        return {};
    const int exact = servers.Find(typed);
    return servers.Line(exact >= 0 ? exact : servers.Send(CB_FINDSTRING, -1, typed.c_str()));
}

void CMoveGroupDlg::ChooseTarget(std::string server)
{
    m_target = std::move(server);
    const bool elsewhere = !m_target.empty() && !base::EqualsNoCase(m_target, m_home);
    EnableItem(IDOK, elsewhere);
    SetDefaultButton(elsewhere ? IDOK : IDCANCEL);
}

void CMoveGroupDlg::OnOK()
{
    // Whoever typed only the start of a name has not seen yet which server that is.
    if (const auto servers = Item<CComboBox>(IDC_MOVE_TO); !base::EqualsNoCase(servers.GetText(), m_target)) {
        servers.SelectText(m_target);
        return;
    }
    if (MoveTo(m_target + "@servers"))
        EndDialog(IDOK);
    else
        appfw::FocusMistake(Item(IDC_MOVE_TO));
}

bool CMoveGroupDlg::MoveTo(const std::string& serverGroup) const
{
    const appfw::WaitCursor wait;
    dirvale::CDirvaleServerDriver server;
    server.SetServerName(serverGroup);
    if (!modules::MayAdminister(server, IDS_NOT_AN_ADMINISTRATOR))
        return false;

    // Bound anew, since after a try that failed the container would take that target for the group's server.
    auto& group = m_document.Group();
    if (m_document.Open(m_name))
        group.SetServerName(serverGroup);
    if (!group.ObjectErrorCode())
        group.CommitChanges();
    return Succeeded(group);
}

} // namespace group

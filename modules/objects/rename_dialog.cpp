#include "modules/objects/rename_dialog.h"

#include "automation/client/container_driver.h"
#include "automation/client/name_space_driver.h"
#include "modules/objects/home_group.h"

namespace modules {

CRenameObjectDlg::CRenameObjectDlg(const Ids& ids, std::string oldName)
    : CModuleDialog(ids.dialog), m_ids(ids), m_oldName(std::move(oldName))
{
    OnChange(ids.newName, &CRenameObjectDlg::UpdateOkButton);
}

void CRenameObjectDlg::OnInitDialog()
{
    SetIcon(m_ids.icon);
    SetItemText(m_ids.oldName, m_oldName);
    Item<appfw::CEdit>(m_ids.newName).LimitText(kLongestName);
    UpdateOkButton();
}

void CRenameObjectDlg::UpdateOkButton() const
{
    const bool named = !GetItemText(m_ids.newName).empty();
    EnableItem(IDOK, named);
    SetDefaultButton(named ? IDOK : IDCANCEL);
}

void CRenameObjectDlg::OnOK()
{
    const appfw::WaitCursor wait;
    const std::string name = HomeGroup::Of(m_oldName).CompleteName(GetItemText(m_ids.newName));
    if (IsAvailable(name) && MayCreateIn(HomeGroup::Of(name).FullName()) && Rename(m_oldName, name))
        EndDialog(IDOK);
    else
        appfw::FocusMistake(Item(m_ids.newName));
}

bool CRenameObjectDlg::IsAvailable(const std::string& name) const
{
    dirvale::CDirvaleNameSpaceDriver names;
    names.SetBreakName(name);
    if (!IsCompleteName(name) || names.OrganizationName().empty() ||
        VevValidateDvName(VEV_CHARSET_LATIN1, name.c_str(), false) != VEV_OK) {
        appfw::ShowMessage(m_ids.invalidName);
        return false;
    }
    names.SetASCIIName(name);
    if (names.ObjectErrorCode() == VEV_DV_NOT_FOUND)
        return true;
    if (Succeeded(names))
        appfw::ShowMessage(m_ids.nameTaken);
    return false;
}

bool CRenameObjectDlg::MayCreateIn(const std::string& groupName) const
{
    dirvale::CDirvaleContainerDriver group;
    group.SetContainerName(groupName);
    return MayAdminister(group, m_ids.notAnAdministrator);
}

} // namespace modules

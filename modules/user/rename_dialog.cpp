#include "modules/user/rename_dialog.h"

#include "modules/user/resource.h"
#include "modules/user/typed_values.h"

namespace user {

CRenameDialog::CRenameDialog(CUserDocument& document) : CModuleDialog(IDD_RENAME), m_document(document)
{
    OnChange(IDC_NEW_NAME, &CRenameDialog::UpdateOkButton);
}

void CRenameDialog::OnInitDialog()
{
    SetIcon(IDI_USER);
    m_oldName = m_document.User().UserName();
    SetItemText(IDC_OLD_NAME, m_oldName);
    Item<appfw::CEdit>(IDC_NEW_NAME).LimitText(kLongestName);
    UpdateOkButton();
}

void CRenameDialog::UpdateOkButton() const
{
    const bool named = !GetItemText(IDC_NEW_NAME).empty();
    EnableItem(IDOK, named);
    SetDefaultButton(named ? IDOK : IDCANCEL);
}

void CRenameDialog::OnOK()
{
    const appfw::WaitCursor wait;
    const std::string name = HomeGroup::Of(m_oldName).CompleteName(GetItemText(IDC_NEW_NAME));
    if (IsAvailable(name) && MayCreateIn(HomeGroup::Of(name).FullName()) && Rename(name))
        EndDialog(IDOK);
    else
        Item(IDC_NEW_NAME).Focus();
}

bool CRenameDialog::IsAvailable(const std::string& name) const
{
    auto& names = m_document.Name();
    names.SetBreakName(name);
    if (names.OrganizationName().empty() || !m_document.User().ValidateDvName(name)) {
        appfw::ShowMessage(IDS_INVALID_NAME);
        return false;
    }
    names.SetASCIIName(name);
    if (names.ObjectErrorCode() == VEV_DV_NOT_FOUND)
        return true;
    if (Succeeded(names))
        appfw::ShowMessage(IDS_USER_EXISTS);
    return false;
}

bool CRenameDialog::MayCreateIn(const std::string& groupName) const
{
    dirvale::CDirvaleContainerDriver group;
    group.SetContainerName(groupName);
    if (!Succeeded(group))
        return false;
    const bool may = group.IsAnAdministrator();
    if (!may)
        appfw::ShowMessage(IDS_NOT_AN_ADMINISTRATOR);
    return may;
}

bool CRenameDialog::Rename(const std::string& newName) const
{
    m_document.User().Rename(m_oldName, newName);
    return Succeeded(m_document.User());
}

} // namespace user

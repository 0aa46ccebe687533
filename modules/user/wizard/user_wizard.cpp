#include "modules/user/wizard/user_wizard.h"

#include "modules/user/resource.h"

namespace user {

CUserWizard::CUserWizard() : CItemSheet(IDS_NEW_USER_WIZARD)
{
    SetWizardMode();
}

int16_t CUserWizard::Show(const std::string& container, uint16_t)
{
    m_newUser.SetHomeGroup(HomeGroup::ForNewObject(container));
    return RunPages();
}

void CUserWizard::AddPages()
{
    AddPage(m_newUser);
    AddPage(m_attributes);
}

void CUserWizard::OnInitDialog()
{
    CItemSheet::OnInitDialog();
    SetIcon(IDI_USER);
}

} // namespace user

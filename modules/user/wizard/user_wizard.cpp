#include "modules/user/wizard/user_wizard.h"

#include "automation/client/logged_in_driver.h"
#include "modules/user/resource.h"

namespace user {

CUserWizard::CUserWizard() : CItemSheet(IDS_NEW_USER_WIZARD)
{
    SetWizardMode();
}

int16_t CUserWizard::Show(const std::string& container, uint16_t)
{
    m_newUser.SetHomeGroup(HomeGroupFor(container));
    return RunPages();
}

HomeGroup CUserWizard::HomeGroupFor(const std::string& container)
{
    const bool namesGroup = container.find('@') != container.npos && container.find('*') == container.npos;
    auto& names = m_document.Name();
    names.SetASCIIName(namesGroup ? container : dirvale::CLoggedInDriver().UserName());
    return names.ObjectErrorCode() ? HomeGroup() : HomeGroup::Of(names.FormattedName());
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

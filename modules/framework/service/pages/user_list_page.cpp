#include "modules/framework/service/pages/user_list_page.h"

#include "modules/framework/service/pages/resource.h"

namespace modules {

CZelUserListPage::CZelUserListPage(CZelServiceDoc& document)
    : CPropertyPage(IDD_USERS), m_document(document), m_list(document)
{
}

void CZelUserListPage::OnInitDialog()
{
    m_list.Attach(Item(IDC_USERS));
    m_list.Init();
}

bool CZelUserListPage::OnSetActive()
{
    const bool available = m_document.IsRunning() && m_document.GetIsAnAdministrator();
    m_list.Enable(available);
    if (available)
        m_list.OnRefresh();
    return true;
}

} // namespace modules

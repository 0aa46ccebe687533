#include "modules/service/wizard/role_page.h"

#include "modules/service/wizard/create_page.h"
#include "modules/service/wizard/downloads_page.h"
#include "modules/service/wizard/resource.h"

namespace service {

CZelNewDvdaPage::CZelNewDvdaPage(modules::CZelServiceDoc& document) : CBranchingPage(IDD_NEW_ROLE, document) {}

void CZelNewDvdaPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Radio({IDC_SATELLITE, IDC_MASTER}, m_isMaster);
}

appfw::WizardStep CZelNewDvdaPage::OnWizardBack()
{
    RemoveFollowers();
    return appfw::kAdjacentPage;
}

appfw::WizardStep CZelNewDvdaPage::OnWizardNext()
{
    RemoveFollowers();
    if (!m_isMaster)
        Follow<CNewDvdaSatelliteConfig>();
    Follow<CNewCreateAndStart>();
    m_document.SetDvdaMaster(m_isMaster);
    return appfw::kAdjacentPage;
}

} // namespace service

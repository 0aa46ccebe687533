#include "modules/service/wizard/kind_page.h"

#include "modules/service/wizard/create_page.h"
#include "modules/service/wizard/resource.h"
#include "modules/service/wizard/type_page.h"
#include "modules/wizard/server_page.h"

namespace service {

CNewServiceBase::CNewServiceBase(modules::CZelServiceDoc& document) : CBranchingPage(IDD_NEW_KIND, document) {}

void CNewServiceBase::DoDataExchange(appfw::DataExchange& data)
{
    data.Radio({IDC_SERVER_BASED, IDC_PC_BASED}, m_isPcBased);
}

appfw::WizardStep CNewServiceBase::OnWizardNext()
{
    if (m_isPcBased) {
        ChooseProgram(m_document, nullptr);
        m_document.SetCreateServerName("");
        m_document.SetServerName("<PC-Based>");
    }
    if (m_followed == m_isPcBased)
        return appfw::kAdjacentPage;

    RemoveFollowers();
    if (m_isPcBased) {
        Follow<CNewCreateAndStart>();
    } else {
        Follow<wizard::CNewServerList>(IDC_NEW_SERVER);
        Follow<CNewServiceType>();
    }
    m_followed = m_isPcBased;
    return appfw::kAdjacentPage;
}

} // namespace service

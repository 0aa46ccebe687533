#include "modules/service/wizard/wizard.h"

#include "modules/service/wizard/resource.h"

namespace service {

CZelSvcWizard::CZelSvcWizard() : CServiceWizard(IDI_WIZARD), m_name(m_document, {IDC_NEW_NAME, IDC_NEW_DESCRIPTION}) {}

void CZelSvcWizard::AddPages()
{
    AddPage(m_name);
    AddPage(m_kind);
}

} // namespace service

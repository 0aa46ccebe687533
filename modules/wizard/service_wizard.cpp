/*
 * Runs the sheet as a wizard and gives its pages their shared button and message handling.
 */
#include "modules/wizard/service_wizard.h"

#include "modules/wizard/resource.h"

namespace wizard {

CServiceWizard::CServiceWizard(UINT icon) : CItemSheet(IDS_CREATE_SERVICE), m_icon(icon) {}

int16_t CServiceWizard::Show(const std::string& container, uint16_t)
{
    // Must precede RunPages, because pages read the group and organization from here while the
    // wizard runs.
    m_home = modules::HomeGroup::ForNewObject(container);
    SetWizardMode();
    return RunPages();
}

void CServiceWizard::OnInitDialog()
{
    CItemSheet::OnInitDialog();
    SetIcon(m_icon);
}

void CWizardPage::AllowNext(bool allowed) const
{
    // Back is left out on the first page, which has nothing before it.
    const bool isFirst = Sheet().Pages().front() == this;
    Sheet().SetWizardButtons((isFirst ? 0 : PSWIZB_BACK) | (allowed ? PSWIZB_NEXT : 0));
}

void CWizardPage::ExplainRefusal(const appfw::Text& refusal) const
{
    // An OK result means that the check did run and its answer was no.
    appfw::ShowMessage(m_document.GetResult() == VEV_OK ? refusal.str() : m_document.GetErrorString(), MB_ICONSTOP);
}

bool CWizardPage::OnSetActive()
{
    AllowNext();
    return true;
}

} // namespace wizard

#include "modules/list/list_wizard.h"

#include "modules/list/resource.h"
#include "modules/list/sheet/list_property_sheet.h"

namespace list {

CWizardPage1::CWizardPage1() : CSingleWizardPage(IDD_NEW_LIST) {}

void CWizardPage1::DoDataExchange(appfw::DataExchange& data)
{
    data.Text(IDC_DESCRIPTION, m_description, modules::kLongestDescription);
    data.Text(IDC_NAME, m_name, modules::kLongestName);
}

bool CWizardPage1::OnSetActive()
{
    Sheet().SetFinishText(IDS_OK);
    return true;
}

bool CWizardPage1::OnWizardFinish()
{
    const appfw::WaitCursor wait;
    const std::string name = m_home.CompleteName(m_name);
    if (name.empty())
        return Refuse(IDC_NAME, IDS_NAME_MISSING);
    if (!modules::IsCompleteName(name))
        return Refuse(IDC_NAME, IDS_INVALID_NAME);

    // A name that is taken is reported by New.
    m_list.SetListName(name);
    if (m_list.ObjectErrorCode() && m_list.ObjectErrorCode() != VEV_DV_NOT_FOUND)
        return Refuse(IDC_NAME, m_list.ErrorString());
    m_list.SetDescription(m_description);
    if (m_list.ObjectErrorCode())
        return Refuse(IDC_DESCRIPTION, m_list.ErrorString());
    return (m_list.New() && m_list.CommitChanges()) || Refuse(IDC_NAME, m_list.ErrorString());
}

CListWizard::CListWizard() : COnePageWizard(IDS_NEW_LIST_WIZARD, IDI_LIST) {}

int16_t CListWizard::Show(const std::string& container, uint16_t)
{
    m_page.SetHomeGroup(modules::HomeGroup::ForSelection(container));
    const int16_t result = RunPages();
    if (result == appfw::kWizardFinished)
        CListPropertySheet().Show(m_page.ListName(), kSummaryPage);
    return result;
}

} // namespace list

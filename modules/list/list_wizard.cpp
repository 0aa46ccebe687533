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

    if (!ClaimName(name))
        return Refuse(IDC_NAME, m_list.ErrorString());
    m_list.SetDescription(m_description);
    if (m_list.ObjectErrorCode())
        return Refuse(IDC_DESCRIPTION, m_list.ErrorString());
    return m_list.CommitChanges() || Refuse(IDC_NAME, m_list.ErrorString());
}

bool CWizardPage1::ClaimName(const std::string& name)
{
    // Bound anew, the object would take what an earlier try has left for somebody else's list.
    if (m_claimed == name)
        return true;
    m_claimed.clear();
    m_list.SetListName(name);
    // A name that is taken is reported by New.
    const int32_t status = m_list.ObjectErrorCode();
    if ((status && status != VEV_DV_NOT_FOUND) || !m_list.New())
        return false;
    m_claimed = name;
    return true;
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

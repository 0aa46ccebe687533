/*
 * Lets the user choose a single share or a group share, which needs a name. The name box follows
 * the chosen button, and OnWizardNext hands the choice to the document once it is complete.
 */
#include "modules/fileservice/share_page.h"

#include "modules/fileservice/resource.h"

namespace fileservice {

CNewSharePage::CNewSharePage(CZelFSDoc& document) : CPropertyPage(IDD_NEW_SHARE), m_document(document)
{
    OnClick(IDC_SINGLE_SHARE, &CNewSharePage::EnableName);
    OnClick(IDC_GROUP_SHARE, &CNewSharePage::EnableName);
}

void CNewSharePage::DoDataExchange(appfw::DataExchange& data)
{
    data.Radio({IDC_SINGLE_SHARE, IDC_GROUP_SHARE}, m_isGroupShare);
    data.Text(IDC_SHARE_NAME, m_name);
}

void CNewSharePage::EnableName() const
{
    // Asks the button itself, since m_isGroupShare is filled only when data is exchanged.
    EnableItems({IDC_SHARE_NAME_LABEL, IDC_SHARE_NAME}, IsChecked(IDC_GROUP_SHARE));
}

appfw::WizardStep CNewSharePage::OnWizardNext()
{
    if (m_isGroupShare && m_name.empty()) {
        appfw::ShowMessage(IDS_NO_SHARE_NAME);
        Item(IDC_SHARE_NAME).Focus();
        return appfw::kStayOnPage;
    }
    // A name typed before the user went back to a single share is not passed on.
    m_document.SetShare(m_isGroupShare, m_isGroupShare ? m_name : "");
    return appfw::kAdjacentPage;
}

} // namespace fileservice

/*
 * Takes the typed name through its checks before the document gets it. Leaving the edit completes
 * the name without messages; Next does so again with messages, then asks whether the user
 * administers the group. The name and description are stored only when all of this has passed.
 */
#include "modules/wizard/name_page.h"

#include "modules/wizard/resource.h"

namespace wizard {

CServiceNameEdit::CServiceNameEdit()
{
    // Returning 0 keeps the character from the edit, and nullopt lets it through. '@' passes,
    // because OnWizardNext accepts a name with a part after it.
    OnMessage(WM_CHAR, [](const appfw::Message& message) -> appfw::Reply {
        constexpr std::string_view kRefused = " \"*+,./:;<=>?[\\]|";
        if (std::ranges::count(kRefused, static_cast<int>(message.wParam)) == 0)
            return std::nullopt;
        MessageBeep(MB_OK);
        return 0;
    });
}

CNewServiceName::CNewServiceName(modules::CZelServiceDoc& document, const Layout& layout)
    : CWizardPage(IDD_NEW_NAME, document), m_layout(layout)
{
    OnChange(layout.name, [this] { AllowNext(); });
    OnControl(layout.name, EN_KILLFOCUS, [this] { ValidateName(false); });
}

void CNewServiceName::DoDataExchange(appfw::DataExchange& data)
{
    if (m_layout.filtersCharacters)
        data.Control(m_layout.name, m_nameEdit);
    data.Text(m_layout.name, m_name, VEV_NAME_SIZE);
    data.Text(m_layout.description, m_description, VEV_DESCRIPTION_SIZE - 1);
}

bool CNewServiceName::OnSetActive()
{
    AllowNext(!GetItemText(m_layout.name).empty());
    return true;
}

appfw::WizardStep CNewServiceName::OnWizardNext()
{
    const appfw::WaitCursor wait;
    // Only the part before '@' counts, so " @sales" is no name. An empty edit can get this far,
    // since any change to it enables Next.
    if (base::Trim(m_name.substr(0, m_name.find('@')), " ").empty()) {
        appfw::ShowMessage(IDS_NO_NAME);
        SelectName();
        return appfw::kStayOnPage;
    }
    if (!ValidateName(true))
        return appfw::kStayOnPage;
    if (!m_document.GetIsAGroupAdministrator(m_name)) {
        ExplainRefusal(IDS_NOT_GROUP_ADMINISTRATOR);
        SelectName();
        return appfw::kStayOnPage;
    }
    m_document.SetServiceName(m_name);
    m_document.SetDescription(m_description);
    return appfw::kAdjacentPage;
}

bool CNewServiceName::ValidateName(bool report)
{
    m_name = base::Trim(GetItemText(m_layout.name));
    // The name that the document already holds is not built again, so a user who comes back can
    // press Next without changing it. Empty passes here because OnWizardNext reports it.
    if (m_name.empty() || m_name == m_document.GetServiceName())
        return true;

    const appfw::WaitCursor wait;
    const auto& sheet = Sheet<CServiceWizard>();
    const int32_t status = m_document.BuildNewServiceName(m_name, sheet.GetGroupName(), sheet.GetOrgName());
    const NoticeLock quiet(*this);
    // Written back even when the status is an error, so the user sees the name that was judged.
    SetItemText(m_layout.name, m_name);
    if (status != VEV_OK && report) {
        appfw::ShowMessage(m_document.GetErrorString(status));
        SelectName();
    }
    return status == VEV_OK;
}

void CNewServiceName::SelectName() const
{
    const auto edit = Item<appfw::CEdit>(m_layout.name);
    edit.SelectAll();
    edit.Send(EM_SCROLLCARET);
    edit.Focus();
}

} // namespace wizard

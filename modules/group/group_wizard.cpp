#include "modules/group/group_wizard.h"

#include "modules/group/resource.h"
#include "modules/objects/home_group.h"
#include "platform/base/strings.h"

namespace group {
namespace {

constexpr size_t kLongestGroupName = 32;

} // namespace

CNewGroupPage::CNewGroupPage() : CSingleWizardPage(IDD_NEW_GROUP)
{
    OnControl(IDC_GROUP_NAME, EN_KILLFOCUS, [this] {
        if (const std::string name = FullName(); name != GetItemText(IDC_GROUP_NAME))
            SetItemText(IDC_GROUP_NAME, name);
    });
}

void CNewGroupPage::DoDataExchange(appfw::DataExchange& data)
{
    Item<appfw::CEdit>(IDC_GROUP_NAME).LimitText(kLongestGroupName);
    data.Control(IDC_SERVER, m_servers);
    data.Text(IDC_SERVER, m_server, modules::kLongestServerName);
}

std::string CNewGroupPage::FullName() const
{
    const std::string typed(base::Trim(GetItemText(IDC_GROUP_NAME)));
    return typed.empty() || typed.find('@') != typed.npos ? typed : typed + '@' + m_organization;
}

bool CNewGroupPage::OnWizardFinish()
{
    using Outcome = modules::GroupCreation::Outcome;
    const std::string name = FullName(), server(base::Trim(m_server));
    if (name.empty())
        return Refuse(IDC_GROUP_NAME, IDS_NAME_MISSING, IDS_TYPE_NAME);
    if (server.empty())
        return Refuse(IDC_SERVER, IDS_SERVER_MISSING, IDS_TYPE_NAME);

    const Outcome outcome = m_creation.Create(name, server);
    if (outcome == Outcome::GroupExists)
        return Refuse(IDC_GROUP_NAME, appfw::SubstituteText(IDS_GROUP_EXISTS, name), IDS_TYPE_NAME);
    if (outcome == Outcome::Failed) {
        // Once the name was found free, the mistake is in the server.
        const UINT mistake = m_creation.HasBegun(name) ? IDC_SERVER : IDC_GROUP_NAME;
        const std::string failure = appfw::SubstituteText(IDS_GROUP_NOT_CREATED, name);
        return Refuse(mistake, failure + "\n\n" + m_creation.ErrorString(), IDS_TYPE_NAME);
    }
    appfw::ShowMessage(appfw::SubstituteText(IDS_GROUP_CREATED, name), MB_ICONINFORMATION, IDS_TYPE_NAME);
    return true;
}

CGroupWizard::CGroupWizard() : COnePageWizard(IDS_NEW_GROUP_WIZARD, IDI_GROUP) {}

int16_t CGroupWizard::Show(const std::string& container, uint16_t)
{
    m_page.SetOrganization(modules::HomeGroup::ForSelection(container).organization);
    return RunPages();
}

} // namespace group

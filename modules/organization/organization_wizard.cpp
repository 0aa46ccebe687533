#include "modules/organization/organization_wizard.h"

#include "modules/organization/resource.h"
#include "orvex/directory.h"
#include "platform/base/strings.h"

namespace organization {
namespace {

constexpr size_t kLongestPart = VEV_NAME_PART_SIZE - 1;

} // namespace

CNewOrgPage::CNewOrgPage() : CSingleWizardPage(IDD_NEW_ORGANIZATION) {}

void CNewOrgPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Control(IDC_SERVER, m_servers);
    data.Text(IDC_ORGANIZATION_NAME, m_organization, kLongestPart);
    data.Text(IDC_FIRST_GROUP, m_firstGroup, kLongestPart);
    data.Text(IDC_SERVER, m_server, modules::kLongestServerName);
}

bool CNewOrgPage::OnWizardFinish()
{
    using Outcome = modules::GroupCreation::Outcome;
    for (std::string* const entry : {&m_organization, &m_firstGroup, &m_server})
        *entry = std::string(base::Trim(*entry));
    if (m_organization.empty())
        return Refuse(IDC_ORGANIZATION_NAME, IDS_NAME_MISSING, IDS_TYPE_NAME);
    if (m_firstGroup.empty())
        return Refuse(IDC_FIRST_GROUP, IDS_GROUP_MISSING, IDS_TYPE_NAME);
    if (m_server.empty())
        return Refuse(IDC_SERVER, IDS_SERVER_MISSING, IDS_TYPE_NAME);

    const std::string group = m_firstGroup + '@' + m_organization;
    if (!m_creation.HasBegun(group) && !IsNewOrganization())
        return false;
    const Outcome outcome = m_creation.Create(group, m_server);
    if (outcome == Outcome::GroupExists)
        return RefuseAsExisting();
    if (outcome == Outcome::Failed)
        return Refuse(IDC_SERVER, m_creation.ErrorString(), IDS_TYPE_NAME);
    appfw::ShowMessage(appfw::SubstituteText(IDS_CREATED, group), MB_ICONINFORMATION, IDS_TYPE_NAME);
    return true;
}

/// The directory would just add the group to an organization that exists.
bool CNewOrgPage::IsNewOrganization() const
{
    const appfw::WaitCursor wait;
    dirvale::CDirvaleContainerDriver container;
    container.SetContainerName(m_organization);
    if (container.ObjectExists())
        return RefuseAsExisting();
    return !container.ObjectErrorCode() || Refuse(IDC_ORGANIZATION_NAME, container.ErrorString(), IDS_TYPE_NAME);
}

bool CNewOrgPage::RefuseAsExisting() const
{
    return Refuse(IDC_ORGANIZATION_NAME, appfw::SubstituteText(IDS_ORGANIZATION_EXISTS, m_organization), IDS_TYPE_NAME);
}

COrgWizard::COrgWizard() : COnePageWizard(IDS_NEW_ORGANIZATION_WIZARD, IDI_ORGANIZATION) {}

} // namespace organization

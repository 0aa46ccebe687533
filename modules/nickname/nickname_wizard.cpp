#include "modules/nickname/nickname_wizard.h"

#include "automation/client/name_space_driver.h"
#include "lib/wire/outcome.h"
#include "modules/nickname/resource.h"
#include "platform/base/strings.h"

namespace nickname {
namespace {

constexpr UINT kNameEdits[] = {IDC_NEW_REAL_NAME, IDC_NEW_NICKNAME};

} // namespace

CNewNickName::CNewNickName() : CSingleWizardPage(IDD_NEW_NICKNAME)
{
    for (const UINT id : kNameEdits)
        OnControl(id, EN_KILLFOCUS, &CNewNickName::CompleteName);
}

void CNewNickName::DoDataExchange(appfw::DataExchange& data)
{
    // Enter presses Finish without taking the focus from a name.
    for (const UINT id : kNameEdits)
        CompleteName(id);
    data.Text(IDC_NEW_NICKNAME, m_nickname, modules::kLongestName);
    data.Text(IDC_NEW_REAL_NAME, m_realName, modules::kLongestName);
}

void CNewNickName::CompleteName(UINT id) const
{
    const std::string typed = GetItemText(id);
    if (const std::string completed = m_home.CompleteName(typed); completed != typed)
        SetItemText(id, completed);
}

bool CNewNickName::OnWizardFinish()
{
    const appfw::WaitCursor wait;
    if (m_nickname.empty())
        return Refuse(IDC_NEW_NICKNAME, IDS_NICKNAME_MISSING);
    if (m_realName.empty())
        return Refuse(IDC_NEW_REAL_NAME, IDS_REAL_NAME_MISSING);
    if (!RealNameExists())
        return false;
    if (base::EqualsNoCase(m_nickname, m_realName))
        return Refuse(IDC_NEW_NICKNAME, IDS_NICKNAME_IS_NAME);
    return CreateNickname();
}

bool CNewNickName::RealNameExists() const
{
    dirvale::CDirvaleNameSpaceDriver name;
    name.SetASCIIName(m_realName);
    if (wire::MeansNoObject(name.ObjectErrorCode()))
        return Refuse(IDC_NEW_REAL_NAME, IDS_NO_SUCH_REAL_NAME);
    return !name.ObjectErrorCode() || Refuse(IDC_NEW_REAL_NAME, name.ErrorString());
}

bool CNewNickName::CreateNickname()
{
    // Bound anew, the object would take what an earlier try has left for somebody else's nickname.
    if (m_claimed != m_nickname) {
        m_created.SetNickName(m_nickname);
        m_claimed = m_created.ObjectErrorCode() == VEV_DV_NOT_FOUND ? m_nickname : "";
    }
    // Whether the name is free is for the directory to say, at the commit.
    if (!modules::IsCompleteName(m_nickname))
        m_created.SetObjectErrorCode(VEV_DV_BAD_NAME);
    else if (m_created.New(m_realName))
        m_created.CommitChanges();
    return !m_created.ObjectErrorCode() || Refuse(IDC_NEW_NICKNAME, m_created.ErrorString());
}

CNickNameWizard::CNickNameWizard() : COnePageWizard(IDS_NICKNAME_WIZARD, IDI_NICKNAME) {}

int16_t CNickNameWizard::Show(const std::string& container, uint16_t)
{
    m_page.SetHomeGroup(modules::HomeGroup::ForNewObject(container));
    return RunPages();
}

} // namespace nickname

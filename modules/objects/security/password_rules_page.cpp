#include "modules/objects/security/password_rules_page.h"

#include "orvex/directory.h"

namespace modules {
namespace {

constexpr int16_t kLongestPassword = VEV_PASSWORD_SIZE - 1;
constexpr int16_t kMostWeeks = 52;

} // namespace

CPasswordRulesPage::CPasswordRulesPage(const Ids& ids, SecuritySubject& subject)
    : CSecurityPage(ids.dialog, ids.choice, subject), m_ids(ids)
{
    EditedBy({ids.noMinimum, ids.hasMinimum, ids.length, ids.neverExpires, ids.expires, ids.weeks, ids.forceChange,
              ids.editProfile, ids.changePassword});
    for (const UINT id : {ids.noMinimum, ids.hasMinimum})
        OnClick(id, &CPasswordRulesPage::EnableControls);
    for (const UINT id : {ids.neverExpires, ids.expires})
        OnClick(id, &CPasswordRulesPage::ChooseExpiry);
    OnClick(ids.forceChange, [this] { m_rules.forceChange = IsChecked(m_ids.forceChange); });
}

void CPasswordRulesPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Radio({m_ids.noMinimum, m_ids.hasMinimum}, m_hasMinimum);
    data.Number(m_ids.length, m_rules.minimumLength, 1, kLongestPassword);
    data.Radio({m_ids.neverExpires, m_ids.expires}, m_expires);
    data.Number(m_ids.weeks, m_rules.weeks, 1, kMostWeeks);
    data.Check(m_ids.editProfile, m_rules.canChangeProfile);
    data.Check(m_ids.changePassword, m_rules.canChangePassword);
}

void CPasswordRulesPage::Load(const SecuritySettings& settings)
{
    m_rules = settings.password;
    m_hasMinimum = m_rules.minimumLength > 0;
    m_expires = m_rules.weeks > 0;
    if (!m_hasMinimum)
        m_rules.minimumLength = 1;
    if (!m_expires)
        m_rules.weeks = kMostWeeks;
    WriteControls();
    ChooseExpiry();
}

bool CPasswordRulesPage::Collect(SecuritySettings& settings)
{
    settings.password = m_rules;
    if (!m_hasMinimum)
        settings.password.minimumLength = 0;
    if (!m_expires)
        settings.password.weeks = 0;
    return true;
}

/// The box is clear while passwords never expire, but the setting behind it is kept.
void CPasswordRulesPage::ChooseExpiry()
{
    SetChecked(m_ids.forceChange, IsChecked(m_ids.expires) && m_rules.forceChange);
    EnableControls();
}

void CPasswordRulesPage::EnableControls()
{
    const bool may = IsAdministrator();
    EnableItems(
        {m_ids.noMinimum, m_ids.hasMinimum, m_ids.neverExpires, m_ids.expires, m_ids.editProfile, m_ids.changePassword},
        may);
    EnableItems({m_ids.length, m_ids.lengthUnit}, may && IsChecked(m_ids.hasMinimum));
    EnableItems({m_ids.weeks, m_ids.weeksUnit, m_ids.forceChange}, may && IsChecked(m_ids.expires));
}

} // namespace modules

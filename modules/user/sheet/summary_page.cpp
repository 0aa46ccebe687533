#include "modules/user/sheet/summary_page.h"

#include "modules/user/resource.h"
#include "modules/user/typed_values.h"
#include "platform/appfw/automation/ole_exception.h"

namespace user {

CUserSummary::CUserSummary(CUserDocument& document) : CCountedPage(IDD_SUMMARY), m_user(document.User())
{
    ModifiedBy({IDC_DESCRIPTION, IDC_ENABLED, IDC_EXPIRES, IDC_EXPIRATION_DATE});
    OnClick(IDC_EXPIRES, [this] { OfferExpirationDate(*this, IDC_EXPIRES, IDC_EXPIRATION_DATE); });
    OnClick(IDC_LOGOUT_USER, &CUserSummary::LogoutUser);
}

void CUserSummary::DoDataExchange(appfw::DataExchange& data)
{
    data.Text(IDC_DESCRIPTION, m_fields.description, kLongestDescription);
    data.Check(IDC_ENABLED, m_fields.enabled);
    data.Check(IDC_EXPIRES, m_fields.expires);
    data.Text(IDC_EXPIRATION_DATE, m_fields.expirationDate);
}

CUserSummary::Fields CUserSummary::HeldFields() const
{
    return {m_user.Description(), !m_user.LoginDisabled(), m_user.HasExpirationDate(), m_user.ExpirationDate()};
}

void CUserSummary::OnInitDialog()
{
    m_fields = HeldFields();
    WriteControls();
    const bool administrator = m_user.IsAnAdministrator();
    EnableItems({IDC_DESCRIPTION, IDC_ENABLED, IDC_EXPIRES}, administrator);
    EnableItem(IDC_EXPIRATION_DATE, administrator && m_fields.expires);
    SetItemText(IDC_LAST_LOGIN, m_user.LastLogin());
    SetItemText(IDC_RENAME_STATUS, m_user.GetRenameStatus());
    ShowLoginState();
}

void CUserSummary::ShowLoginState() const
{
    const bool loggedIn = m_user.UserIsLoggedIn();
    SetItemText(IDC_LOGIN_STATUS, loggedIn ? IDS_LOGGED_IN : IDS_NOT_LOGGED_IN);
    EnableItem(IDC_LOGOUT_USER, loggedIn && m_user.IsAnAdministrator() && !m_user.GetIsAnOwner());
}

bool CUserSummary::Save()
{
    const Fields held = HeldFields();
    if (m_fields.description != held.description) {
        m_user.SetDescription(m_fields.description);
        Succeeded(m_user);
    }
    const bool expirationChanged = m_fields.expires != held.expires || m_fields.expirationDate != held.expirationDate;
    const bool expirationRefused = expirationChanged && !SaveExpiration();
    if (m_fields.enabled != held.enabled) {
        m_user.SetLoginDisabled(!m_fields.enabled);
        Succeeded(m_user);
    }
    // After Apply the page shows what was accepted, and a date that was not for correction: the next one typed must
    // neither get lost nor end up in the description.
    const Fields typed = std::exchange(m_fields, HeldFields());
    if (expirationRefused) {
        m_fields.expires = typed.expires;
        m_fields.expirationDate = typed.expirationDate;
    }
    WriteControls();
    EnableItem(IDC_EXPIRATION_DATE, m_fields.expires);
    if (expirationRefused)
        appfw::FocusMistake(Item(IDC_EXPIRATION_DATE));
    return true;
}

bool CUserSummary::SaveExpiration()
{
    if (!m_fields.expires) {
        m_user.SetHasExpirationDate(false);
        return true;
    }
    const bool accepted = SetExpiration(m_user, m_fields.expirationDate);
    if (!accepted)
        appfw::ShowMessage(IDS_INVALID_DATE);
    return accepted;
}

void CUserSummary::LogoutUser()
{
    const std::string name = m_user.UserName();
    if (!appfw::Confirm(appfw::SubstituteText(IDS_CONFIRM_LOGOUT, name)))
        return;
    try {
        if (const appfw::WaitCursor wait; m_user.ForceLogout()) {
            appfw::ShowMessage(appfw::SubstituteText(IDS_LOGGED_OUT, name), MB_ICONINFORMATION);
        } else {
            // The call leaves its status without a text; writing it back words it.
            m_user.SetObjectErrorCode(m_user.ObjectErrorCode());
            ShowObjectError();
        }
    } catch (const appfw::COleException& failure) {
        if (failure.Code() != DISP_E_MEMBERNOTFOUND)
            throw;
        appfw::ShowMessage(IDS_OLD_AUTOMATION);
    }
    ShowLoginState();
}

} // namespace user

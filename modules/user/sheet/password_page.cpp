#include "modules/user/sheet/password_page.h"

#include "modules/user/resource.h"
#include "modules/user/typed_values.h"

namespace user {
namespace {

constexpr modules::CPasswordRulesPage::Ids kIds{
    .dialog = IDD_PASSWORD,
    .choice = {IDC_GROUP_LEVEL, IDC_USER_LEVEL},
    .noMinimum = IDC_NO_MINIMUM,
    .hasMinimum = IDC_HAS_MINIMUM,
    .length = IDC_LENGTH,
    .lengthUnit = IDC_LENGTH_UNIT,
    .neverExpires = IDC_NEVER_EXPIRES,
    .expires = IDC_PASSWORD_EXPIRES,
    .weeks = IDC_WEEKS,
    .weeksUnit = IDC_WEEKS_UNIT,
    .forceChange = IDC_FORCE_CHANGE,
    .editProfile = IDC_EDIT_PROFILE,
    .changePassword = IDC_CHANGE_PASSWORD,
};

constexpr std::initializer_list<UINT> kPasswordEdits{IDC_OLD_PASSWORD, IDC_NEW_PASSWORD, IDC_VERIFY_PASSWORD};

} // namespace

CPassword::CPassword(CUserDocument& document, UserSecurity& security)
    : CPasswordRulesPage(kIds, security), m_user(document.User())
{
    EditedBy(kPasswordEdits);
    // Typing only the old password is no change, which would leave the user without a password.
    for (const UINT id : {IDC_NEW_PASSWORD, IDC_VERIFY_PASSWORD})
        OnChange(id, [this] { m_passwordTyped = true; });
    OnClick(IDC_FORCE_CHANGE, [this] { m_forceChangeClicked = true; });
}

void CPassword::Load(const modules::SecuritySettings& settings)
{
    CPasswordRulesPage::Load(settings);
    m_forceChangeClicked = false;
    const bool ownPassword = settings.password.canChangePassword && m_user.GetIsAnOwner();
    EnableItems({IDC_OLD_PASSWORD, IDC_OLD_PASSWORD_LABEL}, ownPassword);
    EnableItems(
        {IDC_PASSWORD_FRAME, IDC_NEW_PASSWORD, IDC_NEW_PASSWORD_LABEL, IDC_VERIFY_PASSWORD, IDC_VERIFY_PASSWORD_LABEL},
        ownPassword || IsAdministrator());
}

/// MustChangePassword follows the rule, but not when the rule was only adopted from the group.
bool CPassword::Save()
{
    const bool forcedChange = m_user.ForcePasswordChange();
    const bool saved = CPasswordRulesPage::Save();
    if (const bool forcesChange = m_user.ForcePasswordChange(); m_forceChangeClicked && forcesChange != forcedChange)
        m_user.SetMustChangePassword(forcesChange);
    return saved;
}

bool CPassword::OnApply()
{
    m_passwordTyped = m_passwordTyped && !IsChangeWithdrawn();
    if (!m_passwordTyped)
        return CPasswordRulesPage::OnApply();
    if (CheckPasswords() && CPasswordRulesPage::OnApply() && ChangePassword())
        return true;
    TakeCount();
    return false;
}

/// Emptying the edits is the way to remove a password, but also the way to think better of changing it.
bool CPassword::IsChangeWithdrawn() const
{
    if (GetWindowTextLengthA(Item(IDC_NEW_PASSWORD)) || GetWindowTextLengthA(Item(IDC_VERIFY_PASSWORD)))
        return false;
    const std::string question = appfw::SubstituteText(IDS_CONFIRM_NO_PASSWORD, m_user.UserName());
    return appfw::ShowMessage(question, MB_YESNO | MB_DEFBUTTON2) != IDYES;
}

bool CPassword::CheckPasswords()
{
    if (TypedPassword(Item(IDC_NEW_PASSWORD)).Text() != TypedPassword(Item(IDC_VERIFY_PASSWORD)).Text()) {
        appfw::ShowMessage(IDS_REENTER_PASSWORD);
        appfw::FocusMistake(Item(IDC_NEW_PASSWORD));
        return false;
    }
    return true;
}

bool CPassword::ChangePassword()
{
    m_user.ChangePassword(TypedPassword(Item(IDC_OLD_PASSWORD)).Text(), TypedPassword(Item(IDC_NEW_PASSWORD)).Text());
    if (!Succeeded(m_user)) {
        const int32_t status = m_user.ObjectErrorCode();
        if (status == VEV_DV_WRONG_PASSWORD || status == VEV_DV_BAD_NEW_PASSWORD)
            appfw::FocusMistake(Item(status == VEV_DV_WRONG_PASSWORD ? IDC_OLD_PASSWORD : IDC_NEW_PASSWORD));
        return false;
    }
    const NoticeLock quiet(*this);
    for (const UINT id : kPasswordEdits)
        SetItemText(id, "");
    m_passwordTyped = false;
    return true;
}

} // namespace user

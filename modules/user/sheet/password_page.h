// A user's password rules, and the password itself.
#pragma once

#include "modules/objects/security/password_rules_page.h"
#include "modules/user/sheet/user_security.h"

namespace user {

class CPassword : public modules::CPasswordRulesPage {
public:
    CPassword(CUserDocument& document, UserSecurity& security);

private:
    void Load(const modules::SecuritySettings& settings) override;
    bool Save() override;
    bool OnApply() override;

    bool IsChangeWithdrawn() const;
    /// These answer false after a message.
    bool CheckPasswords();
    bool ChangePassword();

    dirvale::CDirvaleUserDriver& m_user;
    bool m_passwordTyped = false;
    bool m_forceChangeClicked = false;
};

} // namespace user

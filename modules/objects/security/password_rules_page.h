// The page for the rules on passwords, and for the rights that users have over their own account.
#pragma once

#include "modules/objects/security/security_page.h"

namespace modules {

class CPasswordRulesPage : public CSecurityPage {
public:
    struct Ids {
        UINT dialog;
        SecurityChoiceIds choice;
        UINT noMinimum, hasMinimum, length, lengthUnit;
        UINT neverExpires, expires, weeks, weeksUnit, forceChange;
        UINT editProfile, changePassword;
    };

    CPasswordRulesPage(const Ids& ids, SecuritySubject& subject);

protected:
    void DoDataExchange(appfw::DataExchange& data) override;
    void Load(const SecuritySettings& settings) override;
    bool Collect(SecuritySettings& settings) override;

private:
    void ChooseExpiry();
    void EnableControls();

    const Ids& m_ids;
    /// The two numbers are what their edits offer even while they do not apply.
    PasswordRules m_rules{.minimumLength = 1, .weeks = 1};
    bool m_hasMinimum = false;
    bool m_expires = false;
};

} // namespace modules

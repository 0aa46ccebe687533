// The wizard's last page, which asks for six common attributes and creates the user.
#pragma once

#include "modules/user/wizard/new_user_page.h"

namespace user {

class CNewAttributes : public appfw::CPropertyPage {
public:
    CNewAttributes(CUserDocument& document, const CNewUserPage& firstPage);

private:
    void OnInitDialog() override;
    bool OnWizardFinish() override;

    CUserDocument& m_document;
    const CNewUserPage& m_firstPage;
    std::string m_claimedName;
};

} // namespace user

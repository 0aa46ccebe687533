// The wizard that creates a user.
#pragma once

#include "modules/framework/item_sheet.h"
#include "modules/user/wizard/attributes_page.h"

namespace user {

class CUserWizard : public modules::CItemSheet {
public:
    CUserWizard();

    /// Names are completed with the container's group, or else with the administrator's own.
    int16_t Show(const std::string& container, uint16_t operation) override;

private:
    void AddPages() override;
    void OnInitDialog() override;

    CUserDocument m_document;
    CNewUserPage m_newUser;
    CNewAttributes m_attributes{m_document, m_newUser};
};

} // namespace user

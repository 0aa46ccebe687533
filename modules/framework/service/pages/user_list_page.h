// The Users page: who is using a running service.
#pragma once

#include "modules/framework/service/pages/user_list_ctrl.h"
#include "platform/appfw/property_sheet.h"

namespace modules {

class CZelUserListPage : public appfw::CPropertyPage {
public:
    explicit CZelUserListPage(CZelServiceDoc& document);

private:
    void OnInitDialog() override;
    bool OnSetActive() override;

    CZelServiceDoc& m_document;
    CUserListCtrl m_list;
};

} // namespace modules

// The Users page: who is using the service, and who may.
#pragma once

#include "modules/dvda/pages/dvda_page.h"
#include "modules/framework/service/pages/user_list_ctrl.h"

namespace dvda {

class CZelUserListPage : public CDvdaPage {
public:
    explicit CZelUserListPage(CZelDVDADoc& document);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void Load() override;
    bool Store() override;
    bool OnSetActive() override;

    modules::CUserListCtrl m_list;
    std::string m_pattern;
    std::optional<std::string> m_savedPattern;
};

} // namespace dvda

// The property sheet of a service of any type.
#pragma once

#include "modules/framework/item_sheet.h"
#include "modules/framework/service/log_page.h"
#include "modules/framework/service/pages/summary_page.h"
#include "modules/framework/service/pages/user_list_page.h"
#include "modules/service/config_page.h"

namespace service {

class CZelSvcPropertySheet : public modules::CItemSheet {
public:
    CZelSvcPropertySheet();

    int16_t Show(const std::string& name, uint16_t operation) override;
    std::string GetItemName() const override { return m_document.GetServiceName(); }
    modules::CZelServiceDoc& GetDocument() { return m_document; }

private:
    void AddPages() override;

    modules::CZelServiceDoc m_document;
    modules::CZelSvcSummaryPage m_summary{m_document};
    modules::CZelUserListPage m_users{m_document};
    CZelServiceConfig m_configuration{m_document};
    modules::CZelServiceLogPage m_logs{m_document};
};

} // namespace service

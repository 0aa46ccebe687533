// The property sheet of a service, with the pages that every type has.
#pragma once

#include "modules/framework/item_sheet.h"
#include "modules/framework/service/log_page.h"
#include "modules/framework/service/pages/summary_page.h"
#include "modules/framework/service/pages/user_list_page.h"

namespace modules {

class CServiceSheet : public CItemSheet {
public:
    CServiceSheet();

    /// Always starts on the Summary page.
    int16_t Show(const std::string& name, uint16_t operation) override;
    virtual CZelServiceDoc& GetDocument() = 0;

protected:
    /// Tells the user that the name is not that of a service, or could not be looked up.
    virtual void ReportNotLocated(const std::string& name);
};

template <std::derived_from<CZelServiceDoc> Document>
class CServiceSheetOf : public CServiceSheet {
public:
    Document& GetDocument() override { return m_document; }
    std::string GetItemName() const override { return m_document.GetServiceName(); }

protected:
    void AddPages() override
    {
        AddPage(m_summary);
        AddPage(m_users);
        AddPage(m_logs);
    }

    Document m_document;
    CZelSvcSummaryPage m_summary{m_document};
    CZelUserListPage m_users{m_document};
    CZelServiceLogPage m_logs{m_document};
};

} // namespace modules

// The properties of a list.
#pragma once

#include "modules/list/sheet/properties_page.h"
#include "modules/list/sheet/summary_page.h"
#include "modules/list/sheet/test_membership_page.h"

namespace list {

/// The operations with which a caller asks for a page. Any other opens the Summary.
enum PageCode : uint16_t {
    kSummaryPage = 2200,
    kPropertiesPage = 2202,
    kTestMembershipPage = 2204,
};

class CListPropertySheet : public modules::CObjectSheet {
public:
    CListPropertySheet();

    int16_t Show(const std::string& name, uint16_t operation) override;
    std::string GetErrorString() const override { return m_document.GetErrorString(); }

private:
    void AddPages() override;
    void OnInitDialog() override;
    bool CommitChanges() override;
    appfw::CPropertyPage& PageFor(uint16_t operation);

    CListDoc m_document;
    CListSummaryPage m_summary{m_document};
    CListPropertiesPage m_properties{m_document};
    CListTestMembershipPage m_testMembership{m_document};
};

} // namespace list

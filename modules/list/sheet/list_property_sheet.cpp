#include "modules/list/sheet/list_property_sheet.h"

#include "lib/wire/outcome.h"
#include "modules/list/resource.h"

namespace list {

CListPropertySheet::CListPropertySheet() : CObjectSheet(IDS_LIST_PROPERTIES) {}

int16_t CListPropertySheet::Show(const std::string& name, uint16_t operation)
{
    if (!m_document.Open(name))
        return appfw::kNotShown;
    SetTitle(appfw::FormatText(IDS_PROPERTIES_OF, m_document.List().ListName()));
    return RunPages(&PageFor(operation));
}

void CListPropertySheet::AddPages()
{
    AddPage(m_summary);
    AddPage(m_properties);
    AddPage(m_testMembership);
}

void CListPropertySheet::OnInitDialog()
{
    CObjectSheet::OnInitDialog();
    SetIcon(IDI_LIST);
}

bool CListPropertySheet::CommitChanges()
{
    auto& list = m_document.List();
    list.CommitChanges();
    const bool committed = Succeeded(list);
    // The members come last, since whoever leaves an AdminList can store nothing afterwards.
    if (!committed && (m_document.IsAdminList() || wire::MeansNoObject(list.ObjectErrorCode())))
        return false;
    return m_summary.StoreMembers() && committed;
}

appfw::CPropertyPage& CListPropertySheet::PageFor(uint16_t operation)
{
    switch (operation) {
    case kPropertiesPage:
        return m_properties;
    case kTestMembershipPage:
        return m_testMembership;
    case kSummaryPage:
    default:
        return m_summary;
    }
}

} // namespace list

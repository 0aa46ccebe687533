#include "modules/list/sheet/test_membership_page.h"

#include "modules/list/resource.h"
#include "modules/list/sheet/name_entry.h"

namespace list {

CListTestMembershipPage::CListTestMembershipPage(CListDoc& document)
    : CPropertyPage(IDD_TEST_MEMBERSHIP), m_document(document)
{
    OnChange(IDC_NAME, [this] { EnableItem(IDC_TEST, !GetItemText(IDC_NAME).empty()); });
    EnterPresses(IDC_NAME, IDC_TEST);
    OnControl(IDC_NAME, EN_SETFOCUS, [this] { Item<appfw::CEdit>(IDC_NAME).SelectAll(); });
    OnClick(IDC_TEST, [this] { SetItemText(IDC_TEST_RESULT, Test(GetItemText(IDC_NAME))); });
    OnClick(IDC_BROWSE_NAME, [this] { BrowseInto(*this, IDC_NAME); });
}

std::string CListTestMembershipPage::Test(const std::string& typed) const
{
    const appfw::WaitCursor wait;
    const auto name = m_document.CompleteName(typed);
    if (!name)
        return appfw::LoadText(IDS_INVALID_NAME);
    auto& list = m_document.List();
    const bool isMember = list.IsAMember(*name, true);
    if (list.ObjectErrorCode())
        return list.ErrorString();
    return appfw::FormatText(isMember ? IDS_IS_A_MEMBER : IDS_NOT_A_MEMBER, *name);
}

} // namespace list

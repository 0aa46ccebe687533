#include "modules/list/sheet/properties_page.h"

#include "modules/list/resource.h"

namespace list {
namespace {

using Driver = dirvale::CDirvaleListDriver;

struct Flag {
    UINT button;
    bool (Driver::*get)() const;
    void (Driver::*set)(bool);
};

constexpr Flag kFlags[] = {
    {IDC_MODIFY_OWN, &Driver::ListIsSelfModifying, &Driver::SetListIsSelfModifying},
    {IDC_MODIFY_ALL, &Driver::ListIsOpen, &Driver::SetListIsOpen},
    {IDC_ALLOW_LISTS, &Driver::AllowListNames, &Driver::SetAllowListNames},
    {IDC_ALLOW_REMARKS, &Driver::AllowRemNames, &Driver::SetAllowRemNames},
    {IDC_ALLOW_SERVICES, &Driver::AllowServiceNames, &Driver::SetAllowServiceNames},
    {IDC_ALLOW_TEMPLATES, &Driver::AllowTemplates, &Driver::SetAllowTemplates},
    {IDC_ALLOW_USERS, &Driver::AllowUserNames, &Driver::SetAllowUserNames},
};

} // namespace

CListPropertiesPage::CListPropertiesPage(CListDoc& document) : CCountedPage(IDD_PROPERTIES), m_list(document.List())
{
    ModifiedBy({IDC_MODIFY_NONE});
    for (const Flag& flag : kFlags)
        ModifiedBy({flag.button});
}

void CListPropertiesPage::OnInitDialog()
{
    const bool administrator = m_list.IsAnAdministrator();
    EnableItems({IDC_MODIFY_NONE, IDC_ALLOW_NICKNAMES}, administrator);
    for (const Flag& flag : kFlags) {
        SetChecked(flag.button, (m_list.*flag.get)());
        EnableItem(flag.button, administrator);
    }
    // A list may have both rights, of which the greater counts.
    if (IsChecked(IDC_MODIFY_ALL))
        SetChecked(IDC_MODIFY_OWN, false);
    SetChecked(IDC_MODIFY_NONE, !IsChecked(IDC_MODIFY_ALL) && !IsChecked(IDC_MODIFY_OWN));
}

bool CListPropertiesPage::Save()
{
    for (const Flag& flag : kFlags)
        (m_list.*flag.set)(IsChecked(flag.button));
    return Succeeded(m_list);
}

} // namespace list

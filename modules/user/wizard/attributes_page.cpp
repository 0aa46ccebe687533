#include "modules/user/wizard/attributes_page.h"

#include "modules/user/resource.h"

namespace user {
namespace {

struct Field {
    UINT edit;
    size_t limit;
    UINT name;
    int32_t attribute;
};

constexpr Field kFields[] = {
    {.edit = IDC_FAX, .limit = 80, .name = IDS_FAX, .attribute = 113},
    {.edit = IDC_LOCATION, .limit = 256, .name = IDS_LOCATION, .attribute = 104},
    {.edit = IDC_MAIL_STOP, .limit = 256, .name = IDS_MAIL_STOP, .attribute = 103},
    {.edit = IDC_PHONE, .limit = 80, .name = IDS_PHONE, .attribute = 111},
    {.edit = IDC_PROJECT, .limit = 256, .name = IDS_PROJECT, .attribute = 125},
    {.edit = IDC_TITLE, .limit = 256, .name = IDS_TITLE, .attribute = 101},
};

} // namespace

CNewAttributes::CNewAttributes(CUserDocument& document, const CNewUserPage& firstPage)
    : CPropertyPage(IDD_NEW_ATTRIBUTES), m_document(document), m_firstPage(firstPage)
{
}

void CNewAttributes::OnInitDialog()
{
    for (const Field& field : kFields)
        Item<appfw::CEdit>(field.edit).LimitText(field.limit);
}

bool CNewAttributes::OnWizardFinish()
{
    const appfw::WaitCursor wait;
    NewUser wanted = m_firstPage.Entries();
    for (const Field& field : kFields)
        wanted.attributes.push_back({field.name, field.attribute, GetItemText(field.edit)});
    return CreateUser(m_document, wanted, m_firstPage.Password().Text(), m_claimedName);
}

} // namespace user

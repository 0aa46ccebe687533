#include "modules/user/wizard/new_user_page.h"

#include "automation/client/logged_in_driver.h"
#include "modules/framework/dirvale_browser.h"
#include "modules/user/resource.h"
#include "platform/base/strings.h"

namespace user {
namespace {

constexpr UINT kNameEdits[] = {IDC_USER_NAME, IDC_USER_NICKNAME, IDC_SOURCE_USER};
constexpr size_t kLongestDate = 64;

} // namespace

CNewUserPage::CNewUserPage() : CPropertyPage(IDD_NEW_USER)
{
    for (const UINT id : kNameEdits)
        OnControl(id, EN_KILLFOCUS, &CNewUserPage::CompleteName);
    for (const UINT id : {IDC_COPY_PROFILE, IDC_COPY_SECURITY, IDC_COPY_ATTRIBUTES})
        OnClick(id, &CNewUserPage::EnableSource);
    OnClick(IDC_USER_EXPIRES, [this] { OfferExpirationDate(*this, IDC_USER_EXPIRES, IDC_USER_EXPIRATION_DATE); });
    OnClick(IDC_BROWSE, &CNewUserPage::Browse);
}

TypedPassword CNewUserPage::Password() const
{
    return TypedPassword(Item(IDC_USER_PASSWORD));
}

void CNewUserPage::DoDataExchange(appfw::DataExchange& data)
{
    // Enter presses Next without taking the focus from a name.
    for (const UINT id : kNameEdits)
        CompleteName(id);
    data.Text(IDC_USER_NAME, m_entries.name, kLongestName);
    data.Text(IDC_USER_DESCRIPTION, m_entries.description, kLongestDescription);
    data.Text(IDC_USER_NICKNAME, m_entries.nickname, kLongestName);
    data.Check(IDC_USER_MUST_CHANGE, m_entries.mustChangePassword);
    data.Check(IDC_USER_EXPIRES, m_entries.expires);
    data.Text(IDC_USER_EXPIRATION_DATE, m_entries.expirationDate, kLongestDate);
    data.Check(IDC_COPY_PROFILE, m_entries.copyProfile);
    data.Check(IDC_COPY_SECURITY, m_entries.copySecurity);
    data.Check(IDC_COPY_ATTRIBUTES, m_entries.copyAttributes);
    data.Text(IDC_SOURCE_USER, m_entries.source, kLongestName);
}

void CNewUserPage::OnInitDialog()
{
    for (const UINT id : {IDC_USER_PASSWORD, IDC_USER_VERIFY})
        Item<appfw::CEdit>(id).LimitText(VEV_PASSWORD_SIZE - 1);
    EnableSource();
    ListCollections();
}

/// All users have the same collections, so the administrator's own stand for them.
void CNewUserPage::ListCollections() const
{
    const std::string name = dirvale::CLoggedInDriver().UserName();
    if (name.empty())
        return;
    dirvale::CDirvaleUserDriver administrator;
    administrator.SetUserName(name);
    if (!Succeeded(administrator))
        return;
    administrator.PositionCollectionAtStart();
    while (const auto collection = administrator.ReadNextCollection())
        Item<appfw::CListBox>(IDC_COLLECTIONS).Add(collection->name);
}

void CNewUserPage::EnableSource() const
{
    const bool attributes = IsChecked(IDC_COPY_ATTRIBUTES);
    EnableItem(IDC_COLLECTIONS, attributes);
    EnableItems({IDC_SOURCE_USER_LABEL, IDC_SOURCE_USER, IDC_BROWSE},
                attributes || IsChecked(IDC_COPY_PROFILE) || IsChecked(IDC_COPY_SECURITY));
}

void CNewUserPage::CompleteName(UINT id) const
{
    const std::string typed = GetItemText(id);
    if (const std::string completed = m_home.CompleteName(typed); completed != typed)
        SetItemText(id, completed);
}

void CNewUserPage::Browse() const
{
    modules::CDirvaleBrowser browser;
    if (browser.BrowseSingle() == IDOK && !browser.SelectedName().empty())
        SetItemText(IDC_SOURCE_USER, browser.SelectedName());
}

appfw::WizardStep CNewUserPage::OnWizardNext()
{
    if (m_entries.name.empty())
        return Refuse(IDC_USER_NAME, IDS_NAME_MISSING);
    if (!modules::IsCompleteName(m_entries.name))
        return Refuse(IDC_USER_NAME, IDS_INVALID_NAME);
    if (!m_entries.nickname.empty() && !modules::IsCompleteName(m_entries.nickname))
        return Refuse(IDC_USER_NICKNAME, IDS_INVALID_NAME);
    if (Password().Text() != TypedPassword(Item(IDC_USER_VERIFY)).Text())
        return Refuse(IDC_USER_PASSWORD, IDS_PASSWORDS_DIFFER);
    if (base::EqualsNoCase(m_entries.nickname, m_entries.name))
        return Refuse(IDC_USER_NICKNAME, IDS_NICKNAME_IS_NAME);

    const auto collections = Item<appfw::CListBox>(IDC_COLLECTIONS);
    m_entries.collections.clear();
    for (const int line : collections.SelectedLines())
        m_entries.collections.push_back(collections.Line(line));
    return appfw::kAdjacentPage;
}

appfw::WizardStep CNewUserPage::Refuse(UINT id, UINT complaint) const
{
    appfw::ShowMessage(complaint);
    appfw::FocusMistake(Item(id));
    return appfw::kStayOnPage;
}

} // namespace user

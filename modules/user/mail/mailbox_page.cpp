#include "modules/user/mail/mailbox_page.h"

#include "modules/user/resource.h"
#include "platform/base/strings.h"

namespace user {
namespace {

constexpr std::initializer_list<UINT> kInputs{IDC_MESSAGE_LIMIT,   IDC_MAILBOX_ENABLED,       IDC_RECEIVE_WILDCARDS,
                                              IDC_WILDCARD_GROUP,  IDC_WILDCARD_ORGANIZATION, IDC_PRIORITY_LOW,
                                              IDC_PRIORITY_NORMAL, IDC_PRIORITY_HIGH};

/// `complaint` is the string that has room for the status.
bool Accept(VEV_STATUS status, UINT complaint)
{
    if (status)
        appfw::ShowMessage(appfw::FormatText(complaint, static_cast<unsigned long>(status)), MB_ICONEXCLAMATION);
    return status == VEV_OK;
}

} // namespace

CZelMailSummaryPage::CZelMailSummaryPage(CUserDocument& document) : CPropertyPage(IDD_MAILBOX), m_document(document)
{
    ModifiedBy(kInputs);
    // Wildcards for organizations include those for groups.
    OnClick(IDC_WILDCARD_ORGANIZATION, [this] {
        if (IsChecked(IDC_WILDCARD_ORGANIZATION))
            SetChecked(IDC_WILDCARD_GROUP);
    });
    OnClick(IDC_WILDCARD_GROUP, [this] {
        if (!IsChecked(IDC_WILDCARD_GROUP))
            SetChecked(IDC_WILDCARD_ORGANIZATION, false);
    });
}

void CZelMailSummaryPage::DoDataExchange(appfw::DataExchange& data)
{
    bool group = m_settings.sendWildcards != WildcardLevel::None;
    bool organization = m_settings.sendWildcards == WildcardLevel::Organization;
    data.Check(IDC_WILDCARD_GROUP, group);
    data.Check(IDC_WILDCARD_ORGANIZATION, organization);
    m_settings.sendWildcards = !group         ? WildcardLevel::None
                               : organization ? WildcardLevel::Organization
                                              : WildcardLevel::Group;
    data.Check(IDC_RECEIVE_WILDCARDS, m_settings.receiveWildcards);
    data.Check(IDC_MAILBOX_ENABLED, m_settings.enabled);
    data.Radio({IDC_PRIORITY_LOW, IDC_PRIORITY_NORMAL, IDC_PRIORITY_HIGH}, m_settings.priority);
}

void CZelMailSummaryPage::OnInitDialog()
{
    const appfw::WaitCursor wait;
    EnableItems(kInputs, false);
    m_user = m_document.User().UserName();
    if (!FindService())
        return;
    const bool administrator = m_document.User().IsAnAdministrator();
    if (!administrator)
        appfw::ShowMessage(IDS_NOT_AN_ADMINISTRATOR);
    if (StartSession() && Load())
        EnableItems(kInputs, administrator);
}

bool CZelMailSummaryPage::FindService()
{
    const VEV_STATUS status = CMailClient::FindMailService(m_user, m_service);
    SetItemText(IDC_MAIL_SERVICE, m_service);
    return Accept(status, IDS_MAIL_NOT_FOUND);
}

bool CZelMailSummaryPage::StartSession()
{
    const VEV_STATUS status = m_document.Mail().StartMailSession(m_service);
    if (status != VEV_NO_SUCH_PORT)
        return Accept(status, IDS_MAIL_NOT_STARTED);
    appfw::ShowMessage(appfw::SubstituteText(IDS_MAIL_STOPPED, m_service));
    return false;
}

bool CZelMailSummaryPage::Load()
{
    MailboxStats stats;
    if (!Accept(m_document.Mail().GetMailboxStats(m_user, stats), IDS_MAIL_NOT_READ))
        return false;
    SetItemText(IDC_TOTAL_MESSAGES, std::to_string(stats.total));
    SetItemText(IDC_UNREAD_MESSAGES, std::to_string(stats.unread));

    if (!Accept(m_document.Mail().GetUserMailInfo(m_user, m_settings), IDS_MAIL_NOT_READ))
        return false;
    SetItemText(IDC_MESSAGE_LIMIT, std::to_string(m_settings.messageLimit));
    WriteControls();
    return true;
}

bool CZelMailSummaryPage::OnApply()
{
    return !IsModified() || Save();
}

bool CZelMailSummaryPage::Save()
{
    const appfw::WaitCursor wait;
    // The other pages have committed their changes. This only asks whether the name is still the user's own.
    m_document.User().CommitChanges();
    if (!Succeeded(m_document.User()))
        return false;
    VEV_STATUS status = kMessageLimitRefused;
    const auto limit = base::ParseUnsigned(base::Trim(GetItemText(IDC_MESSAGE_LIMIT)));
    if (limit && *limit <= VEV_MAIL_HIGHEST_LIMIT) {
        m_settings.messageLimit = *limit;
        CMailClient& mail = m_document.Mail();
        status = mail.SetUserMailInfo(m_user, m_settings);
        // The session ends with the login under which it was started.
        if (status == VEV_MAIL_NO_SESSION && !(status = mail.StartMailSession(m_service)))
            status = mail.SetUserMailInfo(m_user, m_settings);
    }
    if (status != kMessageLimitRefused)
        return Accept(status, IDS_MAIL_NOT_SET);
    appfw::ShowMessage(IDS_LIMIT_OUT_OF_RANGE);
    appfw::FocusMistake(Item(IDC_MESSAGE_LIMIT));
    return false;
}

} // namespace user

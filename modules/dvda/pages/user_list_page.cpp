/*
 * Shows the users of the service and edits the pattern that is kept as userPattern in its
 * configuration. Load takes the pattern from the document's configuration, Store puts it back and
 * commits, and OnSetActive fills or empties the list by the state of the service.
 */
#include "modules/dvda/pages/user_list_page.h"

#include "modules/dvda/resource.h"
#include "modules/framework/store_change.h"

namespace dvda {

CZelUserListPage::CZelUserListPage(CZelDVDADoc& document) : CDvdaPage(IDD_DVDA_USERS, document), m_list(document)
{
    ModifiedBy({IDC_USER_PATTERN});
}

void CZelUserListPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Control(IDC_USER_LIST, m_list);
    data.Text(IDC_USER_PATTERN, m_pattern, kLongestUserPattern);
}

void CZelUserListPage::Load()
{
    m_list.Init();
    WasRead(m_document.ConfigStatus());
    m_savedPattern = m_pattern = m_document.Config().userPattern;
    WriteControls();
    EnableItem(IDC_USER_PATTERN, MayChange());
}

bool CZelUserListPage::Store()
{
    // CommitConfiguration is given no pattern, so the configuration must hold the new one before
    // it runs.
    m_document.Config().userPattern = m_pattern;
    return modules::StoreChange(m_savedPattern, m_pattern, [this] { return CommitConfiguration(); });
}

bool CZelUserListPage::OnSetActive()
{
    // The sheet may have started on this page, so that nobody has asked yet.
    m_document.GetStatus();
    // Only a running service can list its users, so the list is otherwise disabled and emptied.
    m_list.Enable(m_document.IsRunning());
    if (m_document.IsRunning())
        m_list.OnRefresh();
    else
        m_list.Clear();
    return true;
}

} // namespace dvda

/*
 * Edits the name of a connection's access list and checks it against the directory before storing
 * it. In the wizard the page can outlive the connection it was filled for, so OnSetActive compares
 * the creation count to decide whether to fill it anew. Typed text passes through m_list, and only
 * Store moves it into the connection.
 */
#include "modules/vt/pages/access_page.h"

#include "modules/framework/dirvale_browser.h"
#include "modules/vt/pages/fields.h"
#include "modules/vt/resource.h"
#include "orvex/dvda.h"

namespace vt {

CZelVTAccess::CZelVTAccess(Editing& editing) : CZelVTConnPg(IDD_ACCESS, editing)
{
    ModifiedBy({IDC_ACCESS_LIST});
    OnClick(IDC_BROWSE_ACCESS, &CZelVTAccess::OnBrowse);
}

void CZelVTAccess::DoDataExchange(appfw::DataExchange& data)
{
    ExchangeValue(data, IDC_ACCESS_LIST, m_list, kEndsField);
}

bool CZelVTAccess::OnSetActive()
{
    // The same count means the same connection, so the page keeps its contents. On the first visit
    // m_filledAt is empty and equals no count.
    if (std::exchange(m_filledAt, m_editing.creations) == m_editing.creations)
        return true;
    // What was typed for a discarded connection is meant for the next one, but not for one that has become a console.
    const std::string& proposed = Connection().accessList;
    const bool isNew = std::exchange(m_proposed, proposed) != proposed;
    // An unedited page takes what the connection proposes. An edited one gives way only to a
    // proposal that is not empty and differs from the last: typed text survives a change from one
    // empty proposal to another.
    if (!IsModified() || (isNew && !proposed.empty())) {
        m_list = proposed;
        WriteControls();
    }
    return true;
}

bool CZelVTAccess::Store()
{
    const appfw::WaitCursor wait;
    char fullName[VEV_NAME_SIZE];
    uint16_t size = sizeof fullName;
    // An empty name means no list and needs no query. For any other name only the status matters:
    // the connection gets the name as typed, and the full name is dropped.
    const unsigned status =
        m_list.empty() ? VEV_OK : VevFormatSDvName(m_editing.document.GetDvSession(), m_list.c_str(), fullName, &size);
    if (status == VEV_OK) {
        Connection().accessList = m_list;
        return true;
    }
    appfw::ShowMessage(status == VEV_DV_NOT_FOUND ? appfw::LoadText(IDS_NO_SUCH_LIST)
                                                  : appfw::FormatText(IDS_LIST_NOT_VERIFIED, status),
                       MB_ICONEXCLAMATION);
    // The rejected name is selected so that typing replaces it, and false keeps the user on the
    // page.
    const auto edit = Item<appfw::CEdit>(IDC_ACCESS_LIST);
    edit.SelectAll();
    edit.Focus();
    return false;
}

void CZelVTAccess::OnBrowse() const
{
    // The chosen name goes only into the control; m_list receives it with the next data exchange.
    modules::CDirvaleBrowser browser(browse::CategoryWord(VEV_DVDA_LISTS, {VEV_DVDA_LISTS}));
    if (browser.BrowseSingle() == IDOK && !browser.SelectedName().empty())
        SetItemText(IDC_ACCESS_LIST, browser.SelectedName());
}

} // namespace vt

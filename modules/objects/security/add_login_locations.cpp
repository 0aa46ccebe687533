#include "modules/objects/security/add_login_locations.h"

#include "modules/objects/server_combo_box.h"
#include "orvex/accounts.h"
#include "platform/base/strings.h"

namespace modules {
namespace {

using appfw::CComboBox;

std::string LinkText(int slot, int line)
{
    return base::Format("%d-%d", slot, line);
}

} // namespace

std::string LinkText(const dirvale::LoginLocation& place)
{
    return place.slot || place.line ? LinkText(place.slot, place.line) : "";
}

CAddLoginLocs::CAddLoginLocs(const Ids& ids, SecuritySubject& subject, const CObjectSheet& sheet)
    : CModuleDialog(ids.dialog), m_ids(ids), m_subject(subject), m_sheet(sheet)
{
    // Filled only when it is dropped down, so that no hurried letter chooses another server unseen.
    OnControl(ids.server, CBN_DROPDOWN, [this] { FillServers(Item<CComboBox>(m_ids.server)); });
    OnSelect(ids.server, &CAddLoginLocs::ListLinks);
    OnSelect(ids.link, [this] { EnableItem(m_ids.node, Item<CComboBox>(m_ids.link).Selection() >= 0); });
}

void CAddLoginLocs::OnInitDialog()
{
    Item<appfw::CEdit>(m_ids.node).LimitText(VEV_LOGIN_LOCATION_SIZE - 1);
    EnableItems({m_ids.link, m_ids.node}, false);
}

void CAddLoginLocs::ListLinks()
{
    const auto links = Item<CComboBox>(m_ids.link);
    links.Clear();
    m_links.clear();
    EnableItems({m_ids.link, m_ids.node}, false);

    const std::string server = Item<CComboBox>(m_ids.server).SelectedText();
    if (server.empty())
        return;
    if (const appfw::WaitCursor wait; !m_subject.ListLinks(server, m_links)) {
        appfw::ShowMessage(m_sheet.GetErrorString());
        return;
    }
    for (LPARAM index = 0; const dirvale::ServerLink& link : m_links)
        links.Add(LinkText(link.slot, link.line), index++);
    links.Enable();
}

void CAddLoginLocs::OnOK()
{
    m_location = {.server = Item<CComboBox>(m_ids.server).SelectedText()};
    // Without a link, the node is one that was typed for another server.
    if (const auto links = Item<CComboBox>(m_ids.link); links.Selection() >= 0) {
        const dirvale::ServerLink& link = m_links.at(links.Data(links.Selection()));
        m_location = {m_location.server, link.slot, link.line, GetItemText(m_ids.node)};
    }
    EndDialog(IDOK);
}

} // namespace modules

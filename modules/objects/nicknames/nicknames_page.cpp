#include "modules/objects/nicknames/nicknames_page.h"

#include "console/plugin/settings.h"
#include "modules/framework/item_sheet.h"
#include "modules/objects/nicknames/nickname_search.h"
#include "platform/appfw/list_control.h"
#include "platform/base/registry.h"

#include <algorithm>

namespace modules {
namespace {

constexpr size_t kLongestGroupPattern = 32;

bool UseDvdaSetting()
{
    return base::RegistryKey::Open(HKEY_CURRENT_USER, console::kSettingsKey)
        .ReadDword(console::kUseDvdaValue)
        .value_or(TRUE);
}

} // namespace

CNickNicknamesPage::CNickNicknamesPage(const Ids& ids, console::CDvdaClient* client)
    : CPropertyPage(ids.dialog), m_ids(ids), m_client(client)
{
    OnChange(ids.group, [this] { EnableItem(m_ids.search); });
    OnClick(ids.search, &CNickNicknamesPage::Search);
    EnterPresses(ids.group, ids.search);
}

void CNickNicknamesPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Text(m_ids.objectName, m_objectName);
    data.Text(m_ids.group, m_groupPattern, kLongestGroupPattern);
}

void CNickNicknamesPage::OnInitDialog()
{
    m_objectName = Sheet<CItemSheet>().GetItemName();
    dirvale::CDirvaleNameSpaceDriver name;
    name.SetBreakName(m_objectName);
    m_groupPattern = name.GroupName() + '@' + name.OrganizationName();
    WriteControls();
    EnableItem(m_ids.search, false);
    AddNicknames();
}

void CNickNicknamesPage::Search()
{
    const size_t before = m_found.size();
    if (ReadControls() && AddNicknames() && m_found.size() == before) {
        const UINT text = m_found.empty() ? m_ids.noneFound : m_ids.noMoreFound;
        appfw::ShowMessage(appfw::LoadText(text) + m_groupPattern, MB_ICONINFORMATION);
    }
}

bool CNickNicknamesPage::AddNicknames()
{
    const appfw::WaitCursor wait;
    Item(m_ids.incompleteNote).Show(false);
    dirvale::CDirvaleNameSpaceDriver name;
    name.SetASCIIName(m_objectName);
    if (name.ObjectErrorCode()) {
        appfw::ShowMessage(name.ErrorString());
        return false;
    }

    NicknameSearch search(m_groupPattern);
    if (!m_client || !UseDvdaSetting() || !search.SearchNicknamesByDvda(*m_client, name.ASCIIName()))
        search.SearchNicknames(name);
    for (const std::string& nickname : search.Found()) {
        if (!std::ranges::count(m_found, nickname))
            m_found.push_back(nickname);
    }
    FillList();
    Item(m_ids.incompleteNote).Show(search.MayBeIncomplete());
    return true;
}

void CNickNicknamesPage::FillList() const
{
    const auto list = Item<appfw::CListCtrl>(m_ids.found);
    list.Clear();
    for (const std::string& nickname : m_found)
        list.AddRow({nickname});
    list.SetColumnWidth(0, appfw::Width(list.ClientRect()));
}

} // namespace modules

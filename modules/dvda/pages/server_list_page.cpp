#include "modules/dvda/pages/server_list_page.h"

#include "modules/dvda/dialogs/choice_dialogs.h"
#include "modules/dvda/formats/list_files.h"

namespace dvda {

CDvdaServerListPage::CDvdaServerListPage(CZelDVDADoc& document)
    : CListPairPage({.templateId = IDD_SERVER_LIST,
                     .lists = {IDC_INCLUDED, IDC_EXCLUDED},
                     .radios = {IDC_TO_INCLUDED, IDC_TO_EXCLUDED},
                     .addButton = IDC_ADD_SERVER,
                     .removeButton = IDC_REMOVE_SERVER,
                     .parseFile = ParseServerFile,
                     .formatFile = FormatServerFile,
                     .fullMessage = IDS_TOO_MANY_PATTERNS},
                    document)
{
    OnSelection(*this, IDC_KNOWN_SERVERS, [this](bool selected) { selected ? ChooseTarget() : EnableButtons(); });
    OnClick(IDC_PROMPT, [this] { EnableButtons(); });
    OnNotify(IDC_KNOWN_SERVERS, NM_DBLCLK, &CDvdaServerListPage::OnServerOpened);
    OnNotify(IDC_INCLUDED, NM_DBLCLK, [this] { Edit(kIncludedServers); });
    OnNotify(IDC_EXCLUDED, NM_DBLCLK, [this] { Edit(kExcludedServers); });
}

void CDvdaServerListPage::Load()
{
    SetColumns(View(kIncludedServers), {{IDS_INCLUDED_SERVERS}});
    SetColumns(View(kExcludedServers), {{IDS_EXCLUDED_SERVERS}});
    SetColumns(List(IDC_KNOWN_SERVERS), {{IDS_AVAILABLE_SERVERS}});

    Lists lists;
    WasRead(m_document.ReadServerLists(lists));
    ShowLists(std::move(lists), m_document.UseConfigARs() ? std::optional(kServerListBudget) : std::nullopt);
    ShowRows(List(IDC_KNOWN_SERVERS), ServerNames());
}

bool CDvdaServerListPage::Store()
{
    if (!StoreLists([this](const Lists& lists) { return m_document.WriteServerLists(lists); }))
        return false;
    NotifyService();
    return true;
}

bool CDvdaServerListPage::HasSomethingToAdd() const
{
    return IsChecked(IDC_PROMPT) || List(IDC_KNOWN_SERVERS).SelectedRow() >= 0;
}

void CDvdaServerListPage::OnRowChosen()
{
    List(IDC_KNOWN_SERVERS).Select(-1);
}

void CDvdaServerListPage::OnServerOpened()
{
    if (MayChange() && !Target())
        appfw::ShowMessage(IDS_NO_TARGET_LIST);
    else if (HasSomethingToAdd())
        AddToTarget();
}

bool CDvdaServerListPage::Accepts(size_t list, const std::string& pattern, size_t room) const
{
    const bool fits = CostOf(pattern) <= room;
    if (fits && std::ranges::count(Entries()[list], pattern) == 0)
        return true;
    appfw::ShowMessage(fits ? IDS_SERVER_TWICE : IDS_TOO_MANY_PATTERNS);
    return false;
}

void CDvdaServerListPage::AddTo(size_t list)
{
    const int row = List(IDC_KNOWN_SERVERS).SelectedRow();
    std::optional<std::string> pattern = row >= 0 ? List(IDC_KNOWN_SERVERS).Cell(row) : "";
    if (IsChecked(IDC_PROMPT))
        pattern = CPatternEditDlg(*pattern).Ask();
    if (pattern && Accepts(list, *pattern, Room()))
        Append(list, *pattern);
}

void CDvdaServerListPage::Edit(size_t list)
{
    const int row = View(list).SelectedRow();
    if (row < 0 || !MayChange())
        return;
    const std::string former = Entries()[list][row];
    const auto pattern = CPatternEditDlg(former).Ask();
    if (pattern && pattern != former && Accepts(list, *pattern, Room(CostOf(former))))
        Replace(list, row, *pattern);
}

} // namespace dvda

#include "modules/dvda/pages/satellite_downloads_page.h"

#include "modules/dvda/dialogs/choice_dialogs.h"
#include "modules/dvda/resource.h"

namespace dvda {
namespace {

/// On a server that keeps its configuration in records.
constexpr size_t kMostInfoEntries = 10;

} // namespace

CDvdaSatelliteDownloadsPage::CDvdaSatelliteDownloadsPage(CZelDVDADoc& document)
    : CDvdaPage(IDD_SATELLITE_DOWNLOADS, document)
{
    OnClick(IDC_ADD, &CDvdaSatelliteDownloadsPage::Add);
    OnControl(IDC_SOURCE_SERVERS, LBN_DBLCLK, &CDvdaSatelliteDownloadsPage::Add);
    OnClick(IDC_MODIFY, &CDvdaSatelliteDownloadsPage::Modify);
    OnNotify(IDC_SOURCES, NM_DBLCLK, &CDvdaSatelliteDownloadsPage::Modify);
    OnClick(IDC_REMOVE, &CDvdaSatelliteDownloadsPage::Remove);

    OnSelect(IDC_SOURCE_SERVERS, [this] {
        List(IDC_SOURCES).Select(-1);
        EnableButtons();
    });
    OnSelection(*this, IDC_SOURCES, [this](bool selected) {
        if (selected)
            Item<appfw::CListBox>(IDC_SOURCE_SERVERS).Select(-1);
        EnableButtons();
    });
}

void CDvdaSatelliteDownloadsPage::Load()
{
    SetColumns(List(IDC_SOURCES), {{IDS_SERVERS_COLUMN}, {IDS_NAMES_COLUMN}, {IDS_INCLUSION_NAMES_COLUMN}});
    // A service whose configuration could not be read may well be a master.
    if (WasRead(m_document.ConfigStatus()))
        ReadSources();
    Item<appfw::CListBox>(IDC_SOURCE_SERVERS).SetLines(ServerNames());
    EnableButtons();
}

void CDvdaSatelliteDownloadsPage::ReadSources()
{
    const Status status = m_document.ControlArReader();
    if (status == modules::kBadControlRecord) {
        ForbidChanges();
        appfw::ShowMessage(IDS_SOURCES_CORRUPT, MB_ICONSTOP);
        return;
    }
    if (!modules::IsNothingStored(status) && !WasRead(status))
        return;

    std::vector<Source> sources;
    for (size_t index = 0; index < m_document.GetInfoCount(); ++index) {
        if (const modules::InfoEntry* entry = m_document.GetInfoEntry(index))
            MergeSource(sources, {std::string(base::TextIn(entry->name)),
                                  {.names = entry->kind == modules::InfoKind::DirectoryNames,
                                   .inclusions = entry->kind == modules::InfoKind::InclusionNames}});
    }
    ShowRows(List(IDC_SOURCES), sources);
}

bool CDvdaSatelliteDownloadsPage::Store()
{
    if (!WasStored(m_document.ControlArUpdate()))
        return false;
    NotifyService();
    return true;
}

void CDvdaSatelliteDownloadsPage::EnableButtons() const
{
    EnableItems({IDC_MODIFY, IDC_REMOVE}, MayChange() && List(IDC_SOURCES).SelectedRow() >= 0);
    EnableItem(IDC_ADD, MayChange() && Item<appfw::CListBox>(IDC_SOURCE_SERVERS).Selection() >= 0);
}

bool CDvdaSatelliteDownloadsPage::HasRoom() const
{
    const bool isFull = m_document.UseConfigARs() && m_document.GetInfoCount() >= kMostInfoEntries;
    if (isFull)
        appfw::ShowMessage(IDS_TOO_MANY_SOURCES);
    return !isFull;
}

void CDvdaSatelliteDownloadsPage::Add()
{
    const auto sources = List(IDC_SOURCES);
    const std::string server = Item<appfw::CListBox>(IDC_SOURCE_SERVERS).SelectedText();
    if (!MayChange() || server.empty() || !HasRoom())
        return;
    if (std::ranges::count(NamesIn(sources), server) != 0) {
        appfw::ShowMessage(IDS_SERVER_TWICE, MB_ICONSTOP);
        return;
    }
    auto kinds = CModifyDownloadDlg().Ask();
    if (!kinds)
        return;

    if (kinds->names && base::EqualsNoCase(server, m_document.GetServerName())) {
        appfw::ShowMessage(IDS_OWN_SERVER);
        kinds->names = false;
    }
    kinds->names = kinds->names && m_document.AddInfoEntryDV(server) == VEV_OK;
    kinds->inclusions = kinds->inclusions && HasRoom() && m_document.AddInfoEntryIN(server) == VEV_OK;
    sources.Select(sources.AddRow(CellsOf(Source{server, *kinds})));
    SetModified();
}

void CDvdaSatelliteDownloadsPage::Modify()
{
    const auto sources = List(IDC_SOURCES);
    const int row = sources.SelectedRow();
    const auto kinds = row >= 0 && MayChange() ? CModifyDownloadDlg().Ask() : std::nullopt;
    if (!kinds)
        return;
    const auto [names, inclusions] = m_document.ModifyInfoEntry(sources.Cell(row), kinds->names, kinds->inclusions);
    sources.SetCell(row, 1, OnOrOff(kinds->names && names == VEV_OK));
    sources.SetCell(row, 2, OnOrOff(kinds->inclusions && inclusions == VEV_OK));
    SetModified();
}

void CDvdaSatelliteDownloadsPage::Remove()
{
    const auto sources = List(IDC_SOURCES);
    const int row = sources.SelectedRow();
    if (row < 0)
        return;
    Sheet().Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(sources.Handle()), TRUE);
    m_document.RemoveInfoEntry(sources.Cell(row));
    sources.RemoveRow(row);
    SelectIfPresent(sources, row);
    EnableButtons();
    SetModified();
}

} // namespace dvda

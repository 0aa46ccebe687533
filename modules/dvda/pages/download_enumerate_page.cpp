/*
 * Lets the user choose the sources a service gathers names from: downloads for a satellite,
 * enumerations of servers or groups for a master. The role decides which controls appear, which
 * list Chosen returns and which setting is written, so one set of handlers serves both. Add and
 * Remove move names between the available lists and the chosen one. The chosen rows are the only
 * record of the requests until Store reads them back.
 */
#include "modules/dvda/pages/download_enumerate_page.h"

#include "modules/dvda/dialogs/choice_dialogs.h"
#include "modules/dvda/resource.h"
#include "orvex/workstation.h"

namespace dvda {
namespace {

// ShowRoleControls shows one of these two sets and hides nothing, so a control that belongs to one
// role must be listed under that role alone.
constexpr std::initializer_list<UINT> kSatelliteControls{IDC_DOWNLOAD_NOTE, IDC_DOWNLOADS, IDC_REBUILD_AFTER_DOWNLOAD};
constexpr std::initializer_list<UINT> kMasterControls{
    IDC_ENUMERATE_NOTE, IDC_ENUMERATIONS,        IDC_ENUMERATE_GROUP, IDC_BY_SERVERS,
    IDC_BY_GROUPS,      IDC_GROUP_PATTERN_LABEL, IDC_GROUP_PATTERN,   IDC_REBUILD_AFTER_ENUMERATION};

/// Every group of the user's own organization.
std::string UsualGroupPattern()
{
    base::FixedString<VEV_NAME_SIZE> user;
    // A failed call counts as an empty name. Fewer than three parts give no pattern, while
    // User@Dept@Org gives *@Org.
    const auto parts = base::Split(VevGetUserName(user.data()) == VEV_OK ? user.View() : "", '@');
    return parts.size() < 3 ? "" : "*@" + std::string(parts[2]);
}

} // namespace

CDvdaDLEnumPage::CDvdaDLEnumPage(CZelDVDADoc& document) : CDvdaPage(IDD_DOWNLOAD_ENUMERATE, document)
{
    ModifiedBy({IDC_REBUILD_AFTER_DOWNLOAD, IDC_REBUILD_AFTER_ENUMERATION});
    OnClick(IDC_BY_SERVERS, &CDvdaDLEnumPage::ShowMode);
    OnClick(IDC_BY_GROUPS, &CDvdaDLEnumPage::ShowMode);
    // The groups are looked up when the focus leaves the pattern, not at each keystroke. The Enter
    // handler below relies on this: it only moves the focus.
    OnControl(IDC_GROUP_PATTERN, EN_KILLFOCUS, &CDvdaDLEnumPage::ListGroups);
    // Enter is to list the groups, not to close the sheet.
    m_groupPattern.OnKey(VK_RETURN, [this] { List(IDC_AVAILABLE_GROUPS).Focus(); });

    OnClick(IDC_REQUEST, &CDvdaDLEnumPage::Add);
    OnNotify(IDC_AVAILABLE_SERVERS, NM_DBLCLK, &CDvdaDLEnumPage::Add);
    OnNotify(IDC_AVAILABLE_GROUPS, NM_DBLCLK, &CDvdaDLEnumPage::Add);

    // Looks up the list and its row at the time of the click, because the role decides which list
    // is meant.
    const auto remove = [this] { Remove(Chosen().SelectedRow()); };
    OnClick(IDC_WITHDRAW, remove);
    OnNotify(IDC_DOWNLOADS, NM_DBLCLK, remove);
    OnNotify(IDC_ENUMERATIONS, NM_DBLCLK, remove);
    OnClick(IDC_WITHDRAW_ALL, [this] {
        // Goes upwards, since each removal shifts the rows below it.
        for (int row = Chosen().Count() - 1; row >= 0; --row)
            Remove(row);
    });
}

void CDvdaDLEnumPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Control(IDC_GROUP_PATTERN, m_groupPattern);
}

appfw::CListCtrl CDvdaDLEnumPage::Chosen() const
{
    return List(IsSatellite() ? IDC_DOWNLOADS : IDC_ENUMERATIONS);
}

UINT CDvdaDLEnumPage::RebuildBox() const
{
    return IsSatellite() ? IDC_REBUILD_AFTER_DOWNLOAD : IDC_REBUILD_AFTER_ENUMERATION;
}

void CDvdaDLEnumPage::Load()
{
    ShowRoleControls();
    RequestList requests;
    // The request list is read only if the configuration was. Should either fail, changes are
    // forbidden and requests keeps whatever it holds, at first an empty list.
    if (WasRead(m_document.ConfigStatus()))
        WasRead(m_document.ReadDownloadEnumLists(requests, OwnGathering()));
    SetChecked(RebuildBox(), requests.rebuild);
    for (const Source& source : requests.sources)
        ShowSource(source);

    EnableItems({IDC_REQUEST, IDC_WITHDRAW, IDC_WITHDRAW_ALL, Chosen().Id(), RebuildBox(), IDC_BY_SERVERS,
                 IDC_BY_GROUPS, IDC_AVAILABLE_SERVERS, IDC_AVAILABLE_GROUPS},
                MayChange());
    // Names on offer are of use only to someone who may add them, so the lookups are skipped for
    // everyone else.
    if (MayChange())
        ShowRows(List(IDC_AVAILABLE_SERVERS), ServerNames());
    // Needs the pattern that ShowRoleControls has put into the edit.
    if (MayChange() && !IsSatellite())
        ListGroups();
}

void CDvdaDLEnumPage::ShowRoleControls() const
{
    for (const UINT control : IsSatellite() ? kSatelliteControls : kMasterControls)
        Item(control).Show();
    SetColumns(List(IDC_DOWNLOADS), {{IDS_SELECTED_COLUMN, 5}, {IDS_DIRVALE_COLUMN, 3}, {IDS_INCLUSIONS_COLUMN, 4}});
    SetColumns(List(IDC_ENUMERATIONS), {{IDS_SELECTED_COLUMN}});
    SetColumns(List(IDC_AVAILABLE_SERVERS), {{IDS_AVAILABLE_SERVERS}});
    SetColumns(List(IDC_AVAILABLE_GROUPS), {{IDS_AVAILABLE_GROUPS}});
    // Servers are the starting mode. A satellite keeps it, as the mode buttons are among the
    // master's controls.
    SetChecked(IDC_BY_SERVERS);
    SetItemText(IDC_GROUP_PATTERN, UsualGroupPattern());
}

bool CDvdaDLEnumPage::Store()
{
    RequestList requests{.rebuild = IsChecked(RebuildBox())};
    // Takes the sources back from the rows, so what is stored is exactly what the list shows.
    for (int row = 0; row < Chosen().Count(); ++row)
        requests.sources.push_back(SourceIn(Chosen(), row));
    const Setting setting = IsSatellite() ? Setting::DownloadRequests : Setting::EnumRequests;
    // Without sources the setting is deleted instead of being written empty, and the rebuild
    // choice goes with it.
    if (requests.sources.empty())
        return WasDeleted(m_document.DvdaAttrDel(setting));
    return WasSet(m_document.DvdaSetStringAttr(FormatRequestList(requests, OwnGathering()), setting));
}

void CDvdaDLEnumPage::ShowSource(const Source& source) const
{
    // A satellite's row also shows what to download from the source; a master's row has the name
    // alone.
    Chosen().AddRow(IsSatellite() ? CellsOf(source) : CellsOf(source.name));
}

void CDvdaDLEnumPage::ShowMode() const
{
    const bool byGroups = IsChecked(IDC_BY_GROUPS);
    Item(IDC_AVAILABLE_SERVERS).Show(!byGroups);
    Item(IDC_AVAILABLE_GROUPS).Show(byGroups);
    EnableItems({IDC_GROUP_PATTERN_LABEL, IDC_GROUP_PATTERN}, byGroups);
}

void CDvdaDLEnumPage::ListGroups() const
{
    const appfw::WaitCursor wait;
    // It may be a click on a group that has taken the focus from the pattern.
    const auto groups = List(IDC_AVAILABLE_GROUPS);
    // Remembers the name and not the row, because refilling the list can put the group elsewhere
    // or drop it.
    const std::string clicked = groups.SelectedRow() >= 0 ? groups.Cell(groups.SelectedRow()) : "";
    ShowRows(groups, m_document.LoadGroupNames(GetItemText(IDC_GROUP_PATTERN)));
    groups.Select(groups.Find(clicked));
}

void CDvdaDLEnumPage::Add()
{
    const auto available = List(IsChecked(IDC_BY_GROUPS) ? IDC_AVAILABLE_GROUPS : IDC_AVAILABLE_SERVERS);
    const int row = available.SelectedRow();
    if (row < 0)
        return;
    // A master has no kinds to choose and gets the defaults without a dialog. For a satellite,
    // cancelling ends here, before either list has changed.
    const auto kinds = IsSatellite() ? CModifyDownloadDlg().Ask() : DownloadKinds{};
    if (!kinds)
        return;

    // What an earlier request named is still on offer, but is not to be asked for twice.
    const std::string name = available.Cell(row);
    // Dropping the earlier row first lets the new one take its place with the kinds just chosen.
    if (const int earlier = Chosen().Find(name); earlier >= 0)
        Chosen().RemoveRow(earlier);
    ShowSource({name, *kinds});
    available.RemoveRow(row);
    SetModified();
}

void CDvdaDLEnumPage::Remove(int row)
{
    if (row < 0)
        return;
    // Copied before the row goes, since the name is needed for the list it returns to.
    const std::string name = Chosen().Cell(row);
    // On a master an @ marks a group, so Dept@Org returns to the groups and a plain name to the
    // servers. A satellite's sources always return to the servers.
    const bool isGroup = !IsSatellite() && name.find('@') != name.npos;
    const auto available = List(isGroup ? IDC_AVAILABLE_GROUPS : IDC_AVAILABLE_SERVERS);
    // ListGroups may have listed the name again in the meantime, so it is added only if absent.
    if (available.Find(name) < 0)
        available.AddRow({name});
    Chosen().RemoveRow(row);
    SetModified();
}

} // namespace dvda

/*
 * Shows and edits a service's switches, limits and detail records, and moves server names between
 * an authorized and an available list. Load fills m_settings and the controls, DoDataExchange
 * carries values both ways between them, and Store writes the whole structure back. The authorized
 * names are the exception: while the page is open they live in the list control, and Store
 * collects them from there. The detail records can also be opened in an external editor.
 */
#include "modules/dvda/pages/advanced_page.h"

#include "console/plugin/module_interface.h"
#include "console/plugin/settings.h"
#include "console/plugin/tool_command.h"
#include "modules/dvda/resource.h"

namespace dvda {
namespace {

/// What the service takes when none is stored.
constexpr char kUsualTimeout[] = "300";
constexpr size_t kLongestTimeout = 32;

/// The one row that stands for every server.
const std::vector<std::string> kAllServers{"*"};
constexpr int kMostAuthorized = 50;

// Pairs each check box with its member, so the constructor, DoDataExchange and Load all loop over
// this table. A new switch needs only a new row here.
constexpr std::pair<UINT, bool AdvancedSettings::*> kSwitches[] = {
    {IDC_FAST_TRANSFER, &AdvancedSettings::fastTransfer},
    {IDC_IGNORE_DOWNLOADS, &AdvancedSettings::ignoreDownloadRequests},
    {IDC_NO_INSTANT_UPDATE, &AdvancedSettings::instantUpdateDisabled},
    {IDC_DISREGARD_LOCATION, &AdvancedSettings::disregardClientLocation},
    {IDC_KANJI, &AdvancedSettings::kanji},
    {IDC_CHECK_INCLUSIONS, &AdvancedSettings::checkInclusionChars},
};

struct DetailRecord {
    uint32_t bit;
    UINT checkBox;
    UINT viewButton;
    /// Where the service keeps it.
    uint32_t attribute;
};

// Each bit must be a distinct single bit, since DoDataExchange sets and clears them one at a time
// in detailMask.
constexpr DetailRecord kDetailRecords[] = {
    {0x01, IDC_STARTUP, IDC_VIEW_STARTUP, 2},
    {0x02, IDC_ACTIVITY, IDC_VIEW_ACTIVITY, 3},
    {0x04, IDC_INTERNALS, IDC_VIEW_INTERNALS, 4},
    {0x08, IDC_NAMES_ADDED, IDC_VIEW_NAMES_ADDED, 5},
    {0x10, IDC_NAMES_DELETED, IDC_VIEW_NAMES_DELETED, 6},
    {0x20, IDC_NAMES_MODIFIED, IDC_VIEW_NAMES_MODIFIED, 7},
    {0x40, IDC_TIME_STAMPS, IDC_VIEW_TIME_STAMPS, 18},
};

} // namespace

CDvdaConfigAttrPage::CDvdaConfigAttrPage(CZelDVDADoc& document) : CDvdaPage(IDD_ADVANCED, document)
{
    ModifiedBy({IDC_LOG_SIZE, IDC_TIMEOUT});
    for (const auto& [checkBox, on] : kSwitches)
        ModifiedBy({checkBox});
    for (const DetailRecord& record : kDetailRecords) {
        ModifiedBy({record.checkBox});
        // Capturing record by reference is sound because the table is static and outlives the
        // page.
        OnClick(record.viewButton, [this, &record] { View(record.attribute); });
    }
    // Follows the last click: clearing the box asks Store for a deletion, and checking it again
    // takes the request back.
    OnClick(IDC_KANJI, [this] { m_kanjiCleared = !IsChecked(IDC_KANJI); });

    const auto withdraw = [this] { Move(IDC_AUTHORIZED, List(IDC_AUTHORIZED).SelectedRow(), IDC_UNAUTHORIZED); };
    OnClick(IDC_AUTHORIZE, &CDvdaConfigAttrPage::Authorize);
    OnNotify(IDC_UNAUTHORIZED, NM_DBLCLK, &CDvdaConfigAttrPage::Authorize);
    OnClick(IDC_UNAUTHORIZE, withdraw);
    OnNotify(IDC_AUTHORIZED, NM_DBLCLK, withdraw);
    OnClick(IDC_UNAUTHORIZE_ALL, [this] {
        // Runs from the last row up because Move removes the row, which would shift the later ones
        // down.
        for (int row = List(IDC_AUTHORIZED).Count() - 1; row >= 0; --row)
            Move(IDC_AUTHORIZED, row, IDC_UNAUTHORIZED);
    });
}

void CDvdaConfigAttrPage::DoDataExchange(appfw::DataExchange& data)
{
    for (const auto& [checkBox, on] : kSwitches)
        data.Check(checkBox, m_settings.*on);
    for (const DetailRecord& record : kDetailRecords) {
        // The bit goes out to the box and comes back from it in one pass. With a mask of 0x45 and
        // the 0x04 box cleared, the result is 0x41. Bits that have no row in the table pass
        // through unchanged.
        bool kept = m_settings.detailMask & record.bit;
        data.Check(record.checkBox, kept);
        m_settings.detailMask = (m_settings.detailMask & ~record.bit) | (kept ? record.bit : 0);
    }
    data.Number(IDC_LOG_SIZE, m_settings.getnamesLogKB, 0, AdvancedSettings::kLargestLogKB);

    // An empty setting is shown as 300, and 300 is turned back into an empty setting, so the usual
    // value is never stored as a choice of its own.
    std::string timeout = m_settings.sessionTimeout.empty() ? kUsualTimeout : m_settings.sessionTimeout;
    data.Text(IDC_TIMEOUT, timeout, kLongestTimeout);
    m_settings.sessionTimeout = timeout == kUsualTimeout ? "" : timeout;
}

void CDvdaConfigAttrPage::Load()
{
    SetColumns(List(IDC_AUTHORIZED), {{IDS_AUTHORIZED_COLUMN}});
    SetColumns(List(IDC_UNAUTHORIZED), {{IDS_AVAILABLE_SERVERS}});
    // Must come before the MayChange tests below, because WasRead forbids changes when the read
    // fails.
    if (WasRead(m_document.ReadAdvancedSettings(m_settings))) {
        WriteControls();
        ShowRows(List(IDC_AUTHORIZED),
                 m_settings.authorizedServers.empty() ? kAllServers : m_settings.authorizedServers);
    }

    EnableItems({IDC_LOG_SIZE, IDC_TIMEOUT}, MayChange());
    for (const auto& [checkBox, on] : kSwitches)
        EnableItem(checkBox, MayChange());
    for (const DetailRecord& record : kDetailRecords)
        EnableItem(record.checkBox, MayChange());
    LoadServers();
}

void CDvdaConfigAttrPage::LoadServers()
{
    // Authorizing needs a server of sufficient revision as well as the right to change. Otherwise
    // the names already shown stay visible but disabled, and no others are offered.
    const bool mayAuthorize = MayChange() && m_document.GetServerRevision() >= revision::kChosenServers;
    EnableItems({IDC_AUTHORIZED, IDC_UNAUTHORIZED, IDC_AUTHORIZE, IDC_UNAUTHORIZE, IDC_UNAUTHORIZE_ALL}, mayAuthorize);
    if (!mayAuthorize)
        return;
    for (const std::string& server : ServerNames()) {
        // A server appears in one list only. When the authorized list holds just the * row, every
        // server is offered.
        if (List(IDC_AUTHORIZED).Find(server) < 0)
            List(IDC_UNAUTHORIZED).AddRow({server});
    }
}

bool CDvdaConfigAttrPage::Store()
{
    m_settings.authorizedServers = NamesIn(List(IDC_AUTHORIZED));
    // A lone * and an emptied list are both stored as no names, and Load shows either one as *
    // again.
    if (m_settings.authorizedServers == kAllServers)
        m_settings.authorizedServers.clear();
    // The flag is dropped only once the deletion has succeeded. After a failure the other settings
    // are still written, but Store returns false and the next call tries the deletion again.
    if (m_kanjiCleared && WasDeleted(m_document.DvdaAttrDel(Setting::Kanji)))
        m_kanjiCleared = false;
    return WasSet(m_document.WriteAdvancedSettings(m_settings)) && !m_kanjiCleared;
}

void CDvdaConfigAttrPage::Authorize()
{
    const auto authorized = List(IDC_AUTHORIZED);
    const int row = List(IDC_UNAUTHORIZED).SelectedRow();
    // The limit is tested before the move: with 49 names a fiftieth is accepted, with 50 nothing
    // happens.
    if (row < 0 || authorized.Count() >= kMostAuthorized)
        return;
    // The first server picked replaces the * row, since a named list and "every server" exclude
    // each other.
    if (NamesIn(authorized) == kAllServers)
        authorized.Clear();
    Move(IDC_UNAUTHORIZED, row, IDC_AUTHORIZED);
}

void CDvdaConfigAttrPage::Move(UINT from, int row, UINT to)
{
    // Callers pass the selected row unchecked, and it is negative when nothing is selected.
    if (row < 0)
        return;
    // The name has to be copied across before its row is removed.
    List(to).AddRow({List(from).Cell(row)});
    List(from).RemoveRow(row);
    SetModified();
}

void CDvdaConfigAttrPage::View(uint32_t attribute) const
{
    // Such a name would end its argument early, and pass the rest of itself off as switches.
    const std::string& name = m_document.GetServiceName();
    if (name.find('"') != name.npos)
        return;
    const std::string editor = console::InstalledText(console::kAttributesKey, console::record::kPath);
    // The attribute number comes from the table, so the startup record ends the command line with
    // " /v:5 /a:2 /t:s".
    base::StartProcess(console::ToolCommandLine(editor, name) + base::Format(" /v:5 /a:%u /t:s", attribute));
}

} // namespace dvda

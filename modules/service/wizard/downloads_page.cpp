#include "modules/service/wizard/downloads_page.h"

#include "automation/client/server_enumeration_driver.h"
#include "modules/framework/control_help.h"
#include "modules/service/wizard/resource.h"
#include "platform/appfw/automation/ole_exception.h"

namespace service {
namespace {

/// Of a server that keeps the record in pieces.
constexpr size_t kMostEntries = 10;

struct CModifyDownloadDlg : modules::CModuleDialog {
    CModifyDownloadDlg() : CModuleDialog(IDD_MODIFY_DOWNLOAD) {}

    void DoDataExchange(appfw::DataExchange& data) override
    {
        data.Check(IDC_DOWNLOAD_NAMES, names);
        data.Check(IDC_DOWNLOAD_INCLUSIONS, inclusions);
    }

    bool names = false;
    bool inclusions = false;
};

std::string OnOrOff(bool on)
{
    return appfw::LoadText(on ? IDS_ON : IDS_OFF);
}

} // namespace

CNewDvdaSatelliteConfig::CNewDvdaSatelliteConfig(modules::CZelServiceDoc& document)
    : CWizardPage(IDD_NEW_DOWNLOADS, document)
{
    OnClick(IDC_ADD_SOURCE, &CNewDvdaSatelliteConfig::OnAdd);
    OnClick(IDC_MODIFY_SOURCE, &CNewDvdaSatelliteConfig::OnModify);
    OnClick(IDC_REMOVE_SOURCE, &CNewDvdaSatelliteConfig::OnRemove);
    OnControl(IDC_ALL_SERVERS, LBN_DBLCLK, &CNewDvdaSatelliteConfig::OnAdd);
    OnNotify(IDC_SOURCES, NM_DBLCLK, &CNewDvdaSatelliteConfig::OnModify);

    // Only one of the two lists has a selection at a time.
    OnSelect(IDC_ALL_SERVERS, [this] {
        Sources().Select(-1);
        EnableButtons();
    });
    OnNotify(IDC_SOURCES, LVN_ITEMCHANGED, [this] {
        if (Sources().SelectedRow() >= 0)
            Servers().Select(-1);
        EnableButtons();
    });
}

appfw::CListBox CNewDvdaSatelliteConfig::Servers() const
{
    return Item<appfw::CListBox>(IDC_ALL_SERVERS);
}

appfw::CListCtrl CNewDvdaSatelliteConfig::Sources() const
{
    return Item<appfw::CListCtrl>(IDC_SOURCES);
}

void CNewDvdaSatelliteConfig::OnInitDialog()
{
    constexpr UINT kHeadings[] = {IDS_SERVERS_COLUMN, IDS_NAMES_COLUMN, IDS_INCLUSIONS_COLUMN};
    m_document.ClearInfoEntries();
    const appfw::CListCtrl sources = Sources();
    sources.SelectWholeRows();
    for (int column = 0; const UINT heading : kHeadings) {
        sources.AddColumn(heading);
        sources.SetColumnWidth(column++, appfw::Width(sources.ClientRect()) / std::ssize(kHeadings));
    }
    EnableButtons();
    ListServers();
}

void CNewDvdaSatelliteConfig::ListServers() const
{
    const appfw::WaitCursor wait;
    try {
        Servers().SetLines(dirvale::CDvServerEnumerationDriver().Names());
    } catch (const appfw::COleException&) {
        appfw::ShowMessage(IDS_NO_SERVER_LIST, MB_ICONSTOP);
    }
}

void CNewDvdaSatelliteConfig::EnableButtons() const
{
    EnableItem(IDC_ADD_SOURCE, Servers().Selection() >= 0);
    EnableItems({IDC_MODIFY_SOURCE, IDC_REMOVE_SOURCE}, Sources().SelectedRow() >= 0);
}

std::optional<std::vector<std::string>> CNewDvdaSatelliteConfig::AskAbout(const std::string& server)
{
    CModifyDownloadDlg wanted;
    if (wanted.DoModal() != IDOK)
        return std::nullopt;
    if (wanted.names && base::EqualsNoCase(server, m_document.GetServerName())) {
        appfw::ShowMessage(IDS_OWN_SOURCE);
        wanted.names = false;
    }
    const auto [namesFailure, inclusionsFailure] = m_document.ModifyInfoEntry(server, wanted.names, wanted.inclusions);
    if (namesFailure || inclusionsFailure)
        appfw::ShowMessage(IDS_TOO_MANY_SOURCES);
    return std::vector{server, OnOrOff(wanted.names && !namesFailure),
                       OnOrOff(wanted.inclusions && !inclusionsFailure)};
}

void CNewDvdaSatelliteConfig::OnAdd()
{
    const std::string server = Servers().SelectedText();
    if (server.empty())
        return;
    if (m_document.GetInfoCount() >= kMostEntries && m_document.UseConfigARs())
        appfw::ShowMessage(IDS_TOO_MANY_SOURCES);
    else if (Sources().Find(server) >= 0)
        appfw::ShowMessage(IDS_SOURCE_LISTED, MB_ICONSTOP);
    else if (const auto cells = AskAbout(server))
        Sources().Select(Sources().AddRow(*cells));
}

void CNewDvdaSatelliteConfig::OnModify()
{
    const appfw::CListCtrl sources = Sources();
    const int row = sources.SelectedRow();
    if (const auto cells = row < 0 ? std::nullopt : AskAbout(sources.Cell(row))) {
        for (int column = 0; const std::string& cell : *cells)
            sources.SetCell(row, column++, cell);
    }
}

void CNewDvdaSatelliteConfig::OnRemove()
{
    const appfw::CListCtrl sources = Sources();
    const int row = sources.SelectedRow();
    if (row < 0)
        return;
    Sheet().Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(sources.Handle()), TRUE);
    m_document.RemoveInfoEntry(sources.Cell(row));
    sources.RemoveRow(row);
    sources.Select(row < sources.Count() ? row : -1);
    EnableButtons();
}

appfw::WizardStep CNewDvdaSatelliteConfig::OnWizardNext()
{
    if (Sources().Count() != 0)
        return appfw::kAdjacentPage;
    appfw::ShowMessage(IDS_NO_SOURCES);
    Servers().Focus();
    return appfw::kStayOnPage;
}

} // namespace service

#include "console/dialogs/options_dialog.h"

#include "automation/client/server_enumeration_driver.h"
#include "console/plugin/settings.h"
#include "console/resources/resource.h"
#include "console/types/categories.h"
#include "platform/appfw/file_chooser.h"
#include "platform/appfw/threads.h"
#include "platform/base/files.h"
#include "platform/base/registry.h"
#include "platform/base/scope_exit.h"

#include <algorithm>

namespace console {
namespace {

using base::RegistryKey;

constexpr UINT kServersListed = WM_APP;

DWORD StoredInterval()
{
    const auto interval = RegistryKey::Open(HKEY_CURRENT_USER, kModulesKey).ReadDword(kStatusIntervalValue);
    return interval && *interval <= kLongestStatusInterval ? *interval : kDefaultStatusInterval;
}

} // namespace

CServerComboBox::CServerComboBox()
{
    OnOwnNotice(CBN_DROPDOWN, &CServerComboBox::StartListing);
    OnMessage(kServersListed, &CServerComboBox::ShowServers);
}

void CServerComboBox::StartListing()
{
    if (m_listed)
        return;
    m_listed = std::make_shared<Names>();
    const auto list = [listed = m_listed, window = Handle()] {
        const base::ScopeExit report([window] { PostMessageA(window, kServersListed, 0, 0); });
        const appfw::OleApartment apartment;
        *listed = dirvale::CDvServerEnumerationDriver().Names();
    };
    if (!appfw::WorkerThread().Start(list))
        ShowServers();
}

void CServerComboBox::ShowServers()
{
    // A list that has dropped down does not grow with its lines.
    const bool isDown = Send(CB_GETDROPPEDSTATE);
    Send(CB_SHOWDROPDOWN, FALSE);
    const Names names = std::move(*m_listed);
    if (!names) {
        m_listed.reset();
        appfw::ShowMessage(IDS_SERVERS_NOT_LISTED);
        return;
    }
    for (const std::string& server : *names)
        Add(server);
    // Dropping down completes a text that somebody may still be typing.
    const std::string typed = GetText();
    const LRESULT selection = Send(CB_GETEDITSEL);
    Send(CB_SHOWDROPDOWN, isDown);
    SetText(typed);
    Send(CB_SETEDITSEL, 0, selection);
}

COptionsDlg::COptionsDlg(BrowseSettings settings, dirvale::CAttrViewDefinitionDriver& attributeView)
    : CDialog(IDD_OPTIONS), m_settings(std::move(settings)), m_attributeView(attributeView),
      m_viewFile(InstalledText(kAttributesKey, kViewFileValue)), m_interval(StoredInterval())
{
    OnClick(IDC_USE_DIRECTORY, &COptionsDlg::EnableDvdaControls);
    OnClick(IDC_USE_DVDA, &COptionsDlg::EnableDvdaControls);
    OnControl(IDC_VIEW_FILE, EN_SETFOCUS, [this] { Item<appfw::CEdit>(IDC_VIEW_FILE).SelectAll(); });
    OnChange(IDC_VIEW_FILE, [this] { m_viewFileChanged = true; });
    OnClick(IDC_CHOOSE_VIEW_FILE, &COptionsDlg::ChooseViewFile);
    OnChange(IDC_INTERVAL, [this] { m_intervalChanged = true; });
    OnNotify<NMUPDOWN>(IDC_INTERVAL_SPIN, UDN_DELTAPOS, &COptionsDlg::StepInterval);
    OnClick(IDC_OPTIONS_HELP, &COptionsDlg::ShowHelp);
}

const DWORD* COptionsDlg::GetHelpIds() const
{
    static const std::vector<DWORD> ids = [] {
        std::vector<DWORD> pairs;
        for (const DWORD id : {IDC_VIEW_FILE, IDC_CHOOSE_VIEW_FILE, IDC_INTERVAL, IDC_USE_DVDA, IDC_USE_DIRECTORY,
                               IDC_SHOW_DESCRIPTION, IDC_DVDA_SERVER, IDC_OPTIONS_HELP})
            pairs.insert(pairs.end(), {id, appfw::kHelpContextBase + id});
        pairs.insert(pairs.end(), {0, 0});
        return pairs;
    }();
    return ids.data();
}

void COptionsDlg::DoDataExchange(appfw::DataExchange& data)
{
    data.Control(IDC_DVDA_SERVER, m_servers);
    data.Radio({IDC_USE_DIRECTORY, IDC_USE_DVDA}, m_settings.useDvda);
    data.Text(IDC_DVDA_SERVER, m_settings.server);
    data.Check(IDC_SHOW_DESCRIPTION, m_settings.showDescription);
    data.Text(IDC_VIEW_FILE, m_viewFile, MAX_PATH);
    data.Number(IDC_INTERVAL, m_interval, 0, kLongestStatusInterval);
}

void COptionsDlg::OnInitDialog()
{
    EnableDvdaControls();
    // A radio button that is given the focus chooses itself.
    Item(m_settings.useDvda ? IDC_USE_DVDA : IDC_USE_DIRECTORY).Focus();
}

void COptionsDlg::EnableDvdaControls()
{
    EnableItems({IDC_DVDA_SERVER, IDC_SHOW_DESCRIPTION}, IsChecked(IDC_USE_DVDA));
}

void COptionsDlg::ChooseViewFile()
{
    const auto chosen = appfw::ChooseFileToOpen({.filter = appfw::LoadText(IDS_VIEW_FILE_FILTER),
                                                 .defaultExtension = "Avd",
                                                 .folder = base::FolderOf(GetItemText(IDC_VIEW_FILE)),
                                                 .title = appfw::LoadText(IDS_CHOOSE_VIEW_FILE)});
    if (chosen)
        SetItemText(IDC_VIEW_FILE, *chosen);
}

/// Answers true, so that the control's own position never reaches one of its ends.
bool COptionsDlg::StepInterval(const NMUPDOWN& step)
{
    // The control counts downwards.
    const int64_t interval = int64_t{LeadingNumber(GetItemText(IDC_INTERVAL)).value_or(0)} + (step.iDelta > 0 ? -1 : 1);
    SetItemText(IDC_INTERVAL, std::to_string(std::clamp<int64_t>(interval, 0, kLongestStatusInterval)));
    return true;
}

UINT COptionsDlg::UseViewFile()
{
    if (!base::FileExists(m_viewFile))
        return IDS_FILE_NOT_FOUND;
    const appfw::WaitCursor waiting;
    const std::string former = m_attributeView.PathnameToFile();
    m_attributeView.SetPathnameToFile(m_viewFile);
    if (!ViewHasCollections()) {
        m_attributeView.SetPathnameToFile(former);
        return IDS_NOT_A_VIEW_FILE;
    }
    const auto key = RegistryKey::Create(HKEY_LOCAL_MACHINE, kAttributesKey);
    return key.WriteString(kViewFileValue, m_viewFile) == ERROR_SUCCESS ? 0 : IDS_VIEW_FILE_NOT_SAVED;
}

bool COptionsDlg::ViewHasCollections()
{
    for (int16_t index = 0; const auto filter = m_attributeView.GetFilter(index); ++index) {
        if (m_attributeView.GetCollectionByFilterId(0, filter->key))
            return true;
    }
    return false;
}

void COptionsDlg::OnOK()
{
    if (!ReadControls())
        return;
    const UINT complaint = m_viewFileChanged ? UseViewFile() : 0;
    if (m_intervalChanged &&
        RegistryKey::Create(HKEY_CURRENT_USER, kModulesKey).WriteDword(kStatusIntervalValue, m_interval))
        appfw::ShowMessage(IDS_ERROR);
    m_settings.Save();

    if (!complaint)
        return EndDialog(IDOK);
    Item(IDC_VIEW_FILE).Focus();
    appfw::ShowMessage(complaint);
}

} // namespace console

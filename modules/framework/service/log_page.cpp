#include "modules/framework/service/log_page.h"

#include "modules/framework/service/log_progress_dlg.h"
#include "modules/framework/service/resource.h"
#include "modules/framework/store_change.h"
#include "platform/appfw/file_chooser.h"
#include "platform/base/files.h"
#include "platform/base/system_error.h"

#include <shellapi.h>

namespace modules {
namespace {

/// Older servers have other log levels, and forward no events.
constexpr int32_t kEventsRevision = 60000;

struct Level {
    UINT text;
    uint32_t mask;
};

constexpr Level kLogLevels[] = {{IDS_LOG_NONE, 0},  {IDS_LOG_MINIMAL, 1},  {IDS_LOG_MORE, 3},
                                {IDS_LOG_AUDIT, 7}, {IDS_LOG_VERBOSE, 15}, {IDS_LOG_DEBUG, 31}};
constexpr Level kEventLevels[] = {
    {IDS_EVENTS_NONE, 0}, {IDS_EVENTS_ALARM, 1}, {IDS_EVENTS_WARNING, 3}, {IDS_EVENTS_AUDIT, 7}};
constexpr Level kOldLogLevels[] = {{IDS_OLD_LOG_MINIMAL, 0xFF},
                                   {IDS_OLD_LOG_MORE, 0xFFFF},
                                   {IDS_OLD_LOG_LEAST_DEBUG, 0xFFFFFF},
                                   {IDS_OLD_LOG_MOST_DEBUG, 0xFFFFFFFF}};

/// A mask of either style stands for its place in its own list; any other for the first line.
int LineOf(uint32_t mask)
{
    for (const auto levels : {std::span<const Level>(kLogLevels), std::span<const Level>(kOldLogLevels)}) {
        if (const auto level = std::ranges::find(levels, mask, &Level::mask); level != levels.end())
            return level - levels.begin();
    }
    return 0;
}

void Offer(const appfw::CComboBox& list, std::span<const Level> levels, std::optional<uint32_t> stored)
{
    for (const Level& level : levels)
        list.Add(level.text, level.mask);
    list.Select(stored ? LineOf(*stored) : -1);
}

void ShowSystemError(const std::string& path)
{
    const std::string reason = base::SystemErrorText(GetLastError());
    appfw::ShowMessage(path + "\n\n" + reason);
}

std::string ViewerFor(const std::string& path)
{
    constexpr INT_PTR kLastError = 32;
    char associated[MAX_PATH] = {};
    const bool found = reinterpret_cast<INT_PTR>(FindExecutableA(path.c_str(), nullptr, associated)) > kLastError;
    return found ? associated : base::JoinPath(base::SystemFolder(), "notepad.exe");
}

/// The report on the server chooses the viewer: a copy that was named like a program or a script would be run.
void ReadLogFile(const std::string& path, const std::string& reportOnServer)
{
    const appfw::WaitCursor wait;
    const std::string viewer = ViewerFor(reportOnServer);
    const std::string argument = '"' + path + '"';

    SHELLEXECUTEINFOA request{.cbSize = sizeof request,
                              .fMask = SEE_MASK_CONNECTNETDRV | SEE_MASK_FLAG_DDEWAIT | SEE_MASK_FLAG_NO_UI,
                              .lpFile = viewer.c_str(),
                              .lpParameters = argument.c_str(),
                              .nShow = SW_SHOWNORMAL};
    if (!ShellExecuteExA(&request))
        ShowSystemError(viewer);
}

} // namespace

CZelServiceLogPage::CZelServiceLogPage(CZelServiceDoc& document)
    : CPropertyPage(IDD_LOGS), m_document(document), m_logLevel{IDC_LOG_LEVEL, &CZelServiceDoc::SetLogMask},
      m_eventLevel{IDC_EVENT_LEVEL, &CZelServiceDoc::SetEventMask}, m_fileName(appfw::LoadText(IDS_REPORT_FILE))
{
    for (MaskChoice* choice : {&m_logLevel, &m_eventLevel}) {
        OnSelect(choice->control, [this, choice] {
            choice->chosen = true;
            SetModified();
        });
    }
    OnClick(IDC_VIEW_REPORT, &CZelServiceLogPage::OnSaveFile);
    OnClick(IDC_SAVE_REPORT, &CZelServiceLogPage::OnSaveFile);
    OnClick(IDC_BROWSE_REPORT, &CZelServiceLogPage::OnBrowse);
    OnClick(IDC_GENERATE_REPORT, &CZelServiceLogPage::OnGenerateLog);
    OnClick(IDC_FLUSH_LOGS, &CZelServiceLogPage::OnFlushLogs);
    EnterPresses(IDC_REPORT_FILE, IDC_GENERATE_REPORT);
}

void CZelServiceLogPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Check(IDC_VIEW_REPORT, m_view);
    data.Check(IDC_SAVE_REPORT, m_save);
    data.Text(IDC_REPORT_FILE, m_fileName);
}

void CZelServiceLogPage::OnInitDialog()
{
    const appfw::WaitCursor wait;
    LoadLevels();
    const bool isAdministrator = m_document.GetIsAnAdministrator();
    // Without the revision there is no telling which levels the server has.
    EnableItems({IDC_LOG_LEVEL, IDC_EVENT_LEVEL}, isAdministrator && m_document.GetServerRevision() > 0);

    const bool hasReports = m_document.IsLogGenerationSupported();
    if (!hasReports)
        SetItemText(IDC_REPORT_GROUP, IDS_NO_REPORTS);
    m_mayReport = hasReports && isAdministrator;
    EnableItems({IDC_VIEW_REPORT, IDC_SAVE_REPORT, IDC_FLUSH_LOGS}, m_mayReport);
    OnSaveFile();
}

void CZelServiceLogPage::LoadLevels()
{
    const auto logLevels = Item<appfw::CComboBox>(IDC_LOG_LEVEL);
    m_logLevel.stored = m_document.GetLogMask();
    if (m_document.GetServerRevision() >= kEventsRevision) {
        Offer(logLevels, kLogLevels, m_logLevel.stored);
        m_eventLevel.stored = m_document.GetEventMask();
        Offer(Item<appfw::CComboBox>(IDC_EVENT_LEVEL), kEventLevels, m_eventLevel.stored);
    } else {
        Offer(logLevels, kOldLogLevels, m_logLevel.stored);
        Item(IDC_EVENT_LEVEL_LABEL).Show(false);
        Item(IDC_EVENT_LEVEL).Show(false);
    }
}

bool CZelServiceLogPage::OnApply()
{
    const appfw::WaitCursor wait;
    return Store(m_logLevel) && Store(m_eventLevel);
}

bool CZelServiceLogPage::Store(MaskChoice& choice)
{
    const auto list = Item<appfw::CComboBox>(choice.control);
    if (!choice.chosen || list.Selection() < 0)
        return true;
    const uint32_t mask = list.Data(list.Selection());
    if (!StoreChange(choice.stored, mask, [&] { return (m_document.*choice.write)(mask); })) {
        appfw::ShowMessage(m_document.GetErrorString());
        return false;
    }
    choice.chosen = false;
    return true;
}

void CZelServiceLogPage::OnSaveFile()
{
    ReadControls();
    EnableItems({IDC_REPORT_FILE, IDC_BROWSE_REPORT}, m_mayReport && m_save);
    EnableItem(IDC_GENERATE_REPORT, m_mayReport && (m_save || m_view));
}

void CZelServiceLogPage::OnBrowse()
{
    const auto path = appfw::ChooseFileToSave({.filter = appfw::LoadText(IDS_REPORT_FILTER),
                                               .defaultExtension = "rpt",
                                               .path = GetItemText(IDC_REPORT_FILE)});
    if (path)
        SetItemText(IDC_REPORT_FILE, *path);
}

void CZelServiceLogPage::OnFlushLogs()
{
    const appfw::WaitCursor wait;
    if (!m_document.FlushLogs())
        appfw::ShowMessage(m_document.GetErrorString());
}

void CZelServiceLogPage::OnGenerateLog()
{
    ReadControls();
    if (const appfw::WaitCursor wait; m_document.StartLogGeneration() != VEV_OK) {
        appfw::ShowMessage(m_document.GetErrorString());
        return;
    }
    if (CLogProgressDlg(m_document).DoModal() != IDOK)
        return;

    const std::string report = m_document.GetLogFileName();
    const bool saved = m_save && SaveFile();
    if (m_view)
        ReadLogFile(saved ? m_fileName : report, report);
    if (saved)
        m_document.RemoveLog();
    if (!m_save && !m_view) {
        m_document.ForgetLog();
        appfw::ShowMessage(appfw::FormatText(IDS_REPORT_KEPT, report), MB_ICONINFORMATION);
    }
}

bool CZelServiceLogPage::SaveFile()
{
    const appfw::WaitCursor wait;
    const auto report = base::ReadWholeFile(m_document.GetLogFileName());
    if (report && base::WriteWholeFile(m_fileName, *report))
        return true;
    ShowSystemError(report ? m_fileName : m_document.GetLogFileName());
    if (report)
        Item(IDC_REPORT_FILE).Focus();
    return false;
}

} // namespace modules

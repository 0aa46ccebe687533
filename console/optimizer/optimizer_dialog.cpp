#include "console/optimizer/optimizer_dialog.h"

#include "console/optimizer/report.h"
#include "console/optimizer/resource.h"
#include "platform/base/files.h"

namespace optimizer {
namespace {

constexpr UINT kWorkerFinished = WM_APP;
constexpr UINT kProgressTimer = 1;
constexpr UINT kProgressInterval = 100;
constexpr int kNothingProcessed = 0;

class CGroupsNotProcessedDlg : public appfw::CDialog {
public:
    explicit CGroupsNotProcessedDlg(const std::vector<std::string>& groups)
        : CDialog(IDD_GROUPS_NOT_PROCESSED), m_groups(groups)
    {
    }

private:
    void OnInitDialog() override { Item<appfw::CListBox>(IDC_GROUPS).SetLines(m_groups); }

    const std::vector<std::string>& m_groups;
};

std::string CreateTemporaryReport()
{
    char path[MAX_PATH] = {};
    GetTempFileNameA(base::TempFolder().c_str(), "DvOpt", 0, path);
    return path;
}

} // namespace

COptimizerDlg::COptimizerDlg() : CDialog(IDD_PROCESSING), m_temporaryReport(CreateTemporaryReport())
{
    OnClick(IDC_REPORT, &COptimizerDlg::ShowReport);
    OnClick(IDC_OPTIMIZER_HELP, &COptimizerDlg::ShowHelp);
    OnTick(kProgressTimer, &COptimizerDlg::ShowProgress);
    OnMessage(kWorkerFinished, &COptimizerDlg::OnWorkerFinished);
    OnMessage(WM_DESTROY, [this] {
        // The end of the program closes the dialog without a command.
        StopWorkers();
        OwningModule().ShowHelp(*this, HELP_QUIT);
    });
}

COptimizerDlg::~COptimizerDlg()
{
    DeleteFileA(m_temporaryReport.c_str());
}

void COptimizerDlg::OnInitDialog()
{
    SetText(appfw::FormatText(IDS_PROCESSING, m_run.settings.general.Target));
    if (ChooseGroups())
        StartWorkers();
    else
        EndDialog(kNothingProcessed);
}

bool COptimizerDlg::ChooseGroups()
{
    {
        const appfw::WaitCursor waiting;
        m_run.groups = FindGroups(m_run.settings.general);
    }
    const Groups& groups = m_run.groups;
    if (!groups.failure.empty())
        appfw::ShowMessage(groups.failure);
    if (!groups.notProcessed.empty() && CGroupsNotProcessedDlg(groups.notProcessed).DoModal() != IDOK)
        return false;
    if (groups.toProcess.empty())
        appfw::ShowMessage(IDS_NO_GROUPS);
    return !groups.toProcess.empty();
}

void COptimizerDlg::StartWorkers()
{
    const GENCFGSTRUCT& examined = m_run.settings.general;
    m_workers = {.lists = examined.Lists ? MakeListWorker(m_run) : nullptr,
                 .nicknames = examined.Nicks ? MakeNicknameWorker(m_run) : nullptr,
                 .users = examined.Users ? MakeUserWorker(m_run) : nullptr,
                 .mail = examined.Services ? MakeMailWorker(m_run) : nullptr};
    m_unfinished = m_workers.All().size();
    for (Worker* worker : m_workers.All())
        worker->Start([window = Handle()] { PostMessageA(window, kWorkerFinished, 0, 0); });
    StartTimer(kProgressTimer, kProgressInterval);
}

void COptimizerDlg::StopWorkers()
{
    const appfw::WaitCursor waiting;
    m_run.cancelled = true;
    StopTimer(kProgressTimer);
    for (const Worker* worker : m_workers.All())
        worker->Wait();
}

void COptimizerDlg::OnWorkerFinished()
{
    if (--m_unfinished > 0 || m_run.cancelled)
        return;
    StopTimer(kProgressTimer);
    ShowProgress();
    SetItemText(IDCANCEL, IDS_DONE);
    SetDefaultButton(IDCANCEL);
    EnableItem(IDC_REPORT);
}

void COptimizerDlg::ShowProgress()
{
    for (const auto& [line, text] : m_run.status.TakeChanges())
        SetItemText(line, text);

    const auto& [lists, nicknames, users, mail] = m_run.counters;
    const std::pair<UINT, uint32_t> counts[] = {
        {IDC_LISTS, lists.seen},
        {IDC_INVALID_MEMBERS, lists.invalid},
        {IDC_NICKNAME_MEMBERS, lists.nicknames},
        {IDC_NESTED_LISTS, lists.nested},
        {IDC_NICKNAMES, nicknames.seen},
        {IDC_ORPHANED_NICKNAMES, nicknames.orphaned},
        {IDC_NESTED_NICKNAMES, nicknames.nested},
        {IDC_USERS, users.seen},
        {IDC_USERS_DISABLED, users.disabled},
        {IDC_OLD_LOGINS, users.oldLogin},
        {IDC_OLD_PASSWORDS, users.oldPassword},
        {IDC_MAIL_SERVICES, mail.seen},
        {IDC_ORPHANED_MAILBOXES, mail.orphaned},
    };
    for (const auto& [id, count] : counts) {
        // Setting the same text again would flicker.
        if (const std::string text = std::to_string(count); text != GetItemText(id))
            SetItemText(id, text);
    }
}

std::string COptimizerDlg::ReportPath() const
{
    const std::string& name = m_run.settings.reportFile;
    return name.empty() ? m_temporaryReport : base::JoinPath(base::TempFolder(), name);
}

void COptimizerDlg::ShowReport()
{
    if (WriteReport(m_run, m_workers, ReportPath()))
        ViewReport(*this, ReportPath());
}

void COptimizerDlg::OnCancel()
{
    StopWorkers();
    // Not everybody reads the report.
    if (!m_run.lostNicknames.empty())
        appfw::ShowMessage(m_run.lostNicknames + appfw::LoadText(IDS_RESTORE_FIRST));
    WriteSummary(m_run);
    DeleteFileA(ReportPath().c_str());
    CDialog::OnCancel();
}

void COptimizerDlg::ShowHelp()
{
    appfw::ShowHelpOrComplain(OwningModule(), *this, HELP_CONTENTS);
}

} // namespace optimizer

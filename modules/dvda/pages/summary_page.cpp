/*
 * Shows the service's state, starts or stops it, and stores an edited description. Load fills the
 * texts once and ends with UpdateStatus, which then runs again on a timer, on F5, on the refresh
 * command and after each press of the button. These triggers go through WithoutTimer, while
 * OnSetActive and OnKillActive start and stop the timer with the page. The caption of the button
 * and what a press does both hang on m_buttonStops, which UpdateStatus sets.
 */
#include "modules/dvda/pages/summary_page.h"

#include "modules/dvda/resource.h"
#include "modules/framework/store_change.h"

namespace dvda {
namespace {

constexpr UINT kRefreshTimer = 1;

} // namespace

CZelSvcSummaryPage::CZelSvcSummaryPage(CZelDVDADoc& document) : CDvdaPage(IDD_DVDA_SUMMARY, document)
{
    ModifiedBy({IDC_SUMMARY_DESCRIPTION});
    OnClick(IDC_SUMMARY_START_STOP, [this] { WithoutTimer(&CZelSvcSummaryPage::StartOrStop); });
    const auto refresh = [this] { WithoutTimer(&CZelSvcSummaryPage::UpdateStatus); };
    OnTick(kRefreshTimer, refresh);
    OnKey(VK_F5, refresh);
    OnCommand(ID_REFRESH_STATUS, refresh);
}

void CZelSvcSummaryPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Text(IDC_SUMMARY_DESCRIPTION, m_description, VEV_DESCRIPTION_SIZE - 1);
}

void CZelSvcSummaryPage::Load()
{
    EnableItems({IDC_SUMMARY_DESCRIPTION, IDC_SUMMARY_START_STOP}, MayChange());
    Sheet().Send(WM_SETICON, ICON_BIG, OwningModule().Icon(IDI_DVDA));
    // Both copies start equal, so that Store has the text as read to compare with the edited one.
    m_savedDescription = m_description = m_document.GetDescription();
    WriteControls();

    SetItemText(IDC_SUMMARY_TYPE, m_document.GetType());
    SetItemText(IDC_SUMMARY_SERVER, m_document.GetServerName());
    SetItemText(IDC_SUMMARY_REVISION, m_document.GetServerRevisionString());
    SetItemText(IDC_SUMMARY_RESOURCES, m_document.GetResources());
    // Without a configuration the role is unknown, so the status code takes its place in the text.
    if (m_document.ConfigStatus() == VEV_OK)
        SetItemText(IDC_SUMMARY_ROLE, m_document.Config().satellite ? IDS_SATELLITE : IDS_MASTER);
    else
        SetItemText(IDC_SUMMARY_ROLE, appfw::FormatText(IDS_NOT_RETRIEVED, m_document.ConfigStatus()));
    UpdateStatus();
}

bool CZelSvcSummaryPage::Store()
{
    return modules::StoreChange(m_savedDescription, m_description, [this] {
        // The document takes the new description only after the commit has succeeded. After a
        // failure it keeps the old one, the message gives the reason and false goes back to
        // StoreChange.
        if (m_document.CommitDescription(m_description)) {
            m_document.SetDescription(m_description);
            CancelToClose();
            return true;
        }
        appfw::ShowMessage(appfw::FormatText(IDS_SAVE_FAILED, m_document.GetErrorString()));
        return false;
    });
}

bool CZelSvcSummaryPage::OnSetActive()
{
    // Posted, because the sheet goes on to focus the edit, which selects its text.
    Item(IDC_SUMMARY_DESCRIPTION).Post(EM_SETSEL, -1, -1);
    ScheduleRefresh();
    return true;
}

bool CZelSvcSummaryPage::OnKillActive()
{
    // Stopped before the controls are read, whatever ReadControls then answers. OnSetActive starts
    // it again.
    StopTimer(kRefreshTimer);
    return ReadControls();
}

void CZelSvcSummaryPage::UpdateStatus()
{
    // The status is asked for first, because the answers of IsRunning and GetResult below rest on
    // that request.
    SetItemText(IDC_SUMMARY_STATUS, m_document.GetStatus());
    // Remembers what the caption offers, so that a press does what the user has read on the
    // button.
    m_buttonStops = m_document.IsRunning();
    SetItemText(IDC_SUMMARY_START_STOP, m_buttonStops ? IDS_STOP : IDS_START);

    // An older service answers, and so runs, but tells nothing of itself.
    const bool tells = m_document.IsRunning() && m_document.GetResult() == VEV_OK;
    // Labels and values go together: when the service tells nothing, the labels are hidden and the
    // values emptied, so that no old figures stay behind.
    Item(IDC_SUMMARY_STARTED_LABEL).Show(tells);
    Item(IDC_SUMMARY_SESSIONS_LABEL).Show(tells);
    SetItemText(IDC_SUMMARY_STARTED, tells ? m_document.GetStartTime() : "");
    SetItemText(IDC_SUMMARY_SESSIONS, tells ? m_document.GetSessions() : "");
}

void CZelSvcSummaryPage::WithoutTimer(void (CZelSvcSummaryPage::*action)())
{
    const appfw::WaitCursor wait;
    StopTimer(kRefreshTimer);
    (this->*action)();
    // Starts a full new interval after the action, however long the action or its message took.
    ScheduleRefresh();
}

void CZelSvcSummaryPage::ScheduleRefresh() const
{
    // An interval of zero starts no timer, and the page is then refreshed only by hand or by the
    // button.
    if (const DWORD interval = CZelDVDADoc::GetUpdateInterval())
        StartTimer(kRefreshTimer, interval);
}

void CZelSvcSummaryPage::StartOrStop()
{
    // A failure is only reported. The status is read again in both cases, since the service may
    // have changed state all the same.
    if (!(m_buttonStops ? m_document.Stop() : m_document.Start()))
        appfw::ShowMessage(m_document.GetErrorString());
    // Pressed once more, the button would undo what it has just done.
    Sheet().Send(WM_NEXTDLGCTL, Sheet().Send(PSM_GETTABCONTROL), TRUE);
    UpdateStatus();
}

} // namespace dvda

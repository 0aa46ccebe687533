#include "modules/framework/service/log_progress_dlg.h"

#include "modules/framework/service/resource.h"

namespace modules {
namespace {

constexpr UINT kPollTimer = 1;
constexpr DWORD kSecond = 1000;

} // namespace

CLogProgressDlg::CLogProgressDlg(CZelServiceDoc& document) : CDialog(IDD_LOG_PROGRESS), m_document(document)
{
    OnTick(kPollTimer, &CLogProgressDlg::Poll);
}

void CLogProgressDlg::OnInitDialog()
{
    std::string label = GetItemText(IDC_LOGGED_SERVICE);
    constexpr std::string_view kPlace = "%s";
    if (const size_t place = label.find(kPlace); place != label.npos)
        label.replace(place, kPlace.size(), m_document.GetServiceName());
    SetItemText(IDC_LOGGED_SERVICE, label);

    m_startTicks = GetTickCount();
    ShowElapsed();
    StartTimer(kPollTimer, kSecond);
}

void CLogProgressDlg::Poll()
{
    if (m_document.IsLogRunning() != 0)
        return ShowElapsed();
    StopTimer(kPollTimer);
    EndDialog(IDOK);
}

void CLogProgressDlg::ShowElapsed() const
{
    SetItemText(IDC_ELAPSED, appfw::FormatText(IDS_LOG_ELAPSED, (GetTickCount() - m_startTicks) / kSecond));
}

} // namespace modules

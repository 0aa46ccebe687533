#include "modules/framework/service/pages/summary_page.h"

#include "console/plugin/module_interface.h"
#include "console/plugin/settings.h"
#include "console/plugin/tool_command.h"
#include "modules/framework/service/pages/resource.h"
#include "modules/framework/service/resource.h"
#include "modules/framework/store_change.h"

namespace modules {
namespace {

constexpr UINT kRefreshTimer = 1;
/// How much more often a service is asked while it is starting.
constexpr DWORD kPendingSpeedUp = 10;
/// The milliseconds that a mail service is given to start or stop.
constexpr DWORD kMailSettlingTime = 2000;

struct Look {
    int16_t category;
    UINT icon;
    /// False for what a server cannot do without, and for what runs elsewhere.
    bool canBeStopped = true;
};

constexpr Look kLooks[] = {
    {category::kDirectory, IDI_DIRECTORY_SERVICE, false},
    {category::kFile, IDI_FILE_SERVICE},
    {category::kPrint, IDI_PRINT_SERVICE},
    {category::kMail, IDI_MAIL_SERVICE},
    {category::kServer, IDI_SERVER_SERVICE, false},
    {category::kPcBased, IDI_SERVICE, false},
    {category::kTime, IDI_SERVICE, false},
    {category::kLogin, IDI_LOGIN_SERVICE, false},
    {category::kAssistance, IDI_ASSISTANCE_SERVICE},
    {category::kManagement, IDI_MANAGEMENT_SERVICE},
    {31, IDI_TYPE_31},
    {38, IDI_TYPE_38},
    {39, IDI_TYPE_39},
    {41, IDI_TYPE_41},
};

Look LookOf(int16_t kind)
{
    const auto look = std::ranges::find(kLooks, kind, &Look::category);
    return look == std::end(kLooks) ? Look{kind, IDI_SERVICE} : *look;
}

} // namespace

CZelSvcSummaryPage::CZelSvcSummaryPage(CZelServiceDoc& document, Variant variant)
    : CPropertyPage(IDD_SUMMARY), m_document(document), m_variant(variant)
{
    ModifiedBy({IDC_DESCRIPTION});
    OnClick(IDC_START_STOP, &CZelSvcSummaryPage::OnStartstop);
    if (variant == Variant::Mail)
        OnClick(IDC_TOOL, &CZelSvcSummaryPage::OnSummaryManageMail);
    OnTick(kRefreshTimer, &CZelSvcSummaryPage::OnTimer);
    OnKey(VK_F5, &CZelSvcSummaryPage::UpdateStatus);
}

void CZelSvcSummaryPage::OfferTool(const appfw::Text& label, std::function<void()> run)
{
    m_toolLabel = label.str();
    OnClick(IDC_TOOL, std::move(run));
}

void CZelSvcSummaryPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Text(IDC_DESCRIPTION, m_description, VEV_DESCRIPTION_SIZE - 1);
}

void CZelSvcSummaryPage::OnInitDialog()
{
    m_isAdministrator = m_document.GetIsAnAdministrator();
    EnableItems({IDC_DESCRIPTION, IDC_START_STOP, IDC_TOOL}, m_isAdministrator);
    Item(IDC_TOOL).Show(m_variant == Variant::Mail || !m_toolLabel.empty());
    if (!m_toolLabel.empty())
        SetItemText(IDC_TOOL, m_toolLabel);
    ShowCategory();

    m_savedDescription = m_description = m_document.GetDescription();
    WriteControls();
    SetItemText(IDC_SERVER, m_document.GetServerName());
    SetItemText(IDC_REVISION, m_document.GetServerRevisionString());
    UpdateStatus();
}

void CZelSvcSummaryPage::ShowCategory()
{
    const Look look = LookOf(m_document.GetProgCat());
    const HICON icon = OwningModule().Icon(look.icon);
    Sheet().Send(WM_SETICON, ICON_BIG, icon);
    Item<appfw::CStatic>(IDC_TYPE_ICON).ShowIcon(icon);
    SetItemText(IDC_TYPE, m_document.GetType());
    Item(IDC_START_STOP).Show(look.canBeStopped);
}

bool CZelSvcSummaryPage::OnSetActive()
{
    m_interval = m_variant == Variant::Mail ? 0 : CZelServiceDoc::GetUpdateInterval();
    m_pending = false;
    SetItemText(IDC_RESOURCES, m_document.GetResources());
    ScheduleRefresh();
    return true;
}

bool CZelSvcSummaryPage::OnKillActive()
{
    StopTimer(kRefreshTimer);
    if (ReadControls())
        return true;
    ScheduleRefresh();
    return false;
}

bool CZelSvcSummaryPage::OnApply()
{
    return StoreChange(m_savedDescription, m_description, [this] {
        if (const appfw::WaitCursor wait; !m_document.CommitDescription(m_description)) {
            appfw::ShowMessage(appfw::FormatText(IDS_SAVE_FAILED, m_document.GetErrorString()));
            // The page stays in front without being activated again.
            ScheduleRefresh();
            return false;
        }
        m_document.SetDescription(m_description);
        CancelToClose();
        return true;
    });
}

void CZelSvcSummaryPage::UpdateStatus()
{
    const appfw::WaitCursor wait;
    const std::string status = m_document.GetStatus();
    const bool runs = m_document.IsRunning();
    m_pending = m_pending && !runs;
    m_buttonStops = runs || m_pending;

    SetItemText(IDC_STATUS, m_pending ? appfw::LoadText(IDS_INITIALIZING) : status);
    SetItemText(IDC_START_STOP, m_buttonStops ? IDS_STOP : IDS_START);
    EnableItem(IDC_TOOL, m_isAdministrator && (runs || m_variant != Variant::Mail));
    // An older service answers, and so runs, but tells nothing of itself.
    ShowActivity(runs && m_document.GetResult() == VEV_OK);
}

void CZelSvcSummaryPage::ShowActivity(bool known) const
{
    Item(IDC_START_TIME_LABEL).Show(known);
    Item(IDC_SESSIONS_LABEL).Show(known);
    SetItemText(IDC_START_TIME, known ? m_document.GetStartTime() : "");
    SetItemText(IDC_SESSIONS, known ? m_document.GetSessions() : "");
}

void CZelSvcSummaryPage::ScheduleRefresh() const
{
    if (m_interval != 0)
        StartTimer(kRefreshTimer, m_pending ? m_interval / kPendingSpeedUp : m_interval);
}

void CZelSvcSummaryPage::OnTimer()
{
    StopTimer(kRefreshTimer);
    UpdateStatus();
    ScheduleRefresh();
}

void CZelSvcSummaryPage::OnStartstop()
{
    // A refresh must not run inside a call that the document is waiting in, nor behind the message.
    StopTimer(kRefreshTimer);
    const appfw::WaitCursor wait;
    const bool starts = !m_buttonStops;
    EnableItem(IDC_TOOL, false);
    const bool done = starts ? m_document.Start() : m_document.Stop();
    if (!done)
        appfw::ShowMessage(m_document.GetErrorString());
    else if (m_variant == Variant::Mail)
        Sleep(kMailSettlingTime);
    // Pressed once more, the button would undo what it has just done.
    Sheet().Send(WM_NEXTDLGCTL, Sheet().Send(PSM_GETTABCONTROL), TRUE);
    m_pending = starts && done && m_variant == Variant::Usual;
    UpdateStatus();
    ScheduleRefresh();
}

void CZelSvcSummaryPage::OnSummaryManageMail()
{
    if (m_tool && !base::WaitForExit(m_tool.Get(), 0))
        return;
    const std::string path = console::InstalledText(console::kMailKey, console::record::kPath);
    if (path.empty())
        return;
    m_tool = base::StartProcess(console::ToolCommandLine(path, m_document.GetServiceName()));
    if (!m_tool)
        appfw::ShowMessage("Failed to load Mail.exe!");
}

} // namespace modules

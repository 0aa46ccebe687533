#include "console/frame/main_frame.h"

#include "console/dialogs/options_dialog.h"
#include "console/frame/menus.h"
#include "console/frame/saved_layout.h"
#include "console/plugin/settings.h"
#include "console/resources/resource.h"
#include "orvex/login.h"

namespace console {
namespace {

constexpr int kTreeWidth = 200;
constexpr int kDescriptionPane = 1;
constexpr UINT kWizardTimer = 1;
constexpr UINT kWizardPollInterval = 200;
constexpr int kBrowseMenu = 3;
constexpr int kBrowseSubmenuOfBackground = 1;

} // namespace

CMainFrame::ResultHold::~ResultHold()
{
    if (--m_frame.m_resultHolds > 0)
        return;
    for (const appfw::Message& result : std::exchange(m_frame.m_heldResults, {}))
        m_frame.Post(result.id, result.wParam, result.lParam);
}

CMainFrame::CMainFrame(CEnumDocument& document) : m_model(document)
{
    AddMessageHandlers();
    AddCommands();
    for (CTypeItem& type : m_model.Types())
        AddTypeCommands(type);
}

CMainFrame::~CMainFrame()
{
    // While the panes and bars that its messages reach are still there.
    Destroy();
}

bool CMainFrame::Open(int showCommand)
{
    return Frame::Open(IDR_MAIN_FRAME, IDS_APPLICATION, m_model, showCommand);
}

void CMainFrame::UseMenu(UINT id)
{
    const base::MenuHandle old(Menu().Get());
    m_mainMenu = nullptr;
    SetMenu(*this, appfw::CMenu::Load(id).Release());
}

void CMainFrame::AddMessageHandlers()
{
    for (const UINT result : {WM_ENUM_CURRENT, WM_ENUM_ERROR, WM_ENUM_DONE, WM_PATTERN_DONE, WM_COMMAND_DONE})
        OnMessage(result, &CMainFrame::OnResult);
    OnMessage(WM_SETCURSOR, &CMainFrame::ShowBusyCursor);
    OnMessage(WM_INITMENU, [this](const appfw::Message& message) {
        if (m_mainMenu && reinterpret_cast<HMENU>(message.wParam) == m_mainMenu)
            RebuildFirstMenu(Menu().Submenu(0), m_contextMenuId, m_model.Types());
    });
    OnMessage(WM_INITMENUPOPUP, [this](const appfw::Message& message) {
        OfferVerbs(appfw::CMenu(reinterpret_cast<HMENU>(message.wParam)));
    });
    // A wizard closes on another thread, and only a message here brings the New buttons back.
    OnTick(kWizardTimer, [this] {
        const bool wasShown = std::exchange(m_wizardWasShown, ShowsWizard());
        if (wasShown && !m_wizardWasShown)
            StopTimer(kWizardTimer);
    });
    OnMessage(WM_CLOSE, [this] {
        m_tree.CancelLabelEdit();
        if (IsVisible())
            SaveLayout(*this, m_splitter);
    });
    OnMessage(RegisterWindowMessageA(VEV_LOGIN_LOGOUT_MESSAGE), [this](const appfw::Message& message) {
        if (const bool loggedIn = message.wParam; !loggedIn)
            Send(WM_CLOSE);
    });
}

void CMainFrame::AddCommands()
{
    OnCommand(ID_REFRESH, [this] {
        if (!IsBusy())
            m_model.Refresh();
    });
    OnCommand(ID_STOP, &CMainFrame::Stop, &CMainFrame::IsBusy);
    OnCommand(ID_OPTIONS, &CMainFrame::ShowOptions);
    OnCommand(ID_BROWSE_ALL, [this] { m_model.SetBrowseType(kAllMemberTypes, true); });
    OnUpdate(ID_BROWSE_ALL, [this](appfw::CommandState& state) { UpdateBrowseCommand(state, kAllMemberTypes); });
    OnUpdate(IDS_SOURCE_PANE, &CMainFrame::UpdateSourcePane);

    // These are offered, and have nothing to act on.
    for (const UINT id : {ID_EDIT_CUT, ID_EDIT_COPY, ID_EDIT_PASTE, ID_SELECT_ALL})
        OnUpdate(id, [] {});
}

void CMainFrame::AddTypeCommands(CTypeItem& type)
{
    if (type.path.empty())
        return;
    if (type.newCommand) {
        OnCommand(
            type.newCommand, [this, &type] { ShowWizard(type); }, [this] { return !ShowsWizard(); });
    }
    if (type.browseCommand) {
        OnCommand(type.browseCommand, [this, &type] {
            m_model.SetBrowseType(type.typeId, false);
            m_model.SetBrowseCategories(type.categories, true);
        });
        OnUpdate(type.browseCommand,
                 [this, &type](appfw::CommandState& state) { UpdateBrowseCommand(state, type.typeId); });
    }
}

bool CMainFrame::OnCreate()
{
    m_model.Reads().ReportTo(*this);
    m_model.Commands().ReportTo(*this);
    if (!CreatePanes() || !CreateBars())
        return false;
    m_mainMenu = Menu().Get();
    AppendBrowseCommands(Menu().Submenu(kBrowseMenu), m_model.Types());
    LoadViewFile();
    RestoreLayout(*this, m_splitter);
    return true;
}

bool CMainFrame::CreatePanes()
{
    if (!m_splitter.Create(*this, IDC_SPLITTER) || !m_tree.Create(m_splitter) || !m_list.Create(m_splitter))
        return false;
    m_splitter.SetPanes(m_tree, m_list, kTreeWidth);
    SetClient(m_splitter);
    SetActiveView(m_tree);
    return true;
}

bool CMainFrame::CreateBars()
{
    if (!m_searchToolbar.Create(*this) || !m_browseToolbar.Create(*this, m_model.Types()) ||
        !m_adminToolbar.Create(*this, m_model.Types()) ||
        !Status().Create(
            *this, {IDS_DESCRIPTION_PANE, IDS_SOURCE_PANE, ID_CAPS_LOCK_PANE, ID_NUM_LOCK_PANE, ID_SCROLL_LOCK_PANE}))
        return false;
    DockToolbar(m_searchToolbar);
    DockToolbar(m_browseToolbar);
    DockToolbar(m_adminToolbar);
    return true;
}

void CMainFrame::LoadViewFile()
{
    try {
        m_attributeView.SetPathnameToFile(InstalledText(kAttributesKey, kViewFileValue));
    } catch (const appfw::COleException&) {
        // Browsing does not need it.
    }
}

bool CMainFrame::RunCommand(UINT id)
{
    const ResultHold hold(*this);
    return Frame::RunCommand(id);
}

bool CMainFrame::PreTranslateMessage(MSG& message)
{
    appfw::CView* const pane = ActiveView();
    const CZelCntrItem* const object = pane ? m_model.Embedded().ActiveIn(pane->Window()) : nullptr;
    // All other keys are meant for an object that is being edited, even where the pane keeps the focus.
    const bool isOurs = !object || !object->ShowsInterface() || message.wParam == VK_ESCAPE;
    return isOurs ? Frame::PreTranslateMessage(message) : CWnd::PreTranslateMessage(message);
}

void CMainFrame::OnResult(const appfw::Message& message)
{
    if (m_resultHolds > 0)
        return m_heldResults.push_back(message);

    const ResultHold hold(*this);
    const auto failure = m_model.HandleResult(message.id, message.lParam);
    if (!IsWaiting() && GetCursor() == LoadCursorA(nullptr, IDC_APPSTARTING))
        SetCursor(LoadCursorA(nullptr, IDC_ARROW));
    // Started by another program, the console shows nothing until it is asked to.
    if (failure && (failure->recovering || !IsWindowVisible(m_splitter)))
        Status().SetPaneText(appfw::StatusBar::kMessagePane, failure->text);
    else if (failure)
        appfw::ShowMessage(failure->text);
}

appfw::Reply CMainFrame::ShowBusyCursor(const appfw::Message& message) const
{
    if (!IsWaiting() || LOWORD(message.lParam) != HTCLIENT)
        return std::nullopt;
    SetCursor(LoadCursorA(nullptr, IDC_APPSTARTING));
    return TRUE;
}

void CMainFrame::ShowBrowsingTitle(const std::string& name) const
{
    SetText(appfw::LoadText(IDS_BROWSING) + name);
}

void CMainFrame::ShowDescription(const std::string& text)
{
    Status().SetPaneText(kDescriptionPane, text);
}

void CMainFrame::UpdateSourcePane(appfw::CommandState& state) const
{
    const CContainerItem* const target = m_model.GetTargetContainer();
    const CDvdaClient* const client = target && target->ReadsThroughDvda() ? m_model.Source().Client() : nullptr;
    state.text =
        client ? appfw::LoadText(IDS_DVDA_LABEL) + " - " + client->ServerName() : appfw::LoadText(IDS_DIRECTORY_LABEL);
}

void CMainFrame::UpdateBrowseCommand(appfw::CommandState& state, int32_t mask) const
{
    // A server's services are not filtered.
    const CContainerItem* const current = m_model.CurrentContainer();
    state.enabled = !current || current->Type() != kServerType;
    state.checked = m_model.BrowseType() == mask;
}

std::string CMainFrame::CommandPrompt(UINT id) const
{
    const CTypeItem* const type = m_model.Types().WithCommand(id);
    if (!type)
        return Frame::CommandPrompt(id);
    return appfw::FormatText(id == type->newCommand ? IDS_NEW_PROMPT : IDS_BROWSE_PROMPT, type->description);
}

std::string CMainFrame::CommandTooltip(UINT id) const
{
    const CTypeItem* const type = m_model.Types().WithCommand(id);
    if (!type)
        return Frame::CommandTooltip(id);
    return id == type->newCommand ? appfw::FormatText(IDS_NEW_TOOLTIP, type->description, "...")
                                  : appfw::FormatText(IDS_BROWSE_TOOLTIP, type->description);
}

void CMainFrame::TrackContextMenu(UINT id, POINT screen)
{
    const appfw::CMenu menu = appfw::CMenu::Load(id);
    const appfw::CMenu popup = menu.Submenu(0);
    if (id == IDR_BACKGROUND_MENU) {
        AppendBrowseCommands(popup.Submenu(kBrowseSubmenuOfBackground), m_model.Types());
        PrependNewSubmenu(popup, m_model.Types());
    }
    const ResultHold hold(*this);
    popup.Track(screen, *this);
}

void CMainFrame::OfferVerbs(const appfw::CMenu& menu) const
{
    if (appfw::CView* const pane = ActiveView())
        m_model.Embedded().OfferVerbs(menu, pane->Window());
}

void CMainFrame::Stop()
{
    m_model.UpdateViews(nullptr, Hint::Stopped);
    m_model.StopAllEnumerations();
}

void CMainFrame::ShowOptions()
{
    const BrowseSettings before = m_model.Source().Settings();
    COptionsDlg dialog(before, m_attributeView);
    if (dialog.DoModal() != IDOK)
        return;

    const BrowseSettings& chosen = dialog.Settings();
    const bool sourceChanges = chosen.DiffersInSource(before);
    const CContainerItem* const current = m_model.CurrentContainer();
    const bool rereads = sourceChanges && current && (current->Type() == kGroupType || current->IsReading());
    // A worker may be holding the client.
    if (sourceChanges)
        Stop();
    if (!m_model.Source().Apply(chosen)) {
        m_model.Source().Settings().Save();
        appfw::ShowMessage(IDS_DVDA_FAILED);
    }
    if (rereads)
        m_model.Refresh();
}

void CMainFrame::ShowWizard(CTypeItem& type)
{
    m_wizard.reset();
    const CContainerItem* const target = m_model.GetTargetContainer();
    if (appfw::MessageThread* thread = type.ShowWizard(target ? target->GetName() : ""))
        m_wizard.emplace(*thread);
    else
        ReportModuleFailure(type);
    StartTimer(kWizardTimer, kWizardPollInterval);
}

} // namespace console

#include "platform/appfw/frame.h"

#include "platform/appfw/application.h"
#include "platform/appfw/message_box.h"
#include "platform/base/strings.h"
#include "platform/base/wide_strings.h"

#include <algorithm>

namespace appfw {
namespace {

constexpr char kStatusBarValue[] = "StatusBar";
constexpr WORD kMenuClosed = 0xFFFF;

/// The middle of the work area, three quarters as wide and as high.
RECT DefaultBounds()
{
    RECT area{};
    SystemParametersInfoA(SPI_GETWORKAREA, 0, &area, 0);
    InflateRect(&area, -Width(area) / 8, -Height(area) / 8);
    return area;
}

} // namespace

Frame::Frame(Module& module) : m_module(module)
{
    AddStandardCommands();
}

void Frame::AddStandardCommands()
{
    OnCommand(ID_EXIT, [this] { Send(WM_CLOSE); });
    OnCommand(ID_STATUS_BAR, [this] {
        m_status.Show(!m_status.IsVisible());
        Layout();
    });
    OnUpdate(ID_STATUS_BAR, [this](CommandState& state) { state.checked = m_status.IsVisible(); });

    const auto splitter = [this] { return dynamic_cast<Splitter*>(m_client); };
    OnCommand(
        ID_SPLIT, [splitter] { splitter()->BeginKeyboardSplit(); }, splitter);
    OnCommand(ID_NEXT_PANE, [this] { ActivateNeighbour(1); });
    OnCommand(ID_PREVIOUS_PANE, [this] { ActivateNeighbour(-1); });

    OnCommand(ID_HELP_TOPICS, [this] { ShowHelpOrComplain(m_module, *this, HELP_FINDER); });
    OnCommand(ID_HELP, [this] { ShowHelpOrComplain(m_module, *this, HELP_CONTENTS); });
    OnCommand(ID_CONTEXT_HELP, [this] { Post(WM_SYSCOMMAND, SC_CONTEXTHELP); });
}

bool Frame::Open(UINT resourceId, const Text& title, CDocument& document, int showCommand)
{
    if (!document.OnNewDocument())
        return false;
    m_document = &document;
    m_resourceId = resourceId;
    if (!Create({.text = title.str(), .style = WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, .bounds = DefaultBounds()})) {
        m_document = nullptr;
        return false;
    }
    m_open = true;

    Layout();
    for (CView* view : document.Views())
        view->OnInitialUpdate();
    if (!m_activeView && !document.Views().empty())
        m_activeView = document.Views().front();
    UpdateBars();

    if (m_startPlacement && showCommand != SW_HIDE)
        SetWindowPlacement(*this, &*m_startPlacement);
    else
        ShowWindow(*this, showCommand);
    PaintNow();
    return true;
}

void Frame::OnAttached()
{
    if (auto* thread = MessageThread::Current(); thread && !thread->MainWindow())
        thread->SetMainWindow(*this);
    SetMenu(*this, CMenu::Load(m_resourceId, m_module).Release());
    SetIcon(m_resourceId, m_module);
    m_accelerators = LoadAcceleratorsA(m_module.Holding(RT_ACCELERATOR, m_resourceId), MAKEINTRESOURCEA(m_resourceId));
}

void Frame::Close()
{
    if (m_document)
        m_document->OnCloseDocument();
    Destroy();
}

Frame* Frame::Around(HWND window)
{
    return dynamic_cast<Frame*>(FromHandle(GetAncestor(window, GA_ROOT)));
}

void Frame::SetActiveView(CView& view)
{
    m_activeView = &view;
    if (!view.Window().HasFocus() && IsVisible())
        view.Window().Focus();
}

void Frame::ActivateNeighbour(int step)
{
    const auto& views = m_document->Views();
    const int count = views.size();
    if (count > 0)
        SetActiveView(*views[(std::ranges::find(views, m_activeView) - views.begin() + count + step) % count]);
}

void Frame::SetClient(CWnd& client)
{
    m_client = &client;
    Layout();
}

void Frame::DockToolbar(Toolbar& toolbar, Edge edge)
{
    m_dock.Place(toolbar, edge);
    OnCommand(toolbar.Id(), [this, &toolbar] {
        m_dock.Show(toolbar, !m_dock.IsShown(toolbar));
        Layout();
    });
    OnUpdate(toolbar.Id(), [this, &toolbar](CommandState& state) { state.checked = m_dock.IsShown(toolbar); });
    Layout();
}

void Frame::SaveBarState(const base::RegistryKey& key) const
{
    m_dock.Save(key);
    key.WriteDword(kStatusBarValue, m_status.IsVisible());
}

void Frame::LoadBarState(const base::RegistryKey& key)
{
    m_dock.Restore(key);
    m_status.Show(key.ReadDword(kStatusBarValue).value_or(TRUE));
    Layout();
}

void Frame::Layout()
{
    // The toolbars report the changes of height that the layout itself causes.
    if (IsIconic(*this) || std::exchange(m_layingOut, true))
        return;
    const RECT rest = m_dock.Layout(m_status.Layout(ClientRect()));
    if (m_client)
        m_client->SetBounds(rest);
    m_layingOut = false;
}

void Frame::UpdateBars()
{
    for (const Toolbar* toolbar : m_dock.Toolbars())
        toolbar->Update(*this);
    m_status.Update(*this);
}

template <typename Ask, typename AskSelf>
bool Frame::Route(Ask ask, AskSelf askSelf)
{
    CWinApp* const program = CWinApp::Program();
    return (m_activeView && ask(m_activeView->Window())) || (m_document && ask(*m_document)) || askSelf() ||
           (program && ask(*program));
}

bool Frame::RunCommand(UINT id)
{
    return Route([id](CommandTarget& target) { return target.RunCommand(id); }, [&] { return CWnd::RunCommand(id); });
}

bool Frame::QueryCommand(CommandState& state)
{
    return Route([&](CommandTarget& target) { return target.QueryCommand(state); },
                 [&] { return CWnd::QueryCommand(state); });
}

bool Frame::PreTranslateMessage(MSG& message)
{
    if (CWnd::PreTranslateMessage(message))
        return true;
    if (!m_accelerators || message.message < WM_KEYFIRST || message.message > WM_KEYLAST)
        return false;
    // While a label is being edited, Delete, Enter and their like are meant for its text.
    return !CWnd(message.hwnd).IsOfClass(WC_EDITA) && RunKeyCommand(m_accelerators, message);
}

bool Frame::RunKeyCommand(HACCEL keys, MSG& message) const
{
    if (!TranslateAcceleratorA(*this, keys, &message))
        return false;
    // Wine opens the menu when Alt is released, unless it has seen the key that was pressed with it.
    if (message.message == WM_SYSKEYDOWN && HIWORD(message.lParam) & KF_ALTDOWN)
        DefWindowProcA(message.hwnd, message.message, message.wParam, message.lParam);
    return true;
}

std::string Frame::CommandPrompt(UINT id) const
{
    const std::string text = m_module.LoadText(id);
    return text.substr(0, text.find('\n'));
}

std::string Frame::CommandTooltip(UINT id) const
{
    const std::string text = m_module.LoadText(id);
    const size_t lineBreak = text.find('\n');
    return lineBreak == text.npos ? std::string() : text.substr(lineBreak + 1);
}

void Frame::ShowMenuPrompt(const Message& message)
{
    const WORD flags = HIWORD(message.wParam);
    if (flags == kMenuClosed && !message.lParam)
        m_status.ShowPrompt(std::nullopt);
    else if (flags & (MF_POPUP | MF_SEPARATOR | MF_SYSMENU))
        m_status.ShowPrompt("");
    else
        m_status.ShowPrompt(CommandPrompt(LOWORD(message.wParam)));
}

void Frame::HandleNotice(const Message& message)
{
    const auto& notice = message.Record<NMHDR>();
    switch (notice.code) {
    case TTN_GETDISPINFOA:
        base::CopyText(message.Record<NMTTDISPINFOA>().szText, CommandTooltip(notice.idFrom));
        break;
    case TTN_GETDISPINFOW: {
        auto& tip = message.Record<NMTTDISPINFOW>().szText;
        tip[base::Widen(CommandTooltip(notice.idFrom)).copy(tip, std::size(tip) - 1)] = L'\0';
        break;
    }
    case TBN_HOTITEMCHANGE: {
        const auto& hot = message.Record<NMTBHOTITEM>();
        m_status.ShowPrompt(hot.dwFlags & HICF_LEAVING ? std::nullopt : std::optional(CommandPrompt(hot.idNew)));
        break;
    }
    }
}

void Frame::HandleDestroy()
{
    m_activeView = nullptr;
    m_document = nullptr;
    m_client = nullptr;
    const auto* thread = MessageThread::Current();
    if (std::exchange(m_open, false) && thread && thread->MainWindow() == Handle())
        PostQuitMessage(0);
}

LRESULT Frame::Default(const Message& message)
{
    switch (message.id) {
    case WM_SIZE:
        Layout();
        break;
    case WM_WINDOWPOSCHANGED:
        // Floating toolbars come and go with the frame.
        if (message.Record<WINDOWPOS>().flags & (SWP_SHOWWINDOW | SWP_HIDEWINDOW))
            Layout();
        break;
    case WM_SETFOCUS:
        if (m_activeView)
            m_activeView->Window().Focus();
        break;
    case WM_INITMENUPOPUP:
        if (const bool systemMenu = HIWORD(message.lParam); !systemMenu)
            CMenu(reinterpret_cast<HMENU>(message.wParam)).Update(*this);
        break;
    case WM_MENUSELECT:
        ShowMenuPrompt(message);
        break;
    case WM_NOTIFY:
        HandleNotice(message);
        break;
    case WM_HELP:
        return RunCommand(ID_HELP);
    case WM_ENDSESSION:
        return message.wParam ? Send(WM_CLOSE) : 0;
    case WM_CLOSE:
        Close();
        return 0;
    case WM_DESTROY:
        HandleDestroy();
        break;
    default:
        if (message.id == IdleMessage())
            UpdateBars();
    }
    return CWnd::Default(message);
}

} // namespace appfw

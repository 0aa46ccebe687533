#include "platform/appfw/mdi_frame.h"

#include "platform/appfw/controls.h"
#include "platform/appfw/threads.h"

#include <algorithm>
#include <set>

namespace appfw {
namespace {

constexpr UINT kDeskId = 0xE900;
/// The commands from here on are the Window menu's list of windows.
constexpr UINT kFirstWindowCommand = 0xFF00;

HMENU WindowMenuOf(const CMenu& bar)
{
    for (const MenuItem& item : bar.Items()) {
        if (item.submenu && CMenu(item.submenu).PositionOf(ID_WINDOW_CASCADE) >= 0)
            return item.submenu;
    }
    return nullptr;
}

/// Without a window unless an edit control has the focus.
CEdit FocusedEdit()
{
    const HWND focus = GetFocus();
    return CEdit(CWnd(focus).IsOfClass(WC_EDITA) ? focus : nullptr);
}

bool CanCopy()
{
    const auto [start, end] = FocusedEdit().Selection();
    return start != end;
}

bool CanType()
{
    return FocusedEdit().Handle() && !(FocusedEdit().Style() & ES_READONLY);
}

} // namespace

MdiFrame::MdiFrame(Module& module) : Frame(module), m_module(module)
{
    AddWindowCommands();
    AddEditCommands();
    OnCommand(ID_DEFAULT_HELP, [this] { RunCommand(ID_HELP); });
}

void MdiFrame::AddWindowCommands()
{
    const auto add = [this](UINT id, auto handler) { OnCommand(id, handler, [this] { return ActiveChild(); }); };
    add(ID_WINDOW_NEW, [this] { OpenWindow(ActiveChild()->m_document); });
    add(ID_WINDOW_CASCADE, [this] { m_desk.Send(WM_MDICASCADE); });
    add(ID_WINDOW_TILE, [this] { m_desk.Send(WM_MDITILE, MDITILE_HORIZONTAL); });
    add(ID_WINDOW_ARRANGE, [this] { m_desk.Send(WM_MDIICONARRANGE); });
}

void MdiFrame::AddEditCommands()
{
    const auto add = [this](UINT id, UINT message, auto available) {
        const auto send = [message] { FocusedEdit().Send(message); };
        OnCommand(id, send, available);
    };
    add(ID_EDIT_UNDO, WM_UNDO, [] { return CanType() && FocusedEdit().Send(EM_CANUNDO); });
    add(ID_EDIT_CUT, WM_CUT, [] { return CanType() && CanCopy(); });
    add(ID_EDIT_COPY, WM_COPY, CanCopy);
    add(ID_EDIT_PASTE, WM_PASTE, [] { return CanType() && IsClipboardFormatAvailable(CF_TEXT); });
}

bool MdiFrame::Open(UINT resourceId, const Text& title, int showCommand)
{
    m_ownResourceId = m_shownMenuId = resourceId;
    m_title = m_caption = title.str();
    m_keys = LoadAcceleratorsA(m_module.Holding(RT_ACCELERATOR, resourceId), MAKEINTRESOURCEA(resourceId));
    return Frame::Open(resourceId, title, m_nothing, showCommand);
}

bool MdiFrame::OnCreate()
{
    CLIENTCREATESTRUCT children{.idFirstChild = kFirstWindowCommand};
    m_desk.Attach(CreateWindowExA(WS_EX_CLIENTEDGE, "MDICLIENT", nullptr,
                                  WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | WS_CLIPSIBLINGS | WS_HSCROLL | WS_VSCROLL,
                                  0, 0, 0, 0, *this, reinterpret_cast<HMENU>(kDeskId), GetModuleHandleA(nullptr),
                                  &children));
    SetClient(m_desk);
    return m_desk.Handle();
}

bool MdiFrame::OpenDocument(std::shared_ptr<MdiDocument> document, DocumentTemplate kind)
{
    document->m_frame = this;
    document->m_template = std::move(kind);
    return document->OnNewDocument() && OpenWindow(std::move(document));
}

bool MdiFrame::OpenWindow(std::shared_ptr<MdiDocument> document)
{
    const DocumentTemplate& kind = document->m_template;
    MdiChild& window = *m_windows.emplace_back(kind.makeWindow());
    if (!window.Open(*this, document, m_desk)) {
        CloseWindow(window);
        return false;
    }
    window.SetIcon(kind.resourceId, m_module);
    UpdateTitles();
    return true;
}

void MdiFrame::CloseWindow(MdiChild& window)
{
    if (!window.Handle())
        return;
    if (WindowsOf(window.Document()).size() == 1)
        window.Document().OnCloseDocument();
    m_desk.Send(WM_MDIDESTROY, reinterpret_cast<WPARAM>(window.Handle()));
    UpdateTitles();
}

void MdiFrame::CloseAllWindows()
{
    for (const auto& window : m_windows)
        CloseWindow(*window);
}

MdiChild* MdiFrame::ActiveChild() const
{
    return dynamic_cast<MdiChild*>(FromHandle(reinterpret_cast<HWND>(m_desk.Send(WM_MDIGETACTIVE))));
}

std::vector<MdiChild*> MdiFrame::WindowsOf(const MdiDocument& document) const
{
    std::vector<MdiChild*> windows;
    for (const auto& window : m_windows) {
        if (window->Handle() && &window->Document() == &document)
            windows.push_back(window.get());
    }
    return windows;
}

void MdiFrame::UpdateTitles()
{
    for (const auto& window : m_windows) {
        const auto siblings = WindowsOf(window->Document());
        const int number = std::ranges::find(siblings, window.get()) - siblings.begin() + 1;
        if (window->Handle())
            window->SetText(window->Document().Title() + (siblings.size() > 1 ? ':' + std::to_string(number) : ""));
    }
    FollowActiveChild();
    m_desk.Send(WM_MDIREFRESHMENU);
    // The bars are brought up to date when the queue next runs empty.
    Post(WM_NULL);
}

void MdiFrame::FollowActiveChild()
{
    const MdiChild* const active = ActiveChild();
    ShowMenu(active ? active->Document().m_template.resourceId : m_ownResourceId);
    // Windows itself adds the title of one that is maximised.
    const std::string caption = active && !IsZoomed(*active) ? m_title + " - " + active->GetText() : m_title;
    if (std::exchange(m_caption, caption) != caption)
        SetText(caption);
}

void MdiFrame::ShowMenu(UINT resourceId)
{
    if (std::exchange(m_shownMenuId, resourceId) == resourceId)
        return;
    CMenu menu = CMenu::Load(resourceId, m_module);
    const HMENU list = WindowMenuOf(menu);
    const base::MenuHandle former(GetMenu(*this));
    m_desk.Send(WM_MDISETMENU, reinterpret_cast<WPARAM>(menu.Release()), list);
    DrawMenuBar(*this);
}

bool MdiFrame::SaveAllModified()
{
    std::set<const MdiDocument*> asked;
    return std::ranges::all_of(m_windows, [&](const auto& window) {
        return !window->Handle() || !asked.insert(&window->Document()).second || window->Document().SaveModified();
    });
}

bool MdiFrame::RunCommand(UINT id)
{
    MdiChild* const active = ActiveChild();
    return (active && active->RunCommand(id)) || Frame::RunCommand(id);
}

bool MdiFrame::QueryCommand(CommandState& state)
{
    MdiChild* const active = ActiveChild();
    return state.id >= kFirstWindowCommand || (active && active->QueryCommand(state)) || Frame::QueryCommand(state);
}

bool MdiFrame::PreTranslateMessage(MSG& message)
{
    if (message.message < WM_KEYFIRST || message.message > WM_KEYLAST)
        return false;
    return CWnd::PreTranslateMessage(message) || TranslateMDISysAccel(m_desk, &message) ||
           RunKeyCommand(m_keys, message);
}

LRESULT MdiFrame::Default(const Message& message)
{
    const auto bySystem = [&] { return DefFrameProcA(*this, m_desk, message.id, message.wParam, message.lParam); };
    switch (message.id) {
    case WM_COMMAND:
        return RunCommand(LOWORD(message.wParam)) ? 0 : bySystem();
    case WM_MENUCHAR:
    case WM_NCACTIVATE:
    case WM_NEXTMENU:
    case WM_SETFOCUS:
    case WM_SETTEXT:
    case WM_SYSCOMMAND:
        return bySystem();
    case WM_INITMENUPOPUP:
        // The system menu of a maximised window stands in the menu bar.
        if (CMenu(reinterpret_cast<HMENU>(message.wParam)).PositionOf(SC_CLOSE) >= 0)
            return bySystem();
        break;
    case WM_QUERYENDSESSION:
        return SaveAllModified();
    case WM_ENDSESSION:
        if (message.wParam)
            CloseAllWindows();
        break;
    case WM_CLOSE:
        if (!SaveAllModified())
            return 0;
        CloseAllWindows();
        break;
    default:
        if (message.id == IdleMessage()) {
            std::erase_if(m_windows, [](const auto& window) { return !window->Handle(); });
            FollowActiveChild();
        }
    }
    return Frame::Default(message);
}

} // namespace appfw

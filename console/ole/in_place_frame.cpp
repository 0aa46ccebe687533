#include "console/ole/in_place_frame.h"

#include "console/ole/com_parts.h"
#include "console/ole/shared_menu.h"
#include "platform/base/wide_strings.h"

namespace console {
namespace {

constexpr SIZE kButtonImageSize{16, 15};
constexpr DWORD kStyle = WS_CHILD | WS_CLIPCHILDREN | WS_CLIPSIBLINGS | WS_THICKFRAME;

// The groups of a shared menu bar that are the container's come first, third and fifth.
constexpr int kFileGroup = 0;
constexpr int kEditGroup = 1;

constexpr std::pair<UINT, UINT> kButtons[] = {
    {ID_EDIT_CUT, IDB_CUT},     {ID_EDIT_COPY, IDB_COPY},
    {ID_EDIT_PASTE, IDB_PASTE}, {0, 0},
    {ID_ABOUT, IDB_ABOUT},      {ID_CONTEXT_HELP, IDB_CONTEXT_HELP},
};

/// Without it, what is dropped on the panes would go to the container's window behind them.
class RefusingDropTarget : public appfw::ComObject<IDropTarget> {
public:
    STDMETHODIMP DragEnter(IDataObject*, DWORD, POINTL, DWORD* effect) override { return Refuse(effect); }
    STDMETHODIMP DragOver(DWORD, POINTL, DWORD* effect) override { return Refuse(effect); }
    STDMETHODIMP DragLeave() override { return S_OK; }
    STDMETHODIMP Drop(IDataObject*, DWORD, POINTL, DWORD* effect) override { return Refuse(effect); }

private:
    static HRESULT Refuse(DWORD* effect) { return Give(effect, DROPEFFECT_NONE); }
};

} // namespace

CInPlaceFrame::CInPlaceFrame(CMainFrame& main, appfw::ComPtr<IOleInPlaceSite> site)
    : m_main(main), m_site(std::move(site))
{
    OnMessage(WM_SIZE, [this] { m_main.Panes().SetBounds(ClientRect()); });
    OnMessage(WM_EXITSIZEMOVE, &CInPlaceFrame::ReportNewSize);
    OnMessage(WM_INITMENUPOPUP, [this](const appfw::Message& message) {
        const appfw::CMenu menu(reinterpret_cast<HMENU>(message.wParam));
        m_main.OfferVerbs(menu);
        menu.Update(*this);
    });
    OnMessage(WM_MENUSELECT, [this](const appfw::Message& message) {
        const bool isCommand = !(HIWORD(message.wParam) & (MF_POPUP | MF_SEPARATOR));
        ShowPrompt(isCommand ? std::optional<UINT>(LOWORD(message.wParam)) : std::nullopt);
    });
    OnMessage(WM_NOTIFY, &CInPlaceFrame::OnToolbarNotice);
    // Also when the container's window goes, and takes this one with it.
    OnMessage(WM_DESTROY, [this] {
        RevokeDragDrop(*this);
        SetParent(m_main.Panes(), m_main);
        m_main.Layout();
    });
    OnCommand(ID_CANCEL_IN_PLACE_EDIT, &CInPlaceFrame::HideInterface);
    OnCommand(ID_IN_PLACE_TOOLBAR, [this] {
        m_dock.Show(m_toolbar, !m_dock.IsShown(m_toolbar));
        LayOutToolbar();
    });
    OnUpdate(ID_IN_PLACE_TOOLBAR, [this](appfw::CommandState& state) { state.checked = m_dock.IsShown(m_toolbar); });
}

CInPlaceFrame::~CInPlaceFrame()
{
    HideInterface();
    Destroy();
    if (m_active)
        m_site->OnInPlaceDeactivate();
}

bool CInPlaceFrame::OnCreate()
{
    RegisterDragDrop(*this, appfw::MakeObject<RefusingDropTarget>().Get());
    return SetParent(m_main.Panes(), *this);
}

bool CInPlaceFrame::Activate(IOleInPlaceActiveObject& object)
{
    if (!m_active) {
        if (m_site->CanInPlaceActivate() != S_OK || FAILED(m_site->OnInPlaceActivate()))
            return false;
        m_active = true;
        HWND parent = nullptr;
        appfw::ComPtr<IOleInPlaceUIWindow> document;
        RECT position{};
        RECT clip{};
        if (FAILED(m_site->GetWindow(&parent)) ||
            FAILED(m_site->GetWindowContext(m_container.Receive(), document.Receive(), &position, &clip,
                                            &m_containerKeys)) ||
            !m_container || !Create({.style = kStyle, .parent = parent, .id = ID_RESIZE_BAR}))
            return false;
        Place(position);
        Show();
    }
    if (!std::exchange(m_showsInterface, true)) {
        m_site->OnUIActivate();
        m_container->SetActiveObject(&object, base::Widen(appfw::ThisModule().Title()).c_str());
        ShowMenus();
        CreateToolbar();
    }
    return true;
}

void CInPlaceFrame::ShowMenus()
{
    m_sharedMenu.Reset(CreateMenu());
    OLEMENUGROUPWIDTHS widths{};
    if (FAILED(m_container->InsertMenus(m_sharedMenu.Get(), &widths)))
        return;
    widths.width[kEditGroup] = LendSubmenus(m_ownMenus, m_sharedMenu.Get(), widths.width[kFileGroup]);
    m_menuDescriptor.Reset(OleCreateMenuDescriptor(m_sharedMenu.Get(), &widths));
    m_container->SetMenu(m_sharedMenu.Get(), m_menuDescriptor.Get(), *this);
}

void CInPlaceFrame::CreateToolbar()
{
    if (!m_toolbar.Create(*this, ID_IN_PLACE_TOOLBAR, IDS_APPLICATION, kButtonImageSize))
        return;
    for (const auto& [command, image] : kButtons) {
        if (command)
            m_toolbar.AddButton(command, appfw::CBitmap::Load(image).Get());
        else
            m_toolbar.AddSeparator();
    }
    m_toolbar.Update(*this);
    m_dock.UseEdgesOf(m_containerKeys.hwndFrame);
    m_dock.Place(m_toolbar, appfw::Edge::Top);
    LayOutToolbar();
}

void CInPlaceFrame::LayOutToolbar()
{
    // The bar reports the changes of height that the layout itself causes.
    if (m_dock.Toolbars().empty() || std::exchange(m_layingOut, true))
        return;
    if (!TakeBorderSpace()) {
        m_dock.Show(m_toolbar, false);
        m_dock.Layout({});
        m_container->SetBorderSpace(nullptr);
    }
    m_layingOut = false;
}

bool CInPlaceFrame::TakeBorderSpace() const
{
    RECT border{};
    if (FAILED(m_container->GetBorder(&border)))
        return false;
    const RECT rest = m_dock.Layout(border);
    const BORDERWIDTHS wanted{rest.left - border.left, rest.top - border.top, border.right - rest.right,
                              border.bottom - rest.bottom};
    return SUCCEEDED(m_container->RequestBorderSpace(&wanted)) && SUCCEEDED(m_container->SetBorderSpace(&wanted));
}

void CInPlaceFrame::ShowPrompt(std::optional<UINT> command) const
{
    m_container->SetStatusText(command ? base::Widen(m_main.CommandPrompt(*command)).c_str() : nullptr);
}

appfw::Reply CInPlaceFrame::OnToolbarNotice(const appfw::Message& message) const
{
    const UINT code = message.Record<NMHDR>().code;
    if (code == TTN_GETDISPINFOA || code == TTN_GETDISPINFOW)
        return m_main.Send(message.id, message.wParam, message.lParam);
    if (code == TBN_HOTITEMCHANGE) {
        const auto& hot = message.Record<NMTBHOTITEM>();
        ShowPrompt(hot.dwFlags & HICF_LEAVING ? std::nullopt : std::optional<UINT>(hot.idNew));
    }
    return std::nullopt;
}

void CInPlaceFrame::HideInterface()
{
    if (!std::exchange(m_showsInterface, false))
        return;
    m_dock.Clear();
    m_container->SetMenu(nullptr, nullptr, *this);
    m_menuDescriptor.Reset();
    TakeSubmenusBack(m_ownMenus, m_sharedMenu.Get());
    m_container->RemoveMenus(m_sharedMenu.Get());
    m_sharedMenu.Reset();
    m_container->SetActiveObject(nullptr, nullptr);
    m_site->OnUIDeactivate(FALSE);
}

void CInPlaceFrame::Place(RECT position)
{
    AdjustWindowRect(&position, kStyle, FALSE);
    SetBounds(position);
}

void CInPlaceFrame::ReportNewSize()
{
    RECT position = ClientRect();
    MapWindowPoints(*this, Parent(), reinterpret_cast<POINT*>(&position), 2);
    m_site->OnPosRectChange(&position);
}

bool CInPlaceFrame::QueryCommand(appfw::CommandState& state)
{
    return CWnd::QueryCommand(state) || m_main.QueryCommand(state);
}

bool CInPlaceFrame::PreTranslateMessage(MSG& message)
{
    if (message.message < WM_KEYFIRST || message.message > WM_KEYLAST || CWnd(message.hwnd).IsOfClass(WC_EDITA))
        return false;
    const HACCEL own = LoadAcceleratorsA(appfw::ThisModule().Holding(RT_ACCELERATOR, IDR_SERVER_IN_PLACE),
                                         MAKEINTRESOURCEA(IDR_SERVER_IN_PLACE));
    return TranslateAcceleratorA(*this, own, &message) || m_main.PreTranslateMessage(message) ||
           OleTranslateAccelerator(m_container.Get(), &m_containerKeys, &message) == S_OK;
}

} // namespace console

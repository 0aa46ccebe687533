#include "platform/appfw/mdi_child.h"

#include "platform/appfw/mdi_frame.h"

#include <algorithm>

namespace appfw {
namespace {

const char* ChildWindowClass()
{
    static const char* const name = [] {
        const WNDCLASSA child{.lpfnWndProc = DefMDIChildProcA,
                              .hInstance = GetModuleHandleA(nullptr),
                              .hCursor = LoadCursorA(nullptr, IDC_ARROW),
                              .lpszClassName = "OrvexDocumentWindow"};
        RegisterClassA(&child);
        return child.lpszClassName;
    }();
    return name;
}

} // namespace

MdiChild::MdiChild()
{
    OnCommand(ID_NEXT_PANE, [this] { ActivateNeighbour(1); });
    OnCommand(ID_PREVIOUS_PANE, [this] { ActivateNeighbour(-1); });
}

MdiChild* MdiChild::Around(HWND window)
{
    for (; window; window = GetAncestor(window, GA_PARENT)) {
        if (auto* child = dynamic_cast<MdiChild*>(FromHandle(window)))
            return child;
    }
    return nullptr;
}

bool MdiChild::Open(MdiFrame& frame, std::shared_ptr<MdiDocument> document, HWND parent)
{
    m_frame = &frame;
    m_document = std::move(document);
    // No place and no size: the parent then cascades it.
    if (!Create({.className = ChildWindowClass(),
                 .style = WS_CHILD | WS_VISIBLE | WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN,
                 .extendedStyle = WS_EX_MDICHILD,
                 .bounds = {CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT},
                 .parent = parent}))
        return false;
    m_client = CreateClient();
    if (!m_client)
        return false;

    CWnd(m_client).SetBounds(ClientRect());
    for (CView* view : OwnViews()) {
        m_activeView = view;
        view->OnInitialUpdate();
    }
    FocusActiveView();
    return true;
}

std::vector<CView*> MdiChild::OwnViews() const
{
    std::vector<CView*> views = m_document->Views();
    std::erase_if(views, [this](CView* view) { return !IsChild(*this, view->Window()); });
    return views;
}

void MdiChild::ActivateNeighbour(int step)
{
    const auto views = OwnViews();
    const int count = views.size();
    m_activeView = views[(std::ranges::find(views, m_activeView) - views.begin() + count + step) % count];
    FocusActiveView();
}

void MdiChild::ShowView(CView& view)
{
    const CWnd desk(GetParent(*this));
    const auto window = reinterpret_cast<WPARAM>(Handle());
    if (IsIconic(*this))
        desk.Send(WM_MDIRESTORE, window);
    desk.Send(WM_MDIACTIVATE, window);
    m_activeView = &view;
    FocusActiveView();
}

void MdiChild::FocusActiveView() const
{
    if (m_activeView && !IsIconic(*this))
        m_activeView->Window().Focus();
}

void MdiChild::CloseOnRequest()
{
    if (m_frame->WindowsOf(*m_document).size() > 1 ? m_document->CommitViews() : m_document->SaveModified())
        m_frame->CloseWindow(*this);
}

bool MdiChild::RunCommand(UINT id)
{
    return (m_activeView && m_activeView->Window().RunCommand(id)) || m_document->RunCommand(id) ||
           CWnd::RunCommand(id);
}

bool MdiChild::QueryCommand(CommandState& state)
{
    return (m_activeView && m_activeView->Window().QueryCommand(state)) || m_document->QueryCommand(state) ||
           CWnd::QueryCommand(state);
}

LRESULT MdiChild::Default(const Message& message)
{
    if (message.id == WM_CLOSE) {
        CloseOnRequest();
        return 0;
    }
    const LRESULT result = CWnd::Default(message);
    if (message.id == WM_SIZE && message.wParam != SIZE_MINIMIZED)
        CWnd(m_client).SetBounds(ClientRect());
    if (message.id == WM_SETFOCUS)
        FocusActiveView();
    return result;
}

} // namespace appfw

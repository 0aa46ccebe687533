// How a window's messages reach its object and that object's handlers.
#include "platform/appfw/window.h"

#include "platform/appfw/guarded.h"
#include "platform/appfw/threads.h"
#include "platform/base/sync.h"

#include <unordered_map>

namespace appfw {
namespace {

struct AttachedWindows {
    base::CriticalSection lock;
    std::unordered_map<HWND, CWnd*> objects;
};

AttachedWindows attached;

const char* PlainWindowClass()
{
    static const char* const name = [] {
        const WNDCLASSA plain{.style = CS_DBLCLKS,
                              .lpfnWndProc = DefWindowProcA,
                              .hInstance = GetModuleHandleA(nullptr),
                              .hCursor = LoadCursorA(nullptr, IDC_ARROW),
                              .hbrBackground = reinterpret_cast<HBRUSH>(COLOR_BTNFACE + 1),
                              .lpszClassName = "OrvexWindow"};
        RegisterClassA(&plain);
        return plain.lpszClassName;
    }();
    return name;
}

WNDPROC ReplaceProcedure(HWND window, WNDPROC procedure)
{
    return reinterpret_cast<WNDPROC>(SetWindowLongPtrA(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(procedure)));
}

/// Such a button reports a click also when it only gets the focus.
bool IsUnmarkedRadio(HWND control)
{
    return SendMessageA(control, WM_GETDLGCODE, 0, 0) & DLGC_RADIOBUTTON &&
           SendMessageA(control, BM_GETCHECK, 0, 0) != BST_CHECKED;
}

HWND SenderOf(const Message& message)
{
    switch (message.id) {
    case WM_COMMAND:
        return reinterpret_cast<HWND>(message.lParam);
    case WM_NOTIFY:
        return message.Record<NMHDR>().hwndFrom;
    case WM_DRAWITEM:
        return message.wParam ? message.Record<DRAWITEMSTRUCT>().hwndItem : nullptr;
    default:
        return nullptr;
    }
}

} // namespace

CWnd::~CWnd()
{
    if (!m_previousProcedure)
        return;
    const HWND window = m_window;
    Detach();
    if (m_ownsWindow)
        DestroyWindow(window);
}

CWnd* CWnd::FromHandle(HWND window)
{
    const std::scoped_lock hold(attached.lock);
    const auto found = attached.objects.find(window);
    return found == attached.objects.end() ? nullptr : found->second;
}

bool CWnd::Create(const WindowPlan& plan)
{
    RegisterCommonControls();
    const HWND window =
        CreateWindowExA(plan.extendedStyle, plan.className ? plan.className : PlainWindowClass(), plan.text.c_str(),
                        plan.style, plan.bounds.left, plan.bounds.top, Width(plan.bounds), Height(plan.bounds),
                        plan.parent, reinterpret_cast<HMENU>(plan.id), GetModuleHandleA(nullptr), nullptr);
    if (!window)
        return false;
    Attach(window);
    OwnWindow();
    if (ReportingFailure(false, [this] { return OnCreate(); }))
        return true;
    Destroy();
    return false;
}

void CWnd::Attach(HWND window)
{
    if (m_previousProcedure)
        Detach();
    if (!window)
        return;
    {
        const std::scoped_lock hold(attached.lock);
        attached.objects[window] = this;
    }
    m_window = window;
    m_ownsWindow = false;
    m_previousProcedure = ReplaceProcedure(window, Procedure);
    OnAttached();
}

void CWnd::Detach()
{
    if (auto* thread = MessageThread::Current(); thread && thread->MainWindow() == m_window)
        thread->SetMainWindow(nullptr);
    ReplaceProcedure(m_window, std::exchange(m_previousProcedure, nullptr));
    const std::scoped_lock hold(attached.lock);
    attached.objects.erase(std::exchange(m_window, nullptr));
}

void CWnd::Destroy()
{
    if (m_window)
        DestroyWindow(m_window);
}

LRESULT CALLBACK CWnd::Procedure(HWND window, UINT id, WPARAM wParam, LPARAM lParam)
{
    CWnd* const object = FromHandle(window);
    if (!object)
        return DefWindowProcA(window, id, wParam, lParam);

    return ReportingFailure(LRESULT{0}, [&] {
        if (id != WM_NCDESTROY)
            return object->Dispatch({id, wParam, lParam});

        const WNDPROC previous = object->m_previousProcedure;
        object->Detach();
        const LRESULT result = CallWindowProcA(previous, window, id, wParam, lParam);
        object->OnDestroyed();
        return result;
    });
}

LRESULT CWnd::Dispatch(const Message& message)
{
    if (message.id == WM_COMMAND && message.lParam && m_noticeLocks > 0)
        return 0;
    if (const Reply reply = ReflectToSender(message))
        return *reply;
    if (const Reply reply = RunHandlers(message))
        return *reply;
    return Default(message);
}

Reply CWnd::RunHandlers(const Message& message)
{
    const HWND window = m_window;
    for (const MessageHandler& handler : m_handlers) {
        if (handler.id != message.id)
            continue;
        if (const Reply reply = handler.call(message))
            return reply;
        // The handler may have destroyed the window, and this object with it.
        if (FromHandle(window) != this)
            return 0;
    }
    return std::nullopt;
}

Reply CWnd::ReflectToSender(const Message& message)
{
    const HWND sender = SenderOf(message);
    CWnd* const control = sender && sender != m_window ? FromHandle(sender) : nullptr;
    return control ? control->RunHandlers({Reflected(message.id), message.wParam, message.lParam}) : std::nullopt;
}

bool CWnd::RunNoticeHandlers(UINT id, UINT code)
{
    const HWND window = m_window;
    bool handled = false;
    for (const NoticeHandler& handler : m_notices) {
        if (handler.id != id || handler.code != code)
            continue;
        handler.call(id);
        handled = true;
        if (FromHandle(window) != this)
            break;
    }
    return handled;
}

LRESULT CWnd::Default(const Message& message)
{
    if (message.id == WM_COMMAND) {
        // A menu item or an accelerator does what a button with its id does.
        const UINT id = LOWORD(message.wParam);
        const UINT code = message.lParam ? HIWORD(message.wParam) : BN_CLICKED;
        if (code == BN_CLICKED && IsUnmarkedRadio(reinterpret_cast<HWND>(message.lParam)))
            return 0;
        if (RunNoticeHandlers(id, code) || (code == BN_CLICKED && RunCommand(id)))
            return 0;
    }
    if (!m_previousProcedure)
        return 0;
    return CallWindowProcA(m_previousProcedure, m_window, message.id, message.wParam, message.lParam);
}

bool CWnd::PreTranslateMessage(MSG& message)
{
    if (message.message != WM_KEYDOWN)
        return false;
    for (const NoticeHandler& handler : m_keys) {
        if (handler.id == message.wParam) {
            handler.call(handler.id);
            return true;
        }
    }
    return false;
}

} // namespace appfw

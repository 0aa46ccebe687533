// A window, and the handlers of its messages.
#pragma once

#include "platform/appfw/command_ids.h"
#include "platform/appfw/command_target.h"
#include "platform/appfw/texts.h"
#include "platform/base/wait_cursor.h"

#include <commctrl.h>

namespace appfw {

struct Message {
    UINT id = 0;
    WPARAM wParam = 0;
    LPARAM lParam = 0;

    /// The position that a mouse message or WM_CONTEXTMENU carries.
    POINT Point() const { return {static_cast<short>(LOWORD(lParam)), static_cast<short>(HIWORD(lParam))}; }
    /// The record at which lParam points.
    template <typename T>
    T& Record() const
    {
        return *reinterpret_cast<T*>(lParam);
    }
};

/// A handler's answer to a message; nothing lets the usual handling go on.
using Reply = std::optional<LRESULT>;

/// A control gets the WM_COMMAND, WM_NOTIFY and WM_DRAWITEM that it sends to its parent back under this id.
constexpr UINT Reflected(UINT message)
{
    return WM_USER + 0x1C00 + message;
}

inline int Width(const RECT& rect)
{
    return rect.right - rect.left;
}

inline int Height(const RECT& rect)
{
    return rect.bottom - rect.top;
}

inline POINT Centre(const RECT& rect)
{
    return {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
}

struct WindowPlan {
    /// Null is a plain window that paints nothing but its background.
    const char* className = nullptr;
    std::string text;
    DWORD style = WS_CHILD | WS_VISIBLE;
    DWORD extendedStyle = 0;
    RECT bounds{};
    HWND parent = nullptr;
    UINT id = 0;
};

/// Made from a handle it only acts on the window. After Create or Attach it also receives the window's messages.
class CWnd : public CommandTarget {
public:
    CWnd() = default;
    explicit CWnd(HWND window) : m_window(window) {}
    ~CWnd() override;

    /// The object that receives a window's messages, if any.
    static CWnd* FromHandle(HWND window);

    /// The window is destroyed with this object at the latest. OnCreate takes the place of WM_CREATE.
    bool Create(const WindowPlan& plan);
    /// Takes over the messages of an existing window of this thread.
    void Attach(HWND window);
    void Destroy();

    HWND Handle() const { return m_window; }
    operator HWND() const { return m_window; }
    bool Exists() const { return m_window && IsWindow(m_window); }
    HWND Parent() const { return GetParent(m_window); }
    UINT Id() const { return GetDlgCtrlID(m_window); }
    bool IsOfClass(std::string_view className) const;

    /// A child by its id: `Item(IDC_NAME).Focus()`, `Item<CComboBox>(IDC_SERVER).Add(name)`.
    template <typename Control = CWnd>
    Control Item(UINT id) const
    {
        return Control(GetDlgItem(m_window, id));
    }

    LRESULT Send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    LRESULT Send(UINT message, WPARAM wParam, const void* record) const;
    bool Post(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;

    std::string GetText() const;
    void SetText(const Text& text) const;
    bool IsEnabled() const { return IsWindowEnabled(m_window); }
    /// A dialog's control that is disabled while it has the focus hands the focus on.
    void Enable(bool enable = true) const;
    /// Whether it has WS_VISIBLE, whatever its parents do.
    bool IsVisible() const { return Style() & WS_VISIBLE; }
    void Show(bool show = true) const;
    bool HasFocus() const { return GetFocus() == m_window; }
    void Focus() const;

    DWORD Style() const { return GetWindowLongA(m_window, GWL_STYLE); }
    void ChangeStyle(DWORD remove, DWORD add) const;
    void ChangeExtendedStyle(DWORD remove, DWORD add) const;
    HFONT Font() const { return reinterpret_cast<HFONT>(Send(WM_GETFONT)); }
    void SetFont(HFONT font) const { Send(WM_SETFONT, reinterpret_cast<WPARAM>(font), TRUE); }
    /// Sets the large and the small icon of a top-level window.
    void SetIcon(UINT id, const Module& module = ThisModule()) const;

    RECT ClientRect() const;
    RECT ScreenRect() const;
    /// In the client coordinates of the parent.
    RECT Bounds() const;
    void SetBounds(const RECT& bounds) const;
    POINT ToScreen(POINT client) const;
    POINT ToClient(POINT screen) const;
    /// Over its owner, or else on the screen.
    void CentreWindow() const;

    void Invalidate(bool erase = true) const { InvalidateRect(m_window, nullptr, erase); }
    void Invalidate(const RECT& area, bool erase = true) const { InvalidateRect(m_window, &area, erase); }
    void PaintNow() const { UpdateWindow(m_window); }

    /// Starts or restarts a timer, whose ticks go to the handler given to OnTick.
    void StartTimer(UINT id, UINT milliseconds) const { SetTimer(m_window, id, milliseconds, nullptr); }
    void StopTimer(UINT id) const { KillTimer(m_window, id); }

    /// handler(const Message&). One that returns nothing only listens, and the usual handling follows; one that
    /// returns a value has answered the message; one that returns a Reply decides each time. The latest comes first.
    template <typename Handler>
    void OnMessage(UINT id, Handler handler)
    {
        m_handlers.push_front({id, [call = Bind<const Message&>(handler)](const Message& message) mutable {
                                   return ReplyOf(call, message);
                               }});
    }

    /// A control's WM_COMMAND notice, such as EN_KILLFOCUS or LBN_DBLCLK. All handlers of a notice run.
    template <typename Handler>
    void OnControl(UINT id, UINT code, Handler handler)
    {
        m_notices.push_front({id, code, Bind<UINT>(handler)});
    }

    template <typename Handler>
    void OnClick(UINT id, Handler handler)
    {
        OnControl(id, BN_CLICKED, handler);
    }

    /// The text of an edit or combo box was edited.
    template <typename Handler>
    void OnChange(UINT id, Handler handler)
    {
        OnControl(id, EN_CHANGE, handler);
        // Lists and buttons mean something else by the same number.
        OnControl(id, CBN_EDITCHANGE, [this, call = Bind<UINT>(handler)](UINT sender) mutable {
            if (Item(sender).IsOfClass(WC_COMBOBOXA))
                call(sender);
        });
    }

    /// The user chose another line of a list box or combo box.
    template <typename Handler>
    void OnSelect(UINT id, Handler handler)
    {
        static_assert(LBN_SELCHANGE == CBN_SELCHANGE);
        OnControl(id, LBN_SELCHANGE, handler);
    }

    /// A child's WM_NOTIFY: `OnNotify<NMLISTVIEW>(IDC_LIST, LVN_ITEMCHANGED, handler)`. Results as for OnMessage.
    template <typename Record = NMHDR, typename Handler>
    void OnNotify(UINT id, UINT code, Handler handler)
    {
        OnRecord<Record>(WM_NOTIFY, id, code, handler);
    }

    /// This control's own WM_NOTIFY, before its parent sees it.
    template <typename Record = NMHDR, typename Handler>
    void OnOwnNotify(UINT code, Handler handler)
    {
        OnRecord<Record>(Reflected(WM_NOTIFY), std::nullopt, code, handler);
    }

    /// This control's own WM_COMMAND notice, before its parent sees it.
    template <typename Handler>
    void OnOwnNotice(UINT code, Handler handler)
    {
        OnMessage(Reflected(WM_COMMAND), [code, call = Bind<UINT>(handler)](const Message& message) mutable {
            if (HIWORD(message.wParam) == code)
                call(LOWORD(message.wParam));
        });
    }

    template <typename Handler>
    void OnTick(UINT timerId, Handler handler)
    {
        OnMessage(WM_TIMER, [timerId, call = Bind<UINT>(handler)](const Message& message) mutable {
            if (message.wParam == timerId)
                call(timerId);
        });
    }

    /// A key pressed in this window or in any of its children, which then do not see it.
    template <typename Handler>
    void OnKey(UINT virtualKey, Handler handler)
    {
        m_keys.push_front({virtualKey, 0, Bind<UINT>(handler)});
    }

    /// Sees the queued messages of this window and of its children first; true swallows one.
    virtual bool PreTranslateMessage(MSG& message);

    /// While one lives, the WM_COMMAND notices of the window's controls reach no handler.
    class NoticeLock {
    public:
        explicit NoticeLock(CWnd& window) : m_locks(window.m_noticeLocks) { ++m_locks; }
        NoticeLock(const NoticeLock&) = delete;
        NoticeLock& operator=(const NoticeLock&) = delete;
        ~NoticeLock() { --m_locks; }

    private:
        int& m_locks;
    };

protected:
    /// The usual handling of a message. A handler that must act after it calls it and returns its result.
    virtual LRESULT Default(const Message& message);
    /// The object has just been given a window, by Create (before OnCreate) or by Attach.
    virtual void OnAttached() {}
    /// False destroys the window again.
    virtual bool OnCreate() { return true; }
    /// The window is gone; the object may be deleted.
    virtual void OnDestroyed() {}
    /// Has an attached window destroyed with this object, like one from Create.
    void OwnWindow() { m_ownsWindow = true; }

private:
    struct MessageHandler {
        UINT id;
        std::function<Reply(const Message&)> call;
    };

    struct NoticeHandler {
        UINT id;
        UINT code;
        std::function<void(UINT)> call;
    };

    template <typename Call, typename Argument>
    static Reply ReplyOf(Call& call, Argument& argument)
    {
        if constexpr (std::is_void_v<decltype(call(argument))>) {
            call(argument);
            return std::nullopt;
        } else {
            return call(argument);
        }
    }

    template <typename Record, typename Handler>
    void OnRecord(UINT messageId, std::optional<UINT> id, UINT code, Handler handler)
    {
        OnMessage(messageId, [id, code, call = Bind<Record&>(handler)](const Message& message) mutable {
            const auto& header = message.Record<NMHDR>();
            const bool matches = header.code == code && (!id || header.idFrom == *id);
            return matches ? ReplyOf(call, message.Record<Record>()) : std::nullopt;
        });
    }

    static LRESULT CALLBACK Procedure(HWND window, UINT id, WPARAM wParam, LPARAM lParam);
    LRESULT Dispatch(const Message& message);
    Reply RunHandlers(const Message& message);
    Reply ReflectToSender(const Message& message);
    bool RunNoticeHandlers(UINT id, UINT code);
    void Detach();

    HWND m_window = nullptr;
    WNDPROC m_previousProcedure = nullptr;
    bool m_ownsWindow = false;
    int m_noticeLocks = 0;
    std::forward_list<MessageHandler> m_handlers;
    std::forward_list<NoticeHandler> m_notices;
    std::forward_list<NoticeHandler> m_keys;
};

/// The framework does this before it makes a window.
void RegisterCommonControls();

using base::WaitCursor;

} // namespace appfw

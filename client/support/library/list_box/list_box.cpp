#include "client/support/library/list_box/list_box.h"

#include "platform/base/guarded.h"
#include "platform/base/library.h"
#include "platform/base/wait_cursor.h"

#include <algorithm>

namespace support {

ListBox::ListBox(HWND window) : m_window(window), m_cache([this](const PageRequest& request) { return Fetch(request); })
{
}

std::optional<LRESULT> ListBox::OnMessage(UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_GETDLGCODE:
        return DLGC_WANTARROWS | DLGC_WANTCHARS;
    case WM_SETFONT:
        m_font = reinterpret_cast<HFONT>(wParam);
        [[fallthrough]];
    case WM_SIZE:
        Measure();
        return 0;
    case WM_PAINT: {
        PAINTSTRUCT paint;
        Paint(BeginPaint(m_window, &paint));
        EndPaint(m_window, &paint);
        return 0;
    }
    case WM_SETFOCUS:
    case WM_KILLFOCUS:
        m_hasFocus = message == WM_SETFOCUS;
        Refresh();
        Notify(m_hasFocus ? DLN_SETFOCUS : DLN_KILLFOCUS);
        return 0;
    default:
        return message >= WM_USER ? OnOwnerMessage(message, wParam, reinterpret_cast<void*>(lParam))
                                  : OnInput(message, wParam, lParam);
    }
}

void ListBox::OnOutOfMemory()
{
    m_cache.Clear();
    Refresh();
    Notify(DLN_ERRSPACE);
}

void ListBox::Notify(int code) const
{
    SendMessageA(GetParent(m_window), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(m_window), code),
                 reinterpret_cast<LPARAM>(m_window));
}

int ListBox::Mode() const
{
    return m_source ? m_source->Mode() : DL_MODE_EMPTY;
}

bool ListBox::MayFetch() const
{
    return m_source && m_active;
}

std::optional<Page> ListBox::Fetch(const PageRequest& request)
{
    const base::WaitCursor waiting;
    Page page;
    m_status = m_source->Fetch(m_scope, request, page);
    m_requestSerial = RequestSerial();
    const bool isEnd = m_status == kNoMoreNames && Mode() != DL_MODE_NAMES;
    m_hasUnreportedFailure = m_status != VEV_OK && !isEnd;
    return m_hasUnreportedFailure ? std::nullopt : std::optional(std::move(page));
}

void ListBox::SwitchMode(int mode)
{
    m_source = Source::OfMode(mode);
    m_cache.Clear();
    m_prefix.clear();
    if (mode == DL_MODE_DATA) {
        // Tried at once, active or not: a service that knows no attributes answers with nothing or not at all.
        ShowLoaded(m_cache.LoadStart());
        if (!CaretEntry())
            SwitchMode(DL_MODE_NAMES);
    } else {
        Refresh();
        Reload();
    }
}

void ListBox::Reload()
{
    if (!m_prefix.empty())
        ForgetPrefix();
    if (!MayFetch())
        return;
    // Should this fail, the names of another category or query must not stay.
    m_cache.Clear();
    ShowLoaded(m_cache.LoadStart());
}

void ListBox::ShowLoaded(std::optional<int> caret)
{
    if (!caret) {
        Refresh();
        return ReportFailure();
    }
    m_top = *caret;
    PlaceCaret(*caret);
    Notify(DLN_CARETCHANGE);
}

void ListBox::MoveCaret(int index)
{
    if (!CaretEntry())
        return;
    ForgetPrefix();
    if (m_requestSerial != RequestSerial())
        m_cache.ForgetCursor();
    const int before = m_caret;
    PlaceCaret(MayFetch() ? m_cache.Reach(index) : std::clamp(index, m_cache.First(), m_cache.End() - 1));
    if (m_caret != before)
        Notify(DLN_CARETCHANGE);
    ReportFailure();
}

void ListBox::MoveToPosition(int position)
{
    if (!MayFetch())
        return;
    ForgetPrefix();
    if (position <= 0)
        ShowLoaded(m_cache.LoadStart());
    else if (position >= kLastScrollPosition)
        ShowLoaded(m_cache.LoadEnd());
    else
        ShowLoaded(m_cache.LoadAtPosition(position));
}

void ListBox::SeekPrefix(std::string prefix)
{
    m_prefix = std::move(prefix);
    Notify(DLN_PREFIXCHANGE);
    if (MayFetch())
        ShowLoaded(m_cache.LoadAtPrefix(m_prefix));
}

void ListBox::ForgetPrefix()
{
    if (!std::exchange(m_prefix, "").empty() || Mode() != DL_MODE_NAMES)
        Notify(DLN_PREFIXCHANGE);
}

/// Scrolls no further than it takes to show the caret and to keep the rows filled.
void ListBox::PlaceCaret(int index)
{
    m_caret = index;
    m_top = std::clamp(m_top, m_caret - WholeRows() + 1, m_caret);
    m_top = std::max(std::min(m_top, m_cache.End() - WholeRows()), m_cache.First());
    Refresh();
}

/// Left until the cache is in order again, because the owner may ask about it.
void ListBox::ReportFailure()
{
    if (!std::exchange(m_hasUnreportedFailure, false))
        return;
    if (Mode() == DL_MODE_INDEX && m_status == VEV_DVDA_NOT_INDEXED)
        MessageBoxA(m_window, "1956 ERROR", "dvdalist getindex", MB_OK);
    Notify(DLN_FAILED);
}

void RegisterListBox()
{
    const WNDCLASSA windowClass{.style = CS_GLOBALCLASS | CS_DBLCLKS,
                                .lpfnWndProc = DVDAListBox_WndProc,
                                .cbWndExtra = sizeof(ListBox*),
                                .hInstance = base::ThisModule(),
                                .hCursor = LoadCursorA(nullptr, IDC_ARROW),
                                .hbrBackground = reinterpret_cast<HBRUSH>(COLOR_WINDOW + 1),
                                .lpszClassName = VEV_DVDA_LIST_CLASS};
    RegisterClassA(&windowClass);
}

} // namespace support

LRESULT CALLBACK DVDAListBox_WndProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    using support::ListBox;
    auto* list = reinterpret_cast<ListBox*>(GetWindowLongPtrA(window, 0));
    if (message == WM_CREATE) {
        list = base::Guarded<ListBox*>(nullptr, [&] { return std::make_unique<ListBox>(window).release(); });
        if (!list)
            return -1;
        SetWindowLongPtrA(window, 0, reinterpret_cast<LONG_PTR>(list));
    } else if (message == WM_NCDESTROY) {
        SetWindowLongPtrA(window, 0, 0);
        const std::unique_ptr<ListBox> owned(std::exchange(list, nullptr));
    }

    try {
        const auto answer = list ? list->OnMessage(message, wParam, lParam) : std::nullopt;
        return answer ? *answer : DefWindowProcA(window, message, wParam, lParam);
    } catch (const std::exception&) {
        list->OnOutOfMemory();
        return 0;
    }
}

/*
 * Keeps a list box and a vector of records in step: a line's number is also its index in the
 * vector. This holds because the box is not sorted and Append, Delete and Clear change both sides.
 * FitExtent has to follow such changes, since the widest text may have come or gone.
 * CopyToClipboard needs no list and works on the records it is given.
 */
#include "client/programs/messages/message_list.h"

#include "client/programs/messages/resources/resource_ids.h"
#include "platform/base/handle.h"
#include "platform/base/scope_exit.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstring>

namespace messages {

bool MessageList::Create(HWND parent, HFONT font)
{
    // Without LBS_NOTIFY the parent would not hear of double clicks, and LBS_SORT would break the
    // match between lines and records.
    constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_BORDER | WS_HSCROLL | WS_VSCROLL | LBS_NOTIFY |
                             LBS_NOINTEGRALHEIGHT | LBS_EXTENDEDSEL;
    m_entries.reserve(kCapacity);
    m_window = CreateWindowA("LISTBOX", "", kStyle, 0, 0, 0, 0, parent, reinterpret_cast<HMENU>(IDC_MESSAGES), nullptr,
                             nullptr);
    Send(WM_SETFONT, reinterpret_cast<WPARAM>(font));
    return m_window;
}

std::vector<VEV_NETMSG_BODY> MessageList::Selection() const
{
    std::vector<VEV_NETMSG_BODY> selection;
    for (size_t index = 0; index < Count(); ++index) {
        if (Send(LB_GETSEL, index) > 0)
            selection.push_back(m_entries[index].message);
    }
    return selection;
}

bool MessageList::Append(VEV_NETMSG_BODY message)
{
    const std::string_view text = base::TextIn(std::span(message.text).first<sizeof message.text - 1>());
    // For "Hello" and two blanks the last other character is at 4, so the end goes to 5. A text of
    // blanks alone gives npos, and npos + 1 is 0, which leaves it empty. Leaving out the last byte
    // above keeps the index inside the array.
    message.text[text.find_last_not_of(' ') + 1] = '\0';

    if (Count() == kCapacity)
        Delete(0);
    // A negative result is an error; the record is then not stored, so both sides still agree.
    const bool added = Send(LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(message.text)) >= 0;
    if (added)
        m_entries.push_back({message, WidthOf(message.text)});
    FitExtent();
    return added;
}

void MessageList::DeleteSelection()
{
    Send(WM_SETREDRAW, FALSE);
    // Runs backwards because a deletion moves only the later lines, which have been checked
    // already.
    for (size_t index = Count(); index-- > 0;) {
        if (Send(LB_GETSEL, index) > 0)
            Delete(index);
    }
    Send(WM_SETREDRAW, TRUE);
    FitExtent();
    InvalidateRect(m_window, nullptr, TRUE);
}

void MessageList::Clear()
{
    Send(LB_RESETCONTENT);
    m_entries.clear();
    FitExtent();
}

LRESULT MessageList::Send(UINT message, WPARAM wParam, LPARAM lParam) const
{
    return SendMessageA(m_window, message, wParam, lParam);
}

int MessageList::WidthOf(const char* text) const
{
    const HDC context = GetDC(m_window);
    // Without the list's own font the width would be measured in the context's default font.
    const HGDIOBJ formerFont = SelectObject(context, reinterpret_cast<HFONT>(Send(WM_GETFONT)));
    SIZE size{};
    GetTextExtentPoint32A(context, text, std::strlen(text), &size);
    SelectObject(context, formerFont);
    ReleaseDC(m_window, context);
    return size.cx;
}

void MessageList::Delete(size_t index)
{
    Send(LB_DELETESTRING, index);
    m_entries.erase(m_entries.begin() + index);
}

void MessageList::FitExtent() const
{
    // The empty list is handled apart because max needs at least one element.
    Send(LB_SETHORIZONTALEXTENT, m_entries.empty() ? 0 : std::ranges::max(m_entries, {}, &Entry::width).width);
}

bool CopyToClipboard(HWND owner, std::span<const VEV_NETMSG_BODY> messages)
{
    std::string lines;
    for (const VEV_NETMSG_BODY& message : messages)
        lines.append(message.text).append("\r\n");

    // The clipboard requires movable memory, and the extra byte holds the terminator that CF_TEXT
    // needs.
    base::GlobalMemory block(GlobalAlloc(GMEM_MOVEABLE, lines.size() + 1));
    void* bytes = block ? GlobalLock(block.Get()) : nullptr;
    if (!bytes)
        return false;
    std::memcpy(bytes, lines.c_str(), lines.size() + 1);
    GlobalUnlock(block.Get());

    if (!OpenClipboard(owner))
        return false;
    const base::ScopeExit close(CloseClipboard);
    if (!EmptyClipboard() || !SetClipboardData(CF_TEXT, block.Get()))
        return false;
    // After success the system owns the memory, so it must not be freed here; on the earlier
    // returns the block still frees it.
    block.Release();
    return true;
}

} // namespace messages

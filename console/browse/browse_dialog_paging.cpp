// How the browse dialog moves through a search's result.
#include "console/browse/browse_dialog.h"

#include <algorithm>

namespace browse {
namespace {

constexpr int kLastLine = -1;
constexpr int kBottom = 100;
/// A line moves the scroll box by this fraction of the page.
constexpr int kStepsPerPage = 5;

constexpr UINT kTypingTimer = 1;
constexpr UINT kTypingPause = 300;

// Answers to WM_VKEYTOITEM and WM_CHARTOITEM
constexpr LRESULT kKeyHandled = -2;
constexpr LRESULT kKeyLeftToList = -1;

std::optional<UINT> ScrollActionOf(UINT key)
{
    switch (key) {
    case VK_PRIOR:
        return SB_PAGEUP;
    case VK_NEXT:
        return SB_PAGEDOWN;
    case VK_END:
        return SB_BOTTOM;
    case VK_HOME:
        return SB_TOP;
    case VK_UP:
        return SB_LINEUP;
    case VK_DOWN:
        return SB_LINEDOWN;
    default:
        return std::nullopt;
    }
}

} // namespace

CSearchEdit::CSearchEdit(CResultListBox& results)
{
    // The key that chose a line of "Look in" is released here, because the focus has moved on meanwhile.
    OnMessage(WM_SETFOCUS, [this] { m_keyPressed = false; });
    OnMessage(WM_KEYDOWN, [this](const appfw::Message& message) {
        const bool isRepeated = HIWORD(message.lParam) & KF_REPEAT;
        m_keyPressed |= !isRepeated;
    });
    OnMessage(WM_KEYUP, [this, &results](const appfw::Message& message) {
        if (const auto action = ScrollActionOf(message.wParam); action && m_keyPressed)
            results.Send(WM_VSCROLL, *action);
    });
}

void CBrowseDlg::BindPaging()
{
    // While the service is silent, each request takes a minute.
    OnChange(IDC_SEARCH_FOR, [this] {
        m_typing = true;
        StartTimer(kTypingTimer, kTypingPause);
    });
    OnTick(kTypingTimer, &CBrowseDlg::CatchUpWithTyping);
    OnMessage(WM_VKEYTOITEM, [this](const appfw::Message& message) {
        const UINT key = LOWORD(message.wParam);
        if (key == VK_SPACE) {
            // Not every version of the list tells of a line that Space has selected.
            const int line = m_results.Caret();
            m_results.SetSelected(line, !m_results.IsSelected(line));
            TrackSelection();
            return kKeyHandled;
        }
        const auto action = ScrollActionOf(key);
        if (action)
            Scroll(*action);
        return action || key == VK_LEFT || key == VK_RIGHT ? kKeyHandled : kKeyLeftToList;
    });
    // A dialog's usual answer sends the list to its first line.
    OnMessage(WM_CHARTOITEM, [] { return kKeyLeftToList; });
}

VEV_STATUS CBrowseDlg::FetchPage(const DvdaSearch::Request& request)
{
    if (request.op != VEV_DVDA_PAGE_AT_PREFIX) {
        const NoticeLock suppressPositioning(*this);
        m_searchFor.SetText("");
        ForgetTyping();
    }
    const VEV_STATUS status = m_search.Fetch(request, CurrentCategory().code, m_filter);
    if (status == VEV_OK)
        FillResults();
    return status;
}

void CBrowseDlg::FillResults()
{
    m_results.Clear();
    SetItemText(IDC_DESCRIPTION, "");
    for (const DvdaSearch::Record& record : m_search.Records()) {
        const int line = m_results.Add(record.label);
        if (m_names && std::ranges::count(*m_names, record.name))
            m_results.SetSelected(line);
    }
}

/// Makes a line the current one, and puts the scroll box at a percentage.
void CBrowseDlg::ShowPosition(int position, int line)
{
    const int count = std::ssize(m_search.Records());
    if (count == 0)
        return;
    if (line == kLastLine || line >= count)
        line = count - 1;
    SetItemText(IDC_DESCRIPTION, m_search.Records()[line].description);
    if (!m_names) {
        for (int other = 0; other < count; ++other)
            m_results.SetSelected(other, other == line);
    }
    m_results.SetCaret(line);

    const SCROLLINFO bar{.cbSize = sizeof bar,
                         .fMask = SIF_RANGE | SIF_PAGE | SIF_POS | SIF_DISABLENOSCROLL,
                         .nMax = kBottom,
                         .nPage = static_cast<UINT>(std::max(m_search.EndPosition() - m_search.StartPosition(), 1)),
                         .nPos = position};
    SetScrollInfo(m_results, SB_VERT, &bar, TRUE);
}

void CBrowseDlg::Scroll(UINT action, int thumb)
{
    if (CatchUpWithTyping())
        return;
    switch (action) {
    case SB_LINEUP:
        return LineUp(m_results.Caret());
    case SB_LINEDOWN:
        return LineDown(m_results.Caret());
    case SB_PAGEUP:
        return PageUp(m_results.Caret());
    case SB_PAGEDOWN:
        return PageDown(m_results.Caret());
    case SB_THUMBPOSITION:
        return ThumbTo(thumb);
    case SB_TOP:
        return GoFirst();
    case SB_BOTTOM:
        return GoLast();
    }
}

void CBrowseDlg::GoFirst()
{
    if (FetchPage({VEV_DVDA_FIRST_PAGE}) == VEV_OK)
        ShowPosition(0, 0);
}

void CBrowseDlg::GoLast()
{
    if (FetchPage({VEV_DVDA_LAST_PAGE}) == VEV_OK)
        ShowPosition(kBottom, kLastLine);
}

void CBrowseDlg::PageDown(int line, uint16_t position)
{
    if (FetchPage({VEV_DVDA_NEXT_PAGE, position}))
        return;
    // What is shown if the last page cannot be had must still have a current line.
    ShowPosition(m_search.EndPosition(), line);
    if (!m_search.IsPageFull())
        GoLast();
}

void CBrowseDlg::PageUp(int line, uint16_t position)
{
    if (FetchPage({VEV_DVDA_PREVIOUS_PAGE, position}))
        return;
    ShowPosition(m_search.StartPosition(), line);
    if (!m_search.IsPageFull())
        GoFirst();
}

void CBrowseDlg::LineDown(int line)
{
    if (line + 1 < m_results.Count())
        MoveWithinPage(line + 1);
    else
        PageDown(0);
}

void CBrowseDlg::LineUp(int line)
{
    if (line > 0)
        MoveWithinPage(line - 1);
    else
        PageUp(kLastLine);
}

void CBrowseDlg::MoveWithinPage(int line)
{
    const int span = m_search.EndPosition() - m_search.StartPosition();
    ShowPosition(m_search.StartPosition() + line * span / kStepsPerPage, line);
}

void CBrowseDlg::ThumbTo(int position)
{
    const int line = m_results.Caret();
    if (m_search.StartPosition() < position) {
        PageDown(line, position);
        ShowPosition(m_search.EndPosition(), line);
    } else {
        PageUp(line, position);
        ShowPosition(m_search.StartPosition(), line);
    }
}

/// Looks up the text that was typed last, unless that has been done.
VEV_STATUS CBrowseDlg::CatchUpWithTyping()
{
    if (!m_typing)
        return VEV_OK;
    StopTimer(kTypingTimer);
    const VEV_STATUS status = PositionAtText();
    // After a failure the list still shows other names, so the text has to be looked up again before one is taken.
    m_typing = status != VEV_OK;
    return status;
}

void CBrowseDlg::ForgetTyping()
{
    m_typing = false;
    StopTimer(kTypingTimer);
}

/// What is typed up to the last "*" selects names, and the rest positions among them.
VEV_STATUS CBrowseDlg::PositionAtText()
{
    std::string text = m_searchFor.GetText();
    if (const size_t star = text.rfind('*'); star != text.npos) {
        m_filter.namePattern = text.substr(0, star + 1);
        text.erase(0, star + 1);
    }
    const VEV_STATUS status = FetchPage({.op = VEV_DVDA_PAGE_AT_PREFIX, .prefix = text});
    if (status == VEV_OK)
        ShowPosition(m_search.StartPosition(), 0);
    return status;
}

} // namespace browse

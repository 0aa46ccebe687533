// The list box's size and looks.
#include "client/support/library/dialog_height.h"
#include "client/support/library/list_box/list_box.h"

#include <algorithm>
#include <utility>

namespace support {
namespace {

/// Which kind of control asks for the brush; the standard ones end at 6.
constexpr WORD kControlColorKind = 7;
// Space in pixels left of the text; the highlight and the focus rectangle still span the whole
// row.
constexpr int kTextIndent = 2;

int CharacterHeight(HWND window, HFONT font)
{
    const HDC dc = GetDC(window);
    const HGDIOBJ before = SelectObject(dc, font ? font : GetStockObject(SYSTEM_FONT));
    TEXTMETRICA metrics{};
    GetTextMetricsA(dc, &metrics);
    SelectObject(dc, before);
    ReleaseDC(window, dc);
    // WholeRows() and Measure() divide by this height, so it must not be 0, as it would be if the
    // metrics could not be read.
    return std::max<int>(metrics.tmHeight, 1);
}

HBRUSH BackgroundFromParent(HWND window, HDC dc)
{
    SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
    // The parent may set its own text colour in dc while it answers, so the default has to go in
    // first. An answer of 0 falls back to the system's window brush.
    const LRESULT brush = SendMessageA(GetParent(window), kControlColorMessage, reinterpret_cast<WPARAM>(dc),
                                       MAKELPARAM(reinterpret_cast<ULONG_PTR>(window), kControlColorKind));
    return brush ? reinterpret_cast<HBRUSH>(brush) : GetSysColorBrush(COLOR_WINDOW);
}

} // namespace

RECT ListBox::Client() const
{
    RECT client{};
    GetClientRect(m_window, &client);
    return client;
}

int ListBox::WholeRows() const
{
    return std::max<int>(Client().bottom / m_rowHeight, 1);
}

void ListBox::Measure()
{
    m_rowHeight = CharacterHeight(m_window, m_font);
    // A client area 100 high with rows of 16 holds 6 whole rows, so the window loses the excess 4.
    // An area lower than one row gives a negative excess and keeps its height.
    const int excess = Client().bottom - WholeRows() * m_rowHeight;
    if (excess > 0 && !(GetWindowLongA(m_window, GWL_STYLE) & DLS_NOINTEGRALHEIGHT))
        SetHeight(m_window, HeightOf(m_window) - excess);

    // Rounded up, so that a row cut off at the bottom is painted too: 100 high with rows of 16
    // gives 7 when the style forbids the shrinking above.
    const int rows = (Client().bottom + m_rowHeight - 1) / m_rowHeight;
    InvalidateRect(m_window, nullptr, FALSE);
    if (std::exchange(m_rows, rows) != rows) {
        m_cache.SetRows(rows);
        Reload();
    }
}

void ListBox::Paint(HDC dc) const
{
    const int saved = SaveDC(dc);
    const HBRUSH background = BackgroundFromParent(m_window, dc);
    if (m_font)
        SelectObject(dc, m_font);
    SetBkMode(dc, TRANSPARENT);
    const RECT client = Client();
    for (int i = 0; i < m_rows; ++i) {
        const RECT row{0, i * m_rowHeight, client.right, (i + 1) * m_rowHeight};
        // Rows without an entry are filled as well, which clears what an earlier, longer page left
        // there.
        FillRect(dc, &row, background);
        PaintRow(dc, m_top + i, row);
    }
    RestoreDC(dc, saved);
}

void ListBox::PaintRow(HDC dc, int index, const RECT& row) const
{
    const Entry* entry = m_cache.Find(index);
    if (!entry)
        return;
    const COLORREF textColor = GetTextColor(dc);
    // With multiple choice the highlight goes by name and can be on several rows; otherwise the
    // caret row is the chosen one.
    if (IsMultiple() ? IsChosen(entry->name) : index == m_caret) {
        FillRect(dc, &row, GetSysColorBrush(COLOR_HIGHLIGHT));
        SetTextColor(dc, GetSysColor(COLOR_HIGHLIGHTTEXT));
    }
    RECT text = row;
    text.left += kTextIndent;
    DrawTextA(dc, entry->name.c_str(), -1, &text, DT_SINGLELINE | DT_NOPREFIX);
    SetTextColor(dc, textColor);
    if (index == m_caret && m_hasFocus)
        DrawFocusRect(dc, &row);
}

void ListBox::Refresh() const
{
    const Entry* caret = CaretEntry();
    // A last row that is only partly visible does not count as fitting, so the bar stays for it.
    const bool allFit = m_cache.IsWholeResult() && m_cache.End() - m_cache.First() <= WholeRows();
    if (!allFit) {
        SetScrollRange(m_window, SB_VERT, 0, kLastScrollPosition, FALSE);
        SetScrollPos(m_window, SB_VERT, caret ? caret->position : 0, TRUE);
    }
    ShowScrollBar(m_window, SB_VERT, !allFit);
    InvalidateRect(m_window, nullptr, FALSE);
}

} // namespace support

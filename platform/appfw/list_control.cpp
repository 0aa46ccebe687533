#include "platform/appfw/list_control.h"

#include "platform/appfw/graphics.h"
#include "platform/appfw/guarded.h"

#include <algorithm>

namespace appfw {
namespace {

constexpr int kHeadingMargin = 15;
constexpr size_t kUsualCellSize = 256;

using Comparison = std::function<int(LPARAM, LPARAM)>;

int CALLBACK CompareRows(LPARAM left, LPARAM right, LPARAM comparison)
{
    return ReportingFailure(0, [&] { return (*reinterpret_cast<const Comparison*>(comparison))(left, right); });
}

} // namespace

void CListCtrl::AddColumn(const Text& heading, int characters, int format) const
{
    const ClientCanvas canvas(*this);
    const LVCOLUMNA column{
        .mask = LVCF_TEXT | LVCF_WIDTH | LVCF_FMT,
        .fmt = format,
        .cx = std::max(characters * canvas.Metrics().tmAveCharWidth, canvas.Measure(heading.str()).cx + kHeadingMargin),
        .pszText = const_cast<char*>(heading.c_str())};
    Send(LVM_INSERTCOLUMNA, ColumnCount(), &column);
}

int CListCtrl::ColumnCount() const
{
    LVCOLUMNA column{.mask = LVCF_WIDTH};
    int count = 0;
    while (Send(LVM_GETCOLUMNA, count, &column))
        ++count;
    return count;
}

void CListCtrl::SetImages(HIMAGELIST images, int kind) const
{
    ChangeStyle(0, LVS_SHAREIMAGELISTS);
    Send(LVM_SETIMAGELIST, kind, images);
}

void CListCtrl::SetMode(DWORD mode) const
{
    ChangeStyle(LVS_TYPEMASK, mode);
    Invalidate();
}

int CListCtrl::AddRow(const std::vector<std::string>& cells, LPARAM data, int image) const
{
    return InsertRow(Count(), cells, data, image);
}

int CListCtrl::InsertRow(int row, const std::vector<std::string>& cells, LPARAM data, int image) const
{
    const LVITEMA item{.mask = LVIF_TEXT | LVIF_PARAM | LVIF_IMAGE,
                       .iItem = row,
                       .pszText = const_cast<char*>(cells.empty() ? "" : cells.front().c_str()),
                       .iImage = image,
                       .lParam = data};
    row = Send(LVM_INSERTITEMA, 0, &item);
    for (size_t column = 1; row >= 0 && column < cells.size(); ++column)
        SetCell(row, column, cells[column]);
    return row;
}

std::string CListCtrl::Cell(int row, int column) const
{
    // The control does not tell a text's length, only that it filled the buffer.
    for (std::string text(kUsualCellSize, '\0');; text.resize(text.size() * 2)) {
        LVITEMA item{.iSubItem = column, .pszText = text.data(), .cchTextMax = static_cast<int>(text.size())};
        const size_t length = Send(LVM_GETITEMTEXTA, row, &item);
        if (length + 1 < text.size())
            return text.substr(0, length);
    }
}

void CListCtrl::SetCell(int row, int column, const std::string& text) const
{
    const LVITEMA item{.iSubItem = column, .pszText = const_cast<char*>(text.c_str())};
    Send(LVM_SETITEMTEXTA, row, &item);
}

LPARAM CListCtrl::Data(int row) const
{
    LVITEMA item{.mask = LVIF_PARAM, .iItem = row};
    return Send(LVM_GETITEMA, 0, &item) ? item.lParam : 0;
}

int CListCtrl::Find(const std::string& text) const
{
    const LVFINDINFOA wanted{.flags = LVFI_STRING, .psz = text.c_str()};
    return Send(LVM_FINDITEMA, -1, &wanted);
}

int CListCtrl::FindData(LPARAM data) const
{
    const LVFINDINFOA wanted{.flags = LVFI_PARAM, .lParam = data};
    return Send(LVM_FINDITEMA, -1, &wanted);
}

std::vector<int> CListCtrl::SelectedRows() const
{
    std::vector<int> rows;
    for (int row = -1, left = Send(LVM_GETSELECTEDCOUNT); left > 0; --left)
        rows.push_back(row = Send(LVM_GETNEXTITEM, row, LVNI_SELECTED));
    return rows;
}

void CListCtrl::Select(int row) const
{
    SetState(-1, 0, LVIS_SELECTED);
    if (row < 0)
        return;
    SetState(row, LVIS_SELECTED | LVIS_FOCUSED, LVIS_SELECTED | LVIS_FOCUSED);
    EnsureVisible(row);
}

void CListCtrl::SetState(int row, UINT state, UINT mask) const
{
    const LVITEMA item{.state = state, .stateMask = mask};
    Send(LVM_SETITEMSTATE, row, &item);
}

int CListCtrl::HitTest(POINT point) const
{
    LVHITTESTINFO hit{.pt = point};
    const int row = Send(LVM_HITTEST, 0, &hit);
    return hit.flags & LVHT_ONITEM ? row : -1;
}

std::optional<RECT> CListCtrl::RowRect(int row, int part) const
{
    RECT rect{.left = part};
    return Send(LVM_GETITEMRECT, row, &rect) ? std::optional(rect) : std::nullopt;
}

void CListCtrl::Sort(const Comparison& compare) const
{
    Send(LVM_SORTITEMS, reinterpret_cast<WPARAM>(&compare), reinterpret_cast<LPARAM>(CompareRows));
}

} // namespace appfw

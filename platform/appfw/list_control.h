// The list view control. Rows and columns count from 0, and -1 is none.
#pragma once

#include "platform/appfw/window.h"

#include <vector>

namespace appfw {

class CListCtrl : public CWnd {
public:
    using CWnd::CWnd;

    /// Appends a column whose width is given in average characters of the list's font; 0 fits the heading.
    void AddColumn(const Text& heading, int characters = 0, int format = LVCFMT_LEFT) const;
    int ColumnCount() const;
    int ColumnWidth(int column) const { return Send(LVM_GETCOLUMNWIDTH, column); }
    void SetColumnWidth(int column, int pixels) const { Send(LVM_SETCOLUMNWIDTH, column, pixels); }
    /// Lets the last column take the width that is left.
    void StretchLastColumn() const { SetColumnWidth(ColumnCount() - 1, LVSCW_AUTOSIZE_USEHEADER); }
    void SelectWholeRows() const { Send(LVM_SETEXTENDEDLISTVIEWSTYLE, LVS_EX_FULLROWSELECT, LVS_EX_FULLROWSELECT); }
    /// `kind` is LVSIL_SMALL or LVSIL_NORMAL. The images stay the caller's.
    void SetImages(HIMAGELIST images, int kind = LVSIL_SMALL) const;

    /// LVS_ICON, LVS_SMALLICON, LVS_LIST or LVS_REPORT.
    DWORD Mode() const { return Style() & LVS_TYPEMASK; }
    void SetMode(DWORD mode) const;
    void LineUpIcons() const { Send(LVM_ARRANGE, LVA_DEFAULT); }

    int Count() const { return Send(LVM_GETITEMCOUNT); }
    /// One text for each column. Returns the new row.
    int AddRow(const std::vector<std::string>& cells, LPARAM data = 0, int image = I_IMAGENONE) const;
    int InsertRow(int row, const std::vector<std::string>& cells, LPARAM data = 0, int image = I_IMAGENONE) const;
    bool RemoveRow(int row) const { return Send(LVM_DELETEITEM, row); }
    void Clear() const { Send(LVM_DELETEALLITEMS); }

    std::string Cell(int row, int column = 0) const;
    void SetCell(int row, int column, const std::string& text) const;
    /// 0 for a row that does not exist.
    LPARAM Data(int row) const;
    template <typename T>
    T* Object(int row) const
    {
        return reinterpret_cast<T*>(Data(row));
    }
    /// The row whose first cell is this text, whatever its case.
    int Find(const std::string& text) const;
    int FindData(LPARAM data) const;

    int FocusedRow() const { return Send(LVM_GETNEXTITEM, -1, LVNI_FOCUSED); }
    int SelectedRow() const { return Send(LVM_GETNEXTITEM, -1, LVNI_SELECTED); }
    std::vector<int> SelectedRows() const;
    /// Makes it the only selected row, focuses it and scrolls to it.
    void Select(int row) const;
    /// Sets the LVIS_ bits of `mask`; row -1 is every row.
    void SetState(int row, UINT state, UINT mask) const;
    void EnsureVisible(int row) const { Send(LVM_ENSUREVISIBLE, row); }

    /// The row at a point in client coordinates.
    int HitTest(POINT point) const;
    std::optional<RECT> RowRect(int row, int part = LVIR_LABEL) const;

    /// `compare` gets the data of two rows and answers like strcmp.
    void Sort(const std::function<int(LPARAM, LPARAM)>& compare) const;
};

} // namespace appfw

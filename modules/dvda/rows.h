// What the list views of the pages and dialogs have in common.
#pragma once

#include "modules/dvda/formats/stored_texts.h"
#include "platform/appfw/list_control.h"

namespace dvda {

using Cells = std::vector<std::string>;

struct Column {
    UINT heading;
    /// Of the width, in relation to those of the other columns.
    int share = 1;
};

void SetColumns(const appfw::CListCtrl& list, std::initializer_list<Column> columns);

inline Cells CellsOf(const std::string& name)
{
    return {name};
}

Cells CellsOf(const CDvdaPatternEntry& entry);
Cells CellsOf(const Source& source);
/// What a row of three cells says.
Source SourceIn(const appfw::CListCtrl& list, int row);

template <typename Entry>
void ShowRows(const appfw::CListCtrl& list, const std::vector<Entry>& entries)
{
    list.Clear();
    for (const Entry& entry : entries)
        list.AddRow(CellsOf(entry));
}

/// The first cell of each row.
std::vector<std::string> NamesIn(const appfw::CListCtrl& list);
/// Selects a row, or none when the list has become too short.
void SelectIfPresent(const appfw::CListCtrl& list, int row);

std::string OnOrOff(bool on);
UINT TextOf(NameClass nameClass);

/// Calls `handler(bool selected)` when a row gains or loses the selection, by mouse, by keyboard or by the program.
void OnSelection(appfw::CWnd& dialog, UINT list, std::function<void(bool)> handler);

} // namespace dvda

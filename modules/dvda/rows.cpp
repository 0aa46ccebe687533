/*
 * Turns entries into the cells of list views and back again. Headings, widths, selection and the
 * texts for on and off are handled here too, so that lists look and behave alike. CellsOf and
 * SourceIn mirror each other and must agree on the order of the columns.
 */
#include "modules/dvda/rows.h"

#include "modules/dvda/resource.h"

namespace dvda {

void SetColumns(const appfw::CListCtrl& list, std::initializer_list<Column> columns)
{
    // Leaving room for the one scroll bar keeps the other away.
    const int width = appfw::Width(list.ClientRect()) - GetSystemMetrics(SM_CXVSCROLL);
    int shares = 0;
    for (const Column& column : columns)
        shares += column.share;
    for (int index = 0; const Column& column : columns) {
        list.AddColumn(column.heading);
        // Multiplies before it divides, to lose little to rounding. With a width of 300 and shares
        // of 2 and 1, the columns get 200 and 100. Rounding down keeps the sum within the width.
        list.SetColumnWidth(index++, width * column.share / shares);
    }
    list.SelectWholeRows();
}

Cells CellsOf(const CDvdaPatternEntry& entry)
{
    return {KeywordOf(entry.nameClass), entry.text};
}

Cells CellsOf(const Source& source)
{
    return {source.name, OnOrOff(source.kinds.names), OnOrOff(source.kinds.inclusions)};
}

Source SourceIn(const appfw::CListCtrl& list, int row)
{
    // The cells hold text from the resources, so they are compared with that same text and not
    // with a fixed word. Anything else in a cell reads as off.
    const std::string on = OnOrOff(true);
    return {list.Cell(row), {.names = list.Cell(row, 1) == on, .inclusions = list.Cell(row, 2) == on}};
}

std::vector<std::string> NamesIn(const appfw::CListCtrl& list)
{
    std::vector<std::string> names(list.Count());
    for (size_t row = 0; row < names.size(); ++row)
        names[row] = list.Cell(row);
    return names;
}

void SelectIfPresent(const appfw::CListCtrl& list, int row)
{
    // A row of -1 takes the selection away. In a list of three, row 2 is selected and row 3 gives
    // none.
    list.Select(row < list.Count() ? row : -1);
}

std::string OnOrOff(bool on)
{
    return appfw::LoadText(on ? IDS_ON : IDS_OFF);
}

UINT TextOf(NameClass nameClass)
{
    // Indexed by the value of the class, so the order must be that of NameClass, and a new class
    // needs its text here.
    constexpr UINT kTexts[] = {IDS_USERS, IDS_LISTS, IDS_PRINT, IDS_FILES, IDS_OTHER, IDS_NICKS, IDS_ALL};
    return kTexts[static_cast<size_t>(nameClass)];
}

void OnSelection(appfw::CWnd& dialog, UINT list, std::function<void(bool)> handler)
{
    dialog.OnNotify<NMLISTVIEW>(list, LVN_ITEMCHANGED, [handler](const NMLISTVIEW& change) {
        // The notification comes for other state changes too, such as the focus. The exclusive or
        // leaves only the bits that differ, so a row that gains just the focus calls nothing,
        // while one that goes from unselected to selected calls handler(true).
        if ((change.uOldState ^ change.uNewState) & LVIS_SELECTED)
            handler(change.uNewState & LVIS_SELECTED);
    });
}

} // namespace dvda

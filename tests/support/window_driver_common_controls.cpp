// List views, tree views, tabs, toolbars and status bars.
#include "tests/support/window_driver.h"

#include "tests/support/window_access.h"

#include <commctrl.h>

#include <algorithm>

namespace test {
namespace {

std::string CellText(const RemoteMemory& list, int row, int column)
{
    LVITEMA item{.iSubItem = column, .pszText = list.TextAddress(), .cchTextMax = RemoteMemory::kTextSize};
    return list.Send(LVM_GETITEMTEXTA, row, item) ? list.Text() : "";
}

void SetRowState(const RemoteMemory& list, int row, UINT state)
{
    LVITEMA item{.state = state, .stateMask = LVIS_SELECTED | LVIS_FOCUSED};
    list.Send(LVM_SETITEMSTATE, row, item);
}

HTREEITEM Related(HWND tree, HTREEITEM node, UINT relation)
{
    return reinterpret_cast<HTREEITEM>(SendMessageA(tree, TVM_GETNEXTITEM, relation, reinterpret_cast<LPARAM>(node)));
}

std::vector<HTREEITEM> NodesUnder(HWND tree, HTREEITEM parent)
{
    std::vector<HTREEITEM> nodes;
    for (auto node = Related(tree, parent, parent ? TVGN_CHILD : TVGN_ROOT); node;
         node = Related(tree, node, TVGN_NEXT))
        nodes.push_back(node);
    return nodes;
}

Texts Labels(HWND tree, const std::vector<HTREEITEM>& nodes)
{
    const RemoteMemory memory(tree);
    Texts labels;
    for (const HTREEITEM node : nodes) {
        TVITEMA item{
            .mask = TVIF_TEXT, .hItem = node, .pszText = memory.TextAddress(), .cchTextMax = RemoteMemory::kTextSize};
        labels.push_back(memory.Send(TVM_GETITEMA, 0, item) ? memory.Text() : "");
    }
    return labels;
}

/// With `expand`, opens each node on the way, for trees that fill a node when it is opened.
HTREEITEM AwaitNode(HWND tree, const Texts& path, bool expand)
{
    HTREEITEM node = nullptr;
    for (const std::string& label : path) {
        if (node && expand)
            Window(tree).Send(TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(node));
        std::vector<HTREEITEM> children;
        const int index = AwaitText(label, [&] { return Labels(tree, children = NodesUnder(tree, node)); });
        node = children[index];
    }
    return node;
}

HWND TabControlOf(HWND sheet)
{
    return reinterpret_cast<HWND>(SendMessageA(sheet, PSM_GETTABCONTROL, 0, 0));
}

} // namespace

Texts Window::Column(UINT id, int column) const
{
    const HWND list = Item(id).m_window;
    const RemoteMemory memory(list);
    Texts cells(SendMessageA(list, LVM_GETITEMCOUNT, 0, 0));
    for (size_t row = 0; row < cells.size(); ++row)
        cells[row] = CellText(memory, row, column);
    return cells;
}

std::vector<Texts> Window::Rows(UINT id) const
{
    const HWND list = Item(id).m_window;
    const RemoteMemory memory(list);
    int columns = 1;
    for (LVCOLUMNA column{.mask = LVCF_WIDTH}; memory.Send(LVM_GETCOLUMNA, columns, column);)
        ++columns;

    std::vector<Texts> rows(SendMessageA(list, LVM_GETITEMCOUNT, 0, 0));
    for (size_t row = 0; row < rows.size(); ++row) {
        for (int column = 0; column < columns; ++column)
            rows[row].push_back(CellText(memory, row, column));
    }
    return rows;
}

Texts Window::SelectedRows(UINT id) const
{
    const HWND list = Item(id).m_window;
    Texts selected;
    for (int row = 0; const std::string& name : Column(id)) {
        if (SendMessageA(list, LVM_GETITEMSTATE, row++, LVIS_SELECTED))
            selected.push_back(name);
    }
    return selected;
}

void Window::SelectRow(UINT id, const std::string& row) const
{
    const int index = AwaitText(row, [&] { return Column(id); });
    Focus(id);
    Act(m_window, [index, list = Item(id).m_window] {
        const RemoteMemory memory(list);
        SetRowState(memory, -1, 0);
        SetRowState(memory, index, LVIS_SELECTED | LVIS_FOCUSED);
        SendMessageA(list, LVM_ENSUREVISIBLE, index, FALSE);
    });
}

void Window::DoubleClickRow(UINT id, const std::string& row) const
{
    SelectRow(id, row);
    Act(m_window, [list = Item(id).m_window] {
        RECT label{.left = LVIR_LABEL};
        RemoteMemory(list).Send(LVM_GETITEMRECT, SendMessageA(list, LVM_GETNEXTITEM, -1, LVNI_FOCUSED), label);
        SendMessageA(list, WM_LBUTTONDBLCLK, MK_LBUTTON,
                     MAKELPARAM((label.left + label.right) / 2, (label.top + label.bottom) / 2));
    });
}

Texts Window::ChildNodes(UINT id, const Texts& path) const
{
    const HWND tree = Item(id).m_window;
    return Labels(tree, NodesUnder(tree, AwaitNode(tree, path, false)));
}

Texts Window::SelectedNode(UINT id) const
{
    const HWND tree = Item(id).m_window;
    std::vector<HTREEITEM> path;
    for (auto node = Related(tree, nullptr, TVGN_CARET); node; node = Related(tree, node, TVGN_PARENT))
        path.insert(path.begin(), node);
    return Labels(tree, path);
}

void Window::SelectNode(UINT id, const Texts& path) const
{
    Focus(id);
    const Window tree = Item(id);
    tree.Send(TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(AwaitNode(tree.m_window, path, true)));
}

void Window::ExpandNode(UINT id, const Texts& path) const
{
    const Window tree(Usable(id));
    tree.Send(TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(AwaitNode(tree.m_window, path, true)));
}

Texts Window::Tabs() const
{
    const HWND tabs = TabControlOf(m_window);
    const RemoteMemory memory(tabs);
    Texts titles(SendMessageA(tabs, TCM_GETITEMCOUNT, 0, 0));
    for (size_t index = 0; index < titles.size(); ++index) {
        TCITEMA item{.mask = TCIF_TEXT, .pszText = memory.TextAddress(), .cchTextMax = RemoteMemory::kTextSize};
        memory.Send(TCM_GETITEMA, index, item);
        titles[index] = memory.Text();
    }
    return titles;
}

std::string Window::CurrentTab() const
{
    return Tabs().at(SendMessageA(TabControlOf(m_window), TCM_GETCURSEL, 0, 0));
}

void Window::ShowTab(const std::string& title) const
{
    Send(PSM_SETCURSEL, AwaitText(title, [this] { return Tabs(); }));
}

Texts Window::StatusPanes() const
{
    const HWND bar = ItemOfClass(STATUSCLASSNAMEA).m_window;
    const RemoteMemory memory(bar);
    Texts panes(SendMessageA(bar, SB_GETPARTS, 0, 0));
    for (size_t index = 0; index < panes.size(); ++index) {
        if (LOWORD(SendMessageA(bar, SB_GETTEXTA, index, reinterpret_cast<LPARAM>(memory.TextAddress()))))
            panes[index] = memory.Text();
    }
    return panes;
}

std::vector<UINT> Window::ToolbarCommands(UINT id) const
{
    const HWND toolbar = Item(id).m_window;
    const RemoteMemory memory(toolbar);
    std::vector<UINT> commands;
    TBBUTTON button{};
    for (int index = 0; memory.Send(TB_GETBUTTON, index, button); ++index) {
        if (button.idCommand)
            commands.push_back(button.idCommand);
    }
    return commands;
}

bool Window::IsToolbarButtonEnabled(UINT id, UINT command) const
{
    return SendMessageA(Item(id).m_window, TB_ISBUTTONENABLED, command, 0) > 0;
}

} // namespace test

/*
 * Runs a small two-pane program on a background thread and checks how its frame routes commands,
 * explains them and arranges its bars. A selection in the tree reaches the list through the
 * document, as a GroupHint. Commands are offered to the active view and to the document, so what
 * is enabled depends on the focus and the selected row. RunningProgram starts the program and
 * waits for its window, which each case closes at its end. The layout of the bars is saved at
 * closing and read at the next start, so it passes from one program to the next.
 */
#include "platform/appfw/application.h"
#include "platform/appfw/frame.h"
#include "tests/appfw/windows/resource.h"
#include "tests/support/window_driver.h"

#include <gmock/gmock.h>

namespace appfw {
namespace {

using testing::ElementsAre;

constexpr UINT kTreeId = 10;
constexpr UINT kListId = 11;
constexpr UINT kSplitterId = 12;
constexpr int kTreeWidth = 200;

struct GroupHint : CObject {
    std::string group;
};

struct SampleDocument : CDocument {
    SampleDocument()
    {
        OnCommand(ID_REFRESH, [this] { ++refreshes; });
    }
    void OnCloseDocument() override { closed = true; }

    std::atomic<int> refreshes = 0;
    bool closed = false;
};

class GroupTree : public CTreeView {
public:
    GroupTree() { OnOwnNotify<NMTREEVIEWA>(TVN_SELCHANGEDA, &GroupTree::ShowGroup); }

private:
    void OnInitialUpdate() override
    {
        const HTREEITEM organization = Insert(nullptr, {.text = "Acme"});
        Insert(organization, {.text = "Support"});
        Insert(organization, {.text = "Sales"});
        SortChildren(organization);
    }

    void ShowGroup(const NMTREEVIEWA& change)
    {
        // Lives for this call only, so a view must take what it needs from the hint before its
        // update returns.
        GroupHint hint;
        hint.group = NodeText(change.itemNew.hItem);
        Document()->UpdateAllViews(this, 0, &hint);
    }
};

class MemberList : public CListView {
public:
    MemberList()
    {
        // The second function decides whether the command is enabled. Without a selected row it is
        // off, which keeps a negative row number away from RemoveRow.
        OnCommand(
            ID_DELETE, [this] { RemoveRow(SelectedRow()); }, [this] { return SelectedRow() >= 0; });
        OnOwnNotify(NM_DBLCLK, [this] { Frame::Around(*this)->Status().SetPaneText(0, Cell(FocusedRow())); });
    }

private:
    bool OnCreate() override
    {
        AddColumn("Name", 32);
        AddColumn("Type");
        return true;
    }

    void OnViewUpdate(int, const CObject* hint) override
    {
        Clear();
        // The number after the cells is the key that the comparison below receives. Sam has 2 and
        // All has 1, so All comes first although it is added last.
        AddRow({"Sam@" + dynamic_cast<const GroupHint&>(*hint).group, "User"}, 2);
        AddRow({"All@" + dynamic_cast<const GroupHint&>(*hint).group, "List"}, 1);
        Sort([](LPARAM left, LPARAM right) { return left - right; });
    }
};

class SampleFrame : public Frame {
public:
    SampleFrame()
    {
        OnUpdate(IDS_SOURCE_PANE, [](CommandState& state) { state.text = "Directory"; });
        // The layout is saved here because the bars still exist while the close message is being
        // handled.
        OnMessage(WM_CLOSE, [this] { SaveBarState(CWinApp::Program()->Profile("Bars")); });
    }

    Splitter splitter;
    Toolbar mainBar;
    Toolbar otherBar;

private:
    // The order counts: the splitter is the parent of both views and must exist before them, and
    // LoadBarState comes last because it arranges bars that have already been created.
    bool OnCreate() override
    {
        splitter.Create(*this, kSplitterId);
        m_tree.CreateView(splitter, kTreeId, *Document(), TVS_HASLINES | TVS_HASBUTTONS | TVS_LINESATROOT);
        m_list.CreateView(splitter, kListId, *Document(), LVS_REPORT);
        splitter.SetPanes(m_tree, m_list, kTreeWidth);
        SetClient(splitter);

        AddToolbar(mainBar, ID_MAIN_TOOLBAR);
        AddToolbar(otherBar, ID_OTHER_TOOLBAR);
        Status().Create(*this, {IDS_SOURCE_PANE, ID_CAPS_LOCK_PANE});
        LoadBarState(CWinApp::Program()->Profile("Bars"));
        return true;
    }

    void AddToolbar(Toolbar& bar, UINT id)
    {
        bar.Create(*this, id, "Tools", {22, 22});
        for (const UINT command : {ID_REFRESH, ID_DELETE, ID_UNHANDLED})
            bar.AddButton(command, CBitmap::Load(IDB_BUTTONS).Get());
        DockToolbar(bar);
    }

    GroupTree m_tree;
    MemberList m_list;
};

struct SampleProgram : CWinApp {
    bool InitInstance() override
    {
        // Must come before Open, since the frame reads the profile while it is being created.
        SetProfile("Acme", "Frame test");
        return frame.Open(IDR_FRAME, "Sample Frame", document, ShowCommand());
    }

    SampleDocument document;
    SampleFrame frame;
};

struct RunningProgram : SampleProgram {
    // The thread starts here, after the base class has built the document and the frame. The next
    // member then waits for the window, so a case begins with a program that is running.
    test::Background run{[this] { EXPECT_EQ(RunProgram(SW_SHOWNORMAL), 0); }};
    test::Window window = test::Window::Await("Sample Frame");
};

/// The commands of the File menu that are enabled when it opens.
std::vector<UINT> EnabledInMenu(const test::Window& frame)
{
    const CMenu menu = CMenu(GetMenu(frame.Handle())).Submenu(0);
    // The frame brings the state of the items up to date on this message, just as when a user
    // opens the menu.
    frame.Send(WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(menu.Get()));
    std::vector<UINT> enabled;
    for (const MenuItem& item : menu.Items()) {
        if (item.command && !(GetMenuState(menu.Get(), item.command, MF_BYCOMMAND) & MF_GRAYED))
            enabled.push_back(item.command);
    }
    return enabled;
}

TEST(Frame, RoutesCommandsThroughTheActiveViewAndTheDocument)
{
    RunningProgram program;
    const test::Window& window = program.window;
    window.SelectNode(kTreeId, {"Acme", "Sales"});
    EXPECT_THAT(window.ChildNodes(kTreeId, {"Acme"}), ElementsAre("Sales", "Support"));
    EXPECT_THAT(window.SelectedNode(kTreeId), ElementsAre("Acme", "Sales"));
    EXPECT_THAT(window.Rows(kListId), ElementsAre(ElementsAre("All@Sales", "List"), ElementsAre("Sam@Sales", "User")));
    EXPECT_THAT(EnabledInMenu(window), ElementsAre(ID_REFRESH, ID_MAIN_TOOLBAR, ID_EXIT));

    // Moves the focus to the other pane. Once the list is the active view and has a selected row,
    // its Delete command joins the enabled ones.
    window.Press(VK_F6);
    test::Await("the list to take the focus", [&] { return window.HasFocus(kListId); });
    window.DoubleClickRow(kListId, "Sam@Sales");
    EXPECT_THAT(window.StatusPanes(), ElementsAre("Sam@Sales", "Directory", ""));
    EXPECT_THAT(EnabledInMenu(window), ElementsAre(ID_REFRESH, ID_DELETE, ID_MAIN_TOOLBAR, ID_EXIT));
    test::Await("the Delete button", [&] { return window.IsToolbarButtonEnabled(ID_MAIN_TOOLBAR, ID_DELETE); });
    EXPECT_FALSE(window.IsToolbarButtonEnabled(ID_MAIN_TOOLBAR, ID_UNHANDLED));
    window.Screenshot("appfw-frame");

    window.Press(VK_DELETE);
    // The first key removed Sam and left no row selected, so the command is off and All stays. F5
    // comes after both keys, so waiting for its refresh also covers them.
    window.Press(VK_DELETE);
    window.Press(VK_F5);
    test::Await("the refresh", [&] { return program.document.refreshes == 1; });
    EXPECT_THAT(window.Column(kListId), ElementsAre("All@Sales"));

    window.Command(ID_EXIT);
    program.run.Join();
    EXPECT_TRUE(program.document.closed);
}

TEST(Frame, ACommandWithAltOpensNoMenu)
{
    constexpr LPARAM kWithAlt = MAKELPARAM(1, KF_ALTDOWN);
    RunningProgram program;
    const HWND frame = program.window.Handle();
    program.window.Send(WM_SYSKEYDOWN, VK_MENU, kWithAlt);
    // Accelerators ask for the keys that this thread sees pressed.
    BYTE keys[256] = {};
    keys[VK_MENU] = 0x80;
    // Sets the key state of this thread alone, which is why the frame's translation is called
    // directly from here instead of sending the key to the program.
    SetKeyboardState(keys);
    MSG key{.hwnd = frame, .message = WM_SYSKEYDOWN, .wParam = VK_BACK, .lParam = kWithAlt};
    EXPECT_TRUE(program.frame.PreTranslateMessage(key));
    keys[VK_MENU] = 0;
    SetKeyboardState(keys);
    EXPECT_EQ(program.document.refreshes, 1);

    // A menu would take the second key.
    PostMessageA(frame, WM_SYSKEYUP, VK_MENU, MAKELPARAM(1, KF_UP));
    program.window.Press(VK_F5);
    test::Await("another refresh", [&] { return program.document.refreshes == 2; });
    program.window.Close();
}

TEST(Frame, ExplainsItsCommands)
{
    RunningProgram program;
    program.window.Send(WM_MENUSELECT, ID_REFRESH, reinterpret_cast<LPARAM>(program.frame.Menu().Get()));
    EXPECT_EQ(program.window.StatusPanes().front(), "Reads the items again");

    // Asks as a tooltip would, with the command as the number of the sender. The answer is
    // expected in the structure's own text field.
    NMTTDISPINFOW tip{.hdr = {.idFrom = ID_REFRESH, .code = TTN_GETDISPINFOW}};
    program.window.Send(WM_NOTIFY, ID_REFRESH, reinterpret_cast<LPARAM>(&tip));
    EXPECT_STREQ(tip.szText, L"Refresh");
    program.window.Close();
}

TEST(Frame, SplitterFollowsTheMouseAndTheKeyboard)
{
    RunningProgram program;
    const test::Window splitter = program.window.Item(kSplitterId);
    const auto treeWidth = [&] { return Width(CWnd(splitter.Item(kTreeId).Handle()).Bounds()); };
    // The x position is in the low word and y is 0. Pressing at 201 takes hold of the bar just
    // beyond the tree's edge at 200. The move to 301 carries it 100 further, so the tree becomes
    // 300 wide.
    splitter.Send(WM_LBUTTONDOWN, MK_LBUTTON, kTreeWidth + 1);
    splitter.Send(WM_MOUSEMOVE, MK_LBUTTON, 301);
    splitter.Send(WM_LBUTTONUP, 0, 301);
    EXPECT_EQ(treeWidth(), 300);

    program.window.Command(ID_SPLIT);
    program.window.Press(VK_LEFT);
    test::Await("the bar to move", [&] { return treeWidth() < 300; });
    // Gives up the move by keyboard: the width returns to the 300 it had before, and the focus
    // goes back to the tree.
    program.window.Press(VK_ESCAPE);
    test::Await("the bar to go back", [&] { return treeWidth() == 300 && program.window.HasFocus(kTreeId); });
    program.window.Close();
}

TEST(Frame, RemembersWhereItsBarsWere)
{
    {
        RunningProgram program;
        const POINT leftEdge = program.frame.ToScreen({1, Height(program.frame.ClientRect()) / 2});
        // The notification sent below carries no position, so the cursor has to stand at the edge
        // where the bar is to dock.
        SetCursorPos(leftEdge.x, leftEdge.y);
        NMREBAR drop{.hdr = {.code = RBN_ENDDRAG}, .wID = ID_OTHER_TOOLBAR};
        program.window.Send(WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&drop));
        test::Await("the toolbar to move", [&] { return program.frame.splitter.Bounds().left > 0; });
        program.window.Command(ID_MAIN_TOOLBAR);
        program.window.Command(ID_STATUS_BAR);
        program.window.Close();
    }
    RunningProgram program;
    EXPECT_EQ(program.frame.Bars().EdgeOf(program.frame.otherBar), Edge::Left);
    EXPECT_FALSE(program.window.IsVisible(ID_MAIN_TOOLBAR));
    // The main toolbar and the status bar are hidden and the other bar stands at the left, so
    // nothing takes height from the splitter.
    EXPECT_EQ(Height(program.frame.splitter.Bounds()), Height(program.frame.ClientRect()));
    // Shows both bars again before closing, because the layout at closing is what the next start
    // will read.
    program.window.Command(ID_MAIN_TOOLBAR);
    program.window.Command(ID_STATUS_BAR);
    program.window.Screenshot("appfw-frame-docked");
    program.window.Close();
}

TEST(Frame, AToolbarFloatsUnderItsCaptionAndDocksAgain)
{
    const auto pointAt = [](const RunningProgram& program, POINT client) {
        const POINT screen = program.frame.ToScreen(client);
        SetCursorPos(screen.x, screen.y);
    };
    {
        RunningProgram program;
        // The middle is away from the edges, so the bar floats in a window of its own, with the
        // caption "Tools" that AddToolbar gave it.
        pointAt(program, Centre(program.frame.ClientRect()));
        NMREBAR drop{.hdr = {.code = RBN_ENDDRAG}, .wID = ID_OTHER_TOOLBAR};
        program.window.Send(WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&drop));
        const auto palette = test::Window::Await("Tools");
        EXPECT_TRUE(palette.IsToolbarButtonEnabled(ID_OTHER_TOOLBAR, ID_REFRESH));
        // As under a message box, whose answer it must not forestall.
        for (const bool enabled : {false, true}) {
            EnableWindow(program.frame, enabled);
            EXPECT_EQ(IsWindowEnabled(palette.Handle()), enabled);
        }
        // Closing the palette only puts it away: the same handle is open again after the command.
        palette.Send(WM_CLOSE);
        EXPECT_FALSE(palette.IsOpen());
        program.window.Command(ID_OTHER_TOOLBAR);
        EXPECT_TRUE(palette.IsOpen());
        program.window.Close();
    }
    RunningProgram program;
    const auto palette = test::Window::Await("Tools");
    pointAt(program, {Width(program.frame.ClientRect()) - 1, Height(program.frame.ClientRect()) / 2});
    // These two messages mark the start and end of moving a window by hand. The cursor already
    // stands at the right edge, so the bar docks there when the move ends.
    palette.Send(WM_ENTERSIZEMOVE);
    palette.Send(WM_EXITSIZEMOVE);
    palette.AwaitClosed();
    test::Await("the toolbar to dock", [&] { return program.window.IsVisible(ID_OTHER_TOOLBAR); });
    EXPECT_EQ(program.frame.Bars().EdgeOf(program.frame.otherBar), Edge::Right);
    program.window.Close();
}

} // namespace
} // namespace appfw

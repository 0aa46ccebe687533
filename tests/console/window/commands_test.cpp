// What the console hands to modules and tools, and what it does with their answers.
#include "lab/shared/host_calls.h"
#include "orvex/directory_records.h"
#include "orvex/status.h"
#include "tests/console/running_console.h"
#include "tests/support/staged_files.h"
#include "tests/support/window_access.h"

namespace console {
namespace {

using namespace testing;

constexpr char kAnn[] = "Ann@Sales@Acme";
constexpr char kAnnsSheet[] = "Properties of Ann@Sales@Acme";

class Commands : public RunningConsole {
protected:
    Commands()
    {
        AddModule("A user", kUserType, "0");
        AddModule("Group", kGroupType);
        AddModule("List", kListType, "0,100");
        AddModule("Nickname", kNicknameType);
        AddModule("Server", kServerType);
    }

    void OnRow(const std::string& row, UINT command)
    {
        frame.SelectRow(IDC_LIST_PANE, row);
        frame.Command(command);
    }

    /// A point in the label of a visible node.
    LPARAM PointAt(const Texts& path)
    {
        const test::Window tree = frame.Item(IDC_TREE_PANE);
        const Texts selected = Selected();
        frame.SelectNode(IDC_TREE_PANE, path);
        RECT label{.left = SendMessageA(tree.Handle(), TVM_GETNEXTITEM, TVGN_CARET, 0)};
        test::RemoteMemory(tree.Handle()).Send(TVM_GETITEMRECT, TRUE, label);
        frame.SelectNode(IDC_TREE_PANE, selected);
        return MAKELPARAM(label.left + 4, label.top + 4);
    }

    /// Opens the context menu of a visible node, and presses a key: the letter of a command, or Escape.
    void RightClick(const Texts& path, UINT key)
    {
        const test::Window tree = frame.Item(IDC_TREE_PANE);
        const LPARAM point = PointAt(path);
        PostMessageA(tree.Handle(), WM_RBUTTONDOWN, MK_RBUTTON, point);
        PostMessageA(tree.Handle(), WM_RBUTTONUP, 0, point);
        const auto showsMenu = [] { return IsWindowVisible(FindWindowA("#32768", nullptr)); };
        test::Await("the menu", showsMenu);
        PostMessageA(tree.Handle(), WM_KEYDOWN, key, 0);
        test::Await("the menu to close", std::not_fn(showsMenu));
        AwaitPosted(tree.Handle());
    }

    /// The console posts itself that the menu has closed, and a command that a test sends would overtake that.
    static void AwaitPosted(HWND tree)
    {
        // Answered only once the menu has returned.
        const COLORREF unusedColor = SendMessageA(tree, TVM_GETINSERTMARKCOLOR, 0, 0) + 1;
        PostMessageA(tree, TVM_SETINSERTMARKCOLOR, 0, unusedColor);
        test::Await("the posted messages",
                    [=] { return COLORREF(SendMessageA(tree, TVM_GETINSERTMARKCOLOR, 0, 0)) == unusedColor; });
    }

    /// Leaves the text in the label, without Enter.
    void TypeLabel(const Texts& path, const std::string& text)
    {
        RightClick(path, 'M');
        const HWND tree = frame.Item(IDC_TREE_PANE).Handle();
        HWND editor = nullptr;
        test::Await("the label's editor", [&] { return (editor = GetWindow(tree, GW_CHILD)) != nullptr; });
        SendMessageA(editor, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text.c_str()));
    }
};

TEST_F(Commands, AnItemHasOneSheetWhichEndsWithIt)
{
    Start();
    Open(kSales, kMembersOfSales);
    AWAIT_THAT(IsBusy(), false);
    frame.DoubleClickRow(IDC_LIST_PANE, kAnn);
    const auto sheet = test::Window::Await(kAnnsSheet);
    SetForegroundWindow(frame.Handle());
    OnRow(kAnn, ID_PROPERTIES);
    EXPECT_THAT(lab::HostCalls("module"), SizeIs(1));

    sheet.CloseWith(IDOK);
    OnRow(kAnn, ID_PROPERTIES);
    const auto second = test::Window::Await(kAnnsSheet);
    EXPECT_THAT(lab::HostCalls("module ended"), SizeIs(1));

    frame.Command(ID_REFRESH);
    second.AwaitClosed();
    AwaitRows(kMembersOfSales);

    constexpr UINT kNewUser = 50010;
    frame.Command(kNewUser);
    test::Window::Await("New in Sales@Acme");
    frame.Command(kNewUser);
    OnRow(kAnn, ID_PROPERTIES);
    test::Window::Await(kAnnsSheet);
    Exit();
    // A thread that had to be killed would be missing.
    EXPECT_THAT(lab::HostCalls("module shows"), SizeIs(4));
    EXPECT_THAT(lab::HostCalls("module ended"), SizeIs(4));
}

TEST_F(Commands, DeleteTakesOutWhatTheModuleHasDeleted)
{
    Start();
    Open(kSales, kMembersOfSales);
    OnRow("AdminList@Sales@Acme", ID_DELETE);
    EXPECT_EQ(test::AnswerMessageBox(), "Sorry, AdminList of a group can not be deleted.");
    OnRow("Docs@Sales@Acme", ID_DELETE);
    EXPECT_EQ(test::AnswerMessageBox(), "The management module for this type (8) and category (2) is not installed.");
    OnRow(kAnn, ID_DELETE);
    test::AnswerMessageBox(IDNO);
    OnRow(kAnn, ID_PROPERTIES);
    const auto sheet = test::Window::Await(kAnnsSheet);
    OnRow(kAnn, ID_DELETE);
    EXPECT_EQ(test::AnswerMessageBox(IDYES), "Delete Ann@Sales@Acme");
    sheet.AwaitClosed();
    EXPECT_THAT(Names(), AllOf(SizeIs(kMembersOfSales - 1), Not(Contains(kAnn))));

    // The fixture deleted nothing, so the refresh after a rename brings her back.
    OnRow("Admin@Sales@Acme", ID_RENAME);
    test::AnswerMessageBox();
    AwaitRows(kMembersOfSales);

    Open(kAcme, 2);
    for (const char* group : {"Sales@Acme", "Support@Acme"}) {
        OnRow(group, ID_DELETE);
        test::AnswerMessageBox(IDYES);
    }
    AWAIT_THAT(Names(), ElementsAre("Servers"));
    EXPECT_THAT(Children({kPatterns, "*"}), ElementsAre("Servers"));
}

TEST_F(Commands, ARightClickAddressesANodeForOneCommand)
{
    Start();
    Open(kSales, kMembersOfSales);
    RightClick(kSupport, 'R');
    test::Window::Await("Properties of Support@Acme");
    frame.Command(ID_PROPERTIES);
    test::Window::Await("Properties of Sales@Acme");

    frame.Command(ID_BROWSE_ALL);
    AwaitRows(kMembersOfSales);

    RightClick(kSupport, 'V');
    EXPECT_EQ(test::AnswerMessageBox(), "Move Support@Acme");

    RightClick(kSupport, VK_ESCAPE);
    frame.Command(ID_MOVE);
    EXPECT_EQ(test::AnswerMessageBox(), "Move Sales@Acme");
}

TEST_F(Commands, DelStaysWithTheListThroughARefresh)
{
    Start();
    Open(kSales, kMembersOfSales);
    frame.SelectRow(IDC_LIST_PANE, kAnn);
    lab.Command("directory.add-users", "Sales@Acme", 1);
    frame.Press(VK_F5);
    AwaitRows(kMembersOfSales + 1);
    frame.Press(VK_DELETE);
    EXPECT_EQ(test::AnswerMessageBox(IDYES), "Delete Ann@Sales@Acme");
    AwaitRows(kMembersOfSales);
    EXPECT_THAT(frame.Text(), Not(HasSubstr(kAnn)));
}

TEST_F(Commands, ADeletedGroupTakesNoLaterSelectionWithIt)
{
    const base::KernelHandle answer(CreateEventA(nullptr, TRUE, FALSE, SERVER_ANSWER_EVENT));
    Start();
    Open(kSales, kMembersOfSales);
    frame.Command(ID_DELETE);
    Open({kServers}, 1);
    SetEvent(answer.Get());
    EXPECT_EQ(test::AnswerMessageBox(IDYES), "Delete Sales@Acme");
    AWAIT_THAT(Children(kAcme), ElementsAre("Support@Acme"));
    EXPECT_THAT(Selected(), ElementsAre(kServers));
}

TEST_F(Commands, ASilentServerHoldsUpOnlyWhatAsksIt)
{
    const base::KernelHandle answer(CreateEventA(nullptr, TRUE, FALSE, SERVER_ANSWER_EVENT));
    Start();
    Open(kSales, kMembersOfSales);
    for (const char* user : {kAnn, kAnn, "Admin@Sales@Acme"})
        OnRow(user, ID_PROPERTIES);
    EXPECT_THAT(lab::HostCalls("module shows"), SizeIs(2));
    lab.Command("directory.add-users", "Sales@Acme", 1);
    frame.Command(ID_REFRESH);
    AwaitRows(kMembersOfSales + 1);
    AWAIT_THAT(IsBusy(), false);

    OnRow(kAnn, ID_DELETE);
    OnRow(kAnn, ID_DELETE);
    Open(kSupport, kMembersOfSupport);
    SetEvent(answer.Get());
    EXPECT_EQ(test::AnswerMessageBox(IDYES), "Delete Ann@Sales@Acme");
    // No thread was killed.
    AWAIT_THAT(lab::HostCalls("module ended"), SizeIs(2));
    Open(kSales, kMembersOfSales);
    EXPECT_THAT(Names(), Not(Contains(kAnn)));
}

TEST_F(Commands, NothingIsLeftOfABranchThatGoes)
{
    Start();
    const Texts pattern{kPatterns, "A*@*@Acme"};
    TypeLabel({kPatterns, "*"}, pattern.back());
    frame.Press(VK_RETURN);
    frame.ExpandNode(IDC_TREE_PANE, pattern);
    const Texts group{kPatterns, "A*@*@Acme", "Acme", "Sales@Acme"};
    Open(group, 5);

    // Were the new name taken, the group would go while the user is asked about it.
    TypeLabel(pattern, "Other");
    frame.Command(ID_DELETE);
    EXPECT_EQ(test::AnswerMessageBox(IDNO), "Delete Sales@Acme");
    EXPECT_EQ(Selected(), group);

    const HWND tree = frame.Item(IDC_TREE_PANE).Handle();
    SendMessageA(tree, WM_LBUTTONDBLCLK, MK_LBUTTON, PointAt({kPatterns}));
    AWAIT_THAT(Names(), ElementsAre("*", pattern.back()));
    frame.SelectRow(IDC_LIST_PANE, pattern.back());
    frame.Focus(IDC_LIST_PANE);
    frame.Command(ID_DELETE);
    EXPECT_THAT(Names(), ElementsAre("*"));
    EXPECT_THAT(Selected(), ElementsAre(kPatterns));
}

TEST_F(Commands, ASheetOutlivesALostReplyOfDirectoryAssistance)
{
    Settings().WriteDword(kUseDvdaValue, TRUE);
    Start();
    Open(kSales, kMembersOfSales);
    const Texts sorted = Names();
    OnRow(kAnn, ID_PROPERTIES);
    const auto sheet = test::Window::Await(kAnnsSheet);
    lab.LoseNext({35, 7}, VEV_UNREACHABLE);
    Open(kSupport, kMembersOfSupport);
    Open(kSales, kMembersOfSales);
    EXPECT_TRUE(sheet.IsOpen());
    EXPECT_EQ(Names(), sorted);

    // Not even when it is given up for the directory.
    lab.LoseNext({35, 7}, VEV_UNREACHABLE, test::kAlways);
    Open({kPatterns, "*", "Servers"}, 2);
    AWAIT_THAT(IsBusy(), false);
    // The status bar also names the directory before this has been read.
    Open({kPatterns, "*", "Servers", "S1@Servers"}, 4);
    AWAIT_THAT(frame.StatusPanes()[2], "Dirvale");
    Open(kSales, kMembersOfSales);
    EXPECT_TRUE(sheet.IsOpen());
}

TEST_F(Commands, ServersNicknamesAndTheOptimizerGetTheirNames)
{
    Start();
    Open({kServers, "*"}, 2);
    OnRow("S2", ID_STATISTICS);
    test::Window::Await("Statistics of S2@Servers");
    OnRow("S2", ID_COMMUNICATIONS);
    EXPECT_EQ(test::AnswerMessageBox(), std::string("Failed to load  ") + kFixtureModule + '"');

    Open(kSales, kMembersOfSales);
    OnRow(kAnn, ID_NICKNAMES);
    test::Window::Await("Nicknames: Director@Sales@Acme");

    frame.Focus(IDC_TREE_PANE);
    frame.Command(ID_AUDIT);
    test::Window::Await("Processing ");
}

TEST_F(Commands, ToolsAreStartedOnTheItem)
{
    test::PlaceRecorder("C:\\Tool box\\editor.exe");
    test::PlaceRecorder("C:\\Tool box\\quarvo.exe");
    const auto install = [](const std::string& key, const char* value, const char* path) {
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, key).WriteString(value, path);
    };
    install(kAttributesKey, record::kPath, "C:\\Tool box\\editor.exe");
    install(kMailKey, record::kPath, "C:\\missing.exe");
    install("SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\App Paths\\quarvo.exe", "", "C:\\\\Tool box\\quarvo.exe");
    Start();
    Open(kSales, kMembersOfSales);

    OnRow(kAnn, ID_ATTRIBUTES);
    AWAIT_THAT(lab::HostCalls("run editor"), ElementsAre(EndsWith(R"("C:\Tool box\editor.exe" /n"Ann@Sales@Acme")")));
    OnRow("Mail@Sales@Acme", ID_MANAGE_MAIL);
    EXPECT_EQ(test::AnswerMessageBox(), R"(Failed to load  "C:\missing.exe" /n"Mail@Sales@Acme"")");

    lab.FailNext({9004, 41}, VEV_DV_UNAVAILABLE, lab::kAlways);
    OnRow("Address Book@Sales@Acme", ID_MANAGE_LDAP);
    EXPECT_EQ(test::AnswerMessageBox(), "The directory that holds the name is not available");
    lab.ClearFaults();
    OnRow("Address Book@Sales@Acme", ID_MANAGE_LDAP);
    AWAIT_THAT(lab::HostCalls("run quarvo"), SizeIs(1));
    const auto start =
        base::RegistryKey::Open(HKEY_CURRENT_USER, "SOFTWARE\\Tolmar Applications\\Quarvo Manager\\Network");
    EXPECT_EQ(start.ReadString("LdapServerLastConfigured"), "Address Book,Sales,Acme");
    EXPECT_EQ(start.ReadString("LdapAddressLastConfigured"), "127.0.0.1");
}

} // namespace
} // namespace console

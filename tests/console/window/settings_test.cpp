// Starting the console, and what it remembers: patterns, options and the layout.
#include "tests/console/running_console.h"
#include "tests/support/staged_files.h"

namespace console {
namespace {

using namespace testing;

// Adds the editing of labels in the tree. StartEditing leaves the editor open with its text, for
// tests of what interrupts an edit; EditLabel selects the node first and commits with Return.
class Preferences : public RunningConsole {
protected:
    void StartEditing(const std::string& text)
    {
        frame.Command(ID_RENAME);
        const test::Window editor = frame.Item(IDC_TREE_PANE).ItemOfClass(WC_EDITA);
        // It is meant for the text, not for the pattern.
        frame.Press(VK_DELETE);
        // The key must have emptied the editor before the new text is set, or a late Delete could
        // act on that text.
        AWAIT_THAT(editor.Text(), "");
        // The system carries the text of WM_SETTEXT over to another process, and SendMessage
        // returns only when the editor has handled it, so that Return may follow at once.
        SendMessageA(editor.Handle(), WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text.c_str()));
    }

    void EditLabel(const Texts& path, const std::string& text)
    {
        frame.SelectNode(IDC_TREE_PANE, path);
        StartEditing(text);
        frame.Press(VK_RETURN);
    }
};

using StartUp = RunningConsole;

TEST_F(StartUp, InitRegistersTheModulesWhichThenHaveButtons)
{
    ModuleRecord("Missing").WriteString(record::kPath, "C:\\missing.dll");
    ModuleRecord("User").WriteString(record::kPath, kFixtureModule);
    process = base::StartProcess(std::string(kProgram) + " /init");
    AwaitExit();
    EXPECT_EQ(ModuleRecord("User").ReadDword(record::kTypeId), DWORD{kUserType});

    AddModule("Workgroup", kGroupType);
    AddModule("Z server", kServerType);
    Start();
    // Four modules are known by now, but the two toolbars share only three ids, 50010 to 50012:
    // the module whose file does not exist gets no button.
    EXPECT_THAT(frame.ToolbarCommands(ID_ADMIN_TOOLBAR), ElementsAre(50010, 50012));
    EXPECT_THAT(frame.ToolbarCommands(ID_BROWSE_TOOLBAR), ElementsAre(ID_BROWSE_ALL, 50011));
}

TEST_F(StartUp, StopsWithoutItsLanguageLibrary)
{
    // The optimizer is loaded first, and wants one too.
    test::PlaceCopy("C:\\Lab\\fixture_module.dll", "C:\\Orvex\\DvOptFRA.dll");
    const auto language = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, kLanguageKey);
    language.WriteDword("LanguageID", LANG_FRENCH);
    const base::KernelHandle refused = base::StartProcess(kProgram);
    EXPECT_EQ(test::AnswerMessageBox(), "Failed to load the resource library - AppFRA.dll");
    EXPECT_NE(base::WaitForExit(refused.Get()), 0u);
    // Put back for the tests that follow. The checks above do not end the test when they fail, so
    // this is reached then too.
    language.DeleteValue("LanguageID");
}

TEST_F(Preferences, PatternsAreAddedAndRemovedInTheDialog)
{
    Settings("ServerSearchPatterns").WriteString("Search0", "Old*");
    Start();
    Open({kServers}, 2);
    frame.Command(ID_SEARCH_PATTERNS);
    const auto dialog = test::Window::Await("Search patterns");
    dialog.Type(IDC_PATTERNS, "S1");
    dialog.Click(IDC_ADD_PATTERN);
    EXPECT_EQ(test::AnswerMessageBox(), "You provided an invalid search string, please try again.");
    dialog.Type(IDC_PATTERNS, "*2");
    dialog.Screenshot("console_patterns");
    dialog.Click(IDC_ADD_PATTERN);
    // Old* came from the settings and is in the list already, so it can be removed but not added
    // again.
    dialog.Choose(IDC_PATTERNS, "Old*");
    EXPECT_FALSE(dialog.IsEnabled(IDC_ADD_PATTERN));
    dialog.Click(IDC_REMOVE_PATTERN);
    // S* stays in the field without a click on Add; closing with OK has to take it over too.
    dialog.Type(IDC_PATTERNS, "S*");
    dialog.CloseWith(IDOK);
    AWAIT_THAT(Names(), ElementsAre("*", "*2", "S*"));
    Exit();
    // Without Old* the numbers start afresh: *2 takes Search0, and S* is the second of the two.
    // The pattern * is shown but not counted.
    EXPECT_EQ(Settings("ServerSearchPatterns").ReadString("Search0"), "*2");
    EXPECT_EQ(Settings("ServerSearchPatterns").ReadDword("SearchCount"), 2u);

    Start();
    frame.ExpandNode(IDC_TREE_PANE, {kServers, "*2"});
    AWAIT_THAT(Children({kServers, "*2"}), ElementsAre("S2"));
}

TEST_F(Preferences, PatternsAreEditedAndDeletedInTheTree)
{
    Start();
    // Editing * makes a new pattern and leaves * in place, while editing another one, as further
    // down, replaces it.
    EditLabel({kPatterns, "*"}, "a@@b");
    EXPECT_EQ(test::AnswerMessageBox(), "You provided an invalid search string, please try again.");
    EditLabel({kPatterns, "*"}, "A*@Sales@Acme");
    // It has one organization with one group, to which the tree goes on by itself.
    Open({kPatterns, "A*@Sales@Acme"}, 5);
    EXPECT_THAT(Selected(), ElementsAre(kPatterns, "A*@Sales@Acme", "Acme", "Sales@Acme"));

    EditLabel({kPatterns, "A*@Sales@Acme"}, "support@acme");
    AwaitRows(kMembersOfSupport);
    // Case does not matter: support@acme finds Support@Acme.
    EXPECT_THAT(Children({kPatterns, "support@acme", "Acme"}), ElementsAre("Support@Acme"));
    EXPECT_EQ(Settings("SearchPatterns").ReadString("Search0"), "support@acme");

    // Delete has to spare * and take the other, after which the stored count is 0.
    for (const char* pattern : {"*", "support@acme"}) {
        frame.SelectNode(IDC_TREE_PANE, {kPatterns, pattern});
        frame.Command(ID_DELETE);
    }
    EXPECT_THAT(Children({kPatterns}), ElementsAre("*"));
    AWAIT_THAT(Names(), ElementsAre("*"));
    EXPECT_EQ(Settings("SearchPatterns").ReadDword("SearchCount"), 0u);
}

TEST_F(Preferences, AnUnfinishedLabelIsDroppedWithItsNode)
{
    Start();
    EditLabel({kPatterns, "*"}, "Acme");
    // Refresh comes first because the node survives it and is opened again for the second turn,
    // which deletes it.
    for (const UINT command : {ID_REFRESH, ID_DELETE}) {
        Open({kPatterns, "Acme"}, 1);
        AWAIT_THAT(Children({kPatterns, "Acme", "Acme"}), SizeIs(2));
        StartEditing("Other");
        frame.Command(command);
        EXPECT_EQ(SendMessageA(frame.Item(IDC_TREE_PANE).Handle(), TVM_GETEDITCONTROL, 0, 0), 0);
    }
    EXPECT_THAT(Children({kPatterns}), ElementsAre("*"));

    // No complaint about it holds up the exit.
    frame.SelectNode(IDC_TREE_PANE, {kPatterns, "*"});
    // The test ends with the editor open on a pattern that Return would have had refused, and
    // answers no message box.
    StartEditing("a@@b");
}

TEST_F(Preferences, OptionsAreCheckedAndStored)
{
    const auto modules = Settings("NetDlls");
    modules.WriteDword(kStatusIntervalValue, 5000);
    Start();
    frame.Command(ID_OPTIONS);
    const auto options = test::Window::Await("Options");
    // The stored 5000 is not taken over: the dialog opens with 30, from which one press of Up
    // makes 31.
    EXPECT_EQ(options.Text(IDC_INTERVAL), "30");
    options.Focus(IDC_INTERVAL);
    options.Press(VK_UP);
    AWAIT_THAT(options.Text(IDC_INTERVAL), "31");

    options.Type(IDC_VIEW_FILE, "C:\\missing.avd");
    options.Click(IDOK);
    EXPECT_EQ(test::AnswerMessageBox(), "ERROR:\nFile not found");
    // The refused file keeps the dialog open, yet the interval has been stored already.
    EXPECT_EQ(modules.ReadDword(kStatusIntervalValue), 31u);

    RegDeleteKeyA(HKEY_LOCAL_MACHINE, kAttributesKey);
    // The program exists, so this gets past the search for the file and is refused for its
    // content.
    options.Type(IDC_VIEW_FILE, kProgram);
    options.Click(IDOK);
    EXPECT_THAT(test::AnswerMessageBox(), HasSubstr("has no names of attributes"));
    EXPECT_FALSE(base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kAttributesKey).ReadString(kViewFileValue));
    test::PlaceCopy("C:\\Lab\\orvex.avd", "C:\\other.avd");
    options.Type(IDC_VIEW_FILE, "C:\\other.avd");
    options.CloseWith(IDOK);
    EXPECT_EQ(base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kAttributesKey).ReadString(kViewFileValue), "C:\\other.avd");
    EXPECT_EQ(Settings().ReadDword(kShowDescriptionValue), 0u);
}

TEST_F(Preferences, OptionsStayUsableWhileTheServersAreListed)
{
    constexpr lab::Target kListNames{15, 6};
    Start();
    frame.Command(ID_OPTIONS);
    const auto options = test::Window::Await("Options");
    options.Click(IDC_USE_DVDA);
    // The request for the names stays unanswered while the user types on; its failure is reported
    // and leaves the dialog usable.
    lab.IgnoreNext(kListNames, lab::kAlways);
    options.Notify(IDC_DVDA_SERVER, CBN_DROPDOWN);
    options.Type(IDC_DVDA_SERVER, "S");
    EXPECT_EQ(test::AnswerMessageBox(), "The servers could not be listed.");

    lab.ClearFaults();
    options.Item(IDC_DVDA_SERVER).Send(CB_SHOWDROPDOWN, TRUE);
    AWAIT_THAT(options.Lines(IDC_DVDA_SERVER), ElementsAre("S1", "S2"));
    // The names fill the list but must not complete the typed S to S1.
    EXPECT_EQ(options.Text(IDC_DVDA_SERVER), "S");
    options.CloseWith(IDCANCEL);
}

TEST_F(Preferences, TheLayoutSurvivesARestart)
{
    // The first number is the width of the tree, which is still 333 after the window has changed
    // its size and the console has restarted.
    Settings().WriteString("SplitterPos", "333,10,400,10");
    Start();
    MoveWindow(frame.Handle(), 30, 40, 700, 500, TRUE);
    frame.Command(ID_BROWSE_TOOLBAR);
    Exit();

    Start();
    RECT window{};
    RECT tree{};
    GetWindowRect(frame.Handle(), &window);
    GetWindowRect(frame.Item(IDC_TREE_PANE).Handle(), &tree);
    // Left, top, right and bottom: 30 + 700 = 730 and 40 + 500 = 540.
    EXPECT_THAT(window, FieldsAre(30, 40, 730, 540));
    EXPECT_EQ(tree.right - tree.left, 333);
    EXPECT_FALSE(frame.IsVisible(ID_BROWSE_TOOLBAR));
}

} // namespace
} // namespace console

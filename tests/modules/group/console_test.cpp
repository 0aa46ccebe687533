// The modules for organizations, groups, lists and nicknames inside the installed console.
#include "tests/console/running_console.h"

namespace console {
namespace {

using test::AnswerMessageBox;
using test::kFinishButton;
using test::Window;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// The modules' headers use the same names for different ids.
constexpr UINT kOrganizationName = 1000, kFirstGroup = 1001, kFirstServer = 983;
constexpr UINT kGroupName = 1695, kGroupServer = 1675, kMoveTo = 1679, kHomeServer = 1694;
// Ids repeat across modules: 1001 is both kFirstGroup and kNewMember, and 1000 is both
// kOrganizationName and kNicknamesFound. Use each only with a window of the module it belongs to.
constexpr UINT kListName = 1016, kNewMember = 1001, kAddMember = 1010, kNewListName = 1021;
constexpr UINT kRealName = 1282, kNickname = 1285, kNicknamesFound = 1000;

/// The order of their New buttons.
const Texts kModules{"ZELGROUP", "ZelList", "ZELNICK", "ZELORG"};
const Texts kNewCo{kPatterns, "*", "NewCo"};
const Texts kDev{kPatterns, "*", "NewCo", "Dev@NewCo"};

// The helpers build on each other: CreateContainers leaves the group Dev open in the tree, and
// CreateObjects adds its list and nickname there.
class ObjectsInTheConsole : public RunningConsole {
protected:
    // The module's position in kModules doubles as its index among the toolbar's commands, so
    // "ZELNICK" presses the one at index 2. Reordering kModules would open the wrong wizard.
    Window New(const std::string& module, const char* title)
    {
        const size_t button = std::ranges::find(kModules, module) - kModules.begin();
        frame.Command(frame.ToolbarCommands(ID_ADMIN_TOOLBAR).at(button));
        return Window::Await(title);
    }

    // The message box has to be answered between the click and the wait, because the wizard closes
    // only after it.
    static void FinishWithSuccess(const Window& wizard)
    {
        wizard.Click(kFinishButton);
        EXPECT_THAT(AnswerMessageBox(), HasSubstr("successfully created"));
        wizard.AwaitClosed();
    }

    // Waits for the row before selecting it, as the list may still be filling. The command then
    // acts on the selected row.
    void OnRow(const std::string& name, UINT command)
    {
        AWAIT_THAT(Names(), Contains(name));
        frame.SelectRow(IDC_LIST_PANE, name);
        frame.Command(command);
    }

    void CreateContainers()
    {
        const Window organization = New("ZELORG", "New Organization");
        organization.Type(kOrganizationName, "NewCo");
        organization.Type(kFirstGroup, "HQ");
        organization.Type(kFirstServer, "S1");
        FinishWithSuccess(organization);
        // Selecting the parent node and refreshing it brings the new organization into the tree,
        // so that Open can walk down to it.
        frame.SelectNode(IDC_TREE_PANE, {kPatterns, "*"});
        frame.Command(ID_REFRESH);
        // The single row is HQ, the first group named in the wizard.
        Open(kNewCo, 1);

        const Window group = New("ZELGROUP", "New Group");
        group.Type(kGroupName, "Dev");
        group.Type(kGroupServer, "S1");
        FinishWithSuccess(group);
        frame.Command(ID_REFRESH);
        Open(kDev, 1);
    }

    void CreateObjects()
    {
        const Window list = New("ZelList", "New List");
        list.Type(kListName, "Staff");
        // No success message is answered here, unlike for the containers: the list's property
        // sheet follows the wizard at once.
        list.CloseWith(kFinishButton);
        const Window sheet = Window::Await("List Properties of Staff@Dev@NewCo");
        sheet.Type(kNewMember, "Ann@Sales@Acme");
        sheet.Click(kAddMember);
        sheet.CloseWith(IDOK);

        const Window nickname = New("ZELNICK", "New NickName");
        nickname.Type(kRealName, "Staff");
        nickname.Type(kNickname, "crew");
        nickname.CloseWith(kFinishButton);
        frame.Command(ID_REFRESH);
        // One row was there when Dev was opened; Staff and crew make three.
        AwaitRows(3);
    }
};

TEST_F(ObjectsInTheConsole, AreCreatedRenamedMovedAndDeleted)
{
    for (const std::string& module : kModules)
        ModuleRecord(module).WriteString(record::kPath, "C:\\Orvex\\" + module + ".dll");
    // The run with /init must end before Start, and it needs the module paths recorded above.
    process = base::StartProcess(kProgram + std::string(" /init"));
    AwaitExit();
    Start();
    ASSERT_NO_FATAL_FAILURE(CreateContainers());
    ASSERT_NO_FATAL_FAILURE(CreateObjects());

    OnRow("Staff@Dev@NewCo", ID_NICKNAMES);
    const Window nicknames = Window::Await("Nickname Properties of Staff@Dev@NewCo");
    EXPECT_THAT(nicknames.Column(kNicknamesFound), ElementsAre("crew@Dev@NewCo"));
    nicknames.CloseWith(IDOK);
    OnRow("crew@Dev@NewCo", ID_DELETE);
    AnswerMessageBox(IDYES);
    // Rows go from three to two with the nickname, then to one with the list.
    AwaitRows(2);

    OnRow("Staff@Dev@NewCo", ID_RENAME);
    const Window rename = Window::Await("Rename List");
    rename.Type(kNewListName, "Team");
    rename.CloseWith(IDOK);
    OnRow("Team@Dev@NewCo", ID_DELETE);
    AnswerMessageBox(IDYES);
    AwaitRows(1);

    // The two rows are HQ and Dev.
    Open(kNewCo, 2);
    OnRow("Dev@NewCo", ID_MOVE);
    const Window move = Window::Await("Move Group");
    move.Choose(kMoveTo, "S2");
    move.CloseWith(IDOK);
    OnRow("Dev@NewCo", ID_PROPERTIES);
    const Window sheet = Window::Await("Group Properties of Dev@NewCo");
    // The group was created on S1, so S2 in a newly opened sheet shows that the move took effect.
    EXPECT_EQ(sheet.Text(kHomeServer), "S2");
    sheet.CloseWith(IDOK);
    OnRow("Dev@NewCo", ID_DELETE);
    AnswerMessageBox(IDYES);
    AWAIT_THAT(Children(kNewCo), ElementsAre("HQ@NewCo"));
}

} // namespace
} // namespace console

// The module inside the installed console.
#include "modules/user/resource.h"
#include "orvex/login.h"
#include "platform/base/fixed_string.h"
#include "tests/console/running_console.h"

namespace console {
namespace {

using test::Window;
using testing::Contains;

// Drives the user module through the console's own windows: the toolbar creates a user, the
// property sheet changes it, and menu commands rename and delete it. The helpers act on the frame
// that is open at the time, so a console must be running with the group opened. The test ends one
// console and starts another in between, which shows that the changes were stored and not merely
// displayed.
class UsersInTheConsole : public RunningConsole {
protected:
    // The list may still be filling, so the name is awaited before it is selected. The command
    // then acts on that selection.
    void OnUser(const std::string& name, UINT command)
    {
        AWAIT_THAT(Names(), Contains(name));
        frame.SelectRow(IDC_LIST_PANE, name);
        frame.Command(command);
    }

    void Create()
    {
        frame.Command(frame.ToolbarCommands(ID_ADMIN_TOOLBAR).front());
        const Window wizard = Window::Await("New User");
        wizard.Type(IDC_USER_NAME, "Cy");
        wizard.Type(IDC_USER_PASSWORD, "first");
        wizard.Type(IDC_USER_VERIFY, "first");
        wizard.Check(IDC_COPY_PROFILE);
        wizard.Type(IDC_SOURCE_USER, "Ann");
        EXPECT_THAT(wizard.Lines(IDC_COLLECTIONS), Contains("Contact"));
        wizard.Click(test::kNextButton);
        wizard.CloseWith(test::kFinishButton);
        frame.Command(ID_REFRESH);
    }

    // Apply is clicked once at the end, so the changes of five pages have to be stored together.
    static void ChangeEveryPage(const Window& sheet)
    {
        sheet.Type(IDC_DESCRIPTION, "New clerk");
        sheet.ShowTab("Profile");
        sheet.Type(IDC_PROFILE, "SETMAIL Mail@Sales@Acme\r\n");
        sheet.ShowTab("Password");
        sheet.Type(IDC_NEW_PASSWORD, "second");
        sheet.Type(IDC_VERIFY_PASSWORD, "second");
        sheet.ShowTab("Login Restrictions");
        sheet.Check(IDC_MACINTOSH, false);
        sheet.ShowTab("Login Times");
        sheet.Click(IDC_FORCE_LOGOUT);
        sheet.Click(test::kApplyButton);
    }

    // The name is taken by value because the login call wants a writable buffer.
    static VEV_STATUS LogIn(base::FixedString<VEV_NAME_SIZE> name, const char* password)
    {
        uint16_t passwordState = 0;
        char lastLogin[VEV_LOCAL_LAST_LOGIN_SIZE];
        return VevPcLogin(name.data(), password, &passwordState, lastLogin);
    }
};

TEST_F(UsersInTheConsole, AreCreatedChangedLoggedInRenamedAndDeleted)
{
    ModuleRecord("ZelUser").WriteString(record::kPath, "C:\\Orvex\\ZelUser.dll");
    // The registration above has to exist before this run, which must end before the console
    // proper starts.
    process = base::StartProcess(kProgram + std::string(" /init"));
    AwaitExit();
    Start();
    Open(kSales, kMembersOfSales);

    Create();
    OnUser("Cy@Sales@Acme", ID_PROPERTIES);
    const Window sheet = Window::Await("User Properties of Cy@Sales@Acme");
    ChangeEveryPage(sheet);
    sheet.ShowTab("Mailbox");
    sheet.Type(IDC_MESSAGE_LIMIT, "500");
    sheet.CloseWith(IDOK);
    frame.Screenshot("user console");
    Exit();

    // The lab's own login is given up, so that the new password is tried on its own, and is
    // restored for the second console.
    lab.LogOut();
    EXPECT_EQ(LogIn("Cy@Sales@Acme", "second"), VEV_OK);
    lab.LogIn();

    Start();
    // One row more than at first, which is Cy.
    Open(kSales, kMembersOfSales + 1);
    OnUser("Cy@Sales@Acme", ID_RENAME);
    const Window rename = Window::Await("Rename User");
    rename.Type(IDC_NEW_NAME, "Cyrus");
    rename.CloseWith(IDOK);
    OnUser("Cyrus@Sales@Acme", ID_DELETE);
    test::AnswerMessageBox(IDYES);
    AwaitRows(kMembersOfSales);
}

} // namespace
} // namespace console

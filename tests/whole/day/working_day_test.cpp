// One day on a workstation that starts bare. The test links nothing of the product: it only works its programs.
#include "console/optimizer/resource.h"
#include "platform/base/files.h"
#include "tests/console/module_records.h"
#include "tests/setup/support/install_set_fixture.h"

#include <algorithm>

namespace test {
namespace {

using testing::Contains;
using testing::HasSubstr;

// The programs' headers use the same names for different ids.
constexpr UINT kTree = 0xE901, kList = 0xE902, kAdminToolbar = 59398, kExit = 0xE141;
constexpr UINT kProperties = 32777, kRefresh = 32783, kAttributes = 32837, kAudit = 32858;
constexpr UINT kGroupName = 1695, kGroupServer = 1675, kServiceName = 1118, kStartService = 1046, kProgress = 2302;
constexpr UINT kListName = 1016, kNewMember = 1001, kAddMember = 1010;
constexpr UINT kUserName = 816, kUserPassword = 806, kUserVerify = 807, kProfile = 911;
constexpr UINT kAttributeTree = 1000, kOpenAs = 1006, kOpenAttribute = 1022, kValue = 59649, kSave = 0xE103;
constexpr UINT kLoginName = 801, kLoginPassword = 803, kProfileLines = 201;
constexpr UINT kRecipient = 102, kMessageToSend = 105, kMessageShown = 101;

const std::string kApps = "C:\\orvex\\apps\\";
const std::string kUser = "Ren\xE9"
                          "e Roy@Design@Acme";
constexpr char kPassword[] = "cr\xE8me-7";
constexpr char kTelephone[] = "+1 555 0199";
const Texts kAcme{"Dirvale Patterns", "*", "Acme"};
const Texts kDesign{"Dirvale Patterns", "*", "Acme", "Design@Acme"};

void RunCommand(const std::string& command)
{
    EXPECT_EQ(RunningProgram("C:\\windows\\system32\\cmd.exe", "cmd /c " + command).ExitCode(), 0u) << command;
}

void InstallClient()
{
    const auto setup = Start(kSetup);
    Welcome().CloseWith(IDOK);
    AnswerSettings(/*withProgramGroup*/ false, /*withWindowsLogon*/ true);
    Window::Await(kComplete).CloseWith(IDCANCEL);
    ASSERT_EQ(setup.ExitCode(), 0u);
    Restart();
}

/// In the dialog that is coming up. Returns what the profile reported.
Texts LogIn(const std::string& user, const std::string& password)
{
    const auto dialog = Window::Await("Log In to ORVEX");
    dialog.Type(kLoginName, user);
    dialog.Type(kLoginPassword, password);
    dialog.Click(IDOK);
    const auto profile = Window::Await("ORVEX Login Profile");
    Await("the profile to end", [&] { return profile.IsEnabled(IDOK); });
    const Texts lines = profile.Lines(kProfileLines);
    profile.CloseWith(IDOK);
    dialog.AwaitClosed();
    return lines;
}

void LogOut()
{
    const auto logout = Start(kApps + "logout.exe");
    AnswerMessageBox(IDYES);
    EXPECT_EQ(logout.ExitCode(), 0u);
}

std::string DismissMessage()
{
    const auto box = Window::Await("ORVEX Message");
    const std::string text = box.Text(kMessageShown);
    box.CloseWith(IDOK);
    return text;
}

void AddMember(const std::string& list)
{
    const auto sheet = Window::Await("List Properties of " + list);
    sheet.Type(kNewMember, kUser);
    sheet.Click(kAddMember);
    sheet.CloseWith(IDOK);
}

class Console {
public:
    Console() { m_frame.SelectNode(kTree, kAcme); }

    void CreateGroup() const
    {
        const auto wizard = New("ZELGROUP", "New Group");
        wizard.Type(kGroupName, "Design");
        wizard.Type(kGroupServer, "S1");
        wizard.Click(kFinishButton);
        EXPECT_THAT(AnswerMessageBox(), HasSubstr("successfully created"));
        AwaitEnd(wizard);
        m_frame.Command(kRefresh);
    }

    void OpenGroup() const
    {
        m_frame.SelectNode(kTree, kDesign);
        AwaitRow("AdminList@Design@Acme");
    }

    void CreateFileService() const
    {
        const auto wizard = New("ZelFS", "New File Service");
        wizard.Type(kServiceName, "Drawings");
        for (int page = 0; page < 4; ++page)
            wizard.Click(kNextButton);
        wizard.Check(kStartService);
        wizard.Click(kNextButton);
        EXPECT_EQ(wizard.Lines(kProgress).back(), "Started Drawings@Design@Acme");
        wizard.Click(IDCANCEL);
        AwaitEnd(wizard);
    }

    void CreateUser() const
    {
        const auto wizard = New("ZelUser", "New User");
        wizard.Type(kUserName, kUser);
        wizard.Type(kUserPassword, kPassword);
        wizard.Type(kUserVerify, kPassword);
        wizard.Click(kNextButton);
        wizard.Click(kFinishButton);
        AwaitEnd(wizard);
        m_frame.Command(kRefresh);

        OnRow(kUser, kProperties);
        const auto sheet = Window::Await("User Properties of " + kUser);
        sheet.ShowTab("Profile");
        sheet.Type(kProfile,
                   "SETDRIVE F Drawings@Design@Acme\r\nSETPRINT LPT2 Laser@Sales@Acme /d:1\r\nSETMSGS ON /WAIT\r\n");
        sheet.CloseWith(IDOK);
    }

    /// The user is on the new list, and looks after the group.
    void CreateList() const
    {
        const auto wizard = New("ZelList", "New List");
        wizard.Type(kListName, "Team");
        wizard.CloseWith(kFinishButton);
        AddMember("Team@Design@Acme");
        OnRow("AdminList@Design@Acme", kProperties);
        AddMember("AdminList@Design@Acme");
    }

    /// The attribute editor, on the user's telephone number.
    Window OpenTelephone() const
    {
        OnRow(kUser, kAttributes);
        const auto open = Window::Await("Open attribute");
        open.SelectNode(kAttributeTree, {kUser, "Contact", "Telephone"});
        open.Choose(kOpenAs, "String attribute");
        open.CloseWith(kOpenAttribute);
        const auto editor = Window::Await("Dirvale Attribute Editor - ");
        Await("the value", [&] { return editor.StatusPanes()[2] == "Read"; });
        return editor;
    }

    void ExpectCleanAudit() const
    {
        m_frame.Focus(kTree);
        m_frame.Command(kAudit);
        const auto audit = Window::Await("Processing *@Design@Acme");
        Await("the audit", [&] { return audit.IsEnabled(IDC_REPORT); });
        EXPECT_EQ(audit.Text(IDC_USERS), "1");
        EXPECT_EQ(audit.Text(IDC_LISTS), "2");
        for (const UINT finding : {IDC_INVALID_MEMBERS, IDC_NICKNAME_MEMBERS, IDC_NESTED_LISTS, IDC_ORPHANED_NICKNAMES,
                                   IDC_NESTED_NICKNAMES, IDC_USERS_DISABLED, IDC_OLD_LOGINS, IDC_OLD_PASSWORDS})
            EXPECT_EQ(audit.Text(finding), "0") << "field " << finding;
        audit.CloseWith(IDCANCEL);
    }

    void Exit() const
    {
        PostMessageA(m_frame.Handle(), WM_COMMAND, kExit, 0);
        EXPECT_EQ(m_program.ExitCode(), 0u);
    }

private:
    /// The New buttons are in the order of the modules that have one.
    Window New(std::string_view module, const char* title) const
    {
        Texts modules = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, console::kModulesKey).SubkeyNames();
        std::erase_if(modules, [](const std::string& name) {
            return !console::ModuleRecord(name).ReadDword(console::record::kCreatable).value_or(0);
        });
        m_frame.Command(
            m_frame.ToolbarCommands(kAdminToolbar).at(std::ranges::find(modules, module) - modules.begin()));
        return Window::Await(title);
    }

    /// The console runs one wizard at a time.
    static void AwaitEnd(const Window& wizard)
    {
        Await("the wizard to end", [&] { return !IsWindow(wizard.Handle()); });
    }

    void AwaitRow(const std::string& name) const
    {
        Await(name, [&] { return testing::Matches(Contains(name))(m_frame.Column(kList)); });
    }

    void OnRow(const std::string& name, UINT command) const
    {
        AwaitRow(name);
        m_frame.SelectRow(kList, name);
        m_frame.Command(command);
    }

    const RunningProgram m_program = Start("C:\\Admin\\ZELAPP.exe");
    const Window m_frame = Window::Await("Browsing - ");
};

class WorkingDay : public LabTest {
protected:
    void Administer() const
    {
        // The logon to Windows has started login, with the print redirector and the message pop-up.
        LogIn("Admin", lab.Command("directory.password", lab::kAdministrator));
        const Console console;
        console.CreateGroup();
        console.OpenGroup();
        console.CreateFileService();
        console.CreateUser();
        console.CreateList();
        const auto editor = console.OpenTelephone();
        editor.Type(kValue, kTelephone);
        editor.Command(kSave);
        EXPECT_THAT(editor.StatusPanes()[0], HasSubstr("has been saved."));
        editor.Close();
        console.Exit();
        LogOut();
    }

    void Work() const
    {
        const auto login = Start(kApps + "login.exe");
        EXPECT_THAT(LogIn(kUser, kPassword), Contains(HasSubstr("Drawings@Design@Acme")));
        EXPECT_EQ(login.ExitCode(), 1u);
        RunCommand("echo Chair, seen from above>F:\\chair.txt");
        const std::string drawing = "Chair, seen from above\r\n";
        EXPECT_EQ(base::ReadWholeFile("C:\\volumes\\drawings@design@acme\\chair.txt"), drawing);

        RunCommand("copy /b F:\\chair.txt LPT2");
        EXPECT_EQ(DismissMessage(), "Job 1 is queued on Laser@Sales@Acme.");
        EXPECT_EQ(lab.Command("print.data", "Laser@Sales@Acme", 1), drawing);

        const auto sendmsg = Start(kApps + "sendmsg.exe");
        const auto dialog = Window::Await("Send a Message");
        dialog.Type(kRecipient, "Team");
        dialog.Type(kMessageToSend, "The chair is done.");
        dialog.Click(IDOK);
        EXPECT_THAT(DismissMessage(), HasSubstr("The chair is done."));
        dialog.CloseWith(IDCANCEL);
    }

    static void Audit()
    {
        const Console console;
        console.OpenGroup();
        console.ExpectCleanAudit();
        const auto editor = console.OpenTelephone();
        EXPECT_EQ(editor.Text(kValue), kTelephone);
        editor.Close();
        console.Exit();
    }
};

TEST_F(WorkingDay, GoesFromSetupToItsRemoval)
{
    ASSERT_NO_FATAL_FAILURE(InstallClient());
    RunCommand("C:\\Admin\\install_console.cmd");
    Administer();
    Work();
    Audit();
    LogOut();
    EXPECT_FALSE(base::FolderExists("F:\\"));

    EXPECT_EQ(Start(kSetup, "/UNINSTALL").ExitCode(), 0u);
    Restart();
    EXPECT_FALSE(base::FolderExists("C:\\orvex"));
    EXPECT_FALSE(base::FileExists(base::JoinPath(base::SystemFolder(), "orxapi32.dll")));
}

} // namespace
} // namespace test

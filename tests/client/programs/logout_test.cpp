/*
 * Runs the logout programs of the Windows NT and Windows 95 clients and judges them by their
 * windows, their exit codes and who is logged in afterwards. Only the switch parser is called
 * directly. The other tests prepare a login and drives through the toolkit and the lab, launch the
 * program with Start, and answer its windows before they ask for the exit code. The codes seen
 * here are 0 for a logout, 1 for nobody logged in, 2 for open files, 5 for a failure and 6 for a
 * logout declined or refused.
 */
#include "client/programs/logout/options.h"
#include "client/programs/logout/resources/resource_ids.h"
#include "platform/base/library.h"
#include "tests/client/programs/program_test.h"

namespace test {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

TEST(LogoutSwitches, AreReadUpToTheFirstThatIsWrong)
{
    // Reading ends at the first wrong switch, and what was read before it stays. In "/PARENT:66
    // /NCX /NC" the parent is taken, /NCX ends the reading, and the /NC behind it no longer turns
    // confirmation off. A parent of 0 is wrong in the same way.
    const struct {
        const char* text;
        // When true, words that are not switches are passed over, such as the quoted program path;
        // when false, "now" ends the reading before /NC.
        bool skipOtherWords;
        uintptr_t parent;
        bool confirm;
    } kCases[] = {
        {R"("C:\My Client\logout.exe" /nc /Parent:66)", true, 66, false},
        {"/PARENT:66/NC", false, 66, false},
        {"/PARENT:0 /NC", true, 0, true},
        {"/PARENT:66 /NCX /NC", true, 66, true},
        {"now /NC", false, 0, true},
        {"  ", false, 0, true},
    };
    for (const auto& [text, skipOtherWords, parent, confirm] : kCases) {
        const logout::Options read = logout::ParseSwitches(text, skipOtherWords);
        EXPECT_EQ(reinterpret_cast<uintptr_t>(read.parent), parent) << text;
        EXPECT_EQ(read.confirm, confirm) << text;
    }
}

using Logout = BothClients;
// ClientName goes by position, so kNt must stay first or the tests would carry the other client's
// name.
INSTANTIATE_TEST_SUITE_P(, Logout, testing::Values(kNt, k95), ClientName);

TEST_P(Logout, RefusesWhileFilesAreOpenAndShowsThem)
{
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    ASSERT_EQ(VevSetDriveMapping(kDriveF, kDocs, "\\Plans\\Q4"), VEV_OK);
    ASSERT_EQ(VevSetDriveMapping(kDriveF + 1, kDocs, ""), VEV_OK);
    ASSERT_EQ(VevSetDriveMapping(kDriveF + 2, "Manuals@Support@Acme", ""), VEV_OK);
    // The drive after F: gets no open files, and therefore must not appear in the dialog's list.
    for (const auto& [drive, files] : {std::pair{kDriveF, 2}, {kDriveF + 2, 1}, {VEV_DRIVE_WITHOUT_LETTER, 1}})
        lab.Command("drives.open-files", drive, files);

    const auto logout = Start(GetParam(), "logout", "/NC");
    const Window dialog = Window::Await("Files Are Still Open");
    dialog.Screenshot("logout-drives");
    EXPECT_THAT(dialog.Lines(IDC_DRIVES),
                ElementsAre("F: Docs@Sales@Acme\\plans\\q4", "H: Manuals@Support@Acme", "\\\\ Tolmar ORVEX Network"));
    // Heights are asked line by line because the entry for F:, which includes a folder, is twice
    // as tall as the one for H:.
    const auto height = [list = dialog.Item(IDC_DRIVES).Handle()](int line) {
        return SendMessageA(list, LB_GETITEMHEIGHT, line, 0);
    };
    EXPECT_EQ(height(0), 2 * height(1));

    // Nothing has been chosen yet, so the button acts on the first entry, F:.
    dialog.Click(IDC_SHOW_FILES);
    Window files = Window::Await("Open Files on Drive F:");
    files.Screenshot("logout-files");
    EXPECT_THAT(files.Lines(IDC_FILES), ElementsAre("\\Reports\\Week 1.doc", "\\Reports\\Week 2.doc"));
    files.CloseWith(IDOK);

    // More names than the redirector can hand over.
    lab.Command("drives.open-files", VEV_DRIVE_WITHOUT_LETTER, 5000);
    dialog.Choose(IDC_DRIVES, "\\\\ Tolmar ORVEX Network");
    dialog.Click(IDC_SHOW_FILES);
    files = Window::Await("Open Files Without a Drive Letter");
    // When the names cannot be fetched, the list holds one line that says so instead of staying
    // empty.
    EXPECT_THAT(files.Lines(IDC_FILES), ElementsAre(HasSubstr("cannot be read")));
    files.CloseWith(IDOK);

    dialog.Click(IDC_HELP_BUTTON);
    EXPECT_THAT(lab::HostCalls("help"), Contains(EndsWith(IsNt() ? "secondar 1 16" : "login.hlp 1 4294967295")));
    dialog.Close();
    EXPECT_EQ(logout.ExitCode(), 2u);
    EXPECT_EQ(LoggedInUser(), kAnn);
}

using LogoutNt = ProgramTest;

TEST_F(LogoutNt, AsksFirstAndNeverClaimsALogoutThatFailed)
{
    // The credential is lost, but not the drive.
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    ASSERT_EQ(VevSetDriveMapping(kDriveF, kDocs, ""), VEV_OK);
    lab.LogOut();
    const auto needless = Start(kNt, "logout");
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("Nobody is logged in"));
    EXPECT_EQ(needless.ExitCode(), 1u);
    // The drive is gone although there was no login to end: the program cleans up even when it
    // reports exit code 1.
    EXPECT_FALSE(base::FolderExists("F:\\"));

    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    const auto declined = Start(kNt, "logout");
    AnswerMessageBox(IDNO);
    EXPECT_EQ(declined.ExitCode(), 6u);
    {
        // An event of its name keeps everybody from the lock at once.
        const base::KernelHandle obstacle(CreateEventA(nullptr, FALSE, FALSE, "__VEV_LOCK_LOGIN__$Ann@Sales@Acme"));
        const auto failing = Start(kNt, "logout", "/NC");
        // The status window has to be seen before the message box is answered, because the program
        // ends after that.
        EXPECT_EQ(Window::Await("ORVEX Logout").Text(IDC_STATUS), "Logging Ann@Sales@Acme out...");
        EXPECT_THAT(AnswerMessageBox(), EndsWith("ERRORCODE: 65535"));
        EXPECT_EQ(failing.ExitCode(), 5u);
    }
    EXPECT_EQ(LoggedInUser(), kAnn);

    const auto logout = Start(kNt, "logout");
    AnswerMessageBox(IDYES);
    EXPECT_EQ(logout.ExitCode(), 0u);
    EXPECT_EQ(LoggedInUser(), "");
}

TEST_F(LogoutNt, LeavesALoginAloneThatIsUnderWay)
{
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    lab.LogOut();
    // Holding the general login lock keeps the background login of Sam from finishing while logout
    // runs.
    base::Handle<void*, VevReleaseLockout> earlierLogin(VevLockoutOtherUsers("__VEV_LOCK_LOGIN__", 0));
    const Background login([&] { EXPECT_EQ(LogIn(kSam), VEV_OK); });
    const auto logout = Start(kNt, "logout");
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("Nobody is logged in"));
    // The lock is released before the join, as the login is waiting for it.
    earlierLogin.Reset();
    login.Join();
    EXPECT_EQ(LoggedInUser(), kSam);
}

using Logout95 = ProgramTest;

TEST_F(Logout95, LeavesTheLoginOfTheWindowsLogonAloneUnlessEnabled)
{
    const WNDCLASSA windowClass{
        .lpfnWndProc = DefWindowProcA, .hInstance = base::ThisModule(), .lpszClassName = "ORVEXWindowClass"};
    RegisterClassA(&windowClass);
    // Stands in for the window that the provider keeps after a Windows logon. It is found by its
    // class and title, so both must match the provider's.
    const base::Handle<HWND, DestroyWindow> provider(CreateWindowA(
        "ORVEXWindowClass", "TolmarORVEXLogonWindow", 0, 0, 0, 0, 0, nullptr, nullptr, base::ThisModule(), nullptr));
    SetWindowLongPtrA(provider.Get(), GWLP_USERDATA, -1);
    ASSERT_EQ(LogIn(kAnn), VEV_OK);

    const auto refused = Start(k95, "logout", "/NC");
    // The message comes in spite of /NC, which drops the question but not a refusal.
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("log off Windows"));
    EXPECT_EQ(refused.ExitCode(), 6u);
    EXPECT_EQ(LoggedInUser(), kAnn);

    // The window still exists here, so the setting alone makes the difference.
    Settings("Vev\\Client").WriteDword("AlwaysEnableLogout", TRUE);
    EXPECT_EQ(Start(k95, "logout", "/NC").ExitCode(), 0u);
    EXPECT_EQ(LoggedInUser(), "");
}

} // namespace
} // namespace test

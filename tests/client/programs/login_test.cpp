/*
 * Starts the login program, and in places logout, as separate processes and drives them through
 * their windows as a user would; only the switch table calls the parser directly. A typical case
 * prepares users and profiles through the client calls and the lab, starts a program with a
 * command line, answers its windows in the order they appear, then checks the exit code and who is
 * logged in. The login state is shared between this process and the started programs, so either
 * side can log a user in or out under the other. Current folder and environment variables are
 * inherited by what is started, so cases that change them put them back on leaving.
 */
#include "client/programs/login/options.h"
#include "client/programs/login/resources/resource_ids.h"
#include "platform/base/profile_file.h"
#include "platform/base/protected_text.h"
#include "platform/base/scope_exit.h"
#include "tests/client/programs/program_test.h"

namespace test {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

constexpr char kDialog[] = "Log In to ORVEX";
constexpr char kProfile[] = "ORVEX Login Profile";
constexpr char kRefusal[] = "Login Refused";
// Armed with lab.FailNext to make a login attempt end in a chosen status, whatever password was
// typed.
constexpr lab::Target kBeginLogin = LoginProcedure(37);

/// The profile's window, once the profile has run.
Window FinishedProfile()
{
    const Window window = Window::Await(kProfile);
    // The OK button being enabled is the sign of the end. Reading the profile's lines or clicking
    // OK before that would race with a profile still running.
    Await("the profile to end", [&] { return window.IsEnabled(IDOK); });
    return window;
}

// Suits only submissions whose click returns promptly. Where OK starts another program and waits
// for it, the message has to be posted instead, as the expired password case does.
void Submit(const Window& dialog, const std::string& user, const std::string& password)
{
    dialog.Type(IDC_USER, user);
    dialog.Type(IDC_PASSWORD, password);
    dialog.Click(IDOK);
}

// Asks through the client API in this process, yet sees the attempts made in the login program's
// process, because both share the counter.
uint16_t FailedLogins()
{
    uint16_t count = 0;
    VevGetGlobalVar(VEV_VAR_FAILED_LOGINS, &count, sizeof count);
    return count;
}

// Switches begin with a slash or a hyphen and ignore case, but count only as whole words. In the
// first row neither "-files" in the path, "-go" inside the name, "/go" inside the password nor
// "/gone" is taken for a switch.
TEST(LoginSwitches, AreFoundAnywhereInTheLine)
{
    const struct {
        const char* line;
        // Decides whether quotes enclose a value. Without it the value of /USERNAME:"Sam Delgado"
        // stops at the blank and keeps its quote, giving "Sam with the quote in front. With it the
        // quotes are dropped, and an unclosed one takes in the rest of the line, so a /GO behind
        // it becomes part of the name.
        bool quotedValues;
        // User, password and last login separated by bars, then a word for each flag that is set.
        // A hyphen stands for no last login at all. The password is cut to 15 characters: the 18
        // of 0123456789abcdefgh become 0123456789abcde. The value of /PROCPROF: runs to the end of
        // the line, so "Daily /GO" is all last login and sets no flag for /GO.
        const char* expected;
    } kCases[] = {
        {R"("C:\x-files\login.exe" -username:Ann-go /Password:a/go /gone)", false, "Ann-go|a/go|-|"},
        {"/GO\r\n/changepwd /PWDEXPIRED", false, "||-| go change expired"},
        {"/PASSWORD:0123456789abcdefgh", false, "|0123456789abcde|-|"},
        {"/PROCPROF:Daily /GO", false, "||Daily /GO| profile"},
        {"/CHANGEPWD /PROCPROF /GO:x", false, "||-| change profile"},
        {R"(/USERNAME:"Sam Delgado" /PASSWORD:"a /GO")", true, "Sam Delgado|a /GO|-|"},
        {R"(/USERNAME:"Sam Delgado" /GO)", false, "\"Sam||-| go"},
        {R"(/USERNAME:"Sam /GO)", true, "Sam /GO||-|"},
        {"login /", true, "||-|"},
    };
    for (const auto& [line, quotedValues, expected] : kCases) {
        const login::Options read = login::ParseCommandLine(line, quotedValues);
        EXPECT_EQ(base::Format("%s|%s|%s|%s%s%s%s", read.user.c_str(), read.password.c_str(),
                               read.lastLogin.value_or("-").c_str(), read.beginAtOnce ? " go" : "",
                               read.changePassword ? " change" : "", read.passwordExpired ? " expired" : "",
                               read.profileOnly ? " profile" : ""),
                  expected)
            << line;
    }
}

using Login = BothClients;
// Each TEST_P below runs once with the NT client and once with the Windows 95 client, which
// GetParam() tells apart.
INSTANTIATE_TEST_SUITE_P(, Login, testing::Values(kNt, k95), ClientName);

TEST_P(Login, RunsTheProfileAndCountsNewMailAndLogoutUndoesIt)
{
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    const char profile[] = "SETDRIVE F Docs@Sales@Acme\nSETMAIL Mail@Sales@Acme\nSET DESK=214\n";
    // The size passed includes the terminating null, as sizeof a character array does.
    ASSERT_EQ(VevSetDvProfile(kAnn, profile, sizeof profile), VEV_OK);
    // Login must find nobody logged in here; otherwise it would first ask whether to log the
    // present user out.
    VevPcLogout();
    // Ann has one new message to begin with, as the /PROCPROF case shows, so this one makes the
    // two that the profile's last line reports.
    lab.Command("mail.post", kSam, kAnn, "Lunch", "At noon?");

    const auto login = Start(GetParam(), "login", "/USERNAME:Ann@Sales@Acme /PASSWORD:" + PasswordOf(kAnn) + " /GO");
    const Window window = FinishedProfile();
    window.Screenshot("login-profile");
    EXPECT_EQ(window.Text(IDC_USER), kAnn);
    EXPECT_THAT(window.Text(IDC_LAST_LOGIN), HasSubstr(":"));
    EXPECT_THAT(window.Lines(IDC_PROFILE_LINES), Contains(HasSubstr(kDocs)));
    EXPECT_EQ(window.Lines(IDC_PROFILE_LINES).back(), "You have 2 new mail messages.");
    EXPECT_EQ(lab.Command("mail.sessions"), "0");
    // The login dialog stays open behind the profile's window but takes no input until that window
    // is closed.
    EXPECT_FALSE(IsWindowEnabled(Window::Await(kDialog).Handle()));
    window.Click(IDC_HELP_BUTTON);
    EXPECT_THAT(lab::HostCalls("help"), Contains(IsNt() ? "help C:\\Orvex\\Resource\\USA\\LOGIN.HLP>secondar 1 9"
                                                        : "help C:\\Orvex95\\help\\login.hlp 1 9"));
    window.Click(IDOK);
    // An exit code of 1 does not prove a login: declining the logout question and running out of
    // attempts give it too. That is why the user is checked as well.
    EXPECT_EQ(login.ExitCode(), 1u);
    EXPECT_EQ(LoggedInUser(), kAnn);
    EXPECT_TRUE(base::FolderExists("F:\\"));

    EXPECT_EQ(Start(GetParam(), "logout", "/NC").ExitCode(), 0u);
    EXPECT_EQ(LoggedInUser(), "");
    EXPECT_FALSE(base::FolderExists("F:\\"));
    // ReadString gives an optional, so this expects the value to be gone, not merely empty.
    EXPECT_FALSE(base::RegistryKey::Open(HKEY_CURRENT_USER, "Environment").ReadString("DESK"));
}

TEST_P(Login, TakesItsDefaultsFromTheIniFileAndClosesByItself)
{
    const base::ProfileFile ini("ORVEX.INI");
    ini.Write("Login", "username", "Ann");
    // Written unprotected on purpose: the dialog must come up with its password field empty. Only
    // the form made by ProtectText below is accepted.
    ini.Write("Login", "password", PasswordOf(kAnn));
    {
        const auto login = Start(GetParam(), "login");
        const Window dialog = Window::Await(kDialog);
        EXPECT_EQ(dialog.Text(IDC_USER), "Ann");
        EXPECT_EQ(dialog.Text(IDC_PASSWORD), "") << "a password in the clear counts as none";
        dialog.Click(IDCANCEL);
        EXPECT_EQ(login.ExitCode(), 0u);
    }

    ini.Write("Login", "password", base::ProtectText(PasswordOf(kAnn)));
    // Has the effect of /GO: login starts with the stored name and password, and nobody has to
    // click OK.
    ini.Write("Login", "BeginLogin", "1");
    // No window is answered in the last run, so the profile's window has to close on its own
    // timeout. The NT client reads a single value, the Windows 95 client a switch and a value.
    if (IsNt()) {
        Settings("Login").WriteDword("StatusDialogTimeout", 1);
    } else {
        Settings("Vev\\Client").WriteDword("TimeoutStatus", TRUE);
        Settings("Vev\\Client").WriteDword("TimeoutValue", 1);
    }
    EXPECT_EQ(Start(GetParam(), "login").ExitCode(), 1u);
    // The ini file holds only the short name "Ann", but the user logged in is known by the full
    // name.
    EXPECT_EQ(LoggedInUser(), kAnn);
}

// Three runs against a present user: the question is declined, then accepted while open files
// stand in the way, then accepted with the way clear.
TEST_P(Login, LogsThePresentUserOutOnlyWhenAskedAndAble)
{
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    // The current folder must have no say in which logout runs.
    PlaceCopy("C:\\Lab\\labrecord.exe", "C:\\Elsewhere\\logout.exe");
    // Programs started from here inherit this folder, so a logout.exe looked up by bare name could
    // be found in it.
    SetCurrentDirectoryA("C:\\Elsewhere");
    const base::ScopeExit leave([] { SetCurrentDirectoryA("C:\\"); });

    const auto declined = Start(GetParam(), "login");
    EXPECT_THAT(AnswerMessageBox(IDNO), StartsWith("Ann@Sales@Acme is already logged in"));
    EXPECT_EQ(declined.ExitCode(), 1u);

    // Open files make the logout ask before it goes on. Closing that window makes the logout fail,
    // and login must then report the failure and end with Ann still logged in.
    lab.Command("drives.open-files", VEV_DRIVE_WITHOUT_LETTER, 1);
    const auto hindered = Start(GetParam(), "login");
    AnswerMessageBox(IDYES);
    Window::Await("Files Are Still Open").CloseWith(IDOK);
    EXPECT_THAT(AnswerMessageBox(), EndsWith("code 2."));
    EXPECT_EQ(hindered.ExitCode(), 1u);
    EXPECT_EQ(LoggedInUser(), kAnn);

    lab.Command("drives.open-files", VEV_DRIVE_WITHOUT_LETTER, 0);
    const auto login = Start(GetParam(), "login");
    AnswerMessageBox(IDYES);
    const Window dialog = Window::Await(kDialog);
    EXPECT_EQ(LoggedInUser(), "");
    // The copy placed in the current folder is the recorder, whose starts are listed under "run".
    // An empty list proves that the real logout was used.
    EXPECT_THAT(lab::HostCalls("run"), IsEmpty());

    // Another program is quicker.
    lab.LogIn(kSam);
    // Sam was logged in while the dialog stood open, after login had made sure that nobody was.
    // Login must end without replacing him.
    dialog.Click(IDOK);
    EXPECT_EQ(login.ExitCode(), 1u);
    EXPECT_EQ(LoggedInUser(), kSam);
}

using LoginNt = ProgramTest;

TEST_F(LoginNt, StartsTheNextUsersProgramsWithoutTheFormerOnesEnvironment)
{
    ASSERT_EQ(LogIn(lab::kAdministrator), VEV_OK);
    // /WAIT holds the profile until cmd has ended, so the file is complete by the time the
    // profile's window can be closed.
    const char former[] = "SET TEAM=admins", next[] = "POSTLOGIN /NT /WAIT cmd /c set > C:\\inherited.txt";
    ASSERT_EQ(VevSetDvProfile(lab::kAdministrator, former, sizeof former), VEV_OK);
    ASSERT_EQ(VevSetDvProfile(kAnn, next, sizeof next), VEV_OK);
    // Run in this process, so that TEAM enters the test's own environment and from there that of
    // the login program.
    ASSERT_EQ(VevProcessProfile(lab::kAdministrator, nullptr, nullptr, false), VEV_OK);

    // Login inherits it from this process, as from Explorer.
    ASSERT_EQ(base::ReadEnvironment("TEAM"), "admins");
    // The logout happens in another process and cannot clear the variable here, so later cases
    // would inherit it.
    const base::ScopeExit forget([] { SetEnvironmentVariableA("TEAM", nullptr); });
    const auto login = Start(kNt, "login", "/USERNAME:Ann@Sales@Acme /PASSWORD:" + PasswordOf(kAnn) + " /GO");
    AnswerMessageBox(IDYES);
    FinishedProfile().Click(IDOK);
    EXPECT_EQ(login.ExitCode(), 1u);
    const auto inherited = base::ReadWholeFile("C:\\inherited.txt");
    ASSERT_TRUE(inherited);
    EXPECT_THAT(*inherited, Not(HasSubstr("TEAM=")));
}

TEST_F(LoginNt, KeepsTheEnvironmentUntilTheLogoutOrTheProfileHasRun)
{
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    const char profile[] = "SET TEAM=sales", next[] = "SET TEAM=support";
    ASSERT_EQ(VevSetDvProfile(kAnn, profile, sizeof profile), VEV_OK);
    ASSERT_EQ(VevProcessProfile(kAnn, nullptr, nullptr, false), VEV_OK);
    const auto team = [] { return base::RegistryKey::Open(HKEY_CURRENT_USER, "Environment").ReadString("TEAM"); };
    {
        // An event of its name keeps everybody from the lock at once.
        const base::KernelHandle obstacle(CreateEventA(nullptr, FALSE, FALSE, "__VEV_LOCK_LOGIN__$Ann@Sales@Acme"));
        const auto over = Start(kNt, "login");
        AnswerMessageBox(IDYES);
        EXPECT_THAT(AnswerMessageBox(), EndsWith("ERRORCODE: 65535"));
        EXPECT_THAT(AnswerMessageBox(), EndsWith("code 5."));
        EXPECT_EQ(over.ExitCode(), 1u);
        // The logout failed, so the user is still logged in and must keep the variables of the
        // profile.
        EXPECT_EQ(team(), "sales");

        // The lock is still obstructed. Clearing the old variables before the profile is sure to
        // run would lose TEAM here.
        const auto again = Start(kNt, "login", "/PROCPROF");
        FinishedProfile().Click(IDOK);
        EXPECT_EQ(again.ExitCode(), 0u);
        EXPECT_EQ(team(), "sales");
    }
    ASSERT_EQ(VevSetDvProfile(kAnn, next, sizeof next), VEV_OK);
    const auto again = Start(kNt, "login", "/PROCPROF");
    FinishedProfile().Click(IDOK);
    EXPECT_EQ(again.ExitCode(), 0u);
    // With the lock free again the new profile runs and its value replaces "sales".
    EXPECT_EQ(team(), "support");
}

TEST_F(LoginNt, AProgramOfTheProfileMayLogTheUserOut)
{
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    const char profile[] = "POSTLOGIN /NT /WAIT C:\\Orvex\\logout.exe /NC\nPOSTLOGIN /NT /WAIT cmd /c md C:\\late";
    ASSERT_EQ(VevSetDvProfile(kAnn, profile, sizeof profile), VEV_OK);
    // Losing the user halfway is no error for the caller: processing ends early but still returns
    // VEV_OK. The folder C:\late would betray that the second line was carried out.
    EXPECT_EQ(VevProcessProfile(kAnn, nullptr, nullptr, false), VEV_OK);
    EXPECT_EQ(LoggedInUser(), "");
    EXPECT_FALSE(base::FolderExists("C:\\late")) << "a program was started for a user who had left";
}

TEST_F(LoginNt, ExplainsEachFailureAndStopsAfterThree)
{
    const auto login = Start(kNt, "login");
    const Window dialog = Window::Await(kDialog);
    EXPECT_THAT(dialog.Text(IDC_VERSION), HasSubstr("8.56"));

    Submit(dialog, "Ann", "wrong");
    Window refusal = Window::Await(kRefusal);
    refusal.Screenshot("login-refusal");
    EXPECT_THAT(refusal.Text(IDC_REFUSAL), HasSubstr("full name"));
    refusal.CloseWith(IDOK);
    EXPECT_TRUE(dialog.HasFocus(IDC_PASSWORD));
    EXPECT_EQ(dialog.Text(IDC_PASSWORD), "");
    const uint16_t failures = FailedLogins();
    // The refusal has just emptied the password field, so this repeats OK with no password. Such a
    // submission must not count as a failed login.
    dialog.Send(WM_COMMAND, IDOK);
    EXPECT_EQ(FailedLogins(), failures) << "an Enter key held too long would use up the attempts";
    dialog.Type(IDC_USER, kAnn);
    dialog.Type(IDC_PASSWORD, "a guess!");
    dialog.Screenshot("login");

    // Only the Windows 95 client can update itself.
    for (const VEV_STATUS status : {VEV_LOGIN_CLIENT_OUTDATED, VEV_LOGIN_NOT_ALLOWED, VEV_LOGIN_NOT_ALLOWED}) {
        // The password submitted is right, so the armed status alone causes the failure, and its
        // number must close the message. Arming covers one request and is therefore repeated in
        // each round.
        lab.FailNext(kBeginLogin, status);
        Submit(dialog, kAnn, PasswordOf(kAnn));
        EXPECT_THAT(AnswerMessageBox(), EndsWith(base::Format(" ERRORCODE: %u", status)));
        EXPECT_TRUE(dialog.HasFocus(IDC_PASSWORD));
    }

    // Nothing is armed this time and the password is right, yet login refuses, because the
    // permitted failures are used up. The hint about the full name is absent since the full name
    // was given. Closing this refusal ends the program.
    Submit(dialog, kAnn, PasswordOf(kAnn));
    refusal = Window::Await(kRefusal);
    EXPECT_THAT(refusal.Text(IDC_REFUSAL), Not(HasSubstr("full name")));
    refusal.Click(IDCANCEL);
    EXPECT_EQ(login.ExitCode(), 1u);
    EXPECT_EQ(LoggedInUser(), "");
}

TEST_F(LoginNt, LetsNobodyPastAnExpiredPassword)
{
    // Control numbers in the window of the program that changes the password, not in login's own
    // dialog.
    constexpr UINT kOld = 1001, kNew = 1002, kConfirmation = 1003;
    constexpr char kChange[] = "Change ORVEX Password";
    const uint16_t no = FALSE, yes = TRUE;
    lab.LogIn();
    VEV_DV_SESS session;
    ASSERT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_ANSI, nullptr, &session), VEV_OK);
    // Done by the administrator, whom lab.LogIn() logs in by default. He must be logged out again
    // before login starts, or it would ask about him first.
    ASSERT_EQ(VevSetSDvUserAttrib2(&session, kAnn, "", "00000000", &no, &yes), VEV_OK);
    VevEndDvSession(&session);
    lab.LogOut();

    const auto login = Start(kNt, "login");
    const Window dialog = Window::Await(kDialog);
    const auto submit = [&] {
        dialog.Type(IDC_USER, kAnn);
        dialog.Type(IDC_PASSWORD, PasswordOf(kAnn));
        // A click would not return before the other program has ended.
        PostMessageA(dialog.Handle(), WM_COMMAND, IDOK, 0);
        return Window::Await(kChange);
    };
    // Giving up the change must lead to a logout and back to the login dialog, which the second
    // submission then uses again.
    submit().Click(IDCANCEL);
    EXPECT_FALSE(IsWindowEnabled(dialog.Handle()));
    Window::Await("Password Expired").Click(IDOK);
    Window::Await("Your Passwords").CloseWith(IDOK);
    // The logout follows the closing of the last message without a window to wait for, so the
    // state itself is polled.
    Await("the logout", [] { return LoggedInUser().empty(); });
    EXPECT_THAT(lab.Requests(LoginProcedure(10)), IsEmpty()) << "the profile has run";

    const Window change = submit();
    change.Type(kOld, PasswordOf(kAnn));
    change.Type(kNew, "blue7");
    change.Type(kConfirmation, "blue7");
    change.Click(IDOK);
    Window::Await("Your Passwords").CloseWith(IDOK);
    FinishedProfile().Click(IDOK);
    EXPECT_EQ(login.ExitCode(), 1u);
    // Joined into one string so that a mismatch shows both the user and the password now in force.
    EXPECT_EQ(LoggedInUser() + ' ' + PasswordOf(kAnn), "Ann@Sales@Acme blue7");
}

TEST_F(LoginNt, RunsOnlyTheProfileForItsStarter)
{
    const std::string path = "C:\\Orvex\\login.exe";
    // A recorder takes the place of wowexec.exe, so that its starts can be counted. Both runs of
    // login below must start it once.
    PlaceRecorder(base::JoinPath(base::SystemFolder(), "wowexec.exe"));
    const base::ScopeExit remove([] { DeleteFileA(base::JoinPath(base::SystemFolder(), "wowexec.exe").c_str()); });
    {
        // Nobody is logged in here. The profile's window still appears, shows the error in place
        // of the profile and leaves the exit code at 0.
        const RunningProgram login(path, "/PROCPROF");
        const Window window = FinishedProfile();
        EXPECT_EQ(window.Text(IDC_LAST_LOGIN), "Not known");
        EXPECT_THAT(window.Lines(IDC_PROFILE_LINES), ElementsAre("  ", HasSubstr("could not be run (error 1822)")));
        window.Close();
        EXPECT_EQ(login.ExitCode(), 0u);
    }

    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    const auto remembered = base::RegistryKey::Open(HKEY_CURRENT_USER, "SOFTWARE\\Tolmar\\DVDA", KEY_ALL_ACCESS);
    // A stale value from another service, which login must overwrite while the profile runs.
    remembered.WriteString("DefaultService", "Former@Sales@Acme");
    // /PROCPROF: has to come last, because everything after its colon, blanks included, is the
    // text shown as the last login.
    const RunningProgram login(path, "/CHANGEPWD /PROCPROF:Mon Dec 21 09:15:00 2026");
    // Without /PWDEXPIRED a cancelled change is no obstacle, and the profile runs all the same.
    Window::Await("Change ORVEX Password").Click(IDCANCEL);
    Window::Await("Your Passwords").CloseWith(IDOK);
    const Window window = FinishedProfile();
    EXPECT_EQ(window.Text(IDC_LAST_LOGIN), "Mon Dec 21 09:15:00 2026");
    EXPECT_EQ(window.Lines(IDC_PROFILE_LINES).back(), "You have one new mail message.");
    EXPECT_EQ(remembered.ReadString("DefaultService"), "Assistance@Sales@Acme");
    window.Click(IDCANCEL);
    EXPECT_EQ(login.ExitCode(), 0u);
    EXPECT_EQ(LoggedInUser(), kAnn);
    // Polled because the recorder is a process of its own and may write its entry after login has
    // ended. One entry comes from each run.
    Await("wowexec", [] { return lab::HostCalls("run wowexec.exe").size() == 2; });
}

using Login95 = ProgramTest;

TEST_F(Login95, HasWindowsChangeThePassword)
{
    lab.Command("login.advise-change", kSam);
    const auto login =
        Start(k95, "login", "/USERNAME:\"Sam Delgado@Support@Acme\" /PASSWORD:\"" + PasswordOf(kSam) + "\" /GO");
    const Window window = FinishedProfile();
    // This client leaves the change to Windows. The lab only records the request, with the
    // provider and the user it was made for.
    EXPECT_THAT(lab::HostCalls("password"), ElementsAre("password ORXNET32 Sam Delgado@Support@Acme"));
    const uint16_t failures = 2;
    // Set after the login has succeeded but before the window closes, so the 0 below shows that
    // the counter is cleared when the program finishes.
    VevSetGlobalVar(VEV_VAR_FAILED_LOGINS, &failures, sizeof failures);
    window.Click(IDOK);
    EXPECT_EQ(login.ExitCode(), 1u);
    EXPECT_EQ(LoggedInUser(), kSam) << "the change was only advised";
    EXPECT_EQ(FailedLogins(), 0);

    // The same request for a change, now with the password marked as expired: login logs Sam out
    // instead of keeping him, and no profile window has to be answered.
    EXPECT_EQ(Start(k95, "login", "/CHANGEPWD /PWDEXPIRED /PROCPROF:x").ExitCode(), 0u);
    EXPECT_EQ(LoggedInUser(), "");
}

TEST_F(Login95, HandsAnOutdatedClientToTheUpdate)
{
    Settings("Vev\\Client").WriteString("DestDir", "C:\\My Client");
    PlaceRecorder("C:\\My Client\\REVUPDATE.EXE");
    // Armed for every attempt, since login is started twice in this case.
    lab.FailNext(kBeginLogin, VEV_LOGIN_CLIENT_OUTDATED, kAlways);
    EXPECT_EQ(Start(k95, "login", "/USERNAME:Ann /GO").ExitCode(), 0u);
    EXPECT_THAT(lab::HostCalls("run"),
                ElementsAre("run REVUPDATE.EXE in C:\\My Client:\"C:\\My Client\\REVUPDATE.EXE\" /AUTO"));

    // With the update program gone its start fails. Login names it in the caption of a message and
    // still ends with 0.
    DeleteFileA("C:\\My Client\\REVUPDATE.EXE");
    const auto login = Start(k95, "login", "/USERNAME:Ann /GO");
    EXPECT_EQ(AnswerCaptionedMessageBox().caption, "REVUPDATE");
    EXPECT_EQ(login.ExitCode(), 0u);
}

TEST_F(Login95, KnowsItsVersionWithoutASetupLibraryAndAsksForTheFullName)
{
    const std::string path = base::ReadEnvironment("PATH").value_or("");
    const base::ScopeExit restorePath([&] { SetEnvironmentVariableA("PATH", path.c_str()); });
    // Leaves only the system folder to be searched, so login has to find its version number
    // without the library.
    SetEnvironmentVariableA("PATH", "C:\\windows\\system32");
    const auto login = Start(k95, "login");
    const Window dialog = Window::Await(kDialog);
    EXPECT_THAT(dialog.Text(IDC_VERSION), HasSubstr("8.56"));
    Submit(dialog, "Ann", PasswordOf(kAnn));
    const Window refusal = Window::Await(kRefusal);
    EXPECT_THAT(refusal.Text(IDC_REFUSAL), HasSubstr("full name"));
    refusal.CloseWith(IDOK);
    // A refusal leaves the dialog usable, so the full name can be tried in the same run.
    Submit(dialog, kAnn, PasswordOf(kAnn));
    FinishedProfile().CloseWith(IDOK);
    EXPECT_EQ(login.ExitCode(), 1u);
    EXPECT_EQ(LoggedInUser(), kAnn);
}

TEST_F(Login95, NeitherProgramRunsFromTheNetworkFilesDrive)
{
    lab.LogIn();
    // Names C as the drive of the network files, which is where the programs under test lie, so
    // both must refuse to run.
    Settings("Vev\\Client").WriteString("ORVEXFiles", "C");
    for (const char* program : {"login", "logout"}) {
        const auto refused = Start(k95, program, "/NC");
        EXPECT_EQ(AnswerCaptionedMessageBox().caption, base::ToUpper(program));
        EXPECT_EQ(refused.ExitCode(), 0u);
    }
    // Shows that the refused logout did nothing: the administrator is still logged in.
    EXPECT_EQ(LoggedInUser(), lab::kAdministrator);
}

} // namespace
} // namespace test

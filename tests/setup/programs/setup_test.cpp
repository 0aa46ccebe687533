// A first installation, its removal, and the ways in which it does not happen.
#include "lab/shared/host_calls.h"
#include "orvex/client_common.h"
#include "platform/base/library.h"
#include "setup/passes/resources/resource_ids.h"
#include "tests/setup/support/install_set_fixture.h"
#include "tests/support/staged_files.h"

namespace test {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

/// As the Event Viewer words an event of the client.
std::string EventText(DWORD id, const char* insert)
{
    const std::string file = Value(kServices + "EventLog\\Application\\" VEV_EVENT_SOURCE, "EventMessageFile");
    const base::Library messages(LoadLibraryExA(file.c_str(), nullptr, LOAD_LIBRARY_AS_DATAFILE));
    char text[MAX_PATH] = "";
    FormatMessageA(FORMAT_MESSAGE_FROM_HMODULE | FORMAT_MESSAGE_ARGUMENT_ARRAY, messages.Get(), id, 0, text,
                   sizeof text, reinterpret_cast<va_list*>(const_cast<char**>(&insert)));
    return text;
}

TEST_F(InstallSet, InstallsAClientThatLogsInAndRemovesItAgain)
{
    const auto setup = Start(kSetup);
    const auto welcome = Window::Await(kWelcome);
    EXPECT_EQ(welcome.Text(IDC_VERSION), "8.56(0)");
    welcome.Screenshot("setup_welcome");
    const auto path = Welcome();
    EXPECT_EQ(path.Text(kPathField), home);
    path.CloseWith(IDOK);
    const auto second = Start(kSetup);
    EXPECT_EQ(AnswerMessageBox(), "Setup is already running.");
    EXPECT_EQ(second.ExitCode(), 1u);
    AnswerSettings(/*withProgramGroup*/ true, /*withWindowsLogon*/ true);
    const auto complete = Window::Await(kComplete);
    complete.Click(IDC_PASS_HELP);
    EXPECT_THAT(lab::HostCalls("help"), Contains("help C:\\orvex\\Resource\\USA\\ORXSETUP.HLP>main 1 35"));
    complete.CloseWith(IDCANCEL);
    ASSERT_EQ(setup.ExitCode(), 0u);

    EXPECT_EQ(Value(kTolmar, "Version"), "85650");
    EXPECT_THAT(FilesIn(home), AllOf(Contains("boot"), Not(Contains(HasSubstr("$")))));
    EXPECT_TRUE(KeyExists("SOFTWARE\\Program Groups\\ORVEX"));
    EXPECT_EQ(Value("SOFTWARE\\Classes\\Drive\\shellex\\PropertySheetHandlers\\Orvex", nullptr),
              "{43D936E0-7BBC-11CE-A7FD-00001B50F81A}");
    for (const char* library : {"orxpsh.dll", "orxcmh.dll", "orxprn32.dll", "wshorx.dll", "orxperf.dll", "orxlsa.dll"})
        EXPECT_TRUE(base::FileExists(base::JoinPath(base::SystemFolder(), library))) << library << " is registered";
    EXPECT_THAT(EventText(VEV_EVENT_PRINT_ERROR, "jam"), HasSubstr("The print redirector failed: jam"));
    EXPECT_THAT(lab::HostCalls("restart"), IsEmpty());
    const auto tooEarly = Start(kSetup, "/UNINSTALL");
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("waiting for Windows to be restarted"));
    EXPECT_EQ(tooEarly.ExitCode(), 1u);

    // The starter leaves the pop-up program and the print redirector running, for the removal to stop.
    Restart();
    Window::Await("Log In to ORVEX").CloseWith(IDCANCEL);
    const auto login = Start(home + "\\apps\\login.exe", "/USERNAME:Ann /PASSWORD:tulip-42 /GO");
    const auto profile = Window::Await("ORVEX Login Profile");
    Await("the profile to end", [&] { return profile.IsEnabled(IDOK); });
    profile.CloseWith(IDOK);
    EXPECT_EQ(login.ExitCode(), 1u);
    EXPECT_TRUE(GetLogicalDrives() & 1 << ('Z' - 'A'));

    Key(kWinlogon).WriteString("GinaDLL", "c:\\orxgina.dll");
    const auto refused = Start(kSetup, "-uninstall");
    EXPECT_EQ(AnswerMessageBox(), "Cannot uninstall ORVEX client with ORVEX GINA installed.");
    EXPECT_EQ(refused.ExitCode(), 1u);
    Key(kWinlogon).DeleteValue("GinaDLL");
    Uninstall();
    EXPECT_FALSE(GetLogicalDrives() & 1 << ('Z' - 'A')) << "Ann was logged out";
}

TEST_F(InstallSet, CancelOrAFailureLeavesNothingBehind)
{
    // Without a home directory, neither may be taken for the client's.
    base::CreateFolders("C:\\boot");
    PlaceRecorder("C:\\OLDREVRM.EXE");
    const struct {
        const char* switches;
        const char* missingFile;
        std::function<void()> user;
    } kCases[] = {
        {"", "C:\\Set\\FILES\\GUISETUP.exe", [] {}},
        {"", "", [] { Window::Await(kWelcome).CloseWith(IDCANCEL); }},
        {"", "", [] { ExitSetup(Welcome()); }},
        {"/NETWORK", "",
         [] {
             Welcome().CloseWith(IDOK);
             ExitSetup(Window::Await("Orvex Communications"));
         }},
        {"/NETWORK", "C:\\Set\\FILES\\language.ini",
         [] {
             Welcome().CloseWith(IDOK);
             EXPECT_THAT(AnswerMessageBox(), HasSubstr("could not copy its own files"));
         }},
        {"", "C:\\Set\\FILES\\login.exe",
         [] {
             Welcome().CloseWith(IDOK);
             AnswerSettings();
             EXPECT_THAT(AnswerMessageBox(), HasSubstr("Error copying file"));
         }},
    };
    for (const auto& [switches, missingFile, user] : kCases) {
        SCOPED_TRACE(std::string(switches) + ' ' + missingFile);
        const Moved file(missingFile);
        const auto setup = Start(kSetup, switches);
        user();
        EXPECT_EQ(setup.ExitCode(), 1u);
        ExpectFormerState();
    }
    EXPECT_THAT(lab::HostCalls("run"), IsEmpty());
}

} // namespace
} // namespace test

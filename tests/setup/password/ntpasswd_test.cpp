#include "lab/shared/host_calls.h"
#include "platform/base/registry.h"
#include "platform/base/scope_exit.h"
#include "platform/base/strings.h"
#include "setup/password/resources/resource_ids.h"
#include "tests/api/login/login_test.h"
#include "tests/support/running_program.h"
#include "tests/support/window_driver.h"

namespace test {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr char kChange[] = "Change ORVEX Password";
constexpr lab::Target kSetPassword{VEV_SERVICE_DIRECTORY, 11};
constexpr lab::Target kVerifyPassword{VEV_SERVICE_DIRECTORY, 12};

RunningProgram Start(const std::string& mode)
{
    return {"C:\\Orvex\\NTPASSWD.exe", "ntpasswd " + mode};
}

void UseWindowsLogon(bool used)
{
    base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Login").WriteDword("UseWindowsNtLogon", used);
}

void Submit(const std::string& old, const std::string& wanted, const std::string& confirmation)
{
    const Window dialog = Window::Await(kChange);
    dialog.Type(IDC_OLD_PASSWORD, old);
    dialog.Type(IDC_NEW_PASSWORD, wanted);
    dialog.Type(IDC_CONFIRMATION, confirmation);
    dialog.Click(IDOK);
}

std::string DismissError()
{
    const Window dialog = Window::Await("Password Error");
    const std::string text = dialog.Text(IDC_ERROR);
    dialog.CloseWith(IDOK);
    return text;
}

/// Which passwords the last dialog reports as changed.
Texts DismissResult()
{
    const Window dialog = Window::Await("Your Passwords");
    Texts changed;
    for (const auto& [id, name] : {std::pair{IDC_NETWORK_RESULT, "network"}, {IDC_WINDOWS_RESULT, "Windows"}}) {
        if (dialog.Text(id) == base::Format("Your %s password has been changed.", name))
            changed.push_back(name);
    }
    dialog.CloseWith(IDOK);
    return changed;
}

class Ntpasswd : public LoginTest {
protected:
    Ntpasswd()
    {
        lab.LogIn(kAnn);
        UseWindowsLogon(true);
    }

    const std::string old = PasswordOf(kAnn);
};

TEST_F(Ntpasswd, ChangesBothPasswordsOnceTheEntriesAreRight)
{
    const auto program = Start("MUST");
    const Window dialog = Window::Await(kChange);
    dialog.Screenshot("ntpasswd");
    EXPECT_EQ(dialog.Text(IDC_USER), kAnn);
    EXPECT_THAT(dialog.Text(IDC_INTRODUCTION), HasSubstr("has expired"));

    // Only what was wrong has to be typed again.
    Submit("wrong", "blue7", "Blue7");
    Window::Await("Password Error").Screenshot("ntpasswd-error");
    EXPECT_THAT(DismissError(), HasSubstr("differ"));
    // One Enter too many.
    dialog.Send(WM_COMMAND, IDOK);
    EXPECT_THAT(lab.Requests(kVerifyPassword), IsEmpty());
    EXPECT_TRUE(dialog.HasFocus(IDC_NEW_PASSWORD));
    dialog.Type(IDC_NEW_PASSWORD, "blue7");
    dialog.Type(IDC_CONFIRMATION, "blue7");
    dialog.Click(IDOK);
    EXPECT_THAT(DismissError(), HasSubstr("old password"));
    EXPECT_THAT(lab.Requests(kSetPassword), IsEmpty());
    EXPECT_TRUE(dialog.HasFocus(IDC_OLD_PASSWORD));
    dialog.Type(IDC_OLD_PASSWORD, old);
    dialog.Click(IDCANCEL);
    Window::Await("Password Expired").CloseWith(IDCANCEL);
    dialog.CloseWith(IDOK);

    const Window result = Window::Await("Your Passwords");
    result.Screenshot("ntpasswd-result");
    result.Click(IDHELP);
    EXPECT_THAT(DismissResult(), ElementsAre("network", "Windows"));
    EXPECT_EQ(program.ExitCode(), 0u);
    EXPECT_EQ(PasswordOf(kAnn), "blue7");
    EXPECT_THAT(lab::HostCalls("windows-password"),
                ElementsAre(EndsWith('\\' + base::WindowsUserName() + ' ' + old + " blue7")));
    EXPECT_THAT(lab::HostCalls("help"), ElementsAre("help C:\\Orvex\\resource\\USA\\login.hlp 1 8"));
}

TEST_F(Ntpasswd, WindowsFollowsOnlyAChangeThatTheNetworkTook)
{
    lab.FailNext(kSetPassword, VEV_DV_BAD_NEW_PASSWORD);
    const auto refused = Start("MUST");
    Submit(old, "a", "a");
    EXPECT_THAT(DismissError(), HasSubstr("network did not take"));
    EXPECT_THAT(DismissResult(), IsEmpty());
    EXPECT_EQ(refused.ExitCode(), 1u);
    EXPECT_THAT(lab::HostCalls("windows-password"), IsEmpty());

    SetEnvironmentVariableA("LAB_REFUSE_WINDOWS_PASSWORD", "1");
    const auto halfDone = Start("MUST");
    SetEnvironmentVariableA("LAB_REFUSE_WINDOWS_PASSWORD", nullptr);
    Submit(old, "blue7", "blue7");
    EXPECT_THAT(DismissError(), HasSubstr("Windows did not take"));
    EXPECT_THAT(DismissResult(), ElementsAre("network"));
    EXPECT_EQ(halfDone.ExitCode(), 0u) << "login would log the user out";
}

TEST_F(Ntpasswd, TheUsersChoiceForWindowsSurvivesAMistake)
{
    const auto program = Start("");
    Window::Await(kChange).Check(IDC_WINDOWS_TOO, false);
    Submit(old, "blue7", "");
    DismissError();
    Submit(old, "blue7", "blue7");
    EXPECT_THAT(DismissResult(), ElementsAre("network"));
    EXPECT_THAT(lab::HostCalls("windows-password"), IsEmpty());
}

TEST_F(Ntpasswd, AWarningMayBeIgnored)
{
    constexpr WPARAM kAboutCommand = 0x10;
    UseWindowsLogon(false);
    const auto program = Start("WARN");
    const Window dialog = Window::Await(kChange);
    EXPECT_FALSE(dialog.IsChecked(IDC_WINDOWS_TOO));
    dialog.Send(WM_SYSCOMMAND, kAboutCommand);
    const Window about = Window::Await("About NTPASSWD");
    EXPECT_THAT(about.Text(IDC_VERSION), HasSubstr("8.56"));
    about.CloseWith(IDOK);
    dialog.CloseWith(IDCANCEL);
    EXPECT_THAT(DismissResult(), IsEmpty());
    EXPECT_EQ(program.ExitCode(), 0u);
}

TEST_F(Ntpasswd, NeedsAUserAndTheDirectory)
{
    lab.SetServerUp("S1", false);
    lab.SetServerUp("S2", false);
    const auto cutOff = Start("MUST");
    EXPECT_THAT(DismissError(), HasSubstr("cannot be reached"));
    EXPECT_THAT(DismissResult(), IsEmpty());
    EXPECT_GT(cutOff.ExitCode(), 1u);

    lab.LogOut();
    const auto nobody = Start("MUST");
    EXPECT_THAT(DismissError(), HasSubstr("Nobody is logged in"));
    EXPECT_THAT(DismissResult(), IsEmpty());
    EXPECT_EQ(nobody.ExitCode(), 1u);
}

TEST_F(Ntpasswd, AnOldWindowsKeepsItsPassword)
{
    const auto windows =
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion");
    const std::string version = windows.ReadString("CurrentVersion").value();
    windows.WriteString("CurrentVersion", "3.50");
    const base::ScopeExit restore([&] { windows.WriteString("CurrentVersion", version); });

    const auto program = Start("MUST");
    const Window dialog = Window::Await(kChange);
    dialog.Screenshot("ntpasswd-old-windows");
    EXPECT_FALSE(dialog.IsEnabled(IDC_WINDOWS_TOO));
    Submit(old, "blue7", "blue7");
    EXPECT_THAT(DismissResult(), ElementsAre("network"));
    EXPECT_THAT(lab::HostCalls("windows-password"), IsEmpty());
}

} // namespace
} // namespace test

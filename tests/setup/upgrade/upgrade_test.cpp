// The other roads to an installed client, and what setup does over one.
#include "lab/shared/host_calls.h"
#include "platform/base/late_call.h"
#include "setup/passes/resources/resource_ids.h"
#include "tests/setup/support/install_set_fixture.h"
#include "tests/support/staged_files.h"
#include "tests/support/workstation_service.h"

namespace test {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;

TEST_F(InstallSet, FromTheNetworkItMovesToTheLocalDiskAndAnUpgradeKeepsTheSettings)
{
    const std::string kAutoexec = "C:\\windows\\system32\\autoexec.nt", formerAutoexec = Content(kAutoexec);
    const std::string kProviders = kControl + "NetworkProvider\\Order";
    home = "C:\\Orvex Cli\xE9nt";
    base::CreateFolders("C:\\volumes");
    {
        // The set lies under C:\volumes for this scope only; the later steps find it at C:\Set
        // again.
        const Moved set("C:\\Set", "C:\\volumes\\set");
        const auto setup = Start("\\\\Dirvale\\set\\setup.exe");
        ChoosePath(Welcome(), home);
        Window::Await("Orvex Communications");
        // The path recorded is the one on the local disk, not the share that setup was started
        // from.
        EXPECT_EQ(Value(kTolmar + "Setup", "SetupPath"), home + "\\Setup");
        AnswerSettings(/*withProgramGroup*/ true);
        Window::Await(kComplete).CloseWith(IDOK);
        EXPECT_EQ(setup.ExitCode(), 0u);
    }
    EXPECT_EQ(lab::HostCalls("restart").size(), 1u);
    Restart();

    // Taken after the restart, as the state that the failed upgrade below must leave untouched.
    const State installed = MachineState(home);
    {
        // With one library gone from the set, setup gets past the settings and fails only while it
        // copies files.
        const Moved library("C:\\Set\\FILES\\ORXNT.dll");
        const auto setup = Start(kSetup);
        Welcome().CloseWith(IDOK);
        AnswerSettings();
        EXPECT_THAT(AnswerMessageBox(), HasSubstr("Error copying file"));
        EXPECT_EQ(setup.ExitCode(), 1u);
    }
    EXPECT_THAT(Differences(installed, MachineState(home)), IsEmpty());
    Restart();

    // The user has chosen an order, and has no use for DOS programs.
    Key(kProviders).WriteString("ProviderOrder", "LanmanWorkstation,OrvexWorkstation");
    // Undoes what the installation did to this file, so that the check after the upgrade shows
    // whether setup changed it again.
    PlaceFile(kAutoexec, formerAutoexec);
    // While this handle is open, Windows could not finish deleting the service, so an upgrade that
    // deleted and created it anew would fail. The optional lets the handle be closed before the
    // restart.
    std::optional<base::Service> user(std::in_place, VEV_WORKSTATION_SERVICE, SERVICE_QUERY_STATUS);

    const auto setup = Start(kSetup, "/N");
    const auto path = Welcome();
    EXPECT_THAT(path.Text(kPathNote), HasSubstr("keep its settings"));
    path.CloseWith(IDOK);
    Window::Await("Orvex Communications");
    EXPECT_EQ(WorkstationServiceState(), DWORD{SERVICE_RUNNING}) << "it serves the set";
    EXPECT_EQ(AnswerSettings(/*withProgramGroup*/ true), "Sales@Acme");
    Window::Await(kComplete).CloseWith(IDCANCEL);
    EXPECT_EQ(setup.ExitCode(), 0u);
    user.reset();
    EXPECT_EQ(Value(kProviders, "ProviderOrder"), "LanmanWorkstation,OrvexWorkstation");
    EXPECT_EQ(Content(kAutoexec), formerAutoexec);
    Restart();
    EXPECT_EQ(WorkstationServiceState(), DWORD{SERVICE_RUNNING});
    Uninstall();
}

/// A service of the client's name that somebody has open, so that Windows cannot finish its deletion.
base::ServiceHandle DeletedService()
{
    // DeleteService only marks the service. Its name stays taken until the last handle is closed,
    // so the caller decides with the returned handle how long the obstacle lasts.
    base::ServiceHandle service(CreateServiceA(base::OpenServiceManager(SC_MANAGER_ALL_ACCESS).Get(),
                                               VEV_WORKSTATION_SERVICE, nullptr, SERVICE_ALL_ACCESS,
                                               SERVICE_WIN32_OWN_PROCESS, SERVICE_DEMAND_START, SERVICE_ERROR_NORMAL,
                                               "C:\\Lab\\labservice.exe", nullptr, nullptr, nullptr, nullptr, nullptr));
    EXPECT_TRUE(DeleteService(service.Get()));
    return service;
}

// Meets the same obstacle at two moments: before setup starts, when it refuses at once, and after
// its first dialogs, when registering the service fails.
TEST_F(InstallSet, SetupFailsWhenItsServiceCannotBeRegistered)
{
    auto deleted = DeletedService();
    const auto refused = Start(kSetup);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("waiting for Windows to be restarted"));
    EXPECT_EQ(refused.ExitCode(), 1u);
    // Closing the last handle lets the deletion finish, so that the second run gets as far as its
    // dialogs.
    deleted.Reset();

    const auto setup = Start(kSetup);
    Welcome().CloseWith(IDOK);
    Window::Await("Orvex Communications");
    // Setup has passed its check at the start by now, so it meets the marked service only when it
    // registers its own.
    deleted = DeletedService();
    AnswerSettings();
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("did not accept the client's service"));
    EXPECT_EQ(setup.ExitCode(), 1u);
    deleted.Reset();
    Restart();
    // Uninstalling has to cope with what the failed setup left behind.
    Uninstall();
}

TEST_F(InstallSet, TheNetworkControlPanelInstallsItAndAPatchReplacesFilesOnly)
{
    const base::LateCall<BOOL WINAPI(DWORD, char**, const char**)> install("C:\\Set\\OEMINST.DLL", "VevOeminst");
    ASSERT_TRUE(install);
    const char* result = nullptr;
    {
        // Without the program to run, the call returns FALSE and explains itself through `result`.
        const Moved program(kSetup);
        EXPECT_FALSE(install(0, nullptr, &result));
        EXPECT_STREQ(result, "Can't execute ORVEX installation application");
    }
    // The call returns only when setup has ended, so it runs on another thread while this one
    // answers the dialogs. That thread writes `result`, which may be read again only after Join.
    const Background panel([&] { EXPECT_TRUE(install(0, nullptr, &result)); });
    Window::Await("Install Directory").CloseWith(IDOK);
    AnswerSettings();
    panel.Join();
    EXPECT_STREQ(result, "Ok");
    Restart();

    // A recorded version that the patch is not made for brings a message instead of the welcome
    // window, yet the exit code is 0.
    Key(kTolmar).WriteDword("Version", 70650);
    const auto misfit = StartPass("/PASS2 /PATCH");
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("another version"));
    EXPECT_EQ(misfit.ExitCode(), 0u);

    Key(kTolmar).WriteDword("Version", 85650);
    // Damaged on purpose: the comparison after the patch then proves that the file was replaced,
    // not merely left alone.
    PlaceFile(home + "\\orxbind.inf", "damaged");
    const auto patch = StartPass("/PASS2 /PATCH");
    const auto welcome = Window::Await(kWelcome);
    EXPECT_EQ(welcome.Text(IDC_KIND_OF_SETUP), "Update");
    welcome.CloseWith(IDOK);
    Window::Await(kComplete).CloseWith(IDCANCEL);
    EXPECT_EQ(patch.ExitCode(), 0u);
    EXPECT_EQ(Content(home + "\\orxbind.inf"), Content("C:\\Set\\FILES\\orxbind.inf"));
    // The patch showed no settings dialog, and the login settings from the installation are still
    // there.
    EXPECT_EQ(Value(kTolmar + "Login", "Groups"), "Sales@Acme");
    Restart();

    // A folder that is in use goes at the restart.
    SetCurrentDirectoryA((home + "\\apps").c_str());
    EXPECT_EQ(Start(kSetup, "/UNINSTALL").ExitCode(), 0u);
    // A process keeps its current directory open, so the test has to leave the folder before the
    // restart can remove it.
    SetCurrentDirectoryA("C:\\");
    Restart();
    ExpectFormerState();
}

} // namespace
} // namespace test

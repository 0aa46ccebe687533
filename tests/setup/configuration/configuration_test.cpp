// The two setup programs that stay with an installed client.
#include "lab/shared/host_calls.h"
#include "orvex/setup.h"
#include "setup/configuration/resources/resource_ids.h"
#include "setup/library/resources/resource_ids.h"
#include "tests/setup/support/machine_state.h"
#include "tests/support/lab_test.h"
#include "tests/support/running_program.h"
#include "tests/support/staged_files.h"
#include "tests/support/workstation_service.h"

namespace test {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class ClientConfiguration : public AdminTest {
protected:
    ClientConfiguration() { Key(kNetworkCards + "\\1").WriteString("ServiceName", "Net1"); }

    void Post(UINT message, WPARAM wParam, LPARAM lParam = 0) const
    {
        PostMessageA(panel.Handle(), message, wParam, lParam);
    }

    RunningProgram program{"C:\\Orvex\\CLIENTCFG.exe", "CLIENTCFG /DEBUG"};
    Window panel = Window::Await("ORVEX\xAE Setup");
};

TEST_F(ClientConfiguration, StoresTheWorkstationsSettingsEachTime)
{
    const auto edit = [&](bool withWindowsLogon, UINT button) {
        Post(WM_LBUTTONDBLCLK, MK_LBUTTON, MAKELPARAM(40, 20));
        const auto dialog = Window::Await("Orvex Workstation");
        dialog.Type(IDC_SEARCH_GROUP_1, "Support@Acme");
        dialog.Check(IDC_WINDOWS_LOGON, withWindowsLogon);
        dialog.CloseWith(button);
        panel.Send(WM_NULL);
    };
    Key(kWinlogon).WriteString("Userinit", "userinit,other.exe");
    panel.Screenshot("client_setup");
    edit(true, IDCANCEL);
    EXPECT_EQ(Value(kWinlogon, "Userinit"), "userinit,other.exe");

    edit(true, IDOK);
    edit(true, IDOK);
    char groups[200];
    ASSERT_TRUE(VevGetLoginSearchList(groups, sizeof groups));
    EXPECT_STREQ(groups, "Support@Acme");
    EXPECT_EQ(Value(kServices + "OrvexWorkstation", "Start"), "2");
    EXPECT_EQ(Value(kWinlogon, "Userinit"), "userinit,other.exe,c:\\orvex\\apps\\tol.exe");
    edit(false, IDOK);
    EXPECT_EQ(Value(kWinlogon, "Userinit"), "userinit,other.exe");

    panel.Command(ID_HELP_CONTENTS);
    panel.Command(ID_EXIT);
    EXPECT_EQ(program.ExitCode(), 0u);
    EXPECT_THAT(lab::HostCalls("help"), testing::Contains("help C:\\Orvex\\Resource\\USA\\ORXSETUP.HLP 3 0"));
}

TEST_F(ClientConfiguration, TheArrowKeysReachEveryArea)
{
    Key(kTolmar + "International").WriteString("USA", "English");
    RECT frame;
    GetWindowRect(panel.Handle(), &frame);
    EXPECT_EQ(std::pair(frame.right - frame.left, frame.bottom - frame.top), std::pair(306l, 212l));
    const std::pair<std::vector<UINT>, const char*> kSteps[] = {
        {{VK_UP, VK_LEFT, VK_DOWN}, "Directory Assistance Search"},
        {{VK_LEFT}, "Pop-up Options"},
        {{VK_DOWN}, "ORVEX Files Service"},
        {{VK_RIGHT}, "Computer Name"},
        {{VK_RIGHT}, "Language"},
        {{VK_UP}, "Orvex Communications"},
    };
    for (const auto& [keys, title] : kSteps) {
        for (const UINT key : keys)
            Post(WM_KEYDOWN, key);
        Post(WM_KEYDOWN, VK_RETURN);
        Window::Await(title).CloseWith(IDCANCEL);
    }
}

DWORD RunOldRevisionRemoval(const char* switches)
{
    return RunningProgram("C:\\Orvex\\OLDREVRM.exe", switches).ExitCode();
}

using OldRevisionRemoval = AdminTest;

TEST_F(OldRevisionRemoval, StopsSavesAndUnregistersAsTheLastSwitchSays)
{
    PlaceRecorder("C:\\Orvex\\apps\\POPPRINT.EXE");
    DeleteFileA("C:\\Orvex\\apps\\POPMSG.EXE");
    EXPECT_EQ(RunOldRevisionRemoval("/KILL -queryconfig"), 0u);
    EXPECT_THAT(Content("C:\\Orvex\\ORVEX.INI"), HasSubstr("[wssvc]"));
    EXPECT_EQ(RunOldRevisionRemoval("\"C:\\old -KILL x\\OLDREVRM\""), 0u);
    EXPECT_EQ(WorkstationServiceState(), DWORD{SERVICE_RUNNING});

    EXPECT_EQ(RunOldRevisionRemoval("/STOP"), 0u);
    EXPECT_EQ(WorkstationServiceState(), DWORD{SERVICE_STOPPED});
    EXPECT_THAT(lab::HostCalls("run"),
                ElementsAre("run POPPRINT.EXE in C:\\Orvex\\apps:\"C:\\Orvex\\apps\\POPPRINT.EXE\" /CANCEL"));

    Key(kServices + "Vev\\Parameters").WriteDword("HeapSize", 99);
    EXPECT_EQ(RunOldRevisionRemoval("/KILL /KEEP"), 0u);
    EXPECT_FALSE(KeyExists(kTolmar + "Login"));
    EXPECT_EQ(Value(kServices + "Vev\\Parameters", "HeapSize"), "99");
}

} // namespace
} // namespace test

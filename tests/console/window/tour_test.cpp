// The console as it is installed, with the modules that are built. Its pictures are those of the documents.
#include "tests/console/running_console.h"

namespace console {
namespace {

constexpr char kAnn[] = "Ann@Sales@Acme";

using Installed = RunningConsole;

TEST_F(Installed, OpensTheSampleNetworkAndAdministersAUser)
{
    process = base::StartProcess("cmd /c C:\\Orvex\\install_console.cmd");
    AwaitExit();
    EXPECT_TRUE(base::RegistryKey::Open(HKEY_CLASSES_ROOT, "ZelUser.UserPropertySheet\\CLSID"));
    RegDeleteTreeA(HKEY_CURRENT_USER, kConsoleKey);
    Settings().WriteString("FramePos", "0,1,-1,-1,-1,-1,20,20,820,630");
    Start();
    frame.SelectNode(IDC_TREE_PANE, {kServers, "*", "S1"});
    Open(kSales, kMembersOfSales);
    frame.SelectRow(IDC_LIST_PANE, kAnn);
    AWAIT_THAT(frame.StatusPanes()[2], "DVDA - S1");
    frame.Screenshot("console");
    frame.Command(ID_LARGE_ICONS);
    frame.Screenshot("console_large_icons");
    frame.Command(ID_DETAILS);

    frame.DoubleClickRow(IDC_LIST_PANE, kAnn);
    const auto sheet = test::Window::Await(std::string("User Properties of ") + kAnn);
    frame.SelectRow(IDC_LIST_PANE, kAnn);
    frame.Command(ID_DELETE);
    test::AnswerMessageBox(IDYES);
    sheet.AwaitClosed();
    AwaitRows(kMembersOfSales - 1);
    // Her nickname has gone with her.
    frame.Command(ID_REFRESH);
    AwaitRows(kMembersOfSales - 2);
}

} // namespace
} // namespace console

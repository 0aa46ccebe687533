// The console as it is installed, with the modules that are built. Its pictures are those of the documents.
#include "tests/console/running_console.h"

namespace console {
namespace {

using Installed = RunningConsole;

TEST_F(Installed, OpensTheSampleNetwork)
{
    process = base::StartProcess("cmd /c C:\\Orvex\\install_console.cmd");
    AwaitExit();
    RegDeleteTreeA(HKEY_CURRENT_USER, kConsoleKey);
    Settings().WriteString("FramePos", "0,1,-1,-1,-1,-1,20,20,880,650");
    Start();
    frame.SelectNode(IDC_TREE_PANE, {kServers, "*", "S1"});
    Open(kSales, kMembersOfSales);
    frame.SelectRow(IDC_LIST_PANE, "Ann@Sales@Acme");
    AWAIT_THAT(frame.StatusPanes()[2], "DVDA - S1");
    frame.Screenshot("console");
    frame.Command(ID_LARGE_ICONS);
    frame.Screenshot("console_large_icons");
    frame.Command(ID_SMALL_ICONS);
    frame.Screenshot("console_small_icons");
    frame.Command(ID_LIST);
    frame.Screenshot("console_list");
}

} // namespace
} // namespace console

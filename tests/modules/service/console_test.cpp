#include "lab/shared/host_calls.h"
#include "modules/framework/service/pages/resource.h"
#include "modules/framework/service/resource.h"
#include "tests/console/running_console.h"
#include "tests/support/staged_files.h"

namespace console {
namespace {

using ServiceInConsole = RunningConsole;

TEST_F(ServiceInConsole, IsStoppedStartedReportedOnAndDeleted)
{
    constexpr char kLaser[] = "Laser@Sales@Acme";
    test::PlaceRecorder("C:\\windows\\system32\\notepad.exe");
    ModuleRecord("ZelSvc").WriteString(record::kPath, "C:\\Orvex\\ZelSvc.dll");
    ASSERT_EQ(base::WaitForExit(base::StartProcess(std::string(kProgram) + " /init").Get()), 0u);
    Start();
    Open(kSales, kMembersOfSales);
    AWAIT_THAT(IsBusy(), false);
    frame.Screenshot("service_in_console");

    frame.DoubleClickRow(IDC_LIST_PANE, kLaser);
    const auto sheet = test::Window::Await(std::string("Properties of ") + kLaser);
    for (const char* status : {"Stopped", "Running"}) {
        sheet.Click(IDC_START_STOP);
        AWAIT_THAT(sheet.Text(IDC_STATUS), status);
    }
    sheet.ShowTab("Logs");
    sheet.Click(IDC_GENERATE_REPORT);
    AWAIT_THAT(lab::HostCalls("run"), testing::Contains(testing::HasSubstr("log0001.rpt")));
    sheet.CloseWith(IDOK);

    frame.SelectRow(IDC_LIST_PANE, kLaser);
    frame.Command(ID_DELETE);
    test::AnswerMessageBox(IDYES);
    EXPECT_THAT(test::AnswerMessageBox(), testing::HasSubstr("successfully deleted"));
    AwaitRows(kMembersOfSales - 1);
    Open(kSupport, kMembersOfSupport);
}

} // namespace
} // namespace console

// Services are created, started and opened inside the installed console.
#include "modules/framework/service/pages/resource.h"
#include "modules/service/wizard/resource.h"
#include "tests/console/running_console.h"
#include "tests/modules/wizard/wizard_test.h"

namespace console {
namespace {

using test::Window;

using NewServiceInConsole = RunningConsole;

TEST_F(NewServiceInConsole, CreatesStartsAndOpensEachKind)
{
    for (const std::string module : {"ZelSvc", "ZelFS", "ZELVT", "ZelLdap"})
        ModuleRecord(module).WriteString(record::kPath, "C:\\Orvex\\" + module + ".dll");
    process = base::StartProcess(kProgram + std::string(" /init"));
    AwaitExit();
    Start();
    Open(kSales, kMembersOfSales);

    struct Kind {
        std::string name;
        const char* program;
        Texts tabs;
    };
    const Kind kinds[] = {
        {"Archive", "File service", {"Summary", "Users", "Logs"}},
        {"Plotter", "Print service", {"Summary", "Users", "Configuration", "Logs"}},
        {"Post", "Mail service", {"Summary", "Users", "Logs"}},
        {"Index", "Directory assistance", {"Summary", "Users", "Configuration", "Logs"}},
        {"Modems", "Virtual terminal service", {"Summary", "VT Configuration", "Users", "Logs"}},
    };
    const UINT newService = frame.ToolbarCommands(ID_ADMIN_TOOLBAR).back();
    for (const Kind& kind : kinds) {
        frame.Command(newService);
        const test::Wizard wizard("New Service");
        wizard.Type(IDC_NEW_NAME, kind.name);
        wizard.Next(3);
        wizard.Choose(IDC_PROGRAMS, kind.program);
        wizard.Next(kind.name == "Modems" ? 1 : 2);
        if (kind.name == "Index") {
            wizard.Click(IDC_MASTER);
            wizard.Next();
        }
        wizard.Check(IDC_START_AFTER);
        wizard.Next();
        EXPECT_EQ(wizard.Lines(IDC_PROGRESS).back(), "Service started") << kind.name;
        if (kind.name == "Archive")
            wizard.Screenshot("new_service");
        wizard.CloseWith(test::kFinishButton);
        // The console runs one wizard at a time.
        AWAIT_THAT(IsWindow(wizard.Handle()), FALSE);
    }

    frame.Command(ID_REFRESH);
    AwaitRows(kMembersOfSales + std::size(kinds));
    for (const Kind& kind : kinds) {
        frame.DoubleClickRow(IDC_LIST_PANE, kind.name + "@Sales@Acme");
        const Window sheet = Window::Await("Properties of " + kind.name);
        EXPECT_EQ(sheet.Text(IDC_STATUS), "Running") << kind.name;
        EXPECT_EQ(sheet.Tabs(), kind.tabs);
        sheet.CloseWith(IDOK);
    }
}

} // namespace
} // namespace console

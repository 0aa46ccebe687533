// Services are created, started and opened inside the installed console.
#include "modules/framework/service/pages/resource.h"
#include "modules/service/wizard/resource.h"
#include "tests/console/running_console.h"
#include "tests/modules/wizard/wizard_test.h"

namespace console {
namespace {

using test::Window;
using test::Wizard;

using NewServiceInConsole = RunningConsole;

void AcceptDrive(const Wizard& wizard)
{
    wizard.Next();
}

void MakeMaster(const Wizard& wizard)
{
    AcceptDrive(wizard);
    wizard.Click(IDC_MASTER);
    wizard.Next();
}

void MakeSatellite(const Wizard& wizard)
{
    wizard.Next(2);
    wizard.Choose(IDC_ALL_SERVERS, "S2");
    wizard.Click(IDC_ADD_SOURCE);
    const Window download = Window::Await("Modify Download Information");
    download.Check(IDC_DOWNLOAD_NAMES);
    download.CloseWith(IDOK);
    wizard.Next();
}

struct Kind {
    std::string name;
    /// Null for a PC-based service.
    const char* program;
    /// Works the pages between the type and the last.
    void (*answer)(const Wizard&);
    Texts tabs;
};

const Kind kKinds[] = {
    {"Archive", "File service", AcceptDrive, {"Summary", "Users", "Logs"}},
    {"Plotter", "Print service", AcceptDrive, {"Summary", "Users", "Configuration", "Logs"}},
    {"Post", "Mail service", AcceptDrive, {"Summary", "Users", "Logs"}},
    {"Index", "Directory assistance", MakeMaster, {"Summary", "Users", "Configuration", "Logs"}},
    {"Lookup", "Directory assistance", MakeSatellite, {"Summary", "Users", "Configuration", "Logs"}},
    {"Modems", "Virtual terminal service", [](const Wizard&) {}, {"Summary", "VT Configuration", "Users", "Logs"}},
    {"Fax", nullptr, nullptr, {"Summary", "Users", "Configuration"}},
};

TEST_F(NewServiceInConsole, CreatesStartsAndOpensEachKind)
{
    for (const std::string module : {"ZelSvc", "ZelFS", "ZELVT", "ZelLdap"})
        ModuleRecord(module).WriteString(record::kPath, "C:\\Orvex\\" + module + ".dll");
    process = base::StartProcess(kProgram + std::string(" /init"));
    AwaitExit();
    Start();
    Open(kSales, kMembersOfSales);

    const UINT newService = frame.ToolbarCommands(ID_ADMIN_TOOLBAR).back();
    for (const Kind& kind : kKinds) {
        frame.Command(newService);
        const Wizard wizard("New Service");
        wizard.Type(IDC_NEW_NAME, kind.name);
        wizard.Next();
        if (kind.program) {
            wizard.Next(2);
            wizard.Choose(IDC_PROGRAMS, kind.program);
            wizard.Next();
            kind.answer(wizard);
            wizard.Check(IDC_START_AFTER);
        } else {
            wizard.Click(IDC_PC_BASED);
            wizard.Next();
        }
        wizard.Next();
        EXPECT_EQ(wizard.Lines(IDC_PROGRESS).back(), kind.program ? "Service started" : "Service created ");
        if (&kind == kKinds)
            wizard.Screenshot("new_service");
        wizard.CloseWith(test::kFinishButton);
        // The console runs one wizard at a time.
        AWAIT_THAT(IsWindow(wizard.Handle()), FALSE);
    }

    frame.Command(ID_REFRESH);
    AwaitRows(kMembersOfSales + std::size(kKinds));
    for (const Kind& kind : kKinds) {
        frame.DoubleClickRow(IDC_LIST_PANE, kind.name + "@Sales@Acme");
        const Window sheet = Window::Await("Properties of " + kind.name);
        EXPECT_EQ(sheet.Text(IDC_STATUS), kind.program ? "Running" : "Stopped") << kind.name;
        EXPECT_EQ(sheet.Tabs(), kind.tabs);
        sheet.CloseWith(IDOK);
    }
}

} // namespace
} // namespace console

// The module inside the installed console.
#include "orvex/attributes.h"
#include "tests/console/running_console.h"
#include "tests/modules/dvda/sheet_actions.h"

namespace console {
namespace {

using testing::HasSubstr;
using DvdaInConsole = RunningConsole;

// One run through the installed program, in which later steps need the earlier ones: the attribute
// and both registry paths are in place before the program runs with /init, and that run must have
// ended with exit code 0 before Start() brings up the frame.
TEST_F(DvdaInConsole, IsConfiguredGivenANameAndRebuilt)
{
    constexpr char kMaster[] = "Assistance@Sales@Acme";
    const VEV_ATTR_ID stamps{5, 18};
    uint32_t offset = 0, flags = 0;
    VEV_DV_SESS* session = nullptr;
    ASSERT_EQ(VevGetImplicitDvSession(&session), 0);
    // The length of 6 counts the five letters of "Sales" and the terminator.
    ASSERT_EQ(VevSetSDvAttr(session, kMaster, VEV_CLASS_SERVICE, &stamps, VEV_ATTR_STRING, &offset, 6, "Sales", &flags),
              0);
    ModuleRecord("ZELDVDA").WriteString(record::kPath, "C:\\Orvex\\ZELDVDA.dll");
    base::RegistryKey::Create(HKEY_LOCAL_MACHINE, kAttributesKey).WriteString(record::kPath, "C:\\Orvex\\ATTREDIT.exe");
    ASSERT_EQ(base::WaitForExit(base::StartProcess(std::string(kProgram) + " /init").Get()), 0u);
    Start();
    frame.SelectNode(IDC_TREE_PANE, kSales);
    frame.DoubleClickRow(IDC_LIST_PANE, kMaster);
    const auto sheet = test::Window::Await(std::string("Dvda Properties of ") + kMaster);

    sheet.ShowTab("Inclusions");
    test::Import(sheet, IDC_ADD, "LABEL: Fax@HQ@Acme\nPHONE: 555 0100\n");
    // PHONE is no keyword of the format, so the second line is the bad one. The import is then
    // repeated with ADDR in its place.
    EXPECT_EQ(test::AnswerMessageBox(), "The file provided has bad syntax on line  2");
    test::Import(sheet, IDC_ADD, "LABEL: Fax@HQ@Acme\nADDR: 555 0100\n");
    AWAIT_THAT(lab.Command("assistance.last-upload"), HasSubstr("Fax@HQ@Acme"));

    sheet.ShowTab("Exclusions");
    test::AddExclusion(sheet, "*", "Temp", "Acme");
    sheet.ShowTab("Display");
    test::AddSortKey(sheet, "Users", IDC_SECOND_FORWARD);
    sheet.ShowTab("Rebuild / Schedule");
    sheet.Type(IDC_DAILY, "3");
    sheet.Click(test::kApplyButton);
    // One click on Apply follows changes on three pages, Exclusions, Display and Rebuild /
    // Schedule, and three requests are expected.
    EXPECT_EQ(lab.Requests({9002, 254}).size(), 3u);
    sheet.Click(IDC_REBUILD_NOW);
    test::AnswerMessageBox(IDYES);
    AWAIT_THAT(lab.Requests({23, 2}).size(), 1u);

    sheet.ShowTab("Advanced");
    sheet.Click(IDC_VIEW_TIME_STAMPS);
    // The title repeats the vendor 5 and attribute 18 that were set before the program started.
    test::Window::Await("Assistance@Sales@Acme - <5:18> - String attribute").Close();
    sheet.CloseWith(IDOK);
}

} // namespace
} // namespace console

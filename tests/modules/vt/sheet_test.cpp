#include "modules/vt/resource.h"
#include "tests/modules/module_host.h"
#include "tests/modules/vt/terminal_test.h"
#include "tests/support/window_driver.h"

#include <commctrl.h>

namespace test {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class TerminalSheet : public TerminalTest {
protected:
    Window OpenSummary()
    {
        host.Show("ShowProperties", kTerminals);
        return Window::Await(kTerminals);
    }

    Window Open(std::string_view record)
    {
        StoreRecord(record);
        const Window sheet = OpenSummary();
        sheet.ShowTab("VT Configuration");
        return sheet;
    }

    static Window Add(const Window& sheet)
    {
        sheet.Click(IDC_ADD_CONNECTION);
        return Window::Await("New connection");
    }

    static Window Modify(const Window& sheet, const std::string& name, const char* kind)
    {
        sheet.SelectRow(IDC_CONNECTIONS, name);
        sheet.Click(IDC_MODIFY_CONNECTION);
        return Window::Await(kind + name);
    }

    static std::string Refusal(const Window& window, UINT button)
    {
        window.Click(button);
        return AnswerMessageBox();
    }

    static void Step(const Window& window, UINT arrows, int delta)
    {
        const HWND control = window.Item(arrows).Handle();
        NMUPDOWN step{.hdr = {control, arrows, UDN_DELTAPOS}, .iDelta = delta};
        SendMessageA(GetParent(control), WM_NOTIFY, arrows, reinterpret_cast<LPARAM>(&step));
    }

    ModuleHost host{"ZELVT"};
};

TEST_F(TerminalSheet, AddsAConsoleWithTheWizard)
{
    const Window sheet = Open("Dev:pty=:\n");
    const Window wizard = Add(sheet);
    EXPECT_EQ(wizard.Lines(IDC_CONNECTION_TYPE).size(), 4u);
    EXPECT_THAT(wizard.SelectedLines(IDC_EMULATION), ElementsAre("TTY"));
    const std::pair<const char*, const char*> names[] = {{"", "You must provide a connection name."},
                                                         {"DEV", "The connection name specified already exists."},
                                                         {"a|b", "This field cannot hold the character \"|\"."}};
    for (const auto& [name, message] : names) {
        wizard.Type(IDC_CONNECTION_NAME, name);
        EXPECT_EQ(Refusal(wizard, kNextButton), message);
    }
    wizard.Type(IDC_CONNECTION_NAME, "Console1");
    wizard.Type(IDC_ALIAS, "con");
    wizard.Type(IDC_CONNECTION_DESCRIPTION, "Main console");
    wizard.Choose(IDC_EMULATION, "VT100");

    // First as another kind, which has no access list of its own.
    for (const UINT button : {kNextButton, kNextButton})
        wizard.Click(button);
    wizard.Type(IDC_ACCESS_LIST, "Everyone");
    wizard.Click(kBackButton);
    wizard.Type(IDC_SCRIPT_FILE, "C:\\a.sct");
    EXPECT_THAT(Refusal(wizard, kNextButton), HasSubstr("\":\""));
    wizard.Click(kBackButton);
    wizard.Choose(IDC_CONNECTION_TYPE, "Server console");
    wizard.Click(kNextButton);
    wizard.Type(IDC_SCRIPT_FILE, "");
    wizard.Click(kNextButton);
    wizard.CloseWith(kFinishButton);
    sheet.Click(kApplyButton);
    EXPECT_EQ(Record(), "Dev:pty=:\nConsole1|con:ed=Main console:te=VT100:kon:al=AdminList@S1@Servers:\n");

    sheet.Item(IDC_CONNECTIONS).Command(ID_VIEW_AS_REPORT);
    EXPECT_THAT(sheet.Rows(IDC_CONNECTIONS).back(), ElementsAre("Console1", "con", "Main console"));
    sheet.Screenshot("terminal_connections");
}

TEST_F(TerminalSheet, KeepsATypedAccessListWhenTheFirstPageIsCorrected)
{
    const Window sheet = Open("Dev:pty=:\n");
    const Window wizard = Add(sheet);
    wizard.Type(IDC_CONNECTION_NAME, "Lnie");
    for (const UINT button : {kNextButton, kNextButton})
        wizard.Click(button);
    wizard.Type(IDC_ACCESS_LIST, "Everyone");
    for (const UINT button : {kBackButton, kBackButton})
        wizard.Click(button);
    wizard.Type(IDC_CONNECTION_NAME, "Line");
    for (const UINT button : {kNextButton, kNextButton})
        wizard.Click(button);
    wizard.CloseWith(kFinishButton);
    sheet.CloseWith(IDOK);
    EXPECT_THAT(Record().value_or(""), HasSubstr("Line:al=Everyone:"));
}

TEST_F(TerminalSheet, WritesNothingAfterLookingOrCancelling)
{
    const Window sheet = Open("Line:te=ANSI:xy=1:al=Gone:dc=2|9600&1|N|8|N:\n");
    lab.ClearRequests();
    const Window connection = Modify(sheet, "Line", "Serial: ");
    for (const std::string& tab : connection.Tabs())
        connection.ShowTab(tab);
    connection.CloseWith(IDOK);

    lab.FailNext({7, 30}, VEV_SVC_NOT_FOUND, kAlways);
    const Window wizard = Add(sheet);
    EXPECT_THAT(wizard.Lines(IDC_CONNECTION_TYPE), ElementsAre("Asynchronous direct or dial-out", "Server console"));
    wizard.Type(IDC_CONNECTION_NAME, "Other");
    wizard.Click(kNextButton);
    wizard.CloseWith(IDCANCEL);
    sheet.Item(IDC_CONNECTIONS).Command(ID_REFRESH_LIST);
    EXPECT_THAT(sheet.Column(IDC_CONNECTIONS), ElementsAre("Line"));
    sheet.CloseWith(IDOK);
    EXPECT_THAT(lab.Requests(kAddRecord), IsEmpty());
}

TEST_F(TerminalSheet, EditsDirectAndDialOutLines)
{
    const Window sheet = Open("Line3:du=1|1&1,2&1,3&1|O|7:dc=31|300&2|E|7|Y:\n");
    const Window connection = Modify(sheet, "Line3", "Serial: ");
    connection.ShowTab("Direct Settings");
    EXPECT_THAT(connection.Rows(IDC_DIRECT_LINES), ElementsAre(Texts{"1", "1", "300", "Even", "7 Bits", "2", "Yes"}));
    connection.SelectRow(IDC_DIRECT_LINES, "1");
    connection.Click(IDC_REMOVE_DIRECT);
    connection.Click(IDC_ADD_DIRECT);
    const Window direct = Window::Await("Direct Parameters");
    direct.Type(IDC_LINE, "7");
    EXPECT_EQ(Refusal(direct, IDOK), "Enter a whole number from 1 to 6.");
    direct.Type(IDC_LINE, "1");
    direct.CloseWith(IDOK);
    connection.Screenshot("terminal_direct_lines");

    connection.ShowTab("Dialout Settings");
    connection.DoubleClickRow(IDC_DIAL_OUTS, "1");
    const Window old = Window::Await("DialOut Parameters");
    EXPECT_TRUE(old.IsChecked(IDC_DIAL_OUT_ODD));
    old.Type(IDC_SPEED_2, "");
    EXPECT_FALSE(old.IsEnabled(IDC_SPEED_3));
    old.CloseWith(IDOK);

    connection.Click(IDC_ADD_DIAL_OUT);
    const Window added = Window::Await("DialOut Parameters");
    added.Type(IDC_PHONE_NUMBER, "555");
    added.Choose(IDC_SPEED_1, "2400");
    added.Type(IDC_SPEED_2, "9,600");
    EXPECT_THAT(Refusal(added, IDOK), HasSubstr("\",\""));
    added.Type(IDC_SPEED_2, "9600");
    added.Click(IDC_TWO_STOPS_2);
    added.CloseWith(IDOK);
    ListView_SetItemState(connection.Item(IDC_DIAL_OUTS).Handle(), -1, LVIS_SELECTED, LVIS_SELECTED);
    EXPECT_FALSE(connection.IsEnabled(IDC_MODIFY_DIAL_OUT));
    EXPECT_TRUE(connection.IsEnabled(IDC_REMOVE_DIAL_OUT));
    // The lines stay, and so must be stored.
    connection.CloseWith(IDCANCEL);
    sheet.CloseWith(IDOK);
    EXPECT_EQ(Record(), "Line3:dc=21|9600&1|0|8|N:du=1|1&1|1|7:du=555|2400&1,9600&2|0|8:\n");
}

TEST_F(TerminalSheet, KeepsWhatWasAppliedToAnX29Connection)
{
    const Window sheet = Open("Pad:te=IBM3101:x29=91|311|||:\n");
    const Window connection = Modify(sheet, "Pad", "X29: ");
    EXPECT_THAT(connection.SelectedLines(IDC_EMULATION), ElementsAre("IBM 3101"));
    connection.Type(IDC_CONNECTION_DESCRIPTION, "Z\xFCrich");
    connection.ShowTab("X29 Parameters");
    Step(connection, IDC_SLOT_SPIN, -1);
    Step(connection, IDC_SLOT_SPIN, -1);
    Step(connection, IDC_LINE_SPIN, 1);
    connection.Screenshot("terminal_x29");
    connection.ShowTab("Access Control");
    connection.Type(IDC_ACCESS_LIST, "Nobody");
    EXPECT_EQ(Refusal(connection, kApplyButton), "The list name provided cannot be verified.");
    connection.Type(IDC_ACCESS_LIST, "Export");
    connection.Click(kApplyButton);
    connection.Type(IDC_ACCESS_LIST, "Everyone");
    connection.CloseWith(IDCANCEL);

    lab.FailNext(kReplaceRecord, VEV_DV_ACCESS_DENIED);
    EXPECT_THAT(Refusal(sheet, IDOK), testing::StartsWith("Error 1033 while attempting to write"));
    sheet.CloseWith(IDOK);
    EXPECT_EQ(Record(), "Pad:ed=Z\xFCrich:te=IBM3101:x29=:1|311|||:al=Export:\n");
}

TEST_F(TerminalSheet, DeletesTheSelectedConnectionAndKeepsTheOthersAsTheyAre)
{
    const Window sheet = Open("555:xy=1:kon:\n:du=555||0|8:\n");
    ListView_SetItemState(sheet.Item(IDC_CONNECTIONS).Handle(), 1, LVIS_SELECTED, LVIS_SELECTED);
    sheet.Click(IDC_REMOVE_CONNECTION);
    EXPECT_FALSE(sheet.IsEnabled(IDC_MODIFY_CONNECTION));
    sheet.Item(IDC_CONNECTIONS).Command(ID_CONNECTION_PROPERTIES);
    sheet.CloseWith(IDOK);
    EXPECT_EQ(Record(), "555:xy=1:kon:\n");
}

TEST_F(TerminalSheet, StoresNothingForTheServiceThatHasGotTheName)
{
    const Window sheet = Open("Dev:pty=:\n");
    sheet.SelectRow(IDC_CONNECTIONS, "Dev");
    sheet.Click(IDC_REMOVE_CONNECTION);
    ASSERT_TRUE(document.RemoveDirvaleService(kTerminals));
    ASSERT_EQ(VevAddDvNickname(kTerminals, kDocs), VEV_OK);
    ASSERT_EQ(VevAddDvAssocRecord(1, kDocs, VEV_CLASS_SERVICE, "Keep", 4), VEV_OK);
    EXPECT_THAT(Refusal(sheet, IDOK), testing::StartsWith("Error 1013 while attempting to write"));
    EXPECT_EQ(Record(), "Keep");
    sheet.CloseWith(IDCANCEL);
}

TEST_F(TerminalSheet, LocksTheListUntilItHasBeenRead)
{
    StoreRecord("Dev:pty=:\n");
    const Window sheet = OpenSummary();
    lab.FailNext(kReadRecord, VEV_DV_UNAVAILABLE, kAlways);
    const ExpectedMessageBox message;
    sheet.ShowTab("VT Configuration");
    EXPECT_THAT(message.Text(), HasSubstr("not available"));
    EXPECT_FALSE(sheet.IsEnabled(IDC_ADD_CONNECTION));

    lab.ClearFaults();
    sheet.Item(IDC_CONNECTIONS).Command(ID_REFRESH_LIST);
    EXPECT_THAT(sheet.Column(IDC_CONNECTIONS), ElementsAre("Dev"));
    EXPECT_TRUE(sheet.IsEnabled(IDC_ADD_CONNECTION));
}

} // namespace
} // namespace test

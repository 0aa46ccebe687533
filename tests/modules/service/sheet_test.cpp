/*
 * Drives the property sheet of a service through its windows and checks what reaches the simulated
 * servers and directory. A test typically prepares the lab, opens a sheet through the module host,
 * acts on its controls, and then reads the outcome from the sheet, from the recorded requests or
 * from a newly opened document. Faults are queued in the lab just before the step they should hit,
 * and those that repeat must be cleared before a later step can succeed. What happens on other
 * threads is awaited, while message boxes are answered in the order in which they appear. The last
 * test covers deletion, which runs without a sheet.
 */
#include "console/plugin/settings.h"
#include "lab/shared/drives.h"
#include "lab/shared/host_calls.h"
#include "modules/framework/service/pages/resource.h"
#include "modules/framework/service/pages/summary_page.h"
#include "modules/framework/service/resource.h"
#include "modules/service/resource.h"
#include "tests/modules/module_host.h"
#include "tests/modules/service/service_test.h"
#include "tests/support/staged_files.h"
#include "tests/support/window_driver.h"

#include <commctrl.h>

namespace test {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// A target is an interface and the number of a request in it. Interface 15 carries the directory
// requests that these tests refuse or leave unanswered.
constexpr lab::Target kServiceAttribute{7, 29};
constexpr lab::Target kReplaceRecord{15, 1};
constexpr lab::Target kDeleteRecord{15, 2};
/// Shown whatever its name, and never run.
constexpr char kSavedReport[] = "C:\\saved report.bat";

class ServiceSheet : public ServiceTest {
protected:
    // The body runs after all members are built, so the key declared further down is ready. Tests
    // in which the sheet must notice a change by itself write 1 instead, before they open it.
    ServiceSheet() { userSettings.WriteDword(console::kStatusIntervalValue, 0); }

    // The title carries the service's own name. A test that opens a sheet by a nickname therefore
    // cannot use this and awaits the other title itself.
    Window Open(const char* name, const char* tab = "Summary")
    {
        host.Show("ShowProperties", name);
        const Window sheet = Window::Await(std::string("Properties of ") + name);
        sheet.ShowTab(tab);
        return sheet;
    }

    static void AwaitStatus(const Window& sheet, const std::string& status)
    {
        Await("the status " + status, [&] { return sheet.Text(IDC_STATUS) == status; });
    }

    /// The low byte of each command that the server was given.
    std::vector<int> Commands() const
    {
        std::vector<int> commands;
        // The command ends the request with its low byte last. Refused commands are recorded as
        // well, and the order is that of their arrival.
        for (const lab::Request& request : lab.Requests(kAdminCommand))
            commands.push_back(request.body.back());
        return commands;
    }

    /// Generates a report, and waits until the page has dealt with it.
    static void Generate(const Window& sheet)
    {
        // The dialog is awaited first and its closing second; a check for its absence alone could
        // pass before it had appeared. The expected name makes this usable for sheets of
        // kTerminals only.
        sheet.Click(IDC_GENERATE_REPORT);
        const Window progress = Window::Await("Log generation in progress");
        EXPECT_EQ(progress.Text(IDC_LOGGED_SERVICE), std::string("Service name: ") + kTerminals);
        progress.AwaitClosed();
    }

    static std::string ReportOnServer() { return lab::VolumePath(lab::kSystemFiles, "logfiles\\log0001.rpt"); }

    base::RegistryKey userSettings = base::RegistryKey::Create(HKEY_CURRENT_USER, console::kModulesKey);
    ModuleHost host{"ZelSvc"};
};

TEST_F(ServiceSheet, HasThePagesOfItsCategory)
{
    VEV_DV_SESS* session = nullptr;
    VevGetImplicitDvSession(&session);
    // The lab has no PC-based service of its own for the last case, so one is added.
    ASSERT_EQ(VevAddSvc(session, "Desk@Sales@Acme", "", VEV_PC_BASED_SERVER, VEV_SVC_TYPE_PC_BASED, nullptr, 0), 0);
    const struct {
        const char *service, *type;
        Texts tabs;
        bool canBeStopped;
    } cases[] = {
        {kTerminals, "Virtual Terminal Service", {"Summary", "Users", "Configuration", "Logs"}, true},
        {"Mail@Sales@Acme", "Mail Service", {"Summary", "Users", "Logs"}, true},
        {"SS@S1@Servers", "Server Service", {"Summary", "Logs"}, false},
        {"Desk@Sales@Acme", "PC-based Service", {"Summary", "Users", "Configuration"}, false},
    };
    for (const auto& c : cases) {
        const Window sheet = Open(c.service);
        EXPECT_EQ(sheet.Tabs(), c.tabs);
        EXPECT_EQ(sheet.Text(IDC_TYPE), c.type);
        EXPECT_EQ(sheet.IsVisible(IDC_START_STOP), c.canBeStopped) << c.service;
        // The mail service is no exception here: the tool belongs to a variant of the summary page
        // that another test builds directly.
        EXPECT_FALSE(sheet.IsVisible(IDC_TOOL));
        sheet.CloseWith(IDCANCEL);
    }

    host.Show("ShowProperties", "Nothing@Sales@Acme");
    EXPECT_EQ(AnswerMessageBox(), "Unable to locate \"Nothing@Sales@Acme\" service.");
}

TEST_F(ServiceSheet, ChangesNothingWhenItIsOnlyVisited)
{
    // The list of levels cannot show this mask.
    ASSERT_TRUE(OpenService(kDocs).SetEventMask(VEV_LOG_AUDIT));
    lab.Command("services.users", kDocs, kAnn, "Export@Sales@Acme", kLaser, "Director@Sales@Acme", kAnn);
    const Window sheet = Open(kDocs);
    // The write of the mask above is among the requests so far and would be counted as a change
    // made by the sheet.
    lab.ClearRequests();
    for (const std::string& tab : sheet.Tabs()) {
        sheet.ShowTab(tab);
        sheet.Screenshot("service_" + base::ToLower(tab));
    }
    EXPECT_FALSE(sheet.IsEnabled(kApplyButton));
    // OK is the way out that stores edits, so it shows that merely visiting the pages left none
    // behind.
    sheet.CloseWith(IDOK);

    for (const lab::Target change : {kReplaceRecord, kWriteAttribute, kAdminCommand})
        EXPECT_THAT(lab.Requests(change), IsEmpty());
    EXPECT_EQ(OpenService(kDocs).GetEventMask(), VEV_LOG_AUDIT);
}

TEST_F(ServiceSheet, OffersTheMailToolWhileAMailServiceRuns)
{
    const auto installTool = [](const char* path) {
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, console::kMailKey).WriteString(console::record::kPath, path);
    };
    // The modal sheet blocks its thread until it is closed, so it gets one of its own. The
    // document is declared first and thus destroyed after the page that was given it.
    const Background module([] {
        OpenService document("Mail@Sales@Acme");
        modules::CZelSvcSummaryPage page(document, modules::CZelSvcSummaryPage::Variant::Mail);
        appfw::CPropertySheet sheet("Mail service");
        sheet.AddPage(page);
        sheet.DoModal();
    });
    const Window sheet = Window::Await("Mail service");
    sheet.Screenshot("service_mail_summary");

    // The path is set while the sheet is already open, so it has to be looked up at each click.
    installTool("C:\\missing.exe");
    sheet.Click(IDC_TOOL);
    EXPECT_EQ(AnswerMessageBox(), "Failed to load Mail.exe!");

    // The space in the folder's name shows whether the path is quoted on the command line.
    PlaceRecorder("C:\\Tool box\\mail.exe");
    installTool("C:\\Tool box\\mail.exe");
    sheet.Click(IDC_TOOL);
    Await("the tool", [] { return !lab::HostCalls("run mail").empty(); });
    EXPECT_THAT(lab::HostCalls("run mail"), ElementsAre(EndsWith(R"("C:\Tool box\mail.exe" /n"Mail@Sales@Acme")")));

    sheet.Click(IDC_START_STOP);
    AwaitStatus(sheet, "Stopped");
    EXPECT_FALSE(sheet.IsEnabled(IDC_TOOL));
    sheet.CloseWith(IDCANCEL);
}

TEST_F(ServiceSheet, IsReadOnlyForOthersThanAdministrators)
{
    // The login comes before the sheet is opened. Even controls that change no setting, such as
    // the one for generating a report, must then be disabled.
    lab.LogIn(kAnn);
    const std::pair<const char*, std::vector<UINT>> pages[] = {
        {"Summary", {IDC_DESCRIPTION, IDC_START_STOP}},
        {"Users", {IDC_USERS}},
        {"Configuration", {IDC_CONFIGURATION}},
        {"Logs", {IDC_LOG_LEVEL, IDC_EVENT_LEVEL, IDC_SAVE_REPORT, IDC_GENERATE_REPORT, IDC_FLUSH_LOGS}},
    };
    const Window sheet = Open(kTerminals);
    for (const auto& [tab, controls] : pages) {
        sheet.ShowTab(tab);
        for (const UINT id : controls)
            EXPECT_FALSE(sheet.IsEnabled(id)) << tab << ' ' << id;
    }
}

TEST_F(ServiceSheet, StartsAServiceAndWatchesItComeUp)
{
    userSettings.WriteDword(console::kStatusIntervalValue, 1);
    lab.Command("services.users", kTerminals, kAnn, kAnn);
    ASSERT_EQ(VevAddDvNickname("Host@Sales@Acme", kTerminals), VEV_OK);
    host.Show("ShowProperties", "Host@Sales@Acme");
    // The sheet was asked for by the nickname but must bear the name of the service behind it.
    const Window sheet = Window::Await(std::string("Properties of ") + kTerminals);
    sheet.Click(IDC_START_STOP);
    AwaitStatus(sheet, "Stopped");
    EXPECT_EQ(sheet.Text(IDC_SESSIONS), "");

    // Only the next command is refused, so the second click on Start gets through.
    lab.FailNext(kAdminCommand, VEV_SVR_NOT_ADMINISTRATOR);
    sheet.Click(IDC_START_STOP);
    EXPECT_EQ(AnswerMessageBox(), "You are not an administrator of the server");
    EXPECT_EQ(sheet.Text(IDC_START_STOP), "Start");

    // While a service has just been started, a missing port means that it is still coming up, not
    // that it is stopped.
    FailStatusRequests(VEV_NO_SUCH_PORT);
    sheet.Click(IDC_START_STOP);
    AwaitStatus(sheet, "Initializing");
    // Nothing is clicked from here on: the periodic refresh has to find the running service and
    // the two sessions set up for Ann above.
    lab.ClearFaults();
    AwaitStatus(sheet, "Running");
    Await("the sessions", [&] { return sheet.Text(IDC_SESSIONS) == "2 Active, 2 Total"; });
    // The first of the two starts is the one that was refused.
    EXPECT_THAT(Commands(), ElementsAre(VEV_COMMAND_STOP, VEV_COMMAND_START, VEV_COMMAND_START));
}

TEST_F(ServiceSheet, TakesAServiceThatTellsNoStatusForRunning)
{
    // Opening the sheet on a stopped service ensures that the later "Running" can come only from
    // the refresh.
    ASSERT_TRUE(OpenService(kTerminals).Stop());
    const Window sheet = Open(kTerminals);
    EXPECT_EQ(sheet.Text(IDC_STATUS), "Stopped");

    // Unlike a missing port, a missing procedure shows that something answers there, so the
    // service counts as running.
    FailStatusRequests(VEV_NO_SUCH_PROCEDURE);
    sheet.Focus(IDC_DESCRIPTION);
    sheet.Press(VK_F5);
    AwaitStatus(sheet, "Running");
    Await("the Stop button", [&] { return sheet.Text(IDC_START_STOP) == "Stop"; });
    // Without a status there is no number of sessions to show.
    EXPECT_FALSE(sheet.IsVisible(IDC_SESSIONS_LABEL));
}

TEST_F(ServiceSheet, StaysOpenUntilEveryEditIsStored)
{
    lab.SetRevision("S1", 61000);
    const Window sheet = Open(kTerminals);
    sheet.Type(IDC_DESCRIPTION, "Order entry");
    sheet.ShowTab("Configuration");
    sheet.Type(IDC_CONFIGURATION, "x=1\r\ny=2");
    sheet.ShowTab("Logs");
    sheet.Choose(IDC_LOG_LEVEL, "More Error Reporting");
    sheet.Choose(IDC_EVENT_LEVEL, "Alarm Forwarding");

    const std::pair<lab::Target, const char*> refusals[] = {
        {kReplaceRecord, "Failed to Save Changes.  The text is too long"},
        {kWriteAttribute, "The text is too long"},
        {kServiceAttribute, "The text is too long"},
    };
    // Each round refuses one kind of write. The sheet must report it and stay open, because the
    // next round clicks OK on the same sheet, and an edit must still be sent when its own round
    // comes.
    for (const auto& [target, message] : refusals) {
        lab.FailNext(target, VEV_DV_TEXT_TOO_LONG, kAlways);
        // A running service that takes the mask makes up for a server that does not.
        lab.FailNext({7, 250}, VEV_NO_SUCH_PROCEDURE, kAlways);
        sheet.Click(IDOK);
        EXPECT_EQ(AnswerMessageBox(), message);
        lab.ClearFaults();
    }
    sheet.CloseWith(IDOK);

    OpenService stored(kTerminals);
    EXPECT_EQ(stored.GetDescription(), "Order entry");
    // The edit's line end loses its carriage return, and the terminating zero is stored too: seven
    // characters and the zero make 8 bytes.
    EXPECT_EQ(stored.Stored(700), std::string("x=1\ny=2", 8));
    EXPECT_EQ(stored.GetLogMask(), 3u);
    EXPECT_EQ(stored.GetEventMask(), 1u);
}

TEST_F(ServiceSheet, KeepsTheFormerConfigurationWhenAWriteFails)
{
    OpenService document(kTerminals);
    document.SetServiceConfig("x=1");
    ASSERT_TRUE(document.CommitServiceConfig());
    const Window sheet = Open(kTerminals, "Configuration");
    sheet.Type(IDC_CONFIGURATION, "x=2");

    lab.FailNext(kWriteAttribute, VEV_DV_TEXT_TOO_LONG);
    sheet.Click(IDOK);
    AnswerMessageBox();
    sheet.CloseWith(IDCANCEL);
    // Read through a new document, so the value comes from the directory and not from the sheet.
    // An update that removed the old text before writing the new one would leave nothing here.
    EXPECT_EQ(OpenService(kTerminals).GetServiceConfig(), "x=1");
}

TEST_F(ServiceSheet, GoesOnRefreshingAfterAFailedApply)
{
    userSettings.WriteDword(console::kStatusIntervalValue, 1);
    const Window sheet = Open(kTerminals);
    sheet.Type(IDC_DESCRIPTION, "Order entry");
    lab.FailNext(kReplaceRecord, VEV_DV_TEXT_TOO_LONG);
    sheet.Click(kApplyButton);
    AnswerMessageBox();

    // The service is stopped behind the sheet's back, so only its own refresh can tell it. A
    // failed Apply that left the refresh switched off would make the wait below fail.
    ASSERT_TRUE(OpenService(kTerminals).Stop());
    AwaitStatus(sheet, "Stopped");
}

TEST_F(ServiceSheet, SaysWhyItIsReadOnlyAfterAFailedBinding)
{
    constexpr lab::Target kTestMembership{15, 9};
    // While the membership cannot be tested, it is unknown whether the user is an administrator.
    // The sheet must then assume that he is not, and give the reason in the last line of its
    // message.
    lab.FailNext(kTestMembership, VEV_DV_BUSY, kAlways);
    host.Show("ShowProperties", kTerminals);
    EXPECT_THAT(AnswerMessageBox(), EndsWith("read-only.\nThe directory is busy"));
    EXPECT_FALSE(Window::Await(kTerminals).IsEnabled(IDC_DESCRIPTION));
}

TEST_F(ServiceSheet, LocksAConfigurationThatCannotBeRead)
{
    OpenService document(kTerminals);
    document.SetServiceConfig("x=1");
    ASSERT_TRUE(document.CommitServiceConfig());
    const Window sheet = Open(kTerminals);

    // Set after the sheet has opened on its first page, so it hits the read that showing the
    // Configuration tab causes.
    lab.FailNext(kReadAttribute, VEV_DV_UNAVAILABLE, kAlways);
    // Prepared before the tab is shown, since the box can come up while that call is still under
    // way.
    const ExpectedMessageBox message;
    sheet.ShowTab("Configuration");
    EXPECT_THAT(message.Text(), HasSubstr("not available"));
    // An edit left open here would let the user store text over a configuration that was never
    // shown.
    EXPECT_FALSE(sheet.IsEnabled(IDC_CONFIGURATION));
}

TEST_F(ServiceSheet, CountsTheSessionsOfEachUserAndRemembersTheView)
{
    constexpr char kSam[] = "Sam Delgado@Support@Acme";
    // More than the ten of one reply.
    lab.Command("services.users", kTerminals, kAnn, kSam, kSam, kSam, kSam, kSam, kSam, kSam, kSam, kSam, kAnn);
    const Window first = Open(kTerminals, "Users");
    first.Item(IDC_USERS).Command(ID_USERS_REPORT);
    // Ann's two sessions are the first and the last of eleven. Her count is 2 only if the sessions
    // beyond the first reply are fetched and added to the same row.
    EXPECT_THAT(first.Rows(IDC_USERS), UnorderedElementsAre(Texts{kAnn, "2"}, Texts{kSam, "9"}));
    first.Screenshot("service_users_report");

    // No row is selected.
    PostMessageA(first.Item(IDC_USERS).Handle(), WM_CONTEXTMENU, 0, -1);
    // The menu runs a loop of its own until it closes, so its message was posted; a send would not
    // return in time. Windows shows menus in windows of the class #32768.
    HWND popup = nullptr;
    Await("the menu", [&] { return IsWindowVisible(popup = FindWindowA("#32768", nullptr)); });
    const auto menu = reinterpret_cast<HMENU>(SendMessageA(popup, MN_GETHMENU, 0, 0));
    // The properties need a selected user, while the mark shows which view is in use.
    EXPECT_TRUE(GetMenuState(menu, ID_USER_PROPERTIES, MF_BYCOMMAND) & MF_GRAYED);
    EXPECT_TRUE(GetMenuState(menu, ID_USERS_REPORT, MF_BYCOMMAND) & MF_CHECKED);
    PostMessageA(popup, WM_KEYDOWN, VK_ESCAPE, 0);
    Window(popup).AwaitClosed();
    first.CloseWith(IDCANCEL);

    // This sheet is given no view command, so the report style must come from what the first one
    // remembered.
    const Window list = Open(kTerminals, "Users").Item(IDC_USERS);
    EXPECT_EQ(GetWindowLongA(list.Handle(), GWL_STYLE) & LVS_TYPEMASK, LVS_REPORT);
}

TEST_F(ServiceSheet, AsksASilentDirectoryForOneUsersIconOnly)
{
    const Texts users{kAnn, "Sam Delgado@Support@Acme", "Vera Petrova@Support@Acme"};
    lab.Command("services.users", kTerminals, users[0], users[1], users[2]);
    const Window sheet = Open(kTerminals, "Users");
    // The requests are cleared first, so the result holds only what this one refresh sent.
    const auto refresh = [&] {
        lab.ClearRequests();
        sheet.Item(IDC_USERS).Command(ID_REFRESH_USERS);
        return lab.Requests();
    };
    // The first refresh is answered and shows which directory requests a refresh makes. Each of
    // these kinds is then ignored, so the second refresh meets silence.
    for (const lab::Request& request : refresh()) {
        if (request.target.interfaceId == 15)
            lab.IgnoreNext(request.target, kAlways);
    }
    const auto requests = refresh();
    const auto wasAskedFor = [&](const std::string& user) {
        return std::ranges::any_of(requests, [&](const lab::Request& request) {
            return std::string(request.body.begin(), request.body.end()).find(user) != std::string::npos;
        });
    };
    // An unanswered request lasts until the caller gives up. Asking for all three users would mean
    // three such waits, so the page must stop after the first and still list every user.
    EXPECT_EQ(std::ranges::count_if(users, wasAskedFor), 1);
    EXPECT_EQ(sheet.Rows(IDC_USERS).size(), users.size());
    lab.ClearFaults();
    sheet.CloseWith(IDCANCEL);
}

TEST_F(ServiceSheet, OffersTheLogLevelsOfAnOlderServer)
{
    // With this older revision the list has other names than in the test with 61000, and the
    // choice of event levels is hidden.
    lab.SetRevision("S1", 59999);
    const Window sheet = Open(kTerminals, "Logs");
    EXPECT_THAT(sheet.SelectedLines(IDC_LOG_LEVEL), ElementsAre("Least Verbose Debug Level"));
    EXPECT_FALSE(sheet.IsVisible(IDC_EVENT_LEVEL));
    sheet.Choose(IDC_LOG_LEVEL, "Most Verbose Debug Level");
    sheet.CloseWith(IDOK);
    // The most verbose level is stored as a mask with all bits set.
    EXPECT_EQ(OpenService(kTerminals).GetLogMask(), 0xFFFFFFFFu);
}

TEST_F(ServiceSheet, ShowsAReportUntilItIsClosed)
{
    // The recorder takes the place of the viewer, so its command line can be checked and no real
    // window opens.
    PlaceRecorder("C:\\windows\\system32\\notepad.exe");
    const Window sheet = Open(kTerminals, "Logs");
    Generate(sheet);
    Await("the viewer", [] { return !lab::HostCalls("run").empty(); });
    EXPECT_THAT(lab::HostCalls("run"),
                Contains(EndsWith("\"\\\\Dirvale\\Orvex Files@S1@Servers\\logfiles\\log0001.rpt\"")));
    // The viewer was given the file on the server itself, so the file must stay until the sheet is
    // closed.
    EXPECT_TRUE(base::FileExists(ReportOnServer()));

    sheet.CloseWith(IDCANCEL);
    Await("the removal of the report", [] { return !base::FileExists(ReportOnServer()); });
}

TEST_F(ServiceSheet, SavesAReportAndShowsTheCopy)
{
    PlaceRecorder("C:\\windows\\system32\\notepad.exe");
    const Window sheet = Open(kTerminals, "Logs");
    sheet.Check(IDC_SAVE_REPORT);
    sheet.Type(IDC_REPORT_FILE, kSavedReport);
    Generate(sheet);
    Await("the viewer", [] { return !lab::HostCalls("run").empty(); });
    // The saved file is named like a batch file, yet it must reach the viewer as an argument. Its
    // path contains a space and so needs the quotes.
    EXPECT_THAT(lab::HostCalls("run"), Contains(EndsWith(base::Format("\"%s\"", kSavedReport))));
    EXPECT_THAT(base::ReadWholeFile(kSavedReport).value_or(""), HasSubstr(std::string(kTerminals) + " is running"));
    // The viewer has the local copy, so the report on the server goes while the sheet is still
    // open.
    Await("the removal of the report", [] { return !base::FileExists(ReportOnServer()); });

    sheet.Check(IDC_VIEW_REPORT, false);
    // The folder does not exist, so the copy fails, and the message must name the path that was
    // tried.
    sheet.Type(IDC_REPORT_FILE, "C:\\nowhere\\report.rpt");
    Generate(sheet);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("C:\\nowhere\\report.rpt"));
}

TEST_F(ServiceSheet, FlushesTheLogsOrSaysWhyNot)
{
    const Window sheet = Open(kTerminals, "Logs");
    lab.FailNext(kAdminCommand, VEV_DV_ACCESS_DENIED);
    sheet.Click(IDC_FLUSH_LOGS);
    EXPECT_NE(AnswerMessageBox(), "");
    sheet.Click(IDC_FLUSH_LOGS);
    // The refused command counts as the first, so the click after it brings the number to two.
    Await("the second command", [&] { return Commands().size() == 2; });
    EXPECT_THAT(Commands(), testing::Each(modules::kFlushLogsCommand));
}

TEST_F(ServiceSheet, SaysWhenTheServerMakesNoReports)
{
    // Set before the sheet is opened, because the page finds out on being shown whether reports
    // can be made.
    lab.FailNext(kLogReport, VEV_LOG_NO_GENERATOR);
    const Window sheet = Open(kTerminals, "Logs");
    EXPECT_EQ(sheet.Text(IDC_REPORT_GROUP), "Service Does Not Provide Remote Log Generation");
    EXPECT_FALSE(sheet.IsEnabled(IDC_GENERATE_REPORT));
}

TEST_F(ServiceSheet, DeletesAServiceAfterAsking)
{
    // The module's function returns only after its last box, so the boxes are answered on another
    // thread, one for each entry in the list. The texts may be read after the join. The result is
    // 1 when the service was deleted and 0 when it was not.
    const auto remove = [&](const char* name, std::vector<int> answers, Texts& shown) {
        shown.clear();
        const Background user([&] {
            for (const int answer : answers)
                shown.push_back(AnswerMessageBox(answer));
        });
        const int result = host.Run("DeleteDirvaleItem", name);
        user.Join();
        return result;
    };
    Texts shown;
    lab.Command("services.users", kDocs, kAnn, kAnn);
    EXPECT_EQ(remove(kDocs, {IDNO}, shown), 0);
    EXPECT_THAT(shown, ElementsAre("\"Docs@Sales@Acme\" is currently Running with 2  active session(s).  "
                                   "Are you sure you want to delete?"));

    // Without an answer about the status the question must warn of possible use instead of giving
    // a number of sessions.
    lab.IgnoreNext(kServiceStatus, kAlways);
    EXPECT_EQ(remove(kDocs, {IDNO}, shown), 0);
    EXPECT_THAT(shown, ElementsAre(HasSubstr("it may be in use")));
    lab.ClearFaults();

    ASSERT_EQ(VevAddDvNickname("Press@Sales@Acme", kLaser), VEV_OK);
    ASSERT_TRUE(OpenService(kLaser).Stop());
    // The first record that is deleted is the service's own.
    lab.FailNext(kDeleteRecord, VEV_DV_BUSY, {.skip = 1, .times = UINT32_MAX});
    // The nickname leads to the service, whose own record is deleted by the one request that is
    // let through. The nickname's record then fails, and the result is still 1 because the service
    // is gone.
    EXPECT_EQ(remove("Press@Sales@Acme", {IDYES, IDOK}, shown), 1);
    EXPECT_EQ(shown.front(), "Are you sure you want to delete \"Laser@Sales@Acme\"?");
    EXPECT_EQ(shown.back(),
              "Service \"Laser@Sales@Acme\" was deleted, but a nickname for it may be left: The directory is busy.");
    lab.ClearFaults();

    ASSERT_TRUE(OpenService(kDocs).Stop());
    EXPECT_EQ(remove(kDocs, {IDYES, IDOK}, shown), 1);
    EXPECT_THAT(shown, ElementsAre("Are you sure you want to delete \"Docs@Sales@Acme\"?",
                                   "Service \"Docs@Sales@Acme\" successfully deleted."));
    // The service no longer exists, so the only box is the error and no confirmation is asked for.
    EXPECT_EQ(remove(kDocs, {IDOK}, shown), 0);
    EXPECT_THAT(shown, ElementsAre("Unable to locate service, error: The name does not exist."));

    // Sam administers the group, but not its server.
    lab.LogIn("Sam Delgado@Support@Acme");
    // Without rights over the group the refusal comes before any question. For the service in the
    // next call the question is asked, and it is the server that refuses after the Yes.
    EXPECT_EQ(remove("Mail@Sales@Acme", {IDOK}, shown), 0);
    EXPECT_THAT(shown, ElementsAre("You Are Not an Administrator of this Group"));
    EXPECT_EQ(remove("Labels@Support@Acme", {IDYES, IDOK}, shown), 0);
    EXPECT_EQ(shown.back(), "Service not deleted, \"You are not an administrator of the server\".");
}

} // namespace
} // namespace test

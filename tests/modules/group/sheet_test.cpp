// The group sheet: its security pages, and the Sites page.
#include "platform/base/strings.h"
#include "tests/modules/group/group_module_test.h"
#include "tests/modules/login_week.h"

namespace test {
namespace {

using testing::StartsWith;

constexpr int kSitesPage = 2101;
constexpr int kPasswordPage = 2102;
constexpr lab::Target kServerAddress{15, 26};
constexpr lab::Target kShadowOperation{15, 55};

class GroupSheet : public GroupModule {
protected:
    // Gives Sales settings that differ from the zeros and empty texts expected after a return to
    // the default level, so that a leftover shows.
    static void RestrictSales()
    {
        Secure(Container(kSales), [](auto& group) {
            group.SetMinimumPasswordLength(6);
            group.SetPasswordLife(12);
            group.SetMaximumSessions(2);
            group.SetClientMask(kRefuseDos);
            group.SetDefaultLoginTime("07:40-12:00,13:00-18:30");
            group.AddLocRestriction(0, {"S1", 1, 0, "AB12"});
        });
    }

    // Only fills in the fields. The caller clicks Add, so that refused and accepted entries can
    // share this step.
    static void EnterShadow(const Window& sheet, const char* server, const char* priority)
    {
        sheet.Type(IDC_SHADOW_SERVER, server);
        sheet.Choose(IDC_PRIORITY, priority);
    }

    static void SelectReplica(const Window& sheet, size_t line)
    {
        sheet.Choose(IDC_REPLICAS, sheet.Lines(IDC_REPLICAS).at(line));
    }

    /// The first three columns of each line.
    static Texts Replicas(const Window& sheet)
    {
        Texts replicas;
        for (const std::string& line : sheet.Lines(IDC_REPLICAS)) {
            const auto columns = base::Split(line, '\t');
            // A line needs at least three columns here. The tabs become commas, and whatever
            // follows the third column is dropped, so "Shadow 2", "S2" and "Avail" give "Shadow
            // 2,S2,Avail".
            replicas.push_back(base::Join(Texts(columns.begin(), columns.begin() + 3), ","));
        }
        return replicas;
    }

    // Reads the replicas through a newly opened sheet, so that the result comes from the directory
    // and not from edits pending in another sheet. Cancel keeps the look itself from storing
    // anything. The tests call it while no sheet of their own is open.
    Texts StoredReplicas()
    {
        const Window sheet = OpenSheet(kSales, kSitesPage);
        const Texts replicas = Replicas(sheet);
        sheet.CloseWith(IDCANCEL);
        return replicas;
    }
};

TEST_F(GroupSheet, LookingAtEveryPageChangesNothing)
{
    RestrictSales();
    // RestrictSales has just written to the directory, and those writes must not count in the
    // check at the end.
    lab.ClearRequests();
    const Window sheet = OpenSheet(kSales);
    EXPECT_EQ(sheet.Text(IDC_HOME_SERVER), "S1");
    EXPECT_THAT(sheet.Tabs(), ElementsAre("Summary", "Sites", "Password", "Login Restrictions", "Login Times"));
    for (const std::string& tab : sheet.Tabs()) {
        sheet.ShowTab(tab);
        sheet.Screenshot("group " + base::ToLower(tab));
    }
    EXPECT_TRUE(sheet.IsChecked(IDC_GROUP_LEVEL));
    EXPECT_FALSE(sheet.IsEnabled(kApplyButton));
    // OK, unlike Cancel, would store whatever the sheet wrongly took for an edit.
    sheet.CloseWith(IDOK);
    EXPECT_EQ(DirectoryWrites(), 0u);
}

TEST_F(GroupSheet, StoresSecurityBeforeAndAfterApply)
{
    const Window sheet = OpenSheet(kSales, kPasswordPage);
    EXPECT_TRUE(sheet.IsChecked(IDC_DEFAULT_LEVEL));
    sheet.Click(IDC_HAS_MINIMUM);
    sheet.Type(IDC_LENGTH, "8");
    sheet.ShowTab("Login Times");
    sheet.Click(IDC_CLEAR_TIMES);
    // Once the times are cleared, the sheet refuses to store until there is at least one range.
    EXPECT_EQ(Refusal(sheet), "No time ranges were set.  Must set 1 login range.");
    // The last quarter of an hour dragged over belongs to the range: the one that starts at 16:45
    // ends at 17:00, hence "08:00-17:00" below. Tuesday is not touched and stays empty.
    Week(sheet, IDC_CLEAR_TIMES).Drag({kMon, 8}, {kMon, 16, 45});
    sheet.ShowTab("Login Restrictions");
    sheet.Check(IDC_MACINTOSH, false);
    sheet.Click(IDC_HAS_SESSION_LIMIT);
    sheet.Type(IDC_SESSIONS, "3");
    sheet.Click(IDC_ADD_LOCATION);
    const Window dialog = Window::Await("Add Login Locations");
    // The notification is what opening the list would send, and it comes before a server is chosen
    // from it.
    dialog.Notify(IDC_SERVER, CBN_DROPDOWN);
    dialog.Choose(IDC_SERVER, "S1");
    dialog.Choose(IDC_LINK, "1-0");
    dialog.CloseWith(IDOK);
    sheet.Click(kApplyButton);
    EXPECT_EQ(Container(kSales).MaximumSessions(), 3);
    // Apply has stored 3 and left the sheet open. The second edit checks that OK still stores what
    // changed after that, so 4 is expected at the end.
    sheet.Type(IDC_SESSIONS, "4");
    sheet.CloseWith(IDOK);

    auto sales = Container(kSales);
    EXPECT_EQ(std::tuple(sales.TypeOfSecurity(), sales.MinimumPasswordLength(), sales.ClientMask(),
                         sales.MaximumSessions(), sales.LoginTimes(kMon), sales.LoginTimes(kTue)),
              std::tuple(kGroupSecurity, 8, kRefuseMacintosh, 4, "08:00-17:00", ""));
    EXPECT_EQ(sales.ReadNextLocRestriction(), (LoginLocation{"S1", 1, 0, ""}));
}

TEST_F(GroupSheet, StoresWhatItShowsAfterAReturnFromTheDefaultLevel)
{
    RestrictSales();
    const Window sheet = OpenSheet(kSales, kPasswordPage);
    // An edit from before that choice does not come back either.
    sheet.Type(IDC_LENGTH, "9");
    sheet.ShowTab("Login Restrictions");
    // Choosing the default level drops both the stored minimum of 6 and the 9 just typed. The
    // client box changed next brings the group's own settings back, but starting from zero: only
    // kRefuseMacintosh is stored, with no lengths, sessions or times.
    sheet.Click(IDC_DEFAULT_LEVEL);
    sheet.Check(IDC_MACINTOSH, false);
    sheet.Click(kApplyButton);
    auto sales = Container(kSales);
    EXPECT_EQ(std::tuple(sales.MinimumPasswordLength(), sales.PasswordLife(), sales.MaximumSessions(),
                         sales.ClientMask(), sales.DefaultLoginTime()),
              std::tuple(0, 0, 0, kRefuseMacintosh, ""));

    // The latest choice holds, whichever page made it, and what it deleted stays deleted.
    sheet.ShowTab("Login Restrictions");
    // This edit on one page is overridden by the default level chosen on another, so Apply stores
    // kDefaultSecurity.
    sheet.Check(IDC_OS2, false);
    sheet.ShowTab("Password");
    sheet.Click(IDC_DEFAULT_LEVEL);
    sheet.Click(kApplyButton);
    EXPECT_EQ(Container(kSales).TypeOfSecurity(), kDefaultSecurity);
    // Leaves the default level once more, this time by way of the password page. The client mask
    // of 0 shows that neither the OS/2 nor the Macintosh choice has come back, and the location S1
    // is gone too.
    sheet.Check(IDC_CHANGE_PASSWORD, false);
    sheet.CloseWith(IDOK);
    // The object was already read for the comparison above, so it is renewed before the values are
    // compared again.
    sales.Renew();
    EXPECT_EQ(std::tuple(sales.CanChangePassword(), sales.ClientMask(), sales.DefaultLoginTime(),
                         sales.CurrentLoginLocations()),
              std::tuple(false, 0, "", 0));
}

TEST_F(GroupSheet, IsReadOnlyUnlessAnAdministratorCouldReadIt)
{
    // One control stands for each page that can be edited. Closing with OK gives the sheet its
    // chance to write, and the count of writes covers the time since the requests were last
    // cleared.
    const auto expectReadOnly = [this](const Window& sheet) {
        const std::pair<const char*, UINT> controls[] = {{"Sites", IDC_SHADOW_SERVER},
                                                         {"Password", IDC_HAS_MINIMUM},
                                                         {"Login Restrictions", IDC_ADD_LOCATION},
                                                         {"Login Times", IDC_GROUP_LEVEL}};
        for (const auto& [tab, id] : controls) {
            sheet.ShowTab(tab);
            EXPECT_FALSE(sheet.IsEnabled(id)) << tab;
        }
        sheet.CloseWith(IDOK);
        EXPECT_EQ(DirectoryWrites(), 0u);
    };
    expectReadOnly(OpenSheet("Nowhere@Acme"));

    lab.ClearRequests();
    // Reads the group once on its own to learn how many record requests that takes. With n
    // requests, skipping n - 1 makes the last one fail when the sheet reads the group the same
    // way: for three, two are answered and the third fails.
    Container(kSales);
    lab.FailNext(kReadRecord, VEV_DV_UNAVAILABLE,
                 {.skip = static_cast<uint32_t>(lab.Requests(kReadRecord).size() - 1)});
    host.Show("ShowProperties", kSales);
    EXPECT_EQ(AnswerMessageBox(), ErrorText(VEV_DV_UNAVAILABLE));
    // The sheet still opens after the error has been answered, but nothing on it can be edited.
    expectReadOnly(Window::Await("Group Properties"));

    lab.LogIn(kAnn);
    // Cleared after the login, so that only what Ann's sheet does is counted.
    lab.ClearRequests();
    expectReadOnly(OpenSheet(kSales));
}

TEST_F(GroupSheet, AddsOneShadowForEachApply)
{
    for (const char* server : {"S3", "Old"})
        lab.Command("directory.add-server", server);
    // The complaint below shows this number as revision 5.54.
    lab.SetRevision("Old", 55450);
    const Window sheet = OpenSheet(kSales, kSitesPage);
    EXPECT_FALSE(sheet.IsEnabled(IDC_ADD_SHADOW));
    // A blank counts as no name, and "s1" shows that the server holding the master is recognized
    // whatever the case. Only the beginnings are compared, as a complaint may go on with further
    // text.
    const std::pair<const char*, const char*> refused[] = {
        {" ", "You must enter a server name."},
        {"S9", "'S9' is not a server name."},
        {"s1", "Group Sales@Acme already exists on server s1."},
        {"Old", "Server Old@Servers at Orvex revision 5.54"},
    };
    for (const auto& [server, complaint] : refused) {
        EnterShadow(sheet, server, "1");
        EXPECT_THAT(Refusal(sheet, IDC_ADD_SHADOW), StartsWith(complaint));
    }

    EnterShadow(sheet, "S2", "2");
    sheet.Click(IDC_ADD_SHADOW);
    EXPECT_THAT(Replicas(sheet), ElementsAre("Master,S1,Avail", "Shadow 2,S2,Not Avail"));
    // With one shadow pending, neither button is available until Apply has stored it.
    EXPECT_FALSE(sheet.IsEnabled(IDC_ADD_SHADOW) || sheet.IsEnabled(IDC_UPDATE_SHADOW));
    sheet.Click(kApplyButton);
    EXPECT_THAT(Replicas(sheet), ElementsAre("Master,S1,Avail", "Shadow 2,S2,Avail"));

    // Priority 2 is taken by S2, so S3 is refused with it and accepted with 1.
    EnterShadow(sheet, "S3", "2");
    EXPECT_EQ(Refusal(sheet, IDC_ADD_SHADOW), "Shadow with this precedence already exists.");
    EnterShadow(sheet, "S3", "1");
    sheet.Click(IDC_ADD_SHADOW);
    sheet.Screenshot("group shadows");
    // Apply is pressed on another page and must still store the shadow that waits on the Sites
    // page.
    sheet.ShowTab("Login Times");
    sheet.Click(kApplyButton);
    sheet.ShowTab("Sites");
    // The master and two shadows are as many replicas as a group can have.
    EXPECT_EQ(Refusal(sheet, IDC_ADD_SHADOW), "The maximum number of replicas has been exceeded.");
    sheet.CloseWith(IDOK);
    // The shadows are listed by priority and not by age: S3 was added last but comes first.
    EXPECT_THAT(StoredReplicas(), ElementsAre("Master,S1,Avail", "Shadow 1,S3,Avail", "Shadow 2,S2,Avail"));
}

TEST_F(GroupSheet, AShadowThatFailsCostsNoOther)
{
    lab.Command("directory.add-server", "S3");
    auto sales = Container(kSales);
    // Stored directly, before the sheet opens, so the sheet finds S2 as an existing shadow.
    ASSERT_TRUE(sales.AddShadow("S2", 1) && sales.CommitChanges());
    const Window sheet = OpenSheet(kSales, kSitesPage);
    EnterShadow(sheet, "S3", "2");
    sheet.Click(IDC_ADD_SHADOW);
    // S2 is selected while the creation for S3 fails. What leaves the list must be the shadow that
    // failed and not the selected line.
    SelectReplica(sheet, 1);
    lab.FailNext(kShadowOperation, VEV_DV_ACCESS_DENIED);
    EXPECT_EQ(Refusal(sheet), "Unable to create shadow for server S3: " + ErrorText(VEV_DV_ACCESS_DENIED));
    EXPECT_THAT(Replicas(sheet), ElementsAre("Master,S1,Avail", "Shadow 1,S2,Avail"));

    SelectReplica(sheet, 1);
    sheet.Click(IDC_REMOVE_SHADOW);
    lab.FailNext(kShadowOperation, VEV_DV_ACCESS_DENIED);
    EXPECT_EQ(Refusal(sheet), ErrorText(VEV_DV_ACCESS_DENIED));
    SelectReplica(sheet, 1);
    sheet.Click(IDC_REMOVE_SHADOW);
    sheet.CloseWith(IDOK);
    EXPECT_THAT(StoredReplicas(), ElementsAre("Master,S1,Avail"));
}

// Runs twice: first OK finishes the pending shadow, then the shadow is removed from the list
// before OK, which has to take back what the directory may already have made.
TEST_F(GroupSheet, AShadowThatAnOutageStoppedIsLeftForTheNextOK)
{
    for (const bool isWithdrawn : {false, true}) {
        const Window sheet = OpenSheet(kSales, kSitesPage);
        EnterShadow(sheet, "S2", "1");
        sheet.Click(IDC_ADD_SHADOW);
        // It is made, but nobody can tell.
        lab.DelayNext(kShadowOperation, kAlways);
        EXPECT_EQ(Refusal(sheet), "Unable to create shadow for server S2: " + ErrorText(VEV_TIMED_OUT));
        // The delay was set for good, so it has to end before OK can reach the directory.
        lab.ClearFaults();
        // A timeout leaves the outcome open, so the shadow stays listed as "Not Avail". A refusal
        // such as VEV_DV_ACCESS_DENIED would have dropped it.
        EXPECT_THAT(Replicas(sheet), ElementsAre("Master,S1,Avail", "Shadow 1,S2,Not Avail"));
        if (isWithdrawn) {
            SelectReplica(sheet, 1);
            sheet.Click(IDC_REMOVE_SHADOW);
        }
        sheet.CloseWith(IDOK);
        EXPECT_EQ(StoredReplicas().size(), isWithdrawn ? 1u : 2u);
        // The second round adds S2 again and needs a group that has no shadow yet.
        lab.Reset();
        lab.LogIn();
    }
}

TEST_F(GroupSheet, SaysWhenTheServerOfAShadowIsNotKnown)
{
    auto sales = Container(kSales);
    ASSERT_TRUE(sales.AddShadow("S2", 1) && sales.CommitChanges());
    // The look that follows is a trial run whose address requests are counted from zero. The last
    // three concern the shadow, so skipping n - 3 puts the failure on the request for its server's
    // name: with seven requests, four are answered and the fifth fails.
    lab.ClearRequests();
    ASSERT_EQ(StoredReplicas().size(), 2u);
    // Two requests about the shadow's state follow the one for its server's name.
    lab.FailNext(kServerAddress, VEV_DV_UNAVAILABLE,
                 {.skip = static_cast<uint32_t>(lab.Requests(kServerAddress).size() - 3)});
    // Must open in the same way as the trial run, or the skipped requests would no longer match.
    const Window sheet = OpenSheet(kSales, kSitesPage);
    EXPECT_THAT(Replicas(sheet), ElementsAre("Master,S1,Avail"));
    EXPECT_EQ(sheet.Text(IDC_STATUS), "The servers that hold the group could not all be read.");
}

TEST_F(GroupSheet, AShadowChangesItsPriorityInOneGo)
{
    auto sales = Container(kSales);
    ASSERT_TRUE(sales.AddShadow("S2", 2) && sales.CommitChanges());
    const Window sheet = OpenSheet(kSales, kSitesPage);
    SelectReplica(sheet, 1);
    sheet.Click(IDC_REMOVE_SHADOW);
    // S2 still holds the stored shadow at this point. The entry is accepted because its removal is
    // already pending, and a single Apply carries out both.
    EnterShadow(sheet, "S2", "1");
    sheet.Click(IDC_ADD_SHADOW);
    sheet.Click(kApplyButton);
    EXPECT_THAT(Replicas(sheet), ElementsAre("Master,S1,Avail", "Shadow 1,S2,Avail"));
}

TEST_F(GroupSheet, UpdatesAShadowAndGraduatesIt)
{
    const Window sheet = OpenSheet(kSales, kSitesPage);
    sheet.Notify(IDC_SHADOW_SERVER, CBN_DROPDOWN);
    // No priority is chosen here; the sheet offers 1 by itself, as the question before the
    // graduation shows.
    sheet.Choose(IDC_SHADOW_SERVER, "S2");
    sheet.Click(IDC_ADD_SHADOW);
    sheet.Click(kApplyButton);

    lab.FailNext(kShadowOperation, VEV_DV_ACCESS_DENIED);
    // An update takes effect at once, without Apply. Its failure goes to the status line instead
    // of a message box, and the next success clears that line.
    sheet.Click(IDC_UPDATE_SHADOW);
    EXPECT_THAT(sheet.Text(IDC_STATUS), StartsWith("Unable to update shadow on server S2: "));
    sheet.Click(IDC_UPDATE_SHADOW);
    EXPECT_EQ(sheet.Text(IDC_STATUS), "");

    // The reply to the graduation is held back once, yet the sheet has to show the new roles: S2
    // as master and S1 as a shadow with the priority that S2 had.
    lab.DelayNext(kShadowOperation);
    EXPECT_THAT(Refusal(sheet, IDC_GRADUATE), HasSubstr("Server S2  Precedence 1"));
    sheet.ShowTab("Summary");
    EXPECT_EQ(sheet.Text(IDC_HOME_SERVER), "S2");
    sheet.ShowTab("Sites");
    EXPECT_THAT(Replicas(sheet), ElementsAre("Master,S2,Avail", "Shadow 1,S1,Avail"));
    SelectReplica(sheet, 0);
    // The master can be neither removed nor graduated.
    EXPECT_FALSE(sheet.IsEnabled(IDC_REMOVE_SHADOW) || sheet.IsEnabled(IDC_GRADUATE));
}

} // namespace
} // namespace test

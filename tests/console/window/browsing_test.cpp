// Reading the directory and the servers into the two panes, and what happens when that is disturbed.
#include "orvex/orvex.h"
#include "platform/base/strings.h"
#include "tests/console/running_console.h"

namespace console {
namespace {

using namespace testing;

constexpr lab::Target kListNames{15, 6};
constexpr lab::Target kReadRecord{15, 0};
constexpr lab::Target kListServices{7, 33};
constexpr lab::Target kQueryAssistance{35, 7};
constexpr int kDescriptionPane = 1;
constexpr int kSourcePane = 2;

class Browsing : public RunningConsole {
protected:
    /// Long enough to outlast anything that a test does meanwhile.
    void BeginLongRead()
    {
        frame.SelectNode(IDC_TREE_PANE, kSales);
        AWAIT_THAT(IsBusy(), true);
    }
    void MakeSalesHuge() const { lab.Command("directory.add-users", "Sales@Acme", 5'000); }
};

TEST_F(Browsing, ListsAGroupAndFiltersIt)
{
    AddModule("User", kUserType, "0");
    constexpr UINT kBrowseUsers = 50011;
    Start();
    Open(kSupport, kMembersOfSupport);
    Open(kSales, kMembersOfSales);
    EXPECT_EQ(frame.Text(), "Browsing - Sales@Acme");
    EXPECT_THAT(frame.Rows(IDC_LIST_PANE), Contains(Texts{"Jos\xE9 \xC1lvarez@Sales@Acme", "User"}));
    EXPECT_EQ(frame.StatusPanes()[0], "1 of 30");

    frame.Command(kBrowseUsers);
    AwaitRows(17);
    // It was read before, under the other filter.
    Open(kSupport, 11);
    Exit();
    EXPECT_EQ(Settings().ReadString("TypeInfo"), "1,0");

    Start();
    Open(kSales, 17);
    frame.Command(ID_BROWSE_ALL);
    AwaitRows(kMembersOfSales);
}

TEST_F(Browsing, SortsAndExploresInTheList)
{
    Start();
    Open(kAcme, 2);
    frame.Command(ID_LARGE_ICONS);
    frame.Command(ID_ARRANGE_BY_NAME);
    frame.Command(ID_ARRANGE_BY_NAME);
    EXPECT_THAT(Names(), ElementsAre("Support@Acme", "Sales@Acme"));
    frame.Command(ID_DETAILS);

    frame.DoubleClickRow(IDC_LIST_PANE, "Support@Acme");
    AwaitRows(kMembersOfSupport);
    EXPECT_EQ(Selected(), kSupport);
}

TEST_F(Browsing, RefreshFindsItsWayBackOrAsFarAsItCan)
{
    VEV_DV_SESS* session = nullptr;
    ASSERT_EQ(VevGetImplicitDvSession(&session), VEV_OK);
    ASSERT_EQ(VevAddSDvGroup(session, "Trial@Acme", "S1", "Sales"), VEV_OK);
    Start();
    Open(kSales, kMembersOfSales);
    frame.SelectRow(IDC_LIST_PANE, "Ann@Sales@Acme");
    lab.Command("directory.add-users", "Sales@Acme", 1);
    // The second must not take the place of the first, which has not found its way back yet.
    for (int press = 0; press < 2; ++press)
        PostMessageA(frame.Handle(), WM_COMMAND, ID_REFRESH, 0);
    AwaitRows(kMembersOfSales + 1);
    EXPECT_EQ(Selected(), kSales);
    EXPECT_THAT(frame.SelectedRows(IDC_LIST_PANE), ElementsAre("Ann@Sales@Acme"));

    frame.SelectNode(IDC_TREE_PANE, {kPatterns, "*", "Acme", "Trial@Acme"});
    AWAIT_THAT(frame.StatusPanes()[0], "0 items found");
    AWAIT_THAT(IsBusy(), false);
    ASSERT_EQ(VevDeleteSDvGroup(session, "Trial@Acme"), VEV_OK);
    frame.Press(VK_F5);
    AwaitRows(2);
    EXPECT_EQ(Selected(), kAcme);

    lab.LoseNext(kListNames, VEV_UNREACHABLE, test::kAlways);
    frame.Command(ID_REFRESH);
    test::AnswerMessageBox();
    EXPECT_THAT(Selected(), ElementsAre(kPatterns, "*"));
    lab.ClearFaults();
    Open(kSupport, kMembersOfSupport);
}

TEST_F(Browsing, AFailedReadGivesAMessageAndNoShortList)
{
    Start();
    Open(kAcme, 2);
    const std::pair<lab::Target, lab::Occasion> faults[] = {{kListNames, {.skip = 1}}, {kReadRecord, {.skip = 25}}};
    for (const auto& [procedure, when] : faults) {
        lab.LoseNext(procedure, VEV_UNREACHABLE, {when.skip, UINT32_MAX});
        frame.SelectNode(IDC_TREE_PANE, kSales);
        EXPECT_THAT(test::AnswerMessageBox(), Not(IsEmpty()));
        EXPECT_THAT(Names(), IsEmpty());
        lab.ClearFaults();
        Open(kAcme, 2);
    }
    Open(kSales, kMembersOfSales);
}

TEST_F(Browsing, ALongReadCanBeStoppedLeftOrDeleted)
{
    AddModule("Group", kGroupType);
    MakeSalesHuge();
    Start();
    Open(kSupport, kMembersOfSupport);

    BeginLongRead();
    frame.Command(ID_STOP);
    AWAIT_THAT(IsBusy(), false);
    EXPECT_THAT(Names(), IsEmpty());
    Open(kSupport, kMembersOfSupport);

    BeginLongRead();
    frame.Command(ID_REFRESH);
    Open(kSupport, kMembersOfSupport);
    AWAIT_THAT(IsBusy(), false);

    BeginLongRead();
    frame.Command(ID_DELETE);
    EXPECT_EQ(test::AnswerMessageBox(IDYES), "Delete Sales@Acme");
    AwaitRows(kMembersOfSupport);
    EXPECT_THAT(Children(kAcme), ElementsAre("Support@Acme"));
}

TEST_F(Browsing, ExitAndLogoutEndALongRead)
{
    MakeSalesHuge();
    Start();
    BeginLongRead();
    Exit();

    Start();
    BeginLongRead();
    frame.Command(ID_OPTIONS);
    test::Window::Await("Options");
    ASSERT_EQ(VevPcLogout(), VEV_OK);
    AwaitExit();
}

TEST_F(Browsing, StopAndExitWorkWhileAServerIsSilent)
{
    Start();
    Open(kAcme, 2);
    // At the real tick such a read lasts for minutes.
    lab.SetSilentTick(200);
    lab.SetServerUp("S1", false);
    for (const bool stops : {true, false}) {
        frame.SelectNode(IDC_TREE_PANE, stops ? kSupport : kSales);
        AWAIT_THAT(IsBusy(), true);
        if (stops) {
            frame.Command(ID_STOP);
            AWAIT_THAT(IsBusy(), false);
        }
    }
}

TEST_F(Browsing, ABranchThatOpensLateLeavesTheSelectionAlone)
{
    const Texts pattern{kPatterns, "Sup*@Acme"};
    Start();
    Settings("SearchPatterns").WriteString("Search0", pattern.back());
    frame.Command(ID_REFRESH);
    lab.SetSilentTick(2);
    lab.IgnoreNext(kListNames);
    frame.SelectNode(IDC_TREE_PANE, pattern);
    AWAIT_THAT(Children(pattern), ElementsAre("Acme"));
    Open({kServers}, 1);
    AWAIT_THAT(Children({kPatterns, pattern.back(), "Acme"}), ElementsAre("Support@Acme"));
    EXPECT_THAT(Selected(), ElementsAre(kServers));
}

TEST_F(Browsing, FallsBackFromDirectoryAssistanceAtTheSecondFailure)
{
    Start();
    Open(kSales, kMembersOfSales);
    const Texts members = Names();

    frame.Command(ID_OPTIONS);
    const auto options = test::Window::Await("Options");
    EXPECT_FALSE(options.IsEnabled(IDC_DVDA_SERVER));
    options.Click(IDC_USE_DVDA);
    options.Notify(IDC_DVDA_SERVER, CBN_DROPDOWN);
    options.Choose(IDC_DVDA_SERVER, "S2");
    options.Screenshot("console_options");
    options.CloseWith(IDOK);
    AWAIT_THAT(frame.StatusPanes()[kSourcePane], "DVDA - S2");
    AWAIT_THAT(Names(), UnorderedElementsAreArray(members));
    EXPECT_TRUE(std::ranges::is_sorted(Names(), base::LessNoCase()));
    EXPECT_EQ(Settings().ReadString(kDvdaServerValue), "S2");

    lab.LoseNext(kQueryAssistance, VEV_UNREACHABLE);
    frame.Command(ID_REFRESH);
    AwaitRows(kMembersOfSales);
    frame.SelectRow(IDC_LIST_PANE, "Pepe@Sales@Acme");
    EXPECT_THAT(frame.StatusPanes()[kDescriptionPane], EndsWith("lvarez@Sales@Acme"));
    AWAIT_THAT(frame.StatusPanes()[kSourcePane], "DVDA - S2");

    lab.LoseNext(kQueryAssistance, VEV_UNREACHABLE, test::kAlways);
    frame.Command(ID_REFRESH);
    AwaitRows(kMembersOfSales);
    EXPECT_EQ(Names(), members);
    AWAIT_THAT(frame.StatusPanes()[kSourcePane], "Dirvale");
}

TEST_F(Browsing, AServerListsItsServicesAndIsAskedAgainAfterAFailure)
{
    lab.Command("services.fill", "S1", 16);
    Start();
    lab.LoseNext(kListServices, VEV_UNREACHABLE, {.skip = 1});
    frame.SelectNode(IDC_TREE_PANE, {kServers, "*", "S1"});
    EXPECT_EQ(test::AnswerMessageBox(), "COM155: Server unreachable for service enumeration.");
    AwaitRows(14);

    Open({kServers, "*"}, 2);
    Open({kServers, "*", "S1"}, 16);
    EXPECT_THAT(Names(), Contains("Mail@Sales@Acme"));
    AWAIT_THAT(frame.IsToolbarButtonEnabled(ID_BROWSE_TOOLBAR, ID_BROWSE_ALL), false);
}

} // namespace
} // namespace console

// Creating, moving and deleting groups.
#include "tests/modules/group/group_module_test.h"

namespace test {
namespace {

constexpr char kDev[] = "Dev@Acme";
constexpr lab::Target kAddGroup{15, 5};
constexpr lab::Target kMoveGroup{15, 48};

class GroupLifeCycle : public GroupModule {
protected:
    Window OpenWizard(const char* container)
    {
        host.Show("ShowWizard", container);
        return Window::Await("New Group");
    }

    // The assertion leaves only this function, so a caller carries on even if the group could not
    // be added. The changes are committed only when New has succeeded.
    static void AddDev()
    {
        auto group = Container(kDev);
        group.SetServerName("S1");
        ASSERT_TRUE(group.New() && group.CommitChanges());
    }
};

TEST_F(GroupLifeCycle, TheWizardCreatesNothingUntilEveryMistakeIsCorrected)
{
    // This names no organization, so the administrator's own is taken.
    const Window wizard = OpenWizard("Dirvale Patterns");
    EXPECT_EQ(Refusal(wizard, kFinishButton), "You must enter a group name.");
    // The name lacks an organization and differs in case from Sales@Acme, yet it is later refused
    // as that very group.
    wizard.Type(IDC_GROUP_NAME, "sales");
    EXPECT_EQ(Refusal(wizard, kFinishButton), "You must enter a server name.");
    // There is no server S9, but the duplicate name is reported first, so the name check comes
    // before the server check.
    wizard.Type(IDC_SERVER, "S9");
    EXPECT_EQ(Refusal(wizard, kFinishButton), "Group sales@Acme already exists.");
    // The escape \xFC ends before the "r", which is no hexadecimal digit. A letter from a to f
    // there would be swallowed into it.
    for (const char* name : {"*", "@Acme", "Ann@Sales@Acme", "B\xFCro"}) {
        wizard.Type(IDC_GROUP_NAME, name);
        EXPECT_THAT(Refusal(wizard, kFinishButton), HasSubstr("has not been created.")) << name;
    }
    // The last name is free, but there is no such server.
    EXPECT_TRUE(wizard.HasFocus(IDC_SERVER));
    // The message returns the start of the selection in the low word and its end in the high word.
    // From 0 to 2 covers both characters of "S9", so the next typing replaces it.
    EXPECT_EQ(SendMessageA(wizard.Item(IDC_SERVER).Handle(), CB_GETEDITSEL, 0, 0), MAKELRESULT(0, 2)) << "S9 is kept";
    wizard.Notify(IDC_SERVER, CBN_DROPDOWN);
    wizard.Choose(IDC_SERVER, "S2");
    wizard.Screenshot("group wizard");
    // Refusal hands back the text of whatever message box follows the press, so it serves for the
    // success message too.
    EXPECT_EQ(Refusal(wizard, kFinishButton), "Group B\xFCro@Acme has been successfully created.");
    wizard.AwaitClosed();
    EXPECT_EQ(Container("B\xFCro@Acme").ServerName(), "S2");
}

// Completing names fails throughout, so the organization in Dev@Tolva can come only from the
// container the wizard was opened on.
TEST_F(GroupLifeCycle, TheWizardKeepsToItsOrganizationWhileTheDirectoryIsAway)
{
    lab.FailNext(kCompleteName, VEV_DV_UNAVAILABLE, kAlways);
    const Window wizard = OpenWizard("Tolva");
    wizard.Type(IDC_GROUP_NAME, "Dev");
    wizard.Type(IDC_SERVER, "S1");
    EXPECT_EQ(wizard.Text(IDC_GROUP_NAME), "Dev@Tolva");
}

TEST_F(GroupLifeCycle, TheWizardSucceedsAtTheSecondTry)
{
    FailEachProcedure([this](const Act& act) {
        const Window wizard = OpenWizard("Acme");
        wizard.Type(IDC_GROUP_NAME, "Dev");
        wizard.Type(IDC_SERVER, "S1");
        // Only the presses run inside act; opening and filling in the wizard stay outside it. The
        // membership check afterwards catches a retry that ends with a group but no administrator
        // in its list.
        act([&] { PressUntilClosed(wizard, kFinishButton); });
        EXPECT_TRUE(List("AdminList@Dev@Acme").IsAMember(lab::kAdministrator, false));
    });
}

TEST_F(GroupLifeCycle, ALostReplyLeavesNoGroupWithoutAdministrators)
{
    const Window wizard = OpenWizard("Acme");
    wizard.Type(IDC_GROUP_NAME, "Dev");
    wizard.Type(IDC_SERVER, "S1");
    // The group is added while its reply is held back. The wizard still has to report success and
    // put the administrator into the group's list.
    lab.DelayNext(kAddGroup);
    EXPECT_EQ(Refusal(wizard, kFinishButton), "Group Dev@Acme has been successfully created.");
    EXPECT_TRUE(List("AdminList@Dev@Acme").IsAMember(lab::kAdministrator, false));
}

TEST_F(GroupLifeCycle, OtherProgramsReachTheSheetAndTheWizard)
{
    // Registration comes first, because Connect finds the classes by their registered names.
    ASSERT_EQ(host.Export<HRESULT WINAPI()>("DllRegisterServer")(), S_OK);
    // The calls below return only once their windows are closed, so another thread closes them. It
    // waits for the sheet and then the wizard, in the order of the calls.
    const Background operatorAtWork([] {
        Window::Await("Group Properties of Sales").CloseWith(IDOK);
        Window::Await("New Group").CloseWith(IDCANCEL);
    });
    const appfw::CDispatchDriver sheet(appfw::Connect("ZelGroup.GroupPropertySheet"));
    EXPECT_EQ(sheet.Call<int16_t>(1, kSales, int16_t{2104}), IDOK);
    EXPECT_EQ(appfw::CDispatchDriver(appfw::Connect("ZelGroup.AddNewUser")).Call<int16_t>(1), 0);
}

TEST_F(GroupLifeCycle, AMoveIsReportedAsDoneOnlyWhenItIs)
{
    const std::string failure = ErrorText(VEV_DV_UNAVAILABLE);
    // Three failures match the three refused presses below, so the fourth press goes through. The
    // single failure in listing servers is used up by the message before the dialog appears.
    lab.FailNext(kMoveGroup, VEV_DV_UNAVAILABLE, {.times = 3});
    lab.FailNext(kListNames, VEV_DV_UNAVAILABLE);
    const int result = Run("MoveDirvaleGroup", kSales, [&] {
        EXPECT_EQ(AnswerMessageBox(), "The servers could not be listed.");
        const Window dialog = Window::Await("Move Group:  Sales@Acme");
        dialog.Notify(IDC_MOVE_TO, CBN_DROPDOWN);
        EXPECT_EQ(dialog.Text(IDC_MOVE_FROM), "Move from server: S1");
        // The button is checked before each typing, so the cases covered are the empty box, "s1",
        // which is the current server in lower case, and "T". Only "s2" remains for the presses
        // that follow.
        for (const char* typed : {"s1", "T", "s2"}) {
            EXPECT_FALSE(dialog.IsEnabled(IDOK)) << "before " << typed;
            dialog.Type(IDC_MOVE_TO, typed);
        }
        dialog.Screenshot("group move");
        for (int tries = 0; tries < 3; ++tries)
            EXPECT_EQ(Refusal(dialog), failure);
        dialog.CloseWith(IDOK);
    });
    EXPECT_EQ(result, IDOK);
    EXPECT_EQ(OpenSheet(kSales).Text(IDC_HOME_SERVER), "S2");
}

TEST_F(GroupLifeCycle, AMoveSucceedsAtTheSecondTry)
{
    FailEachProcedure([this](const Act& act) {
        // The call lasts as long as its dialog, so it runs in the background while this thread
        // works the dialog. Joining it before reading the server makes sure the move has returned.
        const Background moving([this] { EXPECT_EQ(host.Run("MoveDirvaleGroup", kSales), IDOK); });
        const Window dialog = Window::Await("Move Group");
        dialog.Choose(IDC_MOVE_TO, "S2");
        act([&] { PressUntilClosed(dialog, IDOK); });
        moving.Join();
        EXPECT_EQ(Container(kSales).ServerName(), "S2");
    });
}

TEST_F(GroupLifeCycle, AGroupWithServicesIsNotDeleted)
{
    // The question is confirmed before the complaint appears, so the group's contents are examined
    // only after the user agrees.
    const auto expectRefusal = [this](const std::string& complaint) {
        const int result = Run("DeleteDirvaleItem", kSales, [&] {
            EXPECT_EQ(AnswerMessageBox(IDYES), "Are you sure you want to delete Sales@Acme?");
            EXPECT_EQ(AnswerMessageBox(), complaint);
        });
        EXPECT_EQ(result, FALSE);
    };
    expectRefusal("There are services in the group.  Please delete the services first.");
    // When the services cannot be listed, the group is kept as well, rather than taken to be
    // empty.
    lab.FailNext(kListNames, VEV_DV_UNAVAILABLE);
    expectRefusal(ErrorText(VEV_DV_UNAVAILABLE));
}

TEST_F(GroupLifeCycle, ADeletionSucceedsAtTheSecondTry)
{
    FailEachProcedure([this](const Act& act) {
        // Each pass deletes the group, so each adds it again, outside act so that the addition is
        // not part of what is being tried.
        AddDev();
        act([this] { DeleteUntilGone(kDev); });
        EXPECT_FALSE(Container(kDev).ObjectExists());
    });
}

TEST_F(GroupLifeCycle, OnlyAdministratorsOfGroupAndServerMoveAndDelete)
{
    const auto refused = [] { EXPECT_EQ(AnswerMessageBox(), "Sorry, you are not an Administrator."); };
    lab.LogIn("Sam Delgado@Support@Acme");
    // For Sales the refusal comes before any dialog opens, and the two calls report it
    // differently: IDCANCEL for the move and FALSE for the deletion.
    EXPECT_EQ(Run("MoveDirvaleGroup", kSales, refused), IDCANCEL);
    EXPECT_EQ(Run("DeleteDirvaleItem", kSales, refused), FALSE);
    // This user may open the dialog for Support, so the refusal comes only after S1 is chosen and
    // OK is pressed. The dialog stays open and has to be cancelled.
    const int result = Run("MoveDirvaleGroup", "Support@Acme", [&] {
        const Window dialog = Window::Await("Move Group");
        dialog.Choose(IDC_MOVE_TO, "S1");
        dialog.Click(IDOK);
        refused();
        dialog.CloseWith(IDCANCEL);
    });
    EXPECT_EQ(result, IDCANCEL);
}

} // namespace
} // namespace test

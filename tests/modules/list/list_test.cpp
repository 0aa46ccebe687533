// The list module.
#include "console/plugin/settings.h"
#include "modules/list/resource.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"
#include "tests/modules/object_module_test.h"

#include <commctrl.h>

namespace test {
namespace {

constexpr char kManagers[] = "Managers@Sales@Acme";
constexpr char kAdminList[] = "AdminList@Sales@Acme";
constexpr char kStaff[] = "Staff@Sales@Acme";
constexpr char kExport[] = "Export@Sales@Acme";
constexpr char kSam[] = "Sam Delgado@Support@Acme";
constexpr UINT kBrowserResults = 1000;

class ListModule : public ObjectModuleTest {
protected:
    ListModule() : ObjectModuleTest("ZelList") {}

    // The name must be complete, as it is also part of the window title that is awaited.
    Window OpenSheet(const char* name, int page = console::kDefaultPage)
    {
        host.Show("ShowProperties", name, page);
        return Window::Await(std::string("List Properties of ") + name);
    }

    Window OpenWizard(const char* container)
    {
        host.Show("ShowWizard", container);
        return Window::Await("New List");
    }

    // Takes a name as a user would type it. The sheet completes and checks it at once, but the
    // directory changes only with Apply or OK.
    static void Add(const Window& sheet, const char* typed)
    {
        sheet.Type(IDC_NEW_MEMBER, typed);
        sheet.Click(IDC_ADD_MEMBER);
    }

    // Needs the complete name as the row shows it, unlike Add.
    static void Remove(const Window& sheet, const char* member)
    {
        sheet.SelectRow(IDC_MEMBERS, member);
        sheet.Click(IDC_REMOVE_MEMBER);
    }

    static Names StoredMembers(const char* name)
    {
        auto list = List(name);
        // Members can also be lists, patterns and nicknames, not just users, so the type is
        // widened before they are read.
        list.SetReadMemberType(kAnyObject);
        return MembersOf(list);
    }

    // The caller must be logged in with the right to change the list. The function returns void
    // because ASSERT_TRUE can only be used in such functions.
    static void SetRights(bool open, bool selfModifying)
    {
        auto list = List(kManagers);
        list.SetListIsOpen(open);
        list.SetListIsSelfModifying(selfModifying);
        ASSERT_TRUE(list.CommitChanges());
    }
};

TEST_F(ListModule, LookingAtEveryPageChangesNothing)
{
    const Window sheet = OpenSheet(kManagers);
    EXPECT_THAT(sheet.Column(IDC_MEMBERS), ElementsAre(kAnn, kExport, kSam));
    Await("the focus", [&] { return sheet.HasFocus(IDC_NEW_MEMBER); });
    EXPECT_THAT(sheet.Tabs(), ElementsAre("Summary", "Properties", "Test Membership"));
    for (const std::string& tab : sheet.Tabs()) {
        sheet.ShowTab(tab);
        sheet.Screenshot("list " + base::ToLower(tab));
    }
    sheet.CloseWith(IDOK);
    EXPECT_EQ(DirectoryWrites(), 0u);

    // A list that does not exist gives a message box and no sheet.
    host.Show("ShowProperties", kStaff);
    EXPECT_EQ(AnswerMessageBox(), ErrorText(VEV_DV_NOT_FOUND));
}

TEST_F(ListModule, StoresEditsBeforeAndAfterApply)
{
    const Window sheet = OpenSheet(kManagers);
    sheet.ShowTab("Properties");
    sheet.Check(IDC_ALLOW_TEMPLATES, false);
    sheet.Click(kApplyButton);
    EXPECT_FALSE(List(kManagers).AllowTemplates());
    // This choice stays pending through the refusals below and must still be stored at the end,
    // where the list is expected to be self-modifying.
    sheet.Click(IDC_MODIFY_OWN);

    sheet.ShowTab("Summary");
    sheet.Type(IDC_DESCRIPTION, "First");
    sheet.Type(IDC_CONTACT, "Laser");
    EXPECT_EQ(Refusal(sheet), "Invalid name.");
    sheet.Type(IDC_CONTACT, "Director");
    // After seven answers, it is the nickname's owner who cannot be looked up.
    for (const uint32_t answered : {0, 7}) {
        lab.FailNext(lab::kEveryProcedure, VEV_DV_UNAVAILABLE, {.skip = answered, .times = UINT32_MAX});
        EXPECT_THAT(Refusal(sheet), Not(IsEmpty()));
        lab.ClearFaults();
    }
    sheet.Click(kApplyButton);
    // The contact was typed as a nickname and is stored as the user it stands for.
    EXPECT_EQ(List(kManagers).ListContact(), kAnn);
    sheet.Type(IDC_DESCRIPTION, "Direcci\xF3n");
    sheet.Type(IDC_CONTACT, "");
    sheet.CloseWith(IDOK);

    const auto list = List(kManagers);
    EXPECT_EQ(std::tuple(list.Description(), list.ListContact(), list.ListIsOpen(), list.ListIsSelfModifying()),
              std::tuple("Direcci\xF3n", "", false, true));
}

TEST_F(ListModule, SettingsThatCouldNotBePutBackAreStoredByTheNextOK)
{
    SetRights(true, false);
    const Window sheet = OpenSheet(kManagers);
    sheet.ShowTab("Properties");
    sheet.Click(IDC_MODIFY_NONE);
    // Two writes fail: the one that stores a setting and the one that would put the former state
    // back.
    lab.FailNext(kWriteAttribute, VEV_DV_UNAVAILABLE, {.times = 2});
    EXPECT_EQ(Refusal(sheet), kSettingsGoneText);
    // Nothing has been edited since the failure, yet OK must store the choice again.
    sheet.CloseWith(IDOK);
    EXPECT_FALSE(List(kManagers).ListIsOpen());
}

TEST_F(ListModule, CompletesAndChecksNewMembers)
{
    // The browse button finds the browser's library through this record.
    base::RegistryKey::Create(HKEY_LOCAL_MACHINE, console::kBrowserKey)
        .WriteString(console::record::kPath, "C:\\Orvex\\DVBROWSE.dll");
    const Window sheet = OpenSheet(kManagers);
    // "Director" is a nickname of Ann, who is already a member, so duplicates are found after the
    // name has been completed. "@Sales" has no name before the group.
    const std::pair<const char*, std::string> refused[] = {
        {"Director", "Item already in the list."},
        {"Nobody", ErrorText(VEV_DV_NOT_FOUND)},
        {"@Sales", "Invalid name."},
    };
    for (const auto& [typed, complaint] : refused) {
        Add(sheet, typed);
        EXPECT_EQ(AnswerMessageBox(), complaint) << typed;
    }
    // These are accepted without a message and completed: the case is corrected, "Pepe" becomes
    // the user behind the nickname, "*@Support" gets its organization, and the blank before
    // "[Home]" is dropped.
    for (const char* typed : {"irene castellano", "Pepe", "*@Support", "Mail@Sales@Acme [Home]"})
        Add(sheet, typed);
    sheet.Click(IDC_BROWSE_MEMBER);
    const Window browser = Window::Await("Dirvale browser");
    browser.Choose(kBrowserResults, lab::kAdministrator);
    browser.CloseWith(IDOK);
    // The browser only fills in the name; it still has to be added.
    sheet.Click(IDC_ADD_MEMBER);
    Remove(sheet, kExport);
    sheet.ShowTab("Properties");
    sheet.Check(IDC_ALLOW_TEMPLATES, false);
    // Pressed on the Properties page, Apply also stores the members edited on the Summary page.
    // Three members, less Export, plus four typed and one browsed make seven.
    sheet.Click(kApplyButton);
    EXPECT_THAT(StoredMembers(kManagers),
                UnorderedElementsAre(kAnn, kSam, "Irene Castellano@Sales@Acme", "Jos\xE9 \xC1lvarez@Sales@Acme",
                                     "*@Support@Acme", "Mail@Sales@Acme[Home]", lab::kAdministrator));

    sheet.ShowTab("Summary");
    // Patterns are no longer allowed after that Apply, so this one is refused. Removing two of the
    // seven members leaves five.
    Add(sheet, "*");
    EXPECT_THAT(AnswerMessageBox(), Not(IsEmpty()));
    Remove(sheet, "Mail@Sales@Acme[Home]");
    Remove(sheet, "Jos\xE9 \xC1lvarez@Sales@Acme");
    sheet.CloseWith(IDOK);
    EXPECT_EQ(StoredMembers(kManagers).size(), 5u);
}

TEST_F(ListModule, RemovesSeveralMembersButNotTheLast)
{
    const Window sheet = OpenSheet(kManagers);
    const LVITEMA selected{.state = LVIS_SELECTED, .stateMask = LVIS_SELECTED};
    // An index of -1 applies the state to every row, so that all three members are selected at
    // once.
    SendMessageA(sheet.Item(IDC_MEMBERS).Handle(), LVM_SETITEMSTATE, -1, reinterpret_cast<LPARAM>(&selected));
    EXPECT_EQ(Refusal(sheet, IDC_REMOVE_MEMBER), "Sorry, you are not allow to delete the last entry of this list.");
    sheet.CloseWith(IDOK);
    // The rows are removed in order until one is left: Ann and Export go, and Sam stays.
    EXPECT_THAT(StoredMembers(kManagers), ElementsAre(kSam));
}

TEST_F(ListModule, SaysOnceThatTheNameHasBecomeAnotherListsNickname)
{
    const Window sheet = OpenSheet(kManagers);
    Add(sheet, "Olivia Hart");
    Remove(sheet, kAnn);
    // From here on the name of the open list leads to Export, so storing the pending edits under
    // it would change the wrong list.
    GiveNameAway(List(kManagers), kManagers, kExport);
    const Names former = StoredMembers(kExport);
    // Two edits are pending, but the loss of the name is reported once. A second message would
    // stand in the way of Cancel.
    EXPECT_EQ(Refusal(sheet), ErrorText(VEV_DV_NOT_FOUND));
    sheet.CloseWith(IDCANCEL);
    EXPECT_EQ(StoredMembers(kExport), former);
}

TEST_F(ListModule, ShowsWhatTheDirectoryRefusedAsItIs)
{
    const Window sheet = OpenSheet(kManagers);
    sheet.Type(IDC_DESCRIPTION, "Changed too");
    Add(sheet, "Olivia Hart");
    Remove(sheet, kAnn);
    Remove(sheet, kExport);
    // Each fault hits one request: the addition of Olivia and the first removal, which is Ann's.
    // The removal of Export is carried out.
    lab.FailNext(kAddMember, VEV_DV_EXISTS);
    lab.FailNext(kDeleteMember, VEV_DV_ACCESS_DENIED);
    EXPECT_EQ(Refusal(sheet), ErrorText(VEV_DV_EXISTS));
    // The second failure gets a message of its own, as a refused addition does not keep the
    // removals from being tried.
    EXPECT_EQ(AnswerMessageBox(), ErrorText(VEV_DV_ACCESS_DENIED));
    sheet.ShowTab("Summary");
    // The sheet now follows the directory: Olivia was not added, Ann is still there, and Export is
    // gone.
    EXPECT_THAT(sheet.Column(IDC_MEMBERS), UnorderedElementsAre(kAnn, kSam));
    sheet.CloseWith(IDOK);
    EXPECT_THAT(StoredMembers(kManagers), ElementsAre(kAnn, kSam));
    EXPECT_EQ(List(kManagers).Description(), "Changed too");
}

TEST_F(ListModule, WhatAnOutageStoppedIsLeftForTheNextOK)
{
    // In the first two cases the directory answers that it is unavailable. In the last two the
    // membership test goes unanswered as well, so the sheet cannot find out what became of its
    // request.
    const std::function<void()> outages[] = {
        [this] { lab.FailNext(kAddMember, VEV_DV_UNAVAILABLE); },
        [this] { lab.FailNext(kDeleteMember, VEV_DV_UNAVAILABLE); },
        // These are carried out, but nobody can tell.
        [this] { lab.DelayNext(kAddMember, kAlways), lab.IgnoreNext(kTestMembership, kAlways); },
        [this] { lab.DelayNext(kDeleteMember, kAlways), lab.IgnoreNext(kTestMembership, kAlways); },
    };
    for (const auto& fail : outages) {
        // Four outages with two endings each make eight rounds, and every round starts from a
        // fresh directory.
        for (const bool isWithdrawn : {false, true}) {
            lab.Reset();
            lab.LogIn();
            const Window sheet = OpenSheet(kManagers);
            Add(sheet, "Olivia Hart");
            Remove(sheet, kAnn);
            fail();
            EXPECT_THAT(Refusal(sheet), Not(IsEmpty()));
            lab.ClearFaults();
            // Unlike a refusal, an outage leaves the edits in the sheet as they were made: Olivia
            // is in and Ann is out.
            EXPECT_THAT(sheet.Column(IDC_MEMBERS), ElementsAre(kExport, kSam, kOlivia));
            // The user changes both edits back. OK must then undo whatever the directory did carry
            // out, so that Ann is a member and Olivia is not.
            if (isWithdrawn) {
                Remove(sheet, kOlivia);
                Add(sheet, "Ann");
            }
            sheet.CloseWith(IDOK);
            EXPECT_THAT(StoredMembers(kManagers), UnorderedElementsAre(kExport, kSam, isWithdrawn ? kAnn : kOlivia));
        }
    }
}

TEST_F(ListModule, AChangeWhoseReplyWasLostCountsAsMade)
{
    const Window sheet = OpenSheet(kManagers);
    Add(sheet, "Olivia Hart");
    Remove(sheet, kAnn);
    // Only the replies to the two changes are held back. The membership test still answers here,
    // and the sheet closes without a message.
    lab.DelayNext(kAddMember);
    lab.DelayNext(kDeleteMember);
    sheet.CloseWith(IDOK);
    EXPECT_THAT(StoredMembers(kManagers), ElementsAre(kExport, kOlivia, kSam));
}

TEST_F(ListModule, AnAdministratorHandsOverWithoutLeavingTheGroupToNobody)
{
    const Window sheet = OpenSheet(kAdminList);
    // Laser can be added but does not count as a user, so the administrator cannot be removed
    // while it is the only other member. The Apply below stores Laser alone.
    Add(sheet, "Laser");
    Remove(sheet, lab::kAdministrator);
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("Adminlist must contain at least one user."));
    sheet.Click(kApplyButton);

    Add(sheet, "Export");
    Remove(sheet, lab::kAdministrator);
    // When the successor cannot be added, the administrator must not be removed either, or nobody
    // could manage the group. The steps that follow depend on the administrator still having that
    // right.
    lab.FailNext(kAddMember, VEV_DV_EXISTS);
    EXPECT_EQ(Refusal(sheet), ErrorText(VEV_DV_EXISTS));

    Add(sheet, "Export");
    Remove(sheet, "Laser@Sales@Acme");
    Remove(sheet, lab::kAdministrator);
    sheet.Type(IDC_DESCRIPTION, "Handed over");
    // Stops the description from being stored, and the administrator must still be a member
    // afterwards to try again.
    lab.FailNext(kReplaceRecord, VEV_DV_UNAVAILABLE);
    EXPECT_EQ(Refusal(sheet), ErrorText(VEV_DV_UNAVAILABLE));
    // The administrator leaves unanswered, and has no right to repeat it.
    lab.DelayNext(kDeleteMember, {.skip = 1, .times = UINT32_MAX});
    lab.IgnoreNext(kTestMembership, kAlways);
    EXPECT_EQ(Refusal(sheet), ErrorText(VEV_TIMED_OUT));
    lab.ClearFaults();
    // The administrator's rights are gone by now, so OK can only close if nothing is left to
    // write. That the description is found below shows that it was stored before the administrator
    // left.
    sheet.CloseWith(IDOK);
    EXPECT_THAT(StoredMembers(kAdminList), ElementsAre(kExport));
    EXPECT_EQ(List(kAdminList).Description(), "Handed over");
}

TEST_F(ListModule, OrdinaryUsersChangeAsMuchAsTheListAllows)
{
    // Logs in with the default account first, because Olivia, who is logged in after each round,
    // may not change the list's settings. The sheet of the round before must be closed by then.
    const auto openAsOlivia = [this](bool open, bool selfModifying) {
        lab.LogIn();
        SetRights(open, selfModifying);
        lab.LogIn(kOlivia);
        return OpenSheet(kManagers);
    };
    Window sheet = openAsOlivia(false, false);
    sheet.SelectRow(IDC_MEMBERS, kAnn);
    for (const UINT id : {IDC_DESCRIPTION, IDC_CONTACT, IDC_NEW_MEMBER, IDC_ADD_MEMBER, IDC_REMOVE_MEMBER})
        EXPECT_FALSE(sheet.IsEnabled(id)) << id;
    sheet.ShowTab("Properties");
    EXPECT_FALSE(sheet.IsEnabled(IDC_ALLOW_USERS) || sheet.IsEnabled(IDC_MODIFY_ALL));
    sheet.CloseWith(IDOK);

    sheet = openAsOlivia(false, true);
    // A list that lets users add only themselves offers the caller's own name.
    EXPECT_EQ(sheet.Text(IDC_NEW_MEMBER), kOlivia);
    sheet.Click(IDC_ADD_MEMBER);
    sheet.Click(kApplyButton);
    EXPECT_THAT(StoredMembers(kManagers), testing::Contains(kOlivia));
    // Ann's row is selected, but in such a list the button takes out the caller: Olivia is gone
    // afterwards and Ann is still there.
    Remove(sheet, kAnn);
    sheet.CloseWith(IDOK);
    EXPECT_THAT(StoredMembers(kManagers), ElementsAre(kAnn, kExport, kSam));

    sheet = openAsOlivia(true, true);
    Remove(sheet, kAnn);
    sheet.Type(IDC_DESCRIPTION, "Not hers to write");
    // The refusal concerns the description only. The removal of Ann, which an open list allows, is
    // stored all the same.
    EXPECT_EQ(Refusal(sheet), ErrorText(VEV_DV_ACCESS_DENIED));
    EXPECT_THAT(StoredMembers(kManagers), ElementsAre(kExport, kSam));
}

TEST_F(ListModule, EnterRemovesNobodyAfterOpeningOrApply)
{
    SetRights(false, true);
    lab.LogIn(kSam);
    Window sheet = OpenSheet(kManagers);
    // Joins again after leaving, which leaves the focus on the list.
    sheet.Click(IDC_REMOVE_MEMBER);
    sheet.Click(IDC_ADD_MEMBER);
    Await("the focus", [&] { return sheet.HasFocus(IDC_MEMBERS); });
    // With the focus on the members, Enter must act as OK and not as Remove.
    sheet.Press(VK_RETURN);
    sheet.AwaitClosed();

    lab.LogIn();
    sheet = OpenSheet(kManagers);
    sheet.Type(IDC_DESCRIPTION, "First");
    sheet.SelectRow(IDC_MEMBERS, kAnn);
    // Posted mouse messages give the button the focus, as a real click would. They return before
    // Apply has run, so its end has to be awaited.
    for (const UINT message : {WM_LBUTTONDOWN, WM_LBUTTONUP})
        PostMessageA(sheet.Item(kApplyButton).Handle(), message, 0, MAKELPARAM(5, 5));
    Await("the end of Apply", [&] { return !sheet.IsEnabled(kApplyButton) && !sheet.HasFocus(kApplyButton); });
    // Ann is still selected, and Enter must close the sheet without removing her.
    sheet.Press(VK_RETURN);
    sheet.AwaitClosed();
    // One comparison covers both halves: Sam is still a member after the first Enter and Ann after
    // the second.
    EXPECT_THAT(StoredMembers(kManagers), ElementsAre(kAnn, kExport, kSam));
}

TEST_F(ListModule, TestsMembership)
{
    // The number opens the sheet directly on the Test Membership page.
    const Window sheet = OpenSheet(kManagers, 2204);
    EXPECT_FALSE(sheet.IsEnabled(IDC_TEST));
    const auto answerFor = [&](const char* typed) {
        sheet.Type(IDC_NAME, typed);
        sheet.Click(IDC_TEST);
        return sheet.Text(IDC_TEST_RESULT);
    };
    // Henrik has no row of his own in this list, so the answer has to come through a list that is
    // itself a member.
    EXPECT_EQ(answerFor("Henrik Lund"), "Henrik Lund@Sales@Acme is in the list");
    EXPECT_EQ(answerFor("Sam Delgado@Support"), "Sam Delgado@Support@Acme is in the list");
    EXPECT_EQ(answerFor("Irene Castellano"), "Irene Castellano@Sales@Acme is not in the list");
    lab.FailNext(kTestMembership, VEV_DV_UNAVAILABLE);
    // The error takes the place of the answer on the page; no message box appears.
    EXPECT_EQ(answerFor("Ann"), ErrorText(VEV_DV_UNAVAILABLE));
}

TEST_F(ListModule, TheWizardSparesAnExistingListAndOpensTheNewOne)
{
    const Window wizard = OpenWizard("Acme");
    wizard.Type(IDC_DESCRIPTION, "All who work here");
    // The wizard was opened for an organization, so "Staff" alone cannot be completed to a group,
    // while "Managers@Sales" can and turns out to exist.
    const std::pair<const char*, std::string> refused[] = {
        {"", "You must enter a list name."},
        {"Staff", "Invalid name."},
        {"Managers@Sales", ErrorText(VEV_DV_EXISTS)},
    };
    for (const auto& [name, complaint] : refused) {
        wizard.Type(IDC_NAME, name);
        EXPECT_EQ(Refusal(wizard, kFinishButton), complaint);
    }
    EXPECT_EQ(DirectoryWrites(), 0u);
    wizard.Type(IDC_NAME, "Staff@Sales");
    wizard.Screenshot("list wizard");
    // The wizard closes first, and the sheet of the new list then opens by itself.
    wizard.CloseWith(kFinishButton);

    const Window sheet = Window::Await("List Properties of Staff@Sales@Acme");
    EXPECT_EQ(sheet.Text(IDC_DESCRIPTION), "All who work here");
    Add(sheet, "Ann");
    sheet.CloseWith(IDOK);
    EXPECT_THAT(StoredMembers(kStaff), ElementsAre(kAnn));
}

TEST_F(ListModule, TheWizardSucceedsAtTheSecondTry)
{
    for (const lab::Target target : {kCompleteName, kAddRecord}) {
        // No group is selected, so the administrator's own is taken.
        const Window wizard = OpenWizard("*");
        wizard.Type(IDC_NAME, "Staff");
        // One request is lost, either while the name is completed or while the list is created.
        // Finish is then pressed again until the wizard closes.
        lab.IgnoreNext(target);
        PressUntilClosed(wizard, kFinishButton);
        Window::Await("List Properties of Staff@Sales@Acme").CloseWith(IDCANCEL);
        // The second round creates the same list and needs its name to be free.
        ASSERT_TRUE(List(kStaff).Erase());
    }
}

TEST_F(ListModule, TheWizardCompletesWhatAnUnansweredFinishHasCreated)
{
    const Window wizard = OpenWizard("*@Support@Acme");
    wizard.Type(IDC_NAME, "Staff");
    // The list is created, but neither this request nor the readings after the fourth are
    // answered, so the wizard reports a timeout.
    lab.DelayNext(kAddRecord, kAlways);
    // The first readings say that the name is free.
    lab.IgnoreNext(kReadRecord, {.skip = 4, .times = UINT32_MAX});
    EXPECT_EQ(Refusal(wizard, kFinishButton), ErrorText(VEV_TIMED_OUT));
    lab.ClearFaults();
    EXPECT_TRUE(List("Staff@Support@Acme").ObjectExists());
    // The list now exists, yet the second Finish must open it instead of refusing its name as
    // taken.
    wizard.CloseWith(kFinishButton);
    Window::Await("List Properties of Staff@Support@Acme").CloseWith(IDCANCEL);
}

TEST_F(ListModule, RenamesOnlyWithinTheCallersGroups)
{
    lab.LogIn(kSam);
    // The call does not return before its message is answered, so the answer is given by a
    // function passed to Run.
    const auto refused = [] { EXPECT_EQ(AnswerMessageBox(), "Not an Administrator."); };
    EXPECT_EQ(Run("RenameDirvaleItem", kManagers, refused), IDCANCEL);
    EXPECT_EQ(Run("DeleteDirvaleItem", kManagers, refused), FALSE);

    lab.LogIn();
    const auto stays = [] { EXPECT_THAT(AnswerMessageBox(), HasSubstr("AdminList of a group can not be deleted")); };
    // The small letters show that the name is recognized whatever its case.
    EXPECT_EQ(Run("RenameDirvaleItem", "adminlist@Sales@Acme", stays), IDCANCEL);
    EXPECT_EQ(Run("DeleteDirvaleItem", kAdminList, stays), FALSE);
    lab.LogIn(kSam);
    // Hotline is a nickname, and the question names the list behind it. The answer is No, so Help
    // Desk remains for the renaming below.
    const auto askedFor = [] { EXPECT_THAT(AnswerMessageBox(IDNO), HasSubstr("the list Help Desk@Support@Acme?")); };
    EXPECT_EQ(Run("DeleteDirvaleItem", "Hotline@Support@Acme", askedFor), FALSE);

    // Sam may rename within Support but not move the list to Sales. The blanks around the last
    // name are dropped, and the members stay with the list.
    const int result = Run("RenameDirvaleItem", "Help Desk@Support@Acme", [] {
        const Window dialog = Window::Await("Rename List");
        dialog.Type(IDC_NEW_NAME, "AdminList");
        EXPECT_EQ(Refusal(dialog), "List already exists.");
        dialog.Type(IDC_NEW_NAME, "Team@Sales");
        EXPECT_EQ(Refusal(dialog), "Not an Administrator.");
        dialog.Type(IDC_NEW_NAME, " First-line support team ");
        dialog.Screenshot("list rename");
        dialog.CloseWith(IDOK);
    });
    EXPECT_EQ(result, IDOK);
    EXPECT_EQ(StoredMembers("First-line support team@Support@Acme").size(), 3u);
    EXPECT_FALSE(List("Help Desk@Support@Acme").ObjectExists());
}

TEST_F(ListModule, ADeletionSucceedsAtTheSecondTry)
{
    FailEachProcedure([this](const Act& act) {
        // The whole deletion runs inside act, including its repetition until the list is gone.
        act([this] { DeleteUntilGone("Help Desk@Support@Acme"); });
        EXPECT_FALSE(List("Help Desk@Support@Acme").ObjectExists());
    });
}

} // namespace
} // namespace test

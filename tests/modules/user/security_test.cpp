// The Password, Login Restrictions and Login Times pages.
#include "tests/modules/login_week.h"
#include "tests/modules/user/user_module_test.h"

namespace test {
namespace {

constexpr lab::Target kSetPassword{15, 11};

using UserSecurity = UserModule;

// A drag may run from its last corner back to its first. The cell at 16:45 covers a quarter of an
// hour, so the block from Friday 16:45 to Monday 08:00 is stored as 08:00-17:00 on five days.
TEST_F(UserSecurity, LoginTimesAreDraggedIntoTheGrid)
{
    const Window sheet = OpenSheet(kAnn, "Login Times");
    EXPECT_TRUE(sheet.IsChecked(IDC_GROUP_LEVEL));
    sheet.Click(IDC_CLEAR_TIMES);
    EXPECT_EQ(Refusal(sheet), "No time ranges were set.  Must set 1 login range.");

    const Week week(sheet, IDC_CLEAR_TIMES);
    week.Drag({kFri, 16, 45}, {kMon, 8});
    // This drag has to leave no range behind: Saturday is expected to be empty in the week read at
    // the end.
    week.Drag({kSat, 10}, {0, 12});
    // Three single cells on Tuesday make three ranges, such as 01:00-01:15. With 08:00-17:00 that
    // is four, one more than a day may have.
    for (const int hour : {1, 3, 5})
        week.Drag({kTue, hour}, {kTue, hour});
    EXPECT_EQ(Refusal(sheet), "Only 3 login time ranges are allowed per day.");
    // A click that follows another quickly arrives as a double click.
    week.Drag({kTue, 1}, {kTue, 5}, WM_LBUTTONDBLCLK);

    // The double-click drag began on a cell that was set, so it cleared everything from 01:00 to
    // 05:15. Tuesday is back to one range and the sheet can be stored.
    sheet.Click(IDC_FORCE_LOGOUT);
    sheet.Screenshot("user login times edited");
    sheet.CloseWith(IDOK);
    const char* work = "08:00-17:00";
    EXPECT_THAT(WeekOf(kAnn), ElementsAre("", work, work, work, work, work, ""));
    EXPECT_TRUE(User(kAnn).ForceTermination());

    // Storing times of her own has moved Ann from the group's level, which was checked at first,
    // to the user level.
    const Window again = OpenSheet(kAnn, "Login Times");
    EXPECT_TRUE(again.IsChecked(IDC_USER_LEVEL) && again.IsChecked(IDC_FORCE_LOGOUT));
}

TEST_F(UserSecurity, TheKeyboardEditsTheGroupsDefaultTimes)
{
    // Ann has no times of her own here, so the grid starts from this default and the edits below
    // are added to it.
    Secure(Container("Sales@Acme"), [](auto& group) { group.SetDefaultLoginTime("09:00-10:00"); });
    const Window sheet = OpenSheet(kAnn, "Login Times");
    const Week week(sheet, IDC_CLEAR_TIMES);
    // There is no cursor at first. It then starts on Sunday at midnight, and wraps round the labels.
    week.Press({VK_SPACE, VK_END, VK_LEFT, VK_SPACE, VK_DOWN, VK_END, VK_SPACE, VK_SPACE, VK_HOME, VK_UP, VK_SPACE});
    // The keys are handled by the grid, and the sheet hears of the edit through a notice. The
    // level is checked only after that.
    week.AwaitNotice();
    EXPECT_TRUE(sheet.IsChecked(IDC_USER_LEVEL));
    // Like the drag to day 0 in the test above, this one changes nothing: Sunday keeps the usual
    // hours.
    week.Drag({kSun, 12}, {0, 12});
    sheet.Press(VK_TAB);
    Await("the focus to move on", [&] { return sheet.HasFocus(IDC_CLEAR_TIMES); });
    sheet.CloseWith(IDOK);

    const char* usual = "09:00-10:00";
    // Space sets a quarter of an hour and moves on to the next. Left from Sunday 00:00 wraps to
    // Saturday 23:45, which is set, and the cursor goes on to Sunday 00:00. Down and End lead to
    // Monday 23:45, and two spaces set that and Tuesday 00:00. Home and Up lead to Monday 00:00,
    // the last one set. The last quarter of a day ends at 23:59.
    EXPECT_THAT(WeekOf(kAnn), ElementsAre(usual, "00:00-00:15,09:00-10:00,23:45-23:59", "00:00-00:15,09:00-10:00",
                                          usual, usual, usual, "09:00-10:00,23:45-23:59"));
}

TEST_F(UserSecurity, ADayThatAScriptClosedStaysClosed)
{
    // An empty range closes the day, whereas a day with no text at all is open. The other six days
    // have no text here.
    Secure(User(kAnn), [](auto& ann) { ann.SetLoginTimes(kSun, "00:00-00:00"); });
    const Window sheet = OpenSheet(kAnn, "Login Times");
    const Week week(sheet, IDC_CLEAR_TIMES);
    // Monday is open all day, so the drag starts on a set cell and clears the afternoon, which
    // leaves 00:00-12:00.
    week.Drag({kMon, 12}, {kMon, 23, 45});
    week.AwaitNotice();
    sheet.Screenshot("user login times closed day");
    sheet.CloseWith(IDOK);
    const char* open = "00:00-23:59";
    // One edit writes out the whole week: open days become 00:00-23:59, and the closed Sunday must
    // not turn into an open one.
    EXPECT_THAT(WeekOf(kAnn), ElementsAre("00:00-00:00", "00:00-12:00", open, open, open, open, open));
}

TEST_F(UserSecurity, RestrictionsAreStoredWithoutTouchingTheRest)
{
    Secure(User(kAnn), [](auto& ann) {
        // These times do not fall on quarters of an hour. They would come back changed if the page
        // stored its grid although only another control on it was used.
        ann.SetLoginTimes(kMon, "08:10-09:05");
        ann.AddLocRestriction(0, {"S2", 0, 0, ""});
        ann.AddLocRestriction(1, {"S2", 12, 3, "FF"});
    });
    const Window sheet = OpenSheet(kAnn, "Login Times");
    sheet.Click(IDC_FORCE_LOGOUT);
    sheet.ShowTab("Login Restrictions");
    EXPECT_THAT(sheet.Rows(IDC_LOCATIONS),
                ElementsAre(Texts{"Orvex", "S2", "", ""}, Texts{"Orvex", "S2", "12-3", "FF"}));
    // Both rows begin with this text. The first is the one selected, as the row with the link and
    // node is still there at the end.
    sheet.SelectRow(IDC_LOCATIONS, "Orvex");
    sheet.Click(IDC_REMOVE_LOCATION);

    // The same location is entered twice but is expected only once in the list stored below.
    for (int twice = 0; twice < 2; ++twice) {
        sheet.Click(IDC_ADD_LOCATION);
        const Window dialog = Window::Await("Add Login Locations");
        // A link belongs to a server, so none can be chosen before the server is.
        EXPECT_FALSE(dialog.IsEnabled(IDC_LINK));
        dialog.Notify(IDC_SERVER, CBN_DROPDOWN);
        dialog.Choose(IDC_SERVER, "S1");
        dialog.Choose(IDC_LINK, "1-0");
        // The node is typed in small letters and stored in capitals, as AB12.
        dialog.Type(IDC_NODE, "ab12");
        dialog.Screenshot("user add location");
        dialog.CloseWith(IDOK);
    }
    sheet.Check(IDC_DOS, false);
    sheet.Click(IDC_HAS_SESSION_LIMIT);
    sheet.Type(IDC_SESSIONS, "12");
    EXPECT_THAT(Refusal(sheet), HasSubstr("1 to 9"));
    sheet.Type(IDC_SESSIONS, "3");
    sheet.CloseWith(IDOK);

    const auto ann = User(kAnn);
    // Clearing the check box for DOS sets a bit in the mask, since the mask holds the clients that
    // are refused.
    EXPECT_EQ(ann.ClientMask(), kRefuseDos);
    EXPECT_EQ(ann.MaximumSessions(), 3);
    EXPECT_EQ(ann.LoginTimes(kMon), "08:10-09:05");
    EXPECT_THAT(LocationsOf(kAnn), ElementsAre(LoginLocation{"S2", 12, 3, "FF"}, LoginLocation{"S1", 1, 0, "AB12"}));
}

TEST_F(UserSecurity, ThePagesShareOneChoiceOfLevel)
{
    Secure(Container("Sales@Acme"), [](auto& group) {
        group.SetMinimumPasswordLength(8);
        group.AddLocRestriction(0, {"S1", 0, 0, ""});
    });
    Secure(User(kAnn), [](auto& ann) {
        // The user's values differ from the group's on each page, 4 against 8 and S2 against S1,
        // so the checks below can tell whose settings are shown.
        ann.SetMinimumPasswordLength(4);
        for (int16_t index = 0; index < VEV_MAX_LOGIN_LOCATIONS; ++index)
            ann.AddLocRestriction(index, {"S2", 1, index, ""});
    });
    const Window sheet = OpenSheet(kAnn, "Login Restrictions");
    // With all places taken, the button answers with the message instead of opening the dialog.
    EXPECT_EQ(Refusal(sheet, IDC_ADD_LOCATION), "Maximum number of login locations restrictions exceeded.");
    sheet.Click(IDC_GROUP_LEVEL);
    EXPECT_THAT(sheet.Column(IDC_LOCATIONS, 1), ElementsAre("S1"));
    sheet.ShowTab("Password");
    EXPECT_EQ(sheet.Text(IDC_LENGTH), "8");

    // An edit adopts what all pages show.
    sheet.Check(IDC_EDIT_PROFILE, false);
    sheet.Click(kApplyButton);
    // Only the profile box was edited, yet the group's length of 8 and its S1 location replace the
    // user's own 4 and full list of S2 locations.
    EXPECT_EQ(User(kAnn).MinimumPasswordLength(), 8);
    EXPECT_FALSE(User(kAnn).CanChangeProfile());
    EXPECT_THAT(LocationsOf(kAnn), ElementsAre(LoginLocation{"S1", 0, 0, ""}));

    sheet.ShowTab("Login Restrictions");
    EXPECT_TRUE(sheet.IsChecked(IDC_USER_LEVEL));
    // The choice works in the other direction too: going back to the group's level is itself a
    // change that OK stores.
    sheet.Click(IDC_GROUP_LEVEL);
    sheet.CloseWith(IDOK);
    EXPECT_EQ(User(kAnn).TypeOfSecurity(), kGroupSecurity);
}

TEST_F(UserSecurity, SettingsThatWereGivenUpDoNotComeBack)
{
    Secure(User(kAnn), [](auto& ann) {
        ann.SetMaximumSessions(1);
        ann.SetLoginTimes(kMon, "08:00-09:00");
        ann.AddLocRestriction(0, {"S2", 0, 0, ""});
    });
    const Window sheet = OpenSheet(kAnn, "Login Restrictions");
    sheet.ShowTab("Password");
    sheet.Click(IDC_GROUP_LEVEL);
    // Apply stores the change to the group's level. The two edits that follow, on different pages,
    // bring the user level back while the sheet is still open.
    sheet.Click(kApplyButton);
    sheet.Check(IDC_EDIT_PROFILE, false);
    sheet.ShowTab("Login Restrictions");
    sheet.Check(IDC_DOS, false);
    sheet.CloseWith(IDOK);

    EXPECT_FALSE(User(kAnn).CanChangeProfile());
    // The old limit, hours and location were set before the sheet was opened. Finding them again
    // would mean that a page had kept them from then.
    EXPECT_NE(User(kAnn).MaximumSessions(), 1);
    EXPECT_EQ(User(kAnn).LoginTimes(kMon), "");
    EXPECT_THAT(LocationsOf(kAnn), IsEmpty());
}

TEST_F(UserSecurity, AdoptingTheGroupsRulesLeavesADuePasswordChange)
{
    // The group's rule is the opposite of the user's, so adopting it has to turn the user's rule
    // off.
    Secure(Container("Sales@Acme"), [](auto& group) { group.SetForcePasswordChange(false); });
    Secure(User(kAnn), [](auto& ann) { ann.SetForcePasswordChange(true); });
    const Window sheet = OpenSheet(kAnn, "Password");
    sheet.Click(IDC_GROUP_LEVEL);
    sheet.ShowTab("Login Restrictions");
    sheet.Click(IDC_USER_LEVEL);
    sheet.CloseWith(IDOK);
    // The rule and the pending change are separate: the rule is now off, but the change that was
    // already due still has to be made.
    EXPECT_FALSE(User(kAnn).ForcePasswordChange());
    EXPECT_TRUE(User(kAnn).MustChangePassword());
}

TEST_F(UserSecurity, AnAdministratorSetsRulesAndAPassword)
{
    const Window sheet = OpenSheet(kAnn, "Password");
    // An administrator need not know the old password, and the weeks can be typed only once the
    // password is set to expire.
    EXPECT_FALSE(sheet.IsEnabled(IDC_OLD_PASSWORD) || sheet.IsEnabled(IDC_WEEKS));
    sheet.Click(IDC_HAS_MINIMUM);
    sheet.Type(IDC_LENGTH, "5");
    sheet.Click(IDC_PASSWORD_EXPIRES);
    sheet.Type(IDC_NEW_PASSWORD, "crocus");
    // The two entries differ only in the case of one letter, which is enough for a refusal.
    sheet.Type(IDC_VERIFY_PASSWORD, "Crocus");
    // OK is pressed from another page, so the focus check below also shows that the sheet goes
    // back to the page with the mistake.
    sheet.ShowTab("Nicknames");
    lab.ClearRequests();
    EXPECT_EQ(Refusal(sheet), "Password does not match verify password, please reenter.");
    EXPECT_TRUE(sheet.HasFocus(IDC_NEW_PASSWORD));
    // The entries are compared before anything is stored, so the length typed above has not been
    // written either.
    EXPECT_EQ(DirectoryWrites(), 0u);

    sheet.Type(IDC_VERIFY_PASSWORD, "crocus");
    // The sheet stays open after the failure, and the next OK sends the password again along with
    // the rules.
    lab.FailNext(kSetPassword, VEV_DV_UNAVAILABLE);
    EXPECT_EQ(Refusal(sheet), ErrorText(VEV_DV_UNAVAILABLE));
    sheet.Type(IDC_WEEKS, "26");
    sheet.CloseWith(IDOK);
    EXPECT_EQ(PasswordOf(kAnn), "crocus");
    EXPECT_EQ(User(kAnn).MinimumPasswordLength(), 5);
    EXPECT_EQ(User(kAnn).PasswordLife(), 26);
}

TEST_F(UserSecurity, EmptiedEditsRemoveThePasswordOnlyWhenConfirmed)
{
    const std::string old = PasswordOf(kAnn);
    // No comes first because it leaves the password in place for the second round. After Yes there
    // would be none left to keep.
    for (const auto& [answer, password] : {std::pair{IDNO, old}, {IDYES, ""}}) {
        const Window sheet = OpenSheet(kAnn, "Password");
        sheet.Type(IDC_NEW_PASSWORD, "crocus");
        // Typing and then clearing leaves the box empty but edited, which is what brings up the
        // question. A box that was never touched asks nothing, as the other tests show.
        sheet.Type(IDC_NEW_PASSWORD, "");
        sheet.Click(IDOK);
        EXPECT_THAT(AnswerMessageBox(answer), HasSubstr("remove the password of Ann@Sales@Acme?"));
        sheet.AwaitClosed();
        EXPECT_EQ(PasswordOf(kAnn), password);
    }
}

TEST_F(UserSecurity, AUserNeedsTheOldPasswordAndChangesNothingElse)
{
    const std::string old = PasswordOf(kAnn);
    // From here on Ann works on her own entry without an administrator's rights.
    lab.LogIn(kAnn);
    const Window sheet = OpenSheet(kAnn, "Password");
    sheet.Type(IDC_OLD_PASSWORD, "wrong");
    sheet.Type(IDC_NEW_PASSWORD, "crocus");
    sheet.Type(IDC_VERIFY_PASSWORD, "crocus");
    EXPECT_THAT(Refusal(sheet), Not(IsEmpty()));
    EXPECT_TRUE(sheet.HasFocus(IDC_OLD_PASSWORD));
    EXPECT_EQ(PasswordOf(kAnn), old);

    sheet.Type(IDC_OLD_PASSWORD, old);
    EXPECT_TRUE(sheet.IsChecked(IDC_GROUP_LEVEL));
    lab.ClearRequests();
    lab.DelayNext(kSetPassword, kAlways);
    sheet.CloseWith(IDOK);
    EXPECT_EQ(PasswordOf(kAnn), "crocus");
    // The new password is set without one write to the directory, so a user who may not write
    // there can still change it.
    EXPECT_EQ(DirectoryWrites(), 0u);
}

} // namespace
} // namespace test

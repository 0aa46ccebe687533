// The user sheet as a whole, and its Summary, Profile, Nicknames and Mailbox pages.
#include "platform/base/strings.h"
#include "tests/modules/user/user_module_test.h"

namespace test {
namespace {

constexpr lab::Target kReadAttribute{9004, 41};
constexpr lab::Target kKillLogins{19, 9};
constexpr UINT kFileNameBox = 1148;

using UserSheet = UserModule;

// Returns as soon as the chooser is closed, not when the file has been read or written. Callers
// wait for the result or for a message box themselves.
void ChooseFile(const Window& sheet, UINT button, const char* title, const std::string& path)
{
    sheet.Click(button);
    const Window chooser = Window::Await(title);
    SetWindowTextA(chooser.Item(kFileNameBox).Handle(), path.c_str());
    chooser.CloseWith(IDOK);
}

TEST_F(UserSheet, LookingAtEveryPageChangesNothing)
{
    Secure(Container("Sales@Acme"), [](auto& group) {
        group.SetMinimumPasswordLength(6);
        group.SetPasswordLife(12);
        group.SetMaximumSessions(2);
        // Two ranges, one starting off the quarter hour, would be altered if the grid of the Login
        // Times page were stored just for having been shown.
        group.SetDefaultLoginTime("07:40-12:00,13:00-18:30");
        group.AddLocRestriction(0, {"S1", 1, 0, "AB12"});
    });
    // The setup above writes to the directory itself, so the count starts anew here.
    lab.ClearRequests();

    const Window sheet = OpenSheet(kAnn);
    EXPECT_EQ(sheet.CurrentTab(), "Summary");
    EXPECT_THAT(sheet.Tabs(), ElementsAre("Summary", "Profile", "Password", "Login Restrictions", "Login Times",
                                          "Nicknames", "Mailbox"));
    for (const std::string& tab : sheet.Tabs()) {
        sheet.ShowTab(tab);
        sheet.Screenshot("user " + base::ToLower(tab));
    }
    EXPECT_FALSE(sheet.IsEnabled(kApplyButton));
    sheet.CloseWith(IDOK);
    EXPECT_EQ(DirectoryWrites(), 0u);
}

TEST_F(UserSheet, OpensOnThePageAskedForOrSaysWhyNot)
{
    // Each number asks for a page by its code, so the sheet opens there without a tab being
    // clicked.
    for (const auto& [code, tab] : {std::pair{2004, "Summary"}, {2007, "Login Times"}, {2702, "Nicknames"}}) {
        const Window sheet = OpenSheet(kAnn, "", code);
        EXPECT_EQ(sheet.CurrentTab(), tab);
        sheet.CloseWith(IDCANCEL);
    }
    // There is no such user, so an error box is the answer and no sheet has to be awaited.
    host.Show("ShowProperties", kBob);
    EXPECT_EQ(AnswerMessageBox(), ErrorText(VEV_DV_NOT_FOUND));
}

TEST_F(UserSheet, IsOfferedToOtherProgramsAsAnAutomationObject)
{
    // Connect finds the object by its registered name, so the registration has to come first.
    ASSERT_EQ(host.Export<HRESULT WINAPI()>("DllRegisterServer")(), S_OK);
    // The call below returns only when the sheet is closed, so the sheet has to be closed from the
    // background while the call waits.
    const Background operatorAtWork([] { Window::Await("User Properties of Ann").CloseWith(IDCANCEL); });
    const appfw::CDispatchDriver object(appfw::Connect("ZelUser.UserPropertySheet"));
    EXPECT_EQ(object.Call<int16_t>(1, kAnn, int16_t{2003}), IDCANCEL);
}

TEST_F(UserSheet, StoresEditsBeforeAndAfterApply)
{
    const Window sheet = OpenSheet(kAnn);
    sheet.Type(IDC_DESCRIPTION, "First");
    sheet.Check(IDC_ENABLED, false);
    sheet.Check(IDC_EXPIRES);
    sheet.Type(IDC_EXPIRATION_DATE, "soon");
    // Text that is no date keeps the sheet open, returns the focus to the box and leaves the check
    // box as it was.
    EXPECT_EQ(Refusal(sheet, kApplyButton), "Invalid Expiration Date.");
    Await("the focus", [&] { return sheet.HasFocus(IDC_EXPIRATION_DATE); });
    EXPECT_TRUE(sheet.IsChecked(IDC_EXPIRES));
    sheet.Type(IDC_EXPIRATION_DATE, "6/30/2080");
    sheet.Click(kApplyButton);
    EXPECT_EQ(User(kAnn).Description(), "First");

    sheet.Type(IDC_DESCRIPTION, "Second");
    sheet.Type(IDC_EXPIRATION_DATE, "6/30/1999");
    // Unlike the text above, a date in the past does not hold the sheet open. It closes, the
    // second description is stored, and the date stays the one that Apply stored before.
    EXPECT_EQ(Refusal(sheet), "Invalid Expiration Date.");
    sheet.AwaitClosed();
    const auto ann = User(kAnn);
    EXPECT_EQ(ann.Description(), "Second");
    EXPECT_TRUE(ann.LoginDisabled());
    EXPECT_EQ(ann.ExpirationDate(), "6/30/2080");
}

TEST_F(UserSheet, ReportsAFailedCommitAndRepeatsItAtTheNext)
{
    const Window sheet = OpenSheet(kAnn);
    // The change is made on one page and committed from another, so a failure must not make the
    // sheet forget which page still has something to store.
    sheet.Check(IDC_ENABLED, false);
    sheet.ShowTab("Nicknames");
    // IDOK is spelled as a UINT so that the elements of the list have one type.
    for (const UINT button : {kApplyButton, kApplyButton, UINT{IDOK}}) {
        lab.FailNext(kReplaceRecord, VEV_DV_UNAVAILABLE);
        EXPECT_EQ(Refusal(sheet, button), ErrorText(VEV_DV_UNAVAILABLE));
    }
    // Nothing was edited since the three failures. The change is still waiting and goes out with
    // this commit.
    sheet.CloseWith(IDOK);
    EXPECT_TRUE(User(kAnn).LoginDisabled());
}

TEST_F(UserSheet, LogsAUserOutAndKeepsWhatWasTyped)
{
    // Ann keeps her login while the second call makes the administrator the one who works with the
    // sheet.
    lab.LogIn(kAnn);
    lab.LogIn();
    const Window sheet = OpenSheet(kAnn);
    EXPECT_EQ(sheet.Text(IDC_LOGIN_STATUS), "Logged In");
    sheet.Type(IDC_DESCRIPTION, "Leaving");
    // Only the first attempt fails. It shows two boxes, the question and then the error, and the
    // button can be used again afterwards.
    lab.FailNext(kKillLogins, VEV_DV_ACCESS_DENIED);
    sheet.Click(IDC_LOGOUT_USER);
    AnswerMessageBox(IDYES);
    EXPECT_EQ(AnswerMessageBox(), ErrorText(VEV_DV_ACCESS_DENIED));

    sheet.Click(IDC_LOGOUT_USER);
    EXPECT_THAT(AnswerMessageBox(IDYES), HasSubstr("about to log out Ann@Sales@Acme."));
    EXPECT_EQ(AnswerMessageBox(), "Ann@Sales@Acme has been logged out.");
    // The status is read anew after the logout, but the other controls are not filled again, or
    // the description typed above would be lost.
    Await("the new state", [&] { return sheet.Text(IDC_LOGIN_STATUS) == "Not Logged In"; });
    EXPECT_EQ(sheet.Text(IDC_DESCRIPTION), "Leaving");
}

TEST_F(UserSheet, IsReadOnlyForOthersThanAdministrators)
{
    // A plain user looks at somebody else's entry.
    lab.LogIn(kAnn);
    lab.ClearRequests();
    const Window sheet = OpenSheet("Olivia Hart@Sales@Acme");
    const std::pair<const char*, std::vector<UINT>> pages[] = {
        {"Summary", {IDC_DESCRIPTION, IDC_ENABLED, IDC_EXPIRES, IDC_LOGOUT_USER}},
        {"Profile", {IDC_READ_FILE, IDC_WRITE_FILE}},
        {"Password", {IDC_HAS_MINIMUM, IDC_WEEKS, IDC_EDIT_PROFILE, IDC_NEW_PASSWORD, IDC_USER_LEVEL}},
        {"Login Restrictions", {IDC_DOS, IDC_HAS_SESSION_LIMIT, IDC_ADD_LOCATION, IDC_USER_LEVEL}},
        {"Login Times", {IDC_CLEAR_TIMES, IDC_FORCE_LOGOUT, IDC_USER_LEVEL}},
    };
    for (const auto& [tab, controls] : pages) {
        sheet.ShowTab(tab);
        for (const UINT id : controls)
            EXPECT_FALSE(sheet.IsEnabled(id)) << tab << ' ' << id;
    }
    sheet.Screenshot("user read-only");
    // OK still closes a sheet that cannot be edited, and must write nothing.
    sheet.CloseWith(IDOK);
    EXPECT_EQ(DirectoryWrites(), 0u);
}

TEST_F(UserSheet, StoresTheProfileTrimmedAndStaysOpenWhenItCannot)
{
    const Window sheet = OpenSheet(kAnn);
    sheet.Type(IDC_DESCRIPTION, "Changed too");
    sheet.ShowTab("Profile");
    EXPECT_THAT(sheet.Text(IDC_PROFILE), testing::StartsWith("SETMAIL Mail@Sales@Acme\r\n"));
    const HWND profile = sheet.Item(IDC_PROFILE).Handle();
    // Moves the focus as the Tab key would. A dialog then normally selects all the text of an edit
    // control, and the next key typed would replace it.
    sheet.Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(profile), TRUE);
    // The result holds the start of the selection in its low word and the end in its high word.
    // Zero means that the caret is at the start and nothing is selected.
    EXPECT_EQ(SendMessageA(profile, EM_GETSEL, 0, 0), 0) << "the next key would replace the profile";
    sheet.Type(IDC_PROFILE, "");
    // This user had a profile, and emptying it is refused. The sheet stays open so that the text
    // can be corrected.
    EXPECT_EQ(Refusal(sheet), ErrorText(VEV_DV_BAD_ARGUMENT));

    sheet.Type(IDC_PROFILE, "one  \r\n\t\r\ntwo\t\r\nlast");
    sheet.CloseWith(IDOK);
    // Blanks and tabs at the end of a line are dropped, so the line with a lone tab becomes empty.
    // The last line is not given a line end.
    EXPECT_EQ(ProfileOf(kAnn), "one\r\n\r\ntwo\r\nlast");
    EXPECT_EQ(User(kAnn).Description(), "Changed too");
}

TEST_F(UserSheet, AnEmptyProfileMayStayEmpty)
{
    // The new user has no profile yet, unlike the one above whose emptied profile was refused.
    lab.Command("directory.add-users", "Sales@Acme", 1);
    const Window sheet = OpenSheet("User00001@Sales@Acme", "Profile");
    sheet.Type(IDC_PROFILE, "x");
    // The page counts as edited but ends up as it began, so OK has to close the sheet without an
    // error.
    sheet.Type(IDC_PROFILE, "");
    sheet.CloseWith(IDOK);
}

TEST_F(UserSheet, ProtectsAProfileThatItCannotShow)
{
    // The page complains once when it is shown, then locks its text and its file button. OK must
    // still close the sheet, without storing the text that could not be shown.
    const auto expectProtected = [](const Window& sheet, int32_t status) {
        sheet.ShowTab("Profile");
        EXPECT_EQ(AnswerMessageBox(), ErrorText(status));
        Await("the page", [&] { return !sheet.IsEnabled(IDC_READ_FILE); });
        EXPECT_TRUE(GetWindowLongA(sheet.Item(IDC_PROFILE).Handle(), GWL_STYLE) & ES_READONLY);
        sheet.CloseWith(IDOK);
    };
    const Window sheet = OpenSheet(kAnn);
    // The sheet is already open on another page, so the failure meets the first reading of the
    // profile.
    lab.FailNext(kReadAttribute, VEV_DV_UNAVAILABLE);
    expectProtected(sheet, VEV_DV_UNAVAILABLE);

    int16_t position = 0;
    // The 3000 line feeds fit into 4096 bytes as they are stored, but the edit control needs a
    // carriage return with each, which makes 6000.
    ASSERT_TRUE(User(kAnn).WriteProfileData(position, std::string(3000, '\n')));
    expectProtected(OpenSheet(kAnn), VEV_DV_PROFILE_TOO_LONG);
}

TEST_F(UserSheet, MovesTheProfileToAndFromFiles)
{
    const std::string path = base::JoinPath(base::TempFolder(), "profile.txt");
    const Window sheet = OpenSheet(kAnn, "Profile");
    ChooseFile(sheet, IDC_WRITE_FILE, "Save As", path);
    // The chooser closes before the file is complete, so its content is awaited.
    Await("the file", [&] { return base::ReadWholeFile(path) == ProfileOf(kAnn); });

    // The first text is one byte above 4096. The second is shorter, but its lines grow to 6000
    // bytes once they end as the edit control needs them.
    for (const std::string& tooLong : {std::string(4097, 'x'), std::string(3000, '\n')}) {
        base::WriteWholeFile(path, tooLong);
        ChooseFile(sheet, IDC_READ_FILE, "Open", path);
        EXPECT_EQ(AnswerMessageBox(), "File size is greater than 4K bytes.");
    }

    base::WriteWholeFile(path, "one\ntwo\r\n");
    ChooseFile(sheet, IDC_READ_FILE, "Open", path);
    // A lone line feed gains a carriage return, and a line end that is already complete is not
    // doubled.
    Await("the text", [&] { return sheet.Text(IDC_PROFILE) == "one\r\ntwo\r\n"; });
    sheet.CloseWith(IDOK);
    EXPECT_EQ(ProfileOf(kAnn), "one\r\ntwo\r\n");
}

TEST_F(UserSheet, FindsNicknamesGroupByGroup)
{
    // "Qnn" has the same hash as "Ann".
    auto twin = User("Qnn@Sales@Acme");
    ASSERT_TRUE(twin.New("") && twin.CommitChanges());
    // This nickname belongs to the twin and must not be listed for Ann, so equal hashes have to be
    // followed by a comparison of the names.
    AddNickname("Twin@Sales@Acme", "Qnn@Sales@Acme");
    // Leads to Ann only through another nickname, so the search has to follow the chain.
    AddNickname("Boss@Sales@Acme", "Director@Sales@Acme");
    AddNickname("Patron@Support@Acme", kAnn);

    const Window sheet = OpenSheet(kAnn, "Nicknames");
    EXPECT_THAT(sheet.Column(IDC_NICKNAMES), ElementsAre("Director@Sales@Acme", "Boss@Sales@Acme"));
    // The page has searched the user's own group by itself. The button waits for the name of
    // another one.
    EXPECT_FALSE(sheet.IsEnabled(IDC_SEARCH));
    sheet.Type(IDC_SEARCH_GROUP, "Support@Acme");
    sheet.Click(IDC_SEARCH);
    EXPECT_THAT(sheet.Column(IDC_NICKNAMES),
                ElementsAre("Director@Sales@Acme", "Boss@Sales@Acme", "Patron@Support@Acme"));
    // A second search of the same group adds no rows, and the message says so.
    EXPECT_EQ(Refusal(sheet, IDC_SEARCH), "No additional nicknames were found in Support@Acme");

    // The name has letters beyond ASCII, given as single bytes, and must be matched as well.
    EXPECT_THAT(OpenSheet("Jos\xE9 \xC1lvarez@Sales@Acme", "Nicknames").Column(IDC_NICKNAMES),
                ElementsAre("Pepe@Sales@Acme"));
}

TEST_F(UserSheet, SaysWhenTheFirstNicknameSearchMayBeIncomplete)
{
    const Window sheet = OpenSheet(kAnn);
    // The first search runs when the page is first shown, so the failure is arranged after the
    // sheet is open and before the tab is clicked.
    lab.FailNext(kListNames, VEV_DV_NO_MATCH);
    sheet.ShowTab("Nicknames");
    EXPECT_TRUE(sheet.IsVisible(IDC_INCOMPLETE));
}

TEST_F(UserSheet, ShowsAndChangesTheMailbox)
{
    int16_t position = 0;
    // The service is quoted and followed by an option in brackets. The page has to show the name
    // alone.
    ASSERT_TRUE(User(kAnn).WriteProfileData(position, "SETMAIL \"Mail@Sales@Acme [quiet]\"\n"));
    Window sheet = OpenSheet(kAnn, "Mailbox");
    EXPECT_EQ(sheet.Text(IDC_MAIL_SERVICE), "Mail@Sales@Acme");
    EXPECT_EQ(sheet.Text(IDC_UNREAD_MESSAGES), "1");
    // Clearing the box for the group clears the one for the organization too. Checking it again
    // does not bring the other back, as the reopened sheet shows.
    sheet.Check(IDC_WILDCARD_GROUP, false);
    EXPECT_FALSE(sheet.IsChecked(IDC_WILDCARD_ORGANIZATION));
    sheet.Check(IDC_WILDCARD_GROUP);
    sheet.Click(IDC_PRIORITY_HIGH);
    // The second value does not fit into 16 bits: cut to them, it would be 70000 - 65536 = 4464.
    // The third is no number at all.
    for (const char* limit : {"20000", "70000", "many"}) {
        sheet.Type(IDC_MESSAGE_LIMIT, limit);
        EXPECT_EQ(Refusal(sheet), "Message limit out of range!");
    }
    sheet.Type(IDC_MESSAGE_LIMIT, "500");
    // This ends the page's mail session.
    lab.LogOut();
    lab.LogIn();
    // The limit is expected to be stored all the same, so the page cannot rely on the session it
    // had when it was opened.
    sheet.CloseWith(IDOK);

    sheet = OpenSheet(kAnn, "Mailbox");
    EXPECT_EQ(sheet.Text(IDC_MESSAGE_LIMIT), "500");
    EXPECT_TRUE(sheet.IsChecked(IDC_WILDCARD_GROUP) && sheet.IsChecked(IDC_PRIORITY_HIGH));
    EXPECT_FALSE(sheet.IsChecked(IDC_WILDCARD_ORGANIZATION));
    sheet.CloseWith(IDCANCEL);
    Await("the sessions to end", [&] { return lab.Command("mail.sessions") == "0"; });
    // Mailbox settings are no security settings, so storing them must not give the user a security
    // level of their own.
    EXPECT_NE(User(kAnn).TypeOfSecurity(), kUserSecurity);
}

TEST_F(UserSheet, LeavesTheMailboxOfWhoeverHasTheNameAsANickname)
{
    constexpr char kNoah[] = "Noah Fischer@Sales@Acme";
    const Window sheet = OpenSheet(kNoah, "Mailbox");
    sheet.Type(IDC_MESSAGE_LIMIT, "500");
    // The name changes hands while the sheet is open. It still leads to a user, but to a different
    // one from the one whose mailbox was edited.
    GiveNameAway(User(kNoah), kNoah, kOlivia);
    EXPECT_EQ(Refusal(sheet), ErrorText(VEV_DV_NOT_FOUND));
    // The other user's mailbox must not have received the limit.
    EXPECT_NE(OpenSheet(kOlivia, "Mailbox").Text(IDC_MESSAGE_LIMIT), "500");
}

TEST_F(UserSheet, ExplainsAMailboxThatCannotBeChanged)
{
    // Opens the page, returns the text of its complaint, and checks that the limit is locked while
    // OK still closes the sheet.
    const auto complaint = [this] {
        const Window sheet = OpenSheet(kAnn, "Mailbox");
        const std::string text = AnswerMessageBox();
        sheet.ShowTab("Mailbox");
        EXPECT_FALSE(sheet.IsEnabled(IDC_MESSAGE_LIMIT));
        sheet.CloseWith(IDOK);
        return text;
    };
    lab.LogIn(kAnn);
    EXPECT_EQ(complaint(), "Not an Administrator.");
    lab.LogIn();
    // The administrator is back, so what fails now is reaching the service.
    lab.ClosePort("S1", 4);
    EXPECT_EQ(complaint(), "Mail service Mail@Sales@Acme is stopped.  Unable to communicate.");
    int16_t position = 0;
    // Replaces the profile by one with no line that names a mail service. Only the start of the
    // message is compared, as an error code follows.
    ASSERT_TRUE(User(kAnn).WriteProfileData(position, "REM no mail\n"));
    EXPECT_THAT(complaint(), testing::StartsWith("Unable to find mail service.  Error code "));
}

} // namespace
} // namespace test

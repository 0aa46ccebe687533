// Creating, renaming and deleting users.
#include "console/plugin/settings.h"
#include "platform/base/registry.h"
#include "tests/modules/user/user_module_test.h"

namespace test {
namespace {

// Drives the New User wizard, the rename dialog and the delete question, and then reads the
// directory back to see what was really stored. Most of the work is in the wizard: its first page
// checks its own fields on Next, while Finish checks the rest and writes several records. The
// tests therefore place a fault before a chosen write, then press Finish again in the same wizard
// and expect one complete user. Faults are ordered only after the steps that must still succeed.
constexpr char kCy[] = "Cy@Sales@Acme";
constexpr UINT kBrowserResults = 1000;

class UserLifeCycle : public UserModule {
protected:
    static void TypePasswords(const Window& wizard, const char* password, const char* again)
    {
        wizard.Type(IDC_USER_PASSWORD, password);
        wizard.Type(IDC_USER_VERIFY, again);
    }

    // Gives no value when the attribute cannot be read, so that a test can tell a missing
    // attribute from an empty one.
    static std::optional<std::string> AttributeOf(const char* name, int32_t number)
    {
        const auto value = User(name).ReadAttributeData({.vendor = 0, .number = number}, 300);
        return value ? std::optional<std::string>(value->c_str()) : std::nullopt;
    }
};

TEST_F(UserLifeCycle, TheWizardCreatesAUserAfterTheModelOfAnother)
{
    // The administrator gets a restriction unlike Ann's, so the comparison of locations below
    // would fail if the new user took the administrator's instead.
    Secure(User(lab::kAdministrator), [](auto& admin) { admin.AddLocRestriction(0, {"S2", 9, 9, "ADMIN"}); });
    Secure(User(kAnn), [](auto& ann) {
        ann.SetLoginTimes(kSaturday, "08:00-12:00");
        ann.SetMaximumSessions(2);
        // Fills each slot, with the index as part of the entry, so that a lost or mixed-up
        // location shows in the comparison.
        for (int16_t index = 0; index < VEV_MAX_LOGIN_LOCATIONS; ++index)
            ann.AddLocRestriction(index, {"S1", 1, index, ""});
    });
    // Registers the browser module that the Browse button opens further down.
    base::RegistryKey::Create(HKEY_LOCAL_MACHINE, console::kBrowserKey)
        .WriteString(console::record::kPath, "C:\\Orvex\\DVBROWSE.dll");

    const Window wizard = OpenWizard();
    wizard.Type(IDC_USER_NAME, "Cy");
    wizard.Type(IDC_USER_DESCRIPTION, "New clerk");
    EXPECT_EQ(wizard.Text(IDC_USER_NAME), kCy);
    wizard.Type(IDC_USER_NICKNAME, "C");
    TypePasswords(wizard, "secret", "secret");
    for (const UINT id : {IDC_USER_MUST_CHANGE, IDC_COPY_PROFILE, IDC_COPY_SECURITY, IDC_COPY_ATTRIBUTES})
        wizard.Check(id);
    wizard.Choose(IDC_COLLECTIONS, "Contact");
    wizard.Choose(IDC_COLLECTIONS, "General");
    wizard.Click(IDC_BROWSE);
    const Window browser = Window::Await("Dirvale browser");
    browser.Choose(kBrowserResults, kAnn);
    browser.CloseWith(IDOK);
    // The name may arrive a moment after the browser has closed, so it is awaited and not compared
    // just once.
    Await("the chosen name", [&] { return wizard.Text(IDC_SOURCE_USER) == kAnn; });
    wizard.Screenshot("user wizard");
    // Goes forward, back and forward again, so that the second page is also tried after a change
    // to the first.
    wizard.Click(kNextButton);
    wizard.Click(kBackButton);
    wizard.Choose(IDC_COLLECTIONS, "General");
    wizard.Click(kNextButton);
    wizard.Type(IDC_TITLE, "Clerk");
    wizard.Screenshot("user wizard attributes");
    wizard.CloseWith(kFinishButton);

    const auto cy = User(kCy);
    EXPECT_EQ(cy.Description(), "New clerk");
    EXPECT_TRUE(cy.MustChangePassword());
    EXPECT_EQ(cy.TypeOfSecurity(), kUserSecurity);
    EXPECT_EQ(cy.MaximumSessions(), 2);
    EXPECT_EQ(WeekOf(kCy), WeekOf(kAnn));
    EXPECT_EQ(LocationsOf(kCy), LocationsOf(kAnn));
    EXPECT_EQ(ProfileOf(kCy), ProfileOf(kAnn));
    EXPECT_EQ(AttributeOf(kCy, 2), "+1 555 0142");
    EXPECT_EQ(AttributeOf(kCy, 101), "Clerk");
    EXPECT_EQ(AttributeOf(kCy, 104), std::nullopt);
    // The nickname was typed as "C" and must have been completed with the group, like the name.
    EXPECT_THAT(OpenSheet(kCy, "Nicknames").Column(IDC_NICKNAMES), ElementsAre("C@Sales@Acme"));
}

TEST_F(UserLifeCycle, TheWizardCreatesNothingUntilEveryMistakeIsCorrected)
{
    // An organization is no group, so names are completed with the administrator's.
    const Window wizard = OpenWizard("Acme");
    // Each of these fields is on the first page, so one step back reaches it. Finish is clicked
    // without waiting for the wizard to close, because the next mistake is expected to keep it
    // open.
    const auto finishAgain = [&](UINT edit, const char* text) {
        wizard.Click(kBackButton);
        wizard.Type(edit, text);
        wizard.Click(kNextButton);
        wizard.Click(kFinishButton);
    };
    EXPECT_EQ(Refusal(wizard, kNextButton), "You must enter a User Name.");
    wizard.Type(IDC_USER_NAME, " ");
    EXPECT_EQ(Refusal(wizard, kNextButton), "Invalid Name.");
    // Ann exists already, but Next lets the name pass; only Finish reports it further down.
    wizard.Type(IDC_USER_NAME, "Ann");
    TypePasswords(wizard, "secret", "Secret");
    EXPECT_EQ(Refusal(wizard, kNextButton), "Passwords do not match.");
    TypePasswords(wizard, "secret", "secret");
    // Differs from Ann@Sales@Acme in case and lacks the organization, yet has to be recognised as
    // the same name.
    wizard.Type(IDC_USER_NICKNAME, "ANN@Sales");
    EXPECT_THAT(Refusal(wizard, kNextButton), HasSubstr("nickname cannot be the same"));
    wizard.Type(IDC_USER_NICKNAME, "");
    wizard.Check(IDC_USER_EXPIRES);
    // Next accepts this date as well, so it is the last mistake that Finish reports.
    wizard.Type(IDC_USER_EXPIRATION_DATE, "soon");
    wizard.Check(IDC_COPY_ATTRIBUTES);
    wizard.Choose(IDC_COLLECTIONS, "General");
    wizard.Type(IDC_SOURCE_USER, "Nobody");
    wizard.Click(kNextButton);
    // Clears the record before the first Finish, so that the count of writes below covers just the
    // attempts to finish.
    lab.ClearRequests();

    EXPECT_EQ(Refusal(wizard, kFinishButton), "You are trying to copy from something other than a user.");
    finishAgain(IDC_SOURCE_USER, "Ann");
    EXPECT_EQ(AnswerMessageBox(), ErrorText(VEV_DV_EXISTS));
    finishAgain(IDC_USER_NAME, "C*");
    EXPECT_EQ(AnswerMessageBox(), "Invalid Name.");
    finishAgain(IDC_USER_NAME, "Cy");
    EXPECT_EQ(AnswerMessageBox(), "Invalid Expiration Date.");
    // Four attempts have failed by now, over the source, the existing name, the wildcard and the
    // date. None may have written anything, so these checks have to come before the first write.
    EXPECT_EQ(DirectoryWrites(), 0u);
    finishAgain(IDC_USER_EXPIRATION_DATE, "6/30/2080");
    wizard.AwaitClosed();

    EXPECT_EQ(User(kCy).ExpirationDate(), "6/30/2080");
    // Copying the security was not asked for, so the user must not have one of its own.
    EXPECT_NE(User(kCy).TypeOfSecurity(), kUserSecurity);
    EXPECT_EQ(PasswordOf(kCy), "secret");
}

TEST_F(UserLifeCycle, TheWizardKeepsToItsGroupWhileTheDirectoryIsAway)
{
    // The fault is set before the wizard opens and stays, so the directory cannot complete a name
    // at any point. The group then has to come from the pattern "*@Support@Acme".
    lab.FailNext(kCompleteName, VEV_DV_UNAVAILABLE, kAlways);
    host.Show("ShowWizard", "*@Support@Acme");
    EXPECT_EQ(AnswerMessageBox(), ErrorText(VEV_DV_UNAVAILABLE)) << "for the collections";
    const Window wizard = Window::Await("New User");
    wizard.Type(IDC_USER_NAME, "Cy");
    wizard.Type(IDC_USER_DESCRIPTION, "New clerk");
    EXPECT_EQ(wizard.Text(IDC_USER_NAME), "Cy@Support@Acme");
}

TEST_F(UserLifeCycle, ACopyKeepsTheTypedDescriptionAndTakesNoHalfOfTheSecurity)
{
    // The directory takes so many sessions, but the automation server does not.
    Secure(User(kAnn), [](auto& ann) { ann.AddLocRestriction(0, {"S1", 0, 0, ""}); });
    VEV_DV_SESS session{};
    ASSERT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &session), VEV_OK);
    // Set through a directory session of its own, since the automation server would refuse 20.
    const uint8_t sessions = 20;
    ASSERT_EQ(VevSetSDvSecurity(&session, kAnn, VEV_CLASS_USER, &sessions, nullptr, nullptr, nullptr, nullptr, nullptr,
                                nullptr, nullptr),
              VEV_OK);
    VevEndDvSession(&session);

    const Window wizard = OpenWizard();
    wizard.Type(IDC_USER_NAME, "Cy");
    wizard.Type(IDC_USER_DESCRIPTION, "New clerk");
    wizard.Check(IDC_COPY_SECURITY);
    wizard.Check(IDC_COPY_ATTRIBUTES);
    wizard.Choose(IDC_COLLECTIONS, "General");
    wizard.Type(IDC_SOURCE_USER, "Ann");
    wizard.Click(kNextButton);
    // The user exists by this time, so the wizard reports the failed copy and closes all the same.
    // Ann's location restriction could have been copied, but must not take effect without the
    // session limit.
    EXPECT_THAT(Refusal(wizard, kFinishButton), HasSubstr("Error copying user Ann@Sales@Acme security settings."));
    wizard.AwaitClosed();
    EXPECT_NE(User(kCy).TypeOfSecurity(), kUserSecurity);
    EXPECT_EQ(User(kCy).Description(), "New clerk");
}

TEST_F(UserLifeCycle, AFinishThatBreaksOffLeavesNoHalfOfAUser)
{
    Secure(User(kAnn), [](auto& ann) { ann.AddLocRestriction(0, {"S1", 0, 0, ""}); });
    // Leaves the wizard on its last page, so that the caller can order a fault that hits nothing
    // but Finish.
    const auto copyAnnTo = [this](const char* name) {
        const Window wizard = OpenWizard();
        wizard.Type(IDC_USER_NAME, name);
        wizard.Check(IDC_COPY_SECURITY);
        wizard.Type(IDC_SOURCE_USER, "Ann");
        wizard.Click(kNextButton);
        return wizard;
    };
    // The second record that is added is the profile, and the second change puts the user's own security into effect.
    for (const auto& [name, request] : {std::pair{kCy, kAddRecord}, {kBob, kReplaceRecord}}) {
        const Window wizard = copyAnnTo(name);
        // With a skip of 1 the first such request succeeds and the second fails, so Finish breaks
        // off after part of its work.
        lab.FailNext(request, VEV_DV_UNAVAILABLE, {.skip = 1});
        EXPECT_EQ(Refusal(wizard, kFinishButton), ErrorText(VEV_DV_UNAVAILABLE));
        wizard.CloseWith(kFinishButton);
        // Ann has one restriction. None would mean that the second Finish left the copy out, and
        // two that it added the entry again.
        EXPECT_EQ(LocationsOf(name).size(), 1u);
    }

    // Here only the answer is lost.
    const Window wizard = copyAnnTo("Di");
    // The record is added although its answer comes too late, and the wizard must finish at the
    // first try without taking its own work for somebody else's.
    lab.DelayNext(kAddRecord);
    wizard.CloseWith(kFinishButton);
    EXPECT_EQ(LocationsOf("Di@Sales@Acme").size(), 1u);
}

TEST_F(UserLifeCycle, TheNextFinishGoesOnWhereOneBrokeOff)
{
    const Window wizard = OpenWizard();
    wizard.Type(IDC_USER_NAME, "Cy");
    TypePasswords(wizard, "secret", "secret");
    wizard.Check(IDC_USER_MUST_CHANGE);
    wizard.Check(IDC_USER_EXPIRES);
    wizard.Type(IDC_USER_EXPIRATION_DATE, "6/30/2080");
    wizard.Click(kNextButton);
    // The user has been created by then.
    lab.FailNext(kReplaceRecord, VEV_DV_UNAVAILABLE);
    EXPECT_EQ(Refusal(wizard, kFinishButton), ErrorText(VEV_DV_UNAVAILABLE));
    // Description and password change after the user has been created, so the second Finish must
    // write the new values and not just resume with the old ones.
    wizard.Click(kBackButton);
    wizard.Type(IDC_USER_DESCRIPTION, "New clerk");
    TypePasswords(wizard, "better", "better");
    wizard.Click(kNextButton);
    wizard.CloseWith(kFinishButton);
    const auto cy = User(kCy);
    // The date and the flag come from the first attempt, the description and the password from the
    // second.
    EXPECT_EQ(std::tuple(cy.ExpirationDate(), cy.MustChangePassword(), cy.Description(), PasswordOf(kCy)),
              std::tuple("6/30/2080", true, "New clerk", "better"));
}

TEST_F(UserLifeCycle, TheWizardAsksAgainWhetherTheCallerIsAnAdministrator)
{
    const Window wizard = OpenWizard();
    wizard.Type(IDC_USER_NAME, "Cy");
    wizard.Click(kNextButton);
    // Ordered after the wizard has opened, so that only the test made by Finish goes unanswered.
    // No answer has to count as no administrator.
    lab.IgnoreNext(kTestMembership, kAlways);
    EXPECT_EQ(Refusal(wizard, kFinishButton), ErrorText(VEV_DV_ACCESS_DENIED));
    lab.ClearFaults();
    // The refusal must not stick: once the membership can be tested again, the same wizard
    // finishes.
    wizard.CloseWith(kFinishButton);
    EXPECT_TRUE(User(kCy).ObjectExists());
}

TEST_F(UserLifeCycle, RenamingRefusesWhatCannotWorkAndCompletesTheName)
{
    // The names are tried one after another in the same dialog, so each refusal must leave it open
    // and usable.
    const std::pair<const char*, std::string> refused[] = {
        {"Olivia Hart", "User already exists."},
        {"A name of more than thirty-one characters", "Invalid Name."},
        {" ", "Invalid Name."},
        {"@Sales", "Invalid Name."},
        {"Ann@Nowhere", ErrorText(VEV_DV_NO_SUCH_GROUP)},
    };
    const int result = Run("RenameDirvaleItem", kAnn, [&] {
        const Window dialog = Window::Await("Rename User");
        // OK stays disabled until a new name has been typed.
        EXPECT_FALSE(dialog.IsEnabled(IDOK));
        for (const auto& [name, complaint] : refused) {
            dialog.Type(IDC_NEW_NAME, name);
            EXPECT_EQ(Refusal(dialog), complaint);
        }
        dialog.Type(IDC_NEW_NAME, "AnnabelleWorthington");
        dialog.Screenshot("user rename");
        dialog.CloseWith(IDOK);
    });
    EXPECT_EQ(result, IDOK);
    SYSTEMTIME today;
    GetLocalTime(&today);
    // The typed name had no group, so finding the user under Sales shows that it was completed.
    // The slash before the year matches the end of a date such as 6/30/2080.
    EXPECT_THAT(OpenSheet("AnnabelleWorthington@Sales@Acme").Text(IDC_RENAME_STATUS),
                testing::AllOf(HasSubstr(kAnn), HasSubstr('/' + std::to_string(today.wYear))));
}

TEST_F(UserLifeCycle, DeletingAsksFirstAndReportsFailure)
{
    const auto answer = [](int button) {
        EXPECT_EQ(AnswerMessageBox(button), "Are you sure you want to delete the user Dana Kowalski@Sales@Acme?");
    };
    const char* dana = "Dana Kowalski@Sales@Acme";
    // The console may still show somebody who has left, and whose name has gone to another.
    ASSERT_EQ(VevAddDvNickname(kCy, dana), VEV_OK);
    EXPECT_EQ(Run("DeleteDirvaleItem", kCy, [&] { answer(IDNO); }), FALSE);
    host.Show("ShowProperties", kCy);
    Window::Await("User Properties of Dana Kowalski@Sales@Acme").CloseWith(IDCANCEL);

    // The fault lasts until it is cleared, so repeating the request cannot help and the failure
    // has to be reported after the question.
    lab.FailNext(kDeleteRecord, VEV_DV_UNAVAILABLE, kAlways);
    const std::string failure = ErrorText(VEV_DV_UNAVAILABLE);
    EXPECT_EQ(Run("DeleteDirvaleItem", dana,
                  [&] {
                      answer(IDYES);
                      EXPECT_EQ(AnswerMessageBox(), failure);
                  }),
              FALSE);
    lab.ClearFaults();
    // A reported failure must mean that the user is still there.
    EXPECT_TRUE(User(dana).ObjectExists());

    EXPECT_EQ(Run("DeleteDirvaleItem", dana, [&] { answer(IDYES); }), TRUE);
    EXPECT_FALSE(User(dana).ObjectExists());
}

TEST_F(UserLifeCycle, OnlyAdministratorsRenameAndDelete)
{
    lab.LogIn(kAnn);
    // This is the only box that appears, so the refusal comes before the rename dialog or the
    // delete question. Renaming then returns the code of a cancelled dialog, deleting a plain
    // FALSE.
    const auto refused = [] { EXPECT_EQ(AnswerMessageBox(), "Not an Administrator."); };
    EXPECT_EQ(Run("RenameDirvaleItem", kAnn, refused), IDCANCEL);
    EXPECT_EQ(Run("DeleteDirvaleItem", kAnn, refused), FALSE);
}

} // namespace
} // namespace test

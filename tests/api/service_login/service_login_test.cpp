/*
 * Checks logins that belong to one thread, beside the ordinary login of a process.
 * `VevLoginServiceUser` gives the calling thread a user and variables of its own, and
 * `VevSetTaskGlobalBEp` lets another thread adopt them. Several tests run threads as different
 * users at once, to show that neither rights nor sessions pass from one to the other. They then
 * count the sessions left, so each login has to be matched by a logout. Threads are waited for
 * before a test goes on, because they use its local variables.
 */
#include "orvex/mail.h"
#include "platform/base/sync.h"
#include "tests/api/login/login_test.h"
#include "tests/support/wait.h"

namespace {

using test::kAnn;
using test::kSam;
using test::LoggedInUser;

using ServiceLogin = test::LoginTest;

TEST_F(ServiceLogin, LendsItsSessionToThreadsWithoutALogin)
{
    VEV_DV_SESS session{};
    const auto service = base::StartThread([&] {
        EXPECT_EQ(VevLoginServiceUser(kSam, PasswordOf(kSam).c_str(), VEV_LOGIN_SERVICE), VEV_OK);
        // The session is opened under Sam's login in a thread that then ends. The main thread,
        // which has no login, goes on to use it and closes it.
        EXPECT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &session), VEV_OK);
    });
    WaitForSingleObject(service.Get(), INFINITE);
    EXPECT_EQ(VevFormatSDvName(&session, kAnn, nullptr, nullptr), VEV_OK);
    EXPECT_EQ(VevEndDvSession(&session), VEV_OK);
}

TEST_F(ServiceLogin, GivesAProcessACredentialOfItsOwn)
{
    lab.LogIn();
    VEV_NONCE nonce;
    EXPECT_EQ(VevLogin(kSam, "wrong"), VEV_LOGIN_REFUSED);
    // A refused login also ends the one before it, so there is no nonce to get.
    EXPECT_EQ(VevGetNonce(&nonce), VEV_NOT_LOGGED_IN);
    lab.LoseNext(test::LoginProcedure(46), VEV_UNREACHABLE, test::kAlways);
    EXPECT_EQ(VevLogin(kSam, PasswordOf(kSam).c_str()), VEV_LOGIN_NO_SERVICE);
    lab.ClearFaults();

    ASSERT_EQ(VevLogin(kSam, PasswordOf(kSam).c_str()), VEV_OK);
    ASSERT_EQ(VevGetNonce(&nonce), VEV_OK);
    const VEV_PORT sender = lab.PortOf("S1", 1);
    char owner[VEV_NAME_SIZE];
    ASSERT_EQ(VevVerifyNonce(&nonce, owner, &sender), VEV_OK);
    EXPECT_STREQ(owner, kSam);

    ASSERT_EQ(VevLogout(), VEV_OK);
    // The nonce does not become invalid at the moment of the logout, so the check is repeated
    // until it does.
    EXPECT_TRUE(test::Eventually([&] { return VevVerifyNonce(&nonce, owner, &sender) != VEV_OK; }));
}

TEST_F(ServiceLogin, GivesEachThreadItsOwnUser)
{
    EXPECT_EQ(VevLoginServiceUser(kAnn, "wrong", VEV_LOGIN_SERVICE), VEV_LOGIN_REFUSED);
    // The refused login left the thread without a user, so there is nobody to log out.
    EXPECT_EQ(VevLogoutServiceUser(), VEV_NOBODY_TO_LOG_OUT);

    ASSERT_EQ(VevLoginServiceUser("ann@sales@acme", PasswordOf(kAnn).c_str(), VEV_LOGIN_SERVICE), VEV_OK);
    const auto other = base::StartThread([&] {
        EXPECT_EQ(VevLoginServiceUser(kSam, PasswordOf(kSam).c_str(), VEV_LOGIN_SERVICE), VEV_OK);
        EXPECT_EQ(LoggedInUser(), kSam);
        EXPECT_EQ(VevLogoutServiceUser(), VEV_OK);
    });
    WaitForSingleObject(other.Get(), INFINITE);
    // Sam's login and logout in the other thread have not touched Ann's, and her name is given in
    // its full spelling although she logged in with small letters.
    EXPECT_EQ(LoggedInUser(), kAnn);
    EXPECT_EQ(VevLogoutServiceUser(), VEV_OK);
}

TEST_F(ServiceLogin, GivesEachThreadItsOwnRights)
{
    const auto describe = [&](const char* user, VEV_STATUS expected) {
        ASSERT_EQ(VevLoginServiceUser(user, PasswordOf(user).c_str(), VEV_LOGIN_SERVICE), VEV_OK);
        // Many rounds, so that the four threads overlap and a mixed-up session would show as the
        // wrong status.
        for (int i = 0; i < 50; ++i)
            ASSERT_EQ(VevSetDvDesc(kSam, VEV_CLASS_USER, "changed"), expected) << user;
        EXPECT_EQ(VevLogoutServiceUser(), VEV_OK);
    };
    const base::KernelHandle threads[] = {
        base::StartThread([&] { describe(kAnn, VEV_DV_ACCESS_DENIED); }),
        base::StartThread([&] { describe(lab::kAdministrator, VEV_OK); }),
        base::StartThread([&] { describe(kAnn, VEV_DV_ACCESS_DENIED); }),
        base::StartThread([&] { describe(lab::kAdministrator, VEV_OK); }),
    };
    for (const base::KernelHandle& thread : threads)
        WaitForSingleObject(thread.Get(), INFINITE);
    // Every thread has logged out, so no directory session may remain.
    EXPECT_EQ(lab.Command("directory.sessions"), "0");
}

TEST_F(ServiceLogin, LendsNoRightsThroughARecordThatThreadsShare)
{
    VEV_DV_SESS shared;
    VevInitDvSession(VEV_CHARSET_LATIN1, nullptr, &shared);
    const auto describe = [&](const char* user, bool isAllowed) {
        ASSERT_EQ(VevLoginServiceUser(user, PasswordOf(user).c_str(), VEV_LOGIN_SERVICE), VEV_OK);
        for (int i = 0; i < 100; ++i)
            ASSERT_TRUE(VevSetSDvDesc(&shared, kSam, VEV_CLASS_USER, "changed") != VEV_OK || isAllowed);
        EXPECT_EQ(VevLogoutServiceUser(), VEV_OK);
    };
    const base::KernelHandle administrator = base::StartThread([&] { describe(lab::kAdministrator, true); });
    // Runs in the main thread while the administrator's thread is at work.
    describe(kAnn, false);
    WaitForSingleObject(administrator.Get(), INFINITE);
}

TEST_F(ServiceLogin, LendsNoRightsThroughWhatALogoutLeftBehind)
{
    const auto logIn = [&](const char* user) { return VevLoginServiceUser(user, PasswordOf(user).c_str(), 0); };
    ASSERT_EQ(logIn(kAnn), VEV_OK);
    // These variables and the session below are kept beyond Ann's logout on purpose, to be tried
    // again later.
    VEV_TASK_GLOBALS* const anns = VevGetTaskGlobalBEp();
    VEV_DV_SESS* session = nullptr;
    ASSERT_EQ(VevGetImplicitDvSession(&session), VEV_OK);
    ASSERT_EQ(VevLogoutServiceUser(), VEV_OK);

    // The administrator now logs in on the thread where Ann was, so what she left must not lead to
    // the new user's rights.
    ASSERT_EQ(logIn(lab::kAdministrator), VEV_OK);
    ASSERT_EQ(VevSetDvDesc(kSam, VEV_CLASS_USER, "allowed"), VEV_OK);
    const auto other = base::StartThread([&] {
        EXPECT_EQ(VevSetSDvDesc(session, kSam, VEV_CLASS_USER, "changed"), VEV_NOT_LOGGED_IN);
        // The second way in: adopting Ann's old variables instead of using her old session.
        VevSetTaskGlobalBEp(anns);
        EXPECT_EQ(VevSetDvDesc(kSam, VEV_CLASS_USER, "changed"), VEV_NOT_LOGGED_IN);
    });
    WaitForSingleObject(other.Get(), INFINITE);
    EXPECT_EQ(VevLogoutServiceUser(), VEV_OK);
}

TEST_F(ServiceLogin, SharesASessionWithTheThreadsThatGetItsVariables)
{
    ASSERT_EQ(VevLoginServiceUser(kAnn, PasswordOf(kAnn).c_str(), VEV_LOGIN_SERVICE), VEV_OK);
    VEV_TASK_GLOBALS* const anns = VevGetTaskGlobalBEp();
    base::KernelHandle threads[4];
    for (base::KernelHandle& thread : threads) {
        thread = base::StartThread([&] {
            VevSetTaskGlobalBEp(anns);
            // A short name has to be completed by the directory, so every thread needs a session
            // there.
            char user[VEV_NAME_SIZE] = "Ann";
            EXPECT_EQ(VevFormatDvName(user), VEV_OK);
        });
    }
    for (const base::KernelHandle& thread : threads)
        WaitForSingleObject(thread.Get(), INFINITE);
    // Four threads with the same variables share one session instead of opening one each.
    EXPECT_EQ(lab.Command("directory.sessions"), "1");
    EXPECT_EQ(VevLogoutServiceUser(), VEV_OK);
    // One logout is enough, because the threads adopted the variables and did not log in
    // themselves.
    EXPECT_EQ(lab.Command("directory.sessions"), "0");
}

TEST_F(ServiceLogin, ANewCharacterSetReachesItsOpenSession)
{
    ASSERT_EQ(VevLoginServiceUser(kAnn, PasswordOf(kAnn).c_str(), VEV_LOGIN_SERVICE), VEV_OK);
    VEV_DV_SESS* session = nullptr;
    ASSERT_EQ(VevGetImplicitDvSession(&session), VEV_OK);
    VevSetIntl(VEV_CHARSET_ASCII);
    char name[VEV_NAME_SIZE];
    uint16_t size = sizeof name;
    // The session was opened before the change of character set, yet the name comes back in plain
    // ASCII letters.
    EXPECT_EQ(VevFormatSDvName(session, "Pepe", name, &size), VEV_OK);
    EXPECT_STREQ(name, "Jose Alvarez@Sales@Acme");
    VevSetIntl(VEV_CHARSET_LATIN1);
    EXPECT_EQ(VevLogoutServiceUser(), VEV_OK);
}

TEST_F(ServiceLogin, EndsTheFormerOneOfItsThread)
{
    const auto logIn = [&](const char* user) {
        return VevLoginServiceUser(user, PasswordOf(user).c_str(), VEV_LOGIN_SERVICE);
    };
    const auto isValid = [&](const VEV_NONCE& nonce) {
        const VEV_PORT sender = lab.PortOf("S1", 1);
        char owner[VEV_NAME_SIZE];
        return VevVerifyNonce(&nonce, owner, &sender) == VEV_OK;
    };
    ASSERT_EQ(logIn(kAnn), VEV_OK);
    VEV_NONCE anns;
    VevGetNonce(&anns);
    EXPECT_EQ(VevLoginServiceUser(kSam, "wrong", VEV_LOGIN_SERVICE), VEV_LOGIN_REFUSED);
    // Unlike a refused `VevLogin`, a refused login here leaves the former user in place.
    EXPECT_EQ(LoggedInUser(), kAnn);
    ASSERT_EQ(logIn(kSam), VEV_OK);
    EXPECT_EQ(LoggedInUser(), kSam);
    // Sam's login replaced Ann's, so her nonce has to become invalid without an explicit logout.
    EXPECT_TRUE(test::Eventually([&] { return !isValid(anns); }));

    // Another thread goes on with Sam's variables, so they are no longer this one's to end.
    VEV_TASK_GLOBALS* const sams = VevGetTaskGlobalBEp();
    const auto other = base::StartThread([&] { VevSetTaskGlobalBEp(sams); });
    WaitForSingleObject(other.Get(), INFINITE);
    ASSERT_EQ(logIn(kAnn), VEV_OK);
    // Sam's variables and nonce must survive Ann's new login, as the other thread has adopted
    // them.
    EXPECT_STREQ(sams->variables->userName, kSam);
    EXPECT_TRUE(isValid(sams->variables->nonce));
    EXPECT_EQ(VevLogoutServiceUser(), VEV_OK);
}

TEST_F(ServiceLogin, LeavesTheCallersVariablesToTheCaller)
{
    ASSERT_EQ(VevLoginServiceUser(kAnn, PasswordOf(kAnn).c_str(), VEV_LOGIN_SERVICE), VEV_OK);
    VEV_GLOBAL_VARS variables = *VevGetTaskGlobalBEp()->variables;
    const base::KernelHandle mutex(CreateMutexA(nullptr, FALSE, nullptr));
    // The variables and the mutex belong to the test, not to the library. Both are declared before
    // this record, so they outlive it.
    VEV_TASK_GLOBALS own{&variables, mutex.Get()};
    ASSERT_TRUE(VevSetTaskGlobalBEp(&own));
    EXPECT_EQ(VevLogoutServiceUser(), VEV_OK);
    EXPECT_EQ(VevGetTaskGlobalBEp(), nullptr);
    // The logout detaches the record from the thread and clears its contents, but the memory is
    // the test's own and can still be read.
    EXPECT_STREQ(variables.userName, "");
}

TEST_F(ServiceLogin, GivesEachThreadItsOwnMailSessions)
{
    const auto administer = [&](const char* user, const char* target, VEV_STATUS expected) {
        ASSERT_EQ(VevLoginServiceUser(user, PasswordOf(user).c_str(), VEV_LOGIN_SERVICE), VEV_OK);
        for (int i = 0; i < 20; ++i) {
            // Set anew in each round, as the call takes a buffer that it may write to.
            char service[VEV_NAME_SIZE] = "Mail@Sales@Acme";
            int16_t revision = 0;
            VEV_MAIL_SESSION* session = nullptr;
            ASSERT_EQ(VevStartMailSession(user, service, &revision, &session), VEV_OK);
            const VEV_MAIL_USER_INFO settings{500};
            // Ann is refused and the administrator is not, although all four threads open sessions
            // with the same mail service at once.
            ASSERT_EQ(VevSetUserMailInfo(session, target, &settings), expected) << user;
            ASSERT_EQ(VevEndMailSession(session), VEV_OK);
        }
        EXPECT_EQ(VevLogoutServiceUser(), VEV_OK);
    };
    const base::KernelHandle threads[] = {
        base::StartThread([&] { administer(kAnn, kSam, VEV_MAIL_NOT_ADMINISTRATOR); }),
        base::StartThread([&] { administer(lab::kAdministrator, kSam, VEV_OK); }),
        base::StartThread([&] { administer(kAnn, kSam, VEV_MAIL_NOT_ADMINISTRATOR); }),
        base::StartThread([&] { administer(lab::kAdministrator, kAnn, VEV_OK); }),
    };
    for (const base::KernelHandle& thread : threads)
        WaitForSingleObject(thread.Get(), INFINITE);
    EXPECT_EQ(lab.Command("directory.sessions"), "0");
    // Mail sessions are counted apart from directory sessions, and each round must have ended its
    // own.
    EXPECT_EQ(lab.Command("mail.sessions"), "0");
}

} // namespace

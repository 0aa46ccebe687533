/*
 * Logs in and out through the toolkit against a lab of servers, and checks both what the caller
 * gets and which requests the servers saw. A login begins with procedure 37, gets a nonce with 46
 * and finishes with 23, and may move to another server after the first step. The workstation keeps
 * a logged-in user, a count of failures, drive mappings and global variables, and many tests are
 * about when these are cleared. Where a credential has to be lost, lab.LogOut takes it away
 * without a logout call of the toolkit.
 */
#include "tests/api/login/login_test.h"

#include "lib/api/scramble/password_scramble.h"
#include "lib/wire/port.h"
#include "platform/base/registry.h"
#include "platform/base/sync.h"
#include "tests/support/sweep.h"
#include "tests/support/wait.h"

namespace {

using base::RegistryKey;
using test::Fenced;
using test::kAnn;
using test::kSam;
using test::LoggedInUser;
using test::LoginProcedure;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr lab::Target kReturnNonce = LoginProcedure(2);
constexpr lab::Target kFinish = LoginProcedure(23);
constexpr lab::Target kBegin = LoginProcedure(37);

TEST(PasswordScramble, GivesTheKnownAnswersWhateverFollowsThePassword)
{
    // Each result has 11 characters whatever the length of the password, so even an empty one
    // needs a buffer with room to grow.
    const std::tuple<const char*, uint32_t, const char*> cases[] = {
        {"secret", 0x12AB34CD, "MYuZRmgT9av"},
        {"secret", 1, "bz5ZOWmiMZn"},
        {"", 0, "uUFCJ1Dfwyj"},
        {"Fifteen-chars15", 0xFFFFFFFF, "tZoIbqNUEkj"},
    };
    for (const auto& [password, challenge, scrambled] : cases) {
        char buffer[api::kPasswordBufferSize];
        // The filler stays behind the terminator, so a scramble that read past it would give
        // another answer.
        std::ranges::fill(buffer, '#');
        std::copy_n(password, std::strlen(password) + 1, buffer);
        api::ScramblePassword(buffer, challenge);
        EXPECT_STREQ(buffer, scrambled);
    }
}

class Login : public test::LoginTest {
protected:
    static void SetSearchList(const std::vector<std::string>& groups)
    {
        RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Login").WriteStrings("Groups", groups);
    }

    /// The login service's procedures that were called, each with its server.
    std::vector<std::string> LoginCalls() const
    {
        std::vector<std::string> calls;
        for (const lab::Request& request : lab.Requests()) {
            // Procedure 4 reads profile entries and is left out, so that the list holds only the
            // steps of the login itself.
            if (request.target.interfaceId == VEV_SERVICE_LOGIN && request.target != LoginProcedure(4))
                calls.push_back(request.server + ':' + std::to_string(request.target.procedure));
        }
        return calls;
    }
};

/// Hears what is broadcast about logins.
class Listener {
public:
    // Takes the messages out of the queue without waiting, so a second call returns only what came
    // since. It must run on the thread that created the window.
    std::vector<WPARAM> Heard() const
    {
        const UINT id = RegisterWindowMessageA("OXM_LOGINLOGOUT");
        std::vector<WPARAM> heard;
        for (MSG message; PeekMessageA(&message, m_window.Get(), id, id, PM_REMOVE);)
            heard.push_back(message.wParam);
        return heard;
    }

private:
    // A top-level window, though never shown, because broadcasts do not reach child or
    // message-only windows.
    base::Handle<HWND, DestroyWindow> m_window{
        CreateWindowA("Static", "", WS_OVERLAPPED, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr)};
};

TEST_F(Login, MakesTheUserTheWorkstationsUntilLogout)
{
    // Has to exist before the login, or the first broadcast would be missed.
    const Listener listener;
    ASSERT_EQ(LogIn("ann@sales@acme", PasswordOf(kAnn)), VEV_OK);
    EXPECT_EQ(name, kAnn);
    EXPECT_EQ(LoggedInUser(), kAnn);
    char director[VEV_NAME_SIZE] = "Director";
    EXPECT_EQ(VevFormatDvName(director), VEV_OK);

    const auto report = RegistryKey::Open(HKEY_USERS, ".Default\\SOFTWARE\\Tolmar\\Status");
    EXPECT_EQ(report.ReadString("UserName"), kAnn);
    EXPECT_EQ(report.ReadString("FullLoginService"), "S1,Login@S1@Servers,2100001");
    EXPECT_EQ(report.ReadString("DirvaleVersion"), "85600");

    // With the old requests gone, an empty list proves that the second login was refused without
    // asking a server.
    lab.ClearRequests();
    EXPECT_EQ(LogIn(kSam), VEV_ALREADY_LOGGED_IN);
    EXPECT_THAT(lab.Requests(), testing::IsEmpty());

    // Taken while logged in, to show that the logout makes it useless for starting a session.
    VEV_NONCE nonce;
    ASSERT_EQ(VevGetNonce(&nonce), VEV_OK);
    ASSERT_EQ(VevPcLogout(), VEV_OK);
    EXPECT_EQ(LoggedInUser(), "");
    VEV_DV_SESS session;
    EXPECT_NE(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, &nonce, &session), VEV_OK);
    EXPECT_EQ(VevGetNonce(&nonce), VEV_NOT_LOGGED_IN);
    EXPECT_EQ(VevPcLogout(), VEV_NOBODY_TO_LOG_OUT);
    // 1 is the login and 0 the logout. The refused login and the second logout are not broadcast.
    EXPECT_THAT(listener.Heard(), ElementsAre(1, 0));
}

TEST_F(Login, CompletesANameFromTheSearchList)
{
    // A full name has two parts after the first, so Acme alone cannot complete one and only the
    // other two groups are offered for "a".
    SetSearchList({"Acme", "Sales@Acme", "Support@Acme"});
    EXPECT_EQ(LogIn("a", ""), VEV_LOGIN_REFUSED);
    EXPECT_EQ(LogIn("a@SUPP\xd6RT", ""), VEV_LOGIN_REFUSED);
    const auto requests = lab.Requests(kBegin);
    // Each name follows its length: a@Sales@Acme has 12 characters, hence 000c, and a@Support@Acme
    // has 14, hence 000e. The number in front of them, 0002 or 0001, counts the names.
    const std::string sales = "000c 614053616c65734041636d65", support = "000e 6140537570706f72744041636d65";
    const std::string rest = "0000 00014e92 00000000 0000";
    EXPECT_EQ(requests.at(0).body, test::FromHex("0002" + sales + support + rest));
    EXPECT_EQ(requests.at(1).body, test::FromHex("0001" + support + rest));

    ASSERT_EQ(LogIn("jos\xe9 \xc1lvarez", PasswordOf("Pepe@Sales@Acme")), VEV_OK);
    EXPECT_EQ(name, "Jos\xe9 \xc1lvarez@Sales@Acme");
    // After this logout the next two results can come only from the names: one is empty, the other
    // has four parts.
    VevPcLogout();
    EXPECT_EQ(LogIn("", ""), VEV_LOGIN_BAD_NAME);
    EXPECT_EQ(LogIn("a@b@c@d", ""), VEV_LOGIN_BAD_NAME);
}

TEST_F(Login, IsRefusedWithoutAskingAfterThreeFailures)
{
    EXPECT_EQ(LogIn(kAnn, "wrong"), VEV_LOGIN_REFUSED);
    // The password is right this time, but a user who is not allowed in counts as a failure too.
    EXPECT_EQ(LogIn("Peter Novak@Sales@Acme"), VEV_LOGIN_NOT_ALLOWED);
    EXPECT_EQ(LogIn(kAnn, ""), VEV_LOGIN_REFUSED);
    // Each failed login gives its nonce back. The request may arrive after the login has returned,
    // hence the wait.
    EXPECT_TRUE(test::Eventually([&] { return lab.Requests(kReturnNonce).size() == 3; }));
    EXPECT_EQ(LoggedInUser(), "");

    lab.ClearRequests();
    EXPECT_EQ(LogIn(kAnn), VEV_LOGIN_TOO_MANY_FAILURES);
    EXPECT_THAT(lab.Requests(), testing::IsEmpty());

    // The count is kept in a global variable, and setting it to zero lets the user try again.
    const uint16_t none = 0;
    VevSetGlobalVar(VEV_VAR_FAILED_LOGINS, &none, sizeof none);
    lab.Command("login.advise-change", kAnn);
    EXPECT_EQ(LogIn(kAnn), VEV_OK);
    EXPECT_EQ(passwordState, VEV_PASSWORD_SHOULD_CHANGE);
}

TEST_F(Login, CountsOnlyWhatSaysSomethingAboutThePassword)
{
    // Seven logins fail in this test, more than the three that shut the user out, yet the last one
    // succeeds because none of the seven got a verdict on the password.
    lab.FailNext(kBegin, VEV_LOGIN_CLIENT_OUTDATED, {.times = 3});
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(LogIn(kAnn), VEV_LOGIN_CLIENT_OUTDATED);
    lab.IgnoreNext(kBegin);
    EXPECT_EQ(LogIn(kAnn), VEV_TIMED_OUT);
    // Here the password step itself gets no reply, so it remains unknown whether the password was
    // right.
    lab.IgnoreNext(kFinish);
    EXPECT_EQ(LogIn(kAnn), VEV_TIMED_OUT);
    lab.SetServerUp("S1", false);
    lab.SetServerUp("S2", false);
    EXPECT_EQ(LogIn(kAnn, "a guess"), VEV_TIMED_OUT);
    lab.SetServerUp("S1", true);
    EXPECT_EQ(LogIn("a@b@c@d", ""), VEV_LOGIN_BAD_NAME);
    EXPECT_EQ(LogIn(kAnn), VEV_OK);
}

TEST_F(Login, ALostCredentialLeavesNothingToWhoeverComesNext)
{
    constexpr uint32_t kDriveF = 6;
    const std::string password = PasswordOf(kSam);
    // VevUserLogin stands last because it leaves kSam logged in, as is checked after the loop.
    const std::pair<const char*, std::function<VEV_STATUS()>> kNext[] = {
        {"VevPcLogout", VevPcLogout},
        {"VevUserLogout", VevUserLogout},
        {"VevUserLogin",
         [&] {
             name = kSam;
             return VevUserLogin(0, 85600, name.data(), password.c_str(), &passwordState, nullptr);
         }},
    };
    for (const auto& [call, next] : kNext) {
        ASSERT_EQ(LogIn(kAnn), VEV_OK);
        ASSERT_EQ(VevSetDriveMapping(kDriveF, "Docs@Sales@Acme", ""), VEV_OK);
        VevSetGlobalVar(VEV_VAR_MAIL_SETTING, "Mail", sizeof "Mail");
        // The credential is gone, but the drive and the mail setting of kAnn stay behind for the
        // next call to clear.
        lab.LogOut();
        EXPECT_EQ(next(), VEV_OK) << call;

        char service[VEV_NAME_SIZE] = "", root[VEV_DRIVE_ROOT_SIZE], mail[VEV_NAME_SIZE];
        EXPECT_NE(VevGetDriveMapping(kDriveF, service, root), VEV_OK) << call << service;
        EXPECT_EQ(VevGetGlobalVar(VEV_VAR_MAIL_SETTING, mail, sizeof mail), VEV_OK);
        EXPECT_STREQ(mail, "") << call;
    }
    EXPECT_EQ(LoggedInUser(), kSam);
    EXPECT_EQ(VevPcLogout(), VEV_OK);
    EXPECT_EQ(VevPcLogout(), VEV_NOBODY_TO_LOG_OUT);
}

TEST_F(Login, GoesOnAtTheUsersOwnServerByTheProceduresThatItHas)
{
    ASSERT_EQ(LogIn(kSam), VEV_OK);
    // The group of kSam is on S2, so S1 answers only the first step and the rest goes to S2.
    EXPECT_THAT(LoginCalls(), ElementsAre("S1:37", "S2:46", "S2:23"));
    VEV_PORT directory;
    VevGetGlobalVar(VEV_VAR_DIRECTORY_PORT, &directory, sizeof directory);
    EXPECT_EQ(directory, lab.PortOf("S2", VEV_SERVICE_DIRECTORY));

    // The reset also drops the login and the recorded requests, so the same user can log in afresh
    // and the list starts again.
    lab.Reset();
    // A server without a procedure is asked again by an older one: 37 gives way to 29, then 46 to
    // 33 and 33 to 27. Procedure 23 has no such step here.
    for (const uint16_t newer : {37, 46, 33})
        lab.FailNext(LoginProcedure(newer), VEV_NO_SUCH_PROCEDURE);
    ASSERT_EQ(LogIn(kSam), VEV_OK);
    EXPECT_THAT(LoginCalls(), ElementsAre("S1:37", "S1:29", "S2:46", "S2:33", "S2:27", "S2:23"));
}

TEST_F(Login, TakesALongPasswordWithAccents)
{
    lab.LogIn();
    const char* password = "m\xfc\xdf"
                           "ig-long-pass";
    ASSERT_EQ(VevSetPassword(kAnn, password, VEV_LOGIN_PASSWORD), VEV_OK);
    lab.LogOut();
    // Differs only in the fifteenth and last character, so a login that cut the password short
    // would let it in.
    EXPECT_EQ(LogIn(kAnn, "m\xfc\xdf"
                          "ig-long-pasz"),
              VEV_LOGIN_REFUSED);
    // The name still holds kAnn from the refused login.
    ASSERT_EQ(VevUserLogin(0, 85600, name.data(), password, &passwordState, lastLogin), VEV_OK);
    EXPECT_EQ(LoggedInUser(), kAnn);
    EXPECT_EQ(VevUserLogout(), VEV_OK);
    EXPECT_EQ(LoggedInUser(), "");
}

TEST_F(Login, APasswordThatCouldNotLogInIsRefusedWhenItIsSet)
{
    lab.LogIn();
    // The accented letters of the test above are accepted, so lying outside ASCII is not enough to
    // be refused. These characters are turned down when the password is set, before anyone is shut
    // out by it.
    for (const char* password : {"s\xF8ster", "S\xE3o", "\xC1ngel", "\xC8ve", "\xA7-19", "5 \x80"}) {
        EXPECT_EQ(VevSetPassword(kAnn, password, VEV_LOGIN_PASSWORD), VEV_DV_BAD_NEW_PASSWORD) << password;
        EXPECT_EQ(VevAddDvUser("New@Sales@Acme", password, "", "", 1), VEV_DV_BAD_NEW_PASSWORD) << password;
    }
    VEV_DV_SESS ascii;
    ASSERT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_ASCII, nullptr, &ascii), VEV_OK);
    EXPECT_EQ(VevSetSPassword(&ascii, kAnn, "K\xF6ln", VEV_LOGIN_PASSWORD), VEV_DV_BAD_NEW_PASSWORD);
    EXPECT_EQ(VevAddSDvUser(&ascii, "New@Sales@Acme", "K\xF6ln", "", ""), VEV_DV_BAD_NEW_PASSWORD);
    ASSERT_EQ(VevSetSPassword(&ascii, kAnn, "secret1", VEV_LOGIN_PASSWORD), VEV_OK);
    VevEndDvSession(&ascii);
    lab.LogOut();
    // Both begin with the right password and would pass if the rest were ignored.
    for (const char* password : {"secret100", "secret1@"})
        EXPECT_EQ(LogIn(kAnn, password), VEV_LOGIN_REFUSED) << password;
}

TEST_F(Login, TheNextUserDoesNotInheritTheImplicitSessionWhenALogoutIsLost)
{
    ASSERT_EQ(LogIn(lab::kAdministrator), VEV_OK);
    // Setting a password opens the implicit session as the administrator, which is the session
    // that must not outlive the logout.
    ASSERT_EQ(VevSetPassword(kAnn, "first", VEV_LOGIN_PASSWORD), VEV_OK);
    // The server never confirms the logout, so the client has to forget the session by itself.
    lab.IgnoreNext(kReturnNonce, test::kAlways);
    ASSERT_EQ(VevUserLogout(), VEV_OK);
    ASSERT_EQ(LogIn("Carlos Mendes@Sales@Acme"), VEV_OK);
    EXPECT_EQ(VevSetPassword(kAnn, "second", VEV_LOGIN_PASSWORD), VEV_DV_ACCESS_DENIED);
}

TEST_F(Login, ForACallerStoresNothingAndTriesAgainAfterATransportFailure)
{
    lab.LogIn();
    VEV_DV_SESS session;
    VevInitDvSession(VEV_CHARSET_LATIN1, nullptr, &session);
    // This is 01:46:40 UTC on September 9, 2001, or 8:46 in the evening of September 8 five hours
    // further west. The text expected below stops at "8:4" so that the clock may run on for a few
    // minutes.
    ASSERT_EQ(VevSetNetTime(&session, "S2", 1'000'000'000), VEV_OK);
    lab.LogOut();

    VEV_PORT port = lab.PortOf("S2", VEV_SERVICE_LOGIN);
    VEV_NONCE nonce;
    uint32_t id = 0;
    // The first pass expects nothing in particular, as an empty string is found in any text. The
    // second must report the time of the first.
    for (const char* expected : {"", "September 8, 2001 8:4"}) {
        lab.ClearRequests();
        // The first attempt times out, so success means that the call tried again.
        lab.FailNext(kBegin, VEV_TIMED_OUT);
        // A fresh copy for each pass, because the call wipes the password in the caller's buffer.
        std::string password = PasswordOf(kSam);
        name = kSam;
        ASSERT_EQ(VevUserLoginEx(0, 85600, name.data(), password.data(), &passwordState, lastLogin, &port, &id, &nonce),
                  VEV_OK);
        EXPECT_THAT(password, testing::Each('\0'));
        EXPECT_THAT(lastLogin, HasSubstr(expected));
        EXPECT_THAT(LoginCalls(), testing::Each(testing::StartsWith("S2")));
    }
    EXPECT_EQ(LoggedInUser(), "");
    // The nonce handed to the caller is enough for a session, although the workstation has no
    // user.
    EXPECT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, &nonce, &session), VEV_OK);
}

TEST_F(Login, LockOutKeepsOthersOutButNotAfterItsHolderDied)
{
    // The thread has ended when this returns, so a lock that it obtained has lost its holder.
    const auto tryOnAnotherThread = [] {
        void* obtained = nullptr;
        WaitForSingleObject(base::StartThread([&] { obtained = VevLockoutOtherUsers("test", 0); }).Get(), INFINITE);
        return obtained;
    };
    // Holding this handle keeps the lock in existence, so the next call meets an abandoned lock
    // and not a new one.
    const base::KernelHandle abandoned(tryOnAnotherThread());
    ASSERT_TRUE(abandoned);
    void* held = VevLockoutOtherUsers("test", 0);
    ASSERT_NE(held, nullptr);
    EXPECT_EQ(tryOnAnotherThread(), nullptr);
    EXPECT_TRUE(VevReleaseLockout(held));
    EXPECT_EQ(VevLockoutOtherUsers(std::string(258, 'x').c_str(), 0), nullptr);
}

TEST_F(Login, AtTheConsoleTakesAnEditedNameAndAPassword)
{
    // A console of its own, whatever the test program was started from.
    FreeConsole();
    ASSERT_TRUE(AllocConsole());
    // Write access is needed to put keys into the input buffer.
    const base::FileHandle input(CreateFileA("CONIN$", GENERIC_READ | GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE,
                                             nullptr, OPEN_EXISTING, 0, nullptr));
    ASSERT_TRUE(input);
    // All keys are queued before the dialog starts, so they have to include each return that it
    // waits for, or it would never come back.
    const auto typeAndLogIn = [&](const std::string& keys) {
        for (const char key : keys) {
            INPUT_RECORD record{KEY_EVENT};
            // The wide member of the union is set, and WriteConsoleInputA takes the character from
            // its low byte.
            record.Event.KeyEvent = {.bKeyDown = TRUE, .wRepeatCount = 1, .uChar = {static_cast<WCHAR>(key)}};
            DWORD written;
            WriteConsoleInputA(input.Get(), &record, 1, &written);
        }
        return VevLoginDialog();
    };
    // Escape clears what was typed, so the return submits an empty name.
    EXPECT_EQ(typeAndLogIn("Ann\x1b\r"), VEV_LOGIN_BAD_NAME);
    // The backspace at the start does nothing, the second one removes the x, and the tab is
    // ignored, which leaves Ann@Sales@Acme.
    EXPECT_EQ(typeAndLogIn("\bAx\bnn\t@Sales@Acme\r" + PasswordOf(kAnn) + '\r'), VEV_OK);
    EXPECT_EQ(LoggedInUser(), kAnn);
    EXPECT_EQ(VevLoginDialog(), VEV_ALREADY_LOGGED_IN);
}

using LoginService = test::AdminTest;

TEST_F(LoginService, ReadsProfileEntries)
{
    VEV_DV_SESS* session;
    ASSERT_EQ(VevGetImplicitDvSession(&session), VEV_OK);
    const std::string profile = "USE Ann@Sales@Acme\r\n!LONG " + std::string(300, 'x');
    ASSERT_EQ(VevAddSDvUser(session, "Bob@Sales@Acme", "", "", profile.c_str()), VEV_OK);

    const Fenced<char> value(VEV_PROFILE_VALUE_SIZE), text(VEV_PROFILE_TEXT_SIZE);
    ASSERT_EQ(VevGetDvProfileEntry("Bob@Sales@Acme", "!long", value, text), VEV_OK);
    // The entry has 300 characters and is cut to 254.
    EXPECT_EQ(value.Get(), std::string(254, 'x'));
    ASSERT_EQ(VevGetDvProfileEntryEx("Bob@Sales@Acme", "SETMAIL", 1, 2, 3, value, text), VEV_OK);
    EXPECT_STREQ(value, "Mail@Sales@Acme");
    const lab::Bytes body = lab.Requests(LoginProcedure(38)).at(0).body;
    // The arguments 1, 2 and 3 travel in the order 2, 3, 1 behind four zero bytes, ten bytes in
    // all.
    EXPECT_EQ(lab::Bytes(body.end() - 10, body.end()), test::FromHex("00000000 0002 0003 0001"));

    EXPECT_EQ(VevGetDvProfileEntry(kAnn, "!NONE", value, text), VEV_DV_NOT_FOUND);
    // With both spaces this is 16 characters, which is refused for its length before the question
    // of finding it arises.
    EXPECT_EQ(VevGetDvProfileEntry(kAnn, "sixteen  letters", value, text), VEV_DV_TEXT_TOO_LONG);
}

TEST_F(LoginService, LetsOnlyAnAdministratorEndAUsersLogins)
{
    const auto loginsOf = [](const char* user) {
        VEV_USER_PORTS ports;
        EXPECT_EQ(VevGetUserPorts(nullptr, nullptr, user, &ports), VEV_OK);
        return ports.count;
    };
    lab.LogIn(kSam);
    EXPECT_EQ(VevKillLogin(lab::kAdministrator, 0, nullptr), VEV_LOGIN_NOT_ADMINISTRATOR);
    lab.LogIn();
    // Sends the first count through the older procedure 32; the second count uses 39 again.
    lab.FailNext(LoginProcedure(39), VEV_NO_SUCH_PROCEDURE);
    EXPECT_EQ(loginsOf(kSam), 1);

    // An incomplete name in lower case is enough. The message goes out by procedure 8, and
    // procedure 9 goes to S2, the server of that user's group.
    ASSERT_EQ(VevKillLogin("sam delgado@support", 1, "Bye"), VEV_OK);
    EXPECT_EQ(loginsOf(kSam), 0);
    EXPECT_EQ(lab.Requests(LoginProcedure(8)).size(), 1u);
    EXPECT_EQ(lab.Requests(LoginProcedure(9)).at(0).server, "S2");
}

TEST_F(LoginService, GetsEightyBytesOfAMessageWithItsTerminatorOnlyIfThatFits)
{
    // 79 characters and a terminator fill the 80 bytes exactly, 80 characters leave no room for
    // the terminator, and 200 are cut.
    for (const size_t length : {79, 80, 200})
        ASSERT_EQ(VevSendUserMsg("Director", std::string(length, 'm').c_str()), VEV_OK);
    ASSERT_TRUE(test::Eventually([&] { return lab.Requests(LoginProcedure(8)).size() == 3; }));
    std::vector<uint8_t> lastBytes;
    for (const lab::Request& request : lab.Requests(LoginProcedure(8))) {
        EXPECT_EQ(request.body.size(), 18u + 2 + 16 + 2 + 80);
        lastBytes.push_back(request.body.back());
    }
    EXPECT_THAT(lastBytes, ElementsAre(0, 'm', 'm'));
}

TEST_F(LoginService, AsksAnotherMachineForItsUser)
{
    // 0003 is the length of the name and 614062 spells a@b; one zero byte follows.
    lab.ReplaceNext({3, 1}, "0002 0000 0003 614062 00");
    const VEV_PORT machine = lab.PortOf("S2", lab::kEchoPort);
    const Fenced<char> user(VEV_NAME_SIZE);
    ASSERT_EQ(VevGetRemoteUserName(&machine, user), VEV_OK);
    EXPECT_STREQ(user, "a@b");
}

TEST_F(Login, SurvivesDamagedReplies)
{
    const std::string password = PasswordOf(kSam);
    // Runs again for each damaged reply, so it first drops a login that the last run may have
    // achieved and then types the name into a new buffer.
    const auto logIn = [&] {
        lab.LogOut();
        const Fenced<char> typed(VEV_NAME_SIZE);
        base::CopyText({typed.Get(), VEV_NAME_SIZE}, kSam);
        return VevPcLogin(typed, password.c_str(), &passwordState, Fenced<char>(VEV_LAST_LOGIN_SIZE));
    };
    const auto userPorts = [] {
        return VevGetUserPorts(nullptr, nullptr, lab::kAdministrator, Fenced<VEV_USER_PORTS>());
    };
    const VEV_PORT asked = lab.PortOf("S2", 1);
    // The entry for the older procedure has 39 refused before each run, since otherwise 32 would
    // not be asked and there would be no reply to damage.
    test::Sweep({
        {"VevPcLogin, offer", kBegin, logIn},
        {"VevPcLogin, nonce", LoginProcedure(46), logIn},
        {"VevPcLogin, password", kFinish, logIn},
        {"VevGetDvProfileEntry", LoginProcedure(4),
         [] {
             return VevGetDvProfileEntry(kAnn, "SETMAIL", Fenced<char>(VEV_PROFILE_VALUE_SIZE),
                                         Fenced<char>(VEV_PROFILE_TEXT_SIZE));
         }},
        {"VevGetUserPorts", LoginProcedure(39), userPorts},
        {"VevGetUserPorts, older", LoginProcedure(32),
         [&] { return lab.FailNext(LoginProcedure(39), VEV_NO_SUCH_PROCEDURE), userPorts(); }},
        {"VevGetPhysicalLoc", LoginProcedure(21),
         [&] { return VevGetPhysicalLoc(nullptr, &asked, Fenced<VEV_PHYS_LOC>()); }},
    });
}

} // namespace

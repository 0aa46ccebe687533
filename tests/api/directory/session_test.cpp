#include "lib/wire/port.h"
#include "platform/base/sync.h"
#include "tests/api/directory/directory_test.h"

#include <windows.h>

namespace test {
namespace {

using Session = DirectoryTest;

TEST_F(Session, OpensOnTheOwnServerOrElseSearchesAndRemembers)
{
    VEV_PORT port = wire::kNullPort;
    ASSERT_EQ(VevStartDvSession(&port, VEV_CHARSET_LATIN1, nullptr, session), VEV_OK);
    EXPECT_EQ(port, lab.PortOf("S1", VEV_SERVICE_DIRECTORY));
    EXPECT_THAT(TakeProcedures(), ElementsAre(111, 28));

    lab.SetServerUp("S1", false);
    ASSERT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, session), VEV_OK);
    EXPECT_EQ(session->port, lab.PortOf("S2", VEV_SERVICE_DIRECTORY));

    lab.SetServerUp("S1", true);
    lab.ClearRequests();
    ASSERT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, session), VEV_OK);
    EXPECT_EQ(session->port, lab.PortOf("S2", VEV_SERVICE_DIRECTORY));
    EXPECT_THAT(TakeProcedures(), ElementsAre(28));
}

TEST_F(Session, TheSearchSettlesForAnOldServerLast)
{
    lab.SetServerUp("S1", false);
    lab.SetRevision("S2", 50000);
    EXPECT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, session), VEV_OK);
    lab.SetServerUp("S2", false);
    EXPECT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, session), VEV_TIMED_OUT);
    EXPECT_EQ(session->open, 0);
}

TEST_F(Session, NeitherAGivenPortNorARefusalLeadsToASearch)
{
    VEV_PORT port = lab.PortOf("S2", VEV_SERVICE_DIRECTORY);
    lab.IgnoreNext(kOpenSession);
    EXPECT_EQ(VevStartDvSession(&port, VEV_CHARSET_LATIN1, nullptr, session), VEV_TIMED_OUT);
    EXPECT_THAT(TakeProcedures(), ElementsAre(28));

    lab.FailNext(kOpenSession, VEV_DV_BUSY);
    EXPECT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, session), VEV_DV_BUSY);
    EXPECT_THAT(TakeProcedures(), ElementsAre(111, 28));
}

TEST_F(Session, NeedsALiveCredential)
{
    VEV_NONCE nonce;
    ASSERT_EQ(VevGetNonce(&nonce), VEV_OK);
    lab.LogOut();
    EXPECT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, session), VEV_NOT_LOGGED_IN);
    EXPECT_THAT(TakeProcedures(), ElementsAre());

    ASSERT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, &nonce, session), VEV_OK);
    lab.Command("credentials.revoke-all");
    EXPECT_EQ(Complete("Ann"), "1801");
}

TEST_F(Session, ACallIsRepeatedOnceOnANewSession)
{
    lab.DropSessionOnNext(kCompleteName);
    EXPECT_EQ(Complete("ann"), kAnn);
    EXPECT_THAT(TakeProcedures(), ElementsAre(15, 14, 111, 28, 15));

    lab.LoseNext(kCompleteName, VEV_UNREACHABLE, kAlways);
    EXPECT_EQ(Complete("ann"), "155");
    EXPECT_THAT(TakeProcedures(), ElementsAre(15, 14, 111, 28, 15, 14));
    EXPECT_EQ(VevFormatSDvName(nullptr, "ann", nullptr, nullptr), VEV_DV_NO_SESSION);
}

TEST_F(Session, BelongsToTheUserWhoIsLoggedIn)
{
    VEV_NONCE administrator;
    ASSERT_EQ(VevGetNonce(&administrator), VEV_OK);
    VEV_DV_SESS own;
    ASSERT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, &administrator, &own), VEV_OK);

    // No server hears of the logout.
    lab.LogIn("Ann");
    EXPECT_EQ(VevSetSPassword(session, kJose, "mine", VEV_LOGIN_PASSWORD), VEV_DV_ACCESS_DENIED);
    EXPECT_EQ(VevSetSPassword(&own, kJose, "mine", VEV_LOGIN_PASSWORD), VEV_OK);
    lab.LogOut();
    EXPECT_EQ(Complete("Ann"), "1801");
}

TEST_F(Session, TextsAreInTheCallersCharacterSet)
{
    const struct {
        uint16_t option;
        const char* name;
        const char* description;
    } cases[] = {
        {VEV_CHARSET_ASCII, "Jose Alvarez@Sales@Acme", "Espana"},
        {VEV_CHARSET_LATIN1, kJose, "Espa\xF1\x61"},
        {VEV_CHARSET_PC, "Jos\x82 \xDDlvarez@Sales@Acme", "Espa\xA4\x61"},
        {77, kJose, "Espa\xA4\x61"},
    };
    for (const auto& [option, name, description] : cases) {
        SCOPED_TRACE(option);
        session->option = option;
        VEV_ASSOC_RECORD record;
        ASSERT_EQ(VevGetSDvAssocRecord(session, VEV_RECORD_MAIN, "Pepe", VEV_CLASS_USER, &record, 0, 0, 0, 0), VEV_OK);
        EXPECT_THAT(record.user.description, testing::HasSubstr(description));
        EXPECT_EQ(Complete("Pepe"), name);
    }
    session->option = VEV_CHARSET_PC;
    EXPECT_EQ(Complete("zo\x89 lambert@support"), "Zo\x89 Lambert@Support@Acme");
}

TEST_F(Session, TheImplicitOneKeepsItsCharacterSetWhenItIsReopened)
{
    VevSetIntl(VEV_CHARSET_ASCII);
    lab.DropSessionOnNext(kCompleteName);
    char name[VEV_NAME_SIZE] = "Pepe";
    EXPECT_EQ(VevFormatDvName(name), VEV_OK);
    EXPECT_STREQ(name, "Jose Alvarez@Sales@Acme");
    VevSetIntl(VEV_CHARSET_LATIN1);
}

TEST_F(Session, ThreadsThatLoseTheImplicitOneTogetherShareItsSuccessor)
{
    const auto complete = [] {
        char name[VEV_NAME_SIZE] = "Ann";
        EXPECT_EQ(VevFormatDvName(name), VEV_OK);
    };
    complete();

    for (int round = 0; round < 5; ++round) {
        lab.DropSessionOnNext(kCompleteName);
        const base::KernelHandle go = base::MakeManualEvent();
        base::KernelHandle threads[8];
        for (base::KernelHandle& thread : threads) {
            thread = base::StartThread([&] {
                WaitForSingleObject(go.Get(), INFINITE);
                complete();
            });
        }
        SetEvent(go.Get());
        for (const base::KernelHandle& thread : threads)
            WaitForSingleObject(thread.Get(), INFINITE);
    }
    EXPECT_EQ(lab.Command("directory.sessions"), "1");
}

TEST_F(Session, AccentedNamesNeedRecentServers)
{
    EXPECT_EQ(VevVerifySRouteRev(session, kAnn), VEV_OK);
    EXPECT_THAT(TakeProcedures(), ElementsAre());

    const char name[] = "Zo\xEB Lambert@Support@Acme";
    EXPECT_EQ(VevVerifySRouteRev(session, name), VEV_OK);
    lab.SetRevision("S2", 39999);
    EXPECT_EQ(VevVerifySRouteRev(session, name), VEV_DV_OLD_GROUP_SERVER);
    lab.SetRevision("S1", 39999);
    EXPECT_EQ(VevVerifySRouteRev(session, name), VEV_DV_OLD_SERVER);
}

using Secrets = DirectoryTest;

TEST_F(Secrets, PasswordSurvivesALostSession)
{
    ASSERT_EQ(VevAddSDvUser(session, kBob, "first", "Bob Hale", ""), VEV_OK);
    lab.DropSessionOnNext(kSetPassword);
    ASSERT_EQ(VevSetSPassword(session, kBob, "new1", VEV_LOGIN_PASSWORD), VEV_OK);

    EXPECT_EQ(VevVerifySPassword(session, kBob, "new1", VEV_LOGIN_PASSWORD), VEV_OK);
    const ULONGLONG start = GetTickCount64();
    EXPECT_EQ(VevVerifySPassword(session, kBob, "first", VEV_LOGIN_PASSWORD), VEV_DV_WRONG_PASSWORD);
    EXPECT_GE(GetTickCount64() - start, 950u);

    lab.LogOut();
    char name[VEV_NAME_SIZE] = "Bob@Sales@Acme";
    char lastLogin[VEV_LOCAL_LAST_LOGIN_SIZE];
    uint16_t state = 0;
    EXPECT_EQ(VevUserLogin(0, 0, name, "new1", &state, lastLogin), VEV_OK);
}

TEST_F(Secrets, APasswordTravelsAsFifteenScrambledBytes)
{
    lab.ReplaceNext(kOpenSession, "0002 0000 61020304");
    lab.ReplaceNext(kSetPassword, "0002 0000");
    VevEndDvSession(session);
    ASSERT_EQ(VevSetSPassword(session, "A", "abc", VEV_LOGIN_PASSWORD), VEV_OK);
    EXPECT_EQ(LastFields(kSetPassword), FromHex("0001 4100 0001 000F FF606004 61020304 61020304 610203 00"));

    EXPECT_EQ(VevSetSPassword(session, kAnn, "sixteen-letters!", VEV_LOGIN_PASSWORD), VEV_DV_PASSWORD_TOO_LONG);
    EXPECT_EQ(VevSetSPassword(session, kAnn, "fifteen-letters", VEV_LOGIN_PASSWORD), VEV_OK);
    EXPECT_EQ(lab.Command("directory.password", kAnn), "fifteen-letters");
}

TEST_F(Secrets, ACredentialCountsOnlyFromAServerThatHoldsTheUsersGroup)
{
    const VEV_PORT sender = lab.PortOf("S1", 300);
    char user[VEV_NAME_SIZE];
    const auto verifyFromS1 = [&](const char* name) {
        VEV_NONCE nonce;
        lab.LogIn(name);
        VevGetNonce(&nonce);
        return VevVerifyNonce(&nonce, user, &sender);
    };
    for (const uint32_t revision : {85600, 50000}) {
        SCOPED_TRACE(revision);
        lab.SetRevision("S1", revision);
        EXPECT_EQ(verifyFromS1(kAnn), VEV_OK);
        EXPECT_STREQ(user, kAnn);
        EXPECT_EQ(verifyFromS1("Vera Petrova@Support@Acme"), VEV_DV_FOREIGN_NONCE);
    }
    lab.SetRevision("S1", 85600);
    ActAs(lab::kAdministrator);
    ASSERT_EQ(VevAdminSDvGroup(session, "Support@Acme", "S1", VEV_SHADOW_ADD, 2), VEV_OK);
    EXPECT_EQ(verifyFromS1("Vera Petrova@Support@Acme"), VEV_OK);
    EXPECT_EQ(lab.Command("directory.sessions"), "1");
}

using Ports = DirectoryTest;

TEST_F(Ports, AServiceHasOneOfEachKind)
{
    const char service[] = "Docs@Sales@Acme";
    const VEV_PORT rpc = lab.PortOf("S2", 300);
    const VEV_PORT spp = lab.PortOf("S2", 301);
    char fullName[VEV_NAME_SIZE];
    ASSERT_EQ(VevSetRpcPort("docs", &rpc, fullName), VEV_OK);
    EXPECT_STREQ(fullName, service);
    ASSERT_EQ(VevSetSppPort(service, &spp, nullptr), VEV_OK);

    VEV_PORT port;
    EXPECT_EQ(VevGetRpcPort(service, &port, nullptr), VEV_OK);
    EXPECT_EQ(port, rpc);
    EXPECT_EQ(VevGetSppPort(service, &port, nullptr), VEV_OK);
    EXPECT_EQ(port, spp);

    lab.IgnoreNext({15, 23}, kAlways);
    EXPECT_EQ(VevSetRpcPort(service, &rpc, nullptr), VEV_OK) << "it is in place although no answer came";
    EXPECT_EQ(VevSetRpcPort(service, &spp, nullptr), VEV_TIMED_OUT);
}

TEST_F(Ports, OnlyANativeOneIsRecorded)
{
    const VEV_PORT zeroed{};
    const VEV_PORT ip = wire::PortAt({.family = VEV_FAMILY_IP});
    EXPECT_EQ(VevSetSRpcPort(session, "Docs", &zeroed, nullptr, nullptr), VEV_BAD_FAMILY);
    EXPECT_EQ(VevSetSRpcPort(session, "Docs", &ip, nullptr, nullptr), VEV_FAMILY_IP);
    EXPECT_THAT(TakeProcedures(), ElementsAre());
}

TEST_F(Ports, ServersAreFoundByNameAndByAddress)
{
    VEV_PORT port;
    ASSERT_EQ(VevCreateSvrWkp("S2", 300, &port), VEV_OK);
    EXPECT_EQ(port, lab.PortOf("S2", 300));
    char server[VEV_SERVER_NAME_SIZE];
    EXPECT_EQ(VevGetSvrName(&port, server), VEV_OK);
    EXPECT_STREQ(server, "S2");

    VevDone();
    lab.SetDriversRunning(false);
    EXPECT_EQ(VevCreateLocalWkp(VEV_SERVICE_DIRECTORY, &port), VEV_ADDRESS_NOT_AVAILABLE);
}

} // namespace
} // namespace test

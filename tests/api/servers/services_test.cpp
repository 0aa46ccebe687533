/*
 * Checks the life of a service: created, started, stopped, moved and deleted, and what remains
 * when one of these steps fails. A service on a server is known in two places, the directory and
 * that server, and the tests compare both: `RecordedServer` asks the directory, `RunningOn` asks a
 * server, and `State` asks the service's own status. Three kinds of fault matter. `FailNext`
 * answers with a status, `IgnoreNext` leaves a request undone and unanswered, and `DelayNext` lets
 * it be carried out but answered too late.
 */
#include "platform/base/registry.h"
#include "tests/api/servers/server_test.h"
#include "tests/support/change_sweep.h"

namespace {

using test::ServerProcedure;
using testing::Contains;
using testing::Not;

constexpr lab::Target kCreate = ServerProcedure(21);
constexpr lab::Target kDelete = ServerProcedure(22);
constexpr lab::Target kCommand = ServerProcedure(23);
constexpr lab::Target kRegister = ServerProcedure(64);
constexpr lab::Target kStatus{VEV_RPC_STATUS_INTERFACE, 246};
constexpr lab::Target kUsers{VEV_RPC_STATUS_INTERFACE, 245};

// This program is on both servers, so it is the type to use when a service has to move.
constexpr uint16_t kFileService = 2;
/// Only S1 has its program.
constexpr uint16_t kTerminalService = 10;
constexpr char kService[] = "Archive@Sales@Acme";

// The helpers work on the one name `kService`, so a test has at most one such service to follow
// through the directory and the servers.
class Services : public test::ServerTest {
protected:
    // Creates the service with two fields and, through the final true, starts it at once. A null
    // server records it in the directory without placing it on a server.
    VEV_STATUS Add(uint16_t type, const char* server = "S1", const char* description = "Old orders")
    {
        static constexpr VEV_FIELD_LIST kFields{2, {"disk2", "fast"}};
        return VevAddSvc(&session, kService, description, server, type, &kFields, true);
    }

    // Lists names whatever the state of the services; `State` tells whether one runs. An empty
    // name marks the end, and a failing call ends the list too.
    std::vector<std::string> RunningOn(const char* server)
    {
        std::vector<std::string> names;
        uint16_t first = 1;
        VEV_SVC_ENUM state;
        VEV_SVC_ENTRY entry;
        while (VevGetSvrSvcs(&session, server, &first, &state, &entry) == VEV_OK && *entry.name)
            names.push_back(entry.name);
        return names;
    }

    /// The password that the latest request to create a service gave it.
    std::string GivenPassword()
    {
        // The body is copied into a local, so the iterators into it stay valid until the password
        // has been taken out.
        const lab::Bytes body = lab.Requests(kCreate).back().body;
        // Skips the nonce, the name with its two-byte length, and the two bytes before the
        // password. A string of odd length is followed by a zero byte; `kService` has 18
        // characters, so none is counted here. A name of odd length would move the password by
        // one.
        const auto password = body.begin() + sizeof(VEV_NONCE) + 2 + std::strlen(kService) + 2;
        return {password, password + 12};
    }

    /// The server that the directory names, or the status of asking it.
    std::string RecordedServer()
    {
        char server[VEV_SERVER_NAME_SIZE];
        uint16_t size = sizeof server;
        const VEV_STATUS status = VevGetSDvSvc(&session, kService, nullptr, nullptr, server, &size, nullptr);
        // A failure becomes its number in text, so one string covers both results. "1013" is
        // VEV_DV_NOT_FOUND, meaning that the directory has no such service.
        return status ? std::to_string(status) : server;
    }

    uint16_t State()
    {
        VEV_PORT port;
        // Zeroed, so that a failed query, which is reported but does not stop the test, gives
        // state 0 instead of a random one.
        VEV_SVC_STATUS status{};
        EXPECT_EQ(VevGetSRpcPort(&session, kService, &port, nullptr, nullptr), VEV_OK);
        EXPECT_EQ(VevGetSvcStatus(&port, kService, &status), VEV_OK);
        return status.state;
    }
};

TEST_F(Services, AreCreatedStartedStoppedAndDeleted)
{
    ASSERT_EQ(Add(kTerminalService), VEV_OK);
    EXPECT_THAT(RunningOn("S1"), Contains(kService));
    EXPECT_EQ(State(), VEV_SVC_RUNNING);

    EXPECT_THAT(GivenPassword(), testing::Each(testing::AllOf(testing::Ge('a'), testing::Le('y'))));
    const lab::Bytes body = lab.Requests(kCreate).at(0).body;
    // The end of the request holds the program "vt", the number of fields, and the two fields.
    // Each string has its length before it, and "disk2" with its five characters gets a zero byte
    // to make it even: 4 + 2 + 8 + 6 = 20 bytes.
    EXPECT_EQ(lab::Bytes(body.end() - 20, body.end()),
              test::FromHex("0002 7674 0002 0005 6469736b32 00 0004 66617374"));

    char program[VEV_PROGRAM_NAME_SIZE];
    uint16_t size = sizeof program;
    VEV_FIELD_LIST fields;
    // The directory takes the short name in lower case and completes it.
    ASSERT_EQ(VevGetSvcFields(&session, "archive", program, &size, &fields), VEV_OK);
    EXPECT_STREQ(program, "vt");
    ASSERT_EQ(fields.count, 2);
    EXPECT_STREQ(fields.fields[1], "fast");

    ASSERT_EQ(VevSendAdminCommand(kService, VEV_COMMAND_STOP), VEV_OK);
    EXPECT_EQ(State(), VEV_SVC_STOPPED);

    ASSERT_EQ(VevDeleteSvc(&session, kService), VEV_OK);
    EXPECT_THAT(RunningOn("S1"), Not(Contains(kService)));
    // Deletion has to clear both places, the server's list above and the directory's record here.
    EXPECT_EQ(RecordedServer(), "1013");
}

TEST_F(Services, ThatCannotBeCreatedLeaveNothingBehind)
{
    EXPECT_EQ(Add(kTerminalService, "S2"), VEV_SVC_NO_PROGRAM);
    EXPECT_EQ(Add(kFileService, "S1", "a \"quote\""), VEV_SVC_QUOTE_IN_DESCRIPTION);
    EXPECT_EQ(Add(kFileService, "S1", std::string(64, 'x').c_str()), VEV_DV_TEXT_TOO_LONG);
    // The server refuses after the request was sent, so nothing may stay in the directory either.
    lab.FailNext(kCreate, VEV_SVC_NO_MEMORY);
    EXPECT_EQ(Add(kFileService), VEV_SVC_NO_MEMORY);
    EXPECT_EQ(RecordedServer(), "1013");
    // Here the server does create the service, only too late for the caller. The call that gives
    // up must therefore remove it from the server as well as from the directory.
    lab.DelayNext(kCreate);
    EXPECT_EQ(Add(kFileService), VEV_TIMED_OUT);
    EXPECT_EQ(RecordedServer(), "1013");
    EXPECT_THAT(RunningOn("S1"), Not(Contains(kService)));

    lab.LogOut();
    EXPECT_EQ(Add(kFileService), VEV_NOT_LOGGED_IN);
}

TEST_F(Services, ReplaceWhatASilentServerMadeBefore)
{
    // The server makes the service, but neither this nor its removal is answered.
    lab.DelayNext(kCreate);
    // Ignoring every deletion keeps the failed call from cleaning up, which leaves a service on S1
    // that the directory does not know.
    lab.IgnoreNext(kDelete, test::kAlways);
    EXPECT_EQ(Add(kFileService), VEV_TIMED_OUT);
    lab.ClearFaults();
    ASSERT_THAT(RunningOn("S1"), Contains(kService));
    EXPECT_EQ(RecordedServer(), "1013");

    static constexpr VEV_FIELD_LIST kOtherDisk{1, {"disk3"}};
    // The leftover has the same name, yet creating must succeed and bring its own settings: disk3
    // here, where the leftover had disk2.
    ASSERT_EQ(VevAddSvc(&session, kService, "", "S1", kFileService, &kOtherDisk, true), VEV_OK);
    VEV_FIELD_LIST fields;
    ASSERT_EQ(VevGetSvcFields(&session, kService, nullptr, nullptr, &fields), VEV_OK);
    EXPECT_STREQ(fields.fields[0], "disk3");
    // The directory and the server must hold the same password. One kept from the leftover would
    // differ from the one in the latest request.
    EXPECT_EQ(lab.Command("directory.password", kService), GivenPassword());
    EXPECT_EQ(State(), VEV_SVC_RUNNING);
}

TEST_F(Services, TellWhetherAnUnansweredCommandWasCarriedOut)
{
    ASSERT_EQ(Add(kFileService), VEV_OK);
    // Stop comes first because the service starts out running, and the carried-out stop then gives
    // the start something to change.
    for (const uint16_t command : {VEV_COMMAND_STOP, VEV_COMMAND_START}) {
        lab.IgnoreNext(kCommand);
        // An ignored command has had no effect, so the timeout is the truth.
        EXPECT_EQ(VevSendSAdminCommand(&session, kService, command), VEV_TIMED_OUT);
        lab.DelayNext(kCommand);
        // A delayed command did take effect, and the call has to find that out and report success
        // in spite of the missing answer.
        EXPECT_EQ(VevSendSAdminCommand(&session, kService, command), VEV_OK);
    }
    lab.DelayNext(kCommand);
    lab.DelayNext(kDelete);
    EXPECT_EQ(VevDeleteSvc(&session, kService), VEV_OK);
}

TEST_F(Services, ChangesTellTheTruth)
{
    const auto prepare = [&] { VevInitDvSession(VEV_CHARSET_LATIN1, nullptr, &session); };
    // The final false leaves the service stopped, so that the start tested below makes a
    // difference.
    const auto create = [&] { return VevAddSvc(&session, kService, "", "S1", kFileService, nullptr, false); };
    const auto prepareService = [=] {
        prepare();
        create();
    };
    // The state is the directory's answer followed by a sign for S1's list: "S1+" when both know
    // the service, "1013-" when neither does, and the mixed forms when a change stopped halfway.
    test::SweepChanges(
        [&] { return RecordedServer() + (testing::Value(RunningOn("S1"), Contains(kService)) ? "+" : "-"); },
        {{"create", create, prepare, [&] { VevDeleteSvc(&session, kService); }}});
    test::SweepChanges([&] { return RecordedServer(); },
                       {{"delete", [&] { return VevDeleteSvc(&session, kService); }, prepareService}});
    test::SweepChanges(
        [&] { return std::to_string(State()); },
        {{"start", [&] { return VevSendSAdminCommand(&session, kService, VEV_COMMAND_START); }, prepareService}});
}

TEST_F(Services, OnWorkstationsExistInTheDirectoryOnly)
{
    ASSERT_EQ(Add(VEV_SVC_TYPE_PC_BASED), VEV_OK);
    // `Add` passes S1, but for this type the directory gets the workstation name instead.
    EXPECT_EQ(RecordedServer(), VEV_PC_BASED_SERVER);
    ASSERT_EQ(VevDeleteSvc(&session, kService), VEV_OK);
    // Neither creating nor deleting may have sent a request to a server service.
    for (const lab::Request& request : lab.Requests())
        EXPECT_NE(request.target.interfaceId, VEV_SERVICE_SERVER);
}

TEST_F(Services, MoveToAnotherServerWithANewPassword)
{
    ASSERT_EQ(Add(kFileService), VEV_OK);
    // Read before the move, as the comparison below needs the old password.
    const std::string password = lab.Command("directory.password", kService);
    // The directory completes the name, and the servers do not.
    ASSERT_EQ(VevRelocateSvc(&session, "archive", "S2", nullptr, true), VEV_OK);
    EXPECT_EQ(RecordedServer(), "S2");
    EXPECT_THAT(RunningOn("S1"), Not(Contains(kService)));
    EXPECT_THAT(RunningOn("S2"), Contains(kService));
    EXPECT_EQ(State(), VEV_SVC_RUNNING);
    EXPECT_NE(lab.Command("directory.password", kService), password);
    ASSERT_EQ(VevDeleteSvc(&session, "archive"), VEV_OK);
    EXPECT_THAT(RunningOn("S2"), Not(Contains(kService)));
}

TEST_F(Services, LeaveTheirServerWhateverTheirNameMeansToTheDirectory)
{
    // The PC's characters lack this letter.
    constexpr char kAccented[] = "\xC0rchive@Sales@Acme";
    // The escape stops at the r, which is no hexadecimal digit, so the name begins with the single
    // character C0.
    ASSERT_EQ(VevAddSvc(&session, kAccented, "", "S1", kFileService, nullptr, true), VEV_OK);
    VEV_DV_SESS pcSession;
    VevInitDvSession(VEV_CHARSET_PC, nullptr, &pcSession);
    // The PC session uses the plain spelling, but S1 lists the accented one, which is the one that
    // has to go.
    EXPECT_EQ(VevDeleteSvc(&pcSession, kService), VEV_OK);
    EXPECT_THAT(RunningOn("S1"), Not(Contains(kAccented)));

    ASSERT_EQ(VevAddSvc(&session, "Archive", "", "S1", kFileService, nullptr, false), VEV_OK);
    EXPECT_EQ(VevSendSAdminCommand(&session, "Archive", VEV_COMMAND_START), VEV_OK);
    EXPECT_EQ(VevDeleteSvc(&session, "Archive"), VEV_OK);
    // Tested by prefix, so it catches the service whether S1 listed it by its short or by its full
    // name.
    EXPECT_THAT(RunningOn("S1"), Not(Contains(testing::StartsWith("Archive"))));

    ASSERT_EQ(Add(kFileService), VEV_OK);
    ASSERT_EQ(VevDeleteSDvSvc(&session, kService), VEV_OK);
    // Without an entry in the directory the short name cannot be completed, and nothing is
    // deleted.
    EXPECT_EQ(VevDeleteSvcOnSvr(&session, "archive", "S1"), VEV_DV_NOT_FOUND);
    // The full name now leads to Ann in the directory, but on S1 it must still mean the service.
    ASSERT_EQ(VevAddSDvNickname(&session, kService, "Ann@Sales@Acme"), VEV_OK);
    EXPECT_EQ(VevDeleteSvcOnSvr(&session, kService, "S1"), VEV_OK);
    EXPECT_THAT(RunningOn("S1"), Not(Contains(kService)));
}

TEST_F(Services, ThatHaveNeverRunAreMovedAtTheSecondTryToo)
{
    // With no server given, the service exists in the directory alone, and the move is what first
    // places it on S1.
    ASSERT_EQ(Add(kFileService, nullptr), VEV_OK);
    const auto move = [&] { return VevRelocateSvc(&session, kService, "S1", nullptr, true); };
    lab.FailNext(kCreate, VEV_SVC_NO_MEMORY);
    EXPECT_EQ(move(), VEV_SVC_NO_MEMORY);
    // The failed try must leave the entry as movable as before.
    EXPECT_EQ(move(), VEV_OK);
    EXPECT_EQ(State(), VEV_SVC_RUNNING);
}

TEST_F(Services, LeaveTheirServerWhenAMoveThatBrokeOffIsRepeated)
{
    // The second try spells the server's name in its own way.
    for (const auto& [target, again] : {std::pair{"S2", "s2"}, {VEV_PC_BASED_SERVER, VEV_PC_BASED_SERVER}}) {
        const auto move = [&](const char* server) { return VevRelocateSvc(&session, kService, server, nullptr, true); };
        VEV_STATUS status = VEV_TIMED_OUT;
        // Each round lets one more request of the move through and fails the rest: none answered,
        // then one, then two. The loop ends with the first move that meets no failure, so every
        // place where it can break off gets its turn.
        for (uint32_t answered = 0; status != VEV_OK; ++answered) {
            SCOPED_TRACE(testing::Message() << "to " << target << " with " << answered << " requests answered");
            // Every round starts from a fresh network and session, so nothing left by the last
            // broken move counts.
            lab.Reset();
            lab.LogIn();
            VevInitDvSession(VEV_CHARSET_LATIN1, nullptr, &session);
            ASSERT_EQ(Add(kFileService), VEV_OK);
            // Queued after `Add`, so the count covers the requests of the move and not those that
            // create the service.
            lab.FailNext(lab::kEveryProcedure, VEV_DV_UNAVAILABLE, {.skip = answered, .times = UINT32_MAX});
            status = move(target);
            lab.ClearFaults();
            // Either the first move went through, or its repetition without faults must.
            EXPECT_TRUE(status == VEV_OK || move(again) == VEV_OK) << "after status " << status;
            // Case is ignored because the repetition may record the spelling "s2".
            EXPECT_STRCASEEQ(RecordedServer().c_str(), target);
            EXPECT_THAT(RunningOn("S1"), Not(Contains(kService)));
        }
    }
}

TEST_F(Services, SurviveAMoveOrDeletionThatFails)
{
    ASSERT_EQ(Add(kTerminalService), VEV_OK);
    EXPECT_EQ(VevRelocateSvc(&session, kService, "S2", nullptr, true), VEV_SVC_NO_PROGRAM);
    // S2 lacks the program, so the move fails, and the service must still be running on S1.
    EXPECT_EQ(State(), VEV_SVC_RUNNING);

    lab.FailNext(kDelete, VEV_SVR_NOT_ADMINISTRATOR);
    EXPECT_EQ(VevRelocateSvc(&session, kService, VEV_PC_BASED_SERVER, nullptr, true), VEV_SVR_NOT_ADMINISTRATOR);
    lab.ClosePort("S1", VEV_SERVICE_SERVER);
    EXPECT_EQ(VevDeleteSvc(&session, kService), VEV_NO_SUCH_PORT);
    // The record must outlast a deletion that could not reach the server, since it tells a later
    // try where the service is.
    EXPECT_EQ(RecordedServer(), "S1");
}

TEST_F(Services, WithoutADirectoryObjectAreDeletedOnANamedServer)
{
    ASSERT_EQ(Add(kFileService), VEV_OK);
    ASSERT_EQ(VevDeleteSDvSvc(&session, kService), VEV_OK);
    // With neither a directory entry nor a server's name there is nowhere to look. Naming S1 is
    // enough.
    EXPECT_EQ(VevDeleteSvcOnSvr(&session, kService, nullptr), VEV_DV_NOT_FOUND);
    EXPECT_EQ(VevDeleteSvcOnSvr(&session, kService, "S1"), VEV_OK);
    EXPECT_THAT(RunningOn("S1"), Not(Contains(kService)));
}

TEST_F(Services, ReportStatusAndUsersByTheOlderProceduresToo)
{
    const char* docs = "Docs@Sales@Acme";
    lab.Command("services.users", docs, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12);
    // Refusing the newer procedures once each makes both calls fall back on the older ones.
    lab.FailNext(kStatus, VEV_NO_SUCH_PROCEDURE);
    lab.FailNext(kUsers, VEV_NO_SUCH_PROCEDURE);
    VEV_PORT port;
    ASSERT_EQ(VevGetSRpcPort(&session, docs, &port, nullptr, nullptr), VEV_OK);

    VEV_SVC_STATUS status;
    ASSERT_EQ(VevGetSvcStatus(&port, docs, &status), VEV_OK);
    EXPECT_STREQ(status.name, docs);
    EXPECT_EQ(status.type, kFileService);
    EXPECT_EQ(status.activeUsers, 12);

    uint32_t cursor = 0;
    VEV_FIELD_LIST users;
    ASSERT_EQ(VevGetSvcUsers(&port, docs, &cursor, &users), VEV_OK);
    EXPECT_EQ(users.count, 10);
    ASSERT_EQ(VevGetSvcUsers(&port, docs, &cursor, &users), VEV_OK);
    EXPECT_EQ(users.count, 2);
    EXPECT_STREQ(users.fields[1], "12");
    // Twelve users come as ten and then two. The cursor is 0 both before the first call and after
    // the last, so a loop has to test it after calling.
    EXPECT_EQ(cursor, 0u);
}

TEST_F(Services, HostedOnWindowsRegisterWithTheServerThatTheRegistryNames)
{
    const auto key = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Administration");
    EXPECT_EQ(VevRegisterNTSvrSvc(), uint32_t{ERROR_FILE_NOT_FOUND});
    key.WriteString("DVServerName", "S2");
    EXPECT_EQ(VevRegisterNTSvrSvc(), 0u);
    EXPECT_EQ(VevUnregisterNTSvrSvc(), 0u);
    // The failed first call had no server to ask, so the second request is the one that
    // unregisters.
    EXPECT_EQ(lab.Requests(kRegister).at(1).server, "S2");
    // Left in place, the value would make the first check of the next run fail.
    key.DeleteValue("DVServerName");
}

} // namespace

#include "automation/client/nickname_driver.h"
#include "console/plugin/settings.h"
#include "modules/framework/service/server_config.h"
#include "modules/framework/service/startup_fields.h"
#include "platform/base/protected_text.h"
#include "platform/base/registry.h"
#include "platform/base/scope_exit.h"
#include "tests/modules/service/service_test.h"
#include "tests/support/sweep.h"

namespace test {
namespace {

using namespace modules;
using testing::ElementsAre;
using testing::StartsWith;
using Texts = std::vector<std::string>;
using ServiceDocument = ServiceTest;
using ServerAgent = ServiceTest;
using ControlRecord = ServiceTest;

constexpr char kSatellite[] = "Assistance@Support@Acme";

constexpr lab::Target kDeleteRecord{15, 2};
constexpr lab::Target kGetPorts{15, 24};
constexpr lab::Target kAgentDeleteName{VEV_RPC_STATUS_INTERFACE, 2};
constexpr lab::Target kAgentDescribe{VEV_RPC_STATUS_INTERFACE, 26};
constexpr lab::Target kAgentRegistry{VEV_RPC_STATUS_INTERFACE, 29};
constexpr lab::Target kAgentDrives{VEV_RPC_STATUS_INTERFACE, 63};
constexpr lab::Target kAgentControl{VEV_RPC_STATUS_INTERFACE, 254};

std::string Hex(std::string_view bytes)
{
    return base::ToUpper(lab::ToHex({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}));
}

TEST_F(ServiceDocument, WordsTheStateOfAService)
{
    const struct {
        const char* service;
        uint32_t word;
        const char* text;
        bool runs;
    } cases[] = {
        {kTerminals, 1, "Running", true},       {kTerminals, 2, "Stopped", false}, {kTerminals, 3, "Crashing", false},
        {kTerminals, 4, "Inconsistent", false}, {kTerminals, 9, "Running", true},  {kLaser, 2, "Running", true},
        {kLaser, 3, "Running", true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.service << ' ' << c.word);
        lab.Command("services.state", c.service, c.word);
        OpenService document(c.service);
        EXPECT_EQ(document.GetStatus(), c.text);
        EXPECT_EQ(document.IsRunning(), c.runs);
        EXPECT_EQ(document.GetIsAcceptingJobs(), c.service == kLaser && c.word == 3);
    }

    CZelServiceDoc missing;
    missing.SetServiceName("Nothing@Sales@Acme");
    EXPECT_EQ(missing.GetStatus(), "Inconsistent");
    EXPECT_EQ(missing.GetErrorString(), "The name does not exist");
}

TEST_F(ServiceDocument, CompletesAndChecksTheNameOfANewService)
{
    const struct {
        const char *typed, *group, *organization, *built;
        int32_t status;
    } cases[] = {
        {"App", "", "", "App@Sales@Acme", VEV_OK},
        {"App", "support", "acme", "App@Support@Acme", VEV_OK},
        {"App@support", "Sales", "Acme", "App@Support@Acme", VEV_OK},
        {"docs", "", "", "docs@Sales@Acme", VEV_DV_EXISTS},
        {"App@Nowhere", "", "", "App@Nowhere@Acme", VEV_DV_NO_SUCH_GROUP},
        {"App@Sales@Other", "", "", "App@Sales@Other", VEV_DV_NO_SUCH_ORG},
        {"a@b@c@d", "", "", "a@b@c@d", VEV_DV_BAD_NAME},
    };
    CZelServiceDoc document;
    for (const auto& c : cases) {
        std::string name = c.typed;
        EXPECT_EQ(document.BuildNewServiceName(name, c.group, c.organization), c.status) << c.typed;
        EXPECT_EQ(name, c.built);
    }

    lab.LogOut();
    std::string name = "App";
    EXPECT_EQ(document.BuildNewServiceName(name, "", ""), VEV_NOT_LOGGED_IN);
}

TEST_F(ServiceDocument, KnowsServersAndTheirAdministrators)
{
    lab.LogIn("Sam Delgado@Support@Acme");
    OpenService document(kSatellite);
    EXPECT_TRUE(document.GetIsAnAdministrator());
    EXPECT_FALSE(document.GetIsAServerAdministrator());
    EXPECT_TRUE(document.GetIsAGroupAdministrator("New@Support@Acme"));
    EXPECT_FALSE(document.GetIsAGroupAdministrator("New@Sales@Acme"));

    EXPECT_TRUE(document.IsServerName());
    EXPECT_EQ(document.GetDirvaleHomeServer("New@Sales@Acme"), "S1");
    ASSERT_EQ(document.PositionAtFirstServer(), VEV_OK);
    EXPECT_THAT((Texts{document.GetNextServer(), document.GetNextServer(), document.GetNextServer()}),
                ElementsAre("S1", "S2", ""));
}

TEST(StartupFields, SuitTheProgram)
{
    const std::pair<StartupChoices, Texts> cases[] = {
        {{2, "/d"}, {"-o", "/d"}},
        {{3, "/d", 49999}, {"-o", "/d", "pcprinter", "any"}},
        {{3, "/d", 50000}, {"-o", "/d"}},
        {{6, "/d"}, {"/d"}},
        {{7, "/d"}, {"-o", "/disk1/tolmar/ftp/tmp"}},
        {{10, "/d"}, {"-o"}},
        {{40, "/d"}, {"-o"}},
        {{40, "/d", 0, "a\n" + std::string(70, 'b') + '\n'}, {"-o", "a", std::string(63, 'b')}},
    };
    for (const auto& [choices, expected] : cases) {
        const VEV_FIELD_LIST list = StartupFields(choices);
        EXPECT_EQ(Texts(list.fields, list.fields + list.count), expected) << choices.category;
    }
    EXPECT_EQ(StartupFields({40, "", 0, std::string(30, '\n')}).count, 14);
}

TEST_F(ServiceDocument, CreatesASatelliteInTheFormatOfItsOwnServer)
{
    // The group's server, S1, is a newer one.
    lab.SetRevision("S2", 70000);
    CZelServiceDoc document;
    document.SetServiceName("Index@Sales@Acme");
    ASSERT_EQ(document.SetServerName("S2"), VEV_OK);
    document.SetCreateServerName("S2");
    ASSERT_EQ(document.PositionAtFirstProgram(), VEV_OK);
    while (const VEV_PROG_DESC* program = document.GetNextProgramName()) {
        if (program->type == category::kAssistance)
            document.SetProgDesc(program);
    }
    document.SetCreateDrive("disk1");
    EXPECT_TRUE(document.UseConfigARs());
    document.AddInfoEntryDV("S1");
    // A change of name must not move it to the group's server.
    document.SetServiceName("Lookup@Sales@Acme");
    document.SetDescription("Second index");

    ASSERT_EQ(document.CreateDirvaleService(), VEV_OK);
    ASSERT_TRUE(document.CreateDvdaConfig());

    OpenService created("Lookup@Sales@Acme");
    EXPECT_EQ(created.GetServerName(), "S2");
    EXPECT_EQ(created.GetDescription(), "Second index");
    EXPECT_EQ(created.GetResources(), "/disk1 ");
    EXPECT_EQ(created.GetStatus(), "Stopped");
    EXPECT_EQ(created.Stored(701), "M=@@@!");
    EXPECT_THAT(created.Stored(731), StartsWith("S1"));

    document.SetDvdaMaster(true);
    ASSERT_TRUE(document.CreateDvdaConfig());
    VEV_ASSOC_RECORD record;
    char text[256] = {};
    ASSERT_EQ(VevGetDvAssocRecord(701, "Lookup@Sales@Acme", VEV_CLASS_SERVICE, &record, nullptr, text, 255), VEV_OK);
    EXPECT_THAT(text, testing::EndsWith("T7=0100\nF=" + std::string(132, ' ') + '\n'));
}

TEST_F(ServiceDocument, CreatesAServiceThoughAnAnswerIsLost)
{
    constexpr lab::Target kAddRecord{15, 3}, kAddService{7, 21};
    constexpr VEV_PROG_DESC kAssistance{.type = category::kAssistance};
    CZelServiceDoc document;
    document.SetProgDesc(&kAssistance);
    document.SetCreateServerName("S1");
    document.SetCreateDrive("disk1");
    document.SetDvdaMaster(true);
    for (const lab::Target change : {kAddRecord, kAddService, kWriteAttribute}) {
        document.SetServiceName("Index@Sales@Acme");
        lab.DelayNext(change);
        if (document.CreateDirvaleService() != VEV_OK) {
            EXPECT_FALSE(Exists("Index@Sales@Acme", VEV_CLASS_SERVICE));
            ASSERT_EQ(document.CreateDirvaleService(), VEV_OK);
        }
        EXPECT_TRUE(document.CreateDvdaConfig());
        EXPECT_THAT(OpenService("Index@Sales@Acme").Stored(750), StartsWith("M=@@@@"));
        ASSERT_TRUE(document.RemoveDirvaleService("Index@Sales@Acme"));
    }
}

TEST_F(ServiceDocument, RemovesAServiceWithItsOwnNicknamesOnly)
{
    ASSERT_EQ(VevHashDvName("Tocs@Sales@Acme"), VevHashDvName(kDocs));
    ASSERT_EQ(VevAddDvList("Tocs@Sales@Acme", ""), VEV_OK);
    ASSERT_EQ(VevAddDvNickname("Other@Sales@Acme", "Tocs@Sales@Acme"), VEV_OK);
    ASSERT_EQ(VevAddDvNickname("Papers@Sales@Acme", kDocs), VEV_OK);
    lab.Command("directory.end-with-cursor");
    OpenService document(kDocs);

    lab.FailNext(kDeleteRecord, VEV_DV_ACCESS_DENIED, kAlways);
    lab.FailNext(kAgentDeleteName, VEV_DV_ACCESS_DENIED, kAlways);
    EXPECT_FALSE(document.RemoveDirvaleService(kDocs));
    EXPECT_EQ(document.GetResult(), VEV_DV_ACCESS_DENIED);

    // A look-up that fails is no proof that the service has gone.
    lab.FailNext(kGetPorts, VEV_DV_UNAVAILABLE, kAlways);
    EXPECT_FALSE(document.RemoveDirvaleService(kDocs));
    EXPECT_TRUE(Exists("Papers@Sales@Acme", VEV_CLASS_NICKNAME));

    lab.ClearFaults();
    EXPECT_TRUE(document.RemoveDirvaleService(kDocs));
    EXPECT_FALSE(Exists(kDocs, VEV_CLASS_SERVICE));
    EXPECT_FALSE(Exists("Papers@Sales@Acme", VEV_CLASS_NICKNAME));
    EXPECT_TRUE(Exists("Other@Sales@Acme", VEV_CLASS_NICKNAME));

    // What is still open must not turn to the service that the name now stands for.
    ASSERT_EQ(VevAddDvNickname(kDocs, kLaser), VEV_OK);
    document.SetServiceConfig("x=1");
    EXPECT_FALSE(document.CommitServiceConfig());
    EXPECT_FALSE(document.CommitDescription("Papers"));
    EXPECT_FALSE(document.SetLogMask(3));
    EXPECT_FALSE(document.Stop());
    EXPECT_FALSE(document.RemoveDirvaleService(kDocs));
    EXPECT_EQ(document.GetStatus(), "Inconsistent");
    OpenService other(kLaser);
    EXPECT_EQ(other.GetDescription(), "Laser printers, second floor");
    EXPECT_EQ(other.GetStatus(), "Running");
}

TEST_F(ServiceDocument, SetsTheLogLevelWhereTheServiceRunsByNow)
{
    OpenService document(kDocs);
    VEV_DV_SESS* session = nullptr;
    VevGetImplicitDvSession(&session);
    ASSERT_EQ(VevRelocateSvc(session, kDocs, "S2", nullptr, true), VEV_OK);
    EXPECT_TRUE(document.SetLogMask(3)) << document.GetResult();
}

TEST_F(ServiceDocument, FindsTheNicknamesOfAServiceWithAnAccent)
{
    constexpr char kPrinter[] = "Dr\xFC"
                                "cker@Sales@Acme";
    lab.Command("directory.add-service", kPrinter, 3);
    dirvale::CDirvaleNickNameDriver nickname;
    nickname.SetNickName("Press@Sales@Acme");
    ASSERT_TRUE(nickname.New(kPrinter) && nickname.CommitChanges());
    EXPECT_TRUE(modules::CZelServiceDoc().DeleteNicknamesOf(kPrinter));
    EXPECT_FALSE(Exists("Press@Sales@Acme", VEV_CLASS_NICKNAME));
}

TEST_F(ServiceDocument, KeepsAConfigurationTextOfAnyLength)
{
    const std::string line(1500, 'x');
    OpenService document(kTerminals);
    document.SetServiceConfig("a\r\n\rb\n" + line);
    ASSERT_TRUE(document.CommitServiceConfig());

    EXPECT_EQ(document.Stored(700), "a\n\nb\n" + line + '\0');
    EXPECT_EQ(OpenService(kTerminals).GetServiceConfig(), "a\r\n\r\nb\r\n" + line);
}

TEST_F(ServiceDocument, RefusesAReportWhoseNameIsAPath)
{
    OpenService document(kTerminals);
    for (const std::string name : {"\\..\\x", "a\" b", "c:d", "a\tb"}) {
        lab.ReplaceNext(kLogReport, base::Format("0002 0000 0000 %04zX 00", name.size() + 2) + Hex(name) + "00");
        lab.ReplaceNext(kLogReport, "0002 0000 0001 0003 00 3100");
        EXPECT_EQ(document.StartLogGeneration(), VEV_BAD_MESSAGE) << name;
    }
    EXPECT_EQ(document.GetLogFileName(), "");
}

void AddSources(CZelServiceDoc& document, int count)
{
    for (int i = 1; i <= count; ++i)
        ASSERT_EQ(document.AddInfoEntryDV("S" + std::to_string(i)), VEV_OK);
}

TEST_F(ControlRecord, LiesWhereTheServerExpectsIt)
{
    const struct {
        uint32_t revision;
        uint32_t header;
        std::vector<size_t> pieces;
    } cases[] = {{70000, 730, {960, 192}}, {72000, 752, {1152}}};
    for (const auto& c : cases) {
        lab.SetRevision("S2", c.revision);
        OpenService document(kSatellite);
        AddSources(document, 6);
        ASSERT_EQ(document.ControlArUpdate(), VEV_OK);

        EXPECT_EQ(Hex(document.Stored(c.header)), "785634120C000000000000000000000006000000" + std::string(88, '0'));
        for (size_t i = 0; i < c.pieces.size(); ++i)
            EXPECT_EQ(document.Stored(c.header + 1 + i).size(), c.pieces[i]);
        const std::string entries = document.Stored(c.header + 1);
        EXPECT_EQ(Hex(entries.substr(128, 40)),
                  "FFFFFFFFFFFFFFFF000000003F0000000000000000400080050000000300000000000000FFFFFFFF");
        EXPECT_EQ(Hex(entries.substr(192 + 132, 20)), "00000000000000003F0000000000000000400000") << "its own server";

        OpenService fresh(kSatellite);
        ASSERT_EQ(fresh.ControlArReader(), VEV_OK);
        ASSERT_EQ(fresh.GetInfoCount(), 6u);
        EXPECT_STREQ(fresh.GetInfoEntry(5)->name, "S6");
    }
}

TEST_F(ControlRecord, NeverCountsEntriesThatWereNotStored)
{
    OpenService document(kSatellite);
    AddSources(document, 1);
    ASSERT_EQ(document.ControlArUpdate(), VEV_OK);
    const std::string header = document.Stored(752);

    AddSources(document, 2);
    for (const uint32_t skip : {0, 1}) {
        lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED, {.skip = skip});
        EXPECT_EQ(document.ControlArUpdate(), VEV_DV_ACCESS_DENIED);
        EXPECT_EQ(document.Stored(752), header) << skip;
        OpenService fresh(kSatellite);
        EXPECT_EQ(fresh.ControlArReader(), VEV_OK);
        EXPECT_EQ(fresh.GetInfoCount(), 1u);
    }
}

TEST_F(ControlRecord, CountsRemovedEntriesTowardsTheLimitOfOlderServers)
{
    lab.SetRevision("S2", 70000);
    OpenService document(kSatellite);
    AddSources(document, 10);
    document.RemoveInfoEntry("S3");
    EXPECT_EQ(document.GetInfoEntry(2), nullptr);
    EXPECT_EQ(document.AddInfoEntryIN("S3"), kControlRecordFull);

    EXPECT_EQ(document.AddInfoEntryDV("S3"), VEV_OK);
    EXPECT_NE(document.GetInfoEntry(2), nullptr);
    EXPECT_EQ(document.GetInfoCount(), 10u);
}

TEST_F(ControlRecord, IsNotOverwrittenWhenItCouldNotBeRead)
{
    OpenService document(kSatellite);
    AddSources(document, 2);
    ASSERT_EQ(document.ControlArUpdate(), VEV_OK);
    lab.ClearRequests();

    lab.FailNext(kReadAttribute, VEV_DV_UNAVAILABLE);
    EXPECT_EQ(document.ControlArUpdate(), VEV_DV_UNAVAILABLE);

    OpenService partial(kSatellite);
    lab.FailNext(kReadAttribute, VEV_DV_UNAVAILABLE, {.skip = 1});
    EXPECT_EQ(partial.ControlArReader(), VEV_DV_UNAVAILABLE);
    EXPECT_EQ(partial.ControlArUpdate(), VEV_DV_UNAVAILABLE);
    EXPECT_THAT(lab.Requests(kWriteAttribute), testing::IsEmpty());

    // Entries that the header counts and nobody has.
    ASSERT_EQ(document.AttrDel({1, 753}), VEV_OK);
    OpenService damaged(kSatellite);
    EXPECT_EQ(damaged.ControlArReader(), kBadControlRecord);
    EXPECT_EQ(damaged.ControlArUpdate(), kBadControlRecord);
}

TEST_F(ServerAgent, StartsAndStopsTheServicesOfAnNtServer)
{
    lab.Command("agents.nt", "S1");
    OpenService document(kDocs);
    EXPECT_EQ(document.GetNTServerName(), "NTS1");
    ASSERT_TRUE(document.Stop());
    EXPECT_EQ(document.GetStatus(), "Stopped");
    ASSERT_TRUE(document.Start());
    EXPECT_EQ(document.GetStatus(), "Running");

    const auto requests = lab.Requests(kAgentControl);
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].port, 40) << "the service's own";
    EXPECT_EQ(requests[1].port, 60) << "the one that DVFilePort names";
    EXPECT_THAT(base::ToUpper(lab::ToHex(requests[1].body)),
                StartsWith("000F" + Hex(kDocs) + "00" + "0004" + "000B" + Hex("Zero Secret") + "00"));

    lab.DelayNext(kAgentControl, {.times = 2});
    EXPECT_TRUE(document.Stop());
    EXPECT_TRUE(document.Start());

    // A directory without a port does not mean that the service has stopped.
    lab.IgnoreNext(kAgentControl);
    lab.FailNext(kGetPorts, VEV_NO_SUCH_PORT, kAlways);
    EXPECT_FALSE(document.Stop());
    lab.ClearFaults();

    OpenService printer(kLaser);
    ASSERT_TRUE(printer.Stop());
    lab.FailNext(kAgentRegistry, kNotOnThisServer);
    EXPECT_TRUE(printer.Start()) << "on a server that hosts no file service";

    const auto settings = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, console::kModulesKey);
    const base::ScopeExit restore([&] { settings.DeleteValue(kAgentPasswordValue); });
    settings.WriteString(kAgentPasswordValue, base::ProtectText("Another", base::Protection::Machine));
    EXPECT_FALSE(document.Start());
    EXPECT_EQ(document.GetErrorString(), "The password is not correct");
    settings.WriteString(kAgentPasswordValue, "Another");
    EXPECT_TRUE(document.Start());
}

TEST_F(ServerAgent, JudgesRepliesByTheirType)
{
    const std::pair<const char*, Status> cases[] = {
        {"0002 0000", VEV_OK},          {"0009 0000", VEV_OK},
        {"0003 0000 0409", 1033},       {"0001 0000 0065", VEV_NO_SUCH_PROCEDURE},
        {"0003 0000", VEV_BAD_MESSAGE}, {"00", VEV_BAD_MESSAGE},
    };
    CServerService agent;
    const VEV_PORT port = lab.PortOf("S1", 7);
    for (const auto& [reply, status] : cases) {
        lab.ReplaceNext(kAgentControl, reply);
        EXPECT_EQ(agent.ControlNTService(kDocs, port, VEV_COMMAND_STOP), status) << reply;
    }

    lab.IgnoreNext(kAgentDescribe);
    EXPECT_EQ(agent.SetServer(port), VEV_TIMED_OUT);
    EXPECT_EQ(agent.SetServer(port), VEV_OK);
}

TEST_F(ServerAgent, BelievesOnlyTheServerThatItAsked)
{
    lab.ForgeNext(kAgentDescribe, "0002 0000 0001 0001 5800 0001 0002 4E54 00000000");
    CServerService agent;
    EXPECT_EQ(agent.SetServer(lab.PortOf("S1", VEV_SERVICE_SERVER)), VEV_OK);
    EXPECT_FALSE(agent.IsNT());
}

TEST_F(ServerAgent, SurvivesDamagedReplies)
{
    const VEV_PORT port = lab.PortOf("S1", VEV_SERVICE_SERVER);
    std::string text;
    const auto readRegistry = [&] {
        lab.Command("agents.nt", "S1");
        return CServerService().SetServer(port);
    };
    Sweep({
        {"description", kAgentDescribe, [&] { return CServerService().SetServer(port); }},
        {"registry value", kAgentRegistry, readRegistry},
        {"error text",
         {VEV_RPC_STATUS_INTERFACE, 200},
         [&] { return CServerService().GetNTErrorText(port, VEV_DV_BUSY, "USA", text); }},
    });
}

TEST_F(ServerAgent, DeletesWhatTheServerServiceWillNot)
{
    constexpr lab::Target kRemoveService{7, 22};
    lab.Command("agents.nt", "S1");
    lab.FailNext(kRemoveService, kNotOnThisServer, kAlways);
    ASSERT_EQ(VevAddDvNickname("Papers@Sales@Acme", kDocs), VEV_OK);
    // Another try would not find the service, and leave the nickname.
    lab.DelayNext(kAgentDeleteName);
    EXPECT_TRUE(OpenService(kDocs).RemoveDirvaleService(kDocs));
    EXPECT_FALSE(Exists(kDocs, VEV_CLASS_SERVICE));
    EXPECT_FALSE(Exists("Papers@Sales@Acme", VEV_CLASS_NICKNAME));
}

TEST_F(ServerAgent, ListsTheDrivesWhereTheServerServiceDoesNot)
{
    const auto drives = [] {
        CServerConfig config;
        EXPECT_EQ(config.ReadServerConfig("S1"), VEV_OK);
        Texts found;
        while (const CServerDrive* drive = config.GetNextDrive())
            found.push_back(drive->name + ' ' + std::to_string(drive->totalBlocks));
        return found;
    };
    EXPECT_THAT(drives(), ElementsAre("disk1 4194304", "disk2 2097152"));
    lab.Command("agents.nt", "S1");
    EXPECT_THAT(drives(), ElementsAre("C: 4194304", "D: 2097152"));
    EXPECT_EQ(lab.Requests(kAgentDrives).size(), 2u);
}

} // namespace
} // namespace test

/*
 * Checks what servers tell about themselves: their programs, disks, printers, slots, revision and
 * clock, and what a NetWare server has when it is asked through a gateway. The tests call the API
 * against `lab`, the sample network: faults are queued before a call, and the recorded requests
 * are read after it. Programs, configuration items and slots come one entry per call, so a test
 * loops over them by hand or through `Walk`. The last test runs a table of calls against damaged
 * replies.
 */
#include "platform/base/strings.h"
#include "tests/api/servers/server_test.h"
#include "tests/support/sweep.h"

namespace {

using test::Fenced;
using test::ServerProcedure;
using testing::ElementsAre;

constexpr lab::Target kPrograms = ServerProcedure(5);
constexpr lab::Target kLocalTime = ServerProcedure(12);
constexpr lab::Target kConvertTime = ServerProcedure(51);
constexpr lab::Target kConfiguration = ServerProcedure(60);
// The interface id that the gateway targets below pair with procedure 13, 7 or 5.
constexpr uint16_t kGateway = 5001;

/// Sunday, 9 September 2001, 01:46:40 GMT; the sample network is five hours behind.
constexpr uint32_t kRawTime = 1'000'000'000;

/// Calls `next(index, state, entry)` to the end of a two-list walk.
template <typename State, typename Entry, typename Visit>
VEV_STATUS Walk(VEV_STATUS(WINAPI* next)(const VEV_PORT*, uint16_t*, State*, Entry*), const VEV_PORT& port, Visit visit)
{
    // A zeroed state together with index 0 starts a walk from the beginning.
    State state{};
    const Fenced<Entry> entry;
    // The visit is the loop's step, so it runs only after a call that succeeded and left a
    // non-zero index. The call that sets the index to 0 ends the walk and brings no entry with it.
    for (uint16_t index = 0;; visit(*entry.Get())) {
        // A failure is returned as its own status. The normal end returns VEV_OK, since the status
        // is then zero.
        if (const VEV_STATUS status = next(&port, &index, &state, entry); status || index == 0)
            return status;
    }
}

using Servers = test::ServerTest;

TEST_F(Servers, ListTheirProgramsInBatchesWithoutTheSystemsOwn)
{
    std::vector<std::string> names;
    // This listing starts at 1, unlike the walks above, which start at 0. The first call gets
    // `state` without a value.
    uint16_t first = 1;
    VEV_PROG_ENUM state;
    VEV_PROG_DESC program;
    // Type 0 marks the end. A failing call ends the loop as well, and then shows up as names
    // missing from the comparison.
    while (VevGetSvrPrograms(&session, "S1", &first, &state, &program) == VEV_OK && program.type)
        names.push_back(program.name);
    EXPECT_THAT(names, ElementsAre("fs", "ps", "ms", "dvda", "vt", "sem", "ldap"));
    // Seven names cost two requests, so at least five of them were handed out from a reply that
    // had already arrived.
    EXPECT_EQ(lab.Requests(kPrograms).size(), 2u);
}

TEST_F(Servers, ListDisksThenPrintersByEitherProcedure)
{
    for (const bool older : {false, true}) {
        // The second pass refuses the first request, which makes the call turn to the older
        // procedure. The items and their order must come out the same.
        if (older)
            lab.FailNext(kConfiguration, VEV_NO_SUCH_PROCEDURE);
        std::vector<std::string> items;
        const auto note = [&](const VEV_SVR_CONFIG_ITEM& item) {
            // The kind decides which member of `values` holds the numbers. For example, "1 disk1
            // 2621440" is kind 1 with its second disk value, while "2 lp1 1" is kind 2 with its
            // second printer value.
            const uint32_t second = item.kind == VEV_CONFIG_DISK ? item.values.disk[1] : item.values.printer[1];
            items.push_back(base::Format("%u %s %u", item.kind, item.name, second));
        };
        EXPECT_EQ(Walk(VevGetSvrConfig, s1, note), VEV_OK);
        EXPECT_THAT(items, ElementsAre("1 disk1 2621440", "1 disk2 1835008", "2 lp1 1", "2 lp2 0"));
    }
}

TEST_F(Servers, ListAnewAfterAFailure)
{
    uint16_t index = 0;
    VEV_SVR_CONFIG_ENUM state{};
    VEV_SVR_CONFIG_ITEM item;
    lab.FailNext(kConfiguration, VEV_TIMED_OUT);
    EXPECT_EQ(VevGetSvrConfig(&s1, &index, &state, &item), VEV_TIMED_OUT);
    // The index and state go in again just as the failed call left them. Getting disk1 shows that
    // the failure neither skipped an item nor left a half-read list behind.
    EXPECT_EQ(VevGetSvrConfig(&s1, &index, &state, &item), VEV_OK);
    EXPECT_STREQ(item.name, "disk1");
}

TEST_F(Servers, ListBothKindsOfSlotInOneLayout)
{
    std::vector<std::string> slots;
    const auto note = [&](const VEV_SLOT_INFO& slot) {
        // Both kinds are read through the same four values, with no case for the kind as the disks
        // and printers need. The kind that starts with 1 is listed before the kind that starts
        // with 2.
        slots.push_back(
            base::Format("%u %u %u %u %s", slot.values[0], slot.values[1], slot.values[2], slot.values[3], slot.name));
    };
    EXPECT_EQ(Walk(VevGetSlotInfo, s1, note), VEV_OK);
    EXPECT_THAT(slots, ElementsAre("1 0 3 10 Ethernet", "2 0 7 5 Serial", "2 1 4 0 Async"));
}

TEST_F(Servers, TellTheirRevisionThroughAnyPortAndWithoutAServerService)
{
    const VEV_PORT mail = lab.PortOf("S2", VEV_SERVICE_MAIL);
    char name[2], text[VEV_SERVER_REVISION_TEXT_SIZE];
    uint16_t nameSize = sizeof name, textSize = sizeof text;
    uint32_t revision = 0;
    // "S2" needs three bytes with its terminator, but there is room for two. The name is cut to
    // "S", `nameSize` reports the 3 that were needed, and the other results are still filled in
    // despite the status.
    EXPECT_EQ(VevGetSvrLRev(&mail, name, &nameSize, &revision, text, &textSize, nullptr), VEV_DV_NAME_CUT);
    EXPECT_STREQ(name, "S");
    EXPECT_EQ(nameSize, 3);
    EXPECT_STREQ(text, "8.56");
    EXPECT_EQ(revision, 85650u);

    ASSERT_EQ(VevDeleteSDvSvc(&session, "SS@S2@Servers"), VEV_OK);
    uint16_t shortRevision = 0;
    ASSERT_EQ(VevGetSvrRev(&mail, nullptr, &shortRevision, nullptr, nullptr), VEV_OK);
    // The short form keeps the low 16 bits: 85650 - 65536 = 20114.
    EXPECT_EQ(shortRevision, 85650 & 0xFFFF);
    // With the server service's entry deleted, the revision is still found. The first request to
    // this directory procedure went to S2, the server of the mail port.
    EXPECT_EQ(lab.Requests({VEV_SERVICE_DIRECTORY, 65}).at(0).server, "S2");
}

TEST_F(Servers, ConvertAndFormatTimesUntilTheTimeServerFails)
{
    char text[40];
    uint16_t size = sizeof text;
    // 01:46:40 GMT on Sunday less five hours is 20:46:40 on Saturday.
    ASSERT_EQ(VevFormatTime(nullptr, &s2, "%w1 at %t1 %z1", kRawTime, text, &size), VEV_OK);
    EXPECT_STREQ(text, "Saturday at 20:46:40 EST");
    size = 4;
    // The longest format accepted lies here: 99 characters pass and merely have their result cut
    // to the four bytes, while 100 are refused with a different status.
    EXPECT_EQ(VevFormatTime(nullptr, nullptr, std::string(99, 'x').c_str(), 0, text, &size), VEV_TIME_TEXT_CUT);
    EXPECT_EQ(VevFormatTime(nullptr, nullptr, std::string(100, 'x').c_str(), 0, text, &size), VEV_TIME_FORMAT_TOO_LONG);

    VEV_TIME time;
    ASSERT_EQ(VevConvRawToTime(nullptr, kRawTime, &time), VEV_OK);
    // The zone is given in minutes behind GMT, so 300 is five hours, and it moves the date back
    // from the 9th to the 8th.
    EXPECT_THAT(std::vector<int>({time.year, time.month, time.day, time.hour, time.zoneMinutes}),
                ElementsAre(2001, 9, 8, 20, 300));
    EXPECT_EQ(lab.Requests(kConvertTime).at(0).server, "S2");

    lab.SetServerUp("S2", false);
    EXPECT_EQ(VevConvRawToTime(nullptr, kRawTime, &time), VEV_TIMED_OUT);
    // Year, month and second are the same in GMT and five hours behind it, unlike day and hour, so
    // this holds whichever zone the failed call worked with.
    EXPECT_THAT(std::vector<int>({time.year, time.month, time.second}), ElementsAre(2001, 9, 40));
    EXPECT_EQ(VevGetLocalTime(nullptr, nullptr, &time), VEV_OK);
    // S2 is down, so a call without a port has to be answered by S1.
    EXPECT_EQ(lab.Requests(kLocalTime).back().server, "S1");
}

TEST_F(Servers, LetOnlyTheirAdministratorsSetTheClock)
{
    ASSERT_EQ(VevSetNetTime(&session, "S2", kRawTime), VEV_OK);
    VEV_TIME time;
    ASSERT_EQ(VevGetLocalTime(nullptr, &s2, &time), VEV_OK);
    EXPECT_EQ(time.year, 2001);

    lab.LogIn("Ann@Sales@Acme");
    EXPECT_EQ(VevSetNetTime(&session, "S1", kRawTime), VEV_SVR_NOT_ADMINISTRATOR);
    // A single request is on record after both calls, rather than one for each.
    EXPECT_EQ(lab.Requests(ServerProcedure(14)).size(), 1u);
}

TEST_F(Servers, BehindANetWareGatewayListWhatTheyHave)
{
    // NW1 is reached through the gateway after this command, so every test that uses the gateway
    // sends it first.
    lab.Command("netware.attach");
    uint16_t first = 1;
    VEV_PROG_ENUM programs;
    VEV_PROG_DESC program;
    ASSERT_EQ(VevGetNwSvrPrograms(&session, nullptr, "NW1", &first, &programs, &program), VEV_OK);
    EXPECT_STREQ(program.name, "bt");

    first = 1;
    VEV_SVC_ENUM services;
    VEV_SVC_ENTRY service;
    ASSERT_EQ(VevGetNwSvrSvcs(&session, nullptr, "NW1", &first, &services, &service), VEV_OK);
    EXPECT_STREQ(service.name, "BT@NW1@NetWare Servers");

    char volumes[VEV_NW_VOLUMES_PER_CALL][VEV_NW_VOLUME_NAME_SIZE];
    uint32_t cursor = 0;
    ASSERT_EQ(VevGetNwSvrVols(&session, nullptr, 0, "NW1", &cursor, volumes), VEV_OK);
    EXPECT_STREQ(volumes[1], "DATA");
    // The third argument goes from 0 to 1 while the cursor is passed on as the first call left it.
    ASSERT_EQ(VevGetNwSvrVols(&session, nullptr, 1, "NW1", &cursor, volumes), VEV_OK);
    EXPECT_STREQ(volumes[0], "ARCHIVE");
    EXPECT_EQ(lab.Requests({kGateway, 13}).at(0).version, 2);
}

TEST_F(Servers, BehindANetWareGatewayKeepVolumeLimitsInBlocks)
{
    lab.Command("netware.attach");
    VEV_PORT gateway = wire::kNullPort;
    uint32_t restricted = 0, limit = 0, used = 0;
    ASSERT_EQ(VevSetNwUserVolUsage(&session, &gateway, "NW1", "ann", "DATA", true, 10), VEV_OK);
    ASSERT_EQ(VevGetNwUserVolUsage(&session, &gateway, "NW1", "ann", "DATA", &restricted, &limit, &used), VEV_OK);
    // The limit goes in as 10 and comes back as 12, because it is kept in whole blocks and rounded
    // up.
    EXPECT_THAT(std::vector({restricted, limit, used}), ElementsAre(1, 12, 1000));

    // Passing false lifts the restriction although a limit is still given. The query after it also
    // shows that null is accepted for results the caller does not want.
    ASSERT_EQ(VevSetNwUserVolUsage(&session, &gateway, "NW1", "ann", "DATA", false, 10), VEV_OK);
    ASSERT_EQ(VevGetNwUserVolUsage(&session, &gateway, "NW1", "ann", "DATA", &restricted, nullptr, nullptr), VEV_OK);
    EXPECT_EQ(restricted, 0u);

    lab.LogIn("Ann@Sales@Acme");
    // Ann may not change even her own limit.
    EXPECT_EQ(VevSetNwUserVolUsage(&session, &gateway, "NW1", "ann", "DATA", false, 0), VEV_DV_ACCESS_DENIED);
}

TEST_F(Servers, SurviveDamagedReplies)
{
    const char* docs = "Docs@Sales@Acme";
    const auto ignore = [](const auto&) {};
    // The calls change these, so each gets a fresh one.
    uint16_t word;
    // Written as `&(cursor = 0)` below: the assignment yields the variable itself, so it is reset
    // and its address passed in one expression, on every run of the call.
    uint32_t cursor;
    // The comma runs the command first and then yields the session for the gateway call.
    const auto withGateway = [&] { return lab.Command("netware.attach"), &session; };
    test::Sweep({
        {"VevGetErrorText",
         {9001, 255},
         [&] {
             // Refusing the translated text sends the call on to the plain text procedure, which
             // is the target of this entry.
             lab.FailNext(ServerProcedure(200), VEV_NO_SUCH_PROCEDURE);
             return VevGetErrorText(&s1, VEV_DV_NOT_FOUND, Fenced<char>(VEV_ERROR_TEXT_SIZE));
         }},
        {"VevGetHelpString", ServerProcedure(41),
         [&] { return VevGetHelpString(&session, &s1, "login", 0, Fenced<char>(20), &(word = 20)); }},
        {"VevGetIntlPrefixes", ServerProcedure(42),
         [&] { return VevGetIntlPrefixes(&session, &s1, "phone", Fenced<VEV_INTL_PREFIXES>()); }},
        {"VevGetSvcFields", ServerProcedure(8),
         [&] { return VevGetSvcFields(&session, docs, Fenced<char>(2), &(word = 2), Fenced<VEV_FIELD_LIST>()); }},
        {"VevGetSvcOptions", ServerProcedure(30), [&] { return VevGetSvcOptions(&s1, docs, &word); }},
        {"VevGetSvcStatus",
         {VEV_RPC_STATUS_INTERFACE, 246},
         [&] { return VevGetSvcStatus(&s1, docs, Fenced<VEV_SVC_STATUS>()); }},
        {"VevGetSvcUsers",
         {VEV_RPC_STATUS_INTERFACE, 245},
         [&] {
             // Docs needs users here, or the reply would have no list to damage.
             lab.Command("services.users", docs, "Ann@Sales@Acme", "Admin@Sales@Acme");
             return VevGetSvcUsers(&s1, docs, &(cursor = 0), Fenced<VEV_FIELD_LIST>());
         }},
        {"VevGetSvrPrograms", kPrograms,
         [&] {
             return VevGetSvrPrograms(&session, "S1", &(word = 1), Fenced<VEV_PROG_ENUM>(), Fenced<VEV_PROG_DESC>());
         }},
        {"VevGetSvrSvcs", ServerProcedure(33),
         [&] { return VevGetSvrSvcs(&session, "S1", &(word = 1), Fenced<VEV_SVC_ENUM>(), Fenced<VEV_SVC_ENTRY>()); }},
        {"VevGetSvrConfig", kConfiguration, [&] { return Walk(VevGetSvrConfig, s1, ignore); }},
        {"VevGetSlotInfo", ServerProcedure(28), [&] { return Walk(VevGetSlotInfo, s1, ignore); }},
        {"VevGetSvrIntlLocs", ServerProcedure(43),
         [&] { return VevGetSvrIntlLocs(nullptr, &s1, Fenced<VEV_INTL_LOCS>()); }},
        {"VevGetSvrRev", ServerProcedure(39),
         [&] { return VevGetSvrRev(&s1, Fenced<char>(16), &word, Fenced<char>(16), &cursor); }},
        {"VevGetLocalTime", kLocalTime, [&] { return VevGetLocalTime(nullptr, &s1, Fenced<VEV_TIME>()); }},
        {"VevFormatTime", ServerProcedure(13),
         [&] { return VevFormatTime(nullptr, &s1, "%t1", kRawTime, Fenced<char>(9), &(word = 9)); }},
        {"VevGetNwSvrVols",
         {kGateway, 7},
         [&] {
             const Fenced<char[VEV_NW_VOLUME_NAME_SIZE]> volumes(VEV_NW_VOLUMES_PER_CALL);
             return VevGetNwSvrVols(withGateway(), nullptr, 0, "NW1", &(cursor = 0), volumes);
         }},
        {"VevGetNwUserVolUsage",
         {kGateway, 5},
         [&] { return VevGetNwUserVolUsage(withGateway(), nullptr, "NW1", "ann", "SYS", nullptr, &cursor, nullptr); }},
    });
}

} // namespace

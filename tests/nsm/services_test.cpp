#include "tests/nsm/reading.h"
#include "tests/support/sweep.h"

#include <cstring>

namespace nsm_test {
namespace {

using test::Fenced;
using test::FromHex;
using testing::ElementsAre;
using Services = ManagementTest;
using History = ManagementTest;
using Answers = ManagementTest;

constexpr uint32_t kLevel = 1;
constexpr lab::Target kSetAttributes{9007, 244};

VEV_STATUS SetAttributes(std::vector<VEV_SVC_ATTR_VALUE> values)
{
    const auto selector = Service(VEV_SVC_STATS_VALUES);
    const VEV_NSM_LIST list{static_cast<uint16_t>(values.size()), values.data()};
    return VevSetSvcAttr(&kLevel, nullptr, &selector, &list, 0);
}

VEV_SVC_SELECTOR BothAttributes()
{
    static constexpr uint32_t kIds[] = {1, 2};
    auto selector = Service(VEV_SVC_STATS_VALUES);
    selector.idCount = std::size(kIds);
    selector.ids = kIds;
    return selector;
}

TEST_F(Services, AttributesReadBackAsSet)
{
    ASSERT_EQ(SetAttributes({{1, VEV_NSM_TYPE_U32, 4, {0x00, 0x10}}, {2, VEV_NSM_TYPE_TEXT, 4, "USA"}}), VEV_OK);
    const lab::Bytes sent = lab.Requests(kSetAttributes).at(0).body;
    EXPECT_EQ(lab::Bytes(sent.begin() + sizeof(VEV_NONCE), sent.end()),
              FromHex("0002 00000001 00000002 000a 00001000 0003 55534100"));

    ASSERT_EQ(read(VevGetSvcStats, BothAttributes()), VEV_OK);
    const auto values = read.List<VEV_SVC_ATTR_VALUE>();
    EXPECT_EQ(values.at(0).value[1], 0x10);
    EXPECT_STREQ(reinterpret_cast<const char*>(values.at(1).value), "USA");
}

TEST_F(Services, NothingIsSetWhenAValueCannotTravel)
{
    EXPECT_EQ(SetAttributes({{1, 5, 4}, {2, VEV_NSM_TYPE_TEXT, 4, "USA"}}), VEV_BAD_MESSAGE);
    EXPECT_EQ(SetAttributes({{1, VEV_NSM_TYPE_WORDS, 18, {8}}}), VEV_BAD_MESSAGE);
    EXPECT_EQ(SetAttributes(std::vector<VEV_SVC_ATTR_VALUE>(65)), VEV_NSM_TOO_MANY_ATTRIBUTES);
    EXPECT_EQ(SetAttributes({}), VEV_OK);
    EXPECT_TRUE(lab.Requests(kSetAttributes).empty());

    lab.FailNext(kSetAttributes, VEV_NO_SUCH_PROCEDURE);
    EXPECT_EQ(SetAttributes({{1, VEV_NSM_TYPE_U32, 4}}), VEV_NSM_NOT_SUPPORTED);
}

TEST_F(Services, StatisticsFallBackWhenTheProcedureIsUnknown)
{
    read.server = {};
    lab.FailNext({7, 46}, VEV_NO_SUCH_PROCEDURE);
    ASSERT_EQ(read(VevGetSvcStats, Service(VEV_SVC_STATS_ALL, "DOCS@sales@acme")), VEV_OK);
    EXPECT_EQ(read.level, 1u);
    EXPECT_EQ(read.needed, 86);
    EXPECT_THAT(read.List<VEV_SVC_STATS_1>().at(0).counters, ElementsAre(2, 1, 3, 4));
    EXPECT_EQ(read(VevGetSvcStats, Service(VEV_SVC_STATS_ALL, "")), VEV_NSM_NO_SUCH_SERVICE);
}

/// "DiskSpace" with a 32-bit 70000, the text "disk1" and a 16-bit -2.
const lab::Bytes kAlert = FromHex("0009 4469736b537061636500 00000001 30b40000 00000007"
                                  "000f 70110100 05000000 6469736b31 feff");

VEV_STATUS Decode(Reading& read, const lab::Bytes& alert = kAlert)
{
    read.buffer = test::FencedBytes(read.size);
    return VevDecodeAlert(&kLevel, &kS1, alert.data(), alert.size(), read.buffer.Get(), read.size, &read.needed, true);
}

using Alerts = ManagementTest;

TEST_F(Alerts, ReceiversAreRegisteredListedAndCancelled)
{
    VEV_ALERT_RECEIVER receiver{.key = {"DiskSpace", 1, 2}, .kind = VEV_ALERT_TO_NAME, .name = "Ann@Sales@Acme"};
    read.level = kLevel;
    ASSERT_EQ(VevRegisterAlertReceive(&kLevel, &kS1, &receiver), VEV_OK);
    ASSERT_EQ(read(VevGetAlertReg, receiver.key), VEV_OK);
    EXPECT_STREQ(read.List<VEV_ALERT_RECEIVER>().at(0).name, receiver.name);

    ASSERT_EQ(VevCancelAlertReceive(&kLevel, &kS1, &receiver), VEV_OK);
    ASSERT_EQ(read(VevGetAlertReg, receiver.key), VEV_OK);
    EXPECT_TRUE(read.List<VEV_ALERT_RECEIVER>().empty());
    EXPECT_EQ(read.needed, 6);

    receiver.kind = 4;
    EXPECT_EQ(VevRegisterAlertReceive(&kLevel, &kS1, &receiver), VEV_ALERT_BAD_RECEIVER);
}

TEST_F(Alerts, MessagesAreFilledInButNeverRunAsFormats)
{
    const std::pair<const char*, std::string> cases[] = {
        {"Free %lu KB", "Free 70000 KB"},
        {"%u on %-6a|%d", "4464 on disk1 |-2"},
        {"%f gone%08lX %.4s, 5%% left", "00011170 disk, 5% left"},
        {"%n%s%s", "%ndisk1"},
        {"%*d %p %a %d %x %d!", "%*d %p   fffe !"},
        {"%99999999999lu", std::string(507, ' ') + "7000"},
    };
    for (const auto& [message, text] : cases) {
        lab.Command("alerts.text", "DiskSpace", message);
        ASSERT_EQ(Decode(read), VEV_OK);
        EXPECT_EQ(read.As<VEV_DECODED_ALERT>().text, text);
    }
    EXPECT_EQ(read.needed, 636 + 4 + 12 + 4);
    EXPECT_EQ(*static_cast<uint32_t*>(read.As<VEV_DECODED_ALERT>().parameters[1].value), 5u);

    lab::Bytes longer = kAlert;
    longer.push_back(0);
    EXPECT_EQ(Decode(read, longer), VEV_ALERT_BAD_LENGTH);
}

TEST_F(Alerts, TheServerCannotChooseAFileOutsideTheMessageFolder)
{
    WriteMessageFile("alerts.txt", "7,0,\"Only %lu KB\"\n");
    WriteMessageFile("..\\own.txt", "7,0,\"Private\"\n");
    lab.Command("alerts.text", "DiskSpace", "7", "alerts.txt");
    ASSERT_EQ(Decode(read), VEV_OK);
    EXPECT_STREQ(read.As<VEV_DECODED_ALERT>().text, "Only 70000 KB");
    lab.Command("alerts.text", "DiskSpace", "8", "alerts.txt");
    EXPECT_EQ(Decode(read), VEV_ALERT_NO_TEXT);
    for (const char* file : {"../own.txt", "..\\own.txt"}) {
        lab.Command("alerts.text", "DiskSpace", "7", file);
        EXPECT_EQ(Decode(read), VEV_ALERT_NO_MESSAGE_FILE);
    }
}

VEV_STATUS ReadLog(Reading& read)
{
    read.buffer = test::FencedBytes(read.size);
    return VevGetAlertLog(&kLevel, &kS1, read.buffer.Get(), read.size, &read.needed, &read.cursor, 2);
}

TEST_F(Alerts, ALogRecordThatIsCutComesWholeWithTheNextCall)
{
    read.size = 64;
    std::vector<std::string> records;
    do {
        ASSERT_EQ(ReadLog(read), VEV_OK);
        for (const char* next = read.buffer.Get(); next < read.buffer.Get() + read.needed;)
            next += 2 + records.emplace_back(next + 2, *reinterpret_cast<const uint16_t*>(next)).size();
    } while (read.cursor != 0);
    EXPECT_THAT(records, ElementsAre("Disk 1 is nearly full", "Line 3/1 went down", "Line 3/1 came up again",
                                     "Backup completed"));

    read.cursor = 1000;
    ASSERT_EQ(ReadLog(read), VEV_OK);
    EXPECT_EQ(read.needed, 0);
}

VEV_STATUS ReadHistory(Reading& read)
{
    const VEV_HCS_SELECTOR selector{"Load"};
    const Fenced<char> text(VEV_HCS_POSITION_TEXT_SIZE);
    *text.Get() = '\0';
    VEV_HCS_POSITION position{read.cursor, text};
    read.buffer = test::FencedBytes(read.size);
    const VEV_STATUS status =
        VevRetrieveHistory(&kLevel, kService, &selector, read.buffer.Get(), read.size, &read.needed, &position);
    read.cursor = position.position;
    return status;
}

VEV_STATUS ReadEvents(Reading& read, uint32_t format = VEV_EVENT_TYPED_VALUES)
{
    const VEV_EVENT_FILTER filter{};
    uint32_t second = 0;
    read.buffer = test::FencedBytes(read.size);
    const VEV_EVENT_REQUEST request{&kLevel,      kService, format, read.buffer.Get(), read.size, &read.needed,
                                    &read.cursor, &second,  &filter};
    return VevRetrieveEvents(&request);
}

/// A reply of `head` and a block that repeats one item.
std::string ReplyOf(std::string head, const std::string& item, size_t count)
{
    head += base::Format("%04zx", FromHex(item).size() * count);
    while (count-- > 0)
        head += item;
    return head;
}

TEST_F(History, SamplesAreLinkedInsideTheBuffer)
{
    ASSERT_EQ(ReadHistory(read), VEV_OK);
    const auto& history = read.As<VEV_HCS_HISTORY>();
    ASSERT_EQ(history.count, 3);
    EXPECT_EQ(static_cast<void*>(history.first), read.buffer.Get() + 24);
    EXPECT_STREQ(history.first->name, "cpu");
    EXPECT_EQ(*static_cast<uint32_t*>(history.first->value), 42u);
    const VEV_HCS_SAMPLE* second = history.first->next;
    EXPECT_EQ(std::memcmp(second->value, "\4\0\0\0busy", 8), 0);
    EXPECT_EQ(second->next->length, 0);
    EXPECT_EQ(second->next->next, nullptr);
    EXPECT_EQ(read.needed, 24 + 28 + 36 + 24);
    EXPECT_EQ(read.cursor, 3u);
}

TEST_F(History, TooManySamplesOrEventsAreRefusedAndNotLost)
{
    lab.ReplaceNext({43, 1}, ReplyOf("00020000 00000001 00000009 0000", "00000000 0000 00000005 00000000", 350));
    EXPECT_EQ(ReadHistory(read), VEV_HCS_BUFFER_FULL);
    lab.ReplaceNext({32, 108}, ReplyOf("00020000 00000009 00000000", "0000 0000 00000000 0000 0000 0000 0000", 130));
    EXPECT_EQ(ReadEvents(read, VEV_EVENT_ONE_TEXT), VEV_EVENTS_BUFFER_TOO_SMALL);
    EXPECT_EQ(read.needed, read.size + 1024);
    EXPECT_EQ(read.cursor, 0u);

    read.size = 4096;
    EXPECT_EQ(ReadHistory(read), VEV_NSM_BUFFER_TOO_SMALL);
    EXPECT_EQ(read.needed, VEV_HCS_MIN_BUFFER);
}

TEST_F(History, EventsCarryTheirValues)
{
    ASSERT_EQ(ReadEvents(read), VEV_OK);
    const auto& events = read.As<VEV_EVENT_LIST>();
    ASSERT_EQ(events.count, 2);
    EXPECT_STREQ(events.first->next->text, "A line went down");
    ASSERT_EQ(events.first->valueCount, 2);
    EXPECT_STREQ(static_cast<char*>(events.first->values->data), "disk1");
    EXPECT_EQ(*static_cast<uint32_t*>(events.first->values->next->data), 70000u);
    EXPECT_EQ(read.cursor, 2u);
}

TEST_F(History, TablesAreListedAndDescribed)
{
    uint32_t level = kLevel;
    VEV_HCS_TABLE_LIST tables;
    ASSERT_EQ(VevRetrieveTableList(&level, kService, &tables), VEV_OK);
    ASSERT_EQ(tables.count, 1);
    const Fenced<VEV_HCS_TABLE_INFO> info;
    ASSERT_EQ(VevGetHCSTableInfo(kService, &level, tables.names[0], info), VEV_OK);
    EXPECT_STREQ(info->opaqueTexts2[2], "End of Load");
    EXPECT_EQ(VevGetHCSTableInfo(kService, &level, "SeventeenLetters!", info), VEV_HCS_BAD_TABLE_NAME);
}

struct SizedCall {
    lab::Target target;
    std::function<VEV_STATUS(Reading&)> call;
};

SizedCall At(uint32_t level, lab::Target target, auto function, auto selector)
{
    return {target, [=](Reading& read) {
                read.level = level;
                read.server = {.number = 2100001};
                return read(function, selector);
            }};
}

/// Each kind of answer, with a procedure that it is made from.
std::vector<SizedCall> SizedCalls()
{
    return {
        At(2, {25, 0}, VevGetSvrInfo, VEV_SVR_INFO_IDENTITY),
        At(1, {7, 6}, VevGetSvrInfo, VEV_SVR_INFO_IDENTITY),
        At(1, {18, 18}, VevGetSvrInfo, VEV_SVR_INFO_CACHE),
        At(2, {25, 1}, VevGetSvrInfo, VEV_SVR_INFO_KERNEL),
        At(2, {25, 1}, VevGetSvrInfo, VEV_SVR_INFO_PROTOCOLS),
        At(2, {7, 33}, VevGetSvrInfo, VEV_SVR_INFO_SERVICES),
        At(2, {7, 9}, VevGetSvrInfo, VEV_SVR_INFO_COUNTED_ITEMS),
        At(1, {18, 0}, VevGetSvrStats, VEV_SVR_STATS_OS),
        At(2, {25, 4}, VevGetSvrStats, VEV_SVR_STATS_FILE_SYSTEM),
        At(3, {25, 4}, VevGetSvrStats, VEV_SVR_STATS_DISKS),
        At(1, {18, 13}, VevGetSvrStats, VEV_SVR_STATS_DISKS),
        At(2, {25, 11}, VevGetSvrStats, VEV_SVR_STATS_RESOURCES),
        At(1, {18, 17}, VevGetSvrStats, VEV_SVR_STATS_RESOURCES),
        At(2, {25, 26}, VevGetSvrStats, VEV_SVR_STATS_COUNTERS),
        At(2, {25, 7}, VevGetLanIfInfo, VEV_LAN_INFO_INTERFACES),
        At(1, {18, 26}, VevGetLanIfInfo, VEV_LAN_INFO_INTERFACES),
        At(2, {25, 10}, VevGetLanIfStats, VEV_LAN_SELECTOR{VEV_LAN_STATS_VALUES, 1}),
        At(2, {25, 10}, VevGetLanIfStats, VEV_LAN_SELECTOR{VEV_LAN_STATS_NAMES, 1}),
        At(2, {25, 11}, VevGetLanIfStats, VEV_LAN_SELECTOR{VEV_LAN_STATS_SUMMARY}),
        At(2, {25, 5}, VevGetSerialIfStats, VEV_SERIAL_SELECTOR{VEV_SERIAL_STATS_LINES}),
        At(2, {25, 6}, VevGetSerialIfStats, VEV_SERIAL_SELECTOR{VEV_SERIAL_STATS_CIRCUITS}),
        At(2, {25, 11}, VevGetSerialIfStats, VEV_SERIAL_SELECTOR{VEV_SERIAL_STATS_SUMMARY}),
        At(1, {18, 14}, VevGetSerialIfStats, VEV_SERIAL_SELECTOR{VEV_SERIAL_STATS_SUMMARY}),
        At(2, {25, 14}, VevGetPstkInfo, Table(VEV_PSTK_FAMILIES)),
        At(2, {25, 15}, VevGetPstkInfo, VEV_PSTK_SELECTOR{VEV_PSTK_COLUMNS, 3, 0, 1, 5, 8}),
        At(2, {25, 15}, VevGetPstkInfo, VEV_PSTK_SELECTOR{VEV_PSTK_ROWS, 3, 0, 1, 5, 8}),
        At(2, {25, 15}, VevGetPstkInfo, Table(VEV_PSTK_TABLE_20)),
        At(2, {25, 15}, VevGetPstkInfo, Table(VEV_PSTK_ROUTE_GROUPS)),
        At(2, {24, 22}, VevGetPstkInfo, VEV_PSTK_SELECTOR{VEV_PSTK_ROUTE_GROUPS}),
        At(2, {24, 93}, VevGetPstkInfo, VEV_PSTK_SELECTOR{VEV_PSTK_TABLE_9}),
        At(2, {24, 23}, VevGetPstkInfo, Table(VEV_PSTK_ROUTING_OPTIONS, VEV_PSTK_FAMILY_ROUTED)),
        At(1, {18, 20}, VevGetPstkInfo, Table(VEV_PSTK_NEIGHBORS)),
        At(1, {18, 22}, VevGetPstkInfo, Table(VEV_PSTK_IP_ROUTES, VEV_PSTK_FAMILY_TCPIP)),
        At(2, {25, 19}, VevGetPstkStats, VEV_PSTK_STATS_SELECTOR{VEV_PSTK_STATS_PROTOCOLS, 1}),
        At(1, {18, 15}, VevGetPstkStats, VEV_PSTK_STATS_SELECTOR{VEV_PSTK_STATS_PROTOCOLS, 2}),
        At(2, {25, 20}, VevGetPstkStats, VEV_PSTK_STATS_SELECTOR{VEV_PSTK_STATS_COUNTERS, 1, 2}),
        At(2, {7, 46}, VevGetSvcStats, Service(VEV_SVC_STATS_ALL)),
        At(1, {18, 6}, VevGetSvcStats, Service(VEV_SVC_STATS_ALL)),
        At(2, {9002, 246}, VevGetSvcStats, Service(VEV_SVC_STATS_STATUS)),
        At(2, {9002, 245}, VevGetSvcStats, Service(VEV_SVC_STATS_USERS)),
        At(2, {9007, 243}, VevGetSvcStats, Service(VEV_SVC_STATS_ATTRIBUTES)),
        At(2, {9007, 243}, VevGetSvcStats, BothAttributes()),
        At(1, {32, 5}, VevGetAlertReg, VEV_ALERT_KEY{}),
        {{32, 4}, [](Reading& read) { return Decode(read); }},
    };
}

std::string NameOf(lab::Target target)
{
    return base::Format("%u:%u", target.interfaceId, target.procedure);
}

TEST_F(Answers, NeedExactlyTheSizeThatTheyTell)
{
    for (const auto& [target, call] : SizedCalls()) {
        SCOPED_TRACE(NameOf(target));
        read = {};
        ASSERT_EQ(call(read), VEV_OK);
        const uint16_t needed = read.needed;
        read = {.size = static_cast<uint16_t>(needed - 1)};
        EXPECT_EQ(call(read), VEV_NSM_BUFFER_TOO_SMALL);
        EXPECT_EQ(read.needed, needed);
        read = {.size = needed};
        EXPECT_EQ(call(read), VEV_OK);
    }
}

TEST(Management, SurvivesDamagedReplies)
{
    auto calls = SizedCalls();
    calls.push_back({{32, 6}, ReadLog});
    calls.push_back({{43, 1}, ReadHistory});
    calls.push_back({{32, 108}, [](Reading& read) { return ReadEvents(read); }});
    calls.push_back({{43, 0}, [](Reading& read) {
                         return VevRetrieveTableList(&(read.level = kLevel), kService, Fenced<VEV_HCS_TABLE_LIST>());
                     }});
    calls.push_back({{43, 2}, [](Reading&) {
                         return VevGetHCSTableInfo(kService, &kLevel, "Load", Fenced<VEV_HCS_TABLE_INFO>());
                     }});
    for (const auto& [target, call] : calls) {
        test::Sweep({{NameOf(target).c_str(), target, [&call] {
                          Reading read;
                          return call(read);
                      }}});
    }
}

} // namespace
} // namespace nsm_test

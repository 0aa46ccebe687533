#include "tests/nsm/reading.h"

#include <cstring>

namespace nsm_test {
namespace {

using test::FromHex;
using testing::ElementsAre;
using Server = ManagementTest;
using Interfaces = ManagementTest;
using Stacks = ManagementTest;

constexpr uint32_t kS1Network = 2100001;
constexpr lab::Target kGetTable{25, 15};

TEST_F(Server, IdentityFallsBackToTheOlderAgent)
{
    ASSERT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_IDENTITY), VEV_OK);
    const auto info = read.As<VEV_SVR_INFO>();
    EXPECT_EQ(read.needed, 174);
    EXPECT_STREQ(info.name, "S1");
    EXPECT_EQ(info.network, kS1Network);
    EXPECT_STREQ(info.platform, "O386");
    EXPECT_THAT((std::array{info.opaque, info.opaque4, info.opaque5}), ElementsAre(3, 5, 4));

    lab.ClosePort("S1", kCurrentAgentPort);
    ASSERT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_IDENTITY), VEV_OK);
    EXPECT_EQ(read.level, 1u);
    EXPECT_EQ(read.needed, 60);
    EXPECT_STREQ(read.As<VEV_SVR_INFO_1>().name, "S1");
    EXPECT_EQ(read.As<VEV_SVR_INFO_1>().revision, info.revision);
    EXPECT_STREQ(read.As<VEV_SVR_INFO_1>().revisionText, "8.56 (Beta-0)");
    EXPECT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_KERNEL), VEV_NSM_NOT_AT_THIS_LEVEL);
}

TEST_F(Server, TellsItsKernelTablesWithOrWithoutTheFormatWord)
{
    const std::string fields = "0000 0011 0022 0000 0033 0000 0000 00000044 00000055";
    for (const std::string format : {"", "0001 "}) {
        lab.ReplaceNext({25, 1}, "00020000 00000002 0001 " + format + fields);
        ASSERT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_KERNEL), VEV_OK);
        const auto kernel = read.As<VEV_SVR_KERNEL_INFO>();
        EXPECT_THAT((std::vector<uint32_t>{kernel.format, kernel.inodes, kernel.swapBlocks}),
                    ElementsAre(1, 0x11, 0x55));
    }
}

TEST_F(Server, IsDesignatedByNameNumberOrPort)
{
    read.server = {.number = kS1Network + 1};
    ASSERT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_IDENTITY), VEV_OK);
    EXPECT_EQ(read.As<VEV_SVR_INFO>().platformKind, VEV_PLATFORM_KVS);
    ASSERT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_PROCESSORS), VEV_OK);
    EXPECT_EQ(read.As<uint16_t>(), 1) << "an agent that does not count processors has one";

    // The port is used as it is, except by calls that need another agent.
    read.server = {.port = lab.PortOf("S1", lab::kEchoPort)};
    EXPECT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_IDENTITY), VEV_NO_SUCH_PROCEDURE);
    ASSERT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_SIZED_ITEMS), VEV_OK);
    EXPECT_EQ(read.List<VEV_SVR_ITEM>().at(0).value, 4096);

    lab.ClearRequests();
    read.server = {};
    EXPECT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_IDENTITY), VEV_NSM_BAD_SERVER);
    std::memcpy(&read.server, "SeventeenLetters!", 17);
    EXPECT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_IDENTITY), VEV_NSM_BAD_SERVER);
    read.level = VEV_NSM_LEVEL_EXTENDED;
    EXPECT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_IDENTITY), VEV_NSM_BAD_LEVEL);
    EXPECT_TRUE(lab.Requests().empty());
}

TEST_F(Server, ListsServicesPageByPageAtBothLevels)
{
    lab.Command("services.fill", "S1", 30);
    for (read.level = 1; read.level <= 2; ++read.level) {
        std::vector<size_t> pages;
        do {
            ASSERT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_SERVICES), VEV_OK);
            pages.push_back(read.List<VEV_SVR_SERVICE>().size());
        } while (read.cursor != 0);
        EXPECT_THAT(pages, ElementsAre(14, 14, 2));
    }
}

TEST_F(Server, OlderFamiliesFollowFromTheInterfaces)
{
    read.level = VEV_NSM_LEVEL_OLDER;
    ASSERT_EQ(read(VevGetSvrInfo, VEV_SVR_INFO_PROTOCOLS), VEV_OK);
    EXPECT_EQ(read.needed, 72 + 78);
    const VEV_SVR_FAMILY& second = read.As<VEV_SVR_PROTOCOL_INFO>().families[1];
    EXPECT_STREQ(second.name, "TCP/IP");
    EXPECT_STREQ(second.protocols[2].name, "ICMP");
}

TEST_F(Server, StatisticsKeepTheirFieldsInOrder)
{
    ASSERT_EQ(read(VevGetSvrStats, VEV_SVR_STATS_OS), VEV_OK);
    const auto os = read.As<VEV_SVR_OS_STATS>();
    EXPECT_THAT((std::array<uint32_t, 4>{os.cpuLoad1, os.bufferUse, os.cpuIdle, os.filesInUse}),
                ElementsAre(3, 11, 18, 37));

    read.level = VEV_NSM_LEVEL_OLDER;
    ASSERT_EQ(read(VevGetSvrStats, VEV_SVR_STATS_OS), VEV_OK);
    EXPECT_EQ(read.Bytes(),
              FromHex("7d000000 50000000 2d000000 0a000000 05000000 0800 0300 01000000 02000000 03000000"));
    ASSERT_EQ(read(VevGetSvrStats, VEV_SVR_STATS_FILE_SYSTEM), VEV_OK);
    EXPECT_EQ(read.Bytes(), FromHex("0400 0700 0500 0800 09000000 0300 0600 0a00"));
    read.server = kS2;
    EXPECT_EQ(read(VevGetSvrStats, VEV_SVR_STATS_OS), VEV_NSM_NO_FIGURES_YET);
}

TEST_F(Server, DisksAreDescribedAtEveryLevel)
{
    read.level = VEV_NSM_LEVEL_EXTENDED;
    ASSERT_EQ(read(VevGetSvrStats, VEV_SVR_STATS_DISKS), VEV_OK);
    auto disk = read.List<VEV_SVR_DISK_STATS>().at(0);
    EXPECT_EQ(disk.percentUsed, 62u);
    EXPECT_EQ(disk.status, 0) << "not what the buffer held before";

    read.server = kS2;
    ASSERT_EQ(read(VevGetSvrStats, VEV_SVR_STATS_DISKS), VEV_OK);
    disk = read.List<VEV_SVR_DISK_STATS>().at(0);
    EXPECT_EQ(read.level, 2u);
    EXPECT_STREQ(disk.name, "disk1");
    EXPECT_EQ(disk.status, VEV_DISK_UP);

    read.level = VEV_NSM_LEVEL_OLDER;
    ASSERT_EQ(read(VevGetSvrStats, VEV_SVR_STATS_DISKS), VEV_OK) << "after having the agent take its first sample";
    EXPECT_EQ(read.List<VEV_SVR_DISK_STATS_1>().at(0).percentUsed, 25u);
}

TEST_F(Interfaces, LanCardsAtBothLevels)
{
    ASSERT_EQ(read(VevGetLanIfInfo, VEV_LAN_INFO_INTERFACES), VEV_OK);
    EXPECT_EQ(read.needed, 6 + 2 * 77);
    const auto card = read.List<VEV_LAN_IF_INFO>().at(1);
    EXPECT_EQ(card.slot, 2);
    EXPECT_EQ(card.address[5], 2);

    // An agent that cannot send its table in pieces is asked for all at once.
    lab.ClosePort("S1", kCurrentAgentPort);
    lab.FailNext({18, 26}, VEV_NO_SUCH_PROCEDURE);
    ASSERT_EQ(read(VevGetLanIfInfo, VEV_LAN_INFO_INTERFACES), VEV_OK);
    EXPECT_EQ(read.needed, 6 + 2 * 75);
    EXPECT_STREQ(read.List<VEV_LAN_IF_INFO_1>().at(1).name, card.name);
}

TEST_F(Interfaces, ValuesAreTypedAndNamed)
{
    ASSERT_EQ(read(VevGetLanIfStats, VEV_LAN_SELECTOR{VEV_LAN_STATS_VALUES, 1}), VEV_OK);
    EXPECT_EQ(read.needed, 6 + 3 * 10 + 4 + 8 + 4);
    const auto values = read.List<VEV_NSM_VALUE>();
    EXPECT_STREQ(static_cast<char*>(values.at(1).value), "on2");
    EXPECT_EQ(*static_cast<uint16_t*>(values.at(2).value), 3);

    read.level = VEV_NSM_LEVEL_EXTENDED;
    ASSERT_EQ(read(VevGetLanIfStats, VEV_LAN_SELECTOR{VEV_LAN_STATS_NAMES, 1, "b"}), VEV_OK);
    EXPECT_EQ(lab.Requests({25, 28}).size(), 1u);
    EXPECT_STREQ(read.As<VEV_NSM_NAMES>().group, "LAN interface");
    EXPECT_STREQ(static_cast<char**>(read.As<VEV_NSM_NAMES>().entries)[2], "Collisions");
}

TEST_F(Interfaces, OlderCountersDependOnTheKindOfCard)
{
    read = {.level = VEV_NSM_LEVEL_OLDER, .server = kS2};
    ASSERT_EQ(read(VevGetLanIfStats, VEV_LAN_SELECTOR{VEV_LAN_STATS_VALUES, 2}), VEV_OK);
    const auto counters = read.List<uint32_t>();
    ASSERT_EQ(counters.size(), 24u);
    EXPECT_EQ(counters[0], 201u) << "the ring's own come first";
    EXPECT_EQ(counters[12], 101u) << "then its bridge's";
    EXPECT_EQ(read(VevGetLanIfStats, VEV_LAN_SELECTOR{VEV_LAN_STATS_VALUES, 9}), VEV_NSM_NO_SUCH_SLOT);

    ASSERT_EQ(read(VevGetLanIfStats, VEV_LAN_SELECTOR{VEV_LAN_STATS_SUMMARY}), VEV_OK);
    const auto cards = read.List<VEV_LAN_IF_SUMMARY>();
    EXPECT_EQ(cards.at(0).traffic.valid, 0xF);
    EXPECT_EQ(cards.at(1).traffic.valid, 0);
    EXPECT_EQ(cards.at(2).traffic.received, 207u);
}

TEST_F(Interfaces, SerialLinesAreSelectedAndNumberedFromOne)
{
    ASSERT_EQ(read(VevGetSerialIfStats, VEV_SERIAL_SELECTOR{VEV_SERIAL_STATS_LINES, 3}), VEV_OK);
    const lab::Bytes current = read.Bytes(sizeof(VEV_NSM_LIST));
    read.level = VEV_NSM_LEVEL_OLDER;
    ASSERT_EQ(read(VevGetSerialIfStats, VEV_SERIAL_SELECTOR{VEV_SERIAL_STATS_LINES, 3}), VEV_OK);
    EXPECT_EQ(read.Bytes(sizeof(VEV_NSM_LIST)), current);
    EXPECT_EQ(read.List<VEV_SERIAL_LINE_STATS>().at(1).line, 2);

    ASSERT_EQ(read(VevGetSerialIfStats, VEV_SERIAL_SELECTOR{VEV_SERIAL_STATS_CIRCUITS, 3, 2}), VEV_OK);
    EXPECT_EQ(read.List<VEV_X25_STATS_1>().at(0).slot, 3);
    EXPECT_EQ(read(VevGetSerialIfStats, VEV_SERIAL_SELECTOR{VEV_SERIAL_STATS_CIRCUITS, 3, 1}), VEV_NSM_NO_SUCH_LINE);
    EXPECT_EQ(read(VevGetSerialIfStats, VEV_SERIAL_SELECTOR{VEV_SERIAL_STATS_CIRCUITS, 4}), VEV_NSM_NO_SUCH_SLOT);
}

TEST_F(Stacks, EveryRouteArrivesOnceAtBothLevels)
{
    for (const uint32_t level : {1, 2}) {
        read = {.level = level, .size = 64};
        ASSERT_EQ(read(VevGetPstkInfo, Table(VEV_PSTK_ROUTES)), VEV_NSM_BUFFER_TOO_SMALL);
        EXPECT_EQ(read.cursor, 0u);
        read.size = read.needed;
        uint32_t count = 0;
        do {
            ASSERT_EQ(read(VevGetPstkInfo, Table(VEV_PSTK_ROUTES)), VEV_OK);
            for (const auto& route : read.List<VEV_PSTK_ROUTE>())
                EXPECT_EQ(route.a, 100 * count++ + 1);
        } while (read.cursor != 0);
        EXPECT_EQ(count, 120u);
    }
}

TEST_F(Stacks, ColumnsGoToTheirFields)
{
    // A cell holds the number of its column.
    const struct {
        uint16_t type;
        uint32_t level;
        const char* start;
    } cases[] = {
        {6, 2, "210b2000 000000000001 000000000009 03000000 0400 02 0500 0800 0600 0700"},
        {8, 2, "02000000 01000000 0300 0400 0500 06000000"},
        {8, 3,
         "01000000 0a000000 02000000 03000000 0400 0500 0b000000 0c000000 0d000000 0e000000 0f000000 0800 0900 0600 "
         "0700"},
        {9, 2, "ffffffff 01000000 0100 0200 0300 0400 0500 0600 0700 0800 0900 0a000000"},
        {14, 2, "ffffffff 01000000 0100 0200 0300 0600 0400 0500 0700"},
        {15, 2, "0100 0200 03000000 0400 05000000 0600"},
        {15, 3, "01000000 02000000 03000000 0400 0500 0600 0700 0a00 0900 0800"},
        {16, 2, "0100 0200 0300 04000000 05000000 06000000"},
        {16, 3, "01000000 02000000 03000000 0a000000 04000000 07000000 0800 0900 0500 0600 0b00 0c00"},
        {17, 2, "01000000 0100 3200"},
        {18, 2, "0100 0200 0300 0400 05000000 0600 0700 0800 0900 0a00"},
        {19, 2, "0100 0200 0300 0400 0100 3500"},
        {20, 2, "01000000 0200 03000000 0400 0100 3500"},
        {21, 2, "01000000 0200"},
        {22, 2, "01000000 02000000 0300 0400 0500 0600 0700 0800 0900 0a00 0b00"},
    };
    for (const auto& [type, level, start] : cases) {
        read.level = level;
        ASSERT_EQ(read(VevGetPstkInfo, Table(type)), VEV_OK) << type;
        lab::Bytes entry = read.Bytes(sizeof(VEV_NSM_LIST));
        entry.resize(FromHex(start).size());
        EXPECT_EQ(entry, FromHex(start)) << "type " << type << " at level " << level;
    }

    read = {.level = VEV_NSM_LEVEL_EXTENDED, .server = kS2};
    ASSERT_EQ(read(VevGetPstkInfo, Table(VEV_PSTK_IP_ROUTES)), VEV_OK);
    EXPECT_EQ(read.level, 2u);
    EXPECT_EQ(read.needed, 6 + 18);
}

TEST_F(Stacks, RoutesJoinTheGroupOfTheirKey)
{
    ASSERT_EQ(read(VevGetPstkInfo, Table(VEV_PSTK_ROUTE_GROUPS)), VEV_OK);
    const auto groups = read.List<VEV_PSTK_ROUTE_GROUP>();
    EXPECT_EQ(read.needed, 6 + 2 * 60 + 3 * 40);
    EXPECT_EQ(groups.at(0).routeCount, 2);
    EXPECT_EQ(groups.at(1).routes[0].key, groups.at(1).key);
}

TEST_F(Stacks, OlderNeighborsOnSerialLinesGetTheirSlot)
{
    read.level = VEV_NSM_LEVEL_OLDER;
    ASSERT_EQ(read(VevGetPstkInfo, Table(VEV_PSTK_NEIGHBORS)), VEV_OK);
    EXPECT_EQ(read.List<VEV_PSTK_NEIGHBOR>().at(0).slot, 3);
    EXPECT_EQ(read.cursor, 0u);
}

TEST_F(Stacks, NamedRowsMirrorTheWire)
{
    const uint16_t any = 0;
    char text[VEV_IF_TABLE_TEXT_SIZE];
    const auto links = [&](uint32_t* level, auto* server, auto* kind, auto... answer) {
        return VevGetIfTableInfo(level, server, kind, &any, &any, "links", answer..., text);
    };
    ASSERT_EQ(read(links, VEV_PSTK_ROWS), VEV_OK);
    EXPECT_EQ(read.As<VEV_NSM_ROWS>().count, 2);
    EXPECT_EQ(read.Bytes(8), FromHex("0100 cdcdcdcd 6f6e3300cdcd 6500 cdcdcdcd 6f6e31303300cdcd"));
    EXPECT_STREQ(text, "Table links of S1");
    ASSERT_EQ(read(links, VEV_PSTK_COLUMNS), VEV_OK);
    EXPECT_EQ(static_cast<VEV_NSM_COLUMN*>(read.As<VEV_NSM_NAMES>().entries)[2].type, VEV_NSM_TYPE_TEXT);
}

TEST_F(Stacks, NamesInNamedRowsComeFromTheMessageFileToo)
{
    constexpr lab::Target kGetNamedTable{25, 29};
    const std::string kColumns = "0000 0000 0014 0001 6100 001b 0001 0020 0001 6200 0001 0002 0002 0000 0000";
    WriteMessageFile("snm.txt", "key,1,\"A longer text\"\n");
    const uint16_t any = 0;
    const auto table = [&](uint32_t* level, auto* server, auto* kind, auto... answer) {
        return VevGetIfTableInfo(level, server, kind, &any, &any, "names", answer..., nullptr);
    };
    lab.ReplaceNext(kGetNamedTable, "00020000 00000001 00000001 00000000 00000000" + kColumns);
    lab.ReplaceNext(kGetNamedTable,
                    "00020000 00000001 00000001 00000000 00000000 0000 0000 0008 0003 6b657900 0007 0000 0000");
    ASSERT_EQ(read(table, VEV_PSTK_ROWS), VEV_OK);
    const char* row = read.buffer.Get<char>() + sizeof(VEV_NSM_ROWS);
    EXPECT_STREQ(row, "A longer text");
    EXPECT_EQ(row[16], 7) << "the next column";

    lab.ReplaceNext(kGetNamedTable, "00020000 00000001 00000001 00000007 00000000" + kColumns);
    ASSERT_EQ(read(table, VEV_PSTK_COLUMNS), VEV_OK);
    EXPECT_EQ(read.cursor, 7u);
}

TEST_F(Stacks, RefuseRowsWithoutColumnsAndUnknownTables)
{
    lab.ReplaceNext(kGetTable, "00020000 00000001 00000001 00000000 0000 0000 0000 0000 0000 0000 0000 0000 0000");
    EXPECT_EQ(read(VevGetPstkInfo, Table(VEV_PSTK_ROUTES)), VEV_BAD_MESSAGE);
    EXPECT_EQ(read(VevGetPstkInfo, Table(VEV_PSTK_ROWS)), VEV_NSM_UNKNOWN_SELECTOR);
    EXPECT_EQ(read(VevGetPstkInfo, Table(VEV_PSTK_ROUTING_OPTIONS)), VEV_NSM_NOT_AT_THIS_LEVEL);
}

TEST_F(Stacks, NamesWithoutALocaleComeFromTheMessageFile)
{
    WriteMessageFile("stack.txt", "100,1,\"Wrong\"\n1001,1,\"Packets \\\"in\\\"\" remark\n");
    ASSERT_EQ(read(VevGetPstkStats, VEV_PSTK_STATS_SELECTOR{VEV_PSTK_STATS_NAMES, 1, 2}), VEV_OK);
    const auto* names = static_cast<char**>(read.As<VEV_NSM_NAMES>().entries);
    EXPECT_STREQ(names[0], "Packets \\\"in\\\"");
    EXPECT_STREQ(names[1], "1002");
}

TEST_F(Stacks, OlderProtocolsAreThoseWithAnInterface)
{
    read.level = VEV_NSM_LEVEL_OLDER;
    ASSERT_EQ(read(VevGetPstkStats, VEV_PSTK_STATS_SELECTOR{VEV_PSTK_STATS_PROTOCOLS, 1}), VEV_OK);
    const auto& family = read.As<VEV_PSTK_PROTOCOLS>();
    ASSERT_EQ(family.count, 2);
    EXPECT_EQ(family.protocols[0].traffic.valid, 7);
    EXPECT_STREQ(family.protocols[1].name, "SPP");
    ASSERT_EQ(read(VevGetPstkStats, VEV_PSTK_STATS_SELECTOR{VEV_PSTK_STATS_COUNTERS, 1, 5}), VEV_OK);
    EXPECT_THAT(read.List<uint32_t>(), ElementsAre(4, 5, 6));
    ASSERT_EQ(read(VevGetPstkStats, VEV_PSTK_STATS_SELECTOR{VEV_PSTK_STATS_COUNTERS, 2, 4}), VEV_OK);
    EXPECT_EQ(read.List<uint32_t>().at(0), 401u);
}

} // namespace
} // namespace nsm_test

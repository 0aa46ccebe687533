// The rules of the shared pages that need no window.
#include "modules/objects/grid/day_text.h"
#include "modules/objects/nicknames/nickname_search.h"
#include "tests/support/lab_test.h"

namespace modules {
namespace {

TEST(DayText, IsReadInWholeQuartersAndWrittenBack)
{
    const struct {
        const char* stored;
        size_t quarters;
        const char* written;
    } cases[] = {
        {"", 0, ""},
        {"08:00-17:00", 36, "08:00-17:00"},
        {"00:00-23:59", 96, "00:00-23:59"},
        {"08:10-09:05", 4, "08:15-09:15"},
        {"8:00-9:00", 4, "08:00-09:00"},
        {"08:00-12:00,12:00-13:00", 20, "08:00-13:00"},
        {"01:00-02:00,03:00-04:00,05:00-06:00,07:00-08:00", 12, "01:00-02:00,03:00-04:00,05:00-06:00"},
        {"00:00-00:00,08:00-09:00", 0, ""},
        {"17:00-08:00", 0, ""},
        {"22:00-00:00", 8, "22:00-23:59"},
        {"22:00-00:45", 8, "22:00-23:59"},
        {"23:00-99:99", 4, "23:00-23:59"},
        {"08:00-09:00,noon,13:00-14:00", 4, "08:00-09:00"},
        {"08:00-09", 0, ""},
    };
    for (const auto& [stored, quarters, written] : cases) {
        EXPECT_EQ(QuartersOf(stored).count(), quarters) << stored;
        EXPECT_EQ(DayTextOf(QuartersOf(stored)), written) << stored;
    }
}

TEST(NicknameChains, AreFollowedToTheTargetButNotRoundARing)
{
    const NicknameTargets targets{
        {"Boss", "DIRECTOR"}, {"Director", "ann"}, {"Orders", "Olivia"}, {"Ping", "Pong"}, {"Pong", "Ping"}};
    EXPECT_THAT(NicknamesLeadingTo("Ann", targets), testing::ElementsAre("Boss", "Director"));
    EXPECT_THAT(NicknamesLeadingTo("Ping", targets), testing::ElementsAre("Pong"));
}

using NicknamesByAssistance = test::AdminTest;

TEST_F(NicknamesByAssistance, AreFoundWhileTheClientIsConnected)
{
    console::CDvdaClient client;
    NicknameSearch search("Sales@Acme");
    EXPECT_FALSE(search.SearchNicknamesByDvda(client, "Ann@Sales@Acme"));
    ASSERT_EQ(client.Connect("S1"), VEV_OK);
    EXPECT_TRUE(search.SearchNicknamesByDvda(client, "Ann@Sales@Acme"));
    EXPECT_THAT(search.Found(), testing::ElementsAre("Director@Sales@Acme"));
}

} // namespace
} // namespace modules

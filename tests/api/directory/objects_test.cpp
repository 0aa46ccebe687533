/*
 * Runs the directory's calls against the lab and checks the results the caller gets, the state
 * that later calls then see and, where it matters, the exact requests sent. The fixture opens the
 * session and empties the request log, so counts and procedure lists begin with the test's own
 * calls. Naming, Listing, Objects and Example are that same fixture under other names; Groups adds
 * the servers' network numbers, by which it recognises who holds a group. Faults, old revisions
 * and made-up answers are set in the lab before the call meant to meet them.
 */
#include "lib/wire/port.h"
#include "tests/api/directory/directory_test.h"
#include "tests/support/fenced.h"

#include <cstdio>
#include <functional>

namespace test {
namespace {

using orvex::DirectoryListing;

TEST(NameText, IsSplitAtEachSeparator)
{
    // Just enough for "Ann@Sales@Acme", 14 characters and the terminator; "Anna@Sales@Acme" needs
    // 16 and is cut.
    char buffer[15];
    char* parts[3];
    // The count goes in as the room in parts and comes back as the number of parts found, hence
    // the parameter whose address is passed on.
    const auto split = [&](const char* name, uint16_t count) {
        uint16_t size = sizeof buffer;
        const VEV_STATUS status = VevBreakDvName(name, buffer, &size, parts, &count);
        return std::pair(status, status == VEV_DV_NAME_CUT ? Names{} : Names(parts, parts + count));
    };
    EXPECT_EQ(split(kAnn, 3), std::pair(VEV_OK, Names{"Ann", "Sales", "Acme"}));
    EXPECT_EQ(split(kSales, 3), std::pair(VEV_OK, Names{"Sales", "Acme"}));
    // A third part with room for two makes the name bad, yet the first two are still delivered.
    EXPECT_EQ(split(kAnn, 2), std::pair(VEV_DV_BAD_NAME, Names{"Ann", "Sales"}));
    EXPECT_EQ(split("Anna@Sales@Acme", 3).first, VEV_DV_NAME_CUT);
}

TEST(NameText, IsCheckedAndHashed)
{
    // Option 1 admits accented letters such as E9 but not D7, which is a multiplication sign in
    // Latin-1. The longest part accepted has 63 characters.
    const struct {
        std::string name;
        uint16_t option;
        uint16_t allowStar;
        bool valid;
    } cases[] = {
        {"Liam O'Connor@Sales (UK)@Acme", 0, 0, true},
        {"", 1, 0, false},
        {"a@b@c@d", 1, 0, false},
        {"a/b", 1, 0, false},
        {"*@b", 1, 0, false},
        {"*@b", 1, 1, true},
        {"\xE9", 0, 0, false},
        {"\xE9", 1, 0, true},
        {"\xD7", 1, 0, false},
        {std::string(63, 'a'), 1, 0, true},
        {std::string(64, 'a'), 1, 0, false},
    };
    for (const auto& [name, option, allowStar, valid] : cases)
        EXPECT_EQ(VevValidateDvName(option, name.c_str(), allowStar), valid ? VEV_OK : VEV_DV_BAD_NAME) << name;

    EXPECT_EQ(VevHashDvName("AB"), 257);
    // Eleven different shifts of a single bit add up to 1 + 2 + ... + 1024 = 2047, and the twelfth
    // letter adds the first bit again: 2048.
    EXPECT_EQ(VevHashDvName("AAAAAAAAAAAA"), 2048) << "every shift once, then the first again";
}

using Naming = DirectoryTest;

TEST_F(Naming, CompletionSaysWhichPartIsMissing)
{
    // Digits are the status that Complete returns instead of a name: 1013 for an unknown item,
    // 1012 for the group, 1011 for the organization and 1005 for a part of 64 characters.
    const std::pair<std::string, const char*> cases[] = {
        {"ANN", kAnn},           {"walter kim@support", "Walter Kim@Support@Acme"},
        {"Nobody", "1013"},      {"Ann@Nowhere", "1012"},
        {"Ann@Sales@X", "1011"}, {std::string(64, 'a'), "1005"},
    };
    for (const auto& [name, expected] : cases)
        EXPECT_EQ(Complete(name.c_str()), expected);

    // The group name is completed in place, so the buffer has to hold the full name and not just
    // the short one.
    char name[VEV_NAME_SIZE] = "support";
    EXPECT_EQ(VevFormatDvGroup(name), VEV_OK);
    EXPECT_STREQ(name, "Support@Acme");
}

TEST_F(Naming, ANameThatDoesNotFitIsCutAndItsSizeReported)
{
    // The full name takes 15 bytes with its terminator. No room leaves the buffer untouched, 1
    // byte takes only the terminator, 14 take 13 characters, and 15 take everything.
    for (const uint16_t capacity : {0, 1, 14, 15}) {
        // The name is written from the second byte on, so a write in front of the buffer would
        // destroy the "<".
        char buffer[17] = "<###############";
        uint16_t size = capacity;
        EXPECT_EQ(VevFormatSDvName(session, "ann", buffer + 1, &size), capacity < 15 ? VEV_DV_NAME_CUT : VEV_OK);
        EXPECT_EQ(size, 15);
        EXPECT_EQ(buffer, capacity ? "<" + std::string(kAnn, capacity - 1) : "<###############");
    }
}

using Listing = DirectoryTest;

TEST_F(Listing, DeliversEveryNameOnceHoweverTheDirectoryPages)
{
    lab.Command("directory.add-users", kSales, 31);
    ASSERT_EQ(VevAddSDvList(session, "Crowd", ""), VEV_OK);
    const auto users = [&] { return Collect(DirectoryListing::Names(session, "User*@Sales@Acme")); };
    const Names expected = users();
    ASSERT_EQ(expected.size(), 31u);
    // Counted before any further listing, since the log keeps growing. Four requests mean that the
    // listing had to be continued three times.
    EXPECT_EQ(lab.Requests(kListNames).size(), 4u);
    for (const std::string& user : expected)
        ASSERT_EQ(VevAddSDvMember(session, user.c_str(), "Crowd"), VEV_OK);

    EXPECT_EQ(Collect(DirectoryListing::Members(nullptr, "Crowd")), expected);
    // A page without names must not end the listing early, and a cursor on the last page must not
    // make names come twice.
    for (const char* habit : {"directory.empty-pages", "directory.end-with-cursor"}) {
        lab.Command(habit);
        EXPECT_EQ(users(), expected) << habit;
        EXPECT_EQ(Collect(DirectoryListing::Members(session, "Crowd")), expected) << habit;
    }
}

TEST_F(Listing, CoversEveryLevel)
{
    EXPECT_THAT(Collect(DirectoryListing::Names(session, "*", VEV_LEVEL_ORG)), ElementsAre("Acme", "Servers"));
    EXPECT_THAT(Collect(DirectoryListing::Names(session, "*@Servers", VEV_LEVEL_GROUP, VEV_CLASS_GROUP)),
                ElementsAre("S1@Servers", "S2@Servers"));

    const VEV_LIST_FILTER mail{0, 1, {VEV_SERVICE_MAIL}};
    EXPECT_THAT(Collect(DirectoryListing::Names(session, "*@*@*", VEV_LEVEL_ITEM, VEV_CLASS_SERVICE, mail)),
                ElementsAre("Mail@Sales@Acme", "Mail@Support@Acme"));
    // A text is sent as its length and its bytes, with a zero byte added only when the length is
    // odd: "*@*@*" is 0005, five bytes and 00.
    EXPECT_EQ(LastFields(kListNames), FromHex("0005 2A402A402A00 012C 0002 0000 0001 0004 0003"));
}

TEST_F(Listing, IsNotContinuedOnANewSession)
{
    // The first page arrives and the second request meets the lost session. The 15 names already
    // delivered stay with the caller, and the status tells that the list is incomplete.
    lab.DropSessionOnNext(kListNames, {.skip = 1});
    EXPECT_EQ(Collect(DirectoryListing::Names(session, "*@Sales@Acme"), VEV_DV_SESSION_LOST).size(), 15u);
}

TEST_F(Listing, FindsTheNicknamesOfAnAccentedNameInAnyCharacterSet)
{
    // The same name as kJose in the PC character set: 82 stands for E9 and DD for C1. The
    // session's option decides how the bytes are read.
    session->option = VEV_CHARSET_PC;
    EXPECT_THAT(Collect(DirectoryListing::Nicknames(session, "Jos\x82 \xDDlvarez@Sales@Acme", "*@*@Acme")),
                ElementsAre("Pepe@Sales@Acme"));
}

TEST_F(Listing, AServersGroupsComeOneByOne)
{
    for (int i = 0; i < 30; ++i)
        ASSERT_EQ(VevAddSDvGroup(session, ("G" + std::to_string(i) + "@Acme").c_str(), "S2", ""), VEV_OK);
    // Both calls keep their place in start and in the state, which must therefore outlive the
    // loop. The trailing pack carries the extra argument that only one of them takes.
    const auto count = [&](auto list, auto state, auto... value) {
        char name[VEV_NAME_SIZE];
        uint16_t start = 1;
        // A set, so a group delivered twice does not raise the count.
        std::set<std::string> groups;
        while (list(session, "S2", &start, state->Get(), name, sizeof name, value...) == VEV_OK)
            groups.insert(name);
        EXPECT_STREQ(name, "");
        return groups.size();
    };
    Fenced<VEV_SVR_GROUPS> firstPage;
    Fenced<VEV_SVR_ALL_GROUPS> allPages;
    EXPECT_EQ(count(VevListSDvSvrGroups, &firstPage), 25u);
    // The 30 new groups and the two that S2 had before; the simpler call above stops after 25.
    EXPECT_EQ(count(VevListSDvSvrAllGroups, &allPages, 0), 32u);
    // With this revision on S1 the longer call also ends at 25. It starts again at 1 with the
    // state used before, which must not bring back old names.
    lab.SetRevision("S1", 50000);
    EXPECT_EQ(count(VevListSDvSvrAllGroups, &allPages, 0), 25u);
}

using Objects = DirectoryTest;

TEST_F(Objects, AUserGetsANicknameAndJoinsAList)
{
    ASSERT_EQ(VevAddSDvUser(session, kBob, "first", "Bob Hale", "SET A=1\n"), VEV_OK);
    // A lookup and an addition for the user, the same pair for the profile, then a name completion
    // and the writing of an attribute. Only procedure numbers are kept, so 42 belongs to another
    // program than the rest.
    EXPECT_THAT(TakeProcedures(), ElementsAre(0, 3, 0, 3, 15, 42));
    ASSERT_EQ(VevAddSDvNickname(session, "Bobby@Sales@Acme", kBob), VEV_OK);
    ASSERT_EQ(VevAddSDvList(session, "Team@Sales@Acme", "The team"), VEV_OK);
    ASSERT_EQ(VevAddSDvMember(session, kBob, "Team@Sales@Acme"), VEV_OK);

    const auto isMember = [&](const char* name, const char* list) {
        // Neither yes nor no, so an answer that the call leaves unset is noticed.
        uint16_t answer = 9;
        EXPECT_EQ(VevTestSDvMembership(session, name, list, VEV_MEMBER_INDIRECT, &answer), VEV_OK);
        return answer;
    };
    EXPECT_EQ(Complete("Bobby"), kBob);
    EXPECT_THAT(Collect(DirectoryListing::Nicknames(session, kBob, "*")), ElementsAre("Bobby@Sales@Acme"));
    EXPECT_EQ(isMember(kBob, "Team"), 1);
    EXPECT_EQ(isMember(kJose, "Managers"), 1);
    EXPECT_EQ(VevDeleteSDvMember(session, kBob, "Team"), VEV_OK);
    EXPECT_EQ(isMember(kBob, "Team"), 0);

    EXPECT_EQ(VevDeleteSDvNickname(session, "Bobby"), VEV_OK);
    EXPECT_EQ(VevRenameSDvObj(session, VEV_CLASS_USER, kBob, "Robert@Support@Acme"), VEV_OK);
    EXPECT_EQ(Complete("Bob"), "1013");
    // The name exists but belongs to a user, so deleting it as a list must fail and leave it for
    // the next line.
    EXPECT_EQ(VevDeleteSDvList(session, "Robert@Support"), VEV_DV_NOT_FOUND);
    EXPECT_EQ(VevDeleteSDvUser(session, "Robert@Support"), VEV_OK);
}

TEST_F(Objects, NewRecordsHaveTheirStoredForm)
{
    // Every addition is refused, so the records can be examined as sent while nothing is stored.
    lab.FailNext(kAddRecord, VEV_DV_EXISTS, kAlways);
    VevAddSDvList(session, "aDMINlist@G", "\xE9");
    // The name keeps its capitals as given, and the Latin-1 letter E9 goes out as 82. 000B is the
    // length of "aDMINlist@G", 11, followed by a zero byte to make it even.
    EXPECT_EQ(LastFields(kAddRecord), FromHex("0003 0000 000B 61444D494E6C697374404700 0000 0003 0064 0001 8200"));
    VevAddSDvNickname(session, "N", "AB");
    EXPECT_EQ(LastFields(kAddRecord), FromHex("0004 0000 0001 4E00 0000 0004 0101 0002 4142"));

    VevAddSDvUser(session, "U", "pw", "d", "");
    lab::Bytes user = LastFields(kAddRecord);
    // The time differs from run to run, so its four bytes, which begin twelve before the end, are
    // overwritten with a fixed value.
    std::fill_n(user.end() - 12, 4, 0x77); // the time
    EXPECT_EQ(user, FromHex("0001 0000 0001 5500 0002 7077 0001 0000 0001 6400 0000" + std::string(96, 'F') +
                            "FF330000 00000000 0000 303030303030 FF00 0000 77777777 0000 303030303030"));
}

TEST_F(Objects, BadArgumentsSendNothing)
{
    const std::string tooLong(64, 'x');
    EXPECT_EQ(VevAddSDvUser(session, "a/b", "", "", ""), VEV_DV_BAD_NAME);
    EXPECT_EQ(VevAddSDvUser(session, kBob, "sixteen-letters!", "", ""), VEV_DV_BAD_NEW_PASSWORD);
    EXPECT_EQ(VevAddSDvUser(session, kBob, "", tooLong.c_str(), ""), VEV_DV_TEXT_TOO_LONG);
    EXPECT_EQ(VevAddSDvUser(session, kBob, "", "", std::string(4096, 'x').c_str()), VEV_DV_PROFILE_TOO_LONG);
    EXPECT_EQ(VevAddSDvNickname(session, tooLong.c_str(), kAnn), VEV_DV_BAD_NAME);
    EXPECT_EQ(VevAddSDvGroup(session, "G@Acme", "SixteenLetters16", ""), VEV_DV_GROUP_TOO_LONG);
    // A member's name that is too long has a status of its own, unlike the nickname above.
    EXPECT_EQ(VevAddSDvMember(session, kAnn, tooLong.c_str()), VEV_NAME_TOO_LONG);
    EXPECT_EQ(VevDeleteSDvUser(session, nullptr), VEV_DV_BAD_NAME);
    // Nothing in the log shows that each argument was refused before a request went out.
    EXPECT_THAT(TakeProcedures(), ElementsAre());
}

TEST_F(Objects, OnlyAdministratorsChangeWhatIsNotTheirOwn)
{
    // The administrator's session is ended with the change of user; otherwise the calls below
    // could go on under the old rights.
    ActAs(kAnn);
    EXPECT_EQ(VevAddSDvList(session, "Mine", ""), VEV_DV_ACCESS_DENIED);
    EXPECT_EQ(VevAddSDvMember(session, kAnn, "AdminList"), VEV_DV_ACCESS_DENIED);
    EXPECT_EQ(VevSetSPassword(session, "Admin", "mine", VEV_LOGIN_PASSWORD), VEV_DV_ACCESS_DENIED);
    EXPECT_EQ(VevSetSPassword(session, kAnn, "mine", VEV_LOGIN_PASSWORD), VEV_OK);
    EXPECT_EQ(VevSetSDvProfile(session, kAnn, "SET A=1"), VEV_OK);
}

TEST_F(Objects, ADescriptionChangesAlone)
{
    ASSERT_EQ(VevSetSDvDesc(session, "Docs", VEV_CLASS_SERVICE, "R\xE9sum\xE9s"), VEV_OK);
    char description[VEV_DESCRIPTION_SIZE];
    char server[VEV_SERVER_NAME_SIZE];
    uint16_t descriptionSize = sizeof description;
    uint16_t serverSize = sizeof server;
    uint16_t type = 0;
    // The server and the type are read back too, to show that writing the description left them
    // alone.
    ASSERT_EQ(VevGetSDvSvc(session, "Docs", description, &descriptionSize, server, &serverSize, &type), VEV_OK);
    EXPECT_STREQ(description, "R\xE9sum\xE9s");
    EXPECT_STREQ(server, "S1");
    EXPECT_EQ(type, 2);

    lab.ClearRequests();
    EXPECT_EQ(VevSetSDvDesc(session, kSales, VEV_CLASS_GROUP, "x"), VEV_DV_WRONG_CLASS);
    // A single read and no write: the class was refused before anything could change.
    EXPECT_THAT(TakeProcedures(), ElementsAre(0));
}

TEST_F(Objects, RecordsOfBytesAreCutToTheBufferAndOtherKindsRefused)
{
    constexpr uint16_t kType = 900;
    ASSERT_EQ(VevAddSDvAssocRecord(session, kType, kAnn, VEV_CLASS_USER, "old", 3), VEV_OK);
    ASSERT_EQ(VevSetSDvAssocRecord(session, kType, kAnn, VEV_CLASS_USER, "abcdefg", 7), VEV_OK);
    VEV_ASSOC_RECORD record;
    const Fenced<uint8_t> value(4);
    uint16_t size = 0;
    const auto read = [&] {
        // The size goes in as the room and comes back as the full length, 7 after the first read,
        // so it is set again each time.
        size = 4;
        return VevGetSDvAssocRecord(session, kType, kAnn, VEV_CLASS_USER, &record, nullptr, nullptr, value, &size);
    };
    EXPECT_EQ(read(), VEV_DV_VALUE_CUT);
    EXPECT_EQ(size, 7);
    EXPECT_EQ(std::string(record.bytes.data, record.bytes.data + 4), "abcd");

    lab.ReplaceNext(kReadRecord, "0002 0000 0000 0000");
    EXPECT_EQ(read(), VEV_OK);
    EXPECT_EQ(size, 0);
    // The same answer is given twice, once for this read and once for the group below: a value of
    // another kind must be refused by both.
    lab.ReplaceNext(kReadRecord, "0002 0000 0000 0003 0040 0004 41414141", {.times = 2});
    EXPECT_EQ(read(), VEV_BAD_MESSAGE);
    EXPECT_EQ(VevGetSDvGroup(session, kSales, nullptr, nullptr), VEV_BAD_MESSAGE);

    // Here the class comes before the record type, the other way round from the calls above.
    EXPECT_EQ(VevDeleteSDvAssocRecord(session, VEV_CLASS_USER, kType, kAnn), VEV_OK);
    EXPECT_EQ(read(), VEV_DV_NOT_FOUND);
}

class Groups : public DirectoryTest {
protected:
    std::vector<uint32_t> Holders(const char* group)
    {
        // Filled with 9 so that a place the call does not write differs from an empty one, which
        // is 0.
        std::vector<uint32_t> networks(3, 9);
        EXPECT_EQ(VevGetSDvGroupServers(session, group, 3, networks.data(), nullptr), VEV_OK);
        return networks;
    }

    // Initialized after the base class, so the lab is already there to be asked.
    const uint32_t s1 = wire::AddressOf(lab.PortOf("S1", 0)).network;
    const uint32_t s2 = wire::AddressOf(lab.PortOf("S2", 0)).network;
};

TEST_F(Groups, AreCreatedMovedAndDeleted)
{
    ASSERT_EQ(VevAddSDvGroup(session, "G@N", "S1", "ABCDEFGHIJKLMNOPQ"), VEV_OK);
    // The server's name is sent in full as S1@Servers, and the 17 letters of the description are
    // cut to 15 (000F), A to O.
    EXPECT_EQ(LastFields({15, 5}),
              FromHex("0003 47404E00 000A 53314053657276657273 000F 4142434445464748494A4B4C4D4E4F00 0000"));
    ASSERT_EQ(VevMoveSDvGroup(session, "G@N", "S2", 0), VEV_OK);
    EXPECT_THAT(Holders("G@N"), ElementsAre(s2, 0, 0));
    EXPECT_EQ(VevDeleteSDvGroup(session, "G@N"), VEV_OK);
    // G@N was the only group of its organization, so the second deletion no longer finds even the
    // organization.
    EXPECT_EQ(VevDeleteSDvGroup(session, "G@N"), VEV_DV_NO_SUCH_ORG);
}

TEST_F(Groups, EachShadowOperationGoesToItsServer)
{
    uint32_t value = 0;
    ASSERT_EQ(VevAdminSDvGroup(session, kSales, "S2", VEV_SHADOW_ADD, 2), VEV_OK);
    // The last argument, 2, is the shadow's place: S2 stands at index 2 and index 1 stays empty.
    // Promotion then makes the two servers change places.
    EXPECT_THAT(Holders(kSales), ElementsAre(s1, 0, s2));
    EXPECT_EQ(VevGetSDvShadowInfo(session, kSales, "S2", VEV_SHADOW_STATE, &value), VEV_OK);
    EXPECT_EQ(VevGetSDvShadowInfo(session, kSales, "S2", VEV_SHADOW_UPDATE_TIME, &value), VEV_OK);
    EXPECT_NE(value, 0u);
    ASSERT_EQ(VevAdminSDvGroup(session, kSales, "S2", VEV_SHADOW_PROMOTE, 2), VEV_OK);
    EXPECT_THAT(Holders(kSales), ElementsAre(s2, 0, s1));

    Names servers;
    for (const lab::Request& request : lab.Requests(kGroupOperation))
        servers.push_back(request.server);
    // Four calls make six requests, and their order shows when the work passes from S1 to S2.
    EXPECT_THAT(servers, ElementsAre("S1", "S1", "S1", "S2", "S2", "S2"));
    EXPECT_EQ(lab.Command("directory.sessions"), "1");
}

TEST_F(Groups, AndTheirObjectsAreNotTakenForOthersWhenTheAnswerIsLost)
{
    constexpr lab::Target kChangeGroup{15, 5};
    constexpr lab::Target kRename{15, 29};
    // The repeated request loses its answer as well, so success can only be told from the list
    // that now stands there.
    lab.DelayNext(kAddRecord, {.times = 2});
    EXPECT_EQ(VevAddSDvList(session, "L@Sales@Acme", ""), VEV_OK) << "neither answer came";

    // Here the names are taken by something other than what was asked for. The last rename is the
    // hardest case: kBob does not exist and kJose does, which looks just like a rename already
    // done.
    const std::pair<lab::Target, std::function<VEV_STATUS()>> refused[] = {
        {kChangeGroup, [&] { return VevAddSDvGroup(session, kSales, "S1", ""); }},
        {kAddRecord, [&] { return VevAddSDvUser(session, kAnn, "secret", "", ""); }},
        {kAddRecord, [&] { return VevAddSDvList(session, kAnn, ""); }},
        {kAddRecord, [&] { return VevAddSDvNickname(session, kAnn, kJose); }},
        {kRename, [&] { return VevRenameSDvObj(session, VEV_CLASS_USER, kAnn, kJose); }},
        {kRename, [&] { return VevRenameSDvObj(session, VEV_CLASS_USER, kBob, kJose); }},
    };
    for (const auto& [target, change] : refused) {
        lab.DelayNext(target);
        EXPECT_THAT(change(), testing::AnyOf(VEV_DV_EXISTS, VEV_DV_GROUP_EXISTS, VEV_DV_NOT_FOUND));
    }
}

TEST_F(Groups, ServersAreKnownWhenTheOwnOneIsOldOrDown)
{
    lab.SetRevision("S2", 50000);
    EXPECT_THAT(Holders("Support@Acme"), ElementsAre(s2, 0, 0));
    lab.SetServerUp("S2", false);
    uint32_t network = 0;
    uint32_t answering = 0;
    // With room for one entry a single variable is enough. S1 answers in place of S2, yet the
    // holder reported is still S2.
    EXPECT_EQ(VevGetSDvGroupServers(session, "Support@Acme", 1, &network, &answering), VEV_OK);
    EXPECT_EQ(network, s2);
    EXPECT_EQ(answering, s1);
}

using Example = DirectoryTest;

TEST_F(Example, ListsAGroupsUsers)
{
    // Runs the example as a program of its own, so the command interpreter must be able to find
    // list_users.
    FILE* output = _popen("list_users sales", "r");
    ASSERT_NE(output, nullptr);
    Names lines;
    // The line break stays in each line, which is why the expected text ends with one. A line of
    // 200 characters or more would be counted twice.
    for (char line[200]; std::fgets(line, sizeof line, output);)
        lines.push_back(line);
    // Closed only after the output is read to its end; the result is the program's exit status.
    EXPECT_EQ(_pclose(output), 0);
    EXPECT_EQ(lines.size(), Collect(DirectoryListing::Names(session, "*", VEV_LEVEL_ITEM, VEV_CLASS_USER)).size());
    EXPECT_THAT(lines, testing::Contains("Ann@Sales@Acme                   Ann Whitaker, sales director\n"));
}

} // namespace
} // namespace test

#include "automation/client/logged_in_driver.h"
#include "orvex/login.h"
#include "tests/automation/object_test.h"

namespace test {
namespace {

using UserObject = ObjectTest;

constexpr int16_t kMonday = 2;
const LoginLocation kOffice{"S1", 1, 0, "desk"}, kHome{"S1", 2, 1, ""}, kDepot{"S2", 1, 0, "dock"};

std::vector<LoginLocation> LocationsOf(auto&& object)
{
    std::vector<LoginLocation> places;
    object.PositionLocRestrictionAtStart();
    while (const auto place = object.ReadNextLocRestriction())
        places.push_back(*place);
    return places;
}

TEST_F(UserObject, AdministratorLogsInAndCreatesAUser)
{
    lab.LogOut();
    CLoggedInDriver workstation;
    EXPECT_EQ(User(kAnn).ErrorString(), "User is not currently logged in.");
    EXPECT_FALSE(workstation.Logout());
    EXPECT_EQ(workstation.ObjectErrorCode(), VEV_NOBODY_TO_LOG_OUT);
    EXPECT_FALSE(workstation.Login(lab::kAdministrator, "guess"));
    ASSERT_TRUE(workstation.Login(lab::kAdministrator, lab.Command("directory.password", lab::kAdministrator)));
    EXPECT_EQ(workstation.UserName(), lab::kAdministrator);
    EXPECT_EQ(workstation.Location(), "USA");
    EXPECT_TRUE(workstation.ValidateLogin()) << workstation.ErrorString();
    EXPECT_FALSE(workstation.Login(kAnn, "any"));
    EXPECT_EQ(workstation.ObjectErrorCode(), VEV_ALREADY_LOGGED_IN);
    {
        auto bob = User(kBob);
        EXPECT_EQ(bob.ObjectErrorCode(), VEV_DV_NOT_FOUND);
        EXPECT_FALSE(bob.CommitChanges());
        ASSERT_TRUE(bob.New("pw1") && bob.CommitChanges());
        EXPECT_TRUE(bob.ObjectExists());

        auto again = User("bob@sales@acme");
        EXPECT_EQ(again.UserName(), kBob);
        EXPECT_EQ(again.LastLogin(), "Never Logged In");
        EXPECT_FALSE(again.New("pw2"));
        EXPECT_TRUE(again.VerifyPassword("pw1"));
        EXPECT_TRUE(again.ChangePassword("ignored", "pw2"));
        EXPECT_FALSE(again.VerifyPassword("pw1"));
        EXPECT_FALSE(again.GetIsAnOwner() || again.UserIsLoggedIn());

        auto self = User(lab::kAdministrator);
        EXPECT_TRUE(self.GetIsAnOwner() && self.UserIsLoggedIn());
        EXPECT_THAT(self.LastLogin(), testing::HasSubstr(":"));
    }
    EXPECT_TRUE(workstation.Logout());
    EXPECT_EQ(workstation.UserName(), "");
}

TEST_F(UserObject, CommitThatFailsAnywhereIsCompletedByTheNext)
{
    const auto change = [] {
        auto bob = User(kBob);
        bob.New("pw1");
        bob.SetDescription("Buyer");
        bob.SetExpirationDate("12/31/2086");
        bob.SetTypeOfSecurity(kUserSecurity);
        bob.SetMaximumSessions(3);
        bob.SetLoginTimes(kMonday, "08:00-17:00");
        bob.AddLocRestriction(4, kOffice);
        return bob;
    };
    FailEachRequestOfCommit(change, [] {
        auto bob = User(kBob);
        EXPECT_EQ(std::tuple(bob.Description(), bob.ExpirationDate(), bob.TypeOfSecurity(), bob.MaximumSessions(),
                             bob.LoginTimes(kMonday)),
                  std::tuple("Buyer", "12/31/2086", kUserSecurity, 3, "08:00-17:00"));
        EXPECT_THAT(LocationsOf(bob), ElementsAre(kOffice));
        int16_t position = 0;
        EXPECT_EQ(bob.ReadProfileData(position, 10), "");
    });
}

TEST_F(UserObject, CommitLeavesWhatSomebodyElseHasChangedMeanwhile)
{
    const auto change = [] {
        auto mine = User(kAnn);
        mine.SetTypeOfSecurity(kUserSecurity);
        mine.SetPasswordLife(12);
        mine.SetLoginTimes(kMonday, "08:00-17:00");
        EXPECT_TRUE(mine.CommitChanges());

        auto theirs = User(kAnn);
        theirs.SetLoginDisabled(true);
        theirs.SetMustChangePassword(true);
        theirs.SetPasswordLife(4);
        theirs.SetCanChangeProfile(false);
        theirs.SetLoginTimes(kMonday, "00:00-00:00");
        theirs.AddLocRestriction(0, kOffice);
        EXPECT_TRUE(theirs.CommitChanges());

        mine.SetTypeOfSecurity(kUserSecurity);
        mine.SetExpirationDate("12/31/2086");
        mine.SetMaximumSessions(3);
        // What came with the rule is taken back.
        mine.SetForcePasswordChange(!mine.ForcePasswordChange());
        mine.SetMustChangePassword(false);
        return mine;
    };
    FailEachRequestOfCommit(change, [] {
        const auto ann = User(kAnn);
        EXPECT_EQ(std::pair(ann.ExpirationDate(), ann.MaximumSessions()),
                  std::pair(std::string("12/31/2086"), int16_t{3}));
        EXPECT_EQ(std::tuple(ann.LoginDisabled(), ann.MustChangePassword(), ann.PasswordLife(), ann.CanChangeProfile(),
                             ann.LoginTimes(kMonday), ann.CurrentLoginLocations()),
                  std::tuple(true, true, 4, false, "00:00-00:00", 1));
    });
}

TEST_F(UserObject, AChangeWhoseAnswerWasLostCanBeTakenBack)
{
    constexpr lab::Target kReplaceRecord{15, 1};
    auto ann = User(kAnn);
    ann.SetTypeOfSecurity(kUserSecurity);
    ASSERT_TRUE(ann.CommitChanges());
    const int16_t sessions = ann.MaximumSessions();
    // The first record is the account, the second the security.
    for (const uint32_t answered : {0, 1}) {
        ann.SetLoginDisabled(true);
        ann.SetMaximumSessions(sessions + 1);
        lab.DelayNext(kReplaceRecord, {.skip = answered, .times = UINT32_MAX});
        EXPECT_FALSE(ann.CommitChanges());
        lab.ClearFaults();
        ann.SetLoginDisabled(false);
        ann.SetMaximumSessions(sessions);
        EXPECT_TRUE(ann.CommitChanges());
        const auto stored = User(kAnn);
        EXPECT_EQ(std::pair(stored.LoginDisabled(), stored.MaximumSessions()), std::pair(false, sessions));
    }
}

TEST_F(UserObject, LeavesWhoeverHasTheNameAsANickname)
{
    constexpr char kNoah[] = "Noah Fischer@Sales@Acme";
    const AttributeKey key{.vendor = 1, .number = 1};
    int16_t position = 0;
    int32_t offset = 0;
    const std::function<bool(CDirvaleUserDriver&)> writes[] = {
        [](auto& noah) { return noah.CommitChanges(); },
        [](auto& noah) { return noah.ChangePassword("", "new"); },
        [&](auto& noah) { return noah.WriteProfileData(position, "SET A=1\r\n"); },
        [&](auto& noah) { return noah.WriteAttributeData(key, "x", 1, VEV_ATTR_BINARY); },
        [&](auto& noah) { return noah.WriteByteAttributeData(key, "00", VEV_ATTR_BINARY); },
        [&](auto& noah) { return noah.WriteIntegerAttributeArray({.vendor = 9, .number = 9}, offset, 1); },
        [&](auto& noah) { return noah.DeleteAttribute(key); },
        [](auto& noah) { return noah.ForceLogout(); },
        [&](auto& noah) { return noah.Rename(kNoah, kBob); },
        [](auto& noah) { return noah.Erase(); },
    };
    auto noah = User(kNoah);
    noah.SetLoginDisabled(true);
    GiveNameAway(User(kNoah), kNoah, kOlivia);
    for (size_t write = 0; write < std::size(writes); ++write) {
        EXPECT_FALSE(writes[write](noah)) << write;
        EXPECT_EQ(noah.ObjectErrorCode(), VEV_DV_NOT_FOUND) << write;
    }
}

TEST_F(UserObject, RepeatedCommitDoesNotAdoptSomebodyElsesUser)
{
    // After a refusal not even the same password makes it ours.
    constexpr std::pair<uint16_t, const char*> kCases[] = {{VEV_DV_UNAVAILABLE, "theirs"},
                                                           {VEV_DV_ACCESS_DENIED, "mine"}};
    for (const auto& [failure, password] : kCases) {
        lab.Reset();
        lab.LogIn();
        auto mine = User(kBob), theirs = User(kBob);
        lab.FailNext(kAddRecord, failure);
        EXPECT_FALSE(mine.New("mine") && mine.CommitChanges());
        ASSERT_TRUE(theirs.New(password) && theirs.CommitChanges());
        EXPECT_FALSE(mine.CommitChanges());
        EXPECT_EQ(mine.ObjectErrorCode(), VEV_DV_EXISTS);
    }
}

TEST_F(UserObject, RepeatedCommitLeavesTheUserWhoHasTheNameAsANickname)
{
    constexpr char kRobert[] = "Robert@Sales@Acme";
    auto mine = User(kBob), theirs = User(kRobert);
    lab.IgnoreNext(kAddRecord, kAlways);
    EXPECT_FALSE(mine.New("welcome") && mine.CommitChanges());
    lab.ClearFaults();
    ASSERT_TRUE(theirs.New("welcome") && theirs.CommitChanges());
    AddNickname(kBob, kRobert);
    EXPECT_FALSE(mine.CommitChanges());
    EXPECT_EQ(mine.ObjectErrorCode(), VEV_DV_EXISTS);
}

TEST_F(UserObject, BindingTellsWhatIsWrongWithAName)
{
    const std::tuple<std::string, int32_t, bool> cases[] = {
        {"Director@Sales@Acme", VEV_OK, true},
        {"Jose Alvarez@Sales@Acme", VEV_OK, true},
        {"Export@Sales@Acme", VEV_DV_NOT_FOUND, true},
        {"Ann@Nowhere@Acme", VEV_DV_NOT_FOUND, false},
        {"Ann@Sales@Nowhere", VEV_DV_NOT_FOUND, false},
        {"", VEV_DV_BAD_NAME, false},
        {"a@b@c@d", VEV_DV_BAD_NAME, false},
        {std::string(32, 'x') + "@Sales@Acme", VEV_DV_ITEM_TOO_LONG, false},
        {"Ann@" + std::string(16, 'x') + "@Acme", VEV_DV_GROUP_TOO_LONG, false},
        {"Ann@Sales@" + std::string(500, 'x'), VEV_DV_ORG_TOO_LONG, false},
    };
    for (const uint32_t revision : {85600, 55000}) {
        lab.SetRevision("S1", revision);
        for (const auto& [name, status, exists] : cases) {
            auto user = User(name);
            EXPECT_EQ(std::pair(user.ObjectErrorCode(), user.ObjectExists()), std::pair(status, exists))
                << name << " at " << revision;
        }
        EXPECT_EQ(User("Director@Sales@Acme").UserName(), kAnn);
        EXPECT_EQ(std::tuple(User("Sales@Acme").ObjectErrorCode(), List("Sales@Acme").ObjectErrorCode(),
                             Nickname("Sales@Acme").ObjectErrorCode()),
                  std::tuple(VEV_DV_NOT_FOUND, VEV_DV_EXISTS, VEV_DV_BAD_NAME))
            << "a group's name, at " << revision;
    }

    lab.FailNext(kCompleteName, VEV_DV_UNAVAILABLE);
    EXPECT_EQ(User(kAnn).ObjectErrorCode(), VEV_DV_UNAVAILABLE);
}

TEST_F(UserObject, RefusedValuesLeaveTheOldOnes)
{
    auto ann = User(kAnn);
    ann.SetMaximumSessions(9);
    ann.SetLoginTimes(kMonday, "8 AM - 12:00,1 PM-17:30,22:0-0:30");
    ann.SetExpirationDate("1/2/86");

    const std::pair<std::function<void()>, int32_t> cases[] = {
        {[&] { ann.SetMaximumSessions(256); }, kOutOfRange},
        {[&] { ann.SetClientMask(16); }, kOutOfRange},
        {[&] { ann.SetMinimumPasswordLength(-1); }, kOutOfRange},
        {[&] { ann.SetPasswordLife(53); }, kOutOfRange},
        {[&] { ann.SetDefaultLogin(std::string(36, '0')); }, kOutOfRange},
        {[&] { ann.SetLoginTimes(kMonday, "17:00-08:00"); }, VEV_DV_BAD_LOGIN_TIMES},
        {[&] { ann.SetLoginTimes(kMonday, "08:00"); }, VEV_DV_BAD_LOGIN_TIMES},
        {[&] { ann.SetLoginTimes(kMonday, "1/2/2000-1/3/2000"); }, VEV_DV_BAD_LOGIN_TIMES},
        {[&] { ann.LoginTimes(0); }, VEV_DV_BAD_LOGIN_TIMES},
        {[&] { ann.SetLoginTimes(8, ""); }, VEV_DV_BAD_LOGIN_TIMES},
        {[&] { ann.AddLocRestriction(10, kOffice); }, kOutOfRange},
        {[&] {
             ann.AddLocRestriction(0, {"S1", 1, 0, std::string(16, 'n')});
         },
         VEV_DV_BAD_LOGIN_LOCATION},
        {[&] { ann.SetDescription(std::string(64, 'd')); }, VEV_DV_TEXT_TOO_LONG},
        {[&] { ann.SetExpirationDate("1/1/2087"); }, kReadOnly},
        {[&] { ann.SetExpirationDate("10:00"); }, kReadOnly},
        {[&] { ann.SetExpirationDate("soon"); }, kReadOnly},
        {[&] { ann.SetIsAnAdministrator(false); }, VEV_DV_ACCESS_DENIED},
    };
    for (const auto& [write, status] : cases) {
        write();
        EXPECT_EQ(ann.ObjectErrorCode(), status);
        EXPECT_NE(ann.ErrorString(), "");
    }
    EXPECT_EQ(std::tuple(ann.MaximumSessions(), ann.LoginTimes(kMonday), ann.ExpirationDate()),
              std::tuple(9, "08:00-12:00,13:00-17:30,22:00-00:30", "1/2/2086"));
    EXPECT_THAT(LocationsOf(ann), IsEmpty());
    EXPECT_TRUE(ann.ValidateExpirationDate("1/1/2080"));
    EXPECT_FALSE(ann.ValidateExpirationDate("1/1/2001"));
}

TEST_F(UserObject, SecurityFollowsTheGroupUntilTheUserHasTheirOwn)
{
    auto sales = Container("Sales@Acme");
    sales.SetTypeOfSecurity(kGroupSecurity);
    sales.SetPasswordLife(12);
    ASSERT_TRUE(sales.CommitChanges());

    auto ann = User(kAnn);
    EXPECT_EQ(std::pair(ann.TypeOfSecurity(), ann.PasswordLife()), std::pair(int32_t{kGroupSecurity}, int16_t{12}));
    ann.SetTypeOfSecurity(kUserSecurity);
    ann.SetLoginTimes(kMonday, "09:00-10:00");
    for (const LoginLocation& place : {kOffice, kHome, kDepot})
        ann.AddLocRestriction(9, place);
    ASSERT_TRUE(ann.CommitChanges() && ann.Renew());
    ASSERT_TRUE(ann.DeleteLocRestriction(kOffice) && ann.CommitChanges() && ann.Renew());
    EXPECT_THAT(LocationsOf(ann), ElementsAre(kHome, kDepot));
    ann.PositionLocRestrictionAtEnd();
    EXPECT_EQ(ann.ReadPreviousLocRestriction(), kDepot);

    // Nothing of hers comes along to the next user, nor back to her once she has followed the group.
    ann.SetUserName(kOlivia);
    EXPECT_THAT(LocationsOf(ann), IsEmpty());
    for (const SecurityLevel level : {kGroupSecurity, kUserSecurity}) {
        ann.SetUserName(kAnn);
        ann.SetTypeOfSecurity(level);
        ASSERT_TRUE(ann.CommitChanges() && ann.Renew());
        EXPECT_EQ(std::tuple(ann.TypeOfSecurity(), ann.LoginTimes(kMonday), ann.CurrentLoginLocations()),
                  std::tuple(level, "", 0));
    }
}

TEST_F(UserObject, WhatCouldNotBeReadIsNeverWritten)
{
    constexpr char kDisabled[] = "Peter Novak@Sales@Acme";
    auto peter = User(kDisabled);
    peter.SetTypeOfSecurity(kUserSecurity);
    peter.SetMaximumSessions(2);
    ASSERT_TRUE(peter.CommitChanges());
    const auto carryOn = [&](CDirvaleUserDriver& halfRead) {
        halfRead.SetHasExpirationDate(true);
        halfRead.SetTypeOfSecurity(kUserSecurity);
        halfRead.SetPasswordLife(7);
        halfRead.CommitChanges();
        ASSERT_TRUE(peter.Renew());
        ASSERT_EQ(std::tuple(peter.LoginDisabled(), peter.TypeOfSecurity(), peter.MaximumSessions()),
                  std::tuple(true, kUserSecurity, 2));
    };
    FailEachRequestOfBinding([&] { return User(kDisabled); }, carryOn);
}

TEST_F(UserObject, OrdinaryUserMayLookButNotChange)
{
    lab.LogIn(kAnn);
    auto ann = User(kAnn);
    EXPECT_FALSE(ann.IsAnAdministrator());
    EXPECT_TRUE(ann.CommitChanges());
    ann.SetMaximumSessions(1);
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_DV_ACCESS_DENIED);
    ann.SetDescription("Queen");
    EXPECT_FALSE(ann.CommitChanges());
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_DV_ACCESS_DENIED);
}

TEST_F(UserObject, TheNextUserGetsNoRightsFromAnEarlierObject)
{
    auto ann = User(kAnn);
    lab.LogOut();
    EXPECT_FALSE(ann.ChangePassword("", "stolen"));
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_NOT_LOGGED_IN);
    lab.LogIn(kOlivia);
    lab.FailNext(kTestMembership, VEV_DV_UNAVAILABLE);
    EXPECT_FALSE(ann.ChangePassword("", "stolen"));
    EXPECT_FALSE(ann.ChangePassword("", "stolen"));
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_DV_WRONG_PASSWORD);
    EXPECT_FALSE(ann.ChangePassword(lab.Command("directory.password", kAnn), "stolen"));
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_DV_ACCESS_DENIED);
}

TEST_F(UserObject, OwnPasswordIsChangedOnlyByWhoKnowsIt)
{
    const std::string password = lab.Command("directory.password", kAnn);
    auto ann = User(kAnn);
    ASSERT_TRUE(ann.ChangePassword("any", "k\xF6nig") && ann.ChangePassword("any", password)) << ann.ErrorString();
    lab.FailNext(kTestMembership, VEV_DV_UNAVAILABLE);
    EXPECT_FALSE(ann.ChangePassword("any", "new"));
    EXPECT_TRUE(ann.IsAnAdministrator());

    // The object was bound by an administrator.
    lab.LogIn(kAnn);
    EXPECT_FALSE(ann.ChangePassword("any", "guessed"));
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_DV_WRONG_PASSWORD);
    EXPECT_EQ(lab.Command("directory.password", kAnn), password);
    // A change that nobody hears of is found at the next try.
    lab.DelayNext(kSetPassword, kAlways);
    lab.IgnoreNext(kVerifyPassword, {.skip = 1, .times = UINT32_MAX});
    EXPECT_FALSE(ann.ChangePassword(password, "k\xF6nig"));
    lab.ClearFaults();
    EXPECT_TRUE(ann.ChangePassword(password, "k\xF6nig") && ann.ChangePassword("k\xF6nig", "new")) << ann.ErrorString();

    // Only the answers are lost, and then the whole request.
    lab.DelayNext(kSetPassword, kAlways);
    EXPECT_TRUE(ann.ChangePassword("new", "newer")) << ann.ErrorString();
    lab.ClearFaults();
    lab.IgnoreNext(kSetPassword, kAlways);
    EXPECT_FALSE(ann.ChangePassword("newer", "newest"));
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_TIMED_OUT);
    EXPECT_EQ(lab.Command("directory.password", kAnn), "newer");
}

TEST_F(UserObject, ForcedPasswordChangeAndLogoutReachTheDirectory)
{
    auto ann = User(kAnn);
    ann.SetTypeOfSecurity(kUserSecurity);
    ann.SetForcePasswordChange(true);
    ann.SetDefaultLogin("00:00-23:59");
    ASSERT_TRUE(ann.CommitChanges() && ann.Renew());
    EXPECT_EQ(std::tuple(ann.ForcePasswordChange(), ann.MustChangePassword(), ann.DefaultLogin()),
              std::tuple(true, true, "00:00-23:59"));
    EXPECT_TRUE(ann.ValidateDvName(kBob));
    EXPECT_FALSE(ann.ValidateDvName("B*@Sales@Acme"));

    auto self = User(lab::kAdministrator);
    ASSERT_TRUE(self.UserIsLoggedIn());
    EXPECT_TRUE(self.ForceLogout()) << self.ObjectErrorCode();
    EXPECT_FALSE(self.UserIsLoggedIn());
}

TEST_F(UserObject, ProfileTravelsInPieces)
{
    auto ann = User(kAnn);
    int16_t position = 0;
    ASSERT_TRUE(ann.WriteProfileData(position, "SET A=1\r\n") && ann.WriteProfileData(position, "SETMAIL Box@G@O\r\n"));
    EXPECT_EQ(position, 24);
    EXPECT_FALSE(ann.WriteProfileData(position, std::string(4080, 'x')));
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_DV_PROFILE_TOO_LONG);

    Names pieces;
    position = 0;
    do
        pieces.push_back(ann.ReadProfileData(position, 10).value());
    while (position != 0);
    EXPECT_THAT(pieces, ElementsAre("SET A=1\r\nS", "ETMAIL Box", "@G@O\r\n"));
    EXPECT_FALSE(ann.ReadProfileData(position, 0));
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_DV_BAD_ARGUMENT);
    int16_t length = 10;
    const appfw::CDispatchDriver& plain = ann;
    EXPECT_FALSE(plain.Call<bool>(IDirvaleUser.IdOf("WriteProfileData"), &length, &position, ""));
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_DV_BAD_ARGUMENT);

    EXPECT_EQ(ann.GetProfileEntry("SETMAIL", false, 0, 0).value_or(ProfileEntry()).value, "Box@G@O");
    EXPECT_FALSE(ann.GetProfileEntry("NOSUCH", false, 0, 0));

    // Longer than a profile can be, with the line ends of another program.
    std::string tooLong;
    while (tooLong.size() <= VEV_PROFILE_SIZE)
        tooLong += "SET A=1\r\n";
    ASSERT_TRUE(ann.WriteAttributeData({.vendor = 1, .number = 1}, tooLong, tooLong.size() + 1, VEV_ATTR_BINARY));
    EXPECT_FALSE(ann.ReadProfileData(position = 0, VEV_PROFILE_SIZE));
    EXPECT_EQ(ann.ObjectErrorCode(), VEV_DV_PROFILE_TOO_LONG);
}

TEST_F(UserObject, AMissingProfileIsAnEmptyOne)
{
    for (const auto& [name, revision] : {std::pair("Cy@Sales@Acme", 70050), {"Di@Sales@Acme", 50000}}) {
        lab.SetRevision("S1", revision);
        auto user = User(name);
        ASSERT_TRUE(user.New("pw") && user.CommitChanges() && user.Renew()) << user.ErrorString();
        user.DeleteAttribute({.vendor = 1, .number = 1});
        ASSERT_EQ(VevDeleteDvAssocRecord(VEV_CLASS_USER, VEV_RECORD_PROFILE, name), VEV_OK);
        int16_t position = 0;
        EXPECT_EQ(user.ReadProfileData(position, 100), "") << user.ErrorString();
        EXPECT_TRUE(user.WriteProfileData(position, "SET A=1\r\n")) << user.ErrorString();
        EXPECT_EQ(user.ReadProfileData(position = 0, 100), "SET A=1\r\n");
    }
    int16_t position = 0;
    EXPECT_FALSE(User("Nobody@Sales@Acme").ReadProfileData(position, 100));
}

TEST_F(UserObject, RenameLeavesItsStory)
{
    auto user = User(kAnn);
    EXPECT_EQ(user.GetRenameStatus(), "");
    ASSERT_TRUE(user.Rename(kAnn, kBob));
    user.SetUserName(kBob);
    EXPECT_THAT(user.GetRenameStatus(),
                testing::StartsWith("Bob@Sales@Acme is renamed successfully from Ann@Sales@Acme on "));
}

TEST_F(UserObject, EraseTakesOnlyTheUsersOwnNicknames)
{
    // "Qnn" has the hash of "Ann".
    auto other = User("Qnn@Sales@Acme");
    ASSERT_TRUE(other.New("pw") && other.CommitChanges());
    AddNickname("Q@Sales@Acme", "Qnn@Sales@Acme");
    AddNickname("Team@Sales@Acme", "Export@Sales@Acme");
    EXPECT_FALSE(User("Export@Sales@Acme").Erase());
    EXPECT_TRUE(Nickname("Team@Sales@Acme").ObjectExists());

    auto ann = User(kAnn);
    lab.FailNext(kDeleteRecord, VEV_DV_UNAVAILABLE, {.skip = 1});
    EXPECT_FALSE(ann.Erase());
    EXPECT_EQ(std::pair(ann.ObjectErrorCode(), ann.ObjectExists()), std::pair(int32_t{VEV_DV_UNAVAILABLE}, true));
    EXPECT_TRUE(ann.Erase());
    EXPECT_EQ(ann.UserName(), "");
    EXPECT_FALSE(Nickname("Director@Sales@Acme").ObjectExists());
    EXPECT_TRUE(Nickname("Q@Sales@Acme").ObjectExists());
}

TEST_F(UserObject, LinksOfAServerEndWithFalse)
{
    auto ann = User(kAnn);
    const auto linksOf = [&](const char* server) {
        Names links;
        for (bool more = true; more;) {
            ServerLink link;
            more = ann.GetLANInfo(server, link);
            links.push_back(base::Format("%d/%d %s", link.slot, link.line, link.kind.c_str()));
        }
        EXPECT_EQ(ann.ObjectErrorCode(), VEV_OK);
        return links;
    };
    const Names links = linksOf("S1");
    EXPECT_THAT(links.front(), testing::HasSubstr("Ethernet"));
    EXPECT_EQ(links.back(), "4/1 PC Dial-in");
    EXPECT_EQ(linksOf("S1"), links);
    EXPECT_EQ(linksOf("S2").back(), "2/0 Token Ring") << "it has no serial lines";

    // The older agent's entries are shorter.
    constexpr uint16_t kCurrentAgentPort = 25;
    lab.ClosePort("S1", kCurrentAgentPort);
    EXPECT_EQ(linksOf("S1"), links);

    ServerLink link;
    EXPECT_FALSE(ann.GetLANInfo("Nowhere", link));
    EXPECT_NE(ann.ObjectErrorCode(), VEV_OK);
}

} // namespace
} // namespace test

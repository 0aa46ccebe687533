/*
 * Checks lists and nicknames through their drivers. New() and the setters prepare an object and
 * CommitChanges() stores it, whereas adding and deleting members takes effect at once and needs a
 * list that is already stored. The nickname tests follow chains from name to name up to the real
 * object, list the nicknames of an object, and erase chains and rings. As with the other objects,
 * requests are made to fail one by one, and the results are read through newly bound drivers.
 */
#include "tests/automation/object_test.h"

namespace test {
namespace {

using ListObject = ObjectTest;
using NicknameObject = ObjectTest;

constexpr char kTeam[] = "Team@Sales@Acme";
const AttributeKey kListFlags{.vendor = 0, .number = 204};

TEST_F(ListObject, CommitThatFailsAnywhereIsCompletedByTheNext)
{
    // Whether remote names are allowed is not set here, so the check below expects its default,
    // true, beside the three values that were set.
    const auto change = [] {
        auto team = List(kTeam);
        team.New();
        team.SetDescription("The team");
        team.SetListContact(kAnn);
        team.SetListIsOpen(false);
        return team;
    };
    FailEachRequestOfCommit(change, [] {
        auto team = List(kTeam);
        EXPECT_EQ(std::tuple(team.Description(), team.ListContact(), team.ListIsOpen(), team.AllowRemNames()),
                  std::tuple("The team", kAnn, false, true));
        EXPECT_EQ(team.ReadIntegerAttribute(kListFlags), 0x4BC);
    });
}

TEST_F(ListObject, LeavesWhicheverListHasTheNameAsANickname)
{
    constexpr char kManagers[] = "Managers@Sales@Acme", kExport[] = "Export@Sales@Acme";
    const std::function<bool(CDirvaleListDriver&)> writes[] = {
        [](auto& managers) { return managers.CommitChanges(); },
        [](auto& managers) { return managers.AddMember(kAnn); },
        [](auto& managers) { return managers.DeleteMember("Henrik Lund@Sales@Acme"); },
        [&](auto& managers) { return managers.Rename(kManagers, kTeam); },
        [](auto& managers) { return managers.Erase(); },
    };
    auto managers = List(kManagers);
    // Inverting the stored value makes sure that the first write, the commit, really has a change
    // to send.
    managers.SetListIsOpen(!managers.ListIsOpen());
    // Another driver erases the list and turns its name into a nickname of the Export list.
    // `managers` does not learn of it, and a write that followed the nickname would change or
    // erase the wrong list.
    GiveNameAway(List(kManagers), kManagers, kExport);
    for (size_t write = 0; write < std::size(writes); ++write) {
        EXPECT_FALSE(writes[write](managers)) << write;
        EXPECT_EQ(managers.ObjectErrorCode(), VEV_DV_NOT_FOUND) << write;
    }
}

TEST_F(ListObject, WhatCouldNotBeReadIsNeverWritten)
{
    auto team = List(kTeam);
    team.New();
    team.SetListContact(kAnn);
    team.SetListIsOpen(false);
    ASSERT_TRUE(team.CommitChanges());

    const auto carryOn = [&](CDirvaleListDriver& halfRead) {
        // Even a commit without changes can write, since it stores defaults that the list lacks.
        // What could not be read must therefore not pass for something that is absent, or the
        // contact and the closed state would be overwritten.
        halfRead.CommitChanges();
        ASSERT_TRUE(team.Renew());
        ASSERT_EQ(std::tuple(team.ListContact(), team.ListIsOpen()), std::tuple(kAnn, false));
    };
    FailEachRequestOfBinding([] { return List(kTeam); }, carryOn);
}

TEST_F(ListObject, DefaultsAreStoredQuietly)
{
    // Without this attribute, the next commits have a default to store.
    ASSERT_TRUE(List("Managers@Sales@Acme").DeleteAttribute(kListFlags));
    lab.LogIn(kAnn);
    auto managers = List("Managers@Sales@Acme");
    // Ann may not write to this list. Failing to store a default is not reported, because she
    // asked for no change; the setter below is a change of her own and has to report the refusal.
    EXPECT_TRUE(managers.CommitChanges());
    managers.SetListIsOpen(false);
    EXPECT_EQ(managers.ObjectErrorCode(), VEV_DV_ACCESS_DENIED);
    // The name belongs to a user, so a list cannot be bound to it, and the error says that the
    // name is taken, not that it is free.
    EXPECT_EQ(List(kAnn).ObjectErrorCode(), VEV_DV_EXISTS);

    lab.LogIn();
    EXPECT_TRUE(List("Managers@Sales@Acme").CommitChanges());
    EXPECT_EQ(List("Managers@Sales@Acme").ReadIntegerAttribute(kListFlags), 0x6BC);
}

TEST_F(ListObject, MembersComeByTypeAndToTheEndOfTheLastPage)
{
    auto team = List(kTeam);
    // The list is not stored yet, so it cannot take members. After the commit, Renew() has the
    // driver read the stored list before members are added.
    EXPECT_FALSE(team.AddMember(kAnn));
    ASSERT_TRUE(team.New() && team.CommitChanges() && team.Renew());
    auto sales = Container("Sales@Acme");
    sales.SetReadMemberType(kUser);
    const Names users = MembersOf(sales);
    ASSERT_GE(users.size(), 17u);
    for (const std::string& user : users)
        ASSERT_TRUE(team.AddMember(user));
    for (const char* other : {"Export@Sales@Acme", "*@Support@Acme", "Pepe@Sales@Acme"})
        ASSERT_TRUE(team.AddMember(other)) << other;

    team.SetReadMemberType(kUser);
    EXPECT_THAT(MembersOf(team), testing::IsSupersetOf(users));
    // The types form a mask, so lists and templates come in one reading. The match is exact:
    // neither the users nor Pepe may appear in it.
    team.SetReadMemberType(kList | kTemplate);
    EXPECT_THAT(MembersOf(team), UnorderedElementsAre("Export@Sales@Acme", "*@Support@Acme"));

    // Sam is a member only through the pattern "*@Support@Acme". The second argument decides
    // whether such indirect membership counts.
    EXPECT_TRUE(team.IsAMember("Sam Delgado@Support@Acme", true));
    EXPECT_FALSE(team.IsAMember("Sam Delgado@Support@Acme", false));
    EXPECT_TRUE(team.DeleteMember(kAnn));
    EXPECT_FALSE(team.IsAMember(kAnn, false));
}

TEST_F(ListObject, OnlyAListHasMembers)
{
    for (const char* name : {"Sales@Acme", kAnn, kTeam}) {
        auto other = List(name);
        // The operation is the argument and so has finished when the lambda reads the error code.
        // The && below keeps the operations in order, which matters because they all share the one
        // error code of `other`.
        const auto isRefused = [&](bool answer) { return !answer && other.ObjectErrorCode() == VEV_DV_NOT_FOUND; };
        EXPECT_TRUE(isRefused(other.AddMember(kAnn)) && isRefused(other.DeleteMember(kAnn)) &&
                    isRefused(other.IsAMember(kAnn, true)) && isRefused(other.ReadNextMember().has_value()))
            << name << ": " << other.ObjectErrorCode();
    }
}

TEST_F(ListObject, AnotherUserIsFoundThroughListsAndPatterns)
{
    constexpr char kInner[] = "Inner@Sales@Acme";
    auto team = List(kTeam), inner = List(kInner);
    for (auto* list : {&team, &inner})
        ASSERT_TRUE(list->New() && list->CommitChanges() && list->Renew());
    // The two lists contain each other, so the search must remember where it has been or it would
    // never end. Ann is reached only through the inner list.
    ASSERT_TRUE(team.AddMember(kInner) && inner.AddMember(kTeam) && inner.AddMember(kAnn));
    EXPECT_FALSE(team.GetAnyMoreUser(kAnn, kTeam));
    EXPECT_TRUE(team.GetAnyMoreUser(lab::kAdministrator, kTeam));
    // A member with a location in brackets is still Ann and does not count as another user,
    // whereas the pattern added next does.
    ASSERT_TRUE(team.AddMember("Ann@Sales@Acme[home]"));
    EXPECT_FALSE(team.GetAnyMoreUser(kAnn, kTeam));
    ASSERT_TRUE(inner.AddMember("*@Support@Acme"));
    EXPECT_TRUE(team.GetAnyMoreUser(kAnn, kTeam));
}

TEST_F(NicknameObject, ChainIsFollowedAndErasedWithItsList)
{
    // "Deam" has the hash of "Team".
    for (const char* name : {kTeam, "Deam@Sales@Acme"}) {
        auto list = List(name);
        ASSERT_TRUE(list.New() && list.CommitChanges());
    }
    // TT leads to T and T to the list, while D leads to the other list and is the one that must
    // survive.
    AddNickname("T@Sales@Acme", kTeam);
    AddNickname("TT@Sales@Acme", "T@Sales@Acme");
    AddNickname("D@Sales@Acme", "Deam@Sales@Acme");

    auto outer = Nickname("TT@Sales@Acme");
    // The resolved name is one step along the chain, T; the real name is its end, the list itself.
    EXPECT_EQ(std::tuple(outer.ResolvedName(), outer.ResolvedObjectType(), outer.RealName(), outer.RealObjectType(),
                         outer.RealObjectExists()),
              std::tuple("T@Sales@Acme", kNickname, kTeam, kList, true));
    EXPECT_EQ(Nickname("T@Sales@Acme").ReadNextNickName(), "TT@Sales@Acme");

    // Erasing the list has to take both nicknames of the chain with it. "T*" would match Team, T
    // and TT, so an empty listing shows that all three are gone.
    ASSERT_TRUE(List(kTeam).Erase());
    auto sales = Container("Sales@Acme");
    sales.SetMatchString("T*");
    EXPECT_THAT(MembersOf(sales), IsEmpty());
    EXPECT_TRUE(Nickname("D@Sales@Acme").ObjectExists());
}

TEST_F(NicknameObject, ListingReachesTheScopeAndItsLastName)
{
    // Numbers 10 to 26 make 17 nicknames, and Director, which leads to Ann already, is the 18th.
    // Boss lies in the organization Servers and is found only after the search pattern is changed.
    for (int number = 10; number < 27; ++number)
        AddNickname("N" + std::to_string(number) + "@Sales@Acme", kAnn);
    AddNickname("Boss@S1@Servers", kAnn);
    lab.Command("directory.end-with-cursor");

    auto ann = User(kAnn);
    const auto count = [&] {
        int names = 0;
        // The listing is put back to its start each time, because the same driver is counted again
        // with another pattern.
        for (ann.PositionNickNameAtStart(); ann.ReadNextNickName();)
            ++names;
        return names;
    };
    EXPECT_EQ(count(), 18);
    // A pattern of one part is taken as the organization, and the parts before it are filled with
    // wildcards.
    ann.SetSearchPattern("Servers");
    EXPECT_EQ(ann.SearchPattern(), "*@*@Servers");
    EXPECT_EQ(count(), 1);
}

TEST_F(NicknameObject, CommitThatFailsAnywhereIsCompletedByTheNext)
{
    const auto change = [] {
        auto boss = Nickname("Boss@Sales@Acme");
        // Bob does not exist, so he is refused as a target. That must not spoil the driver for the
        // valid target that follows.
        EXPECT_FALSE(boss.New(kBob));
        EXPECT_TRUE(boss.New(kAnn));
        boss.SetDescription("The boss");
        return boss;
    };
    FailEachRequestOfCommit(change, [] {
        auto boss = Nickname("Boss@Sales@Acme");
        EXPECT_EQ(std::tuple(boss.RealName(), boss.Description()), std::tuple(kAnn, "The boss"));
        EXPECT_FALSE(boss.CommitChanges());
    });
}

TEST_F(NicknameObject, IsFoundAndErasedHoweverItsTargetWasSpelled)
{
    // The first spelling lacks the accent, the second leaves out the organization; both must lead
    // to the same user. The space after \xEB also ends the escape, which would otherwise take in
    // further hexadecimal digits.
    for (const char* typed : {"Zoe Lambert@Support@Acme", "Zo\xEB Lambert@Support"}) {
        auto writer = Nickname("Writer@Support@Acme");
        ASSERT_TRUE(writer.New(typed) && writer.CommitChanges()) << typed;
        EXPECT_EQ(User("Zo\xEB Lambert@Support@Acme").ReadNextNickName(), "Writer@Support@Acme") << typed;
        EXPECT_TRUE(writer.Erase()) << typed;
    }
}

TEST_F(NicknameObject, ATargetThatCannotBeLookedUpIsNotCalledMissing)
{
    FailEachRequestOfBinding(
        [] { return Nickname("Director@Sales@Acme"); },
        [](auto& director) { EXPECT_TRUE(director.ObjectErrorCode() || director.RealObjectExists()); });
    auto boss = Nickname("Boss@Sales@Acme");
    lab.FailNext(kReadRecord, VEV_DV_UNAVAILABLE);
    EXPECT_FALSE(boss.New(kAnn));
    EXPECT_EQ(boss.ObjectErrorCode(), VEV_DV_UNAVAILABLE);
}

TEST_F(NicknameObject, OneThatLeadsNowhereCanStillBeErased)
{
    EXPECT_EQ(Nickname(kAnn).ObjectErrorCode(), VEV_DV_BAD_NAME);
    EXPECT_FALSE(Nickname(kAnn).Erase());

    ASSERT_EQ(VevDeleteDvUser(kAnn), VEV_OK);
    auto director = Nickname("Director@Sales@Acme");
    // The nickname itself is intact, so there is no error, and it still names Ann although she is
    // gone. Only the existence of the target is false.
    EXPECT_EQ(std::tuple(director.ObjectErrorCode(), director.RealName(), director.ResolvedObjectExists()),
              std::tuple(0, kAnn, false));

    // This closes a ring.
    ASSERT_EQ(VevAddDvNickname(kAnn, "Director@Sales@Acme"), VEV_OK);
    // Director leads to Ann and Ann back to Director. Following the names has to come to an end
    // and find no real object.
    EXPECT_TRUE(director.Renew());
    EXPECT_FALSE(director.RealObjectExists());
    EXPECT_TRUE(director.Erase());
    // Erasing Director takes along the nicknames that lead to it, so the other half of the ring
    // goes too.
    EXPECT_FALSE(Nickname(kAnn).ObjectExists());
}

} // namespace
} // namespace test

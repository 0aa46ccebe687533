/*
 * Checks how the container driver creates, moves, lists, shadows, secures and erases groups in the
 * lab's directory. A test typically binds a driver by name, sets changes, commits them, and then
 * reads the result through a freshly bound driver, so that it sees the directory and not what the
 * first driver remembers. The fault tests refuse or lose chosen requests, clear the faults and
 * commit the same driver again, since that driver has to know what it left unfinished. Faults must
 * be cleared before a result is read back, or the reading would meet them too.
 */
#include "tests/automation/object_test.h"
#include "tests/support/apartments.h"

#include <set>

namespace test {
namespace {

constexpr char kDev[] = "Dev@Acme";

class ContainerObject : public ObjectTest {
protected:
    // The name must still be free: binding has to report that there is no such group before New()
    // is accepted. A server is set because the commit of a new group without one ends in
    // VEV_DV_NO_SUCH_SERVER, as a case further down shows.
    static CDirvaleContainerDriver NewGroup(std::string_view name)
    {
        auto group = Container(name);
        EXPECT_EQ(group.ObjectErrorCode(), VEV_DV_NO_SUCH_GROUP);
        EXPECT_TRUE(group.New());
        group.SetServerName("S1");
        return group;
    }

    // Binds a new driver for each call, so the reading starts at the beginning. The group's own
    // server comes first: a group on S1 with a shadow on S2 gives "S1", "S2", and after a
    // promotion "S2", "S1".
    static Names ShadowsOf(std::string_view name)
    {
        Names servers;
        for (auto group = Container(name); const auto shadow = group.ReadNextShadow();)
            servers.push_back(shadow->server);
        return servers;
    }
};

TEST_F(ContainerObject, GroupIsCreatedListedFromAWorkerMovedAndErased)
{
    auto dev = NewGroup(kDev);
    ASSERT_TRUE(dev.CommitChanges()) << dev.ErrorString();
    // Nobody asked for this list; committing the new group has to create it and enter the
    // administrator.
    auto administrators = List("AdminList@Dev@Acme");
    EXPECT_EQ(administrators.Description(), "Administrator list for this group.");
    EXPECT_TRUE(administrators.IsAMember(lab::kAdministrator, false));

    auto empty = NewGroup("Empty@Elsewhere");
    // The administrator list that comes with the group does not keep it from being erased, whereas
    // users do, as the end of this test shows.
    ASSERT_TRUE(empty.CommitChanges() && empty.Erase()) << empty.ErrorString();
    EXPECT_FALSE(empty.ObjectExists());

    lab.Command("directory.add-users", kDev, 20);
    InOtherApartment([] {
        // A multiset keeps repeated names, so 20 entries here and 20 in the set built from them
        // mean that no user was left out in exchange for another delivered twice.
        std::map<int32_t, std::multiset<std::string>> members;
        auto group = Container(kDev);
        while (const auto member = group.ReadNextMember())
            members[member->type].insert(member->name);
        EXPECT_EQ(group.ObjectErrorCode(), VEV_DV_NO_MORE);
        EXPECT_THAT(members[kList], ElementsAre("AdminList@Dev@Acme"));
        EXPECT_EQ(members[kUser].size(), 20u);
        EXPECT_EQ(std::set(members[kUser].begin(), members[kUser].end()).size(), 20u);
    });

    // Several assignments before one commit leave only the last one in force, even when an earlier
    // one named the same server.
    for (const char* server : {"S2", "S3", "S2"})
        dev.SetServerName(server);
    ASSERT_TRUE(dev.CommitChanges());
    EXPECT_EQ(Container(kDev).ServerName(), "S2");
    EXPECT_FALSE(dev.Erase());
    EXPECT_EQ(std::pair(dev.ObjectErrorCode(), dev.ObjectExists()), std::pair(int32_t{VEV_DV_GROUP_NOT_EMPTY}, true));
}

TEST_F(ContainerObject, CreationThatFailsAnywhereIsCompletedByTheNextCommit)
{
    // Creation, description and shadow are all pending in one commit, so a failure can strike
    // between any two of them. The check afterwards covers all three through new drivers.
    const auto change = [] {
        auto dev = NewGroup(kDev);
        dev.SetContainerDescription("Development");
        dev.AddShadow("S2", 1);
        return dev;
    };
    FailEachRequestOfCommit(change, [] {
        EXPECT_EQ(Container(kDev).ContainerDescription(), "Development");
        EXPECT_TRUE(List("AdminList@Dev@Acme").IsAMember(lab::kAdministrator, false));
        EXPECT_THAT(ShadowsOf(kDev), ElementsAre("S1", "S2"));
    });
}

TEST_F(ContainerObject, GroupThatIsLeftToEverybodySaysSoUntilItIsComplete)
{
    constexpr lab::Target kChangeGroup{15, 5};
    auto dev = NewGroup(kDev);
    // The group itself is created, since the first kChangeGroup request passes. Adding a record is
    // then refused, and so is the second kChangeGroup request, which leaves the group in place
    // without its administrator list. That state is what the message has to warn of.
    lab.FailNext(kAddRecord, VEV_DV_UNAVAILABLE);
    lab.FailNext(kChangeGroup, VEV_DV_UNAVAILABLE, {.skip = 1});
    EXPECT_FALSE(dev.CommitChanges());
    EXPECT_EQ(dev.ObjectErrorCode(), VEV_DV_UNAVAILABLE);
    EXPECT_THAT(dev.ErrorString(),
                testing::EndsWith("\nThe group may be left without administrators, so that everybody "
                                  "can administer it. Try again to complete it."));
    // Another server may be chosen for the second try.
    dev.SetServerName("S2");
    EXPECT_TRUE(dev.CommitChanges()) << dev.ErrorString();
    EXPECT_EQ(dev.ErrorString(), "");
    EXPECT_EQ(Container(kDev).ServerName(), "S2");
    EXPECT_TRUE(List("AdminList@Dev@Acme").IsAMember(lab::kAdministrator, false));

    auto lost = NewGroup("Lost@Acme");
    // In this half nothing is refused, but answers are lost. The first reading gets through and
    // shows the name as free; after that the driver cannot learn whether the group was created, so
    // it has to give the same warning.
    lab.DelayNext(kChangeGroup, kAlways);
    lab.IgnoreNext(kReadRecord, {.skip = 1, .times = UINT32_MAX});
    EXPECT_FALSE(lost.CommitChanges());
    EXPECT_THAT(lost.ErrorString(), testing::HasSubstr("everybody"));
    lab.ClearFaults();
    lost.SetServerName("S2");
    EXPECT_TRUE(lost.CommitChanges()) << lost.ErrorString();
    EXPECT_EQ(Container("Lost@Acme").ServerName(), "S2");
}

TEST_F(ContainerObject, GroupThatSomebodyElseHasTakenOverStaysTheirs)
{
    constexpr lab::Target kChangeGroup{15, 5};
    // A single user and a pattern must both count as somebody else's administrators.
    for (const char* administrators : {kAnn, "*@Sales@Acme"}) {
        lab.Reset();
        lab.LogIn();
        auto dev = NewGroup(kDev);
        lab.FailNext(kAddRecord, VEV_DV_UNAVAILABLE);
        lab.FailNext(kChangeGroup, VEV_DV_UNAVAILABLE, {.skip = 1});
        EXPECT_FALSE(dev.CommitChanges());
        auto list = List("AdminList@Dev@Acme");
        // Another driver fills the gap that the failed commit left. From then on the group has
        // administrators, and completing it would mean adding oneself to a group that belongs to
        // others.
        ASSERT_TRUE(list.New() && list.CommitChanges() && list.Renew() && list.AddMember(administrators));
        // The second try guards against a driver that takes its own first refusal as a reason to
        // start over.
        for (int tries = 0; tries < 2; ++tries) {
            EXPECT_FALSE(dev.CommitChanges());
            EXPECT_EQ(dev.ObjectErrorCode(), VEV_DV_GROUP_EXISTS) << administrators;
            EXPECT_THAT(dev.ErrorString(), testing::Not(testing::HasSubstr("everybody")));
        }
        EXPECT_FALSE(list.IsAMember(lab::kAdministrator, false));
    }
}

TEST_F(ContainerObject, ChangeThatFailsAnywhereIsCompletedByTheNextCommit)
{
    const auto change = [] {
        // AddMember writes at once, without a commit, so Ann is an administrator before the commit
        // below takes the current one out. Its requests are made while the object is prepared and
        // are therefore not among those that fail.
        List("AdminList@Sales@Acme").AddMember(kAnn);
        auto sales = Container("Sales@Acme");
        sales.SetServerName("S2");
        sales.SetContainerDescription("Moved");
        sales.SetIsAnAdministrator(false);
        return sales;
    };
    FailEachRequestOfCommit(change, [] {
        auto sales = Container("Sales@Acme");
        EXPECT_EQ(std::tuple(sales.ServerName(), sales.ContainerDescription(), sales.IsAnAdministrator()),
                  std::tuple("S2", "Moved", false));
    });
}

TEST_F(ContainerObject, SecurityThatCouldNotBeReadIsNeverWritten)
{
    auto sales = Container("Sales@Acme");
    sales.SetTypeOfSecurity(kGroupSecurity);
    sales.SetMaximumSessions(2);
    ASSERT_TRUE(sales.CommitChanges());

    // `halfRead` was bound while one of its requests failed. If it took the values it could not
    // read for defaults and wrote them, the stored limit of 2 would be lost; Renew() makes `sales`
    // read the limit from the directory again.
    const auto carryOn = [&](CDirvaleContainerDriver& halfRead) {
        halfRead.SetTypeOfSecurity(kGroupSecurity);
        halfRead.CommitChanges();
        ASSERT_TRUE(sales.Renew());
        ASSERT_EQ(sales.MaximumSessions(), 2);
    };
    FailEachRequestOfBinding([] { return Container("Sales@Acme"); }, carryOn);
}

TEST_F(ContainerObject, NameMatchStringAndMemberTypeMakeThePattern)
{
    // The match string fills the parts that the container's name leaves open. "Ann@*" in "Acme"
    // gives Ann in whichever group, and "S2" in "Servers" selects the group, not the list. A name
    // that has a wildcard itself is the whole pattern, which is why "ignored" has no effect on
    // "Sa*@Acme".
    const std::tuple<const char*, int32_t, const char*, Names> cases[] = {
        {"*", kNextLevelDown, "", {"Acme", "Servers"}},
        {"Acme", kNextLevelDown, "", {"Sales@Acme", "Support@Acme"}},
        {"Acme", kGroup, "Su*", {"Support@Acme"}},
        {"Sa*@Acme", kGroup, "ignored", {"Sales@Acme"}},
        {"Acme", kUser, "Ann@*", {kAnn}},
        {"Servers", kList, "S2", {"AdminList@S2@Servers"}},
        {"Sales@Acme", kNickname, "D*", {"Director@Sales@Acme"}},
        {"Docs@Sales@Acme", kService, "Docs@Sales@Acme", {"Docs@Sales@Acme"}},
    };
    for (const auto& [name, type, match, expected] : cases) {
        auto container = Container(name);
        container.SetReadMemberType(type);
        container.SetMatchString(match);
        EXPECT_EQ(MembersOf(container), expected) << name << ' ' << match;
    }

    auto sales = Container("Sales@Acme");
    sales.SetMatchString("Laser");
    const auto laser = sales.ReadNextMember().value();
    EXPECT_EQ(std::pair(laser.type, laser.subtype), std::pair(int32_t{kService}, 3));
    // A group contains no organizations. The reading must end with an error of its own and not
    // with VEV_DV_NO_MORE, which would look like an empty but valid listing.
    sales.SetReadMemberType(kOrganization);
    EXPECT_FALSE(sales.ReadNextMember());
    EXPECT_EQ(sales.ObjectErrorCode(), VEV_DV_NO_SESSION);
}

TEST_F(ContainerObject, ListingDeliversEachNameOnceWhateverHappens)
{
    const Names all = MembersOf(Container("Sales@Acme"));
    // The fault below skips one kListNames request and strikes the second, so the group needs more
    // names than a single request delivers.
    ASSERT_GT(all.size(), 15u);

    lab.DropSessionOnNext(kListNames, {.skip = 1});
    EXPECT_EQ(MembersOf(Container("Sales@Acme")), all);

    auto sales = Container("Sales@Acme");
    lab.ClearRequests();
    lab.FailNext(kListNames, VEV_DV_SESSION_LOST, kAlways);
    // With the session lost on every request the driver has to give up, and it does so after ten.
    // No name has been delivered by then, so the same driver can still deliver the complete list
    // below.
    EXPECT_FALSE(sales.ReadNextMember());
    EXPECT_EQ(sales.ObjectErrorCode(), VEV_DV_SESSION_LOST);
    EXPECT_EQ(lab.Requests(kListNames).size(), 10u);
    lab.ClearFaults();

    lab.FailNext(kReadRecord, VEV_DV_UNAVAILABLE, {.times = 4});
    lab.Command("directory.end-with-cursor");
    lab.Command("directory.empty-pages");
    EXPECT_EQ(MembersOf(sales), all);
    EXPECT_EQ(sales.ObjectErrorCode(), VEV_DV_NO_MORE);
}

TEST_F(ContainerObject, OnlyAGroupCanBeChanged)
{
    // Each action leaves its result in ObjectErrorCode(), whether it is a setter, New(), Erase()
    // or a commit. The last case does nothing, because binding a container to a name of three
    // parts is already an error.
    const std::tuple<const char*, std::function<void(CDirvaleContainerDriver&)>, int32_t> cases[] = {
        {"Acme", [](auto& acme) { acme.CommitChanges(); }, VEV_DV_BAD_GROUP_NAME},
        {"Acme", [](auto& acme) { acme.SetServerName("S2"); }, VEV_DV_BAD_GROUP_NAME},
        {"Acme", [](auto& acme) { acme.New(); }, VEV_DV_ORG_EXISTS},
        {"Nowhere", [](auto& missing) { missing.Erase(); }, VEV_DV_NO_SUCH_ORG},
        {"Sales@Acme", [](auto& sales) { sales.New(); }, VEV_DV_GROUP_EXISTS},
        {"Sales@Acme", [](auto& sales) { sales.SetContainerType(kUser); }, VEV_DV_WRONG_CLASS},
        {"Support@Acme", [](auto& support) { support.SetIsAnAdministrator(true); }, VEV_DV_ACCESS_DENIED},
        {kDev, [](auto& dev) { dev.SetContainerType(kOrganization); }, VEV_DV_BAD_ORG_NAME},
        {kDev, [](auto& dev) { dev.New() && dev.CommitChanges(); }, VEV_DV_NO_SUCH_SERVER},
        {kAnn, [](auto&) {}, VEV_DV_BAD_NAME},
    };
    for (const auto& [name, act, status] : cases) {
        auto container = Container(name);
        act(container);
        EXPECT_EQ(container.ObjectErrorCode(), status) << name;
    }
}

TEST_F(ContainerObject, WhatWentUnansweredCanBeTakenBack)
{
    auto sales = Container("Sales@Acme");
    // The request is carried out but its answer is lost, so the directory has changed while
    // `sales` only knows that its commit failed.
    const auto lose = [&](lab::Target request) {
        lab.DelayNext(request, kAlways);
        EXPECT_FALSE(sales.CommitChanges());
        lab.ClearFaults();
    };
    sales.SetServerName("S2");
    // Otherwise the library would look where the group is.
    lab.IgnoreNext(kReadRecord, kAlways);
    lose({15, 48});
    // S1 is where the group was when `sales` read it. Comparing the new value with that old
    // reading would find nothing to do and leave the group on S2, so the driver must treat the
    // server as unknown after the lost answer.
    sales.SetServerName("S1");
    EXPECT_TRUE(sales.CommitChanges()) << sales.ErrorString();
    EXPECT_EQ(Container("Sales@Acme").ServerName(), "S1");

    // The shadow on S3 is somebody else's, and `sales` has never read it.
    lab.Command("directory.add-server", "S3");
    auto other = Container("Sales@Acme");
    ASSERT_TRUE(other.AddShadow("S3", 1) && other.CommitChanges());
    ASSERT_TRUE(sales.AddShadow("S2", 2));
    lose({15, 55});
    // The shadow on S2 may or may not exist as far as `sales` knows. It has to be deleted by what
    // the directory says now, without touching the one on S3.
    ASSERT_TRUE(sales.DeleteShadow("S2", 2));
    EXPECT_TRUE(sales.CommitChanges()) << sales.ErrorString();
    EXPECT_THAT(ShadowsOf("Sales@Acme"), ElementsAre("S1", "S3"));
}

TEST_F(ContainerObject, AShadowThatSomebodyElseAddedMeanwhileStays)
{
    lab.Command("directory.add-server", "S3");
    auto mine = Container("Sales@Acme"), theirs = Container("Sales@Acme");
    ASSERT_TRUE(mine.AddShadow("S2", 1) && theirs.AddShadow("S3", 1));
    // This time the request is not carried out at all, so S2 never becomes a shadow and S3 takes
    // number 1. Deleting by number alone would then remove the shadow that `theirs` added.
    lab.IgnoreNext({15, 55}, kAlways);
    EXPECT_FALSE(mine.CommitChanges());
    lab.ClearFaults();
    ASSERT_TRUE(theirs.CommitChanges());
    EXPECT_TRUE(mine.DeleteShadow("S2", 1) && mine.CommitChanges()) << mine.ErrorString();
    EXPECT_THAT(ShadowsOf("Sales@Acme"), ElementsAre("S1", "S3"));
}

TEST_F(ContainerObject, ShadowsAreAddedPromotedAndDeleted)
{
    auto sales = Container("Sales@Acme");
    // The group has only its own server so far. Number 0 is that server's place and 3 would leave
    // a gap, while 1 and 2 are accepted in other tests; nor is there a shadow on S2 yet to delete.
    EXPECT_FALSE(sales.AddShadow("S2", 0) || sales.AddShadow("S2", 3) || sales.DeleteShadow("S2", 1));
    ASSERT_TRUE(sales.AddShadow("S2", 1) && sales.CommitChanges());
    // Updating and promoting take effect at once, without a commit. The promotion swaps the two
    // servers, which makes S1 the shadow with number 1 that is deleted below.
    EXPECT_TRUE(sales.UpdateShadow("S2", 1) && sales.PromoteShadow("S2", 1));
    EXPECT_THAT(ShadowsOf("Sales@Acme"), ElementsAre("S2", "S1"));

    sales.Renew();
    ASSERT_TRUE(sales.ReadNextShadow() && sales.ReadNextShadow());
    ASSERT_TRUE(sales.DeleteShadow("S1", 1) && sales.CommitChanges());
    EXPECT_THAT(ShadowsOf("Sales@Acme"), ElementsAre("S2"));
}

} // namespace
} // namespace test

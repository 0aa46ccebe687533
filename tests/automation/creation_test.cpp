// What a commit makes of a name that somebody else took, and of a creation whose answers were lost.
#include "tests/automation/object_test.h"

namespace test {
namespace {

constexpr char kTeam[] = "Team@Sales@Acme";
constexpr char kBoss[] = "Boss@Sales@Acme";
constexpr char kDev[] = "Dev@Acme";
constexpr lab::Target kChangeGroup{15, 5};
constexpr lab::Target kReadAttribute{9004, 41};

// The helpers share one form, a description in and an uncommitted object out, so that CreateTwice
// can run the same course for every class. The description is how it tells whose object ended up
// in the directory.
class Creation : public ObjectTest {
protected:
    static CDirvaleUserDriver NewUser(std::string_view description)
    {
        auto user = User(kBob);
        EXPECT_TRUE(user.New("welcome"));
        user.SetDescription(description);
        return user;
    }
    static CDirvaleListDriver NewList(std::string_view description)
    {
        auto list = List(kTeam);
        EXPECT_TRUE(list.New());
        list.SetDescription(description);
        return list;
    }
    static CDirvaleNickNameDriver NewNickname(std::string_view description)
    {
        auto nickname = Nickname(kBoss);
        EXPECT_TRUE(nickname.New(kAnn));
        nickname.SetDescription(description);
        return nickname;
    }
    static CDirvaleContainerDriver NewGroup(std::string_view description)
    {
        auto group = Container(kDev);
        EXPECT_TRUE(group.New());
        group.SetServerName("S1");
        group.SetContainerDescription(description);
        return group;
    }

    /// Lets the answers to the creation be lost, and then has somebody else create the object first.
    void CreateTwice(lab::Target request, int32_t taken, const auto& make, const auto& description)
    {
        {
            // First course: the creation is carried out, but neither its answer nor a later
            // reading arrives. The second commit finds the name taken and must recognize the
            // object as its own and complete it.
            auto mine = make("Mine");
            lab.DelayNext(request, kAlways);
            // The first reading says that the name is free.
            lab.IgnoreNext(kReadRecord, {.skip = 1, .times = UINT32_MAX});
            EXPECT_FALSE(mine.CommitChanges());
            EXPECT_EQ(mine.ObjectErrorCode(), VEV_TIMED_OUT);
            lab.ClearFaults();
            EXPECT_TRUE(mine.CommitChanges()) << mine.ErrorString();
            EXPECT_EQ(description(), "Mine");
        }
        // Second course: the creation does not take place, and somebody else takes the name before
        // the next try. The request is either refused, which is a definite answer, or never
        // answered, which leaves `mine` in doubt.
        for (const bool refused : {true, false}) {
            lab.Reset();
            lab.LogIn();
            // After a refusal nothing is mine, however alike it is.
            const std::string whose = refused ? "Mine" : "Theirs";
            // Both objects are made before either is committed, because New() succeeds only while
            // the name is free.
            auto mine = make("Mine"), theirs = make(whose);
            if (refused)
                lab.FailNext(request, VEV_DV_UNAVAILABLE, kAlways);
            else
                lab.IgnoreNext(request, kAlways);
            EXPECT_FALSE(mine.CommitChanges());
            lab.ClearFaults();
            ASSERT_TRUE(theirs.CommitChanges()) << theirs.ErrorString();
            // What cannot be read is not untouched.
            lab.FailNext(kReadAttribute, VEV_DV_UNAVAILABLE, kAlways);
            // The first try runs while attributes cannot be read, the second after the faults are
            // cleared at the end of the loop body. Neither may claim the object.
            for (int tries = 0; tries < 2; ++tries) {
                EXPECT_FALSE(mine.CommitChanges());
                EXPECT_EQ(mine.ObjectErrorCode(), taken);
                lab.ClearFaults();
            }
            EXPECT_EQ(description(), whose);
        }
    }
};

TEST_F(Creation, OfAUser)
{
    CreateTwice(kAddRecord, VEV_DV_EXISTS, NewUser, [] { return User(kBob).Description(); });
}

TEST_F(Creation, OfAUserWithAnotherPasswordAfterEachLostAnswer)
{
    auto bob = NewUser("First");
    // The request with the first password is never carried out, so there is no user yet when New()
    // replaces the password.
    lab.IgnoreNext(kAddRecord, kAlways);
    EXPECT_FALSE(bob.CommitChanges());
    lab.ClearFaults();
    bob.New("second");
    // Now the user is created with the second password, but the answer is lost and so are the
    // readings that could confirm it.
    lab.DelayNext(kAddRecord, kAlways);
    lab.IgnoreNext(kReadRecord, {.skip = 1, .times = UINT32_MAX});
    EXPECT_FALSE(bob.CommitChanges());
    lab.ClearFaults();
    bob.New("third");
    bob.SetDescription("Third");
    // The user exists by now, so the third password has to be set on it. The answers to that are
    // lost as well, and the commit must find out in another way that the password is in place.
    lab.DelayNext(kSetPassword, kAlways);
    EXPECT_TRUE(bob.CommitChanges()) << bob.ErrorString();
    EXPECT_EQ(lab.Command("directory.password", kBob), "third");
    EXPECT_EQ(User(kBob).Description(), "Third");
}

TEST_F(Creation, OfAList)
{
    CreateTwice(kAddRecord, VEV_DV_EXISTS, NewList, [] { return List(kTeam).Description(); });
}

TEST_F(Creation, OfANickname)
{
    CreateTwice(kAddRecord, VEV_DV_EXISTS, NewNickname, [] { return Nickname(kBoss).Description(); });
}

TEST_F(Creation, OfANicknameIsCompletedOnlyForItsTarget)
{
    auto boss = NewNickname("Ann");
    // The nickname's record is added but its description is refused, which leaves a half-finished
    // nickname that leads to Ann.
    lab.FailNext(kWriteAttribute, VEV_DV_UNAVAILABLE, kAlways);
    EXPECT_FALSE(boss.CommitChanges());
    lab.ClearFaults();
    // With another target the half-finished nickname is no longer what is being created, so the
    // commit must report the name as taken instead of passing off Ann's nickname as the
    // administrator's.
    ASSERT_TRUE(boss.New(lab::kAdministrator));
    EXPECT_FALSE(boss.CommitChanges());
    EXPECT_EQ(boss.ObjectErrorCode(), VEV_DV_EXISTS);
    // Going back to the original target makes it the driver's own again, so it can be erased and
    // created anew.
    ASSERT_TRUE(boss.New(kAnn) && boss.Erase() && boss.New(kAnn));
    EXPECT_TRUE(boss.CommitChanges()) << boss.ErrorString();
    EXPECT_EQ(Nickname(kBoss).Description(), "Ann");
}

TEST_F(Creation, OfAGroup)
{
    CreateTwice(kChangeGroup, VEV_DV_GROUP_EXISTS, NewGroup, [] { return Container(kDev).ContainerDescription(); });
}

TEST_F(Creation, OfAGroupThatSomebodyElseHasLeftOpen)
{
    auto mine = NewGroup("Mine"), theirs = NewGroup("Theirs");
    // Their group is created without an administrator list, just as an interrupted creation of
    // `mine` would leave it. As `mine` has sent no creation before, it must not complete the
    // group, and the last check makes sure that it adds no list.
    theirs.SetIsAnAdministrator(false);
    ASSERT_TRUE(theirs.CommitChanges());
    EXPECT_FALSE(mine.CommitChanges());
    EXPECT_EQ(mine.ObjectErrorCode(), VEV_DV_GROUP_EXISTS);
    EXPECT_FALSE(List("AdminList@Dev@Acme").ObjectExists());
}

} // namespace
} // namespace test

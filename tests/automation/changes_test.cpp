// Commits of which each request in turn fails.
#include "tests/automation/object_test.h"
#include "tests/support/change_sweep.h"

namespace test {
namespace {

constexpr char kGroup[] = "G@N";
constexpr char kUna[] = "Una@G@N";
constexpr int16_t kMonday = 2, kFriday = 6;
const LoginLocation kDesk{"S1", 1, 0, "desk"}, kDock{"S2", 1, 0, "dock"};

class Changes : public ObjectTest {
protected:
    static CDirvaleContainerDriver NewGroup(std::string_view name)
    {
        auto group = Container(name);
        EXPECT_TRUE(group.New());
        group.SetServerName("S1");
        return group;
    }

    // The setters leave their changes pending on the returned driver, so the caller decides
    // whether the commit is swept or merely sets the scene. Two locations are added so that one
    // can be deleted later while the other stays.
    static CDirvaleUserDriver WithOwnSecurity()
    {
        auto una = User(kUna);
        una.SetTypeOfSecurity(kUserSecurity);
        una.SetMaximumSessions(2);
        una.SetDefaultLogin("08:00-17:00");
        una.SetLoginTimes(kMonday, "09:00-10:00");
        una.AddLocRestriction(9, kDesk);
        una.AddLocRestriction(9, kDock);
        return una;
    }

    /// The commit of the object that `make` returns with its changes pending.
    template <typename Make>
    static ChangeRow Commit(const char* name, const Make& make)
    {
        // The object can be made only after `prepare` has put the group and the user into the
        // directory, hence the optional. Both lambdas hold the same shared_ptr, so copies of the
        // row's functions still commit the object that `prepare` made last.
        const auto object = std::make_shared<std::optional<decltype(make())>>();
        const auto commit = [object]() -> VEV_STATUS {
            (*object)->CommitChanges();
            return (*object)->ObjectErrorCode();
        };
        // Una and her group are stored before `make` runs, because `make` binds its object to what
        // the directory holds at that moment.
        const auto prepare = [object, make] {
            EXPECT_TRUE(NewGroup(kGroup).CommitChanges());
            EXPECT_EQ(VevAddDvUser(kUna, "secret", "", "", 0), VEV_OK);
            object->emplace(make());
        };
        return {name, commit, prepare};
    }

    void Sweep(const std::vector<ChangeRow>& rows)
    {
        // H@N is included because one row creates it; for the other rows both groups are still
        // compared as one text.
        SweepChanges([this] { return Contents(kGroup) + Contents("H@N"); }, rows);
    }

private:
    std::string Contents(const char* group) const
    {
        const std::string contents = lab.Command("directory.contents", group);
        std::string relevant;
        for (const std::string_view object : base::Split(contents, '\n')) {
            std::string line(object);
            // A profile that is an attribute needs no record.
            Drop(line, " record 1 ");
            // A user's own security counts only with the mark at the account's end.
            if (line.find(" class 1 ") != line.npos && line.find(" 1 shadow ") == line.npos)
                Drop(line, " record 600 ");
            relevant += line + '\n';
        }
        return relevant;
    }

    // Removes the first occurrence of `record` together with the word after it, up to but not
    // including the next space. With " record 1 ", the line "x record 1 ab y" becomes "x y": 12
    // characters go, starting at index 1. If the word ends the line, the rest of the line goes; a
    // line without the record stays as it is.
    static void Drop(std::string& line, std::string_view record)
    {
        if (const size_t start = line.find(record); start != line.npos)
            line.erase(start, line.find(' ', start + record.size()) - start);
    }
};

TEST_F(Changes, OfSecurityAreMadeAsAWhole)
{
    // Commits one driver and returns a newly bound one, so the changes made to the result are the
    // only ones pending in the swept commit.
    const auto ownSecurity = [] {
        EXPECT_TRUE(WithOwnSecurity().CommitChanges());
        return User(kUna);
    };
    Sweep({
        Commit("a user's first", WithOwnSecurity),
        Commit("a user's next",
               [&] {
                   auto una = ownSecurity();
                   una.SetMaximumSessions(3);
                   una.SetLoginTimes(kMonday, "");
                   una.SetLoginTimes(kFriday, "08:00-17:00");
                   una.DeleteLocRestriction(kDesk);
                   return una;
               }),
        Commit("back to the group's",
               [&] {
                   // Only the type is set, although Una has sessions, times and locations of her
                   // own stored by then.
                   auto una = ownSecurity();
                   una.SetTypeOfSecurity(kGroupSecurity);
                   return una;
               }),
        Commit("a group's",
               [] {
                   auto group = Container(kGroup);
                   group.SetTypeOfSecurity(kGroupSecurity);
                   group.SetDefaultLoginTime("08:00-17:00");
                   return group;
               }),
    });
}

TEST_F(Changes, ThatCreateAreCompletedByTheNext)
{
    Sweep({
        Commit("a user",
               [] {
                   // Vic's group G@N already exists through `prepare`, whereas the next row has to
                   // create its group H@N itself.
                   auto vic = User("Vic@G@N");
                   vic.New("secret");
                   vic.SetDescription("Victor");
                   return vic;
               }),
        Commit("a group", [] { return NewGroup("H@N"); }),
    });
}

} // namespace
} // namespace test

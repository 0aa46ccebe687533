/*
 * Checks what changes to the directory report when requests or answers go astray: the status must
 * fit what the directory then holds. The first three tests hand tables of changes to Sweep, which
 * puts the common objects in front of each row's own preparation and passes the rows on with a
 * function that reads the contents of both groups. The later tests place faults by hand, and there
 * the order counts: the lab is told what to fail, ignore, delay or lose before the change that
 * meets it.
 */
#include "tests/api/directory/directory_test.h"
#include "tests/support/change_sweep.h"

namespace test {
namespace {

constexpr VEV_ATTR_ID kNote{99, 1};
constexpr lab::Target kDeleteRecord{15, 2};

/// A group of its own keeps the contents short.
class Changes : public DirectoryTest {
protected:
    // The order follows from what each object needs: the group first, then the user and the list,
    // and only then the member and the nickname that refer to them.
    void Prepare()
    {
        VevInitDvSession(VEV_CHARSET_LATIN1, nullptr, session);
        ASSERT_EQ(VevAddSDvGroup(session, "G@N", "S1", ""), VEV_OK);
        ASSERT_EQ(VevAddSDvUser(session, "U@G@N", "secret", "", ""), VEV_OK);
        ASSERT_EQ(VevAddSDvList(session, "L@G@N", ""), VEV_OK);
        ASSERT_EQ(VevAddSDvMember(session, "U@G@N", "L@G@N"), VEV_OK);
        ASSERT_EQ(VevAddSDvNickname(session, "K@G@N", "U@G@N"), VEV_OK);
        // A value must stand here already, so that the attribute row replaces one and the deletion
        // row finds one.
        ASSERT_EQ(Write("old"), VEV_OK);
    }

    VEV_STATUS Write(const std::string& text)
    {
        uint32_t offset = 0;
        uint32_t flags = 0;
        return VevSetSDvAttr(session, "U@G@N", VEV_CLASS_USER, &kNote, VEV_ATTR_BINARY, &offset, text.size(),
                             text.c_str(), &flags);
    }

    // Takes the rows by value because it replaces the preparation in each.
    void Sweep(std::vector<ChangeRow> rows)
    {
        for (ChangeRow& row : rows) {
            // The old preparation is copied into the capture before the assignment overwrites it.
            // Held by reference, it would be this very lambda, calling itself without end.
            row.prepare = [this, further = row.prepare] {
                Prepare();
                // A row without a preparation holds an empty function, and calling that would
                // throw.
                if (further)
                    further();
            };
        }
        // H@N is read as well because two of the group rows add or delete it.
        SweepChanges(
            [this] { return lab.Command("directory.contents", "G@N") + lab.Command("directory.contents", "H@N"); },
            rows);
    }
};

TEST_F(Changes, OfObjectsTellTheTruth)
{
    Sweep({
        {"add a user", [&] { return VevAddSDvUser(session, "V@G@N", "secret", "", "SETMAIL Post"); }, nullptr,
         [&] { VevDeleteSDvUser(session, "V@G@N"); }},
        {"add a list", [&] { return VevAddSDvList(session, "M@G@N", ""); }},
        {"add a nickname", [&] { return VevAddSDvNickname(session, "N@G@N", "U@G@N"); }},
        {"add a member", [&] { return VevAddSDvMember(session, "K@G@N", "L@G@N"); }},
        {"delete a member", [&] { return VevDeleteSDvMember(session, "U@G@N", "L@G@N"); }},
        {"rename", [&] { return VevRenameSDvObj(session, VEV_CLASS_LIST, "L@G@N", "M@G@N"); }},
        {"delete a user", [&] { return VevDeleteSDvUser(session, "U@G@N"); }},
        {"delete a list", [&] { return VevDeleteSDvList(session, "L@G@N"); }},
        {"delete a nickname", [&] { return VevDeleteSDvNickname(session, "K@G@N"); }},
    });
}

TEST_F(Changes, OfGroupsTellTheTruth)
{
    const auto shadow = [&](uint32_t operation) { return VevAdminSDvGroup(session, "G@N", "S2", operation, 1); };
    // H@N is not among the common objects, so its deletion needs it added first. In the same way a
    // shadow must stand on S2 before it can be promoted or deleted.
    Sweep({
        {"add", [&] { return VevAddSDvGroup(session, "H@N", "S1", ""); }},
        {"delete", [&] { return VevDeleteSDvGroup(session, "H@N"); },
         [&] { VevAddSDvGroup(session, "H@N", "S1", ""); }},
        {"move", [&] { return VevMoveSDvGroup(session, "G@N", "S2", 0); }},
        {"add a shadow", [&] { return shadow(VEV_SHADOW_ADD); }},
        {"promote a shadow", [&] { return shadow(VEV_SHADOW_PROMOTE); }, [&] { shadow(VEV_SHADOW_ADD); }},
        {"delete a shadow", [&] { return shadow(VEV_SHADOW_DELETE); }, [&] { shadow(VEV_SHADOW_ADD); }},
    });
}

TEST_F(Changes, OfSettingsTellTheTruth)
{
    Sweep({
        {"password", [&] { return VevSetSPassword(session, "U@G@N", "other", VEV_LOGIN_PASSWORD); }},
        {"profile", [&] { return VevSetSDvProfile(session, "U@G@N", "SETMAIL Post"); }},
        {"description", [&] { return VevSetSDvDesc(session, "U@G@N", VEV_CLASS_USER, "Una"); }},
        {"expiration", [&] { return VevSetSDvUserAttrib2(session, "U@G@N", "Una", "01012031", nullptr, nullptr); }},
        {"attribute", [&] { return Write("a new value"); }},
        {"delete an attribute", [&] { return VevDeleteSDvAttr(session, "U@G@N", VEV_CLASS_USER, &kNote); }},
    });
}

TEST_F(Changes, LeaveWhatSomebodyElseMadeMeanwhile)
{
    // Each creation puts the text into a field in which two requests for the same name can differ.
    // The association record takes three bytes, so there "Ann" stands against "Adm".
    const std::function<VEV_STATUS(const char* text)> creations[] = {
        [&](const char* text) { return VevAddSDvUser(session, kBob, text, "Bob Hale", ""); },
        [&](const char* text) { return VevAddSDvList(session, "Team@Sales@Acme", text); },
        [&](const char* text) { return VevAddSDvNickname(session, "Boss@Sales@Acme", text); },
        [&](const char* text) { return VevAddSDvAssocRecord(session, 900, kAnn, VEV_CLASS_USER, text, 3); },
        [&](const char* text) {
            return VevAddSvc(session, "Archive@Sales@Acme", text, nullptr, VEV_SVC_TYPE_PC_BASED, nullptr, false);
        },
    };
    for (const auto& create : creations) {
        // The index, 0 to 4, tells which creation failed; it needs the loop variable to be a
        // reference into the array.
        SCOPED_TRACE(&create - creations);
        ASSERT_EQ(create("Ann"), VEV_OK);
        const std::string before = lab.Command("directory.contents", kSales);
        // As if the name had still been free when the first request was lost.
        lab.FailNext(kReadRecord, VEV_DV_NOT_FOUND);
        lab.IgnoreNext(kAddRecord);
        EXPECT_EQ(create("Admin"), VEV_DV_EXISTS);
        EXPECT_EQ(lab.Command("directory.contents", kSales), before);
    }
}

TEST_F(Changes, LeaveTheGroupThatSomebodyElseMadeElsewhere)
{
    // Both requests carry the same name and description, so only the server, S2 against S1, shows
    // that the group is not the caller's.
    ASSERT_EQ(VevAddSDvGroup(session, "G@N", "S2", ""), VEV_OK);
    lab.FailNext(kReadRecord, VEV_DV_NO_SUCH_GROUP);
    lab.IgnoreNext({15, 5});
    EXPECT_EQ(VevAddSDvGroup(session, "G@N", "S1", ""), VEV_DV_GROUP_EXISTS);
}

TEST_F(Changes, WhatMayBeOursIsNotCalledSomebodyElses)
{
    constexpr lab::Target kAddGroup{15, 5};
    const std::pair<lab::Target, std::function<VEV_STATUS()>> creations[] = {
        {kAddRecord, [&] { return VevAddSDvList(session, "Team@Sales@Acme", ""); }},
        {kAddGroup, [&] { return VevAddSDvGroup(session, "G@N", "S1", ""); }},
    };
    for (const auto& [request, create] : creations) {
        // The name is looked up before the request, and what stands there after it.
        for (const uint32_t busy : {0, 1}) {
            // The delayed request may have left its object behind, so each pass begins with a new
            // lab and a new login.
            lab.Reset();
            lab.LogIn();
            lab.DelayNext(request);
            // A skip of 0 fails the lookup; a skip of 1 lets it pass and fails the later check.
            lab.FailNext(kReadRecord, VEV_DV_UNAVAILABLE, {.skip = busy});
            EXPECT_EQ(create(), VEV_TIMED_OUT) << request.procedure;
        }
    }
}

TEST_F(Changes, HalfAUserThatStaysIsNotCalledRefused)
{
    // The second record is the profile.
    lab.FailNext(kAddRecord, VEV_DV_UNAVAILABLE, {.skip = 1});
    // Taking back the first record fails too, so part of the user remains and a plain refusal
    // would be untrue.
    lab.FailNext(kDeleteRecord, VEV_DV_UNAVAILABLE);
    EXPECT_EQ(VevAddSDvUser(session, kBob, "secret", "", ""), VEV_TIMED_OUT);
}

TEST_F(Changes, ARefusalIsNoSuccessWhenOnlyTheSessionWasLost)
{
    const std::pair<lab::Target, std::function<VEV_STATUS()>> refused[] = {
        {kDeleteRecord, [&] { return VevDeleteSDvList(session, "Nobody@Sales@Acme"); }},
        {{15, 8}, [&] { return VevDeleteSDvMember(session, "Nobody@Sales@Acme", "Export@Sales@Acme"); }},
        {kDeleteAttribute, [&] { return VevDeleteSDvAttr(session, kAnn, VEV_CLASS_USER, &kNote); }},
    };
    for (const auto& [target, change] : refused) {
        for (const VEV_STATUS status : {VEV_DV_NO_SESSION, VEV_UNREACHABLE, VEV_NO_SUCH_PORT}) {
            lab.LoseNext(target, status);
            // The objects never existed, so "not found" must not be read as the trace of an
            // earlier, successful attempt. Each kind of change has its own status for this.
            EXPECT_THAT(change(), testing::AnyOf(VEV_DV_NOT_FOUND, VEV_DV_NOT_MEMBER, VEV_ATTR_NOT_FOUND)) << status;
        }
    }
}

} // namespace
} // namespace test

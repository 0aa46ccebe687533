// Every kind of change that the library repeats, with each of its requests failing in turn.
#include "tests/mail/mail_test.h"
#include "tests/support/change_sweep.h"

#include <numeric>
#include <set>

namespace test {
namespace {

/// The administrator's first message in the sample network.
constexpr const char* kMessage = "M00000000002";
constexpr const char* kTopic = "+8S0001";

class MailChanges : public MailTest {
protected:
    /// The messages of three mailboxes, a folder's indexes and a user's limit. A message that is sent again may arrive
    /// twice, which does not count. The session may have been lost, so this starts a new one.
    std::string Contents()
    {
        Become(kAdmin);
        EXPECT_EQ(VevRequestAdminAccess(session), VEV_OK);
        std::set<std::string> lines;
        for (const char* mailbox : {kAdmin, kCarlos, kDana}) {
            for (const char* folder : {kGeneral, VEV_MAIL_WASTEBASKET}) {
                VEV_MAIL_MSG_SUMMARY messages[20];
                VevListMailMsgs(session, mailbox, folder, messages, 0, std::size(messages), &count, &total, 0);
                for (const VEV_MAIL_MSG_SUMMARY& message : std::span(messages, count))
                    lines.insert(base::Format("%s %s %s\n", mailbox, folder, message.secondText));
            }
        }
        VEV_MAIL_INDEX_ENTRY indexes[VEV_MAIL_MAX_INDEXES];
        uint16_t listed = 0;
        EXPECT_EQ(VevListMailFieldIndex(session, kAdmin, kGeneral, indexes, &listed), VEV_OK);
        for (const VEV_MAIL_INDEX_ENTRY& index : std::span(indexes, listed))
            lines.insert(base::Format("index %s\n", index.code));
        VEV_MAIL_USER_INFO settings{};
        EXPECT_EQ(VevGetUserMailInfo(session, kDana, &settings), VEV_OK);
        lines.insert(base::Format("limit %d\n", settings.messageLimit));
        return std::accumulate(lines.begin(), lines.end(), std::string());
    }

    VEV_STATUS AddIndex()
    {
        VEV_MAIL_INDEX_FIELD field{'8'};
        base::CopyText(field.code, kTopic);
        VEV_MAIL_INDEX_KEY key{0, 0, 1, "USA"};
        return VevAddMailFieldIndex(session, kAdmin, kGeneral, &field, 0, &key);
    }

    VEV_STATUS Forward()
    {
        if (const VEV_STATUS status = VevDuplicateMailMsg(session, kAdmin, kGeneral, kMessage, id))
            return status;
        VevStoreMailRecipient(session, id, VEV_MAIL_TO, kCarlos);
        VevStoreMailRecipient(session, id, VEV_MAIL_CC, kDana);
        return VevForwardMailMsg(session, kAdmin, kGeneral, id, 0);
    }
};

TEST_F(MailChanges, TellTheTruth)
{
    const auto inGeneral = [&](auto change, auto... arguments) {
        return [=, this] { return change(session, kAdmin, kGeneral, arguments...); };
    };
    std::vector<ChangeRow> rows{
        {"delete", inGeneral(VevDeleteMailMsg, kMessage)},
        {"shred", inGeneral(VevShredMailMsg, kMessage)},
        {"move", inGeneral(VevMoveMailMsg, kMessage, VEV_MAIL_WASTEBASKET)},
        {"copy", inGeneral(VevCopyMailMsg, kMessage, VEV_MAIL_WASTEBASKET, nullptr)},
        {"forward", [&] { return Forward(); }},
        {"add an index", [&] { return AddIndex(); }},
        {"remove an index", inGeneral(VevRemoveMailFieldIndex, kTopic), [&] { AddIndex(); }},
        {"limit a mailbox",
         [&] {
             const VEV_MAIL_USER_INFO limit{.messageLimit = 20};
             return VevSetUserMailInfo(session, kDana, &limit);
         }},
    };
    for (ChangeRow& row : rows) {
        row.prepare = [this, further = row.prepare] {
            Become(kAdmin);
            if (further)
                further();
        };
    }
    SweepChanges([&] { return Contents(); }, rows);
}

TEST_F(MailChanges, ARefusalIsNoSuccessWhenNothingHadRunBefore)
{
    Become(kAdmin);
    const std::pair<lab::Target, std::function<VEV_STATUS()>> refused[] = {
        {{4, 9}, [&] { return VevDeleteMailMsg(session, kAdmin, kGeneral, "None"); }},
        {{4, 17}, [&] { return VevMoveMailMsg(session, kAdmin, kGeneral, "None", VEV_MAIL_WASTEBASKET); }},
        {{4, 66}, [&] { return VevRemoveMailFieldIndex(session, kAdmin, kGeneral, kTopic); }},
    };
    for (const auto& [target, change] : refused) {
        lab.LoseNext(target, VEV_UNREACHABLE);
        EXPECT_THAT(change(), testing::AnyOf(VEV_MAIL_NO_MESSAGE, VEV_MAIL_UNKNOWN_FIELD));
    }
}

} // namespace
} // namespace test

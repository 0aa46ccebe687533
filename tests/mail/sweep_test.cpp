// Every mail procedure whose reply has fields, with that reply cut and garbled.
#include "platform/base/scope_exit.h"
#include "tests/mail/mail_test.h"
#include "tests/support/sweep.h"

namespace test {
namespace {

using Session = VEV_MAIL_SESSION*;

/// The administrator's first message in the sample network.
constexpr const char* kMessage = "M00000000002";

/// A row whose call runs in a session of the administrator's, at a revision.
SweepRow Row(const char* name, lab::Target target, std::function<VEV_STATUS(Session)> call, uint32_t revision = 12)
{
    return {name, target, [=] {
                // The revision is set on every run and before the session starts, because the rows
                // for an older service would otherwise leave theirs to the rows that follow.
                lab::Lab().Command("mail.revision", revision);
                // The start takes a writable buffer, so each run gets a fresh copy of the name.
                std::string service = kMailService;
                Session session = nullptr;
                // If the opening itself fails, as it may in the rows aimed at it, its status is
                // the row's result and there is no session to end.
                if (const VEV_STATUS status = VevStartMailSession(kAdmin, service.data(), Fenced<int16_t>(), &session))
                    return status;
                // The session ends after the call has given its result, whether or not the call
                // succeeded.
                const base::ScopeExit end([&] { VevEndMailSession(session); });
                return call(session);
            }};
}

// For rows whose procedure is already used by the opening of the session, so nothing more has to
// be called.
VEV_STATUS Nothing(Session)
{
    return VEV_OK;
}

// Makes a new id, gives it a recipient and stores the envelope under it. One pass thus reaches
// several procedures, so the row's target decides which of their replies is tested, and its
// revision whether the newer or the older ones are used.
VEV_STATUS Store(Session session)
{
    const Fenced<char> id(VEV_MAIL_ID_SIZE);
    if (const VEV_STATUS status = VevInitNewMailEnvelope(session, id))
        return status;
    VEV_MAIL_ENVELOPE record{};
    base::CopyText(record.originator, kAdmin);
    // The record must carry the id just made, because it is stored under that id.
    base::CopyText(record.id, id.Get());
    VevStoreMailRecipient(session, id, VEV_MAIL_TO, kAnn);
    return VevStoreMailEnvelope(session, kAdmin, kGeneral, id, &record);
}

VEV_STATUS ReadFields(Session session)
{
    const Fenced<char[8]> subject;
    const Fenced<VEV_MAIL_TIME_STAMP> time;
    // Each field has its own memory of exactly the size its value may take, a short text and a
    // time stamp, and both are read by one call.
    VEV_MAIL_FIELD fields[] = {{"+8S0001", 0, ValueAt(*subject), 1}, {"+BS0204", 0, ValueAt(*time), 1}};
    return VevGetMailEnvelopeFields(session, kAdmin, kGeneral, kMessage, fields, 2, Fenced<int16_t>());
}

// Serves two rows, one aimed at the comments and one at the forward. The recipient has to be
// stored first, because a forward without one is refused before any request is sent.
VEV_STATUS Forward(Session session)
{
    char id[VEV_MAIL_ID_SIZE];
    VevDuplicateMailMsg(session, kAdmin, kGeneral, kMessage, id);
    VevStoreMailRecipient(session, id, VEV_MAIL_TO, kAnn);
    // When the comments fail, their status is the result and the forward is not tried.
    if (const VEV_STATUS status = VevStoreMailForwardComments(session, kAdmin, kGeneral, id, "See", 3, 0))
        return status;
    return VevForwardMailMsg(session, kAdmin, kGeneral, id, 0);
}

// Opens a query without any terms and reads from it, so one function serves both the row for the
// opening and the row for the reading.
VEV_STATUS Query(Session session)
{
    const VEV_MAIL_CRITERIA criteria{};
    const VEV_MAIL_QUERY_OPTIONS options{};
    const VEV_MAIL_TYPED_CODE subjectCode{VEV_MAIL_TYPE_TEXT, "+8S0001"};
    const VEV_MAIL_QUERY_FIELDS fields{1, &subjectCode};
    const Fenced<char[8]> subject;
    VEV_MAIL_VALUE room = ValueAt(*subject);
    VEV_MAIL_QUERY_ROW rows[VEV_MAIL_MAX_QUERY_RESULTS] = {{.values = &room}};
    uint16_t query = 0;
    const uint16_t value = 0;
    if (const VEV_STATUS status = VevOpenMailQuery(session, kAdmin, kGeneral, &criteria, &options, &query))
        return status;
    return VevExtListMailMsgs(session, kAdmin, kGeneral, "", &fields, 0, 3, &query, &value, Fenced<int16_t>(),
                              Fenced<int16_t>(), rows);
}

VEV_STATUS ReadAccessList(Session session)
{
    const Fenced<char> name(VEV_NAME_SIZE);
    base::CopyText({name.Get(), VEV_NAME_SIZE}, kAnn);
    // Every entry points at the same buffer, so however many names the reply claims, up to the
    // maximum, each has a place to go. The list first sends Ann's name from that buffer, twice,
    // and is then overwritten by the reading.
    std::vector<char*> names(VEV_MAIL_MAX_SHARE_NAMES, name);
    VEV_MAIL_ACCESS_LIST list{2, names.data()};
    VevSetShareMailboxAccess(session, kAdmin, &list);
    return VevGetShareMailboxAccess(session, kAdmin, &list);
}

TEST(MailSweep, SessionsAndMailboxes)
{
    // The result fields are shared by the rows and refer to locals of this test; no row depends on
    // what another has left in them.
    const Fenced<int16_t> count;
    const Fenced<uint16_t> word;
    const Fenced<uint32_t> number;
    Sweep({
        Row("open", {4, 75}, Nothing),
        Row("older open", {36, 25}, Nothing, 6),
        Row("access list", {4, 61}, ReadAccessList),
        Row("share", {4, 60},
            [&](Session s) {
                // Ann's mailbox must first admit the administrator by name, or the share would be
                // refused before its reply could be tested.
                char* names[] = {const_cast<char*>(kAdmin)};
                const VEV_MAIL_ACCESS_LIST list{1, names};
                VevSetShareMailboxAccess(s, kAnn, &list);
                return VevShareMailSession(s, kAnn, 0, Fenced<char>(VEV_NAME_SIZE), number, number);
            }),
        Row("new mail", {4, 3}, [&](Session s) { return VevCountNewMailMsgs(s, kAdmin, word); }),
        Row("mailboxes", {4, 27},
            [&](Session s) { return VevListMailboxes(s, Fenced<char[VEV_NAME_SIZE]>(15), 0, 15, count, count); }),
        Row("statistics", {4, 5},
            [](Session s) { return VevGetMailboxStats(s, kAnn, "", Fenced<VEV_MAIL_MAILBOX_INFO>()); }),
        Row("statistics 2", {4, 34},
            [](Session s) { return VevGetMailboxStats2(s, kAnn, "", Fenced<VEV_MAIL_MAILBOX_INFO2>()); }),
        Row("verify move", {4, 29}, [&](Session s) { return VevVerifyMailboxMove(s, "", word, word, word); }),
        Row("settings", {19, 4}, [](Session s) { return VevGetUserMailInfo2(s, kAnn, Fenced<VEV_MAIL_USER_INFO2>()); }),
        Row("notification", {4, 78}, [&](Session s) { return VevRedirectMailNotification(s, kAdmin, 1, number); }),
        Row("changes", {4, 59},
            [&](Session s) {
                // The position goes in and comes out, so it is set back to 0 on each run.
                // Otherwise a run would start where a damaged reply had left it.
                return VevGetMailChangeRecords(s, kAdmin, &(*number = 0), Fenced<VEV_MAIL_CHANGE_RECORD>(5), count);
            }),
        Row("time", {7, 12}, [&](Session) { return VevGetTime(number, count, Fenced<char>(4)); }),
    });
}

TEST(MailSweep, EnvelopesAndContent)
{
    const Fenced<int16_t> count;
    const Fenced<uint16_t> position;
    // One call serves two rows: at the usual revision it is aimed at {4, 63}, and at revision 6 at
    // {4, 6}.
    const auto size = [](Session s) {
        return VevGetMailBodyPartSize(s, kAdmin, kGeneral, kMessage, 0, Fenced<uint32_t>());
    };
    Sweep({
        Row("new id", {36, 30}, Store),
        Row("store fields", kStoreFields, Store),
        Row("store legacy", {36, 13}, Store, 6),
        Row("finish legacy", {36, 14}, Store, 6),
        Row("read fields", {4, 54}, ReadFields),
        Row("read legacy", {4, 7},
            [](Session s) { return VevGetMailEnvelope(s, kAdmin, kGeneral, kMessage, Fenced<VEV_MAIL_ENVELOPE>()); }),
        Row("list fields", {4, 68},
            [&](Session s) {
                return VevListMailEnvelopeFields(s, kAdmin, kGeneral, kMessage, Fenced<VEV_MAIL_FIELD_INFO>(3), 0, 3,
                                                 count, count);
            }),
        Row("piece", {4, 8},
            [&](Session s) {
                return VevGetMailBodyPart(s, kAdmin, kGeneral, kMessage, 0, Fenced<char>(1024), 0, count);
            }),
        Row("large piece", {4, 67},
            [&](Session s) {
                // The buffer is four times that of the row above, to suit the larger piece this
                // call may deliver.
                return VevGetMailBodyPart2(s, kAdmin, kGeneral, kMessage, 0, Fenced<char>(4096), 0, count);
            }),
        Row("store piece", {36, 52},
            [](Session s) { return VevStoreMailBodyPart2(s, kAdmin, kGeneral, kMessage, 1, "a", 1, 0, 0, 0); }),
        Row("size", {4, 63}, size),
        Row("older size", {4, 6}, size, 6),
        Row("information", {4, 35},
            [&](Session s) {
                // Set back to 0 for the same reason as the position in the change records.
                return VevGetMailMsgInfo(s, kAdmin, kGeneral, kMessage, Fenced<char>(1024), &(*position = 0), count);
            }),
    });
}

TEST(MailSweep, MessagesAndFolders)
{
    const Fenced<int16_t> count;
    const Fenced<uint16_t> word;
    Sweep({
        Row("comments", {4, 45}, Forward),
        Row("forward", {4, 46}, Forward),
        Row("run query", {4, 56}, Query),
        Row("read query", {4, 58}, Query),
        Row("copy", {4, 82},
            [](Session s) { return VevCopyMailMsg(s, kAdmin, kGeneral, kMessage, kGeneral, Fenced<char>(32)); }),
        Row("messages", {4, 21},
            [&](Session s) {
                return VevListMailMsgs(s, kAdmin, kGeneral, Fenced<VEV_MAIL_MSG_SUMMARY>(2), 0, 2, count, count, 0);
            }),
        Row("masked", {4, 47},
            [&](Session s) {
                // All bits are set, so every item is asked for and as much as possible of the
                // reply has to be read.
                uint32_t mask = UINT32_MAX;
                return VevMaskListMailMsgs(s, kAdmin, kGeneral, Fenced<VEV_MAIL_MASKED_MSG>(2), &mask, 0, 2, count,
                                           word, 0);
            }),
        Row("folder lines", {4, 21},
            [&](Session s) {
                // This goes to the same target as the message list above, but the reply is read
                // into another type, so it needs a row of its own.
                return VevListMailFolders(s, kAdmin, Fenced<VEV_MAIL_FOLDER_SUMMARY>(2), 0, 2, count, count);
            }),
        Row("folders", {4, 71},
            [&](Session s) {
                return VevGetMailFolders(s, kAdmin, "", nullptr, 0, 2, count, word, Fenced<VEV_MAIL_FOLDER>(2));
            }),
        Row("tree", {4, 86},
            [&](Session s) {
                return VevGetMailHierFldrs(s, kAdmin, "", 0, 0, 2, count, Fenced<VEV_MAIL_HIER_FOLDER>(2));
            }),
        Row("new tree folder", {4, 87},
            [](Session s) { return VevCreateMailHierFldr(s, kAdmin, "A", "", 0, Fenced<char>(14)); }),
        Row("indexes", {4, 64},
            [&](Session s) {
                // Without an index the list would be empty, and the fields of an entry would never
                // be read from the reply.
                const VEV_MAIL_INDEX_FIELD field{'8', "Topic"};
                VEV_MAIL_INDEX_KEY key{0, 0, 1, "USA"};
                VevAddMailFieldIndex(s, kAdmin, kGeneral, &field, 0, &key);
                return VevListMailFieldIndex(s, kAdmin, kGeneral, Fenced<VEV_MAIL_INDEX_ENTRY>(VEV_MAIL_MAX_INDEXES),
                                             word);
            }),
    });
}

} // namespace
} // namespace test

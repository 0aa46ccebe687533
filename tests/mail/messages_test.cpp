// Stored messages, and the folders that hold them.
#include "tests/mail/mail_test.h"

namespace test {
namespace {

// The tests use this target both to make a forward fail and to count or read the forwards that
// were sent.
constexpr lab::Target kForward{4, 46};

// Carlos is logged in before each test. Receive fills his inbox and Duplicate prepares a forward
// in `id`; the tests then check the returned status and, in many places, the exact bytes of the
// last request. MailFolders below is this same class under a second name, so a change here reaches
// the folder tests too.
class MailMessages : public MailTest {
protected:
    MailMessages() { Become(kCarlos); }

    // Subjects are numbered from 00 in the order of posting, so Receive(25) gives numbers 00 to 24
    // and a message's list position can be read from its subject.
    void Receive(int messages)
    {
        for (int i = 0; i < messages; ++i)
            Post(kCarlos, base::Format("Caf\xE9 %02d", i));
    }

    /// Opens a duplicate of the first message, for Dana.
    void Duplicate(const char* folder, std::string_view comments)
    {
        // A fatal assertion in a helper leaves only the helper; the calling test goes on with
        // whatever `id` then holds.
        ASSERT_EQ(VevDuplicateMailMsg(session, user, folder, Ids(folder).at(0).c_str(), id), VEV_OK);
        // Without a recipient the forward is refused, but the draft survives the refusal: the
        // steps below continue with the same `id`.
        EXPECT_EQ(VevForwardMailMsg(session, user, folder, id, 0), VEV_MAIL_NO_RECIPIENT);
        ASSERT_EQ(VevStoreMailRecipient(session, id, VEV_MAIL_TO, kDana), VEV_OK);
        // The length is passed apart from the text, so zero bytes inside the string_view count as
        // part of the comments.
        ASSERT_EQ(VevStoreMailForwardComments(session, user, folder, id, comments.data(), comments.size(), 0), VEV_OK);
    }
};

TEST_F(MailMessages, AreFiledAndListedInPages)
{
    Receive(25);
    ASSERT_EQ(VevCreateMailFolder(session, kCarlos, "Projects"), VEV_OK);
    // Ids() is evaluated once, before the first move, so emptying the inbox does not disturb the
    // loop. Moving in listed order also keeps the subjects in order in the new folder.
    for (const std::string& message : Ids())
        ASSERT_EQ(VevMoveMailMsg(session, kCarlos, kGeneral, message.c_str(), "Projects"), VEV_OK);

    const Fenced<VEV_MAIL_MSG_SUMMARY> messages(23);
    // The array has room for exactly the 23 entries asked for, while the folder holds 25: count
    // tells what was delivered, total what exists.
    ASSERT_EQ(VevListMailMsgs(session, kCarlos, "Projects", messages, 0, 23, &count, &total, 18), VEV_OK);
    EXPECT_EQ(count, 23);
    EXPECT_EQ(total, 25);
    // Octal 10 is 8, the length of "Projects", and 0x0014 is 20, the position where the last page
    // starts. The list therefore took more than one request, and the last one brought entries 20
    // to 22.
    EXPECT_EQ(LastRequest({4, 21}), "\0\10Projects"s + Hex("0014 0000"));
    const VEV_MAIL_MSG_SUMMARY& last = messages.Get()[22];
    // The length is given, so the comparison does not depend on a terminating zero after the three
    // characters.
    EXPECT_EQ(std::string(last.status, 3), "U--");
    EXPECT_STREQ(last.firstText, "Ann@Sales@Acme       ");
    EXPECT_STREQ(last.secondText, "Caf\xE9 22");
    EXPECT_STREQ(last.thirdText, "     5");

    // With 0 the accented letter, E9 in Windows text, is delivered as 82, its code in the DOS code
    // pages. The call returns 0 or 1, which is why 5 comes back as 1 below.
    EXPECT_EQ(VevSetMailIntl(0), 0);
    EXPECT_EQ(VevListMailMsgs(session, kCarlos, "Projects", messages, 0, 1, &count, &total, 0), VEV_OK);
    EXPECT_STREQ(messages->secondText, "Caf\x82 00");
    EXPECT_EQ(VevSetMailIntl(5), 1);

    // The first page is answered and the second is ignored twice, because a single ignored request
    // would be made good by the repeat. The list then reports the time-out instead of passing off
    // its first page as the whole.
    lab.IgnoreNext({4, 21}, {.skip = 1, .times = 2});
    EXPECT_EQ(VevListMailMsgs(session, kCarlos, "Projects", messages, 0, 23, &count, &total, 0), VEV_TIMED_OUT);
}

TEST_F(MailMessages, AreMovedAndDeletedOnceAlsoWhenTheAnswerIsLost)
{
    Receive(1);
    const std::string message = Ids().at(0);
    ASSERT_EQ(VevCreateMailFolder(session, user, "Projects"), VEV_OK);
    // The late answer must still end in VEV_OK. A move simply carried out a second time would no
    // longer find the message in its source folder.
    lab.DelayNext({4, 17});
    EXPECT_EQ(VevMoveMailMsg(session, user, kGeneral, message.c_str(), "Projects"), VEV_OK);
    lab.DelayNext({4, 9});
    EXPECT_EQ(VevDeleteMailMsg(session, user, "Projects", message.c_str()), VEV_OK);
    // Deleting again in a new call fails, so the VEV_OK above cannot come from a service that
    // accepts the deletion of absent messages.
    EXPECT_EQ(VevDeleteMailMsg(session, user, "Projects", message.c_str()), VEV_MAIL_NO_MESSAGE);
}

TEST_F(MailMessages, AMaskedListHasTheChosenItemsAndEndsAtAnEmptyPage)
{
    Receive(12);
    const Fenced<VEV_MAIL_MASKED_MSG> messages(20);
    uint32_t mask = 1 << 0 | 1 << 4 | 1 << 8 | 1 << 9 | 1 << 14;
    uint16_t all = 0;
    const auto list = [&] {
        return VevMaskListMailMsgs(session, kCarlos, kGeneral, messages, &mask, 1, 20, &count, &all, 0);
    };
    ASSERT_EQ(list(), VEV_OK);
    // The list starts at position 1, so 12 messages leave 11, and index 10 of the result is the
    // message numbered 11.
    EXPECT_EQ(count, 11);
    EXPECT_EQ(all, 12);
    const VEV_MAIL_MASKED_MSG& last = messages.Get()[10];
    EXPECT_THAT((std::vector<std::string>{last.status, last.textA, last.textB, last.textE}),
                ElementsAre("U -  ", "Caf\xE9 11", "", kCarlos));
    EXPECT_THAT(last.numbers, ElementsAre(5, 0, 0, 0, 0));

    // Every request now gets this same answer, which brings no entries although it ends in 0x0063,
    // or 99. A loop that went on until it had its 20 entries would never finish.
    lab.ReplaceNext({4, 47}, "0002 0000 00000001 0000 0063", kAlways);
    EXPECT_EQ(list(), VEV_OK);
    EXPECT_EQ(count, 0);
}

TEST_F(MailMessages, AForwardArrivesWithItsCommentsUnlessAListIsRefused)
{
    Receive(1);
    const std::string source = Ids().at(0);
    Duplicate(kGeneral, "See ");
    // The final 1 adds to the stored comments, where the 0 in Duplicate began them: Dana later
    // reads "See " and "this: " as one text in front of "Hello". The 6 is the length without the
    // terminating zero.
    ASSERT_EQ(VevStoreMailForwardComments(session, kCarlos, kGeneral, id, "this: ", 6, 1), VEV_OK);
    lab.FailNext(kForward, VEV_MAIL_NO_RECIPIENT);
    EXPECT_EQ(VevForwardMailMsg(session, kCarlos, kGeneral, id, 0), VEV_MAIL_NO_RECIPIENT);
    // The refused forward is counted once, so a refusal is not repeated, and the attempt without a
    // recipient in Duplicate sent no request at all.
    EXPECT_THAT(lab.Requests(kForward), SizeIs(1));

    ASSERT_EQ(VevStoreMailRecipient(session, id, VEV_MAIL_BCC, kAnn), VEV_OK);
    ASSERT_EQ(VevForwardMailMsg2(session, kCarlos, kGeneral, id, 3, '4'), VEV_OK);
    // Strings follow their length and are padded to an even size: "General" has 7 bytes and gets a
    // zero, while the source id has 12 (octal 14) and gets none. Only Ann is named, in 0x000E or
    // 14 bytes. Dana also receives the message, so her list went in an earlier request.
    EXPECT_EQ(LastRequest(kForward), "\0\7General\0\0\14"s + source + Hex("C003 000E") + kAnn + Hex("FFFF 0000"));
    // Compose puts a new draft in `id`. It was not made by duplicating a message, so there is
    // nothing to forward.
    Compose(kDana);
    EXPECT_EQ(VevForwardMailMsg(session, kCarlos, kGeneral, id, 0), VEV_MAIL_NO_MESSAGE);
    Become(kDana);
    ASSERT_THAT(Ids(), SizeIs(1));
    EXPECT_EQ(ReadPart(Ids().at(0), VEV_MAIL_TEXT_PART), "See this: Hello");
}

TEST_F(MailMessages, AnOlderServiceGetsTheCommentsWithTheForward)
{
    Receive(1);
    BecomeAtRevision(kCarlos, 4);
    Duplicate(kGeneral, "See\0\0"s);
    // The refused text must not replace the comments stored before it: the forward below still
    // carries "See".
    EXPECT_EQ(VevStoreMailForwardComments(session, kCarlos, kGeneral, id, std::string(1023, 'x').data(), 1023, 0),
              VEV_MAIL_DATA_TOO_LONG);
    ASSERT_EQ(VevForwardMailMsg(session, kCarlos, kGeneral, id, 9), VEV_OK);
    // The two trailing zero bytes are gone and a line end is added, so the length is 5: three
    // letters, CR and LF. The call passes 9, yet the request ends in 1.
    EXPECT_THAT(LastRequest({4, 10}), testing::EndsWith(kDana + "\0\5See\r\n\0\1"s));
    Become(kDana);
    EXPECT_EQ(ReadPart(Ids().at(0), VEV_MAIL_TEXT_PART), "See\r\nHello");
}

TEST_F(MailMessages, AnUndeliverableMessageCanBeRecovered)
{
    VEV_MAIL_ENVELOPE record = Compose("Nobody@Sales@Acme", "Lost");
    ASSERT_EQ(VevStoreMailEnvelope(session, kCarlos, kGeneral, id, &record), VEV_OK);
    ASSERT_EQ(VevSendMailMsg(session, kCarlos, kGeneral, id), VEV_OK);
    // Sending to an unknown user succeeds; the failure only shows as a notice, which is the second
    // message in the folder.
    const std::string notice = Ids().at(1);
    // The recovered message gets a draft of its own and `id` is overwritten with it. The notice
    // keeps the undelivered content until it is detached, after which a further recovery finds
    // nothing.
    ASSERT_EQ(VevRecoverMailUndeliv(session, kCarlos, kGeneral, notice.c_str(), id), VEV_OK);
    ASSERT_EQ(VevGetMailEnvelope(session, kCarlos, kGeneral, id, &record), VEV_OK);
    EXPECT_STREQ(record.subject, "Lost");
    EXPECT_EQ(VevDetachMailUndeliv(session, kCarlos, kGeneral, notice.c_str()), VEV_OK);
    EXPECT_EQ(VevRecoverMailUndeliv(session, kCarlos, kGeneral, notice.c_str(), id), VEV_MAIL_NO_MESSAGE);
}

TEST_F(MailMessages, AreCopiedCertifiedDeletedAndShreddedWithARecordOfIt)
{
    Receive(1);
    const std::string original = Ids().at(0);
    char copy[VEV_MAIL_COPY_ID_SIZE];
    ASSERT_EQ(VevCopyMailMsg(session, kCarlos, kGeneral, original.c_str(), kGeneral, copy), VEV_OK);
    EXPECT_EQ(VevSendMailCertification(session, kCarlos, kGeneral, copy, 3), VEV_MAIL_BAD_PARAMETER);
    EXPECT_EQ(VevSendMailCertification(session, kCarlos, kGeneral, copy, 1), VEV_OK);
    ASSERT_EQ(VevStoreMailBodyPart(session, kCarlos, kGeneral, copy, 1, "file", 4, 0), VEV_OK);
    EXPECT_EQ(VevCopyMailUsrAttachments(session, kCarlos, "/", copy, "/", copy), VEV_MAIL_BAD_PARAMETER);
    // The attachment was stored in the copy alone, so reading it from the first message shows that
    // this call brought it there.
    ASSERT_EQ(VevCopyMailUsrAttachments(session, kCarlos, kGeneral, copy, kGeneral, original.c_str()), VEV_OK);
    EXPECT_EQ(ReadPart(original, 1), "file");
    EXPECT_EQ(VevSendMailNotification(session, kCarlos, "\xE9", 7), VEV_OK);
    // The text is one byte long, converted from E9 to 82 and padded with a zero to an even size;
    // 0007 is the number passed.
    EXPECT_EQ(LastRequest({4, 79}), Hex("0001 8200 0007"));

    Become(kAdmin);
    // Being an administrator is not enough: the same deletion succeeds only after admin access has
    // been requested. Even then, sending from another user's mailbox stays refused.
    EXPECT_EQ(VevDeleteMailMsg(session, kCarlos, kGeneral, copy), VEV_MAIL_BAD_ARGUMENT);
    ASSERT_EQ(VevRequestAdminAccess(session), VEV_OK);
    EXPECT_EQ(VevSendMailMsg(session, kCarlos, kGeneral, copy), VEV_MAIL_BAD_ARGUMENT);
    EXPECT_EQ(VevDeleteMailMsg(session, kCarlos, kGeneral, copy), VEV_OK);
    EXPECT_EQ(VevShredMailMsg(session, kCarlos, kGeneral, original.c_str()), VEV_OK);

    Become(kCarlos);
    EXPECT_THAT(Ids(), IsEmpty());
    // Deleting moved the copy to the wastebasket, while the shredded message is in neither folder.
    EXPECT_THAT(Ids(VEV_MAIL_WASTEBASKET), ElementsAre(copy));
    VEV_MAIL_CHANGE_RECORD changes[VEV_MAIL_CHANGES_PER_CALL] = {{.id = "untouched"}};
    // 99 lies past the last change, so the position comes back as 5 and no record is written; the
    // marker in the first record proves that. Starting again from 3 then gives 5 - 3 = 2 records.
    uint32_t position = 99;
    ASSERT_EQ(VevGetMailChangeRecords(session, kCarlos, &position, changes, &count), VEV_OK);
    EXPECT_EQ(position, 5u);
    EXPECT_STREQ(changes[0].id, "untouched");
    ASSERT_EQ(VevGetMailChangeRecords(session, kCarlos, &(position = 3), changes, &count), VEV_OK);
    EXPECT_EQ(count, 2);
    EXPECT_STREQ(changes[0].folder, VEV_MAIL_WASTEBASKET);
}

TEST_F(MailMessages, AQueryFindsSortsAndDecodes)
{
    // The posting order differs from the alphabetical one, so a result in the order C, D can only
    // come from sorting.
    for (const char* subject : {"D", "B", "A", "C"})
        Post(kCarlos, subject);
    const char* subjectCode = "+8S0001";
    const VEV_MAIL_VALUE b = TextValue("B"), c = TextValue("C"), d = TextValue("D");
    // The middle term joins its neighbours: a subject between B and C, or equal to D. That finds
    // B, C and D but not A, hence the total of 3. The last term also has a second value, but
    // without VEV_MAIL_BETWEEN it is sent empty, as the 0000 after 4400 shows.
    const VEV_MAIL_CRITERION terms[] = {{subjectCode, &b, &c, VEV_MAIL_BETWEEN, VEV_MAIL_COMPARE_FIELD, 9},
                                        {.kind = 2, .connector = 2},
                                        {subjectCode, &d, &c, 0, VEV_MAIL_COMPARE_FIELD}};
    const VEV_MAIL_CRITERIA criteria{3, terms};
    const VEV_MAIL_QUERY_OPTIONS options{0x11, 1, &subjectCode};
    uint16_t query = 0;
    ASSERT_EQ(VevOpenMailQuery(session, kCarlos, kGeneral, &criteria, &options, &query), VEV_OK);
    const std::string code = "\0\7+8S0001\0"s;
    EXPECT_EQ(LastRequest({4, 56}), "\0\7General\0"s + Hex("0003 0001 0000 0006 0000") + code +
                                        Hex("0002 4200 0002 4300  0002 0002 0000 0000 0000 0000 0000") +
                                        Hex("0001 0000 0000 0000") + code + Hex("0002 4400 0000  0001") + code +
                                        Hex("00000011 00 00 0000 0001"));

    // One message's value that cannot be read as asked must not hide the others.
    char subjects[2][8];
    // The 99 is a marker. The subject cannot be read as a number, so that value's length must come
    // back as 0 while the text beside it is still delivered.
    VEV_MAIL_VALUE values[][2] = {{ValueAt(subjects[0]), {99}}, {ValueAt(subjects[1]), {99}}};
    // Only two rows have a values array. That suffices because three messages match and the list
    // starts at position 1; another matching message would need a third array.
    VEV_MAIL_QUERY_ROW rows[VEV_MAIL_MAX_QUERY_RESULTS] = {{.values = values[0]}, {.values = values[1]}};
    const VEV_MAIL_TYPED_CODE wanted[] = {{VEV_MAIL_TYPE_TEXT, subjectCode}, {VEV_MAIL_TYPE_UINT16, subjectCode}};
    const VEV_MAIL_QUERY_FIELDS fields{2, wanted};
    const uint16_t value = 7;
    ASSERT_EQ(VevExtListMailMsgs(session, kCarlos, kGeneral, "", &fields, 1, 5, &query, &value, &count, &total, rows),
              VEV_OK);
    EXPECT_THAT(LastRequest({4, 58}), testing::EndsWith(Hex("0000 0007 0002") + code + code + Hex("0001 0005 0001")));
    EXPECT_EQ(count, 2);
    EXPECT_EQ(total, 3);
    EXPECT_STREQ(subjects[0], "C");
    EXPECT_STREQ(subjects[1], "D");
    EXPECT_EQ(values[1][1].length, 0u);
    EXPECT_EQ(VevCloseMailQuery(session, kCarlos, query), VEV_OK);
}

TEST_F(MailMessages, AFieldThatHasOnlyANameIsSearchedByText)
{
    const VEV_MAIL_VALUE text = TextValue("red");
    uint16_t handle = 0;
    // These names begin somewhat like a field code such as +8S0001 but are not codes. Each must be
    // accepted, with "red" sent as text whose length of 4 includes the terminating zero.
    for (const char* name : {"19 notes", "=9 notes", "#9 Cats", "-9", "Topic"}) {
        const VEV_MAIL_CRITERION term{name, &text, nullptr, 0, VEV_MAIL_COMPARE_FIELD};
        const VEV_MAIL_CRITERIA criteria{1, &term};
        const VEV_MAIL_QUERY_OPTIONS options{};
        ASSERT_EQ(VevOpenMailQuery(session, kCarlos, kGeneral, &criteria, &options, &handle), VEV_OK) << name;
        EXPECT_THAT(LastRequest({4, 56}), HasSubstr("\0\4red\0"s)) << name;
        // No folders are asked for, so there is no array to pass; only the request matters here.
        ASSERT_EQ(VevGetMailFolders(session, kCarlos, name, &text, 0, 0, &count, &handle, nullptr), VEV_OK) << name;
        EXPECT_THAT(LastRequest({4, 71}), HasSubstr("\0\4red\0"s)) << name;
    }

    // A code that would have to be cut is another field's.
    const std::string longCode(VEV_MAIL_FIELD_CODE_SIZE, 'x');
    // The field keeps only a pointer, so longCode has to outlive it.
    VEV_MAIL_FIELD field{.code = longCode.c_str()};
    EXPECT_EQ(VevGetMailEnvelopeFields(session, kCarlos, kGeneral, "1", &field, 1, &detail), VEV_MAIL_BAD_PARAMETER);
    EXPECT_EQ(VevRemoveMailFieldIndex(session, kCarlos, kGeneral, longCode.c_str()), VEV_MAIL_BAD_PARAMETER);
}

using MailFolders = MailMessages;

TEST_F(MailFolders, NamesAreCheckedBeforeAnyRequest)
{
    // Logging in has already sent requests, and without this they would spoil the check at the end
    // that none were made.
    lab.ClearRequests();
    for (const char* name : {"", "   ", "a/b", "a\tb"})
        EXPECT_EQ(VevDeleteMailFolder(session, kCarlos, name), VEV_MAIL_BAD_ARGUMENT) << name;
    // The name has 14 characters, one more than "Thirteen 1234", which a later test renames a
    // folder to. The tree call below reports the same name as a bad argument instead.
    EXPECT_EQ(VevRenameMailFolder(session, kCarlos, "/", "Fourteen123456"), VEV_MAIL_FOLDER_TOO_LONG);
    EXPECT_EQ(VevDeleteMailHierFldr(session, kCarlos, "Fourteen123456", 0), VEV_MAIL_BAD_ARGUMENT);
    EXPECT_EQ(VevDeleteMailHierFldr(session, kCarlos, "A", 4), VEV_MAIL_BAD_PARAMETER);
    // For the empty folder name the last argument decides: 0 meets a reserved folder and 1 is a
    // bad parameter, while 2 is accepted in the tree test.
    EXPECT_EQ(VevEmptyMailHierFldr(session, kCarlos, "", 0), VEV_MAIL_RESERVED_FOLDER);
    EXPECT_EQ(VevEmptyMailHierFldr(session, kCarlos, "", 1), VEV_MAIL_BAD_PARAMETER);
    EXPECT_EQ(VevCreateMailHierFldr(session, kCarlos, "A", VEV_MAIL_WASTEBASKET, 0, id), VEV_MAIL_RESERVED_FOLDER);
    EXPECT_EQ(VevMoveMailHierFldr(session, kCarlos, kGeneral, "A", ""), VEV_MAIL_RESERVED_FOLDER);
    EXPECT_EQ(VevMoveMailHierFldr(session, kCarlos, "A", VEV_MAIL_WASTEBASKET, ""), VEV_MAIL_RESERVED_FOLDER);
    EXPECT_THAT(lab.Requests(), IsEmpty());
}

TEST_F(MailFolders, AreMadeRenamedListedAndDeleted)
{
    Receive(12);
    for (int i = 0; i < 11; ++i)
        ASSERT_EQ(VevCreateMailFolder(session, kCarlos, base::Format("Folder %d", i).c_str()), VEV_OK);
    ASSERT_EQ(VevDeleteMailFolder(session, kCarlos, "Folder 0"), VEV_OK);
    ASSERT_EQ(VevRenameMailFolder(session, kCarlos, "Folder 10", "Thirteen 1234"), VEV_OK);
    ASSERT_EQ(VevSetMailFolderName(session, kCarlos, kGeneral, "In"), VEV_OK);
    // The new name's length of 3 includes its terminating zero, whereas the 7 of "General" does
    // not.
    EXPECT_EQ(LastRequest({4, 72}), "\0\7General\0\0\3In\0"s);

    const Fenced<VEV_MAIL_FOLDER_SUMMARY> summaries(12);
    ASSERT_EQ(VevListMailFolders(session, kCarlos, summaries, 0, 12, &count, &total), VEV_OK);
    // Eleven folders were made and one deleted, so ten of the twelve are this test's own.
    EXPECT_EQ(total, 12);
    // The new name given above does not replace this one; it appears as longName in the other
    // listing.
    EXPECT_STREQ(summaries->name, kGeneral);
    EXPECT_EQ(summaries->messages, 12);
    EXPECT_STREQ(summaries.Get()[11].name, "Thirteen 1234");

    const Fenced<VEV_MAIL_FOLDER> folders(12);
    const VEV_MAIL_VALUE sender = TextValue(kAnn);
    uint16_t state = 0;
    ASSERT_EQ(VevGetMailFolders(session, kCarlos, "", nullptr, 0, 12, &count, &state, folders), VEV_OK);
    EXPECT_EQ(count, 12);
    ASSERT_EQ(VevGetMailFolders(session, kCarlos, "-6S0000", &sender, 0, 12, &count, &state, folders), VEV_OK);
    EXPECT_EQ(count, 1);
    EXPECT_STREQ(folders->longName, "In");
    EXPECT_THAT(folders->values, ElementsAre(12, 12, 0));
}

TEST_F(MailFolders, FormATreeWhoseListingReportsALostPage)
{
    constexpr lab::Target kListTree{4, 86};
    Receive(1);
    // Equal names are allowed side by side. Each call overwrites `id`, so it ends up naming the
    // last folder, which is then moved under General and leaves ten.
    for (int i = 0; i < 11; ++i)
        ASSERT_EQ(VevCreateMailHierFldr(session, kCarlos, "Customers", "", 0, id), VEV_OK);
    ASSERT_EQ(VevMoveMailHierFldr(session, kCarlos, id, kGeneral, "Old customers"), VEV_OK);
    const Fenced<VEV_MAIL_HIER_FOLDER> folders(20);
    const auto list = [&](const char* parent) {
        return VevGetMailHierFldrs(session, kCarlos, parent, 0, 7, 20, &count, folders);
    };
    ASSERT_EQ(list(kGeneral), VEV_OK);
    EXPECT_EQ(count, 1);
    EXPECT_STREQ(folders->folder.longName, "Old customers");
    EXPECT_STREQ(folders->parent, kGeneral);

    lab.IgnoreNext(kListTree, {.skip = 1, .times = 2});
    EXPECT_EQ(list(""), VEV_TIMED_OUT);
    // A refusal with this status ends the list normally with the ten folders of the first page,
    // unlike the time-out above. The last request shows the second page starting at 0x000A, or 10.
    lab.FailNext(kListTree, VEV_MAIL_NO_MESSAGE, {.skip = 1});
    EXPECT_EQ(list(""), VEV_OK);
    EXPECT_EQ(count, 10);
    EXPECT_EQ(LastRequest(kListTree), Hex("0000 0007 000A 0000"));

    ASSERT_EQ(VevDeleteMailHierFldr(session, kCarlos, id, 3), VEV_OK);
    ASSERT_EQ(VevEmptyMailHierFldr(session, kCarlos, "", 2), VEV_OK);
    EXPECT_EQ(LastRequest({4, 90}), Hex("0000 00000002"));
    EXPECT_THAT(Ids(), IsEmpty());
}

TEST_F(MailFolders, KeepIndexes)
{
    // The field and key are taken by value, so each call can be written with braces and still pass
    // their addresses.
    const auto add = [&](VEV_MAIL_INDEX_FIELD field, uint16_t width, VEV_MAIL_INDEX_KEY key) {
        return VevAddMailFieldIndex(session, kCarlos, kGeneral, &field, width, &key);
    };
    EXPECT_EQ(add({'8', "Topic"}, 0, {0, 0, 3, "USA"}), VEV_MAIL_BAD_PARAMETER);
    EXPECT_EQ(add({'8', "Topic"}, 0, {0, 0, 1, "GER"}), VEV_MAIL_BAD_PARAMETER);
    EXPECT_EQ(add({'K', "Topic"}, 0, {0, 0, 1, "USA"}), VEV_MAIL_BAD_PARAMETER);
    ASSERT_EQ(add({'5', "Topic"}, 9, {0, 0, 1, "USA"}), VEV_OK);
    EXPECT_EQ(add({'K', "19 notes"}, 0, {0, 0, 1, "USA"}), VEV_MAIL_BAD_PARAMETER);
    ASSERT_EQ(add({'K', "+8S0001"}, 0, {0, 0, 2, "USA"}), VEV_OK);
    // The index was asked for with type K and width 0, yet 0x38, the character 8, and 0x0050, or
    // 80, are sent. With K a plain name is refused, as the calls before show; a field code is
    // accepted.
    EXPECT_EQ(LastRequest({4, 65}), "\0\7General\0\0\7+8S0001\0"s + Hex("00000038 0050 00000000 00 02 0000"));
    ASSERT_EQ(VevRemoveMailFieldIndex(session, kCarlos, kGeneral, "+8S0001"), VEV_OK);

    const Fenced<VEV_MAIL_INDEX_ENTRY> indexes(VEV_MAIL_MAX_INDEXES);
    uint16_t listed = 0;
    ASSERT_EQ(VevListMailFieldIndex(session, kCarlos, kGeneral, indexes, &listed), VEV_OK);
    ASSERT_EQ(listed, 1);
    EXPECT_STREQ(indexes->code, "Topic");
    EXPECT_EQ(indexes->type, uint32_t{'5'});
    EXPECT_EQ(indexes->width, 9);

    // Seventeen entries of 18 zero bytes.
    lab.ReplaceNext({4, 64}, "0002 0000 0011" + std::string(17 * 18 * 2, '0'), kAlways);
    EXPECT_EQ(VevListMailFieldIndex(session, kCarlos, kGeneral, indexes, &listed), VEV_BAD_MESSAGE);
}

} // namespace
} // namespace test

// Sessions, and the administration of mailboxes and users' settings.
#include "tests/mail/mail_test.h"

namespace test {
namespace {

// Nobody is logged in when these tests begin, so each chooses its user and the way its session
// starts. Some log in and start one by hand to check what the start itself reports and sends;
// others use Become and go on to sharing, retries and change watching. The service name, revision
// and session are kept between calls, so a second start in one test sees what the first left
// behind.
class MailSession : public MailTest {
protected:
    // The service name goes in and comes out. While it is empty the call finds a service and
    // writes its name there, so later starts in the same test ask for that one.
    VEV_STATUS Start(const char* name) { return VevStartMailSession(name, service, &revision, &session); }

    char service[VEV_NAME_SIZE] = "";
    int16_t revision = 0;
};

TEST_F(MailSession, IsOnlyForTheLoggedInUser)
{
    // Three refusals follow without a single request: no login, a name that differs from the login
    // only in the case of one letter, and the end of a session that was never started.
    EXPECT_EQ(Start(kAnn), VEV_MAIL_NOT_LOGGED_IN);
    lab.LogIn(kAnn);
    EXPECT_EQ(Start("ann@Sales@Acme"), VEV_MAIL_BAD_ARGUMENT);
    EXPECT_THAT(lab.Requests(), IsEmpty());
    EXPECT_EQ(VevEndMailSession(session), VEV_MAIL_NO_SESSION);
}

TEST_F(MailSession, WithoutANameUsesTheOwnServerElseSearches)
{
    lab.LogIn(kAnn);
    uint32_t counters[2] = {};
    ASSERT_EQ(VevStartMailSession3(kAnn, service, &revision, &session, &counters[0], &counters[1]), VEV_OK);
    EXPECT_STREQ(service, kMailService);
    EXPECT_THAT(counters, ElementsAre(1, 1));
    EXPECT_EQ(VevEndMailSession(session), VEV_OK);
    EXPECT_EQ(lab.Requests({36, 2}).at(0).body, FromHex("08 000001"));

    // With the port on the user's own server closed, the start has to find a mail service
    // elsewhere. The name must be emptied first, because it still holds the one found above.
    lab.ClosePort("S1", VEV_SERVICE_MAIL);
    service[0] = '\0';
    ASSERT_EQ(VevStartMailSession2(kAnn, service, &revision, &session, &counters[0], &counters[1]), VEV_OK);
    EXPECT_STREQ(service, "Mail@Support@Acme");
}

TEST_F(MailSession, TheRevisionDecidesWhatIsOffered)
{
    const struct {
        uint32_t lab;
        int16_t reported;
        VEV_STATUS adminAccess;
        VEV_STATUS capability;
    } cases[] = {{12, 12, VEV_OK, VEV_OK},
                 {6, 6, VEV_OK, VEV_MAIL_NO_CAPABILITY},
                 {0, -1, VEV_MAIL_OLD_SERVICE, VEV_MAIL_NO_CAPABILITY}};
    lab.LogIn();
    // Only bit 1 is set. Number 33 is asked below because it would meet the same bit if it wrapped
    // round at 32.
    lab.Command("mail.capabilities", 1 << 1);
    for (const auto& expected : cases) {
        lab.Command("mail.revision", expected.lab);
        ASSERT_EQ(Start(kAdmin), VEV_OK);
        EXPECT_EQ(revision, expected.reported);
        EXPECT_EQ(VevRequestAdminAccess(session), expected.adminAccess);
        EXPECT_EQ(VevIsMailCapabilitySupported(session, 1), expected.capability);
        EXPECT_EQ(VevIsMailCapabilitySupported(session, 0), VEV_MAIL_NO_CAPABILITY);
        EXPECT_EQ(VevIsMailCapabilitySupported(session, 33), VEV_MAIL_NO_CAPABILITY);
        // The exchange clears the fixture's pointer in the same step, so no ended session is left
        // in it for the next turn.
        EXPECT_EQ(VevEndMailSession(std::exchange(session, nullptr)), VEV_OK);
    }
    EXPECT_EQ(lab.Command("mail.sessions"), "0");
}

TEST_F(MailSession, AFailedStartLeavesNothingAndDisturbsNoOtherSession)
{
    Become(kAdmin);
    lab.ClearRequests();
    lab.FailNext({4, 75}, VEV_MAIL_NOT_LOGGED_IN);
    base::CopyText(service, kMailService);
    // The pointer starts out equal to the live session, so the null afterwards must have been
    // written by the failed start. The live session itself is still held in `session` and is used
    // below.
    VEV_MAIL_SESSION* second = session;
    EXPECT_EQ(VevStartMailSession(kAdmin, service, &revision, &second), VEV_MAIL_NOT_LOGGED_IN);
    EXPECT_EQ(second, nullptr);
    EXPECT_THAT(lab.Requests({36, 2}), IsEmpty());

    // A membership test and the request itself: the directory session did not have to be opened again.
    lab.ClearRequests();
    EXPECT_EQ(VevEmptyMailbox(session, kDana), VEV_OK);
    EXPECT_THAT(lab.Requests(), SizeIs(2));
}

TEST_F(MailSession, AMailboxIsSharedOnlyOnceItsOwnerAllowsIt)
{
    char name[VEV_NAME_SIZE];
    uint32_t messages = 0;
    uint32_t unread = 0;
    uint16_t newMail = 0;
    Become(kDana);
    // Dana has not been let in yet, so both sharing and counting in Ann's mailbox are refused. The
    // same count succeeds once Ann has listed her.
    EXPECT_EQ(VevShareMailSession(session, kAnn, 0, name, &messages, &unread), VEV_MAIL_NOT_ADMINISTRATOR);
    EXPECT_EQ(VevCountNewMailMsgs(session, kAnn, &newMail), VEV_MAIL_BAD_ARGUMENT);

    Become(kAnn);
    char* names[VEV_MAIL_MAX_SHARE_NAMES] = {const_cast<char*>(kDana)};
    VEV_MAIL_ACCESS_LIST list{1, names};
    ASSERT_EQ(VevSetShareMailboxAccess(session, kAnn, &list), VEV_OK);
    // Reading the list writes names through these pointers. The entry still points at the constant
    // kDana, so it must be given a writable buffer first.
    names[0] = name;
    ASSERT_EQ(VevGetShareMailboxAccess(session, kAnn, &list), VEV_OK);
    EXPECT_EQ(list.count, 1);
    EXPECT_STREQ(name, kDana);

    Become(kDana);
    ASSERT_EQ(VevShareMailSession2(session, kAnn, 0, name, &messages, &unread), VEV_OK);
    EXPECT_EQ(VevCountNewMailMsgs(session, kAnn, &newMail), VEV_OK);
    EXPECT_EQ(newMail, 1);
    VEV_MAIL_ENVELOPE record = Compose(kCarlos);
    ASSERT_EQ(VevStoreMailEnvelope(session, kAnn, kGeneral, id, &record), VEV_OK);
    ASSERT_EQ(VevGetMailEnvelope(session, kAnn, kGeneral, id, &record), VEV_OK);
    // Dana stored the message, but in Ann's mailbox, so Ann is its originator.
    EXPECT_STREQ(record.originator, kAnn);

    // At revision 7 the second form of sharing is not available. An administrator can still switch
    // the session to a user's mailbox, though not to the service's own, and can then count there.
    BecomeAtRevision(kAdmin, 7);
    EXPECT_EQ(VevShareMailSession2(session, kAnn, 0, name, &messages, &unread), VEV_MAIL_OLD_SERVICE);
    EXPECT_EQ(VevChangeMailboxSession(session, kAdmin, kMailService), VEV_MAIL_BAD_ARGUMENT);
    EXPECT_EQ(VevChangeMailboxSession(session, kAdmin, kAnn), VEV_OK);
    EXPECT_EQ(VevCountNewMailMsgs(session, kAnn, &newMail), VEV_OK);
}

TEST_F(MailSession, OnlyTransportFailuresAreTriedAgainAndOnlyOnce)
{
    constexpr lab::Target kCountNew{4, 3};
    uint16_t newMail = 0;
    Become(kAdmin);
    // One ignored request is repeated and the caller notices nothing; two in a row use up the
    // single repeat and give the time-out.
    lab.IgnoreNext(kCountNew);
    EXPECT_EQ(VevCountNewMailMsgs(session, kAdmin, &newMail), VEV_OK);
    EXPECT_EQ(newMail, 2);
    lab.IgnoreNext(kCountNew, {.times = 2});
    EXPECT_EQ(VevCountNewMailMsgs(session, kAdmin, &newMail), VEV_TIMED_OUT);
    // Here an answer does arrive, and it carries the error as its status, so the request is not
    // repeated. The total of 5 is 2 + 2 + 1.
    lab.FailNext(kCountNew, VEV_TRANSPORT_ERROR);
    EXPECT_EQ(VevCountNewMailMsgs(session, kAdmin, &newMail), VEV_TRANSPORT_ERROR);
    EXPECT_THAT(lab.Requests(kCountNew), SizeIs(5));
    // 0x0010 is 16, the length of the name.
    EXPECT_EQ(BodyOf(lab.Requests(kCountNew).at(0)), Hex("0010") + kAdmin);
}

TEST_F(MailSession, WatchersEachSeeAChangeOnce)
{
    Become(kAnn);
    int16_t changed = 0;
    VevSetGlobalVar(VEV_VAR_NEW_MAIL, "y", 1);
    // The first look reports the change and uses it up, so the second finds none.
    for (const int16_t expected : {1, 0}) {
        EXPECT_EQ(VevIsAnyMailChanges(session, kAnn, &changed), VEV_OK);
        EXPECT_EQ(changed, expected);
    }

    uint32_t slot = 0;
    // There are 32 slots, one for each bit of a 32-bit word, so the next registration fails.
    for (int taken = 0; taken < 32; ++taken)
        ASSERT_EQ(VevRegisterAnyMailChanges2(session, kAnn, 1, &slot), VEV_OK);
    EXPECT_EQ(VevRegisterAnyMailChanges2(session, kAnn, 1, &slot), VEV_MAIL_NO_HANDLE);
    // Freeing slot 5 makes it the only one left. The variable is then set to 0, so the 5 read
    // afterwards must come from the new registration.
    EXPECT_EQ(VevRegisterAnyMailChanges2(session, kAnn, 0, &(slot = 5)), VEV_OK);
    EXPECT_EQ(VevRegisterAnyMailChanges2(session, kAnn, 1, &(slot = 0)), VEV_OK);
    EXPECT_EQ(slot, 5u);

    // Only bit 5 is set in the first word. Slot 4 therefore sees no change, while slot 5 sees one
    // on the first look and none on the second.
    const uint32_t watchers[] = {1 << 5, UINT32_MAX};
    VevSetGlobalVar(VEV_VAR_MAIL_CHANGES, watchers, sizeof watchers);
    for (const auto& [asked, expected] : {std::pair{4, 0}, {5, 1}, {5, 0}}) {
        EXPECT_EQ(VevIsAnyMailChanges2(session, kAnn, asked, &changed), VEV_OK);
        EXPECT_EQ(changed, expected);
    }
}

// The administrator is logged in before each test, and tests about other users switch with Become.
// Several calls are checked in two ways, by the returned status and by reading back the mailbox or
// the user's stored record.
class MailAdministration : public MailTest {
protected:
    MailAdministration() { Become(kAdmin); }

    static lab::Bytes SecurityRecordOf(const char* name)
    {
        lab::Bytes bytes(990);
        VEV_ASSOC_RECORD record;
        // An ASSERT is not possible in a function that returns a value, so a failed read marks the
        // test as failed and the caller goes on with these bytes.
        EXPECT_EQ(VevGetDvAssocRecord(VEV_RECORD_SECURITY, name, VEV_CLASS_USER, &record, nullptr, bytes.data(), 990),
                  VEV_OK);
        return bytes;
    }

    VEV_MAIL_MAILBOX_INFO statistics{};
};

TEST_F(MailAdministration, ListsMailboxesUpToTheMaximum)
{
    for (const char* name : {"V@Sales@Acme", "W@Sales@Acme", "X@Sales@Acme", "Y@Sales@Acme", "Z@Sales@Acme"})
        lab.Command("mail.add-mailbox", kMailService, name);
    // The tuples are start, maximum and expected count. Of 23 mailboxes, starting at 22 leaves one
    // whatever the maximum, and a maximum of 0 still reports the total.
    for (const auto& [start, maximum, expected] : {std::tuple{0, 100, 23}, {0, 15, 15}, {0, 0, 0}, {22, 10, 1}}) {
        const Fenced<char[VEV_NAME_SIZE]> names(maximum);
        ASSERT_EQ(VevListMailboxes(session, names, start, maximum, &count, &total), VEV_OK);
        EXPECT_EQ(count, expected);
        EXPECT_EQ(total, 23);
        // The last name is known only when the list reaches the end, as with 0 + 23 and 22 + 1.
        // The condition also keeps the empty list from reading index -1.
        if (start + count == total) {
            EXPECT_STREQ(names.Get()[count - 1], "Z@Sales@Acme");
        }
    }
    // The low byte, 0x16, is 22, the start position of the last case.
    EXPECT_EQ(LastRequest({4, 27}), Hex("C016"));
}

TEST_F(MailAdministration, EmptiesAMailboxButNotTheServicesOwn)
{
    VEV_MAIL_MAILBOX_INFO2 measured{};
    ASSERT_EQ(VevGetMailboxStats2(session, kAdmin, "", &measured), VEV_OK);
    ASSERT_EQ(VevGetMailboxStats(session, kAdmin, kGeneral, &statistics), VEV_OK);
    EXPECT_EQ(std::pair(measured.info.messages, measured.info.unread), std::pair(uint16_t{3}, uint16_t{2}));
    EXPECT_EQ(measured.measuredSize, statistics.size);

    // The service's own mailbox is recognised in capitals too.
    EXPECT_EQ(VevEmptyMailbox(session, "MAIL@Sales@Acme"), VEV_MAIL_SERVICE_MAILBOX);
    EXPECT_EQ(VevEmptyMailbox(session, std::string(64, 'x').c_str()), VEV_MAIL_NAME_TOO_LONG);
    ASSERT_EQ(VevEmptyMailbox(session, kAnn), VEV_OK);
    // The request does not carry Ann's name.
    EXPECT_EQ(LastRequest({4, 23}), Hex("0000"));
    ASSERT_EQ(VevGetMailboxStats(session, kAnn, "", &statistics), VEV_OK);
    EXPECT_EQ(statistics.messages, 0);
}

TEST_F(MailAdministration, IsRefusedToOthers)
{
    Become(kAnn);
    const VEV_MAIL_USER_INFO settings{500};
    EXPECT_EQ(VevEmptyMailbox(session, kDana), VEV_MAIL_NOT_ADMINISTRATOR);
    EXPECT_EQ(VevSetUserMailInfo(session, kAnn, &settings), VEV_MAIL_NOT_ADMINISTRATOR);
    EXPECT_EQ(VevResetMailFieldIndex(session, kDana, kGeneral), VEV_MAIL_NOT_ADMINISTRATOR);
    // On her own mailbox Ann needs no administrator's rights, and the case of the name does not
    // matter.
    EXPECT_EQ(VevResetMailFieldIndex(session, "ANN@sales@acme", kGeneral), VEV_OK);
    // When the directory cannot answer, the call reports that instead of saying that Ann is not an
    // administrator.
    lab.FailNext({15, 9}, VEV_DV_UNAVAILABLE, kAlways);
    EXPECT_EQ(VevEmptyMailbox(session, kDana), VEV_MAIL_NAME_UNAVAILABLE);
}

TEST_F(MailAdministration, RenamesAndMovesMailboxes)
{
    constexpr const char* kDestination = "Mail@Support@Acme";
    ASSERT_EQ(VevRenameMailbox(session, "Quentin Reed@Sales@Acme", "Ren\xE9@Sales@Acme"), VEV_OK);
    // The new name is sent in capitals and without its accent. Octal 17 is 15, the length of both
    // names here, and each is padded with a zero to an even size.
    EXPECT_EQ(LastRequest({4, 33}), "\0\17RENE@SALES@ACME\0\0\17Mail@Sales@Acme\0"s);

    for (const auto& [from, to] : {std::pair{kAnn, ""}, {"", kAnn}})
        EXPECT_EQ(VevRenameMailbox(session, from, to), VEV_MAIL_BAD_ARGUMENT);

    lab.SetRevision("S2", 39999);
    EXPECT_EQ(VevMoveMailbox(session, "ann@sales@acme", kDestination), VEV_MAIL_OLD_DESTINATION);
    BecomeAtRevision(kAdmin, 4);
    ASSERT_EQ(VevMoveMailbox(session, kAnn, kDestination), VEV_OK);
    EXPECT_THAT(lab.Requests({4, 26}), SizeIs(1));
    // After the move the mailbox can no longer be reached through this session's service.
    EXPECT_NE(VevGetMailboxStats(session, kAnn, "", &statistics), VEV_OK);
    uint16_t values[3];
    ASSERT_EQ(VevVerifyMailboxMove(session, kAnn, &values[0], &values[1], &values[2]), VEV_OK);
    EXPECT_THAT(values, ElementsAre(1, 0, 0));
}

TEST_F(MailAdministration, SettingsChangeOnlyTheirFourBytes)
{
    VEV_MAIL_USER_INFO settings{5, 0, 0, 0};
    ASSERT_EQ(VevSetUserMailInfo(session, kDana, &settings), VEV_OK);
    // The range ends before index 967, so it holds the ten bytes 957 to 966. The four settings
    // bytes are those at 962 to 965, with neighbours on both sides to show that they are left
    // alone.
    lab::Bytes expected = SecurityRecordOf(kDana);
    EXPECT_EQ(lab::Bytes(&expected[957], &expected[967]), FromHex("00 03 FFFFFF 01 15 E8 33 FF"));

    // Marks at the start, inside and at the end of the record would be lost if the next change
    // rebuilt it instead of altering it in place.
    expected[0] = expected[900] = expected[989] = 0x5A;
    ASSERT_EQ(VevSetDvAssocRecord(VEV_RECORD_SECURITY, kDana, VEV_CLASS_USER, expected.data(), 990), VEV_OK);
    settings = {500, 7, 0, 1};
    // They are stored, whether or not the login service hears of it.
    lab.FailNext({VEV_SERVICE_LOGIN, 20}, VEV_NO_MEMORY);
    ASSERT_EQ(VevSetUserMailInfo(session, kDana, &settings), VEV_OK);
    // Only three of the four bytes differ from before; the 33 at index 965 stays as it was.
    std::ranges::copy(FromHex("07 E9 FD"), &expected[962]);
    EXPECT_EQ(SecurityRecordOf(kDana), expected);
    // The settings are cleared first, so the values checked next must come from the call. The 7
    // stored above reads back as 1.
    ASSERT_EQ(VevGetUserMailInfo(session, kDana, &(settings = {})), VEV_OK);
    EXPECT_THAT(settings, testing::FieldsAre(500, 1, 0, 1));

    lab.FailNext({15, 0}, VEV_DV_UNAVAILABLE, kAlways);
    EXPECT_EQ(VevSetUserMailInfo(session, kDana, &settings), VEV_DV_UNAVAILABLE);
    // The failure was set for every request, so it has to be lifted before the record can be read
    // again.
    lab.ClearFaults();
    EXPECT_EQ(SecurityRecordOf(kDana), expected);
}

TEST_F(MailAdministration, DoesNothingForTheNextUser)
{
    const VEV_MAIL_USER_INFO settings{500};
    ASSERT_EQ(VevGetMailboxStats(session, kAnn, "", &statistics), VEV_OK);
    // The logout has not reached the mail service, so the session is still open there.
    for (const bool isLoggedIn : {false, true}) {
        isLoggedIn ? lab.LogIn(kAnn) : lab.LogOut();
        lab.ClearRequests();
        EXPECT_EQ(VevEmptyMailbox(session, kDana), VEV_MAIL_NO_SESSION);
        EXPECT_EQ(VevGetMailboxStats(session, kAnn, "", &statistics), VEV_MAIL_NO_SESSION);
        EXPECT_EQ(VevSetUserMailInfo(session, kDana, &settings), VEV_MAIL_NO_SESSION);
        EXPECT_THAT(lab.Requests(), IsEmpty());
    }
    // Ending the session is still allowed, and it removes the session from the service.
    EXPECT_EQ(VevEndMailSession(std::exchange(session, nullptr)), VEV_OK);
    EXPECT_EQ(lab.Command("mail.sessions"), "0");
}

TEST_F(MailAdministration, SettingsOfTheSecondFormReadBack)
{
    VEV_MAIL_USER_INFO2 read{};
    ASSERT_EQ(VevGetUserMailInfo2(session, kDana, &read), VEV_OK);
    EXPECT_THAT(read, testing::FieldsAre(1000, 0, 1, 1, '3'));
    // The 0 comes last, so it has to replace the 2 stored just before it.
    for (const int16_t priorityClass : {1, 2, 0}) {
        const VEV_MAIL_USER_INFO2 written{VEV_MAIL_HIGHEST_LIMIT, priorityClass, 1, 0, '4'};
        ASSERT_EQ(VevSetUserMailInfo2(session, kDana, &written), VEV_OK);
        ASSERT_EQ(VevGetUserMailInfo2(session, kDana, &read), VEV_OK);
        EXPECT_THAT(read, testing::FieldsAre(VEV_MAIL_HIGHEST_LIMIT, priorityClass, 1, 0, '4'));
    }
    // After the loop `read` holds the highest limit allowed, so adding one gives the smallest
    // value that must be refused.
    ++read.messageLimit;
    EXPECT_EQ(VevSetUserMailInfo2(session, kDana, &read), VEV_MAIL_LIMIT_TOO_HIGH);
}

} // namespace
} // namespace test

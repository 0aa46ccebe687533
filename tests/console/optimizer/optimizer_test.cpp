/*
 * Runs the Dirvale optimizer with its real dialog against a lab network, and checks its reports,
 * the directory afterwards and the requests it sent. The fixture's constructor resets the registry
 * settings and plants faulty lists and nicknames before each test. A test then adds settings,
 * renames or failing requests, and starts a Processing, which runs the optimizer on a second
 * thread while the test works the dialog. Findings wraps a whole run: it waits for the workers,
 * collects their files, closes the dialog and adds the summary. Faults must be set before the run
 * starts, and cleared before the directory is read to judge the result.
 */
#include "console/optimizer/dv_opt.h"
#include "console/optimizer/resource.h"
#include "lab/shared/host_calls.h"
#include "orvex/attributes.h"
#include "orvex/directory_listing.h"
#include "orvex/rpc.h"
#include "platform/base/files.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"
#include "tests/support/lab_test.h"
#include "tests/support/window_driver.h"

namespace {

using namespace test;
using testing::AllOf;
using testing::AnyOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAre;

// A target names a service and one of its procedures. The lab uses it to pick the requests to
// fail, delay, cut or ignore, and to return those it has recorded.
constexpr lab::Target kReadRecord{VEV_SERVICE_DIRECTORY, 0};
constexpr lab::Target kDeleteRecord{VEV_SERVICE_DIRECTORY, 2};
constexpr lab::Target kAddRecord{VEV_SERVICE_DIRECTORY, 3};
constexpr lab::Target kListNames{VEV_SERVICE_DIRECTORY, 6};
constexpr lab::Target kAddMember{VEV_SERVICE_DIRECTORY, 7};
constexpr lab::Target kDeleteMember{VEV_SERVICE_DIRECTORY, 8};
constexpr lab::Target kTestMembership{VEV_SERVICE_DIRECTORY, 9};
constexpr lab::Target kListMembers{VEV_SERVICE_DIRECTORY, 10};
constexpr lab::Target kCompleteName{VEV_SERVICE_DIRECTORY, 15};
constexpr lab::Target kReadAttribute{9004, 41};
constexpr lab::Target kWriteAttribute{9004, 42};
constexpr lab::Target kScanAttributes{9004, 46};
constexpr lab::Target kEmptyMailbox{VEV_SERVICE_MAIL, 23};
constexpr lab::Target kListMailboxes{VEV_SERVICE_MAIL, 27};

constexpr char kSettingsKey[] = "Software\\Tolmar Applications\\Dirvale Zeldesk\\DvOpt";

constexpr char kAdministrators[] = "AdminList@Sales@Acme";
constexpr char kTeam[] = "Team@Sales@Acme";
// The accented letters are single bytes written as escapes, so the encoding of the source cannot
// change them.
constexpr char kJose[] = "Jos\xE9 \xC1lvarez@Sales@Acme";
/// Stands for Don, which stands for Pepe, which stands for the user.
constexpr char kNested[] = "Se\xF1or@Sales@Acme";

/// What the nested nickname holds: a description, and more numbers than one request carries.
const struct {
    VEV_ATTR_ID id;
    uint32_t type;
    // Counts elements, not bytes: 7 characters with the closing null for the string, and 1500
    // integers of 4 bytes for the 6000 bytes.
    uint32_t count;
    std::string bytes;
} kAttributes[] = {
    {{0, 1}, VEV_ATTR_STRING, 7, std::string("Patr\xF3n", 7)},
    {{7, 2000}, VEV_ATTR_INTEGER, 1500, std::string(6000, '\xA5')},
};

using Preparation = std::function<void(ClDvOpt&)>;

// Tests that narrow a run call this or Optimize first and their own setters afterwards, so that
// their choices are the last ones made.
void Audit(ClDvOpt& optimizer)
{
    optimizer.setPattern("Sales@Acme");
    optimizer.setAuditDefaults();
}

void Optimize(ClDvOpt& optimizer)
{
    optimizer.setPattern("Sales@Acme");
    optimizer.setOptimizeDefaults();
}

// A file that cannot be read gives the same empty text as an empty one. Carriage returns are
// dropped, so expected passages can be written with plain line feeds.
std::string TemporaryFile(const std::string& name)
{
    std::string text = base::ReadWholeFile(base::JoinPath(base::TempFolder(), name)).value_or("");
    std::erase(text, '\r');
    return text;
}

/// One run on a thread of its own.
class Processing {
public:
    // The thread works on its own copy of the preparation, so the caller's may go away. The
    // optimizer is created, prepared and run on that thread alone.
    explicit Processing(const Preparation& prepare)
        : m_run([=] {
              ClDvOpt optimizer;
              prepare(optimizer);
              optimizer.Go();
          })
    {
    }

    // The report button is disabled while the workers run, so its being enabled marks the end. The
    // dialog is left open for its counters to be read.
    static Window Finished()
    {
        const auto dialog = Window::Await("Processing ");
        Await("the workers", [&] { return dialog.IsEnabled(IDC_REPORT); });
        return dialog;
    }

    // Has to be called while the processing dialog is open, because report.log reads as empty once
    // that is closed. The file name is the one the fixture writes to the ReportFile setting.
    static std::string Report()
    {
        Finished().Click(IDC_REPORT);
        Window::Await("report.log").Close();
        return TemporaryFile("report.log");
    }

    void Join() const { m_run.Join(); }

private:
    Background m_run;
};

/// What the four workers wrote, and the summary.
std::string Findings(const Preparation& prepare)
{
    const Processing run(prepare);
    const auto dialog = run.Finished();
    std::string findings;
    // The optimizer runs inside the test process, so the id in front of its workers' file names is
    // this process's own.
    for (const char* file : {"lists.out", "nicks.out", "users.out", "services.out"})
        findings += TemporaryFile(base::Format("%lu %s", GetCurrentProcessId(), file));
    // The workers' files are read before the dialog is closed and the summary after it. Keep both
    // reads on their own side of this line.
    dialog.CloseWith(IDCANCEL);
    return findings + TemporaryFile("summary.out");
}

class Optimizer : public AdminTest {
protected:
    Optimizer()
    {
        // Removes the subkeys too, so nothing that an earlier test wrote with Set reaches this
        // one.
        RegDeleteTreeA(HKEY_LOCAL_MACHINE, kSettingsKey);
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, kSettingsKey).WriteString("ReportFile", "report.log");
        AddFaults();
    }

    /// The sample network has a disabled user and an ownerless mailbox already.
    void AddFaults()
    {
        // Gone exists only while the nickname and the membership are made. Deleting it at the end
        // leaves Orphan pointing to, and the team listing, a name that is no longer valid.
        EXPECT_EQ(VevAddDvUser("Gone@Sales@Acme", "secret1", "", "", 1), VEV_OK);
        EXPECT_EQ(VevAddDvNickname("Orphan@Sales@Acme", "Gone@Sales@Acme"), VEV_OK);
        // Don and the nested nickname each point to another nickname, which makes up the "Nested:
        // 2" of the reports.
        EXPECT_EQ(VevAddDvNickname("Don@Sales@Acme", "Pepe@Sales@Acme"), VEV_OK);
        EXPECT_EQ(VevAddDvNickname(kNested, "Don@Sales@Acme"), VEV_OK);
        SetAttributes(kNested);
        // The team gets one member of each kind: a user, a nickname for that same user, an invalid
        // name, a nested nickname and a whole group. Replacing Director by its user therefore
        // meets a name that is already there.
        EXPECT_EQ(VevAddDvList(kTeam, ""), VEV_OK);
        for (const char* member :
             {"Ann@Sales@Acme", "Director@Sales@Acme", "Gone@Sales@Acme", kNested, "*@Support@Acme"})
            EXPECT_EQ(VevAddDvMember(member, kTeam), VEV_OK);
        EXPECT_EQ(VevDeleteDvUser("Gone@Sales@Acme"), VEV_OK);
        // The setup itself added and deleted records. Forgetting those requests lets the tests
        // count only what the optimizer sends.
        lab.ClearRequests();
    }

    static void SetAttributes(const char* nickname)
    {
        for (const auto& [id, type, count, bytes] : kAttributes) {
            // Offset and flags are passed by address, so both start afresh for each attribute.
            uint32_t offset = 0;
            uint32_t flags = 0;
            EXPECT_EQ(
                VevSetSDvAttr(Session(), nickname, VEV_CLASS_NICKNAME, &id, type, &offset, count, bytes.data(), &flags),
                VEV_OK);
        }
    }

    // Returns null after a recorded failure if there is no session. The session is the implicit
    // one, and no test closes it.
    static VEV_DV_SESS* Session()
    {
        VEV_DV_SESS* session = nullptr;
        EXPECT_EQ(VevGetImplicitDvSession(&session), VEV_OK);
        return session;
    }

    static void Rename(const char* from, const char* to)
    {
        // A failed assertion leaves only this helper; the test itself goes on with the failure
        // recorded.
        ASSERT_EQ(VevRenameSDvObj(Session(), VEV_CLASS_USER, from, to), VEV_OK);
    }

    static void Set(const std::string& subkey, const char* name, DWORD value)
    {
        // The inner parentheses make a std::string first, as two character arrays cannot be added.
        // An empty subkey gives a path that ends in a backslash, which addresses the settings key
        // itself.
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, kSettingsKey + ("\\" + subkey)).WriteDword(name, value);
    }

    static Texts MembersOf(const char* list)
    {
        Texts members;
        for (const char* member : orvex::DirectoryListing::Members(nullptr, list))
            members.push_back(member);
        return members;
    }

    static Texts Team() { return MembersOf(kTeam); }

    /// Empty when there is no such nickname.
    static std::string TargetOf(const char* nickname)
    {
        // The status of the lookup is ignored, so the record starts zeroed and a failed lookup
        // reads as an empty target. A fault still in force would look like a missing nickname too.
        VEV_ASSOC_RECORD record{};
        VevGetDvAssocRecord(VEV_RECORD_MAIN, nickname, VEV_CLASS_NICKNAME, &record, nullptr, nullptr, 0);
        return record.nickname.target;
    }

    static void ExpectAttributesKept()
    {
        // Copies each entry, because the call takes writable addresses of the id, type and count,
        // while the table is constant.
        for (auto [id, type, count, bytes] : kAttributes) {
            // Neither expected value contains a question mark, so bytes that the call leaves
            // unwritten show up as a difference.
            std::string value(bytes.size(), '?');
            uint32_t offset = 0;
            uint32_t flags = 0;
            EXPECT_EQ(VevGetSDvAttr(Session(), kNested, VEV_CLASS_NICKNAME, &id, &type, &offset, &count, value.data(),
                                    &flags),
                      VEV_OK);
            // Compares inside EXPECT_TRUE, which keeps a failure from printing thousands of bytes.
            EXPECT_TRUE(value == bytes) << "attribute " << id.attribute;
        }
    }

    void ExpectNothingValidLost()
    {
        // Faults set for good would otherwise hit the lookups below and look like lost data.
        lab.ClearFaults();
        ExpectAttributesKept();
        // The nested nickname may have been kept or replaced by its user, depending on how far the
        // run got. Either way the user is still on the list.
        EXPECT_THAT(Team(), AllOf(Contains("Ann@Sales@Acme"), Contains("*@Support@Acme"),
                                  AnyOf(Contains(kNested), Contains(kJose))));
        for (const char* nickname : {kNested, "Don@Sales@Acme", "Director@Sales@Acme"})
            EXPECT_NE(TargetOf(nickname), "") << nickname;
        // Quentin Reed's is the one mailbox that may be emptied, with the name in either case. A
        // run that emptied none passes as well.
        for (const lab::Request& request : lab.Requests(kEmptyMailbox))
            EXPECT_THAT(std::string(request.body.begin(), request.body.end()),
                        AnyOf(HasSubstr("Quentin"), HasSubstr("QUENTIN")));
    }
};

TEST_F(Optimizer, AuditReportsEverythingAndChangesNothing)
{
    // Switches the repairs on in the registry, to show that an audit changes nothing even then.
    Set("Lists", "ReplaceNicks", 1);
    Set("Lists", "RemoveOld", 1);
    Set("Nicknames", "CleanOrphaned", 1);
    Set("Nicknames", "ReplaceNested", 1);
    Set("Services", "CleanMailboxes", 1);
    const Processing run(Audit);
    const auto dialog = run.Finished();
    dialog.Screenshot("optimizer");
    EXPECT_EQ(dialog.Text(), "Processing *@Sales@Acme");
    EXPECT_EQ(dialog.Text(IDCANCEL), "Done");
    EXPECT_EQ(dialog.Text(IDC_USER_STATUS), "Processing Complete");
    EXPECT_EQ(dialog.Text(IDC_USERS), "17");
    EXPECT_EQ(dialog.Text(IDC_ORPHANED_MAILBOXES), "1");

    // Not from the current folder.
    dialog.Click(IDC_OPTIMIZER_HELP);
    EXPECT_THAT(lab::HostCalls("help"), Contains(HasSubstr("C:\\Orvex\\DVOPT.hlp")));

    const std::string report = run.Report();
    // The totals follow from the planted faults: the invalid list member is Gone, and the two
    // nicknames on lists are Director and the nested one. Among the nicknames Orphan is orphaned,
    // while Don and the nested one are nested. The list inside a list is Export in Managers.
    for (const char* passage : {
             "Dirvale Optimizer Report for *@Sales@Acme\n\nGroups processed.\n\tSales@Acme\n\nDirvale List Results\n\n",
             "=\nManagers@Sales@Acme\n\tExport@Sales@Acme is a list\n",
             "\tDirector@Sales@Acme is a nickname for Ann@Sales@Acme\n",
             "\tGone@Sales@Acme is not a valid DV name\n",
             "Peter Novak@Sales@Acme\n\tAccount Disabled\n\tLast Login > 60 days\n",
             "Orphan@Sales@Acme does not reference a valid DV name\n",
             "Don@Sales@Acme is nested\n",
             "=\nMail@Sales@Acme\n\tQuentin Reed@Sales@Acme is not a valid DV name\n\nDirvale Optimizer Summary",
             "Lists: 5\n\tInvalid: 1\n\tDeleted: 0\n\tNested: 1\n\tNicknames: 2\n\tReplaced: 0\n\n"
             "Nicks: 6\n\tOrphaned: 1\n\tDeleted: 0\n\tNested: 2\n\tReplaced: 0\n\nUsers: 17\n\tDisabled: 1\n",
         })
        EXPECT_THAT(report, HasSubstr(passage));
    EXPECT_THAT(report, Not(HasSubstr("not checked")));
    // These are the requests that would change a list, a nickname or a mailbox.
    for (const lab::Target change : {kDeleteRecord, kAddRecord, kAddMember, kDeleteMember, kEmptyMailbox})
        EXPECT_THAT(lab.Requests(change), IsEmpty());

    dialog.CloseWith(IDCANCEL);
    run.Join();
    // The report is gone from the temporary folder once the dialog is closed.
    EXPECT_EQ(TemporaryFile("report.log"), "");
    // Asked after Join, when the run must have closed each mail session it opened.
    EXPECT_EQ(lab.Command("mail.sessions"), "0");
}

TEST_F(Optimizer, AnAdministratorWhoWasRenamedStaysOnTheList)
{
    // The list still holds the old name, which no longer resolves and would count as an invalid
    // member to be removed. That would cost the user running the optimizer the administrator's
    // rights.
    Rename(lab::kAdministrator, "Chief@Sales@Acme");
    EXPECT_THAT(Findings(Optimize),
                HasSubstr("\tAdmin@Sales@Acme is not a valid DV name\n\tIt stays on the list, because you are"));
    EXPECT_THAT(MembersOf(kAdministrators), ElementsAre(lab::kAdministrator));
}

TEST_F(Optimizer, ANicknameThatMakesTheUserAnAdministratorStaysNested)
{
    const auto nicknamesOnly = [](ClDvOpt& optimizer) {
        Optimize(optimizer);
        optimizer.setLists(0);
        optimizer.setUsers(0);
        optimizer.setServices(0);
    };
    // The nickname goes onto the list before the administrator comes off it, because the
    // administrator is still the one logged in. Afterwards the user has the rights only through
    // the chain of nicknames.
    ASSERT_EQ(VevAddDvMember(kNested, kAdministrators), VEV_OK);
    ASSERT_EQ(VevDeleteDvMember(lab::kAdministrator, kAdministrators), VEV_OK);
    lab.LogIn(kJose);
    EXPECT_THAT(Findings(nicknamesOnly), HasSubstr("is nested\n\tIt stays nested, because you may be"));
    EXPECT_EQ(TargetOf(kNested), "Don@Sales@Acme");

    // Named directly, the user no longer depends on the chain, so both nested nicknames can be
    // replaced.
    ASSERT_EQ(VevAddDvMember(kJose, kAdministrators), VEV_OK);
    EXPECT_THAT(Findings(nicknamesOnly), HasSubstr("\tReplaced: 2\n"));
}

TEST_F(Optimizer, MailIsKeptUnlessARenameIsRuledOut)
{
    Rename("Ann@Sales@Acme", "Anne@Sales@Acme");
    // Into a group that is not examined.
    Rename("Maya Rosen@Sales@Acme", "Maya@Support@Acme");
    // As long as former names cannot be read, a mailbox without an owner may belong to somebody
    // who was renamed, so it must be kept.
    lab.FailNext(kReadAttribute, VEV_DV_NO_MEMORY, kAlways);
    EXPECT_THAT(Findings(Optimize), HasSubstr("former names cannot be read"));
    lab.ClearFaults();
    EXPECT_THAT(Findings(Optimize), AllOf(HasSubstr("it is the former name of Anne@Sales@Acme"),
                                          HasSubstr("it is the former name of Maya@Support@Acme")));

    // Now the directory forgets the first of the names, and a nickname for it leads nowhere.
    ASSERT_EQ(VevAddDvNickname("Ann@Sales@Acme", "Anne@Sales@Acme"), VEV_OK);
    Rename("Anne@Sales@Acme", "Annette@Sales@Acme");
    // Optimizing deletes orphaned nicknames, so the second run has to keep the mail in a directory
    // that the first may have changed.
    for (int run = 0; run < 2; ++run) {
        EXPECT_THAT(
            Findings(Optimize),
            HasSubstr("\tAnn@Sales@Acme is not a valid DV name\n\tIts mail is kept, because it may be an earlier "));
    }
    // Covers all four runs of the test: not even Quentin Reed's mailbox may be emptied.
    EXPECT_THAT(lab.Requests(kEmptyMailbox), IsEmpty());
}

TEST_F(Optimizer, MailIsKeptWhereTheServerNotesNoFormerNames)
{
    // One server at a time gets the other revision, to show that a single such server is enough to
    // keep the mail.
    for (const char* server : {"S1", "S2"}) {
        SCOPED_TRACE(server);
        // Brings back the sample network without the planted faults. They are not needed here,
        // since the sample has an ownerless mailbox itself.
        lab.Reset();
        lab.LogIn();
        lab.SetRevision(server, 52000);
        EXPECT_THAT(Findings(Optimize), HasSubstr("notes no former names"));
        EXPECT_THAT(lab.Requests(kEmptyMailbox), IsEmpty());
    }
}

TEST_F(Optimizer, MailIsKeptWhenTheUsersOfAGroupAreNotListed)
{
    // Counts the listing requests that must succeed before the one for the Support group. It
    // depends on the order and number of the optimizer's requests, and has to be adjusted when
    // those change.
    constexpr uint32_t kListingsBeforeSupport = 9;
    Rename("Ann@Sales@Acme", "Anne@Support@Acme");
    lab.FailNext(kListNames, VEV_DV_NO_SUCH_GROUP, {.skip = kListingsBeforeSupport});
    // With the other workers off, no listing of theirs can shift the count of requests to skip.
    const auto mailOnly = [](ClDvOpt& optimizer) {
        Optimize(optimizer);
        optimizer.setLists(0);
        optimizer.setNicks(0);
        optimizer.setUsers(0);
    };
    EXPECT_THAT(Findings(mailOnly), HasSubstr("former names cannot be read"));
    EXPECT_THAT(lab.Requests(kEmptyMailbox), IsEmpty());
}

TEST_F(Optimizer, AnOwnerWhoCannotBeLookedUpIsReported)
{
    const auto mailOnly = [](ClDvOpt& optimizer) {
        Optimize(optimizer);
        optimizer.setLists(0);
        optimizer.setNicks(0);
        optimizer.setUsers(0);
    };
    // The mailbox is still there after the refusal, so the second run comes to it again.
    lab.FailNext(kEmptyMailbox, VEV_ACCESS_DENIED);
    EXPECT_THAT(Findings(mailOnly), HasSubstr("emptying mailbox Quentin Reed@Sales@Acme"));
    // The last question is about the mailbox that would be emptied.
    const uint32_t questions = lab.Requests(kCompleteName).size();
    // The count covers just the first run, since the constructor cleared the requests. The second
    // run asks the same questions, so with 5 of them 4 are let through and the fifth fails.
    lab.FailNext(kCompleteName, VEV_DV_UNAVAILABLE, {.skip = questions - 1});
    EXPECT_THAT(Findings(mailOnly), HasSubstr("VevFormatSDvName(Quentin Reed@Sales@Acme): error = 1037"));
}

TEST_F(Optimizer, RepairLeavesNothingForTheNextAudit)
{
    // With Quentin Reed's mailbox these make the 111 that the summary must show as orphaned and
    // emptied.
    for (int i = 0; i < 110; ++i)
        lab.Command("mail.add-mailbox", "Mail@Sales@Acme", "Leaver" + std::to_string(i) + "@Sales@Acme");
    ASSERT_EQ(VevAddDvMember("Docs@Sales@Acme[bob]", kTeam), VEV_OK);
    // The part in brackets must survive the replacement, which makes this a different member from
    // plain Ann.
    ASSERT_EQ(VevAddDvMember("Director@Sales@Acme[boss]", kTeam), VEV_OK);
    EXPECT_THAT(Findings(Optimize), AllOf(HasSubstr("Ann@Sales@Acme is already a member\n"),
                                          HasSubstr("Successfully emptied mailbox Quentin Reed@Sales@Acme.\n"),
                                          HasSubstr("\tOrphaned: 111\n\tEmptied: 111\n")));
    // Gone is removed, and Director disappears because Ann is on the list already. Director[boss]
    // becomes Ann[boss], and the nested nickname becomes its user.
    EXPECT_THAT(Team(), UnorderedElementsAre("Ann@Sales@Acme", "Ann@Sales@Acme[boss]", "Docs@Sales@Acme[bob]", kJose,
                                             "*@Support@Acme"));
    EXPECT_EQ(TargetOf(kNested), kJose);
    ExpectAttributesKept();
    EXPECT_EQ(TargetOf("Orphan@Sales@Acme"), "");
    // The one nested entry left is the list inside a list, which is not repaired. Of the 6
    // nicknames 5 remain, because Orphan was deleted.
    EXPECT_THAT(Findings(Audit), AllOf(HasSubstr("\tInvalid: 0\n\tDeleted: 0\n\tNested: 1\n\tNicknames: 0\n"),
                                       HasSubstr("Nicks: 5\n\tOrphaned: 0\n\tDeleted: 0\n\tNested: 0\n")));
}

TEST_F(Optimizer, FailedRequestLosesNothingAndIsReported)
{
    const struct {
        lab::Target target;
        lab::Occasion when;
        const char* finding;
        // Rows that give no status of their own time out, which the findings show as err = 163.
        VEV_STATUS status = VEV_TIMED_OUT;
    } cases[] = {
        {kCompleteName, kAlways, "Gone@Sales@Acme was not checked: err = 163"},
        {kReadRecord, kAlways, "Admin@Sales@Acme was not checked: err = 163"},
        {kListNames, {.skip = 2, .times = UINT32_MAX}, "*@Sales@Acme was not checked completely:\n\tVevListSDvNames"},
        {kListMembers, kAlways, "Team@Sales@Acme was not checked completely"},
        {kListMailboxes, kAlways, "Mail@Sales@Acme was not checked completely"},
        {kAddMember, kAlways, "VevAddSDvMember: err = 163"},
        {kScanAttributes, kAlways, "It stays nested, because its attributes cannot be read: err = 163"},
        {kDeleteRecord, kAlways, "VevDeleteSDvNickname: err = 163"},
        {kWriteAttribute, {}, "\tNested: 2\n\tReplaced: 2\n", VEV_DV_ACCESS_DENIED},
        {kAddRecord,
         {},
         "adding Don@Sales@Acme\nDon@Sales@Acme still stands for Pepe@Sales@Acme",
         VEV_DV_ACCESS_DENIED},
    };
    for (const auto& [target, when, finding, status] : cases) {
        SCOPED_TRACE(finding);
        // The reset also removes what the constructor planted, so the faults are added again. The
        // failure is set only after that, or the setup would run into it.
        lab.Reset();
        lab.LogIn();
        AddFaults();
        lab.FailNext(target, status, when);
        EXPECT_THAT(Findings(Optimize), HasSubstr(finding));
        ExpectNothingValidLost();
    }
}

TEST_F(Optimizer, DeletionWhoseAnswerIsLostIsUndone)
{
    // The record may be deleted although the optimizer never hears of it, so it must put the
    // nickname back instead of taking the error for "nothing happened".
    lab.CutNext(kDeleteRecord, 0, kAlways);
    EXPECT_THAT(Findings(Optimize), HasSubstr("Don@Sales@Acme still stands for Pepe@Sales@Acme"));
    ExpectNothingValidLost();
}

TEST_F(Optimizer, ADescriptionThatIsLostIsInTheReport)
{
    // The nickname can be added again but its attributes cannot. The report must then carry the
    // text of the description, which is attribute 0:1 in the table above.
    lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED, kAlways);
    EXPECT_THAT(Findings(Optimize), HasSubstr("attribute 0:1 could not be restored: err = 1033\n\tPatr\xF3n"));
}

TEST_F(Optimizer, ARepairWhoseAnswerIsLateIsNoFailure)
{
    // Goes through each kind of repairing request. A change may have taken effect before its late
    // answer arrives, so the optimizer must count it as done and report no error.
    for (const lab::Target target :
         {kDeleteRecord, kAddRecord, kAddMember, kDeleteMember, kWriteAttribute, kEmptyMailbox}) {
        SCOPED_TRACE(target.procedure);
        lab.Reset();
        lab.LogIn();
        AddFaults();
        lab.DelayNext(target);
        EXPECT_THAT(Findings(Optimize), AllOf(Not(HasSubstr("err = ")), Not(HasSubstr("Error ")),
                                              HasSubstr("\tNested: 2\n\tReplaced: 2\n"), HasSubstr("\tEmptied: 1\n")));
        EXPECT_EQ(TargetOf(kNested), kJose);
        ExpectNothingValidLost();
    }
}

TEST_F(Optimizer, FailureStaysOnTheStatusLineWhileLaterGroupsSucceed)
{
    // The mail library asks twice.
    lab.FailNext(kListMailboxes, VEV_ACCESS_DENIED, {.times = 2});
    const Processing run([](ClDvOpt& optimizer) {
        optimizer.setPattern("Acme");
        optimizer.setAuditDefaults();
    });
    const auto dialog = run.Finished();
    // The first service uses up both failures and the second is listed without error. Both are
    // counted, and the later success must not wipe out the earlier message.
    EXPECT_EQ(dialog.Text(IDC_MAIL_SERVICES), "2");
    EXPECT_EQ(dialog.Text(IDC_SERVICE_STATUS), "VevListMailboxes: err = 257");
}

TEST_F(Optimizer, NicknameThatCannotBeRestoredStaysOnItsLists)
{
    ASSERT_EQ(VevAddDvMember("Don@Sales@Acme", kTeam), VEV_OK);
    // To change where Don points, the optimizer deletes the nickname and adds it again. With each
    // addition refused, Don is lost.
    lab.FailNext(kAddRecord, VEV_DV_ACCESS_DENIED, kAlways);
    // Keeps the lists worker from replacing nicknames, so the members checked below show only what
    // the loss of Don did to them.
    Set("Lists", "ReplaceNicks", 0);
    SetAttributes("Don@Sales@Acme");
    // Has to exist before the run, because the message box would otherwise hold up the optimizer's
    // thread with nobody to answer it.
    const ExpectedMessageBox message;
    EXPECT_THAT(Findings(Optimize), HasSubstr("must be added again for Pepe@Sales@Acme\n\tPatr\xF3n"));
    EXPECT_THAT(message.Text(), HasSubstr("Don@Sales@Acme could not be restored")) << "for whoever reads no report";
    // Don no longer exists, yet its entries must stay, so that they are valid again as soon as
    // somebody adds the nickname.
    EXPECT_THAT(Team(), AllOf(Contains("Don@Sales@Acme"), Contains(kNested)));
    EXPECT_EQ(TargetOf(kNested), "Don@Sales@Acme");
}

TEST_F(Optimizer, CancelledRunStillNamesALostNickname)
{
    // So many users keep a worker busy long enough for the cancellation to arrive in the middle of
    // the run.
    lab.Command("directory.add-users", "Sales@Acme", 20'000);
    lab.FailNext(kAddRecord, VEV_DV_ACCESS_DENIED, kAlways);
    const Processing run(Optimize);
    const auto dialog = Window::Await("Processing ");
    // An attempt to add a record shows that the old nickname is already deleted, so cancelling now
    // comes too late to prevent the loss.
    Await("the repair", [&] { return !lab.Requests(kAddRecord).empty(); });
    dialog.Click(IDCANCEL);
    // The box must be answered before Join, which would otherwise wait for a thread that is itself
    // waiting for an answer.
    EXPECT_THAT(AnswerMessageBox(), HasSubstr("must be added again for Pepe@Sales@Acme"));
    run.Join();
}

TEST_F(Optimizer, CancelEndsARunEarly)
{
    lab.Command("directory.add-users", "Sales@Acme", 20'000);
    const Processing run(Optimize);
    const auto dialog = Window::Await("Processing ");
    Await("the first users", [&] { return dialog.Text(IDC_USERS) != "0"; });
    dialog.Screenshot("optimizer_running");
    EXPECT_FALSE(dialog.IsEnabled(IDC_REPORT));
    dialog.CloseWith(IDCANCEL);
    run.Join();
    // The full count would be the 17 users of the sample and the 20,000 added. The summary is
    // written for a cancelled run too.
    EXPECT_THAT(TemporaryFile("summary.out"), AllOf(HasSubstr("Users: "), Not(HasSubstr("Users: 20017"))));
    ExpectNothingValidLost();
}

TEST_F(Optimizer, CancelLeavesTheRemainingMailboxes)
{
    constexpr size_t kMailboxes = 40;
    for (size_t i = 0; i < kMailboxes; ++i)
        lab.Command("mail.add-mailbox", "Mail@Sales@Acme", "Leaver" + std::to_string(i) + "@Sales@Acme");
    // No question about an owner gets an answer, so the run is still waiting at the first ones
    // when it is cancelled.
    lab.IgnoreNext(kCompleteName, kAlways);
    const Processing run([](ClDvOpt& optimizer) {
        Audit(optimizer);
        optimizer.setLists(0);
        optimizer.setNicks(0);
        optimizer.setUsers(0);
    });
    const auto dialog = Window::Await("Processing ");
    Await("the first owner", [&] { return !lab.Requests(kCompleteName).empty(); });
    dialog.CloseWith(IDCANCEL);
    run.Join();
    // Fewer questions than added mailboxes means that cancelling stopped the run, not just the
    // question in hand.
    EXPECT_LT(lab.Requests(kCompleteName).size(), kMailboxes);
}

TEST_F(Optimizer, OnlyAdministeredGroupsAreProcessed)
{
    // This user administers Support but not Sales, so the wider pattern below covers a group that
    // must be left out.
    lab.LogIn("Sam Delgado@Support@Acme");
    {
        const Processing run([](ClDvOpt& optimizer) {
            optimizer.setPattern("Acme");
            optimizer.setAuditDefaults();
        });
        const auto question = Window::Await("Groups Not Processed");
        question.Screenshot("optimizer_groups");
        EXPECT_THAT(question.Lines(IDC_GROUPS), ElementsAre("Sales@Acme"));
        question.CloseWith(IDOK);
        EXPECT_THAT(run.Report(), HasSubstr("for *@*@Acme\n\nGroups processed.\n\tSupport@Acme\n\n"
                                            "Groups not processed.\n\tSales@Acme\n"));
    }

    // Either the groups cannot be listed or the user's rights cannot be tested. Both leave no
    // group to process, so a second message follows the first.
    const std::pair<lab::Target, const char*> outages[] = {{kListNames, "VevListSDvNames: err = 1037"},
                                                           {kTestMembership, "Sales@Acme was not checked: err = 1037"}};
    for (const auto& [target, message] : outages) {
        lab.ClearFaults();
        lab.FailNext(target, VEV_DV_UNAVAILABLE, kAlways);
        const Processing run(Audit);
        EXPECT_EQ(AnswerMessageBox(), message);
        EXPECT_EQ(AnswerMessageBox(), "No Dirvale groups to process.");
        run.Join();
    }
}

TEST_F(Optimizer, ServerCoversAllItsGroups)
{
    VEV_DV_SESS* session = Session();
    // Adds a full page of groups to those the server already has, so listing them takes more than
    // one page. Starting at 10 keeps the numbers at two digits.
    for (int i = 10; i < 10 + VEV_GROUPS_PER_PAGE; ++i) {
        const std::string group = "Branch" + std::to_string(i) + "@Acme";
        ASSERT_EQ(VevAddSDvGroup(session, group.c_str(), "S2", "Sales@Acme"), VEV_OK);
        // Only administered groups are processed, so the administrator has to be on the list of
        // each new one.
        const std::string administrators = "AdminList@" + group;
        VevAddSDvList(session, administrators.c_str(), "");
        VevAddSDvMember(session, lab::kAdministrator, administrators.c_str());
    }
    const Processing run([](ClDvOpt& optimizer) {
        optimizer.setServer("S2@Servers");
        optimizer.setAuditDefaults();
        optimizer.setLists(0);
        optimizer.setNicks(0);
        optimizer.setServices(0);
    });
    EXPECT_THAT(run.Report(), AllOf(HasSubstr("Report for S2\n"), HasSubstr("\tBranch34@Acme\n"),
                                    HasSubstr("Users: 11\n"), Not(HasSubstr("List Results"))));
}

TEST_F(Optimizer, RegistryOverridesTheDefaults)
{
    Set("", "Lists", 2);
    Set("Lists", "RemoveOld", 0);
    Set("Nicknames", "ShowAll", 1);
    Set("Nicknames", "ReplaceNested", 0);
    // 25,000 days are about 68 years, so no login counts as old.
    Set("Users", "LoginDays", 25'000);
    // The largest value that fits: turned into seconds it would overflow 32 bits, and still no
    // password may count as old.
    Set("Users", "PWDays", UINT32_MAX);
    Set("Users", "ShowAll", 1);
    // The disabled user is still counted in the summary, but not named among the findings.
    Set("Users", "Disabled", 0);
    Set("Services", "CleanMailboxes", 0);
    EXPECT_THAT(Findings(Optimize),
                AllOf(HasSubstr("\tInvalid: 1\n\tDeleted: 0\n"), HasSubstr("\tOld Last Login: 0\n"),
                      HasSubstr("\tOld Password Change: 0\n"),
                      HasSubstr("Ann@Sales@Acme\n\tLast Login: Never Logged In\n\tLast Password Change: "),
                      HasSubstr("\tDisabled: 1\n"), Not(HasSubstr("Account Disabled")),
                      HasSubstr(std::string(kNested) + "' --> 'Pepe@Sales@Acme' --> ... --> '" + kJose + "'\n")));
    EXPECT_THAT(lab.Requests(kEmptyMailbox), IsEmpty());
}

} // namespace

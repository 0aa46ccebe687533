/*
 * Tests the document class without its windows: a document is opened on a service in the lab, told
 * to read or commit, and the outcome is compared with the attributes that the fixture reads
 * through a session of its own. Much of it concerns failure. Requests are made to fail one at a
 * time, and a change must then be stored whole or not at all, or else be reported as lost. The
 * rest covers the change files for inclusions, the documents of the other item kinds and the text
 * file class with its buffer.
 */
#include "modules/dvda/document/dvda_doc.h"
#include "modules/dvda/document/inclusion_change_file.h"
#include "modules/dvda/document/text_file.h"
#include "modules/dvda/item_documents.h"
#include "tests/modules/dvda/dvda_test.h"
#include "tests/support/background.h"
#include "tests/support/staged_files.h"

namespace test {
namespace {

using namespace dvda;
using testing::ElementsAre;
using testing::Key;
using testing::Optional;
using testing::SizeIs;

/// The document, as the sheet opens it.
class OpenDvda : public CZelDVDADoc {
public:
    explicit OpenDvda(const char* name = kMaster)
    {
        // The name has to be set before the two calls that work on it. Their results are dropped
        // on purpose of use: a test that expects a failed read finds it afterwards in
        // ConfigStatus().
        SetServiceName(name);
        IsServiceName();
        ReadDvdaConfig();
    }
};

class DvdaDocument : public DvdaTest {
protected:
    static Status CommitExclusions(size_t cost)
    {
        OpenDvda document;
        // A stored pattern costs its own length and 4 more, for "XU=" in front and the line end
        // behind. A cost of 100 therefore takes 96 letters, and a cost below 4 would wrap around.
        document.Config().patterns[kExclusions] = {{NameClass::Users, std::string(cost - 4, 'x')}};
        return document.CommitDvdaConfig();
    }

    /// Runs a change once for each of its requests, with that one failing. It must store what it does without a
    /// failure, or else say so and leave everything as it was.
    void FailEachRequestOf(const std::function<void()>& prepare, const std::function<Status()>& change)
    {
        // The first run has no fault and serves as the model. The recorded requests are cleared
        // after the first snapshot and fetched before the second, because taking a snapshot makes
        // requests too, and those must not be among the ones that are failed later.
        prepare();
        const StoredValues before = Everything(kMaster);
        lab.ClearRequests();
        ASSERT_EQ(change(), 0);
        const auto requests = lab.Requests();
        const StoredValues after = Everything(kMaster);
        // Were both states equal, the comparison in the loop could not tell a stored change from
        // one taken back.
        ASSERT_NE(before, after);

        bool isChanged = true;
        // After a run that failed and left everything as it was, the starting state still stands,
        // so prepare() runs again only after a change that went through.
        for (auto request = requests.begin(); request != requests.end(); ++request) {
            if (isChanged)
                prepare();
            // Faults are set by target, not by position, so the requests to the same target that
            // came earlier are counted and let pass. For the third request to one target the skip
            // is 2.
            const uint32_t skip = std::ranges::count(requests.begin(), request, request->target, &lab::Request::target);
            lab.FailNext(request->target, VEV_DV_ACCESS_DENIED, {.skip = skip});
            isChanged = change() == VEV_OK;
            // The fault must be gone before the snapshot, which could otherwise run into it when
            // the change never reached the request.
            lab.ClearFaults();
            ASSERT_EQ(Everything(kMaster), isChanged ? after : before)
                << request->target.interfaceId << '.' << request->target.procedure << " after " << skip;
        }
    }
};

TEST_F(DvdaDocument, SpreadsTheConfigurationOverAnOldServersRecords)
{
    lab.SetRevision("S1", kOldRevision);
    // At exactly the budget, record 703 is filled to its 1024 bytes. One more byte is refused, and
    // the document opened after that still finds the larger list that was stored before.
    ASSERT_EQ(CommitExclusions(kExclusionBudget), 0);
    EXPECT_THAT(Stored(kMaster, {1, 703}), Optional(testing::AllOf(SizeIs(1024), testing::EndsWith("x\n\0"s))));
    EXPECT_EQ(CommitExclusions(kExclusionBudget + 1), VEV_DV_RECORD_TOO_LONG);
    EXPECT_EQ(CostOf(OpenDvda().Config().patterns[kExclusions].at(0)), kExclusionBudget);

    ASSERT_EQ(CommitExclusions(100), 0);
    // The 302 bytes are a header of 200, the exclusions of 100 and two terminators. Record 703,
    // which the long list had needed, must be gone, or its old patterns would be read as a
    // continuation.
    EXPECT_THAT(Everything(kMaster), ElementsAre(testing::Pair("1:701", SizeIs(302)), Key("1:750")));
}

TEST_F(DvdaDocument, LosesNothingOfTheConfigurationWhenOneRequestFails)
{
    // The two revisions keep the configuration in different places, so the sequence of requests
    // differs and both have to be tried.
    for (const uint32_t revision : {72000u, kOldRevision}) {
        lab.SetRevision("S1", revision);
        Store(kMaster, {1, 701}, "M=@@@@\nP=*@Sales@Acme\n");
        FailEachRequestOf([] { CommitExclusions(1000); }, [] { return CommitExclusions(2000); });
    }

    ASSERT_EQ(CommitExclusions(100), 0);
    // The first replacement passes, the second is refused, and so is the attempt to restore the
    // first. With neither the new nor the former state in place, the commit has to report a loss
    // instead of the plain error.
    lab.FailNext(kReplaceRecord, VEV_DV_ACCESS_DENIED, {.skip = 1, .times = 2});
    EXPECT_EQ(CommitExclusions(1500), VEV_ATTR_GONE) << "the first of the records could not be put back";
}

TEST_F(DvdaDocument, DoesNotGuessWhereAnNtServerKeepsTheConfiguration)
{
    lab.SetRevision("S1", 71000);
    lab.Command("agents.nt", "S1");
    Store(kMaster, {1, 701}, "M=@@@@\n");
    // Opened before the fault is set, so this document has had the server's answer, while the one
    // opened below it gets a refusal and must report that instead of choosing a place.
    OpenDvda document;

    constexpr lab::Target kDescribeServer{9002, 26};
    lab.FailNext(kDescribeServer, VEV_DV_ACCESS_DENIED, kAlways);
    EXPECT_EQ(OpenDvda().ConfigStatus(), VEV_DV_ACCESS_DENIED);

    // After a start the agent is asked anew what it runs on.
    ASSERT_TRUE(document.Stop() && document.Start() && document.IsServiceName());
    document.Config().userPattern = "*@Sales@Acme";
    ASSERT_EQ(document.CommitDvdaConfig(), 0);
    EXPECT_THAT(Stored(kMaster, {1, 701}), Optional(testing::StartsWith("M=@@@@\nP=*@Sales@Acme\n")));
}

TEST_F(DvdaDocument, StoresAllRecordsOfTheCollectionOrNone)
{
    OpenDvda document;
    Store(kMaster, {1, 720}, "A = 0 1 5\n");
    Store(kMaster, {1, 741}, "A = 3 0 2\n");
    AttributeCollection stored;
    // Record 720 lists what is collected and 741 what is indexed. The leading 3 stands for files,
    // so only that entry appears in the index file.
    ASSERT_EQ(document.ReadAttrEntries(stored), 0);
    EXPECT_EQ(stored.FormatFile({.index = true}), "FILES:<0:2>\n");

    AttributeCollection changed = stored;
    // An entry with both flags belongs in the collected, the displayed and the indexed record,
    // which gives the failures several writes to fall between.
    changed.SetAttrEntry({NameClass::All, 7, 7}, {.display = true, .index = true});
    FailEachRequestOf([&] { document.WriteAttrEntries(stored); }, [&] { return document.WriteAttrEntries(changed); });

    const StoredValues before = Everything(kMaster);
    // Ten lines such as "A = 0 2 5" take 10 bytes each with the line end and ninety take 11,
    // together 1090, which is more than a record of 1024 bytes holds.
    for (uint32_t attribute = 0; attribute < 100; ++attribute)
        changed.SetAttrEntry({NameClass::Users, 2, attribute}, {});
    EXPECT_EQ(document.WriteAttrEntries(changed), VEV_DV_RECORD_TOO_LONG);
    EXPECT_EQ(Everything(kMaster), before);
}

TEST_F(DvdaDocument, KeepsTheIndexFileThatTheServiceLastEntered)
{
    OpenDvda document;
    // Stored after the document was opened, so INDEX2 can reach the later text only if the commit
    // looks at the server again and remembers what it found there, even though its own write
    // fails.
    Store(kMaster, {1, 750}, "M=@@@@\nF=INDEX2  \n");
    // Neither the new text nor the former one can be written.
    lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED, {.times = 2});
    ASSERT_EQ(document.CommitDvdaConfig(), VEV_ATTR_GONE);
    EXPECT_EQ(Stored(kMaster, {1, 750}), std::nullopt);
    ASSERT_EQ(document.CommitDvdaConfig(), 0);
    EXPECT_THAT(Stored(kMaster, {1, 750}), Optional(testing::EndsWith("\nF=INDEX2\n\0\0"s)));
}

TEST_F(DvdaDocument, ReadsLongRequestListsWholeAndRefusesValuesOfAnotherType)
{
    std::string text = "BUILD\n";
    // The list comes to 5896 bytes, far more than one record of 1024, and must not be cut at the
    // end of some buffer.
    for (int group = 0; group < 300; ++group)
        text += base::Format("Department %d@Acme\n", group);
    Store(kMaster, {5, 31}, text);
    // The fixture stores this as a string, whereas the setting is kept as a four-byte number, so
    // it must be refused and not converted.
    Store(kMaster, {5, 0}, "65");

    OpenDvda document;
    RequestList requests;
    EXPECT_EQ(document.ReadDownloadEnumLists(requests, Gathering::Enumeration), 0);
    EXPECT_THAT(requests.sources, SizeIs(300));
    AdvancedSettings settings;
    EXPECT_EQ(document.ReadAdvancedSettings(settings), kWrongValueType);
}

TEST_F(DvdaDocument, SendsInclusionsAsAChangeFileThatItRemoves)
{
    constexpr char kNames[] = "C:\\names.txt";
    const std::string temporary = base::JoinPath(base::TempFolder(), "Cng*");
    OpenDvda document;
    // A failure of some earlier call is not that of the session.
    document.DvdaAttrExists(Setting::Kanji);
    const DvdaSession session = document.GetDvdaSession();
    CInclusionChangeFile file(session.Get(), kNames);
    // The checks come in this order: the session, then whether the file opens, then whether it
    // holds anything. Each has its own code, apart from the status of an upload.
    EXPECT_EQ(CInclusionChangeFile(nullptr, kNames).AddFromFile(), CInclusionChangeFile::kNoSession);
    EXPECT_EQ(file.AddFromFile(), CInclusionChangeFile::kNotOpened);
    PlaceFile(kNames, "");
    EXPECT_EQ(file.AddFromFile(), CInclusionChangeFile::kEmptyFile);

    // The last line has no line end and must still be sent, as 0:3.
    PlaceFile(kNames, "LABEL: Fax@HQ@Acme\r\nDESC: Front desk\r\nADDR: 555 0100");
    lab.FailNext(kUpload, VEV_DV_ACCESS_DENIED, kAlways);
    EXPECT_EQ(file.AddFromFile(), VEV_DA_UPLOAD_FAILED);
    lab.ClearFaults();
    EXPECT_EQ(file.AddFromFile(), 0);
    EXPECT_EQ(lab.Command("assistance.last-upload"), "mode 0; Fax@HQ@Acme flags 6 0:1=Front desk 0:3=555 0100");
    EXPECT_EQ(file.ModifyFromFile(), 0);
    EXPECT_THAT(lab.Command("assistance.last-upload"), testing::Not(testing::StartsWith("mode 0;")));
    EXPECT_EQ(file.DeleteFromFile(), 0);
    EXPECT_THAT(lab.Command("assistance.last-upload"), testing::StartsWith("mode 0; Fax@HQ@Acme flags 1"));

    WIN32_FIND_DATAA left;
    // One failed upload and three that worked have each needed a change file, and none may be left
    // in the temporary folder.
    EXPECT_FALSE(base::FindHandle(FindFirstFileA(temporary.c_str(), &left)));
}

TEST_F(DvdaDocument, FollowsAServiceWhosePortHasChanged)
{
    OpenDvda document;
    const VEV_PORT elsewhere = OpenService(kSatellite).GetSvcPort();
    // The port is changed behind the back of the open document. The rebuild request must arrive at
    // S2, so the port known from the opening cannot simply be used again.
    ASSERT_EQ(VevSetSRpcPort(document.GetDvSession(), kMaster, &elsewhere, nullptr, nullptr), 0);
    document.RebuildNow();
    EXPECT_THAT(lab.Requests(kRebuild), ElementsAre(testing::Field(&lab::Request::server, "S2")));
}

void UseItemDocument(CItemDoc& item)
{
    const dirvale::AttributeKey key{"", 9, 1};
    EXPECT_EQ(item.GetObjectErrorCode(), 0) << item.GetErrorString();
    EXPECT_TRUE(item.GetIsAnAdministrator());
    EXPECT_TRUE(item.WriteIntegerAttribute(key, 42));
    EXPECT_EQ(item.ReadIntegerAttribute(key), 42);
    EXPECT_TRUE(item.GetAttribute(key));
    // GetAttributeType takes no key and tells of the attribute fetched just before, so
    // GetAttribute has to come first.
    EXPECT_EQ(item.GetAttributeType(), VEV_ATTR_INTEGER);
    EXPECT_TRUE(item.PositionCollectionAtStart() && item.ReadNextCollection());
    EXPECT_TRUE(item.GetFilter(0));
}

TEST_F(DvdaDocument, ItemDocumentsReachTheirObjectsAndTheView)
{
    dirvale::CAttrViewDefinitionDriver().SetPathnameToFile("C:\\Lab\\orvex.avd");
    // Like a sheet's document, each lives on a thread of the module's own.
    Background([] {
        // Declared before the documents and therefore destroyed after them, so the apartment is
        // still there while they release what they hold.
        const appfw::OleApartment apartment;
        CGroupDoc group;
        group.Object().SetContainerName("Sales@Acme");
        CListDoc list;
        list.Object().SetListName("AdminList@Sales@Acme");
        CNicknameDoc nickname;
        nickname.Object().SetNickName("Director@Sales@Acme");
        CServiceDoc service;
        service.Object().SetServiceName(kMaster);
        CUserDoc user;
        user.Object().SetUserName(kAnn);
        for (CItemDoc* const item : std::initializer_list<CItemDoc*>{&group, &list, &nickname, &service, &user})
            UseItemDocument(*item);
    }).Join();
}

TEST(DvdaTextFile, ReadsLinesAcrossItsBufferAndWritesWhereItStands)
{
    constexpr char kPath[] = "C:\\lines.txt";
    const std::string longLine(600, 'a');
    {
        CDvdaTextFile file(kPath, CDvdaTextFile::Mode::Create);
        // Each "\n" is written as two bytes, so the file holds 600 letters, two line ends and a B,
        // 605 bytes in all.
        file.Write(longLine + "\n\nB");
        file.Seek(0, FILE_BEGIN);
        std::vector<std::string> lines;
        for (std::string line; file.ReadLine(line);)
            lines.push_back(line);
        EXPECT_THAT(lines, ElementsAre(longLine, "", "B"));

        // Five bytes before the end is position 600, the first line end. Reading two bytes leads
        // to 602, and the write must start there, however far the buffer has read ahead, so "xy"
        // replaces the second line end and the B stays.
        file.Seek(-5, FILE_END);
        char two[2];
        EXPECT_EQ(file.Read(two), 2u);
        EXPECT_EQ(file.GetReadPosition(), 602u);
        file.Write("xy");
    }
    EXPECT_EQ(base::ReadWholeFile(kPath), longLine + "\r\nxyB");
    EXPECT_THROW(CDvdaTextFile("C:\\absent.txt", CDvdaTextFile::Mode::Read), FileError);
}

} // namespace
} // namespace test

#include "lab/shared/drives.h"
#include "orvex/devices.h"
#include "orvex/orvex.h"
#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "tests/support/change_sweep.h"
#include "tests/support/lab_test.h"
#include "tests/support/sweep.h"

namespace {

using test::FromHex;
using testing::ElementsAre;

constexpr lab::Target kReadAttributes{469, 4};
constexpr lab::Target kWriteAttributes{469, 5};

constexpr lab::Target kRightsMessage{lab::kRedirectorInterface, VEV_RDR_ACCESS_RIGHTS};

constexpr uint32_t kDriveF = 6;
constexpr char kAnn[] = "Ann@Sales@Acme";
constexpr char kPlans[] = "F:\\plans";
constexpr char kOffers[] = "F:\\offers";
constexpr char kFile[] = "F:\\plans\\q1.txt";

void MapDrive()
{
    ASSERT_EQ(VevSetDriveMapping(kDriveF, "Docs@Sales@Acme", "\\team"), VEV_OK);
    ASSERT_TRUE(base::CreateFolders(kPlans) && base::CreateFolders(kOffers) && base::WriteWholeFile(kFile, "text"));
}

std::string ReplyHead(const char* error = "0000")
{
    return base::Format("ff534d42 ff 0000 %s %046d", error, 0);
}

class NetworkFiles : public test::AdminTest {
protected:
    NetworkFiles() { MapDrive(); }
    ~NetworkFiles() override { VevDeleteDriveMapping(kDriveF, true); }

    void Add(const char* name, uint32_t first, uint32_t second)
    {
        VEV_RIGHTS_ENTRY& entry = list.entries[list.entryCount++];
        entry = {{first, second}, 1};
        base::CopyText(entry.name, name);
    }

    /// Reads a path's list, and returns its entries as "name first second".
    std::vector<std::string> Read(const char* path, uint16_t view = VEV_VIEW_NATIVE)
    {
        EXPECT_EQ(VevGetAccessRightsList(path, view, &list), VEV_OK) << path;
        std::vector<std::string> entries;
        for (const VEV_RIGHTS_ENTRY& entry : std::span(list.entries, list.entryCount))
            entries.push_back(base::Format("%s %x %x", entry.name, entry.rights.first, entry.rights.second));
        return entries;
    }

    static uint32_t RightsOf(const char* user, const char* path)
    {
        uint32_t rights = UINT32_MAX;
        EXPECT_EQ(VevGetUserAccessRights(user, path, VEV_VIEW_NATIVE, &rights), VEV_OK);
        return rights;
    }

    VEV_ACCESS_RIGHTS_LIST list{};
};

TEST_F(NetworkFiles, RightsAreWrittenCopiedAndWorkedOut)
{
    Read(kPlans, VEV_VIEW_MACINTOSH);
    std::string jose = "Jos\xE9 \xC1lvarez@Sales@Acme";
    VevConvLatin1ToPcm(jose.data());
    Add(jose.c_str(), 0x1F, 0x1F);
    Add(kAnn, 0x15, 0x01);
    list.worldRights = {0x04, 0};
    ASSERT_EQ(VevSetAccessRightsList(kPlans, &list), VEV_OK);
    EXPECT_THAT(Read(kPlans), ElementsAre(jose + " 1f 1f", "Ann@Sales@Acme 15 1"));
    EXPECT_EQ(list.savedView, VEV_VIEW_MACINTOSH);

    ASSERT_EQ(VevDuplicateAccessRightsList(kPlans, kOffers), VEV_OK);
    EXPECT_EQ(RightsOf(kAnn, kOffers), 0x15u);
    EXPECT_EQ(RightsOf(kAnn, kFile), 0x01u);
    EXPECT_EQ(RightsOf(jose.c_str(), kOffers), 0x1Fu);
    EXPECT_EQ(RightsOf(lab::kAdministrator, kOffers), 0x3Fu);
    EXPECT_EQ(RightsOf("Sam Delgado@Support@Acme", kOffers), 0x04u);
    EXPECT_EQ(RightsOf("Nobody@Sales@Acme", kOffers), 0u);
    EXPECT_EQ(VevDuplicateAccessRightsList(kPlans, "C:\\"), VEV_RIGHTS_CANNOT_COPY);
    EXPECT_EQ(VevDuplicateAccessRightsList(kFile, kOffers), VEV_RIGHTS_CANNOT_COPY);
}

TEST_F(NetworkFiles, ANameThatTheOemCodePageLacksIsNotTakenForItsNeighbours)
{
    constexpr char kNeighbour[] = "F:\\a la carte";
    constexpr char kOwn[] = "F:\\\xE3 la carte";
    ASSERT_TRUE(base::CreateFolders(kNeighbour) && base::CreateFolders(kOwn));
    Read(kOwn);
    Add(kAnn, 0x1F, 0x1F);
    ASSERT_EQ(VevSetAccessRightsList(kOwn, &list), VEV_OK);
    EXPECT_THAT(Read(kOwn), ElementsAre("Ann@Sales@Acme 1f 1f"));
    EXPECT_THAT(Read(kNeighbour), testing::IsEmpty());
}

TEST_F(NetworkFiles, AFileShowsOneValueOfEachPair)
{
    Read(kFile);
    Add(kAnn, 0x03, 0);
    ASSERT_EQ(VevSetAccessRightsList(kFile, &list), VEV_OK);
    EXPECT_THAT(Read(kFile), ElementsAre("Ann@Sales@Acme 3 0"));
    EXPECT_EQ(RightsOf(kAnn, kFile), 0x03u);
}

TEST_F(NetworkFiles, RefusedListsSayWhy)
{
    Read(kPlans);
    for (const char* name : {kAnn, "*@Support@Acme", "Nobody@Sales@Acme"})
        Add(name, 1, 1);
    EXPECT_NE(VevSetAccessRightsList(kPlans, &list), VEV_OK);
    EXPECT_EQ(list.refusedEntry, 3);

    using List = VEV_ACCESS_RIGHTS_LIST;
    for (const auto spoil : {+[](List& l) { l.entryCount = 6; }, +[](List& l) { l.savedView = VEV_VIEW_UNKNOWN; },
                             +[](List& l) { l.furtherFlags = 8; }, +[](List& l) { l.entries[0].type = 3; }}) {
        List spoilt = list;
        spoil(spoilt);
        EXPECT_EQ(VevSetAccessRightsList(kPlans, &spoilt), VEV_RIGHTS_BAD_ARGUMENT);
        EXPECT_EQ(spoilt.refusedEntry, 0);
    }
    lab.LogIn(kAnn);
    EXPECT_EQ(VevSetAccessRightsList(kPlans, &list), ERROR_ACCESS_DENIED);
}

TEST_F(NetworkFiles, OldDrivesKeepThreeBitsForDirectories)
{
    lab.Command("rights.set-level", 49);
    Add("A", 0x10, 0);
    Add("B", 0, 0x02);
    Add("C", 0x20, 0);
    Add("D", 0x0C, 0);
    EXPECT_EQ(VevSetAccessRightsList(kFile, &list), VEV_RIGHTS_NOT_A_DIRECTORY);
    ASSERT_EQ(VevSetAccessRightsList(kPlans, &list), VEV_OK);
    ASSERT_EQ(VevDuplicateAccessRightsList(kPlans, kOffers), VEV_OK);
    for (const char* path : {kFile, kOffers})
        EXPECT_THAT(Read(path), ElementsAre("A 15 15", "B 1f 1f", "C 3f 3f", "D 0 0"));
    EXPECT_EQ(VevDuplicateAccessRightsList(kFile, kOffers), VEV_RIGHTS_CANNOT_COPY);
    uint32_t rights = 1;
    EXPECT_EQ(VevGetUserAccessRights(kAnn, kPlans, 0, &rights), VEV_RIGHTS_OLD_DRIVE);
    EXPECT_EQ(rights, 0u);
}

TEST_F(NetworkFiles, DamagedRightsRepliesAreNotBelieved)
{
    const std::string fixedPart(2 * 164, '0');
    const std::pair<std::string, VEV_STATUS> cases[] = {
        {"ff534d43", VEV_RIGHTS_BAD_REPLY},
        {ReplyHead("3412"), 0x1234},
        {ReplyHead() + "01 0000 0000", VEV_RIGHTS_BAD_REPLY},
        {ReplyHead() + "00 a700 01 a400" + fixedPart, VEV_RIGHTS_BAD_LIST},
        {ReplyHead() + "00 a700 01 a500" + fixedPart + "00", VEV_RIGHTS_BAD_LIST},
        {ReplyHead() + "00 ffff 01 6102" + fixedPart + "06", VEV_RIGHTS_BAD_LIST},
        {ReplyHead() + "00 a800 01 a500" + fixedPart + "00", VEV_OK},
    };
    for (const auto& [reply, status] : cases) {
        lab.ReplaceNext(kRightsMessage, reply);
        EXPECT_EQ(VevGetAccessRightsList(kPlans, VEV_VIEW_NATIVE, &list), status) << reply;
        EXPECT_EQ(list.savedView, VEV_VIEW_UNKNOWN);
    }
    for (const char* item : {"0000", "0400", "ffff"}) {
        lab.ReplaceNext(kRightsMessage, ReplyHead() + "03 0000 0000" + item + "0000", {.skip = 1});
        EXPECT_EQ(RightsOf(kAnn, kPlans), 0u) << item;
    }
}

TEST(RightsChanges, TellTheTruthWhicheverRequestFails)
{
    const auto contents = [] {
        std::string all;
        for (const char* path : {kPlans, kOffers}) {
            VEV_ACCESS_RIGHTS_LIST list;
            EXPECT_EQ(VevGetAccessRightsList(path, VEV_VIEW_NATIVE, &list), VEV_OK);
            all +=
                base::Format("%x %s %x, ", list.worldRights.first, list.entries[0].name, list.entries[0].rights.first);
        }
        return all;
    };
    const auto open = [] {
        VEV_ACCESS_RIGHTS_LIST list{
            .worldRights = {1, 1}, .entryCount = 1, .entries = {{{0x1F, 0x1F}, 1, "Ann@Sales@Acme"}}};
        return VevSetAccessRightsList(kPlans, &list);
    };
    const auto copy = [] { return VevDuplicateAccessRightsList(kPlans, kOffers); };
    test::SweepChanges(contents, {{"set", open, MapDrive}, {"copy", copy, [&] { MapDrive(), open(); }}});
    VevDeleteDriveMapping(kDriveF, true);
}

TEST_F(NetworkFiles, AttributesAreAddressedBelowTheDrivesRoot)
{
    VEV_DV_SESS* session = nullptr;
    ASSERT_EQ(VevGetImplicitDvSession(&session), VEV_OK);
    ASSERT_EQ(VevSetFileAttributes(session, nullptr, kFile, 0x81), VEV_OK);
    VEV_FILE_ATTRS record{};
    ASSERT_EQ(VevGetFileAttributes(session, nullptr, kFile, &record), VEV_OK);
    EXPECT_EQ(VevGetFileAttributes(session, nullptr, "f:absent", &record), ERROR_FILE_NOT_FOUND);
    EXPECT_STREQ(record.name, "Q1.TXT");
    EXPECT_EQ(record.attributes, 0x81u);

    lab.ClearRequests();
    ASSERT_EQ(VevGetFileAttributes(session, nullptr, "F:\\", &record), VEV_OK);
    const std::string deep = "F:\\" + std::string(121, 'd') + "\\a";
    for (const char* path : {"F", "\\\\server\\share", deep.c_str()})
        EXPECT_EQ(VevSetFileAttributes(session, nullptr, path, 0), VEV_FILE_BAD_PATH) << path;
    EXPECT_TRUE(lab.Requests(kWriteAttributes).empty());
    const lab::Bytes body = lab.Requests(kReadAttributes).at(0).body;
    EXPECT_EQ(lab::Bytes(body.begin() + sizeof(VEV_NONCE), body.end()),
              FromHex("00000001 0006 5c5445414d5c 0003 012e00 00000001"));
}

TEST_F(NetworkFiles, AttributesAreFoundOnAServiceWithAnAccentInItsName)
{
    const std::string archive = "Arch\xEDvo@Sales@Acme";
    VEV_DV_SESS* session = nullptr;
    ASSERT_EQ(VevGetImplicitDvSession(&session), VEV_OK);
    const VEV_FIELD_LIST fields{2, {"D:", "600"}};
    ASSERT_EQ(VevAddSvc(session, archive.c_str(), "", "S1", 2, &fields, true), VEV_OK);
    std::string pcName = archive;
    VevConvLatin1ToPcm(pcName.data());
    ASSERT_EQ(VevSetDriveMapping(kDriveF, pcName.c_str(), ""), VEV_OK);
    const std::string file = lab::VolumePath(archive, "a.txt");
    ASSERT_TRUE(base::CreateFolders(base::FolderOf(file)) && base::WriteWholeFile(file, ""));

    VEV_FILE_ATTRS record{};
    EXPECT_EQ(VevGetFileAttributes(session, nullptr, "F:\\a.txt", &record), VEV_OK);
    EXPECT_STREQ(record.name, "A.TXT");
}

TEST(FileAttributeSweep, SurvivesDamagedReplies)
{
    // Drive Z: serves although every reset of the lab forgets its mapping.
    constexpr char kViewFile[] = "Z:\\messages\\orvex.avd";
    ASSERT_EQ(VevSetDriveMapping(VEV_DRIVE_Z, "Orvex Files", ""), VEV_OK);
    test::Sweep({
        {"VevGetFileAttributes", kReadAttributes,
         [&] { return VevGetFileAttributes(nullptr, nullptr, kViewFile, test::Fenced<VEV_FILE_ATTRS>()); }},
        {"VevSetFileAttributes", kWriteAttributes,
         [&] { return VevSetFileAttributes(nullptr, nullptr, kViewFile, 1); }},
    });
}

} // namespace

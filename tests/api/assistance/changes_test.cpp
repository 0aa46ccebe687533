/*
 * Checks change files on the local disk and their trip to the assistance service and back. A
 * Writer puts entries with text attributes into kPath, and Listing() turns a file into lines of
 * text that can be compared. The ChangeFiles tests work on local files, some of them laid out by
 * hand through Store(). The ChangeService tests upload kPath, download into kFetched, let the lab
 * fail requests and inspect those it recorded. Both paths are fixed and shared, so a test has to
 * write a file before it relies on its content.
 */
#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "tests/api/assistance/assistance_session.h"
#include "tests/support/sweep.h"

namespace {

using test::AssistanceSession;
using test::FromHex;
using testing::ElementsAre;
using testing::SizeIs;

constexpr lab::Target kPutInclusions{23, 3};
constexpr lab::Target kGetInclusions{23, 4};
constexpr lab::Target kGetChanges{23, 5};
constexpr lab::Target kStartDownload{23, 10};
constexpr lab::Target kGetChangeList{23, 11};
constexpr lab::Target kPutPiece{23, 12};
constexpr lab::Target kGetImagePiece{23, 15};

constexpr char kPath[] = "C:\\changes.bin";
constexpr char kFetched[] = "C:\\fetched.bin";
constexpr uint32_t kIncluded = 6;

// Returns nothing because ASSERT_TRUE needs a void function. A failed write leaves only this
// function; the calling test goes on.
void Store(const char* path, const std::string& hex)
{
    const lab::Bytes bytes = FromHex(hex);
    ASSERT_TRUE(base::WriteWholeFile(path, std::string(bytes.begin(), bytes.end())));
}

/// Up to the first entry's offset.
std::string Header(const char* version)
{
    // Nine words of four bytes, low byte first, so the first entry's offset stands at byte 36.
    return base::Format("78563412 %s000000 00000000 7f000000 00000000 09000000 01000000 00000000 4000010b", version);
}

/// A change file that is being written.
class Writer {
public:
    explicit Writer(uint8_t option = VEV_CHARSET_LATIN1)
    {
        EXPECT_EQ(VevInitDaCngFile(&file, option, kPath, 0, 1, 9), VEV_OK);
    }
    // The status is not checked, so a test may close the file itself beforehand.
    ~Writer() { VevCloseDaCngFile(&file); }

    /// `texts` are by attribute number.
    uint32_t Put(const char* name, uint32_t flags = kIncluded, const std::map<uint32_t, std::string>& texts = {})
    {
        uint32_t offset = 0;
        EXPECT_EQ(VevPutDaCngEntry(&file, name, 0, 1, 0, flags, 0, &offset), VEV_OK);
        uint32_t size = 5000;
        const test::Fenced<char> block(size);
        EXPECT_EQ(VevInitDaAttrBlock(&file, block, &size), VEV_OK);
        // Goes from the highest attribute number to the lowest, while listings are expected in
        // ascending order. This shows that the library sorts: 3 goes in before 1 and comes out
        // after it.
        for (auto text = texts.rbegin(); text != texts.rend(); ++text)
            EXPECT_EQ(VevPutDaAttrEntry(&file, block, 0, text->first, VEV_ATTR_STRING, kIncluded,
                                        text->second.size() + 1, text->second.c_str()),
                      VEV_OK);
        // An entry without texts gets no block at all. The block is attached by name, and if a
        // deleted entry has the same name, it lands on the live one.
        if (!texts.empty()) {
            EXPECT_EQ(VevPutDaAttrBlock(&file, name, 0, block), VEV_OK);
        }
        return offset;
    }

    VEV_DA_CNG_FILE file{};
};

/// A line for each entry, such as "name flags attribute=text", and a last one with the status that ended the reading.
std::vector<std::string> Listing(const char* path, uint8_t option = VEV_CHARSET_LATIN1)
{
    std::vector<std::string> lines;
    VEV_DA_CNG_FILE file{};
    VEV_STATUS status = VevOpenDaCngFile(&file, option, VEV_DA_READ, path);
    char name[VEV_NAME_SIZE];
    uint32_t flags = 0, offset = 0, size = 5000;
    const test::Fenced<char> block(size);
    // Each call runs only if the one before it returned zero, so the first failure ends the loop
    // and stays in `status` for the last line. An entry without a block passes and gives a line
    // without attributes. An intact file ends with 2276, when no entry is left.
    while (!status &&
           !(status = VevGetDaNextCngEntry(&file, name, nullptr, nullptr, nullptr, &flags, nullptr, &offset)) &&
           !(status = VevGetDaAttrBlock(&file, name, offset, block, &size))) {
        lines.push_back(base::Format("%s %x", name, flags));
        for (uint32_t index = 0;; ++index) {
            char text[VEV_DA_MAX_VALUE_SIZE + 1] = {};
            // The room is counted in items and an integer takes four bytes, so a quarter of the
            // buffer's size keeps integers inside it too.
            uint32_t attribute = 0, count = VEV_DA_MAX_VALUE_SIZE / 4;
            // A failure here only ends the entry's line and is not kept. The status at the end of
            // a listing therefore comes from opening the file or from reading an entry or a whole
            // block.
            if (VevGetDaAttrEntry(&file, block, index, nullptr, &attribute, nullptr, nullptr, &count, text))
                break;
            lines.back() += base::Format(" %u=%s", attribute, text);
        }
    }
    VevCloseDaCngFile(&file);
    lines.push_back(std::to_string(status));
    return lines;
}

VEV_STATUS Download(VEV_DVDA_SESSION session)
{
    uint32_t values[2] = {};
    return VevGetDaCngFile(session, kFetched, 0, 0, 0, &values[0], &values[1]);
}

VEV_STATUS UploadSample(VEV_DVDA_SESSION session)
{
    // Sent while it is still open, as the administration module does.
    Writer writer;
    writer.Put("Courier", kIncluded, {{1, "Parcel service"}, {3, "Dock 4"}});
    writer.Put("Taxi", kIncluded, {{1, "Airport runs"}});
    return VevPutDaCngFile(session, kPath, 0, 1, 0, false);
}

/// Has the lab answer downloads with its list of changes.
void DropImage()
{
    const VEV_PORT service = lab::Lab().PortOf("S1", VEV_SERVICE_DVDA);
    EXPECT_EQ(VevRebuildDvda(&service, 2), VEV_OK);
}

VEV_STATUS SendInclusions(VEV_DVDA_SESSION session, const std::string& text, uint32_t* lines = nullptr)
{
    base::WriteWholeFile(kPath, text);
    return VevSetDvdaInclusion(session, kPath, lines);
}

// Takes the function as a pointer so that inclusions and change reports share one caller. `name`
// is a copy because these functions want a writable string.
VEV_STATUS FetchText(decltype(VevGetDvdaInclusion)* fetch, VEV_DVDA_SESSION session, std::string name = kFetched)
{
    uint16_t cursor = 0;
    return fetch(session, name.data(), &cursor, 0);
}

// Signature and calling convention must match those of VevGetDvdaInclusion, or FetchText() does
// not accept a pointer to it.
VEV_STATUS WINAPI GetChanges(VEV_DVDA_SESSION session, char* name, uint16_t* cursor, uint16_t kind)
{
    return VevGetDvdaChanges(session, name, cursor, kind);
}

class ChangeFiles : public test::AdminTest {};

TEST_F(ChangeFiles, HaveTheirStoredForm)
{
    Writer writer;
    // The entry at 44 takes 16 bytes of numbers and 8 for the padded name, so its block starts at
    // 68, or 0x44. The block has 36 bytes, and 68 + 36 = 104, or 0x68, is where the next entry
    // starts.
    EXPECT_EQ(writer.Put("Abcd", kIncluded, {{1, "text"}}), 44u);
    EXPECT_EQ(writer.Put("B"), 104u);
    // The header is followed by the offsets of the first and the last entry. An entry holds its
    // flags, the next entry's offset, a zero word, its block's offset and the name; ffffffff means
    // none. In the block, 0x14 is counted from behind the count and the size: 8 + 20 = 28, where
    // the text starts.
    const lab::Bytes expected =
        FromHex(Header("0e") + "2c000000 68000000" + "06000000 68000000 00000000 44000000 41626364 00000000" +
                "01000000 24000000 00000000 01000000 0300 0500 06000000 14000000 74657874 00000000" +
                "06000000 ffffffff 00000000 ffffffff 42000000");
    EXPECT_EQ(base::ReadWholeFile(kPath), std::string(expected.begin(), expected.end()));
}

TEST_F(ChangeFiles, EntriesAreReplacedDeletedAndAddedAgain)
{
    Writer writer;
    const uint32_t first = writer.Put("A");
    writer.Put("B");
    // A name that has a live entry is changed in place, so the offset stays. Deleting it sets bit
    // 0 there, which turns flags 2 into 3.
    EXPECT_EQ(writer.Put("A", 2), first);
    EXPECT_EQ(writer.Put("A", VEV_DA_ENTRY_DELETED), first);
    writer.Put("Unknown", VEV_DA_ENTRY_DELETED);
    // The deleted entry is not revived. The name gets a new one, and the next change goes to that.
    const uint32_t again = writer.Put("A");
    EXPECT_EQ(writer.Put("A", 4, {{1, "one"}, {3, "three"}}), again);
    // Adds a second "B" although the first is still live.
    writer.Put("B", VEV_DA_ENTRY_APPEND);
    EXPECT_THAT(Listing(kPath), ElementsAre("A 3", "B 6", "Unknown 1", "A 4 1=one 3=three", "B 10000000", "2276"));
}

TEST_F(ChangeFiles, TextsAreStoredInLatin1WithoutTouchingTheCallers)
{
    // The temporary Writer ends with this statement, so the file is closed before it is read. In
    // the PC character set 0x82 is an e with an acute accent, which is 0xE9 in Latin-1.
    Writer(VEV_CHARSET_PC).Put("Jos\x82", kIncluded, {{1, "Caf\x82"}});
    EXPECT_THAT(Listing(kPath), ElementsAre("Jos\xE9 6 1=Caf\xE9", "2276"));
    EXPECT_THAT(Listing(kPath, VEV_CHARSET_ASCII), ElementsAre("Jose 6 1=Cafe", "2276"));
}

TEST_F(ChangeFiles, BlocksAndHandlesRefuseWhatDoesNotFit)
{
    Writer writer(VEV_CHARSET_PC);
    VEV_DA_CNG_FILE* file = &writer.file;
    const test::Fenced<char> block(48);
    uint32_t size = 35;
    EXPECT_EQ(VevInitDaAttrBlock(file, block, &size), VEV_DA_NO_ROOM);
    EXPECT_EQ(size, 36u);
    size = 48;
    ASSERT_EQ(VevInitDaAttrBlock(file, block, &size), VEV_OK);
    const uint32_t numbers[] = {1, 2, 3, 4};
    EXPECT_EQ(VevPutDaAttrEntry(file, block, 0, 1, VEV_ATTR_INTEGER, 0, 1025, numbers), VEV_DA_BAD_ARGUMENT);
    EXPECT_EQ(VevPutDaAttrEntry(file, block, 0, 1, 11, 0, 1, numbers), VEV_DA_DAMAGED);
    // The smallest block takes 36 bytes, so 48 leave 12. Four integers need 16 and are refused;
    // the text below needs exactly 12 with its terminator and fits.
    EXPECT_EQ(VevPutDaAttrEntry(file, block, 0, 1, VEV_ATTR_INTEGER, 0, 4, numbers), VEV_DA_NO_ROOM);
    EXPECT_EQ(VevPutDaAttrEntry(file, block, 0, 1, VEV_ATTR_STRING, 0, 12, "a literal \x82"), VEV_OK);
    uint32_t count = 0;
    // The three refused entries must have left nothing behind.
    EXPECT_EQ(VevCountDaAttrEntry(file, block, &count), VEV_OK);
    EXPECT_EQ(count, 1u);

    uint32_t room = 11;
    char text[12];
    EXPECT_EQ(VevGetDaAttrEntry(file, block, 0, nullptr, nullptr, nullptr, nullptr, &room, text), VEV_DA_NO_ROOM);
    EXPECT_EQ(room, 12u);
    // There is no entry "A" yet to attach the block to. Once there is, its offset is enough to
    // find it, but it takes a block only once.
    EXPECT_EQ(VevPutDaAttrBlock(file, "A", 0, block), VEV_DA_NO_ENTRY);
    const uint32_t entry = writer.Put("A");
    EXPECT_EQ(VevPutDaAttrBlock(file, "", entry, block), VEV_OK);
    EXPECT_EQ(VevPutDaAttrBlock(file, "", entry, block), VEV_DA_BAD_ARGUMENT);
    EXPECT_EQ(VevGetDaAttrBlock(file, "A", 0, block, &size), VEV_DA_BAD_HANDLE);

    // The handle belongs to the login that opened it. Under another login it does no more work,
    // yet it can be closed, and the deletion below shows that closing released the file.
    lab.LogIn("Ann@Sales@Acme");
    EXPECT_EQ(VevInitDaAttrBlock(file, block, &size), VEV_DVDA_OTHER_LOGIN);
    EXPECT_EQ(VevCloseDaCngFile(file), VEV_OK);
    EXPECT_EQ(VevCloseDaCngFile(file), VEV_DA_BAD_HANDLE);
    EXPECT_TRUE(DeleteFileA(kPath)) << "still open";
}

TEST_F(ChangeFiles, OlderOnesAreReadButNotWritten)
{
    // Version 0d has no offset of the last entry, so its first entry starts at 40, or 0x28. This
    // one has three more words ahead of its name, and the call below hands out the last two in the
    // opposite order.
    Store(kPath, Header("0d") + "28000000" + "06000080 ffffffff 00000000 ffffffff 0a000000 0c000000 0b000000 41000000");
    VEV_DA_CNG_FILE file{};
    EXPECT_EQ(VevOpenDaCngFile(&file, 1, VEV_DA_WRITE, kPath), VEV_DA_BAD_VERSION);
    ASSERT_EQ(VevOpenDaCngFile(&file, 1, VEV_DA_READ, kPath), VEV_OK);
    char name[VEV_NAME_SIZE];
    uint32_t values[3];
    ASSERT_EQ(VevGetDaNextCngEntry(&file, name, &values[0], &values[1], &values[2], nullptr, nullptr, nullptr), VEV_OK);
    EXPECT_STREQ(name, "A");
    EXPECT_THAT(values, ElementsAre(10, 11, 12));
    VevCloseDaCngFile(&file);
}

TEST_F(ChangeFiles, DamagedOnesGiveTheirStatus)
{
    const std::string start = Header("0e") + "2c000000 2c000000";
    // The name "A" ends at 44 + 16 + 4 = 64, or 0x40, where the block is appended.
    const std::string withBlock = start + "06000000 ffffffff 00000000 40000000 41000000";
    // In order: missing offsets, an unknown version, a name without a terminator, a block of 8
    // bytes with no room for its entry, and one of 65536 that exceeds the reader's 5000. The next
    // count is 2^30, which times 20 bytes an entry wraps to zero in 32 bits. Then a text at 8 + 21
    // = 29 with 4 bytes runs one past a block of 32, and last an entry names itself as the next.
    const std::pair<std::string, const char*> cases[] = {
        {Header("0e"), "2283"},
        {Header("0f") + "ffffffff ffffffff", "2282"},
        {start + "06000000 ffffffff 00000000 ffffffff 41414141", "2283"},
        {withBlock + "01000000 08000000", "2280"},
        {withBlock + "01000000 00000100", "2287"},
        {withBlock + "00000040 0c000000 00000000", "2283"},
        {withBlock + "01000000 20000000 00000000 01000000 0300 0400 00000000 15000000 61626300", "2283"},
        {start + "06000000 2c000000 00000000 ffffffff 41000000", "2283"},
    };
    for (const auto& [content, status] : cases) {
        Store(kPath, content);
        EXPECT_EQ(Listing(kPath).back(), status) << content;
    }

    // The last one's list runs in a circle.
    VEV_DA_CNG_FILE file{};
    // The loop leaves the last case in kPath. Adding an entry follows the list too, so the circle
    // has to be noticed here as well.
    ASSERT_EQ(VevOpenDaCngFile(&file, 1, VEV_DA_WRITE, kPath), VEV_OK);
    EXPECT_EQ(VevPutDaCngEntry(&file, "B", 0, 1, 0, kIncluded, 0, nullptr), VEV_DA_DAMAGED);
    VevCloseDaCngFile(&file);
}

class ChangeService : public test::AssistanceTest {};

TEST_F(ChangeService, AnUploadComesBackAsAnImageAndAsAListOfChanges)
{
    // Before the first upload a download succeeds and gives a file without entries.
    ASSERT_EQ(Download(session), VEV_OK);
    EXPECT_THAT(Listing(kFetched), ElementsAre("2276"));

    ASSERT_EQ(UploadSample(session), VEV_OK);
    ASSERT_EQ(Download(session), VEV_OK);
    EXPECT_EQ(base::ReadWholeFile(kFetched), base::ReadWholeFile(kPath));
    // From here on the file is put together from single changes, so its entries are compared and
    // no longer its bytes.
    DropImage();
    ASSERT_EQ(Download(session), VEV_OK);
    EXPECT_THAT(Listing(kFetched), ElementsAre("Courier 6 1=Parcel service 3=Dock 4", "Taxi 6 1=Airport runs", "2276"));

    {
        Writer later;
        later.Put("Courier", VEV_DA_ENTRY_DELETED);
        later.Put("Florist");
        later.Put("Taxi", kIncluded, {{1, "Ignored"}, {2, "555"}});
    }
    ASSERT_EQ(VevPutDaCngFile(session, kPath, 0, 1, 0, true), VEV_OK);
    DropImage();
    ASSERT_EQ(Download(session), VEV_OK);
    // Entries are merged by name. The deletion adds bit 0 and leaves Courier's texts, Taxi keeps
    // its first text and gains the second, and Florist comes last because it is new, although the
    // file had it before Taxi.
    EXPECT_THAT(Listing(kFetched),
                ElementsAre("Courier 7 1=Parcel service 3=Dock 4", "Taxi 6 1=Airport runs 2=555", "Florist 6", "2276"));
}

TEST_F(ChangeService, FilesTravelAsSwappedWordsInNumberedPieces)
{
    // The file has exactly 8192 bytes, which makes two full pieces of 1024 words.
    Store(kPath, Header("0e") + "ffffffff ffffffff" + std::string(2 * (8192 - 44), '0'));
    lab.FailNext(kPutPiece, 1, {.skip = 1, .times = 2});
    ASSERT_EQ(VevPutDaCngFile(session, kPath, 0, 1, 5, true), VEV_OK);

    std::vector<std::string> ends;
    for (const lab::Request& request : lab.Requests(kPutPiece))
        ends.push_back(lab::ToHex(std::span(request.body).subspan(14, 6)) + ' ' +
                       lab::ToHex(std::span(request.body).last(12)));
    const char second[] = "040000000000 000000010000000200000503";
    // The first word is 12345678, stored in the file as 78 56 34 12. Of the three words at the
    // end, the middle one numbers the piece: 1, then 2 for two failed tries and a good one, then 0
    // for the empty piece that closes the upload.
    EXPECT_THAT(ends, ElementsAre("040012345678 000000000000000100000503", second, second, second,
                                  "000000000001 000000010000000000000503"));

    lab.FailNext(kPutPiece, 1, {.times = 3});
    EXPECT_EQ(VevPutDaCngFile(session, kPath, 0, 1, 0, false), VEV_DA_UPLOAD_FAILED);
}

TEST_F(ChangeService, AFailedDownloadLeavesTheLocalFile)
{
    ASSERT_EQ(UploadSample(session), VEV_OK);
    base::WriteWholeFile(kFetched, "precious");
    // The second value is how many requests get through first. With 1 the image breaks off after a
    // piece has arrived, and that piece must not reach the local file.
    const std::tuple<lab::Target, uint32_t, VEV_STATUS, VEV_STATUS> cases[] = {
        {kStartDownload, 0, VEV_DVDA_NO_MORE_DATA, VEV_DA_NO_CHANGES},
        {kStartDownload, 0, 64, VEV_DA_REFUSED},
        {kGetImagePiece, 1, VEV_TIMED_OUT, VEV_DA_UNREACHABLE},
        {kGetImagePiece, 1, 999, VEV_DA_FAILED},
    };
    for (const auto& [target, skip, failure, status] : cases) {
        // The fault lasts through any number of retries, so it has to be cleared before the next
        // case.
        lab.FailNext(target, failure, {skip, UINT32_MAX});
        EXPECT_EQ(Download(session), status) << failure;
        lab.ClearFaults();
    }
    lab.FailNext(kGetChanges, 999, {.skip = 1});
    EXPECT_EQ(FetchText(GetChanges, session), 999);
    EXPECT_EQ(base::ReadWholeFile(kFetched), "precious");
}

TEST_F(ChangeService, ReportsWhatChanged)
{
    // Having no changes is reported by a status, but unlike a failure it replaces the old content
    // with nothing.
    base::WriteWholeFile(kFetched, "old");
    EXPECT_EQ(FetchText(GetChanges, session), VEV_DVDA_NO_MORE_DATA);
    EXPECT_EQ(base::ReadWholeFile(kFetched), "");
    ASSERT_EQ(UploadSample(session), VEV_OK);
    EXPECT_EQ(FetchText(GetChanges, session, std::string(kFetched) + "  "), VEV_OK);
    EXPECT_EQ(base::ReadWholeFile(kFetched), "Included Courier\r\nIncluded Taxi\r\n");
    for (const char* name : {"", "C:\\a b.txt", "C:\\absent\\report.txt"})
        EXPECT_EQ(FetchText(GetChanges, session, name), VEV_DVDA_BAD_FILE_NAME) << name;
}

TEST_F(ChangeService, InclusionsAreCheckedBeforeTheyAreSent)
{
    const auto x = [](size_t count) { return std::string(count, 'x'); };
    const std::tuple<std::string, VEV_STATUS, uint32_t> cases[] = {
        {"LABEL: a\nDESC: " + x(513), VEV_DVDA_LINE_TOO_LONG, 2},
        {"LABEL: a\nADDR: " + x(300) + "\n" + x(200) + "\n" + x(11), VEV_DVDA_ADDRESS_TOO_LONG, 4},
        {"LABEL: a\nDESC: " + x(64), VEV_DVDA_DESCRIPTION_TOO_LONG, 2},
        {"LABEL: " + x(32), VEV_DVDA_LABEL_TOO_LONG, 1},
        {"LABEL: \t\r\n", VEV_DVDA_LABEL_EXPECTED, 1},
        {"LABEL: a\n\nADDR: b", VEV_DVDA_LABEL_EXPECTED, 3},
        {"LABEL: a\nPHONE: 1", VEV_DVDA_UNKNOWN_KEYWORD, 2},
    };
    uint32_t lines = 0;
    for (const auto& [text, status, line] : cases) {
        EXPECT_EQ(SendInclusions(session, text, &lines), status) << text;
        EXPECT_EQ(lines, line) << text;
    }
    EXPECT_THAT(lab.Requests(kPutInclusions), SizeIs(0));

    const std::string entry = " label:" + x(31) + "\r\nDESC: d\r\nADDR: " + x(300) + "\r\n" + x(210) + "\r\n\r\n";
    // Each entry has five lines, which makes ten. The check stops at 0x1A, but the bytes from
    // there on are sent and come back as well.
    const std::string sound = entry + entry + "\x1Anot read";
    ASSERT_EQ(SendInclusions(session, sound, &lines), VEV_OK);
    EXPECT_EQ(lines, 10u);
    ASSERT_EQ(FetchText(VevGetDvdaInclusion, session), VEV_OK);
    EXPECT_EQ(base::ReadWholeFile(kFetched), sound);
}

TEST(ChangeSweep, SurvivesDamagedReplies)
{
    const auto download = [](bool asImage) {
        const AssistanceSession session;
        UploadSample(session);
        if (!asImage)
            DropImage();
        const VEV_STATUS status = Download(session);
        // The listing is dropped; the call only puts the reader through whatever a damaged reply
        // left in the file.
        Listing(kFetched);
        return status;
    };
    const auto inclusions = [] {
        const AssistanceSession session;
        const VEV_STATUS status = SendInclusions(session, "LABEL: a\nADDR: b\n");
        return status ? status : FetchText(VevGetDvdaInclusion, session);
    };
    test::Sweep({
        {"VevPutDaCngFile", kPutPiece, [] { return UploadSample(AssistanceSession()); }},
        {"VevGetDaCngFile, start", kStartDownload, std::bind_front(download, true)},
        {"VevGetDaCngFile, image", kGetImagePiece, std::bind_front(download, true)},
        {"VevGetDaCngFile, changes", kGetChangeList, std::bind_front(download, false)},
        {"VevSetDvdaInclusion", kPutInclusions, inclusions},
        {"VevGetDvdaInclusion", kGetInclusions, inclusions},
        {"VevGetDvdaChanges", kGetChanges,
         [] {
             const AssistanceSession session;
             UploadSample(session);
             return FetchText(GetChanges, session);
         }},
    });
}

} // namespace

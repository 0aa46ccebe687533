/*
 * Builds small attribute view files in memory, writes them to disk and reads them back through the
 * toolkit's calls; other tests read a sample file instead. One file is open at a time for the
 * whole process, so the fixture closes it before each Open and after each test. The paging tests
 * keep their place in one shared list, so the order of the Page calls matters. The last two tests
 * hand the readers files that are cut short or hold wrong numbers.
 */
#include "orvex/attribute_views.h"
#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "tests/support/fenced.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using Names = std::vector<std::string>;

constexpr char kSampleFile[] = "C:\\Lab\\orvex.avd";
constexpr char kPath[] = "C:\\views.avd";

struct Arrangement {
    std::array<int, 4> order{0, 1, 2, 3}; ///< which byte of a number each position holds
    bool reversed = false;
};

/// A file of filters "Filter 00" and so on, which share one empty list of collections.
std::string FileOfFilters(uint32_t count, const Arrangement& arrangement = {})
{
    // The layout is a header of 12 numbers (48 bytes), 24 bytes for each filter, the shared list
    // of 8 bytes, then the names. With one filter the list starts at 72, the name at 80, and the
    // file ends at 92.
    constexpr uint32_t kTable = 48;
    // Nine characters and three terminators make 12. That holds only for indexes of two digits, so
    // the count may not exceed 100.
    constexpr uint32_t kNameSize = 12;
    const uint32_t list = kTable + 24 * count;
    std::vector<uint32_t> numbers{0x12345678, 1, count, kTable, 0, 0, 0, 0, 0, 0, 0, 0};
    std::string names;
    for (uint32_t index = 0; index < count; ++index) {
        numbers.insert(numbers.end(), {index, 100 + index, 0, 0x01020304, list, list + 8 + kNameSize * index});
        names += base::Format("Filter %02u", index) + std::string(3, '\0');
    }
    numbers.insert(numbers.end(), {0, 0});

    std::string file;
    for (const uint32_t number : numbers) {
        // With the order 3, 2, 1, 0 the first number is written as 12 34 56 78, with the default
        // order as 78 56 34 12. The names are appended later because they are not rearranged.
        for (const int place : arrangement.order) {
            uint8_t byte = 0;
            // Mirroring the bits turns 0x34 into 0x2C: bits 5, 4 and 2 become bits 2, 3 and 5.
            for (int bit = 0; bit < 8; ++bit)
                byte |= (number >> (8 * place + bit) & 1) << (arrangement.reversed ? 7 - bit : bit);
            file += static_cast<char>(byte);
        }
    }
    return file + names;
}

template <typename Record>
Names NamesOf(const test::Fenced<Record>& records, size_t count)
{
    Names names;
    for (const Record& record : std::span(records.Get(), count))
        names.push_back(record.name);
    return names;
}

class ViewFiles : public testing::Test {
protected:
    ~ViewFiles() override { VevCloseAvdFile(); }

    VEV_STATUS Open(std::string_view content)
    {
        // Closing first keeps a file from an earlier call from making this one fail as already
        // open. The result is ignored because there may be nothing to close.
        VevCloseAvdFile();
        base::WriteWholeFile(kPath, content);
        return VevOpenAvdFile(&session, kPath, nullptr, 0);
    }

    /// The indexes of a page of up to ten filters, as "first-last".
    std::string Page(uint16_t mode, uint16_t position = VEV_AVD_CONTINUE)
    {
        const test::Fenced<VEV_AVD_FILTER> filters(10);
        list.mode = mode;
        // The count is the room in the buffer on the way in and the number of records delivered on
        // the way out, so it is set again for each page.
        list.count = 10;
        list.startPosition = list.endPosition = position;
        EXPECT_EQ(VevGetAvdFilters(&list, filters), VEV_OK);
        for (uint32_t i = 0; i < list.count; ++i) {
            EXPECT_EQ(filters[i].name, base::Format("Filter %02u", list.first + i));
            EXPECT_EQ(filters[i].type, 100 + list.first + i);
            EXPECT_EQ(filters[i].viewClass, 0x01020304u);
        }
        return list.count == 0 ? "none" : base::Format("%u-%u", list.first, list.last);
    }

    // Filled in by hand, so these tests need no login to open a file.
    VEV_DV_SESS session{.option = VEV_CHARSET_LATIN1, .open = true};
    VEV_AVD_LIST list{};
};

TEST_F(ViewFiles, PageAlikeInEveryByteArrangement)
{
    for (const Arrangement& arrangement : {Arrangement{}, {{3, 2, 1, 0}}, {{0, 1, 2, 3}, true}, {{2, 3, 0, 1}, true}}) {
        ASSERT_EQ(Open(FileOfFilters(25, arrangement)), VEV_OK);
        // The braces guarantee that the pages are fetched from left to right, which the arguments
        // of a function call would not.
        EXPECT_THAT(
            (Names{Page(VEV_AVD_FIRST_PAGE), Page(VEV_AVD_FORWARD), Page(VEV_AVD_FORWARD), Page(VEV_AVD_FORWARD)}),
            ElementsAre("0-9", "10-19", "20-24", "none"));
    }
}

TEST_F(ViewFiles, PageBackwardsByPercentageAndFromAName)
{
    ASSERT_EQ(Open(FileOfFilters(25)), VEV_OK);
    EXPECT_THAT(
        (Names{Page(VEV_AVD_LAST_PAGE), Page(VEV_AVD_BACKWARD), Page(VEV_AVD_BACKWARD), Page(VEV_AVD_BACKWARD)}),
        ElementsAre("15-24", "5-14", "0-4", "none"));
    EXPECT_EQ(Page(VEV_AVD_BACKWARD, 100), "15-24");
    // Ten percent of 25 filters leaves fewer than ten in front, and the page is then filled up
    // from the start. Half way forward begins at 12.
    EXPECT_EQ(Page(VEV_AVD_BACKWARD, 10), "0-9");
    EXPECT_EQ(Page(VEV_AVD_FORWARD, 50), "12-21");
    // Index 12 out of a last index of 24 is 50 percent, and 21 is 87.5, cut to 87.
    EXPECT_EQ(std::pair(+list.startPosition, +list.endPosition), std::pair(50, 87));
    // Case and accents do not count, so the page starts at Filter 20, while g sorts behind every
    // name.
    base::CopyText(list.name, "F\xCFLTER 2");
    EXPECT_EQ(Page(VEV_AVD_FROM_NAME), "20-24");
    base::CopyText(list.name, "g");
    EXPECT_EQ(Page(VEV_AVD_FROM_NAME), "none");

    ASSERT_EQ(Open(FileOfFilters(0)), VEV_OK);
    EXPECT_THAT((Names{Page(VEV_AVD_FIRST_PAGE), Page(VEV_AVD_FORWARD, 50), Page(VEV_AVD_BACKWARD, 50)}),
                testing::Each("none"));
}

TEST_F(ViewFiles, TheSampleNamesTheAttributesOfEachKindOfObject)
{
    ASSERT_EQ(VevOpenAvdFile(&session, kSampleFile, nullptr, 0), VEV_OK);
    uint32_t time = 0;
    char author[VEV_AVD_AUTHOR_SIZE];
    EXPECT_EQ(VevGetAvdHistory(&time, author), VEV_OK);
    EXPECT_STREQ(author, "Admin@Sales@Acme");

    // An unknown subtype falls back to the filter of its type and says so in the status: type 2
    // gives Print services for subtype 3, but the general Services for subtype 77.
    const std::tuple<uint32_t, VEV_AVD_FILTER, VEV_STATUS, const char*> cases[] = {
        {VEV_AVD_BY_NAME, {.name = "GR\xD6UPS"}, VEV_OK, "Groups"},
        {VEV_AVD_BY_TYPE, {.type = 2, .subtype = 3}, VEV_OK, "Print services"},
        {VEV_AVD_BY_TYPE, {.type = 2, .subtype = 77}, VEV_AVD_GENERAL_MATCH, "Services"},
        {VEV_AVD_BY_TYPE, {.type = 77}, VEV_AVD_NOT_FOUND, ""},
        {VEV_AVD_BY_VIEW_CLASS, {.viewClass = 4}, VEV_OK, "Services"},
        {VEV_AVD_BY_VIEW_CLASS, {.viewClass = 3}, VEV_OK, "File services"},
        {VEV_AVD_BY_INDEX, {.index = 999}, VEV_AVD_NOT_FOUND, ""},
        {VEV_AVD_BY_NUMBERS, {}, VEV_AVD_BAD_MODE, ""},
    };
    // Each case is copied, because the call writes its answer into the filter it is given.
    for (auto [way, filter, status, name] : cases) {
        EXPECT_EQ(VevMapAvdFilter(way, &filter), status) << name;
        EXPECT_STREQ(filter.name, name);
    }

    VEV_AVD_FILTER users{.name = "users"};
    ASSERT_EQ(VevMapAvdFilter(VEV_AVD_BY_NAME, &users), VEV_OK);
    const test::Fenced<VEV_AVD_COLLECTION> collections(10);
    list = {VEV_AVD_FIRST_PAGE, 10};
    ASSERT_EQ(VevGetAvdCollections(&list, users.index, collections), VEV_OK);
    EXPECT_THAT(NamesOf(collections, list.count), ElementsAre("Contact", "General", "Login"));
    const test::Fenced<VEV_AVD_ATTR> attributes(2);
    list = {VEV_AVD_FIRST_PAGE, 2};
    ASSERT_EQ(VevGetAvdAttributes(&list, collections[1].key, attributes), VEV_OK);
    EXPECT_THAT(NamesOf(attributes, list.count), ElementsAre("Category", "Class"));
    EXPECT_EQ(VevGetAvdAttributes(&list, 4, attributes), VEV_AVD_BAD_ARGUMENT);

    VEV_AVD_ATTR named{.name = "login PROFILE"};
    EXPECT_EQ(VevMapAvdAttribute(VEV_AVD_BY_NAME, users.index, &named), VEV_OK);
    EXPECT_EQ(named.vendor, 1u);
    VEV_AVD_ATTR numbered{.vendor = 1, .attribute = 700};
    // The failed search leaves the numbers in the record, which is then found when all filters are
    // searched.
    EXPECT_EQ(VevMapAvdAttribute(VEV_AVD_BY_NUMBERS, users.index, &numbered), VEV_AVD_NOT_FOUND);
    EXPECT_EQ(VevMapAvdAttribute(VEV_AVD_BY_NUMBERS, VEV_AVD_ALL_FILTERS, &numbered), VEV_OK);
    EXPECT_STREQ(numbered.name, "Configuration");
}

TEST_F(ViewFiles, OneSoundFileIsOpenAtATime)
{
    const std::string sound = FileOfFilters(1);
    EXPECT_EQ(Open("xV"), VEV_AVD_READ_FAILED);
    EXPECT_EQ(Open("text file"), VEV_AVD_NOT_A_VIEW_FILE);
    EXPECT_EQ(Open(std::string(sound).replace(4, 1, "\2")), VEV_AVD_BAD_VERSION);
    // 38 bytes end inside the header of 48.
    EXPECT_EQ(Open(sound.substr(0, 38)), VEV_AVD_READ_FAILED);
    EXPECT_EQ(VevCloseAvdFile(), VEV_AVD_NOT_OPEN);
    EXPECT_EQ(VevOpenAvdFile(nullptr, kSampleFile, nullptr, 0), VEV_DV_NO_SESSION);
    EXPECT_EQ(VevOpenAvdFile(&session, "C:\\absent.avd", nullptr, 0), VEV_AVD_CANNOT_OPEN);

    // Only three terminators are cut off, so the file ends at 89 while the name runs to 92.
    // Opening does not notice; the first lookup does. That it reads at all also shows that the
    // refused second open left this file in place.
    ASSERT_EQ(Open(sound.substr(0, sound.size() - 3)), VEV_OK);
    EXPECT_EQ(VevOpenAvdFile(&session, kSampleFile, nullptr, 0), VEV_AVD_ALREADY_OPEN);
    VEV_AVD_FILTER filter{};
    EXPECT_EQ(VevMapAvdFilter(VEV_AVD_BY_INDEX, &filter), VEV_AVD_READ_FAILED);
}

TEST_F(ViewFiles, NoDamagedNumberCrashesOrHangsAReader)
{
    const std::string sample = base::ReadWholeFile(kSampleFile).value();
    const test::Fenced<VEV_AVD_FILTER> filters(5);
    const test::Fenced<VEV_AVD_COLLECTION> collections(5);
    // The first eight bytes are spared, because a wrong mark or version would already keep the
    // file from opening. Each pass damages one number in a fresh copy.
    for (size_t offset = 8; offset < sample.size(); offset += 4) {
        // Read low byte first this is 0xFFFFFFFC, far beyond the end of the file if it is taken as
        // a place in it.
        ASSERT_EQ(Open(std::string(sample).replace(offset, 4, "\xFC\xFF\xFF\xFF")), VEV_OK);
        VEV_AVD_ATTR absent{.name = "zzz"};
        EXPECT_THAT(VevMapAvdAttribute(VEV_AVD_BY_NAME, VEV_AVD_ALL_FILTERS, &absent),
                    testing::AnyOf(VEV_AVD_NOT_FOUND, VEV_AVD_READ_FAILED));
        list = {.mode = VEV_AVD_FROM_NAME, .count = 5, .name = "zzz"};
        // Any status will do here; what counts is that the call returns.
        VevGetAvdFilters(&list, filters);
        list = {VEV_AVD_LAST_PAGE, 5};
        VevGetAvdCollections(&list, 0, collections);
    }
}

} // namespace

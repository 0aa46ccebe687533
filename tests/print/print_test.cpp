#include "orvex/print_queues.h"
#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "tests/support/lab_test.h"
#include "tests/support/sweep.h"

#include <ctime>

namespace {

using test::Fenced;
using test::FromHex;
using testing::ElementsAre;

constexpr char kQueue[] = "Laser@Sales@Acme";
constexpr VEV_PRINT_JOB_INFO kPlainJob{.deleteSeconds = 120, .paperFormat = "Standard", .copies = 1};

constexpr lab::Target Procedure(uint16_t number)
{
    return {5007, number};
}

constexpr auto kCreate = Procedure(187);
constexpr auto kCancel = Procedure(188);
constexpr auto kSpool = Procedure(189);
constexpr auto kTransferFilter = Procedure(237);

std::string Pattern(size_t size)
{
    std::string bytes;
    while (bytes.size() < size)
        bytes += static_cast<char>(bytes.size() % 251);
    return bytes;
}

VEV_PRINT_SESS Open(const char* queue = kQueue)
{
    VEV_PRINT_SESS session{};
    EXPECT_EQ(VevStartPrintSession(queue, &session), VEV_OK);
    return session;
}

uint32_t Print(const VEV_PRINT_SESS& session, std::string_view data = "text", VEV_PRINT_JOB_INFO info = kPlainJob)
{
    VEV_PRINT_JOB job{};
    uint32_t number = 0;
    EXPECT_EQ(VevCreatePrintJob(&session, &info, &job), VEV_OK);
    EXPECT_EQ(VevSpoolData(&job, data.data(), data.size()), VEV_OK);
    EXPECT_EQ(VevEndSpooling(&job, &number), VEV_OK);
    return number;
}

class Printing : public test::AdminTest {
protected:
    std::vector<uint32_t> Jobs(const VEV_PRINT_SESS& queue)
    {
        std::vector<uint32_t> all;
        uint32_t cursor = 0;
        do {
            uint32_t page[VEV_PRINT_JOB_PAGE];
            uint32_t count = 0;
            if (VevGetPrintJobList(&queue, &cursor, page, &count) != VEV_OK)
                break;
            all.insert(all.end(), page, page + count);
        } while (cursor != 0);
        return all;
    }

    VEV_PRINT_JOB_INFO InfoOf(uint32_t number)
    {
        VEV_PRINT_JOB_INFO read{};
        EXPECT_EQ(VevGetPrintJobInfo(&session, number, &read), VEV_OK);
        return read;
    }

    /// The last request to a procedure, after the nonce.
    lab::Bytes LastSent(lab::Target target)
    {
        const lab::Bytes body = lab.Requests(target).back().body;
        return {body.begin() + sizeof(VEV_NONCE), body.end()};
    }

    uint32_t FilterCount()
    {
        VEV_PRINT_FILTER filters[VEV_PRINT_LIST_PAGE];
        uint16_t cursor = 0;
        uint32_t count = 0;
        EXPECT_EQ(VevGetPrintFilters(&session, &cursor, filters, &count), VEV_OK);
        return count;
    }

    VEV_PRINT_SESS session = Open();
    VEV_PRINT_JOB_INFO info = kPlainJob;
    VEV_PRINT_JOB job{};
};

TEST_F(Printing, ASessionIsValidFromItsStartToItsEnd)
{
    VEV_PRINT_SESS copy = Open("laser@sales@acme");
    EXPECT_STREQ(VevGetPrintName(&copy), kQueue);
    EXPECT_EQ(copy.serverRevision, 85600u);
    EXPECT_EQ(VevEndPrintSession(&copy), VEV_OK);
    EXPECT_EQ(VevEndPrintSession(&copy), VEV_PRINT_BAD_SESSION);
    copy.tag = "VEV_PRINT_SESSION";
    EXPECT_EQ(VevHoldPrintJob(&copy, 1), VEV_PRINT_BAD_SESSION);

    EXPECT_EQ(VevStartPrintSession(std::string(64, 'q').c_str(), &session), VEV_PRINT_BAD_ARGUMENT);
    EXPECT_NE(VevStartPrintSession("Nothing@Sales@Acme", &session), VEV_OK);
    EXPECT_EQ(VevGetPrintPort(&session), nullptr);
}

TEST_F(Printing, ASessionDoesNothingForTheNextUserButItsDocumentCanBeCancelled)
{
    ASSERT_EQ(VevCreatePrintJob(&session, &info, &job), VEV_OK);
    // The print service takes a credential for good until it hears of the logout.
    lab.LogIn("Ann@Sales@Acme");
    lab.ClearRequests();
    EXPECT_EQ(VevDisableQueuing(&session), VEV_PRINT_BAD_SESSION);
    EXPECT_EQ(VevGetPrintJobInfo(&session, 1, &info), VEV_PRINT_BAD_SESSION);
    EXPECT_EQ(VevCreatePrintJob(&session, &info, &job), VEV_PRINT_BAD_SESSION);
    EXPECT_TRUE(lab.Requests().empty());
    EXPECT_EQ(VevCancelSpooling(&job), VEV_OK);
    EXPECT_EQ(lab.Command("print.spooling", kQueue), "0");
    EXPECT_EQ(VevEndPrintSession(&session), VEV_OK);
}

TEST_F(Printing, AJobIsSpooledHeldReleasedAndDeleted)
{
    info = {.deleteSeconds = 3725,
            .paperFormat = "\xC9tiquette",
            .copies = 2,
            .banner = 1,
            .statusMessages = 1,
            .bannerText = "R\xE9sum\xE9",
            .userName = "Ann"};
    ASSERT_EQ(VevCreatePrintJob(&session, &info, &job), VEV_OK);
    EXPECT_EQ(info.number, job.number + VEV_PRINT_LAST_JOB);
    EXPECT_EQ(info.state, VEV_PRINT_JOB_SPOOLING);
    const lab::Bytes record = LastSent(kCreate);
    EXPECT_EQ(lab::Bytes(&record[12], &record[22]), FromHex("0000 0000 0048 0000 0061"));
    EXPECT_EQ(lab::Bytes(&record[160], &record[166]), FromHex("0000 0000 0124")) << "the extension's length";
    EXPECT_EQ(record[166], 0x90) << "the format's name is in the PC code page";

    const std::string data = Pattern(5000);
    uint32_t number = 0;
    ASSERT_EQ(VevSpoolData(&job, data.data(), data.size()), VEV_OK);
    ASSERT_EQ(VevEndSpooling(&job, &number), VEV_OK);
    EXPECT_EQ(lab.Requests(kSpool).size(), 1 + 4 + 1u);
    EXPECT_EQ(lab.Command("print.data", kQueue, number), data);
    EXPECT_THAT(Jobs(session), ElementsAre(number));

    info = InfoOf(number);
    EXPECT_STREQ(info.owner, lab::kAdministrator);
    EXPECT_STREQ(info.paperFormat, "\xC9tiquette");
    EXPECT_STREQ(info.bannerText, "Resume");
    EXPECT_THAT((std::array<uint32_t, 5>{info.size, info.copies, info.banner, info.statusMessages, info.deleteSeconds}),
                ElementsAre(5000, 2, 1, 1, 3725));

    ASSERT_EQ(VevHoldPrintJob(&session, number), VEV_OK);
    EXPECT_TRUE(InfoOf(number).held);
    ASSERT_EQ(VevReleasePrintJob(&session, number), VEV_OK);
    EXPECT_FALSE(InfoOf(number).held);
    ASSERT_EQ(VevDeletePrintJob(&session, number), VEV_OK);
    EXPECT_EQ(VevGetPrintJobInfo(&session, number, &info), VEV_PRINT_NO_SUCH_JOB);
}

TEST_F(Printing, BadArgumentsSendNothing)
{
    lab.ClearRequests();
    for (VEV_PRINT_JOB_INFO bad :
         {VEV_PRINT_JOB_INFO{.copies = 0}, {.deleteSeconds = 86400, .copies = 1}, {.copies = 1, .statusMessages = 2}})
        EXPECT_EQ(VevCreatePrintJob(&session, &bad, &job), VEV_PRINT_BAD_ARGUMENT);
    std::ranges::fill(info.bannerText, 'x');
    EXPECT_EQ(VevCreatePrintJob(&session, &info, &job), VEV_PRINT_BAD_ARGUMENT);
    EXPECT_EQ(VevHoldPrintJob(&session, 10001), VEV_PRINT_BAD_ARGUMENT);
    EXPECT_EQ(VevSetPrintJobFormat(&session, 1, std::string(32, 'f').c_str()), VEV_PRINT_BAD_ARGUMENT);
    EXPECT_EQ(VevSetPrintJobStartTime(&session, 1, std::time(nullptr) + 90000), VEV_PRINT_BAD_ARGUMENT);
    EXPECT_TRUE(lab.Requests().empty());
}

TEST_F(Printing, StatusesAreMappedOnceAndARefusedFileMarkIsReported)
{
    lab.FailNext(kSpool, 518);
    EXPECT_EQ(VevCreatePrintJob(&session, &info, &job), 522);
    lab.FailNext(kSpool, 522);
    EXPECT_EQ(VevSpoolEof(&job), VEV_PRINT_BAD_ARGUMENT);
    lab.FailNext(kCancel, 518);
    EXPECT_EQ(VevDeletePrintJob(&session, job.number + VEV_PRINT_LAST_JOB), 522);
    EXPECT_EQ(LastSent(kCancel), FromHex("00000001 0003"));
    EXPECT_EQ(VevCancelSpooling(&job), VEV_OK) << "the handle was filled before the failure";
    EXPECT_EQ(VevSpoolEof(&job), VEV_PRINT_NO_SUCH_JOB);
}

TEST_F(Printing, TheStateFollowsTheServicesStateWord)
{
    const uint32_t number = Print(session);
    const std::pair<uint32_t, uint32_t> cases[] = {
        {0x182, VEV_PRINT_JOB_FAILED}, {0x82, VEV_PRINT_JOB_DELETED}, {0x204, VEV_PRINT_JOB_NEEDS_PAPER},
        {0x14, VEV_PRINT_JOB_WAITING}, {0x40, VEV_PRINT_JOB_UNKNOWN}, {0x206, VEV_PRINT_JOB_PRINTING},
    };
    for (const auto& [word, state] : cases) {
        lab.Command("print.set-state", kQueue, number, word);
        EXPECT_EQ(InfoOf(number).state, state) << word;
    }
    ASSERT_EQ(VevDeletePrintJob(&session, number), VEV_OK);
    EXPECT_TRUE(Jobs(session).empty()) << "a job that was printing takes two cancellations";
}

TEST_F(Printing, FileMarksOfSomeRevisionsDoNotCountInTheSize)
{
    const uint32_t number = Print(session, Pattern(50));
    session.serverRevision = 55000;
    EXPECT_EQ(InfoOf(number).size, 0u) << "never below 0";
    lab.SetRevision("S1", 55000);
    EXPECT_EQ(InfoOf(number).size, 50u);
}

TEST_F(Printing, StartTimesComeBackAsTheyWereSet)
{
    const VEV_TIME_T inAnHour = std::time(nullptr) / 60 * 60 + 3600;
    info.startTime = inAnHour - 7200;
    const uint32_t number = Print(session, "text", info);
    EXPECT_EQ(InfoOf(number).startTime, info.startTime);
    EXPECT_EQ(InfoOf(number).state, VEV_PRINT_JOB_DUE);

    ASSERT_EQ(VevSetPrintJobStartTime(&session, number, inAnHour), VEV_OK);
    EXPECT_EQ(InfoOf(number).startTime, inAnHour);
    ASSERT_EQ(VevSetPrintJobStartTimeAlt(&session, number, info.startTime), VEV_OK);
    EXPECT_EQ(LastSent(Procedure(196)), FromHex("00000001 ffffffff 0000 0001"));
}

TEST_F(Printing, JobsAreReorderedChangedAndMovedByThoseWhoMay)
{
    for (int i = 0; i < 18; ++i)
        Print(session);
    ASSERT_EQ(VevExpeditePrintJob(&session, 3), VEV_OK);
    ASSERT_EQ(VevDeferPrintJob(&session, 1), VEV_OK);
    const auto jobs = Jobs(session);
    EXPECT_THAT((std::array<uint32_t, 3>{jobs.size(), jobs.front(), jobs.back()}), ElementsAre(18, 3, 1));
    EXPECT_EQ(VevRestartPrintJob(&session, 2), VEV_OK);
    ASSERT_EQ(VevSetPrintJobFormat(&session, 2, "L\xE9gal"), VEV_OK);
    EXPECT_STREQ(InfoOf(2).paperFormat, "L\xE9gal");

    const VEV_PRINT_SESS labels = Open("Labels@Support@Acme");
    uint32_t moved = 0;
    ASSERT_EQ(VevMovePrintJob(&session, 2, &labels, &moved), VEV_OK);
    EXPECT_THAT(Jobs(labels), ElementsAre(moved));

    lab.LogIn("Ann@Sales@Acme");
    session = Open();
    EXPECT_EQ(VevCancelPrintJob(&session, 1), VEV_PRINT_ACCESS_DENIED);
}

TEST_F(Printing, ChangingOneSettingKeepsTheOthers)
{
    ASSERT_EQ(VevSetMaxPrintJobSize(&session, nullptr), VEV_OK);
    lab::Bytes expected = LastSent(Procedure(127));
    const uint32_t seven = 7;
    const char operators[VEV_PRINT_QUEUE_NAMES][VEV_NAME_SIZE] = {"Ann", "Sam"};
    ASSERT_EQ(VevSetMaxPrintJobs(&session, &seven), VEV_OK);
    ASSERT_EQ(VevSetQueueOperators(&session, operators), VEV_OK);

    constexpr size_t kMaxJobs = 18 + 10;
    constexpr size_t kOperators = kMaxJobs + 14 + 14;
    const lab::Bytes names = FromHex("0003 416e6e00 0003 53616d00");
    expected[kMaxJobs + 3] = 7;
    expected[kOperators + 1] = 2;
    expected.insert(expected.begin() + kOperators + 2, names.begin(), names.end());
    EXPECT_EQ(LastSent(Procedure(127)), expected);
    EXPECT_EQ(lab::Bytes(&expected[18], &expected[kMaxJobs]), FromHex("0001 00000002 00000003"));

    uint32_t maxJobs = 0;
    const Fenced<char[VEV_NAME_SIZE]> slots(VEV_PRINT_QUEUE_NAMES);
    ASSERT_EQ(VevGetMaxPrintJobs(&session, &maxJobs), VEV_OK);
    ASSERT_EQ(VevGetQueueOperators(&session, slots), VEV_OK);
    EXPECT_EQ(maxJobs, 7u);
    EXPECT_THAT(std::vector<std::string>(slots.Get(), slots.Get() + 5), ElementsAre("Ann", "Sam", "", "", ""));
    ASSERT_EQ(VevGetQueueUsers(&session, slots), VEV_OK);
    EXPECT_STREQ(slots.Get()[0], "*@*@*");

    uint32_t maxSize = 0;
    ASSERT_EQ(VevSetQueueUsers(&session, operators + 1), VEV_OK);
    ASSERT_EQ(VevSetMaxPrintJobSize(&session, &seven), VEV_OK);
    ASSERT_EQ(VevGetQueueUsers(&session, slots), VEV_OK);
    ASSERT_EQ(VevGetMaxPrintJobSize(&session, &maxSize), VEV_OK);
    EXPECT_STREQ(slots.Get()[0], "Sam");
    EXPECT_EQ(maxSize, 7u);
}

TEST_F(Printing, QueuingAndPrintingAreSwitchedApart)
{
    const auto switches = [&] {
        std::array<uint16_t, 2> states{9, 9};
        VevGetQueuingState(&session, &states[0]);
        VevGetPrintingState(&session, &states[1]);
        return states;
    };
    ASSERT_EQ(VevDisableQueuing(&session), VEV_OK);
    EXPECT_THAT(switches(), ElementsAre(0, 1));
    EXPECT_NE(VevCreatePrintJob(&session, &info, &job), VEV_OK);
    ASSERT_EQ(VevEnableQueuing(&session), VEV_OK);
    ASSERT_EQ(VevDisablePrinting(&session), VEV_OK);
    EXPECT_THAT(switches(), ElementsAre(1, 0));
    ASSERT_EQ(VevEnablePrinting(&session), VEV_OK);
    EXPECT_THAT(switches(), ElementsAre(1, 1));
}

TEST_F(Printing, PaperFormatsArePagedAndKeepTheirAccents)
{
    VEV_PAPER_FORMAT format{.lines = 12, .width = 40};
    for (int i = 0; i < 17; ++i) {
        base::CopyText(format.name, base::Format("\xC9tiquette %d", i));
        ASSERT_EQ(VevAddPaperFormat(&session, &format), VEV_OK);
    }
    EXPECT_EQ(LastSent(Procedure(167)), FromHex("000c 907469717565747465203136 0028 000c 0000"));
    format.lines = 13;
    ASSERT_EQ(VevChangePaperFormat(&session, &format), VEV_OK);

    const Fenced<VEV_PAPER_FORMAT> page(VEV_PAPER_FORMAT_PAGE);
    uint32_t position = 0;
    uint32_t count = 0;
    ASSERT_EQ(VevGetPaperFormatsEx(&session, &position, page, &count), VEV_OK);
    EXPECT_THAT((std::array{count, position}), ElementsAre(16, 16));
    ASSERT_EQ(VevGetPaperFormatsEx(&session, &position, page, &count), VEV_OK);
    EXPECT_THAT((std::array{count, position}), ElementsAre(4, 0));
    EXPECT_STREQ(page.Get()[3].name, format.name);
    EXPECT_EQ(page.Get()[3].lines, 13);
    EXPECT_EQ(VevDeletePaperFormat(&session, &page.Get()[3]), VEV_OK);
}

TEST_F(Printing, DestinationsAreReadChangedAndDeleted)
{
    VEV_PRINT_DEST_INFO destination;
    const Fenced<char> data(6);
    uint32_t length = 0;
    ASSERT_EQ(VevGetPrintDestInfo(&session, "East wing", 6, &destination, &length, data), VEV_OK);
    EXPECT_EQ(length, 16u);
    EXPECT_EQ(std::string(data, 6), "duplex");

    destination.settings[10] = 99;
    ASSERT_EQ(VevSetPrintDestInfo(&session, &destination, 2, "on"), VEV_OK);
    ASSERT_EQ(VevGetPrintDestInfo(&session, "East wing", 0, &destination, &length, nullptr), VEV_OK);
    EXPECT_THAT(destination.settings, ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 99, 12, 13));
    EXPECT_STREQ(destination.shortText, "lpt1");

    ASSERT_EQ(VevDeletePrintDest(&session, "East wing"), VEV_OK);
    VEV_PRINT_DEST_ENTRY entries[VEV_PRINT_LIST_PAGE];
    uint16_t cursor = 0;
    ASSERT_EQ(VevGetPrintDestList(&session, &cursor, entries, &length), VEV_OK);
    ASSERT_EQ(length, 1u);
    EXPECT_STREQ(entries[0].paperFormat, "Legal");
}

constexpr VEV_PRINT_FILTER kFilter{.kind = 1, .name = "upper", .text = "Prints in capitals"};

std::string FilterFile()
{
    const std::string path = base::JoinPath(base::TempFolder(), "upper.flt");
    EXPECT_TRUE(base::FileExists(path) || base::WriteWholeFile(path, Pattern(3000)));
    return path;
}

TEST_F(Printing, AFilterArrivesWholeOrNotAtAll)
{
    lab.FailNext(kTransferFilter, 622, {.skip = 3});
    EXPECT_EQ(VevAddPrintFilter(&session, &kFilter, FilterFile().c_str()), 517);
    EXPECT_EQ(FilterCount(), 0u);

    ASSERT_EQ(VevAddPrintFilter(&session, &kFilter, FilterFile().c_str()), VEV_OK);
    EXPECT_EQ(lab.Command("print.filter", kQueue, "upper"), Pattern(3000));
    const lab::Bytes closing = LastSent(kTransferFilter);
    EXPECT_EQ(lab::Bytes(closing.end() - 204, closing.end() - 200), FromHex("000c 00c8")) << "the last piece again";
    EXPECT_EQ(FilterCount(), 1u);
    EXPECT_EQ(VevDeletePrintFilter(&session, &kFilter), VEV_OK);
    EXPECT_EQ(VevAddPrintFilter(&session, &kFilter, "C:\\missing.flt"), VEV_PRINT_NO_FILTER_FILE);
}

test::SweepRow Row(const char* name, uint16_t procedure, std::function<VEV_STATUS(const VEV_PRINT_SESS*)> call)
{
    return {name, Procedure(procedure), [call] {
                const VEV_PRINT_SESS session = Open();
                return call(&session);
            }};
}

template <typename Cursor, typename Entry>
auto FirstPage(VEV_STATUS(WINAPI* list)(const VEV_PRINT_SESS*, Cursor*, Entry*, uint32_t*), size_t pageSize)
{
    return [=](const VEV_PRINT_SESS* session) {
        Cursor cursor = 0;
        return list(session, &cursor, Fenced<Entry>(pageSize), Fenced<uint32_t>());
    };
}

TEST(Print, SurvivesDamagedReplies)
{
    const auto create = [](const VEV_PRINT_SESS* session) {
        const Fenced<VEV_PRINT_JOB_INFO> info;
        *info.Get() = kPlainJob;
        return VevCreatePrintJob(session, info, Fenced<VEV_PRINT_JOB>());
    };
    test::Sweep({
        Row("VevCreatePrintJob", 187, create),
        Row("VevSpoolEof", 189, create),
        Row("VevGetPrintJobInfo", 223, create),
        Row("VevGetPrintJobList", 194,
            [](auto* session) { return Print(*session), FirstPage(VevGetPrintJobList, VEV_PRINT_JOB_PAGE)(session); }),
        Row("VevMovePrintJob", 192,
            [](auto* session) { return VevMovePrintJob(session, Print(*session), session, Fenced<uint32_t>()); }),
        Row("VevGetPrintJobDestStatus", 197,
            [](auto* session) {
                return VevGetPrintJobDestStatus(session, Print(*session), Fenced<VEV_PRINT_JOB_DEST_STATUS>());
            }),
        Row("VevGetQueueUsers", 126,
            [](auto* session) {
                return VevGetQueueUsers(session, Fenced<char[VEV_NAME_SIZE]>(VEV_PRINT_QUEUE_NAMES));
            }),
        Row("VevGetQueuingState", 132, [](auto* session) { return VevGetQueuingState(session, Fenced<uint16_t>()); }),
        Row("VevGetPaperFormats", 166, FirstPage(VevGetPaperFormats, VEV_PAPER_FORMAT_PAGE)),
        Row("VevGetPrintDestList", 148, FirstPage(VevGetPrintDestList, VEV_PRINT_LIST_PAGE)),
        Row("VevGetPrintDestInfo", 146,
            [](auto* session) {
                return VevGetPrintDestInfo(session, "East wing", 4, Fenced<VEV_PRINT_DEST_INFO>(), nullptr,
                                           Fenced<char>(4).Get());
            }),
        Row("VevGetPrintFilters", 236,
            [](auto* session) {
                VevAddPrintFilter(session, &kFilter, FilterFile().c_str());
                return FirstPage(VevGetPrintFilters, VEV_PRINT_LIST_PAGE)(session);
            }),
    });
}

} // namespace

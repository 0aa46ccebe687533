#include "lib/wire/codec.h"
#include "lib/wire/port.h"
#include "orvex/orvex.h"
#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "tests/support/lab_test.h"
#include "tests/support/sweep.h"

#include <ctime>

namespace {

using testing::ElementsAre;

constexpr lab::Target kServiceAttribute{7, 29};
constexpr lab::Target kLogReport{7, 44};
constexpr lab::Target kTellEventMask{7, 249};
constexpr lab::Target kTellLogMask{7, 250};

constexpr char kService[] = "Docs@Sales@Acme";

class Logs : public test::AdminTest {
protected:
    /// What setting a log mask sends, as "attribute=text" and as the mask that the service is told.
    std::vector<std::string> SentFor(uint32_t mask) const
    {
        lab.ClearRequests();
        EXPECT_EQ(VevSetLogMask(nullptr, "Docs", &mask), VEV_OK);
        std::vector<std::string> sent;
        for (const lab::Request& request : lab.Requests(kServiceAttribute)) {
            wire::Reader fields(std::span(request.body).subspan(sizeof(VEV_NONCE) + 2));
            EXPECT_EQ(fields.TakeText(), kService);
            sent.emplace_back(fields.TakeText());
            sent.back().append("=").append(fields.TakeText());
        }
        sent.push_back(lab::ToHex(std::span(lab.Requests(kTellLogMask).at(0).body).last(4)));
        return sent;
    }

    /// The bytes of the latest request to the log generator.
    std::string LatestBytes() const
    {
        const lab::Bytes body = lab.Requests(kLogReport).back().body;
        return {body.begin() + sizeof(VEV_NONCE) + 4, body.end()};
    }

    const VEV_PORT server = lab.PortOf("S1", VEV_SERVICE_SERVER);
};

TEST_F(Logs, MasksAreSentInTheStylesThatTheServerKnows)
{
    uint32_t mask = 0;
    EXPECT_THAT(SentFor(12), ElementsAre("LMASK=C", "NLMASK=C", "0000000c"));
    EXPECT_THAT(SentFor(0xFE), ElementsAre("LMASK=FE", "NLMASK=1", "00000001"));
    VEV_PORT port = wire::kNullPort;
    EXPECT_EQ(VevGetLogMask(&port, kService, &mask), VEV_OK);
    EXPECT_EQ(mask, 1u);
    EXPECT_EQ(port, lab.PortOf("S1", 40));

    lab.SetRevision("S1", 50000);
    EXPECT_THAT(SentFor(31), ElementsAre("LMASK=FFFFFFFF", "ffffffff"));
    EXPECT_EQ(VevGetLogMask(nullptr, kService, &mask), VEV_OK);
    EXPECT_EQ(mask, 0xFFFFFFFFu);
}

TEST_F(Logs, AServiceThatIsNotToldStillHasItsMaskStored)
{
    uint32_t mask = 7;
    lab.FailNext(kTellEventMask, VEV_NO_SUCH_PROCEDURE, test::kAlways);
    EXPECT_EQ(VevSetEventMask(nullptr, kService, &mask), VEV_OK);
    mask = 0;
    EXPECT_EQ(VevGetEventMask(nullptr, kService, &mask), VEV_OK);
    EXPECT_EQ(mask, 7u);

    lab.FailNext(kServiceAttribute, VEV_TIMED_OUT, test::kAlways);
    EXPECT_EQ(VevSetEventMask(nullptr, kService, &mask), VEV_TIMED_OUT);
    EXPECT_EQ(VevGetEventMask(nullptr, kService, &mask), VEV_TIMED_OUT);
    EXPECT_EQ(mask, 3u);
    EXPECT_EQ(VevGetLogMask(nullptr, kService, &mask), VEV_TIMED_OUT);
    EXPECT_EQ(mask, 0xFFFFu);
}

TEST_F(Logs, AReportIsStartedPolledAndRemoved)
{
    const auto localTime = [](int year) {
        std::tm fields{.tm_min = 5, .tm_hour = 14, .tm_mday = 9, .tm_mon = 0, .tm_year = year - 1900, .tm_isdst = -1};
        return static_cast<VEV_TIME_T>(std::mktime(&fields));
    };
    const char* names[] = {kService, nullptr, "", "Caf\xE9"};
    VEV_LOG_REPORT report{VEV_REPORT_NO_CLEAN_UP, names, 4, localTime(1999), localTime(2003)};
    ASSERT_EQ(VevGenerateLog(&server, VEV_REPORT_START, &report), VEV_OK);
    constexpr char kCommand[] =
        " -lp0001 -a  0/09/99,14:05  -b  0/09/2003,14:05  -nc  \"SYSTEM\"  \"Docs@Sales@Acme\"  \"Cafe\" ";
    EXPECT_EQ(LatestBytes(), std::string(kCommand, sizeof kCommand));

    EXPECT_EQ(VevGenerateLog(&server, VEV_REPORT_POLL, &report), 1);
    EXPECT_EQ(VevGenerateLog(&server, VEV_REPORT_POLL, &report), VEV_OK);
    const std::string path = "C:\\volumes\\orvex files@s1@servers\\logfiles\\log0001.rpt";
    EXPECT_THAT(base::ReadWholeFile(path).value_or(""), testing::HasSubstr(kService));

    const uint32_t values[] = {1, 2, 3, 0x04030201};
    report.values = values;
    EXPECT_EQ(VevGenerateLog(&server, VEV_REPORT_SEND_VALUES, &report), VEV_OK);
    EXPECT_EQ(LatestBytes().substr(12), std::string("\1\2\3\4"
                                                    "0001\0\0\0\0"
                                                    "0",
                                                    13));

    lab.FailNext(kLogReport, 999);
    EXPECT_EQ(VevGenerateLog(&server, VEV_REPORT_CANCEL, &report), VEV_OK);
    EXPECT_FALSE(base::FileExists(path));
}

TEST_F(Logs, ANameCannotAddOptionsToAReport)
{
    const char* name = "x\" -rm \"y";
    VEV_LOG_REPORT report{VEV_REPORT_PLAIN, &name, 1};
    EXPECT_EQ(VevGenerateLog(&server, VEV_REPORT_START, &report), VEV_DV_BAD_NAME);
    EXPECT_TRUE(lab.Requests(kLogReport).empty());
}

TEST(LogSweep, SurvivesDamagedReplies)
{
    test::Sweep({
        {"VevGetLogMask", kServiceAttribute, [] { return VevGetLogMask(nullptr, kService, test::Fenced<uint32_t>()); }},
        {"VevGenerateLog", kLogReport,
         [] {
             const VEV_PORT server = lab::Lab().PortOf("S1", VEV_SERVICE_SERVER);
             const test::Fenced<VEV_LOG_REPORT> report;
             *report = {};
             return VevGenerateLog(&server, VEV_REPORT_START, report);
         }},
    });
}

} // namespace

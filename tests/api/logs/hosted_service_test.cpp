#include "lab/shared/host_calls.h"
#include "lib/api/hosting/event_text.h"
#include "orvex/hosted_service.h"
#include "platform/base/files.h"
#include "platform/base/memory.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

#include <gmock/gmock.h>
#include <io.h>

namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::ExitedWithCode;
using testing::HasSubstr;
using testing::SizeIs;

base::RegistryKey Database()
{
    return base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Administration");
}

/// What a hosted service does first. A death test sees only the error stream.
void StartService(const char* revision, const char* missingFolder = "")
{
    for (const char* folder : {"Home", "OrvexData", "OrvexApp"})
        Database().WriteString(folder, "C:\\Server");
    Database().DeleteValue(missingFolder);
    Database().WriteString("Revision", revision);
    _dup2(_fileno(stderr), _fileno(stdout));
    chkREV();
    std::exit(0);
}

TEST(RevisionCheck, EndsTheProcessUnlessTheServerSoftwareFits)
{
    EXPECT_EXIT(StartService("70000"), ExitedWithCode(0), "");
    EXPECT_EXIT(StartService("89999"), ExitedWithCode(0), "");
    EXPECT_EXIT(StartService("90000"), ExitedWithCode(1), "Startup Error: Revision not in proper range.");
    EXPECT_EXIT(StartService("0000080000"), ExitedWithCode(1), "VdbGetEx: NT Error code 234.");
    EXPECT_EXIT(StartService("80000", "OrvexData"), ExitedWithCode(1), "OrvexData not set in the Registry.");
}

TEST(ValueDatabase, AnswersItsOwnKeysAsText)
{
    Database().WriteDword("DVSerialNumber", 2100001);
    Database().WriteStrings("DVServerName", std::vector<std::string>{"S1", "S2"});
    Database().WriteString("Other", "hidden");
    const auto get = [](const char* key) {
        const base::MallocPtr<char> text(VdbGet(key));
        return std::string(text ? text.get() : "(none)");
    };
    EXPECT_EQ(get("DVSerialNumber"), "2100001");
    EXPECT_EQ(get("DVServerName"), "S1");
    EXPECT_EQ(get("ORVEXADMIN"), base::WindowsUserName());
    EXPECT_EQ(get("Other"), "(none)");

    char text[16] = {};
    uint32_t size = 4, error = 0;
    EXPECT_FALSE(VdbGetEx("PRODUCT", nullptr, text, &size, &error));
    EXPECT_TRUE(VdbGetEx("PRODUCT", nullptr, text, &++size, &error));
    EXPECT_STREQ(text, "O4NT");
    size = sizeof text;
    EXPECT_FALSE(VdbGetEx("Other", nullptr, text, &size, &error));
    EXPECT_EQ(error, 87u);
    EXPECT_TRUE(VdbGetEx("Other", "SOFTWARE\\Tolmar\\Administration", text, &size, &error));
}

class ServiceLog : public testing::Test {
protected:
    ServiceLog() { base::CreateFolders(folder); }
    ~ServiceLog() override { Stop(); }

    VEV_STATUS Start(const char* service = "Relay", uint32_t limit = 0, const char* baseName = "relay") const
    {
        return VevInitSvcLog(service, 0, limit, folder.c_str(), folder.c_str(), baseName);
    }
    void Stop() const { Start("Relay", 0, VEV_DISCARD_LOG); }

    /// Without their times, and without the date lines, which depend on when the test runs.
    std::vector<std::string> Lines(const char* file, size_t timeLength = sizeof "00:00:00") const
    {
        const std::string content = base::ReadWholeFile(base::JoinPath(folder, file)).value_or("");
        std::vector<std::string> lines;
        for (const std::string_view line : base::Split(content, '\n')) {
            if (!line.empty() && line.find("[DATE ]") == line.npos)
                lines.emplace_back(base::Trim(line.substr(timeLength)));
        }
        return lines;
    }

    const std::string folder = std::string("C:\\") + testing::UnitTest::GetInstance()->current_test_info()->name();
};

TEST_F(ServiceLog, TwoFilesTakeTurnsAndTheIndexListsEachPlaceOnce)
{
    ASSERT_EQ(Start("Relay", 1000), VEV_OK);
    // With its time and labels, each line has 100 bytes.
    for (int line = 1; line <= 25; ++line)
        VevWriteSvcLog(VEV_LEVEL_ERROR, "%070d", line);
    EXPECT_THAT(Lines("relay1.log"), SizeIs(10));
    Stop();
    ASSERT_EQ(Start("Relay", 1000), VEV_OK);
    VevWriteSvcLog(VEV_LEVEL_ERROR, "after a restart");
    const auto current = Lines("relay0.log");
    ASSERT_THAT(current, SizeIs(6));
    EXPECT_THAT(current.front(), EndsWith("021"));
    EXPECT_EQ(current.back(), "[INFO ] ( ERROR   ) after a restart");

    Stop();
    ASSERT_EQ(Start("Relay", 0, "moved"), VEV_OK);
    EXPECT_THAT(Lines("SvcLogs", 0), ElementsAre("\"Relay\" " + folder + "/relay", "\"Relay\" " + folder + "/moved"));
    Stop();
    EXPECT_EQ(Start("Relay", 0, "absent/relay"), VEV_LOG_NOT_PREPARED);
    EXPECT_EQ(VevWriteSvcLog(VEV_LEVEL_ERROR, "discarded"), VEV_OK);
}

TEST_F(ServiceLog, MasksDecideWhatIsWrittenAndTheirChangesAreNoted)
{
    ASSERT_EQ(Start("Caf\xE9"), VEV_OK);
    ASSERT_EQ(Start("Caf\xE9", 0, "ignored"), VEV_OK);
    VevWriteSvcLog(VEV_LEVEL_DEBUG_2, "hidden");
    const uint32_t everything = 0xFFFFFFFF, events = 7;
    EXPECT_EQ(s_SvcLogMask(nullptr, "Other", &everything), 1);
    EXPECT_EQ(s_SvcLogMask(nullptr, "Cafe", &everything), VEV_OK);
    EXPECT_EQ(s_SvcEventMask(nullptr, "Cafe", &events), VEV_OK);
    VevWriteSvcLog(VEV_LEVEL_DEBUG_2, "%s", std::string(600, 'x').c_str());
    VevWriteSvcLog(3, "odd level");
    EXPECT_THAT(Lines("relay0.log"),
                ElementsAre("[INFO ] The log mask was changed from f to 1f.",
                            "[WARN ] The event mask for Caf\xE9 was changed to 7.",
                            "[DEBUG] ( DEBUG 2 ) " + std::string(478, 'x'), "[DEBUG] (3) odd level"));
    EXPECT_THAT(lab::HostCalls("event Dirvale 2 "), ElementsAre(EndsWith("was changed to 7.")));
}

TEST_F(ServiceLog, StartsWithTheStoredMasksAndADateLine)
{
    base::RegistryKey::Create(HKEY_LOCAL_MACHINE,
                              "SYSTEM\\CurrentControlSet\\Services\\Dirvale Server Service\\SvcAttrs\\Stored")
        .WriteString("NLMASK", "10");
    const auto run = [] {
        _dup2(_fileno(stderr), _fileno(stdout));
        VevInitSvcLog("Stored", 0, 0, nullptr, nullptr, nullptr);
        VevWriteSvcLog(VEV_LEVEL_ERROR, "first");
        std::exit(0);
    };
    EXPECT_EXIT(run(), ExitedWithCode(0),
                testing::AllOf(HasSubstr("[DATE ] \"Stored\" "), HasSubstr("[DEBUG] ( ERROR   ) first")));
}

TEST(EventText, FollowsItsDescriptor)
{
    using namespace std::string_view_literals;
    const api::EventArgument arguments[] = {"Ann"sv, "Docs"sv, 2u, 0x12345u, "\2\0abc"sv, 7u, 8u};
    const auto event = api::DescribeEvent("1.2xl4c0#7a0a0a3a3a0a3a3s%06hx %-3b| %f%Ld %% %q", arguments);
    ASSERT_TRUE(event);
    EXPECT_EQ(event->auditLine, "Event below FAILED: Ann on Docs");
    EXPECT_EQ(event->message, "002345 ab |  %% %q");

    for (const char* malformed : {"1.1e8c0#0sText", "1.1el8c0#1sText", "1.1el8c0#0Text", "1.1el8c0#14sText"})
        EXPECT_FALSE(api::DescribeEvent(malformed, arguments)) << malformed;
}

} // namespace

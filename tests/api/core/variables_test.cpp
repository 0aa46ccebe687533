#include "orvex/orvex.h"
#include "platform/base/process.h"
#include "platform/base/scope_exit.h"
#include "tests/support/fenced.h"
#include "tests/support/lab_test.h"

#include <ctime>

namespace {

using Variables = test::LabTest;

TEST_F(Variables, AreSharedByAllProcesses)
{
    VEV_NONCE nonce;
    EXPECT_EQ(VevGetNonce(&nonce), VEV_NOT_LOGGED_IN);
    ASSERT_EQ(VevSetUserName("Ann@Sales@Acme"), VEV_OK);
    EXPECT_EQ(VevSetUserName(std::string(64, 'x').c_str()), VEV_NAME_TOO_LONG);
    EXPECT_EQ(base::WaitForExit(base::StartProcess("api_peer name Ann@Sales@Acme").Get()), 0u);

    const test::Fenced<char> location(VEV_LOCATION_SIZE);
    ASSERT_EQ(VevGetIntlLoc(location), VEV_OK);
    EXPECT_STREQ(location, "USA");
}

TEST_F(Variables, OfAProcessThatPrefersIpLiveInTheSharedRecord)
{
    lab.LogIn();
    VevSetProtocolPref(VEV_PROTOCOL_IP);
    const base::ScopeExit restore([] { VevSetProtocolPref(VEV_PROTOCOL_NATIVE); });

    char buffer[100] = {};
    ASSERT_EQ(VevSetUserName("Somebody"), VEV_OK);
    ASSERT_EQ(VevSetGlobalVar(VEV_VAR_USER_NAME, "Nob", 3), VEV_OK);
    EXPECT_EQ(VevGetGlobalVar(VEV_VAR_USER_NAME, buffer, 63), VEV_BAD_VARIABLE);
    EXPECT_EQ(VevGetGlobalVar(VEV_VAR_USER_NAME, buffer, sizeof buffer), VEV_OK);
    EXPECT_STREQ(buffer, "Nobebody");
    EXPECT_EQ(VevSetGlobalVar(VEV_VAR_NONCE, buffer, 15), VEV_BAD_VARIABLE);
    EXPECT_EQ(VevSetGlobalVar(VEV_VAR_LOCATION, "FRA", 4), VEV_BAD_VARIABLE);
    EXPECT_EQ(VevSetMsgFlags(1), VEV_BAD_VARIABLE);
    EXPECT_EQ(VevGetIntlLoc(buffer), VEV_OK);
    EXPECT_STREQ(buffer, "USA");
}

TEST(Conversions, UseTheNetworksOwnTables)
{
    const struct {
        decltype(VevConvPcmToLatin1)* convert;
        std::string from, to;
    } kCases[] = {
        {VevConvPcmToLatin1, "a\x82\x9B\x9D\xFF\xB0", "a\xE9\xD8\xF8\xFE\x82"},
        {VevConvLatin1ToPcm, "a\xE9\xD8\xF8\xFE\x82", "a\x82\x9B\x9D\xFF\xB0"},
        {VevConvLatin1ToAscii, "Jos\xE9\xBF\xDF", "Jose\x01s"},
        {VevConvLatin1ToUpAscii, "jos\xE9", "JOSE"},
        {VevConvPcmToAscii, "\x82\xE1\xC4", "es\x01"},
    };
    for (auto [convert, text, expected] : kCases) {
        convert(text.data());
        EXPECT_EQ(text, expected);
    }
}

TEST(Conversions, OfDatesAndRevisions)
{
    std::tm local{
        .tm_sec = 58, .tm_min = 59, .tm_hour = 23, .tm_mday = 31, .tm_mon = 11, .tm_year = 99, .tm_isdst = -1};
    const VEV_TIME_T time = std::mktime(&local);
    EXPECT_EQ(VevConvTimeTToDosDateTime(time), 0x279FBF7Du);
    EXPECT_EQ(VevConvDosDateTimeToTimeT(0x279FBF7D), time);
    EXPECT_EQ(VevConvDosDateToTimeT(0xFFFF279F), time - 86398);
    EXPECT_EQ(VevConvDosDateToTimeT(0xFFFF0000), 0);
    EXPECT_EQ(VevConvTimeTToDosDate(100'000), 0) << "before 1980";

    char text[VEV_REVISION_TEXT_SIZE];
    EXPECT_EQ(VevConvRevToAscii(85600, text), 13);
    EXPECT_STREQ(text, "8.56 (Beta-0)");
    VevConvRevToAscii(70652, text);
    EXPECT_STREQ(text, "7.06 (2)");
}

} // namespace

#include "tests/api/directory/directory_test.h"

namespace test {
namespace {

class Account : public DirectoryTest {
protected:
    VEV_USER_RECORD MainRecord()
    {
        VEV_ASSOC_RECORD record{};
        EXPECT_EQ(VevGetSDvAssocRecord(session, VEV_RECORD_MAIN, kAnn, VEV_CLASS_USER, &record, 0, 0, 0, 0), VEV_OK);
        return record.user;
    }

    lab::Bytes SecurityRecord()
    {
        lab::Bytes bytes(990);
        uint16_t size = bytes.size();
        EXPECT_EQ(VevGetSDvAssocRecord(session, VEV_RECORD_SECURITY, kAnn, 1, 0, 0, 0, bytes.data(), &size), VEV_OK);
        return bytes;
    }

    /// The text, or the status in digits.
    std::string Profile(uint16_t size = VEV_PROFILE_SIZE)
    {
        char text[VEV_PROFILE_SIZE];
        const VEV_STATUS status = VevGetSDvProfile(session, "ann", text, &size, nullptr, nullptr);
        return status ? std::to_string(status) : std::string(text, size - 1);
    }
};

TEST_F(Account, ExpirationDatesAfter1999TakeASecondField)
{
    const struct {
        std::string given;
        const char* read;
        const char* stored;
    } cases[] = {
        {"06302031", "06302031", "123199063031"}, {"12311999", "12311999", "123199000000"},
        {"00000000", "00000000", "000000000000"}, {"123105", "12312005", "123199123105"},
        {"010170", "01011970", "010170000000"},   {"000000", "00000000", "000000000000"},
    };
    for (const auto& [given, read, stored] : cases) {
        SCOPED_TRACE(given);
        const auto set = given.size() == VEV_LONG_DATE_SIZE ? VevSetSDvUserAttrib2 : VevSetSDvUserAttrib;
        ASSERT_EQ(set(session, kAnn, nullptr, given.c_str(), nullptr, nullptr), VEV_OK);
        ASSERT_EQ(VevDisableSLogin(session, kAnn), VEV_OK);

        char date[] = "#########";
        uint16_t disabled = 0;
        ASSERT_EQ(VevGetSDvUserAttrib2(session, kAnn, 0, 0, date, &disabled, 0, 0, 0), VEV_OK);
        EXPECT_EQ(date, read + std::string("#"));
        EXPECT_EQ(disabled, 1);
        const VEV_USER_RECORD user = MainRecord();
        EXPECT_EQ(std::string(user.expiration, 6) + std::string(user.laterExpiration, 6), stored);
    }
    EXPECT_EQ(VevSetSDvUserAttrib2(session, kAnn, nullptr, "01012100", nullptr, nullptr), VEV_DV_BAD_DATE);
    EXPECT_STREQ(MainRecord().description, "Ann Whitaker, sales director");
}

TEST_F(Account, SecurityStartsFromTheDefaultsAndHasItsStoredForm)
{
    uint8_t sessions = 9;
    uint16_t canChangeProfile = 9;
    const auto read = [&] {
        return VevGetSDvSecurity(session, kAnn, 1, &sessions, 0, 0, &canChangeProfile, 0, 0, 0, 0);
    };
    EXPECT_EQ(read(), VEV_DV_NOT_FOUND);
    EXPECT_EQ(sessions, 0);
    EXPECT_EQ(canChangeProfile, 1);

    const uint8_t values[] = {2, 5, 1, 1, 6, 13};
    const uint16_t no = 0;
    ASSERT_EQ(VevSetSDvSecurity(session, kAnn, VEV_CLASS_USER, &values[0], &values[1], &values[2], &no, nullptr,
                                &values[3], &values[4], &values[5]),
              VEV_OK);
    EXPECT_EQ(lab.Requests({19, 20}).size(), 1u);
    ASSERT_EQ(VevSetSDvWhenLogin(session, kAnn, VEV_CLASS_USER, 7, "1:0-2:0"), VEV_OK);
    ASSERT_EQ(VevSetSDvWhereLogin(session, kAnn, VEV_CLASS_USER, 0, "S1", 3, 4, "N"), VEV_OK);

    lab::Bytes expected(959);
    expected.resize(990, 0xFF);
    for (const auto& [offset, hex] : {std::pair(1, "02"),
                                      {254, "30313A30302D30323A3030"},
                                      {290, "01 00 05 00 5331"},
                                      {342, "03 04 4E"},
                                      {954, "06 0D 01 00 01"}})
        std::ranges::copy(FromHex(hex), expected.begin() + offset);
    EXPECT_EQ(SecurityRecord(), expected);
    EXPECT_EQ(read(), VEV_OK);
    EXPECT_EQ(sessions, 2);
    EXPECT_EQ(canChangeProfile, 0);
    EXPECT_EQ(MainRecord().hasSecurity, 1);

    ASSERT_EQ(VevDeleteSDvSecurity(session, kAnn, VEV_CLASS_USER), VEV_OK);
    EXPECT_EQ(MainRecord().hasSecurity, 0);
    EXPECT_EQ(SecurityRecord(), expected);
}

TEST_F(Account, AGroupsSecurityIsReallyDeleted)
{
    ASSERT_EQ(VevSetSDvWhenLogin(session, kSales, VEV_CLASS_GROUP, 0, "8:00-9:00"), VEV_OK);
    ASSERT_EQ(VevDeleteSDvSecurity(session, kSales, VEV_CLASS_GROUP), VEV_OK);
    EXPECT_EQ(VevGetSDvWhereLoginCnt(session, kSales, VEV_CLASS_GROUP, nullptr, nullptr), VEV_DV_NOT_FOUND);
}

TEST_F(Account, LoginTimesAreCheckedAndNormalized)
{
    const std::pair<const char*, const char*> good[] = {
        {"9:5-17:30", "09:05-17:30"},
        {"22:00-00:30", "22:00-00:30"},
        {":-1:,2:0-3:0,004:0-5:59", "00:00-01:00,02:00-03:00,04:00-05:59"},
        {"", ""},
    };
    for (const auto& [given, stored] : good) {
        char times[VEV_LOGIN_TIMES_SIZE];
        uint16_t size = sizeof times;
        EXPECT_EQ(VevSetSDvWhenLogin(session, kAnn, VEV_CLASS_USER, 1, given), VEV_OK);
        EXPECT_EQ(VevGetSDvWhenLogin(session, kAnn, VEV_CLASS_USER, 1, times, &size), VEV_OK);
        EXPECT_STREQ(times, stored);
    }
    for (const char* bad : {"10:00-09:00", "24:00-01:00", "8:60-9:00", "8-9", "8:00-9:00,", " 8:00-9:00",
                            "4294967297:0-2:0", "1:0-2:0,3:0-4:0,5:0-6:0,7:0-8:0"})
        EXPECT_EQ(VevSetSDvWhenLogin(session, kAnn, VEV_CLASS_USER, 1, bad), VEV_DV_BAD_LOGIN_TIMES) << bad;
    EXPECT_EQ(VevSetSDvWhenLogin(session, kAnn, VEV_CLASS_USER, 8, ""), VEV_DV_BAD_LOGIN_TIMES);
}

TEST_F(Account, LoginLocationsStayTogetherAtTheFront)
{
    const auto set = [&](uint16_t index, const char* server) {
        return VevSetSDvWhereLogin(session, kAnn, VEV_CLASS_USER, index, server, 0, 0, nullptr);
    };
    const auto servers = [&] {
        std::string all;
        for (uint16_t index = 0; index <= VEV_MAX_LOGIN_LOCATIONS; ++index) {
            char server[VEV_LOGIN_LOCATION_SIZE];
            uint16_t size = sizeof server;
            VevGetSDvWhereLogin(session, kAnn, VEV_CLASS_USER, index, server, &size, 0, 0, 0, 0);
            all += server[0] ? server : "-";
        }
        return all;
    };
    for (const char* server : {"A", "B", "C"})
        ASSERT_EQ(set(7, server), VEV_OK);
    EXPECT_EQ(set(0, nullptr), VEV_OK);
    EXPECT_EQ(set(0, "SixteenLetters16"), VEV_DV_GROUP_TOO_LONG);
    EXPECT_EQ(servers(), "BC---------");

    for (int i = 0; i < 8; ++i)
        ASSERT_EQ(set(99, "x"), VEV_OK);
    EXPECT_EQ(set(99, "y"), VEV_DV_BAD_LOGIN_LOCATION);
    EXPECT_EQ(set(1, ""), VEV_OK);
    EXPECT_EQ(servers(), "Bxxxxxxxx--");
}

TEST_F(Account, AProfileHasUpTo4095Characters)
{
    const std::string longest(4095, 'x');
    ASSERT_EQ(VevSetSDvProfile(session, kAnn, longest.c_str()), VEV_OK);
    EXPECT_EQ(Profile(), longest);
    EXPECT_EQ(Profile(4095), "1053");
    EXPECT_EQ(VevSetSDvProfile(session, kAnn, (longest + 'x').c_str()), VEV_DV_PROFILE_TOO_LONG);

    ASSERT_EQ(VevSetDvProfile(kAnn, "caf\xE9 and more", 5), VEV_OK);
    EXPECT_EQ(Profile(), "cafe");
}

TEST_F(Account, AProfileEntryIsAskedOfTheGivenLoginService)
{
    ASSERT_EQ(VevSetSDvProfile(session, kAnn, "SETMAIL Post\n"), VEV_OK);
    VEV_PORT port = lab.PortOf("S2", VEV_SERVICE_LOGIN);
    char value[VEV_PROFILE_VALUE_SIZE];
    char text[VEV_PROFILE_TEXT_SIZE];
    ASSERT_EQ(VevGetSDvProfileEntryEx(&port, kAnn, "SETMAIL", 0, 0, 0, value, text), VEV_OK);
    EXPECT_STREQ(value, "Post");
    EXPECT_EQ(lab.Requests().back().server, "S2");
}

TEST_F(Account, AnOldServerKeepsAShorterProfileInARecord)
{
    lab.SetRevision("S1", 50000);
    const std::string longest(1023, 'x');
    ASSERT_EQ(VevSetSDvProfile(session, kAnn, longest.c_str()), VEV_OK);
    EXPECT_EQ(VevSetSDvProfile(session, kAnn, (longest + 'x').c_str()), VEV_DV_RECORD_TOO_LONG);
    EXPECT_EQ(Profile(), longest);
}

} // namespace
} // namespace test

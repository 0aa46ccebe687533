// The exports through which the client's other programs read the registry.
#include "tests/setup/library/setup_fixture.h"
#include "tests/support/fenced.h"

namespace test {
namespace {

using namespace std::string_literals;
using Registry = SetupTest;

constexpr char kSample[] = "SOFTWARE\\Tolmar\\Sample";

TEST_F(Registry, AnExistingKeyIsWrittenOnlyWithOverwrite)
{
    DWORD number = 1;
    char text[] = "one";
    const VEV_REG_VALUE table[] = {{"Number", REG_DWORD, &number, 4}, {"Text", REG_SZ, text, 4}, {}};
    EXPECT_EQ(SETUP(RegistryConfigureKey)(HKEY_LOCAL_MACHINE, kSample, table, FALSE), 0);
    number = 2;
    EXPECT_EQ(SETUP(RegistryConfigureKey)(HKEY_LOCAL_MACHINE, kSample, table, FALSE), 80);
    EXPECT_EQ(Value(kSample, "Number") + Value(kSample, "Text"), "1one");
    EXPECT_EQ(SETUP(RegistryConfigureSingleKey)(HKEY_LOCAL_MACHINE, kSample, table, TRUE), 0);
    EXPECT_EQ(Value(kSample, "Number"), "2");

    EXPECT_NE(SETUP(RegistryDeleteKey)(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar"), 0) << "it has subkeys";
    EXPECT_EQ(SETUP(RegistryDeleteValues)(HKEY_LOCAL_MACHINE, kSample, table), 0);
    EXPECT_EQ(Value(kSample, "Text"), "(none)");
}

TEST_F(Registry, AReadStaysInItsBuffersAndReportsOnTheLastRow)
{
    const Fenced<char> missing(4), exact(4), tooLong(4);
    DWORD number = 7;
    const VEV_REG_VALUE table[] = {{"Missing", REG_SZ, missing, 4},
                                   {"Long", REG_SZ, tooLong, 4},
                                   {"Number", REG_DWORD, &number, 4},
                                   {"Exact", REG_SZ, exact, 4},
                                   {}};
    EXPECT_EQ(SETUP(RegistryReadKey)(HKEY_LOCAL_MACHINE, kSample, table), ERROR_FILE_NOT_FOUND);
    EXPECT_EQ(*missing.Get(), '\xCD');

    Key(kSample).Write("Exact", REG_BINARY, "four", 4);
    Key(kSample).WriteString("Long", "too long");
    EXPECT_EQ(SETUP(RegistryReadKey)(HKEY_LOCAL_MACHINE, kSample, table), 0);
    EXPECT_STREQ(missing.Get(), "");
    EXPECT_STREQ(tooLong.Get(), "");
    EXPECT_STREQ(exact.Get(), "fou");
    EXPECT_EQ(number, 7u);
    EXPECT_EQ(SETUP(RegistryReadSingleKey)(HKEY_LOCAL_MACHINE, kSample, table), 1);
}

TEST_F(Registry, TheSearchListNeedsNoOtherValueOfItsKey)
{
    const Fenced<char> list(10);
    EXPECT_FALSE(SETUP(VevGetLoginSearchList)(list, 10));
    Key(kTolmar + "Login").WriteStrings("Groups", Texts{"a@b", "cd@e"});
    EXPECT_TRUE(SETUP(VevGetLoginSearchList)(list, 10));
    EXPECT_EQ(std::string(list.Get(), 10), "a@b\0cd@e\0\0"s);
    EXPECT_FALSE(SETUP(VevGetLoginSearchList)(list, 9));
}

TEST_F(Registry, AServerKeepsTheClientBelowItsOwnHome)
{
    char home[MAX_PATH];
    EXPECT_FALSE(SETUP(VevSetupGetHomeDirectory)(home));
    EXPECT_EQ(SETUP(IsMachineDV4NTServer)(), 0u);
    Key(kTolmar).WriteString("Home", "C:\\Client");
    for (const auto& [revision, number] : {std::pair{"75000", 75000u}, {"0", 1u}, {"", 1u}}) {
        MakeServer(revision);
        EXPECT_EQ(SETUP(IsMachineDV4NTServer)(), number);
    }
    EXPECT_TRUE(SETUP(VevSetupGetHomeDirectory)(home));
    EXPECT_STREQ(home, "C:\\Server\\Vev");
}

TEST_F(Registry, BuildsFromFiftyAreReleases)
{
    char text[VEV_CLIENT_VERSION_SIZE];
    EXPECT_EQ(SETUP(VersionToString)(70650, text), 7);
    EXPECT_STREQ(text, "7.06(0)");
    SETUP(VersionToString)(70649, text);
    EXPECT_STREQ(text, "7.06 (Beta-49)");

    EXPECT_EQ(SETUP(GetIniVersion)(), 85651u);
    SetCurrentDirectoryA("C:\\");
    EXPECT_EQ(SETUP(GetIniVersion)(), 0u);
    EXPECT_EQ(SETUP(GetClientVersion)(), 0u);
}

TEST_F(Registry, SavedSettingsHaveTheirOwnSyntax)
{
    Key(kTolmar).WriteString("Home", "C:\\Client");
    PlaceFile("C:\\Client\\ORVEX.INI", "; saved\r\n[COMMS] rest\rbind  =  Net[2\r\nNetHeap=512\r\nnetheap 640\r\n"
                                       ";sockets=11\r\nconnections\r\nother=1\r\n[unknown]\r\nsockets=12\r\n"
                                       "[wssvc]\r\n\r\nsearchlist=a@b,c@d,\r\n[vdd]\r\nTolvInterrupt=6F\r\n"
                                       "[computer]\r\nname=" +
                                           std::string(70, 'n') + "\r\n\x1A[comms]\r\nenableslr=1\r\n");
    BOOL fromIni = FALSE;
    EXPECT_EQ(SETUP(VevSetupCommsGetConfig)(nullptr, FALSE, FALSE, FALSE, &fromIni), IDOK);
    EXPECT_TRUE(fromIni);
    SETUP(VevSetupWsGetConfig)(nullptr, FALSE, FALSE, FALSE, nullptr);
    SETUP(VevSetupCpnGetConfig)(nullptr, FALSE, FALSE, FALSE, nullptr);
    SETUP(VevSetupSetConfig)(FALSE, TRUE);

    SETUP(VevSetupQueryConfig)();
    EXPECT_EQ(Content("C:\\Client\\ORVEX.INI"),
              "[comms]\r\nbind=Net[2\r\nnetheap=640\r\nconnections=300\r\nsockets=100\r\nenableslr=0\r\n"
              "[wssvc]\r\nclientstart=2\r\nsearchlist=a@b,c@d,\r\ncommonlogin=0\r\nstatusdialogtimeout=0\r\n"
              "[desktop]\r\nProgmanGroup=ORVEX\r\n[vdd]\r\nTolvInterrupt=63\r\n"
              "[computer]\r\nname=" +
                  std::string(63, 'n') + "\r\nsearchlist=\r\n\x1A");

    // An empty file has nothing to say, and the install set's own counts.
    PlaceFile("C:\\Client\\ORVEX.INI", "");
    PlaceFile("C:\\Set\\ORVEX.INI", "[comms]\r\nnetheap=512\r\n");
    SETUP(VevSetupCommsGetConfig)(nullptr, FALSE, FALSE, FALSE, nullptr);
    SETUP(VevSetupCommsSetConfig)(FALSE);
    EXPECT_EQ(Value(kServices + "Vev\\Parameters", "HeapSize"), "512");
}

} // namespace
} // namespace test

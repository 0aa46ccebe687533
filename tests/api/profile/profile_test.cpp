#include "orvex/print_backend.h"
#include "platform/base/files.h"
#include "platform/base/handle.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"
#include "tests/api/login/login_test.h"

namespace {

using test::kAnn;
using testing::ElementsAre;
using testing::HasSubstr;
using Lines = std::vector<std::string>;

constexpr char kShared[] = "Shared@Sales@Acme";
constexpr uint32_t kDriveF = 6;
constexpr lab::Target kCompleteName{15, 15};

base::RegistryKey UserEnvironment()
{
    return base::RegistryKey::Create(HKEY_CURRENT_USER, "Environment");
}

std::string MappingOf(uint32_t drive)
{
    char service[VEV_NAME_SIZE], root[VEV_DRIVE_ROOT_SIZE];
    return VevGetDriveMapping(drive, service, root) == VEV_OK ? service : "";
}

class Profile : public test::LoginTest {
protected:
    Profile()
    {
        EXPECT_EQ(LogIn(lab::kAdministrator), VEV_OK);
        EXPECT_EQ(VevAddDvUser(kShared, "", "", "", 1), VEV_OK);
    }
    ~Profile() override
    {
        SetCurrentDirectoryA("C:\\");
        VevPcLogout();
    }

    static void Store(const char* user, const std::string& text)
    {
        ASSERT_EQ(VevSetDvProfile(user, text.c_str(), text.size() + 1), VEV_OK);
    }

    VEV_STATUS RunStored(bool postProcess = false)
    {
        const auto collect = [](uint32_t, uint32_t, const char* text, void* lines)
                                 WINAPI { static_cast<Lines*>(lines)->push_back(text); };
        messages.clear();
        return VevProcessProfileEx(kAnn, collect, filter, &messages, skipMode, postProcess);
    }

    VEV_STATUS Run(const std::string& text, bool postProcess = false)
    {
        Store(kAnn, text);
        return RunStored(postProcess);
    }

    VEV_PROFILE_FILTER filter = nullptr;
    bool skipMode = false;
    Lines messages;
};

TEST_F(Profile, SetsTheWorkstationUpAndLogoutTakesItAllBack)
{
    UserEnvironment().WriteString("Path", "C:\\own");
    Store(kShared, "SET FLOOR=3");
    ASSERT_EQ(Run("SETDRIVE F \"Docs@Sales@Acme\" -- the team's files\r\nSET TEAM=sales\r\nPATH F:\\tools\r\n"
                  "USE \"Shared\"\r\nIF WORKSTATION=MAC\r\nSET APPLE=1\r\nENDIF\r\n"
                  "POSTLOGIN /nt /WAIT /HIDE echo started>C:\\started.txt\r\nPOSTLOGIN /os2 cmd /c md C:\\foreign",
                  true),
              VEV_OK)
        << testing::PrintToString(messages);
    EXPECT_EQ(MappingOf(kDriveF), "Docs@Sales@Acme");
    EXPECT_TRUE(base::FolderExists("Z:\\"));
    EXPECT_EQ(UserEnvironment().ReadString("TEAM"), "sales");
    EXPECT_EQ(UserEnvironment().ReadString("FLOOR"), "3");
    EXPECT_EQ(UserEnvironment().ReadString("APPLE"), std::nullopt);
    EXPECT_EQ(UserEnvironment().ReadString("Path"), "C:\\own;F:\\tools;Z:\\");
    EXPECT_TRUE(base::FileExists("C:\\started.txt"));
    EXPECT_FALSE(base::FolderExists("C:\\foreign"));

    ASSERT_EQ(VevPcLogout(), VEV_OK);
    EXPECT_EQ(MappingOf(kDriveF) + MappingOf(VEV_DRIVE_Z), "");
    EXPECT_EQ(UserEnvironment().ReadString("TEAM"), std::nullopt);
    EXPECT_EQ(UserEnvironment().ReadString("Path"), "C:\\own");
    EXPECT_EQ(RunStored(), VEV_ALREADY_LOGGED_IN);
}

TEST_F(Profile, StartsWithoutWhatALoginThatWasNeverLoggedOutHasLeft)
{
    ASSERT_EQ(Run("SET HOMEDIR=F:\\bob\nSET TEAM=bobs\nPATH F:\\bob\\tools"), VEV_OK);
    // Like a power failure, this logout leaves the environment alone.
    ASSERT_EQ(VevUserLogout(), VEV_OK);

    ASSERT_EQ(LogIn(lab::kAdministrator), VEV_OK);
    ASSERT_EQ(Run("SET HOMEDIR=F:\\ann"), VEV_OK);
    EXPECT_EQ(UserEnvironment().ReadString("HOMEDIR"), "F:\\ann");
    EXPECT_EQ(UserEnvironment().ReadString("TEAM"), std::nullopt);
    EXPECT_EQ(base::ReadEnvironment("HOMEDIR"), "F:\\ann");
    EXPECT_EQ(base::ReadEnvironment("TEAM"), std::nullopt);
    EXPECT_THAT(base::ReadEnvironment("Path").value_or(""), testing::Not(HasSubstr("bob")));
}

TEST_F(Profile, ReportsEachLine)
{
    ASSERT_TRUE(base::WriteWholeFile("C:\\news.txt", "one\r\n\r\ntwo"));
    const struct {
        const char* text;
        Lines messages;
        VEV_STATUS status = VEV_OK;
    } kCases[] = {
        {"  displaymsg \"a -- b\" -- comment\n\n-- only this", {"\"a -- b\""}},
        {"!OTHER x\nOTHER x", {"Error: OTHER x"}},
        {"IF WORK NOT= WINNT\nIF WORK=ALL\nDISPLAYMSG a\nENDIF\nDISPLAYMSG b\nENDIF\nDISPLAYMSG c", {"c"}},
        {"SETCLIENTTYPE MAC\nIF WORK=DOS\nDISPLAYMSG a\nENDIF\nIF WORK = mac\nDISPLAYMSG b\nENDIF",
         {"SetClientType\t=> MAC", "b"}},
        {"IF WORK NOT=VAX\nDISPLAYMSG a\nENDIF",
         {"---->         IF : IF statement ignored. Invalid workstation or connection value: VAX in Ann@Sales@Acme."}},
        {"!*!DISPLAYMSG a\n!*!IF CONNECTION=ALL\n!*! DISPLAYMSG b\n!*!ENDIF\n!*!DISPLAYMSG c", {"b"}},
        {"IF WORK=MAC", {"---->     ENDUSE : IF statement without a matching ENDIF in Ann@Sales@Acme."}},
        {"ENDIF", {"---->      ENDIF : ENDIF without a matching IF statement in Ann@Sales@Acme."}},
        {"ENDUSE x", {"----> UNKNOWN COMMAND: ENDUSE x"}},
        {"USE Ann", {"---->        USE : USE is nested too deeply"}},
        {"USE Nobody", {"---->        USE : The profile of Nobody could not be found: error = 1013"}},
        {"TYPE C:\\news.txt\nCD C:\\windows\nc:", {"one", "", "two", "cd C:\\windows", "C:"}},
        {"SETDRIVE F /X Docs", {"---->   SETDRIVE : Invalid format"}},
        {"SETDRIVE F Nothing", {"---->   SETDRIVE : Not available (Nothing)"}, VEV_PROFILE_FAILED},
        {"SETDRIVE g: Docs /T /R:\"\\a b\"\nSETDRIVE G /X",
         {"Drive G\t=> /t Docs /ROOT:\\a b", "---->   SETDRIVE : G: is protected"},
         VEV_PROFILE_FAILED},
        {"SETCLIENTTYPE ALL\nIF WORK=DOS\nDISPLAYMSG a\nENDIF",
         {"SetClientType\t=> ALL",
          "----> SETCLIENTTYPE : Invalid workstation or connection value: ALL in Ann@Sales@Acme."}},
        {"SETPRINT LPT1 /PRINTQ:Nothing Neither", {"---->   SETPRINT : Not available (Neither)"}, VEV_PROFILE_FAILED},
        {"SETPRINT LPT0 Laser", {"---->   SETPRINT : Invalid port 0"}},
        {"SETPRINT LPT9 Laser", {"---->   SETPRINT : Error 4001 while connecting to Laser"}, VEV_PROFILE_FAILED},
        {"OPRINT Laser /B:Ann", {"OPrint\t=>  /b:Ann Laser"}},
        {"SETMSGS ON /WAIT\nSETMSGS on", {"Messages\t=> ON", "Messages\t=> ON /WAIT:6"}},
        {"LOGINMODE silent\nSETDRIVE F Nothing\nSETSEM 4", {"SetSem\t=> 4"}, VEV_PROFILE_FAILED},
    };
    for (const auto& [text, expected, status] : kCases) {
        EXPECT_EQ(Run(text), status) << text;
        EXPECT_EQ(messages, expected) << text;
    }
}

TEST_F(Profile, StoresItsSettings)
{
    ASSERT_EQ(Run("SETCOLOR ON 1 2 3\nSETCOLOR OFF 1f 70\nSETMAIL \"Post@Sales@Acme\" /x\nSETMSGS OFF /WAIT:9"),
              VEV_OK);
    uint8_t colors[4];
    char mail[VEV_NAME_SIZE];
    uint32_t seconds;
    VevGetGlobalVar(VEV_VAR_SCREEN_COLORS, colors, sizeof colors);
    VevGetGlobalVar(VEV_VAR_MAIL_SETTING, mail, sizeof mail);
    VevGetMsgTimeout(&seconds);
    EXPECT_THAT(colors, ElementsAre(0, 1, 0x1F, 0x70));
    EXPECT_STREQ(mail, "Post@Sales@Acme");
    EXPECT_EQ(seconds, 9u);
}

TEST_F(Profile, AMappingIsReplacedOnlyByOneThatWorks)
{
    const base::KernelHandle redirector(
        CreateEventA(nullptr, FALSE, FALSE, base::Format(VEV_PSB_EVENT_FORMAT, 2).c_str()));
    ASSERT_EQ(VevSetPrinterMapping("LPT2", "Laser"), VEV_OK);
    PsbGetSignal(1);
    ASSERT_EQ(VevSetDriveMapping(kDriveF, "Docs@Sales@Acme", "\\plans"), VEV_OK);
    ASSERT_TRUE(base::WriteWholeFile("F:\\plan.txt", ""));
    Store(kAnn, "SETPRINT LPT2 Labels@Support@Acme\nSETDRIVE F Docs /ROOT:\\plans\\plan.txt");
    lab.FailNext(kCompleteName, VEV_DV_UNAVAILABLE, {.skip = 1});
    EXPECT_EQ(RunStored(), VEV_PROFILE_FAILED);
    EXPECT_THAT(messages, ElementsAre(HasSubstr("Error 1037 while connecting to Labels"),
                                      HasSubstr("Error 3 while connecting to Docs")));

    char queue[VEV_NAME_SIZE], service[VEV_NAME_SIZE], root[VEV_DRIVE_ROOT_SIZE];
    EXPECT_EQ(VevGetPrinterMapping("LPT2", queue), VEV_OK);
    EXPECT_STREQ(queue, "Laser@Sales@Acme");
    EXPECT_EQ(VevGetDriveMapping(kDriveF, service, root), VEV_OK);
    EXPECT_STREQ(root, "\\plans");

    // The redirector is still busy with the port's last document, and takes no signal.
    EXPECT_EQ(Run("SETPRINT LPT2 Labels@Support@Acme"), VEV_OK) << testing::PrintToString(messages);
    EXPECT_EQ(VevGetPrinterMapping("LPT2", queue), VEV_OK);
    EXPECT_STREQ(queue, "Labels@Support@Acme");
}

TEST_F(Profile, AFailureInAbortModeLogsOut)
{
    EXPECT_EQ(Run("LOGINMODE abort\nSETDRIVE F Nothing\nDISPLAYMSG late", true), VEV_PROFILE_FAILED);
    EXPECT_THAT(messages, ElementsAre(HasSubstr("Not available"), HasSubstr("logged out")));
    EXPECT_EQ(test::LoggedInUser() + MappingOf(VEV_DRIVE_Z), "");
}

TEST_F(Profile, SkipModeAndTheCallersFilterLeaveCommandsOut)
{
    skipMode = true;
    filter = [](uint32_t, const char* name, const char* arguments, const char* context, void*) WINAPI -> int {
        EXPECT_STREQ(context, "Sales@Acme");
        return name + std::string(arguments) != "DISPLAYMSGsecret";
    };
    ASSERT_EQ(Run("SET A=1\nSETDRIVE G Docs\nSETDRIVE F Docs /C\nDISPLAYMSG secret\nDISPLAYMSG open"), VEV_OK);
    EXPECT_THAT(messages, ElementsAre("Drive F\t=> Docs", "open"));
}

TEST_F(Profile, OneThatCannotBeReadFailsTheRunButNotTheRestOfIt)
{
    constexpr lab::Target kReadAttribute{9004, 41};
    Store(kShared, "DISPLAYMSG shared");
    Store(kAnn, "USE Shared\nDISPLAYMSG after");
    lab.FailNext(kReadAttribute, 1033, {.skip = 1});
    EXPECT_EQ(RunStored(), VEV_PROFILE_FAILED);
    EXPECT_THAT(messages, ElementsAre(HasSubstr("Shared@Sales@Acme could not be found: error = 1033"), "after"));

    // The user's own name comes first.
    lab.FailNext(kCompleteName, VEV_DV_UNAVAILABLE, {.skip = 1});
    EXPECT_EQ(RunStored(), VEV_PROFILE_FAILED);
    EXPECT_THAT(messages, ElementsAre(HasSubstr("Shared could not be found: error = 1037"), "after"));

    lab.FailNext(kReadAttribute, VEV_ATTR_NOT_FOUND);
    EXPECT_EQ(RunStored(), VEV_OK) << "a user without a profile";

    Run("USE " + std::string(VEV_NAME_SIZE, 'n'));
    EXPECT_THAT(messages, ElementsAre(HasSubstr("error = 1005"))) << "cut short, the name might be another's";
}

TEST_F(Profile, UseNamesAUserAndStopsBranchingAtTheDepthLimit)
{
    Run("USE Managers@Sales@Acme");
    EXPECT_THAT(messages, ElementsAre(HasSubstr("Managers@Sales@Acme")));

    Store(kAnn, "USE Ann\nUSE Ann\nUSE Ann\nUSE Ann\nUSE Ann");
    RunStored();
    EXPECT_THAT(messages, testing::SizeIs(1));
}

TEST_F(Profile, AStreamedOneIsTakenOnlyFromTheLoginService)
{
    const uint32_t atServer = 1;
    ASSERT_EQ(VevSetGlobalVar(VEV_VAR_PROFILE_FLAGS, &atServer, sizeof atServer), VEV_OK);
    Store(kShared, "DISPLAYMSG shared");
    ASSERT_EQ(Run("USE Shared@Sales@Acme\nSETDRIVE F Docs"), VEV_OK);
    EXPECT_THAT(messages, ElementsAre("shared", "Drive F\t=> Docs"));

    lab.Command("login.forge-stream", "S2");
    ASSERT_EQ(RunStored(), VEV_OK);
    EXPECT_THAT(messages, ElementsAre("shared", "Drive F\t=> Docs"));

    lab.FailNext(test::LoginProcedure(10), 1013);
    EXPECT_EQ(RunStored(), VEV_PROFILE_FAILED);

    // As when it is read here, its end shows the filter that also an empty one was read.
    static std::string last;
    filter = [](uint32_t, const char* name, const char* arguments, const char* context, void*) WINAPI -> int {
        last = base::Format("%s %s %s", name, arguments, context);
        return TRUE;
    };
    for (const uint32_t reader : {0u, atServer}) {
        last.clear();
        VevSetGlobalVar(VEV_VAR_PROFILE_FLAGS, &reader, sizeof reader);
        EXPECT_EQ(Run(""), VEV_OK);
        EXPECT_EQ(last, "ENDUSE Ann@Sales@Acme Sales@Acme");
    }

    Store(kAnn, "DISPLAYMSG last");
    lab.Command("login.cut-stream");
    filter = [](uint32_t, const char*, const char*, const char*, void*) WINAPI -> int {
        lab::Lab().SetTick(1);
        return TRUE;
    };
    EXPECT_EQ(RunStored(), VEV_PROFILE_FAILED);
    EXPECT_EQ(messages.front(), "last");
}

} // namespace

// Logging on to Windows 95 and off again, with the policy, the home directory and the profile that follows the user.
#include "client/providers/last_login.h"
#include "client/providers/names/directory_session.h"
#include "client/providers/network/interface_95.h"
#include "client/providers/network/resources/resource_ids.h"
#include "platform/base/process.h"
#include "platform/base/protected_text.h"
#include "tests/client/provider_95/windows_95.h"
#include "tests/support/window_driver.h"

namespace {

using namespace test;
using namespace provider;
using testing::HasSubstr;

constexpr lab::Target kFinishLogin = LoginProcedure(23);
constexpr uint16_t kAttributeInterface = 9004;
constexpr char kDialog[] = "Orvex Network Logon";
const std::string kFolder = "C:\\windows\\VevUserProfile";

class Logon95 : public Windows95Test {
protected:
    Logon95()
    {
        SetEnvironmentVariableA("LAB_NEW_PASSWORD", nullptr);
        Type(kAnn, PasswordOf(kAnn));
    }

    /// What the user typed into Windows' own dialog.
    void Type(std::string_view typedUser, std::string_view typedPassword)
    {
        base::CopyText(user, typedUser);
        base::CopyText(password, typedPassword);
    }

    DWORD LogOn(DWORD flags = 0) { return network.Call("NPLogon", 0, &info, 0, script, sizeof script, flags); }
    void LogOff() { network.Call("NPLogoff", 0, &info, kLogoffCommitted); }

    /// Has the administrator do something in the directory, while nobody else is logged in.
    void Administer(const std::function<VEV_STATUS(VEV_DV_SESS*)>& action) const
    {
        lab.LogIn();
        EXPECT_EQ(action(DirectorySession().Get()), VEV_OK);
        lab.LogOut();
    }

    void SetProfile(const std::string& text) const
    {
        Administer([&](auto session) { return VevSetSDvProfile(session, kAnn, text.c_str()); });
    }

    void Store(uint32_t number, const std::string& value, const char* object = kAnn,
               uint16_t kind = VEV_CLASS_USER) const
    {
        Administer([&](auto session) {
            const VEV_ATTR_ID id{18, number};
            uint32_t offset = 0;
            uint32_t flags = VEV_ATTR_REPLACE;
            return VevSetSDvAttr(session, object, kind, &id, VEV_ATTR_BINARY, &offset, value.size(), value.data(),
                                 &flags);
        });
    }

    std::string Ask(const char* entry, DWORD size, auto... further) const
    {
        const Fenced<char> path(size);
        const DWORD error = network.Call(entry, path.Get(), &size, further...);
        return error ? Failure(error, size) : path.Get();
    }

    char user[VEV_NAME_SIZE];
    char password[32];
    LogonInfo info{user, password, sizeof user, sizeof password};
    char script[MAX_PATH] = "?";
    const base::RegistryKey windows = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "Network\\Logon");
};

TEST_F(Logon95, TheDialogAsksAgainUntilThePasswordIsRightAndTheScriptRunsTheProfile)
{
    client.WriteString("DestDir", "C:\\My Client");
    PlaceFile("C:\\My Client\\LOGIN.EXE", "");
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    VevPcLogout();
    Type("Ann", "");
    {
        const Background logon([&] { EXPECT_EQ(LogOn(kPrimaryLogon), 0u); });
        auto dialog = Window::Await(kDialog);
        EXPECT_EQ(dialog.Text(IDC_USER), "Ann");
        EXPECT_THAT(dialog.Text(IDC_VERSION), HasSubstr("Orvex client 8.56"));
        dialog.Type(IDC_PASSWORD, "wrong");
        dialog.Screenshot("provider_logon");
        dialog.CloseWith(IDOK);
        EXPECT_THAT(AnswerMessageBox(), HasSubstr("password.\nTry your full name"));
        dialog = Window::Await(kDialog);
        EXPECT_EQ(dialog.Text(IDC_PASSWORD), "");
        dialog.Type(IDC_PASSWORD, PasswordOf(kAnn));
        dialog.CloseWith(IDOK);
        logon.Join();
    }
    EXPECT_EQ(LoggedInUser(), kAnn);
    EXPECT_EQ(password, PasswordOf(kAnn));
    EXPECT_EQ(LogOn(kPrimaryLogon | kLogonDone), 0u);
    EXPECT_NE(ReadLastLogin(), "");
    EXPECT_EQ(script, "\"C:\\My Client\\LOGIN.EXE\" /PROCPROF:" + ReadLastLogin());

    network.Call("NPLogoff", 0, &info, 1);
    EXPECT_EQ(LoggedInUser(), kAnn);
    LogOff();
    EXPECT_EQ(LoggedInUser(), "");
}

TEST_F(Logon95, WithoutALoginProgramTheProfileRunsOnceAndOnlyAfterOurOwnLogon)
{
    for (const bool wasLoggedIn : {false, true}) {
        EXPECT_EQ(LogOn(), 0u);
        EXPECT_EQ(LogOn(kLogonDone), 0u);
        EXPECT_STREQ(script, "");
        EXPECT_EQ(TakeProfileEffect(), !wasLoggedIn);
    }
}

TEST_F(Logon95, FailuresEndTheLogonUnlessItMustBeValidated)
{
    lab.FailNext(kFinishLogin, 1120);
    client.WriteString("DestDir", "C:\\Client");
    EXPECT_EQ(LogOn(), 1311u);
    EXPECT_STREQ(script, "C:\\Client\\REVUPDATE.EXE /AUTO");

    lab.FailNext(kFinishLogin, 1048, {.times = 2});
    {
        const ExpectedMessageBox box;
        EXPECT_EQ(LogOn(), 1311u);
        EXPECT_THAT(box.Text(), HasSubstr("at this time"));
    }
    const Background logon([&] { EXPECT_EQ(LogOn(kPrimaryLogon | kMustValidate), 1223u); });
    Window::Await(kDialog).CloseWith(IDOK);
    AnswerMessageBox();
    Window::Await(kDialog).CloseWith(IDCANCEL);
    logon.Join();

    client.WriteDword("UseCommonLogon", 0);
    EXPECT_EQ(LogOn(), 1311u);
}

TEST_F(Logon95, AutomaticLogonUsesTheProtectedPassword)
{
    const std::string stored = base::ProtectText(PasswordOf(kAnn), base::Protection::Machine);
    EXPECT_THAT(base::ToLower(stored), testing::Not(HasSubstr("74756c6970")));
    client.WriteDword("AutoLogon", 1);
    client.WriteString("Username", "Ann");
    client.WriteString("ProtectedPassword", stored);
    windows.WriteString("username", "ANN");
    Type("", "");
    EXPECT_EQ(LogOn(kPrimaryLogon), 0u);
    EXPECT_EQ(LoggedInUser(), kAnn);
    EXPECT_EQ(password, PasswordOf(kAnn));
    LogOff();

    client.WriteString("ProtectedPassword", PasswordOf(kAnn));
    const Background logon([&] { EXPECT_EQ(LogOn(kPrimaryLogon), 1223u); });
    Window::Await(kDialog).CloseWith(IDCANCEL);
    logon.Join();
}

TEST_F(Logon95, AnExpiredPasswordMustBeChanged)
{
    const uint16_t yes = 1;
    Administer([&](auto session) { return VevSetSDvUserAttrib2(session, kAnn, nullptr, nullptr, nullptr, &yes); });
    const auto logOnWarned = [&] {
        const ExpectedMessageBox box;
        const DWORD result = LogOn();
        EXPECT_THAT(box.Text(), HasSubstr("expired"));
        return result;
    };
    EXPECT_EQ(logOnWarned(), 1311u);
    EXPECT_EQ(LoggedInUser(), "");

    SetEnvironmentVariableA("LAB_NEW_PASSWORD", "blue7-iris");
    EXPECT_EQ(logOnWarned(), 0u);
    EXPECT_EQ(PasswordOf(kAnn), "blue7-iris");

    Type(kAnn, "not-the-old");
    EXPECT_EQ(network.Call("NPChangePassword", &info, &info, kCheckOldPassword), 86u);
    EXPECT_EQ(network.Call("NPChangePassword", &info, &info, kSetNewPassword), 1244u);
    EXPECT_EQ(PasswordOf(kAnn), "blue7-iris");
}

TEST_F(Logon95, AChangeOfUserEndsOnlyALoginThatWindowsDidNotMake)
{
    const HWND watch = FindWindowA("ORVEXWindowClass", "TolmarORVEXLogonWindow");
    ASSERT_EQ(LogOn(), 0u);
    SendMessageA(watch, WM_USERCHANGED, 0, 0);
    EXPECT_EQ(LoggedInUser(), kAnn);
    VevUserLogout();
    lab.LogIn();
    SendMessageA(watch, WM_USERCHANGED, 0, 0);
    EXPECT_EQ(LoggedInUser(), "");
}

TEST_F(Logon95, NobodyGoesOnWithALoginThatCouldNotBeEnded)
{
    ASSERT_EQ(LogOn(), 0u);
    {
        // An event in the place of the lock-out's mutex has every logout refused at once.
        const base::KernelHandle busy(CreateEventA(nullptr, FALSE, FALSE, "__VEV_LOCK_LOGIN__$Ann@Sales@Acme"));
        LogOff();
        Type(kSam, PasswordOf(kSam));
        const ExpectedMessageBox box;
        EXPECT_EQ(LogOn(), 1311u);
        EXPECT_THAT(box.Text(), HasSubstr("former user"));
    }
    EXPECT_EQ(LoggedInUser(), kAnn);
    EXPECT_EQ(LogOn(), 0u);
    EXPECT_EQ(LoggedInUser(), kSam);
}

TEST_F(Logon95, ThePolicyComesFromAPathTheUserAListOrTheGroup)
{
    const std::string file = "C:\\windows\\TEMP\\ORVEX.POL";
    const std::string groupPolicy(2500, 'g');
    EXPECT_EQ(Ask("NPGetPolicyPath", MAX_PATH, 0), "error 1245");
    Store(380'100, groupPolicy, "Sales@Acme", VEV_CLASS_GROUP);
    Store(380'100, "for the list", "AdminList@Sales@Acme", VEV_CLASS_LIST);
    const std::tuple<const char*, std::string, std::string, const char*> cases[] = {
        {"", file, groupPolicy, "Sales@Acme"},
        {"!WIN95POLICY adminlist", file, "for the list", "AdminList@Sales@Acme"},
        {"!WIN95POLICY at \\\\Dirvale\\Docs\\all.pol", "\\\\Dirvale\\Docs\\all.pol", "", "\\\\Dirvale\\Docs\\all.pol"},
        {"!WIN95POLICY Z:\\all.pol", "", "", ""},
        {"!WIN95POLICY Docs", "", "", ""},
        {"!WIN95POLICY", "", "", ""},
    };
    for (const auto& [profile, path, content, location] : cases) {
        SCOPED_TRACE(profile);
        SetProfile(profile);
        DeleteFileA(file.c_str());
        lab.LogIn(kAnn);
        EXPECT_EQ(Ask("NPGetPolicyPath", MAX_PATH, 0), path);
        EXPECT_EQ(base::ReadWholeFile(file).value_or(""), content);
        EXPECT_EQ(
            base::RegistryKey::Open(HKEY_USERS, ".Default\\SOFTWARE\\Tolmar\\Status").ReadString("Win95PolicyLocation"),
            location);
    }
}

TEST_F(Logon95, TheHomeDirectoryIsTheNamedFolderOrElseTheProfiles)
{
    const std::tuple<const char*, DWORD, std::string> cases[] = {{"", 9, ""},
                                                                 {"!WIN95HOMEDIR C:\\Lab", 7, "C:\\Lab"},
                                                                 {"!WIN95HOMEDIR C:\\Lab", 6, "needs 7"},
                                                                 {"!WIN95HOMEDIR C:\\None", MAX_PATH, kFolder}};
    for (const auto& [profile, size, home] : cases) {
        SetProfile(profile);
        lab.LogIn(kAnn);
        EXPECT_EQ(Ask("NPGetHomeDirectory", size), home) << profile;
    }
}

class Roaming : public Logon95 {
protected:
    Roaming()
    {
        windows.WriteDword("UserProfiles", 1);
        SetProfile("!WIN95HOMEDIR");
    }

    static std::string Entry(char kind, std::string path, std::string_view content = "")
    {
        path.resize(255);
        return (kind + path).append(content);
    }

    /// The values from 18:100000 up to the first that is missing.
    Lines Stored() const
    {
        Lines values;
        Administer([&](auto session) {
            for (VEV_ATTR_ID id{18, 100'000};; ++id.attribute) {
                char value[4000];
                uint32_t type = VEV_ATTR_BINARY, offset = 0, count = sizeof value, flags = 0;
                if (VevGetSDvAttr(session, kAnn, VEV_CLASS_USER, &id, &type, &offset, &count, value, &flags))
                    return VEV_OK;
                values.emplace_back(value, count);
            }
        });
        return values;
    }
};

TEST_F(Roaming, TheFolderFollowsTheUserByteForByte)
{
    std::string content;
    for (int i = 0; i < 3000; ++i)
        content += static_cast<char>(i * 7);
    ASSERT_EQ(LogOn(), 0u);
    PlaceFile(kFolder + "\\sub\\a.txt", content);
    LogOff();
    EXPECT_EQ(Stored(), (Lines{Entry(2, "\\sub"), Entry(1, "\\sub\\a.txt", content)}));

    DeleteFileA((kFolder + "\\sub\\a.txt").c_str());
    PlaceFile(kFolder + "\\other\\left.txt", "another user's");
    SetFileAttributesA((kFolder + "\\other\\left.txt").c_str(), FILE_ATTRIBUTE_READONLY);
    // To ANSI calls these folders are "..\neighbour" and "...".
    for (const wchar_t* name : {L"\\\xFF0E\xFF0E\xFF3Cneighbour", L"\\\xFF0E\xFF0E\xFF0E"})
        CreateDirectoryW((base::Widen(kFolder) + name).c_str(), nullptr);
    base::CreateFolders("C:\\windows\\neighbour");
    ASSERT_EQ(LogOn(), 0u);
    EXPECT_TRUE(base::FolderExists("C:\\windows\\neighbour"));
    EXPECT_EQ(base::ReadWholeFile(kFolder + "\\sub\\a.txt"), content);
    EXPECT_FALSE(base::FolderExists(kFolder + "\\other"));

    DeleteFileA((kFolder + "\\sub\\a.txt").c_str());
    RemoveDirectoryA((kFolder + "\\sub").c_str());
    PlaceFile(kFolder + "\\b", "");
    LogOff();
    EXPECT_EQ(Stored(), Lines{Entry(1, "\\b")});
}

TEST_F(Roaming, AFileThatIsStillHeldAtLogoffKeepsItsStoredContentAndTheOthersAreStored)
{
    Store(100'000, Entry(1, "\\b", "held"));
    ASSERT_EQ(LogOn(), 0u);
    PlaceFile(kFolder + "\\a", "before");
    PlaceFile(kFolder + "\\c", "after");
    const base::FileHandle held(
        CreateFileA((kFolder + "\\b").c_str(), GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr));
    LogOff();
    EXPECT_EQ(Stored(), (Lines{Entry(1, "\\a", "before"), Entry(1, "\\b", "held"), Entry(1, "\\c", "after")}));
}

TEST_F(Roaming, AProfileThatCouldNotBeStoredIsKeptForTheNextLogon)
{
    ASSERT_EQ(LogOn(), 0u);
    PlaceFile(kFolder + "\\a", "first");
    PlaceFile(kFolder + "\\b", "second");
    lab.FailNext({kAttributeInterface, 42}, VEV_DV_NO_MEMORY, {.skip = 1});
    LogOff();
    ASSERT_EQ(LogOn(), 0u);
    LogOff();
    EXPECT_EQ(Stored(), (Lines{Entry(1, "\\a", "first"), Entry(1, "\\b", "second")}));
}

TEST_F(Roaming, AnEntryThatCouldNotBeDeletedAtLogoffDoesNotComeBackOverANewerFile)
{
    const Lines stored{Entry(1, "\\a", "x"), Entry(1, "\\b", "old"), Entry(1, "\\c", "x")};
    for (const bool onAnotherMachine : {false, true}) {
        for (uint32_t i = 0; i < stored.size(); ++i)
            Store(100'000 + i, stored[i]);
        ASSERT_EQ(LogOn(), 0u);
        DeleteFileA((kFolder + "\\a").c_str());
        DeleteFileA((kFolder + "\\c").c_str());
        PlaceFile(kFolder + "\\b", "edited");
        lab.FailNext({kAttributeInterface, 43}, VEV_DV_NO_MEMORY, {.skip = 1});
        LogOff();
        // Another machine has no note that this one's folder is newer than the directory.
        if (onAnotherMachine)
            DeleteFileA((kFolder + ".new").c_str());
        ASSERT_EQ(LogOn(), 0u);
        EXPECT_EQ(base::ReadWholeFile(kFolder + "\\b"), "edited");
        LogOff();
    }
}

TEST_F(Roaming, EntriesThatLeaveTheFolderAreSkipped)
{
    uint32_t number = 100'000;
    for (const char* path : {"\\..\\escaped", "\\a/../../escaped", "\\a\\...\\escaped", "\\escaped:stream", "escaped"})
        Store(number++, Entry(1, path, "x"));
    Store(number++, Entry(1, '\\' + std::string(254, 'u'), "x"));
    Store(number++, "\1\\short");
    Store(number++, Entry(1, "\\deep\\kept", "x"));
    ASSERT_EQ(LogOn(), 0u);
    EXPECT_FALSE(base::FileExists("C:\\windows\\escaped"));
    EXPECT_FALSE(base::FileExists(kFolder + "escaped"));
    LogOff();
    EXPECT_EQ(Stored(), (Lines{Entry(2, "\\deep"), Entry(1, "\\deep\\kept", "x")}));
}

TEST_F(Roaming, OnlyACompletelyRestoredProfileIsStoredAgain)
{
    const Lines profile{Entry(1, "\\a", "first"), Entry(1, "\\b", "second")};
    Store(100'000, profile[0]);
    Store(100'001, profile[1]);

    lab.IgnoreNext({kAttributeInterface, 41}, {.skip = 1, .times = UINT32_MAX});
    ASSERT_EQ(LogOn(), 0u);
    lab.ClearFaults();
    LogOff();
    EXPECT_EQ(Stored(), profile);

    windows.WriteDword("UserProfiles", 0);
    ASSERT_EQ(LogOn(), 0u);
    LogOff();
    EXPECT_EQ(Stored(), profile);
}

} // namespace

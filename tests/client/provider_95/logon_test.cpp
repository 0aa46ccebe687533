// Logging on to Windows 95 and off again, with the policy, the home directory and the profile that follows the user.
#include "client/providers/last_login.h"
#include "client/providers/names/directory_session.h"
#include "client/providers/network/interface_95.h"
#include "client/providers/network/resources/resource_ids.h"
#include "platform/base/process.h"
#include "platform/base/protected_text.h"
#include "tests/client/provider_95/windows_95.h"
#include "tests/support/window_driver.h"

#include <shellapi.h>

namespace {

using namespace test;
using namespace provider;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr lab::Target kFinishLogin = LoginProcedure(23);
constexpr uint16_t kAttributeInterface = 9004;
constexpr uint16_t kWriteAttribute = 42;
constexpr uint16_t kDeleteAttribute = 43;
constexpr uint16_t kDescribeAttribute = 45;
constexpr char kDialog[] = "Orvex Network Logon";
// One folder serves whichever user is logged on, so the provider has to empty or set aside its
// content between users.
const std::string kFolder = "C:\\windows\\VevUserProfile";

class Logon95 : public Windows95Test {
protected:
    Logon95()
    {
        // Another test sets this variable for the whole process; here it is removed so that it
        // cannot supply a new password unasked.
        SetEnvironmentVariableA("LAB_NEW_PASSWORD", nullptr);
        Type(kAnn, PasswordOf(kAnn));
    }

    /// What the user typed into Windows' own dialog.
    void Type(std::string_view typedUser, std::string_view typedPassword)
    {
        // `info` points at these two arrays, so the next call sees the new text without further
        // setup.
        base::CopyText(user, typedUser);
        base::CopyText(password, typedPassword);
    }

    // Flags of 0 stand for a logon that Windows has already collected the name and password for.
    // `script` receives the command to be run afterwards.
    DWORD LogOn(DWORD flags = 0) { return network.Call("NPLogon", 0, &info, 0, script, sizeof script, flags); }
    void LogOff() { network.Call("NPLogoff", 0, &info, kLogoffCommitted); }

    /// An event in the place of the lock-out's mutex has every logout refused at once.
    static base::KernelHandle RefuseAnnsLogout()
    {
        // Named kernel objects of different kinds share one namespace, so a mutex cannot be
        // created under an event's name. The attempt fails instead of waiting. The refusal lasts
        // as long as the returned handle.
        return base::KernelHandle(CreateEventA(nullptr, FALSE, FALSE, "__VEV_LOCK_LOGIN__$Ann@Sales@Acme"));
    }

    /// Has the administrator do something in the directory, while nobody else is logged in.
    void Administer(const std::function<VEV_STATUS(VEV_DV_SESS*)>& action) const
    {
        // Nobody is logged in when this returns, so a test must log its user in again afterwards.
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
            // Values belong to group 18 and are told apart by number: files and folders count up
            // from 100000, and policies are at 380100.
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
    // Not empty at first, so that an empty script in a test proves that the provider has written
    // it.
    char script[MAX_PATH] = "?";
    const base::RegistryKey windows = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "Network\\Logon");
};

TEST_F(Logon95, TheDialogAsksAgainUntilThePasswordIsRightAndTheScriptRunsTheProfile)
{
    // The script names the login program only because the file exists in this folder; the test
    // after next gets by without it.
    client.WriteString("DestDir", "C:\\My Client");
    PlaceFile("C:\\My Client\\LOGIN.EXE", "");
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    VevPcLogout();
    Type("Ann", "");
    {
        // The logon blocks while its dialog is open, so it runs on another thread and this one
        // plays the user.
        const Background logon([&] { EXPECT_EQ(LogOn(kPrimaryLogon), 0u); });
        auto dialog = Window::Await(kDialog);
        EXPECT_EQ(dialog.Text(IDC_USER), "Ann");
        EXPECT_THAT(dialog.Text(IDC_VERSION), HasSubstr("Orvex client 8.56"));
        dialog.Type(IDC_PASSWORD, "wrong");
        dialog.Screenshot("provider_logon");
        dialog.CloseWith(IDOK);
        EXPECT_THAT(AnswerMessageBox(), HasSubstr("password.\nTry your full name"));
        dialog = Window::Await(kDialog);
        // The rejected password must not be offered again.
        EXPECT_EQ(dialog.Text(IDC_PASSWORD), "");
        dialog.Type(IDC_PASSWORD, PasswordOf(kAnn));
        dialog.CloseWith(IDOK);
        // The provider writes to `password` until the call returns, so the checks below must wait
        // for it.
        logon.Join();
    }
    EXPECT_EQ(LoggedInUser(), kAnn);
    // What was typed in the dialog is handed back to Windows in the caller's buffer.
    EXPECT_EQ(password, PasswordOf(kAnn));
    // The script is made in this second call, which follows the successful logon.
    EXPECT_EQ(LogOn(kPrimaryLogon | kLogonDone), 0u);
    EXPECT_NE(ReadLastLogin(), "");
    EXPECT_EQ(script, "\"C:\\My Client\\LOGIN.EXE\" /PROCPROF:" + ReadLastLogin());

    // A logoff that is not yet committed must leave the login alone.
    network.Call("NPLogoff", 0, &info, 1);
    EXPECT_EQ(LoggedInUser(), kAnn);
    LogOff();
    EXPECT_EQ(LoggedInUser(), "");
}

TEST_F(Logon95, WithoutALoginProgramTheProfileRunsOnceAndOnlyAfterOurOwnLogon)
{
    // In the second round Ann is still logged in from the first. The logon then succeeds without a
    // login of its own, and the profile must not run again.
    for (const bool wasLoggedIn : {false, true}) {
        EXPECT_EQ(LogOn(), 0u);
        EXPECT_EQ(LogOn(kLogonDone), 0u);
        EXPECT_STREQ(script, "");
        // Also clears the effect, so the second round cannot see that of the first.
        EXPECT_EQ(TakeProfileEffect(), !wasLoggedIn);
    }
}

TEST_F(Logon95, FailuresEndTheLogonUnlessItMustBeValidated)
{
    // This failure ends the logon at once and makes the update program the script.
    lab.FailNext(kFinishLogin, 1120);
    client.WriteString("DestDir", "C:\\Client");
    EXPECT_EQ(LogOn(), 1311u);
    EXPECT_STREQ(script, "C:\\Client\\REVUPDATE.EXE /AUTO");

    // One failure is for the quiet logon, which ends with 1311, and one for the OK in the dialog,
    // which comes back until it is cancelled with 1223.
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

    // With the common logon switched off, the call is refused in the same way as when no server
    // answers.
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
    // The names in the two keys differ only in case, which must not prevent the automatic logon.
    windows.WriteString("username", "ANN");
    // Nothing is typed, so a successful logon can only have used the stored password.
    Type("", "");
    EXPECT_EQ(LogOn(kPrimaryLogon), 0u);
    EXPECT_EQ(LoggedInUser(), kAnn);
    EXPECT_EQ(password, PasswordOf(kAnn));
    LogOff();

    // The right password in plain text is not accepted in place of a protected one, and the dialog
    // appears instead.
    client.WriteString("ProtectedPassword", PasswordOf(kAnn));
    const Background logon([&] { EXPECT_EQ(LogOn(kPrimaryLogon), 1223u); });
    Window::Await(kDialog).CloseWith(IDCANCEL);
    logon.Join();
}

TEST_F(Logon95, AnExpiredPasswordMustBeChanged)
{
    const uint16_t yes = 1;
    Administer([&](auto session) { return VevSetSDvUserAttrib2(session, kAnn, nullptr, nullptr, nullptr, &yes); });
    // The box has to be expected before the logon starts, because the logon does not return until
    // the message is answered.
    const auto logOnWarned = [&] {
        const ExpectedMessageBox box;
        const DWORD result = LogOn();
        EXPECT_THAT(box.Text(), HasSubstr("expired"));
        return result;
    };
    // Without a new password the logon fails and leaves no login behind.
    EXPECT_EQ(logOnWarned(), 1311u);
    EXPECT_EQ(LoggedInUser(), "");

    // Supplies the new password that the change asks for.
    SetEnvironmentVariableA("LAB_NEW_PASSWORD", "blue7-iris");
    EXPECT_EQ(logOnWarned(), 0u);
    EXPECT_EQ(PasswordOf(kAnn), "blue7-iris");

    Type(kAnn, "not-the-old");
    // A wrong old password is found in the check with 86. The attempt to set the new one
    // regardless ends with 1244, and the password stays as it was.
    EXPECT_EQ(network.Call("NPChangePassword", &info, &info, kCheckOldPassword), 86u);
    EXPECT_EQ(network.Call("NPChangePassword", &info, &info, kSetNewPassword), 1244u);
    EXPECT_EQ(PasswordOf(kAnn), "blue7-iris");
}

TEST_F(Logon95, AChangeOfUserEndsOnlyALoginThatWindowsDidNotMake)
{
    // The provider's own window, through which it learns of a change of user.
    const HWND watch = FindWindowA("ORVEXWindowClass", "TolmarORVEXLogonWindow");
    ASSERT_EQ(LogOn(), 0u);
    // SendMessage returns only after the window has handled the message, so the result can be
    // checked on the next line.
    SendMessageA(watch, WM_USERCHANGED, 0, 0);
    EXPECT_EQ(LoggedInUser(), kAnn);
    VevUserLogout();
    // This login comes from the lab and not through NPLogon, so the same message ends it.
    lab.LogIn();
    SendMessageA(watch, WM_USERCHANGED, 0, 0);
    EXPECT_EQ(LoggedInUser(), "");
}

TEST_F(Logon95, NobodyGoesOnWithALoginThatCouldNotBeEnded)
{
    ASSERT_EQ(LogOn(), 0u);
    {
        // Both the logoff and the attempt to end Ann's login during Sam's logon fail while this
        // exists.
        const base::KernelHandle busy = RefuseAnnsLogout();
        LogOff();
        Type(kSam, PasswordOf(kSam));
        const ExpectedMessageBox box;
        EXPECT_EQ(LogOn(), 1311u);
        EXPECT_THAT(box.Text(), HasSubstr("former user"));
        // 1245 means "not logged on". Ann is still logged in, but her folder and policy must not
        // be given to whoever comes next.
        for (const std::string& answer : {Ask("NPGetHomeDirectory", MAX_PATH), Ask("NPGetPolicyPath", MAX_PATH, 0)})
            EXPECT_EQ(answer, "error 1245");
    }
    EXPECT_EQ(LoggedInUser(), kAnn);
    // With the obstacle gone, the same name and password end Ann's login and start Sam's.
    EXPECT_EQ(LogOn(), 0u);
    EXPECT_EQ(LoggedInUser(), kSam);
}

TEST_F(Logon95, WhoeverLogsInAfterARefusedLogoutGetsTheirOwnFolder)
{
    ASSERT_EQ(LogOn(), 0u);
    {
        const base::KernelHandle busy = RefuseAnnsLogout();
        LogOff();
    }
    // As the client's own programs do, without Windows.
    ASSERT_EQ(VevPcLogout(), VEV_OK);
    ASSERT_EQ(LogIn(kSam), VEV_OK);
    // An empty answer is a success without a folder. Error 1245 would mean that the refused logout
    // of Ann still counted against Sam.
    EXPECT_EQ(Ask("NPGetHomeDirectory", MAX_PATH), "");
}

TEST_F(Logon95, ThePolicyComesFromAPathTheUserAListOrTheGroup)
{
    const std::string file = "C:\\windows\\TEMP\\ORVEX.POL";
    const std::string groupPolicy(2500, 'g');
    EXPECT_EQ(Ask("NPGetPolicyPath", MAX_PATH, 0), "error 1245");
    Store(380'100, groupPolicy, "Sales@Acme", VEV_CLASS_GROUP);
    Store(380'100, "for the list", "AdminList@Sales@Acme", VEV_CLASS_LIST);
    // Profile line, returned path, content of the local file, and the location recorded in the
    // registry. Without a line the group's policy applies. "adminlist" is completed to the full
    // name of the list. A network path is passed on and no local file is written. The last three
    // lines name nothing usable, and they do not fall back to the group.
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
        // Otherwise the policy of the case before could pass for this one's.
        DeleteFileA(file.c_str());
        lab.LogIn(kAnn);
        EXPECT_EQ(Ask("NPGetPolicyPath", MAX_PATH, 0), path);
        EXPECT_EQ(base::ReadWholeFile(file).value_or(""), content);
        EXPECT_EQ(
            base::RegistryKey::Open(HKEY_USERS, ".Default\\SOFTWARE\\Tolmar\\Status").ReadString("Win95PolicyLocation"),
            location);
    }
}

TEST_F(Logon95, AnUnansweredQuestionLeadsToNoOtherPolicy)
{
    SetProfile("!WIN95POLICY adminlist");
    Store(380'100, "for the group", "Sales@Acme", VEV_CLASS_GROUP);
    Store(380'100, "for the list", "AdminList@Sales@Acme", VEV_CLASS_LIST);
    // Returns the text of the policy that was found, or else the error. Requests are cleared after
    // the login, so that only those of the question itself are recorded.
    const auto ask = [&](const auto& orderFault) {
        lab.LogIn(kAnn);
        lab.ClearRequests();
        orderFault();
        const std::string path = Ask("NPGetPolicyPath", MAX_PATH, 0);
        lab.ClearFaults();
        return base::ReadWholeFile(path).value_or(path);
    };
    EXPECT_EQ(ask([] {}), "for the list");
    // Some requests are not questions.
    int failures = 0;
    // Goes through the requests of the undisturbed run and leaves each kind unanswered in turn.
    for (const lab::Request& request : lab.Requests()) {
        const std::string answer = ask([&] { lab.IgnoreNext(request.target, kAlways); });
        // Either the list's policy or an error is right; "for the group" would mean that silence
        // was taken for "there is no list".
        EXPECT_THAT(answer, testing::AnyOf("for the list", "error 59")) << request.target.procedure;
        failures += answer == "error 59";
    }
    // Without this the loop would also pass if the faults had no effect.
    EXPECT_GE(failures, 3);
}

TEST_F(Logon95, TheHomeDirectoryIsTheNamedFolderOrElseTheProfiles)
{
    // "C:\Lab" has 6 characters and needs 7 with its terminator, so 7 is enough and 6 is not. A
    // named folder that does not exist gives way to the profile folder.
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

// Adds Windows' user profiles and a home directory for both users, so that the folder is stored in
// the directory at logoff and fetched at logon. Both workstations start without leftovers.
class Roaming : public Logon95 {
protected:
    Roaming()
    {
        windows.WriteDword("UserProfiles", 1);
        SetProfile("!WIN95HOMEDIR");
        Administer([](auto session) { return VevSetSDvProfile(session, kSam, "!WIN95HOMEDIR"); });
        for (const std::string& name : LocalFolders())
            DeleteTree("C:\\windows\\" + name);
        DeleteTree(kOtherWorkstation);
    }

    /// The profile's folder and what waits beside it.
    static Lines LocalFolders(const std::string& folder = "C:\\windows") { return NamesIn(folder, "VevUserProfile*"); }

    static Lines NamesIn(const std::string& folder, const char* pattern = "*")
    {
        Lines names;
        WIN32_FIND_DATAA found;
        const base::FindHandle search(FindFirstFileA(base::JoinPath(folder, pattern).c_str(), &found));
        for (BOOL more = !!search; more; more = FindNextFileA(search.Get(), &found)) {
            // Names that begin with a dot and hidden entries are left out, so an empty result does
            // not mean that nothing is there.
            if (found.cFileName[0] != '.' && !(found.dwFileAttributes & FILE_ATTRIBUTE_HIDDEN))
                names.push_back(found.cFileName);
        }
        // The search promises no order, but the tests compare whole lists.
        std::ranges::sort(names);
        return names;
    }

    static void DeleteTree(const std::string& folder)
    {
        // The shell expects a list that ends with two zeros: this one ends the name, and c_str()
        // adds the other.
        std::string names = folder + '\0';
        SHFILEOPSTRUCTA operation{
            .wFunc = FO_DELETE, .pFrom = names.c_str(), .fFlags = FOF_NOCONFIRMATION | FOF_SILENT | FOF_NOERRORUI};
        SHFileOperationA(&operation);
    }

    /// Goes to the other of two workstations, which share nothing but the directory.
    static void ChangeWorkstation()
    {
        // Swaps the two sets of folders in three moves, with a third place between them. A second
        // call therefore brings the first workstation back.
        const std::string between = kOtherWorkstation + ".tmp";
        const auto move = [](const std::string& from, const std::string& to) {
            base::CreateFolders(to);
            for (const std::string& name : LocalFolders(from))
                ASSERT_TRUE(MoveFileA(base::JoinPath(from, name).c_str(), base::JoinPath(to, name).c_str()));
        };
        move("C:\\windows", between);
        move(kOtherWorkstation, "C:\\windows");
        move(between, kOtherWorkstation);
    }

    // One round of work: the folder is filled at logon, `work` runs inside it, and the logoff
    // stores it. Faults that are ordered within `work` strike the logoff only.
    void Session(const std::function<void()>& work)
    {
        EXPECT_EQ(LogOn(), 0u);
        work();
        LogOff();
    }

    static std::string Entry(char kind, std::string path, std::string_view content = "")
    {
        // The path is filled up with zeros to 255 characters, so the content starts at offset 256
        // behind the kind, which is 1 for a file and 2 for a folder. Entry(1, "\\b", "held") has 1
        // + 255 + 4 = 260 bytes.
        path.resize(255);
        return (kind + path).append(content);
    }

    /// The values from 18:100000 up to the first that is missing, sorted.
    Lines Stored() const
    {
        Lines values;
        // Logs in as administrator and out again, so it belongs between sessions and not inside
        // one.
        Administer([&](auto session) {
            for (VEV_ATTR_ID id{18, 100'000};; ++id.attribute) {
                char value[4000];
                // The call overwrites these, so they are set afresh for each value.
                uint32_t type = VEV_ATTR_BINARY, offset = 0, count = sizeof value, flags = 0;
                if (VevGetSDvAttr(session, kAnn, VEV_CLASS_USER, &id, &type, &offset, &count, value, &flags))
                    return VEV_OK;
                values.emplace_back(value, count);
            }
        });
        // Which number an entry gets is not part of what is tested.
        std::ranges::sort(values);
        return values;
    }

    static std::string Read(const char* name)
    {
        // A missing file reads like an empty one; tests that must tell them apart look at the
        // names.
        return base::ReadWholeFile(base::JoinPath(kFolder, name)).value_or("");
    }
    static void Save(const char* name, const std::string& content)
    {
        PlaceFile(base::JoinPath(kFolder, name), content);
    }

    static inline const std::string kOtherWorkstation = "C:\\other";
};

TEST_F(Roaming, TheFolderFollowsTheUserByteForByte)
{
    // Steps of 7 run through all 256 byte values, zero included, before they repeat.
    std::string content;
    for (int i = 0; i < 3000; ++i)
        content += static_cast<char>(i * 7);
    ASSERT_EQ(LogOn(), 0u);
    PlaceFile(kFolder + "\\sub\\a.txt", content);
    LogOff();
    EXPECT_EQ(Stored(), (Lines{Entry(1, "\\sub\\a.txt", content), Entry(2, "\\sub")}));
    // After a successful logoff the content is in the directory and no longer on the computer.
    EXPECT_THAT(NamesIn(kFolder), testing::IsEmpty());

    base::CreateFolders(kFolder + ".old");
    // A leftover of someone else, write-protected to make it harder to clear away.
    PlaceFile(kFolder + "\\other\\left.txt", "another user's");
    SetFileAttributesA((kFolder + "\\other\\left.txt").c_str(), FILE_ATTRIBUTE_READONLY);
    // To ANSI calls these folders are "..\neighbour" and "...".
    for (const wchar_t* name : {L"\\\xFF0E\xFF0E\xFF3Cneighbour", L"\\\xFF0E\xFF0E\xFF0E"})
        CreateDirectoryW((base::Widen(kFolder) + name).c_str(), nullptr);
    // Lies where the first of those names would lead if it were deleted by its ANSI form.
    base::CreateFolders("C:\\windows\\neighbour");
    ASSERT_EQ(LogOn(), 0u);
    EXPECT_TRUE(base::FolderExists("C:\\windows\\neighbour"));
    EXPECT_EQ(base::ReadWholeFile(kFolder + "\\sub\\a.txt"), content);
    EXPECT_FALSE(base::FolderExists(kFolder + "\\other"));

    // Deletions must be carried over just as the new, empty file is.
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
    // Sharing nothing keeps the provider from opening the file at logoff. It lies between "a" and
    // "c" by name, so the storing has to go on past a failure.
    const base::FileHandle held(
        CreateFileA((kFolder + "\\b").c_str(), GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr));
    LogOff();
    EXPECT_EQ(Stored(), (Lines{Entry(1, "\\a", "before"), Entry(1, "\\b", "held"), Entry(1, "\\c", "after")}));
}

TEST_F(Roaming, ARefusedWriteAtLogoffLosesNoNewFile)
{
    // The number of writes that succeed before one is refused, so that each of the three files is
    // hit in turn.
    for (const uint32_t written : {0, 1, 2}) {
        SCOPED_TRACE(written);
        lab.Reset();
        SetProfile("!WIN95HOMEDIR");
        Session([&] {
            for (const char* name : {"a", "b", "c"})
                Save(name, "new");
            lab.FailNext({kAttributeInterface, kWriteAttribute}, VEV_DV_ACCESS_DENIED, {.skip = written});
        });
        lab.ClearFaults();
        // Each file must be there again, whether it comes from the directory or was kept on the
        // computer.
        Session([&] { EXPECT_THAT(NamesIn(kFolder), ElementsAre("a", "b", "c")); });
    }
}

TEST_F(Roaming, AChangeThatIsTakenBackAfterItsStoringBrokeOffLosesNoFile)
{
    Session([&] { Save("letter", "first"); });
    Session([&] {
        Save("letter", std::string(2000, 's'));
        // One write succeeds and the later ones fail, so the new content is stored in part at
        // most.
        lab.FailNext({kAttributeInterface, kWriteAttribute}, VEV_DV_UNAVAILABLE, {1, UINT32_MAX});
    });
    // At this logon the directory cannot be asked about its values. The user then restores the
    // first text, which must not be mistaken for "unchanged since it was stored".
    lab.FailNext({kAttributeInterface, kDescribeAttribute}, VEV_DV_UNAVAILABLE, kAlways);
    Session([&] {
        lab.ClearFaults();
        Save("letter", "first");
    });
    Session([&] {
        EXPECT_EQ(Read("letter"), "first");
        Save("letter", "second");
        // The writes of this logoff are lost, so "second" exists only on this computer.
        lab.IgnoreNext({kAttributeInterface, kWriteAttribute}, kAlways);
    });
    lab.ClearFaults();
    Session([&] { EXPECT_EQ(Read("letter"), "second") << "nothing has changed elsewhere"; });
}

TEST_F(Roaming, AFileWhosePathJustFitsFollowsItsUser)
{
    // The folder has 25 characters, so the name gets 260 - 1 - 25 - 1 = 233. With the backslash
    // the path has 259 and just leaves room for the terminator.
    const std::string name(MAX_PATH - 1 - kFolder.size() - 1, 'n');
    Session([&] {
        Save("short", "new");
        EXPECT_TRUE(MoveFileA((kFolder + "\\short").c_str(), (kFolder + '\\' + name).c_str()));
    });
    Session([&] { EXPECT_EQ(Read(name.c_str()), "new"); });
}

TEST_F(Roaming, OnlyNewWorkOutlivesADeletionElsewhere)
{
    Session([&] {
        for (const char* name : {"changed", "deleted", "folder\\old"})
            Save(name, "old");
    });
    ASSERT_EQ(LogOn(), 0u);
    Save("folder\\new", "new");
    // The new file never reaches the directory and remains on the first workstation only.
    lab.IgnoreNext({kAttributeInterface, kWriteAttribute}, kAlways);
    LogOff();
    lab.ClearFaults();
    ChangeWorkstation();
    // On the other workstation the folder holds nothing but "old", so it can be removed once that
    // is deleted.
    Session([&] {
        DeleteFileA((kFolder + "\\folder\\old").c_str());
        EXPECT_TRUE(RemoveDirectoryA((kFolder + "\\folder").c_str()));
    });
    ChangeWorkstation();
    // The deletion of "old" is followed, yet the folder comes back for the sake of the file that
    // was not stored.
    Session([&] { EXPECT_THAT(NamesIn(kFolder + "\\folder"), ElementsAre("new")); });
    EXPECT_THAT(NamesIn(kFolder), testing::IsEmpty());

    {
        // Programs that still read files keep them in the folder.
        std::vector<base::FileHandle> open;
        Session([&] {
            for (const char* name : {"\\changed", "\\deleted"})
                open.emplace_back(CreateFileA((kFolder + name).c_str(), GENERIC_READ, FILE_SHARE_READ, nullptr,
                                              OPEN_EXISTING, 0, nullptr));
        });
        EXPECT_THAT(NamesIn(kFolder), ElementsAre("changed", "deleted"));
    }
    ChangeWorkstation();
    Session([&] {
        Save("changed", "newer");
        EXPECT_TRUE(DeleteFileA((kFolder + "\\deleted").c_str()));
    });
    ChangeWorkstation();
    Session([&] {
        // The copies left here were not changed since they were stored, so the newer content
        // replaces one and the deletion removes the other.
        EXPECT_THAT(NamesIn(kFolder), ElementsAre("changed", "folder"));
        EXPECT_EQ(Read("changed"), "newer");
    });
}

TEST_F(Roaming, WhatAnEarlierVersionLeftIsKept)
{
    Save("letter", "unstored");
    // Names the user to whom the content of the folder belongs.
    PlaceFile(kFolder + ".new", kAnn);
    Type(kSam, PasswordOf(kSam));
    // Sam must not see Ann's file, and it must not be lost either: she finds it again below.
    Session([&] { EXPECT_THAT(NamesIn(kFolder), testing::IsEmpty()); });
    Type(kAnn, PasswordOf(kAnn));
    Session([&] { EXPECT_EQ(Read("letter"), "unstored"); });

    // No owner is recorded for these files, so they are set aside and Ann gets her own letter.
    for (const char* content : {"of an unknown user", "of another"}) {
        Save("letter", content);
        Session([&] { EXPECT_EQ(Read("letter"), "unstored"); });
        EXPECT_EQ(base::ReadWholeFile(kFolder + ".old\\letter"), content);
    }
    // The latest set is named ".old", and the one before it has moved on to " (2).old".
    EXPECT_EQ(base::ReadWholeFile(kFolder + " (2).old\\letter"), "of an unknown user");
}

TEST_F(Roaming, WorkSurvivesEveryLostAnswerAndNewerWorkElsewhere)
{
    const std::string longText(1200, 'o');
    // Returns how often each procedure was called.
    const auto run = [&](const auto& orderFault) {
        // Each run starts from the same directory, so the calls come in the same order and can be
        // counted off.
        lab.Reset();
        SetProfile("!WIN95HOMEDIR");
        Administer([](auto directory) { return VevSetSDvProfile(directory, kSam, "!WIN95HOMEDIR"); });
        Store(100'000, Entry(1, "\\unwanted", "x"));
        Store(100'001, Entry(2, "\\unwanted folder"));
        Store(100'002, Entry(1, "\\letter.txt", "first"));
        Store(100'003, Entry(1, "\\long", longText));
        // Counting begins here, after the preparations, so a call's number is also the number to
        // skip before a fault.
        lab.ClearRequests();
        orderFault();
        Session([&] {
            Save("letter.txt", "second");
            Save("new", longText + "new");
            DeleteFileA((kFolder + "\\unwanted").c_str());
            RemoveDirectoryA((kFolder + "\\unwanted folder").c_str());
        });
        // Collected before the further sessions below add calls of their own.
        std::map<uint16_t, size_t> calls;
        for (const lab::Request& request : lab.Requests()) {
            if (request.target.interfaceId == kAttributeInterface)
                ++calls[request.target.procedure];
        }
        lab.ClearFaults();
        // The fault may have kept the logoff from ending the login.
        lab.LogOut();

        // However Ann's logoff went, the next user gets an empty folder.
        lab.LogIn(kSam);
        EXPECT_EQ(Ask("NPGetHomeDirectory", MAX_PATH), kFolder);
        EXPECT_THAT(NamesIn(kFolder), testing::IsEmpty());
        lab.LogOut();
        ChangeWorkstation();
        std::string found;
        Session([&] {
            // "second" if the change reached the directory, otherwise older content.
            found = Read("letter.txt");
            Save("letter.txt", "third");
            // A file may be missing while it waits on the first workstation, but a part of it must
            // not appear.
            EXPECT_THAT(Read("long"), testing::AnyOf("", longText));
            EXPECT_THAT(Read("new"), testing::AnyOf("", longText + "new"));
        });
        ChangeWorkstation();
        Session([&] {
            EXPECT_EQ(Read("letter.txt"), "third");
            // If "second" was not seen here, both workstations changed the letter independently.
            // The newer "third" keeps the name and "second" survives beside it as a numbered copy.
            if (found != "second") {
                EXPECT_EQ(Read("letter (2).txt"), "second");
            }
            EXPECT_EQ(Read("long"), longText);
            EXPECT_EQ(Read("new"), longText + "new");
        });
        EXPECT_THAT(NamesIn(kFolder), testing::IsEmpty());
        return calls;
    };
    for (const auto& [procedure, count] : run([] {})) {
        const bool isChange = procedure == kWriteAttribute || procedure == kDeleteAttribute;
        // Changes are disturbed at each call. For questions every third call is enough: with 7 of
        // them, the faults begin after 0, 3 and 6.
        for (uint32_t skip = 0; skip < count; skip += isChange ? 1 : 3) {
            SCOPED_TRACE(base::Format("procedure %u, call %u", procedure, skip));
            const lab::Target target{kAttributeInterface, procedure};
            // A change is made though its answer is lost; from a question on, nothing is answered.
            run([&] { isChange ? lab.DelayNext(target, {skip, 2}) : lab.IgnoreNext(target, {skip, UINT32_MAX}); });
        }
    }
}

TEST_F(Roaming, EntriesThatLeaveTheFolderAreSkipped)
{
    uint32_t number = 100'000;
    // These try to leave by "..", by forward slashes, by dots alone, by a stream name, and without
    // the leading backslash, which would put the file beside the folder.
    for (const char* path : {"\\..\\escaped", "\\a/../../escaped", "\\a\\...\\escaped", "\\escaped:stream", "escaped"})
        Store(number++, Entry(1, path, "x"));
    // Fills the path field to its last byte, and is too long for a path once the folder is put
    // before it.
    Store(number++, Entry(1, '\\' + std::string(254, 'u'), "x"));
    // Shorter than the 256 bytes that come before any content.
    Store(number++, "\1\\short");
    Store(number++, Entry(1, "\\deep\\kept", "x"));
    ASSERT_EQ(LogOn(), 0u);
    EXPECT_FALSE(base::FileExists("C:\\windows\\escaped"));
    EXPECT_FALSE(base::FileExists(kFolder + "escaped"));
    LogOff();
    // The skipped entries are also gone from the directory after the logoff. "\deep" had no entry
    // of its own; the folder was made for its file and is now stored too.
    EXPECT_EQ(Stored(), (Lines{Entry(1, "\\deep\\kept", "x"), Entry(2, "\\deep")}));
}

TEST_F(Roaming, WithoutWindowsProfilesTheFilesStayOnTheComputerAndTheirUsers)
{
    windows.WriteDword("UserProfiles", 0);
    const auto useFolder = [&](const char* name) {
        Type(name, PasswordOf(name));
        EXPECT_EQ(LogOn(), 0u);
        EXPECT_EQ(Ask("NPGetHomeDirectory", MAX_PATH), kFolder);
        // Taken before the user's own file is saved, so it shows what the folder held on arrival.
        const Lines found = NamesIn(kFolder);
        // The first three letters make the name, so kAnn gives "of Ann".
        Save(base::Format("of %.3s", name).c_str(), "x");
        LogOff();
        return found;
    };
    EXPECT_THAT(useFolder(kAnn), testing::IsEmpty());
    EXPECT_THAT(useFolder(kSam), testing::IsEmpty());
    // Sam's session in between has neither removed Ann's file nor added his own to her folder.
    EXPECT_THAT(useFolder(kAnn), ElementsAre("of Ann"));
    EXPECT_THAT(Stored(), testing::IsEmpty());
}

} // namespace

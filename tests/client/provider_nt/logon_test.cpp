// A Windows NT logon from beginning to end: the router's notification, the starter, and the security authority.
#include "client/hooks/logon_package/authority.h"
#include "client/providers/last_login.h"
#include "tests/client/provider.h"
#include "tests/client/service/companions.h"
#include "tests/support/window_driver.h"
#include "tests/support/workstation_service.h"

namespace {

using namespace test;
using testing::HasSubstr;

constexpr LUID kSession{0x1234, 5};

/// As the router hands a logon over: counted strings, which are not terminated.
struct InteractiveLogon {
    DWORD kind;
    UNICODE_STRING domain;
    UNICODE_STRING user;
    UNICODE_STRING password;
};

/// The data of every value in a key and below it.
std::string Contents(HKEY root, const std::string& path)
{
    const auto key = base::RegistryKey::Open(root, path);
    std::string contents;
    for (const std::string& name : key.ValueNames()) {
        base::RegistryKey::Value value;
        key.Read(name.c_str(), value);
        contents.append(value.data.begin(), value.data.end());
    }
    for (const std::string& subkey : key.SubkeyNames())
        contents += Contents(root, path + '\\' + subkey);
    return contents;
}

class WindowsLogon : public LoginTest {
protected:
    WindowsLogon()
    {
        settings.WriteDword("UseWindowsNtLogon", 1);
        settings.DeleteValue("InteractiveLuid");
        provider::WriteLastLogin("stale");
    }

    void Notify(const char* user, const std::string& password, const wchar_t* station = L"WinSta0") const
    {
        std::wstring texts = base::Widen(user + password + "junk");
        const USHORT userSize = std::strlen(user) * sizeof(wchar_t);
        const USHORT passwordSize = password.size() * sizeof(wchar_t);
        InteractiveLogon logon{
            2, {}, {userSize, userSize, &texts[0]}, {passwordSize, passwordSize, &texts[std::strlen(user)]}};
        const wchar_t* script = L"";
        EXPECT_EQ(network.Call("NPLogonNotify", &kSession, L"MSV1_0:Interactive", &logon, 0, 0, station, 0, &script),
                  0u);
        EXPECT_EQ(script, nullptr);
    }

    void EndSession(LUID id) const
    {
        base::FindExport<decltype(LsaApLogonTerminated)>(logonPackage.Get(), "LsaApLogonTerminated")(&id);
    }

    const Provider<NETRESOURCEW> network{"ORXNET32.dll"};
    const base::Library logonPackage{LoadLibraryA("ORXLSA.dll")};
    const base::RegistryKey settings = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Login");
};

TEST_F(WindowsLogon, LogsOnToTheNetworkUntilItsSessionEnds)
{
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    Notify("Ann", PasswordOf(kAnn));
    EXPECT_EQ(LoggedInUser(), kAnn);
    EXPECT_EQ(settings.ReadBinary("InteractiveLuid"), FromHex("34120000 05000000"));
    EXPECT_TRUE(TakeProfileEffect());
    const std::string traces = Contents(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar") +
                               Contents(HKEY_CURRENT_USER, "SOFTWARE\\Tolmar") + base::Join(lab::HostCalls(), "") +
                               base::ReadWholeFile("C:\\windows\\ORVEX.INI").value();
    EXPECT_EQ(traces.find(PasswordOf(kAnn)), traces.npos);
    const std::string lastLogin = provider::ReadLastLogin();
    EXPECT_EQ(lastLogin.size(), 24u) << lastLogin;

    EXPECT_EQ(LaunchStarter("/GO").ExitCode(), 0u);
    EXPECT_THAT(StartedCompanions(3), testing::UnorderedElementsAre("POPPRINT.EXE:/START", "POPMSG.EXE:/TOP",
                                                                    "LOGIN.EXE:/PROCPROF:" + lastLogin));
    EXPECT_EQ(provider::ReadLastLogin(), "");

    EndSession({kSession.LowPart, 0});
    EXPECT_EQ(LoggedInUser(), kAnn);
    EndSession(kSession);
    EXPECT_EQ(LoggedInUser(), "");
}

TEST_F(WindowsLogon, AServiceChangesNothingAndAnyOtherLogonEndsTheOldLogin)
{
    lab.LogIn();
    Notify("Ann", PasswordOf(kAnn), L"SvcCtl");
    EndSession({});
    EXPECT_EQ(LoggedInUser(), lab::kAdministrator);
    EXPECT_FALSE(settings.ReadBinary("InteractiveLuid"));

    settings.WriteDword("UseWindowsNtLogon", 0);
    {
        // An event in the place of the lock-out's mutex has every logout refused at once.
        const base::KernelHandle busy(CreateEventA(nullptr, FALSE, FALSE, "__VEV_LOCK_LOGIN__$Admin@Sales@Acme"));
        const ExpectedMessageBox box;
        Notify("Ann", PasswordOf(kAnn));
        EXPECT_THAT(box.Text(), HasSubstr("former user"));
    }
    Notify("Ann", PasswordOf(kAnn));
    EXPECT_EQ(LoggedInUser(), "");
    EXPECT_TRUE(settings.ReadBinary("InteractiveLuid"));
}

TEST_F(WindowsLogon, EveryFailureIsExplainedAndLeavesNobodyLoggedIn)
{
    constexpr lab::Target kFinish = LoginProcedure(23);
    const auto expire = [&] {
        lab.LogIn();
        VEV_DV_SESS* session = nullptr;
        const uint16_t yes = 1;
        VevGetImplicitDvSession(&session);
        ASSERT_EQ(VevSetSDvUserAttrib2(session, kAnn, nullptr, nullptr, nullptr, &yes), VEV_OK);
    };
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { lab.FailNext(kFinish, VEV_LOGIN_REFUSED); }, "password of the user Ann"},
        {[&] { lab.FailNext(kFinish, 1047); }, "at this time"},
        {[&] { lab.IgnoreNext(kFinish, kAlways); }, "(status 163)"},
        {expire, "expired"},
    };
    for (const auto& [prepare, text] : cases) {
        lab.Reset();
        prepare();
        provider::WriteLastLogin("stale");
        const Background logon([&] { Notify("Ann", PasswordOf(kAnn)); });
        EXPECT_THAT(AnswerMessageBox(), HasSubstr(text));
        logon.Join();
        EXPECT_EQ(LoggedInUser(), "");
        EXPECT_EQ(provider::ReadLastLogin(), "");
        EXPECT_FALSE(Window::Find("Orvex Network Logon"));
    }
}

TEST_F(WindowsLogon, WaitsBehindAStatusWindowForAServiceThatIsAboutToStart)
{
    const base::Service service(VEV_WORKSTATION_SERVICE, SERVICE_ALL_ACCESS);
    const auto setStartType = [&](DWORD type) {
        ChangeServiceConfigA(service.Get(), SERVICE_NO_CHANGE, type, SERVICE_NO_CHANGE, nullptr, nullptr, nullptr,
                             nullptr, nullptr, nullptr, nullptr);
    };
    StopWorkstationService();
    {
        const ExpectedMessageBox box;
        Notify("Ann", PasswordOf(kAnn));
        EXPECT_THAT(box.Text(), HasSubstr("service did not start"));
        EXPECT_THAT(lab.Requests(), testing::IsEmpty());
    }

    setStartType(SERVICE_AUTO_START);
    const Background logon([&] { Notify("Ann", PasswordOf(kAnn)); });
    Await("the status window", [] { return IsWindowVisible(FindWindowA(nullptr, "Orvex Network Logon")); });
    StartWorkstationService();
    logon.Join();
    setStartType(SERVICE_DEMAND_START);
    EXPECT_EQ(LoggedInUser(), kAnn);
}

TEST_F(WindowsLogon, ThePackageNamesItselfInOneBlockOfTheAuthoritysHeap)
{
    static std::vector<char> heap;
    const package::DispatchTable authority{.allocateHeap = [](ULONG size) NTAPI -> void* {
        heap.assign(size, 'x');
        return heap.data();
    }};
    STRING* name = nullptr;
    const auto initialize =
        base::FindExport<decltype(LsaApInitializePackage)>(logonPackage.Get(), "LsaApInitializePackage");
    ASSERT_EQ(initialize(1, &authority, nullptr, nullptr, &name), 0);
    EXPECT_EQ(heap.size(), 264u);
    EXPECT_EQ(std::string(name->Buffer, name->Length), "VevLsa");
    EXPECT_EQ(name->Buffer, heap.data() + sizeof *name);
}

} // namespace

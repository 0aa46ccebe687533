// The workstation service, under the real service control manager.
#include "client/redirector/dos_requests.h"
#include "client/redirector/requests.h"
#include "lab/shared/control_pipe.h"
#include "lab/shared/host_calls.h"
#include "lab/shared/workstation.h"
#include "lib/wire/port.h"
#include "orvex/orvex.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"
#include "platform/base/scope_exit.h"
#include "platform/base/sync.h"
#include "tests/api/login/login_test.h"
#include "tests/support/wait.h"
#include "tests/support/workstation_service.h"

#include <ctime>

namespace {

using namespace test;
using testing::ElementsAre;

constexpr char kFilterKey[] = "Software\\Tolmar\\MsgFilter";
constexpr char kCall[] = "0000 0000 0003 0000 0001 ";

/// A registered receiver of network messages.
class Inbox {
public:
    Inbox()
    {
        m_thread = base::StartThread([] { VevPopmsgConnect("INBOX", Take); });
        Await("the receiver to be registered", [] {
            SendLocalMsg("probe", 0);
            return !Drain().empty();
        });
    }

    ~Inbox()
    {
        VevPopmsgDisconnect("INBOX");
        WaitForSingleObject(m_thread.Get(), kPatience);
    }

    /// What has come, once the text `last` has.
    static std::vector<VEV_NETMSG_BODY> Until(std::string_view last)
    {
        std::vector<VEV_NETMSG_BODY> messages;
        Await("the message " + std::string(last), [&] {
            std::ranges::copy(Drain(), std::back_inserter(messages));
            return !messages.empty() && std::string_view(messages.back().text).ends_with(last);
        });
        return messages;
    }

    static std::vector<std::string> TextsUntil(std::string_view last)
    {
        std::vector<std::string> texts;
        for (const VEV_NETMSG_BODY& message : Until(last))
            texts.push_back(message.text);
        return texts;
    }

private:
    static uint32_t WINAPI Take(VEV_NETMSG_BODY* message)
    {
        const std::scoped_lock lock(s_lock);
        s_messages.push_back(*message);
        return 0;
    }

    static std::vector<VEV_NETMSG_BODY> Drain()
    {
        const std::scoped_lock lock(s_lock);
        return std::exchange(s_messages, {});
    }

    static inline base::CriticalSection s_lock;
    static inline std::vector<VEV_NETMSG_BODY> s_messages;
    base::KernelHandle m_thread;
};

void KillLabServer()
{
    ULONG id = 0;
    Await("the lab's pipe", [&] {
        const base::FileHandle pipe(
            CreateFileA(lab::kControlPipe, GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr));
        return pipe && GetNamedPipeServerProcessId(pipe.Get(), &id);
    });
    const base::KernelHandle server(OpenProcess(PROCESS_TERMINATE | SYNCHRONIZE, FALSE, id));
    ASSERT_TRUE(TerminateProcess(server.Get(), 1));
    base::WaitForExit(server.Get());
}

void StartLabServer()
{
    ASSERT_TRUE(base::StartProcess("C:\\Lab\\labserver.exe C:\\Lab\\acme.json", SW_HIDE));
    Await("the new lab server", [] { return WaitNamedPipeA(lab::kControlPipe, 100); });
}

class Service : public LoginTest {
protected:
    Service()
    {
        StartWorkstationService();
        RegDeleteTreeA(HKEY_LOCAL_MACHINE, kFilterKey);
        const auto published =
            base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Computer").ReadBinary("NetAddress").value();
        std::ranges::copy(published, listener.bytes);
        VevOpenSocket(&socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, &self, VEV_ANY_PORT);
    }

    ~Service() override { VevCloseSocket(socket); }

    void Send(const std::string& hex, std::string_view text = "")
    {
        lab::Bytes datagram = FromHex(hex);
        datagram.insert(datagram.end(), text.begin(), text.end());
        VEV_SOCKET_REQ request{.socket = socket, .data = datagram.data(), .length = datagram.size(), .peer = listener};
        ASSERT_EQ(VevSocketSend(&request), VEV_OK);
    }

    void SendText(std::string_view text) { Send(kCall + base::Format("0000 0000 81 %04X", text.size()), text); }

    lab::Bytes Receive()
    {
        lab::Bytes answer(256);
        VEV_SOCKET_REQ request{.socket = socket, .data = answer.data(), .length = answer.size(), .timeout = 300};
        VevSocketReceive(&request);
        answer.resize(request.count);
        return answer;
    }

    uint32_t socket = 0;
    VEV_PORT self{};
    VEV_PORT listener{};
};

TEST_F(Service, MessagesReachTheReceiversWithTheirFlagAndSender)
{
    const Inbox inbox;
    SendText("hello");
    const VEV_NETMSG_BODY hello = inbox.Until("hello").at(0);
    EXPECT_EQ(hello.flags, 0x81);
    EXPECT_EQ(hello.length, 5);
    EXPECT_TRUE(hello.sender == self);
    EXPECT_NEAR(hello.time, std::time(nullptr), 600);

    SendText(std::string(200, 'x'));
    const VEV_NETMSG_BODY cut = inbox.Until("x").at(0);
    EXPECT_EQ(cut.text, std::string(81, 'x'));
    EXPECT_EQ(cut.length, 200);

    VevSendLocalMsg("local");
    const VEV_NETMSG_BODY local = inbox.Until("local").at(0);
    EXPECT_EQ(local.flags, 2);
    EXPECT_TRUE(local.sender == VEV_PORT{});

    lab.LogIn(kAnn);
    ASSERT_EQ(VevSendUserMsg(kAnn, "lunch?"), VEV_OK);
    EXPECT_THAT(inbox.TextsUntil("lunch?"), ElementsAre("From Ann@Sales@Acme: lunch?"));
}

TEST_F(Service, MalformedDatagramsNeitherLeakOldTextNorBlockTheSocket)
{
    const Inbox inbox;
    SendText("a private text");
    Send(kCall + std::string("0000 0000 00 FFFF"), "b");
    Send(kCall + std::string("0000 0001 00 0001"), "c");
    Send(kCall + std::string("0000 0000"));
    Send("0000");
    SendText(std::string(1000, 'd'));
    SendText("end");
    EXPECT_THAT(inbox.TextsUntil("end"), ElementsAre("a private text", "b", std::string(81, 'd'), "end"));
}

TEST_F(Service, InquiriesAreAnswered)
{
    const std::pair<const char*, std::string> cases[] = {
        {"0001", "0002 0000 0000"}, {"0005", "0002 0000 0000"}, {"0006", "0002 0000" + std::string(56, '0')},
        {"0002", "0001 0000 0065"}, {"0007", "0001 0000 0065"},
    };
    for (const auto& [procedure, answer] : cases) {
        Send(kCall + std::string("0004"));
        Send(kCall + std::string(procedure));
        EXPECT_EQ(Receive(), FromHex(answer)) << procedure;
    }

    lab.LogIn(kAnn);
    char user[VEV_NAME_SIZE] = "";
    EXPECT_EQ(VevGetRemoteUserName(&listener, user), VEV_OK);
    EXPECT_STREQ(user, kAnn);

    EXPECT_EQ(InstallOrvexEventLogging(), 0u);
    EXPECT_TRUE(base::RegistryKey::Open(HKEY_LOCAL_MACHINE,
                                        "SYSTEM\\CurrentControlSet\\Services\\EventLog\\System\\OrvexWorkstation"));
}

TEST_F(Service, TheFirstTenFilterPhrasesHoldMessagesBack)
{
    const Inbox inbox;
    const auto filter = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, kFilterKey);
    for (char name = 'a'; name < 'j'; ++name)
        filter.WriteString(std::string(1, name).c_str(), "");
    filter.WriteString("j", "spam");
    filter.WriteString("k", "eggs");
    for (const char* text : {"no spam", "no SPAM", "eggs"})
        SendText(text);
    EXPECT_THAT(inbox.TextsUntil("eggs"), ElementsAre("no SPAM", "eggs"));
}

TEST_F(Service, MailNoticesAlertTheWatchersWithoutUnregisteringThem)
{
    const Inbox inbox;
    const std::pair<const char*, size_t> cases[] = {{"YOU HAVE NEW MAIL UPDATES", 0},
                                                    {"You have new mail from Sam", 1}};
    for (const auto& [notice, delivered] : cases) {
        uint32_t watchers[] = {0, 5};
        char flag = '\0';
        VevSetGlobalVar(VEV_VAR_MAIL_CHANGES, watchers, sizeof watchers);
        VevSetGlobalVar(VEV_VAR_NEW_MAIL, &flag, 1);
        SendText(notice);
        SendText("end");
        EXPECT_EQ(inbox.Until("end").size(), delivered + 1) << notice;
        VevGetGlobalVar(VEV_VAR_MAIL_CHANGES, watchers, sizeof watchers);
        VevGetGlobalVar(VEV_VAR_NEW_MAIL, &flag, 1);
        EXPECT_THAT(watchers, ElementsAre(UINT32_MAX, 5));
        EXPECT_EQ(flag, 'y');
    }
}

TEST_F(Service, TheDesktopHearsOfEachStateAndStoppingLogsOut)
{
    static std::vector<std::string> heard;
    const WNDCLASSA windowClass{.lpfnWndProc =
                                    [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) WINAPI {
                                        for (const char* name : {OXM_START, OXM_PAUSE, OXM_CONTINUE, OXM_STOP}) {
                                            if (message == RegisterWindowMessageA(name))
                                                heard.push_back(name);
                                        }
                                        return DefWindowProcA(window, message, wParam, lParam);
                                    },
                                .lpszClassName = "Hearer"};
    RegisterClassA(&windowClass);
    const base::Handle<HWND, DestroyWindow> window(
        CreateWindowA("Hearer", "", WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr));
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    ASSERT_EQ(VevSetDriveMapping(6, "Docs@Sales@Acme", ""), VEV_OK);

    ControlWorkstationService(SERVICE_CONTROL_PAUSE, SERVICE_PAUSED);
    ControlWorkstationService(SERVICE_CONTROL_CONTINUE, SERVICE_RUNNING);
    ControlWorkstationService(SERVICE_CONTROL_PAUSE, SERVICE_PAUSED);
    StopWorkstationService();
    EXPECT_EQ(LoggedInUser(), "");
    EXPECT_NE(VevGetDriveMapping(6, nullptr, nullptr), VEV_OK);
    EXPECT_EQ(IsOrvexRunning(), 1u);

    StartWorkstationService();
    EXPECT_EQ(IsOrvexRunning(), 0u);
    uint32_t version = 0;
    VevGetGlobalVar(VEV_VAR_SERVICE_VALUE, &version, sizeof version);
    EXPECT_EQ(version, VevGetClientVersionNumber());
    EventuallyPumping([] { return heard.size() == 5 && lab::HostCalls("driver").size() == 2; });
    EXPECT_THAT(heard, ElementsAre(OXM_PAUSE, OXM_CONTINUE, OXM_PAUSE, OXM_STOP, OXM_START));
    EXPECT_THAT(lab::HostCalls("driver"),
                ElementsAre("driver redirector service stopped", "driver redirector service started"));
}

TEST_F(Service, ALogoutTakesTheDrivesBackWhateverTheServiceIsDoing)
{
    const auto logInAndOut = [&] {
        ASSERT_EQ(LogIn(kAnn), VEV_OK);
        ASSERT_EQ(VevSetDriveMapping(6, "Docs@Sales@Acme", ""), VEV_OK);
        ASSERT_EQ(VevPcLogout(), VEV_OK);
        EXPECT_NE(VevGetDriveMapping(6, nullptr, nullptr), VEV_OK);
    };
    StopWorkstationService();
    EXPECT_FALSE(VevIsClientRunning(1));
    logInAndOut();
    StartWorkstationService();
    EXPECT_TRUE(VevIsClientRunning(0)) << "what was found before does not hold any more";
    ControlWorkstationService(SERVICE_CONTROL_PAUSE, SERVICE_PAUSED);
    EXPECT_TRUE(VevIsClientRunning(1));
    logInAndOut();
    ControlWorkstationService(SERVICE_CONTROL_CONTINUE, SERVICE_RUNNING);
}

TEST_F(Service, KillingItInTheMiddleOfARequestHangsNobodyAndTheNextStartWorks)
{
    static base::KernelHandle process;
    SERVICE_STATUS_PROCESS status{};
    DWORD size = 0;
    QueryServiceStatusEx(base::Service(VEV_WORKSTATION_SERVICE, SERVICE_QUERY_STATUS).Get(), SC_STATUS_PROCESS_INFO,
                         reinterpret_cast<BYTE*>(&status), sizeof status, &size);
    process.Reset(OpenProcess(PROCESS_ALL_ACCESS, FALSE, status.dwProcessId));
    ASSERT_TRUE(process);

    const Background receiver([] {
        VevPopmsgConnect("KILLER",
                         [](VEV_NETMSG_BODY*) WINAPI -> uint32_t { return TerminateProcess(process.Get(), 1); });
    });
    Await("the service to die", [] {
        SendLocalMsg("die", 0);
        return base::WaitForExit(process.Get(), 0).has_value();
    });
    receiver.Join();

    // Wine's manager does not notice that a service has died, but believes whoever holds this right.
    constexpr DWORD kSetStatusRight = 0x8000;
    SERVICE_STATUS stopped{SERVICE_WIN32_OWN_PROCESS, SERVICE_STOPPED};
    SetServiceStatus(
        reinterpret_cast<SERVICE_STATUS_HANDLE>(base::Service(VEV_WORKSTATION_SERVICE, kSetStatusRight).Get()),
        &stopped);
    StartWorkstationService();
    const Inbox inbox;
    SendText("back");
    EXPECT_THAT(inbox.TextsUntil("back"), ElementsAre("back"));
}

TEST_F(Service, KillingTheServerInTheMiddleOfARequestHangsNobodyAndItsNextStartWorks)
{
    constexpr lab::Target kProfileEntry = LoginProcedure(4);
    const Inbox inbox;
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    lab.ClearRequests();
    lab.IgnoreNext(kProfileEntry, kAlways);
    lab.SetSilentTick(20);
    const Background request([] {
        char value[VEV_PROFILE_VALUE_SIZE];
        char remark[VEV_PROFILE_TEXT_SIZE];
        EXPECT_NE(VevGetDvProfileEntry(kAnn, "SETMAIL", value, remark), VEV_OK);
    });
    Await("the request to arrive", [&] { return !lab.Requests(kProfileEntry).empty(); });
    KillLabServer();
    // Nobody is left to say that no answer will come.
    lab::FindWorkstation()->tickMilliseconds = 1;
    request.Join();

    EXPECT_EQ(VevPcLogout(), VEV_OK);
    EXPECT_NE(LogIn(kAnn, "any"), VEV_OK);
    EXPECT_EQ(LoggedInUser(), "");

    StartLabServer();
    ASSERT_EQ(LogIn(kAnn), VEV_OK);
    ASSERT_EQ(VevSendUserMsg(kAnn, "back"), VEV_OK);
    EXPECT_THAT(inbox.TextsUntil("back"), ElementsAre("From Ann@Sales@Acme: back"));
}

TEST_F(Service, APortThatIsTakenIsLogged)
{
    StopWorkstationService();
    ASSERT_EQ(StartPopmsgServer(), 0u);
    StartWorkstationService();
    EXPECT_THAT(lab::HostCalls("event"), ElementsAre(testing::HasSubstr("C0000003 \\OrvexPopmsg cannot be opened")));
    StopPopmsgServer();
    StopWorkstationService();
}

TEST_F(Service, RedirectorRequestsKeepOneValueForEachDevice)
{
    using namespace redirector;
    uint32_t value = 7;
    EXPECT_EQ(RedirValueRequest(VEV_RDR_WRITE_VALUE, VEV_RDR_FILE_SERVICE, value), 0);
    EXPECT_EQ(RedirValueRequest(VEV_RDR_READ_VALUE, VEV_RDR_PRINT_SERVICE, value), 0);
    EXPECT_EQ(value, 0u);
    VEV_RDR_REQUEST request{};
    EXPECT_EQ(RedirFileRequest(VEV_RDR_READ_VALUE, VEV_RDR_FILE_SERVICE, request), 0u);
    EXPECT_EQ(request.value, 7u);
    EXPECT_EQ(RedirCloseDevice(), 0u);
    EXPECT_EQ(RedirFileClose(), 0u);

    lab.SetDriversRunning(false);
    const base::ScopeExit restore([&] { lab.SetDriversRunning(true); });
    EXPECT_EQ(RedirRequest(VEV_RDR_COMMAND, VEV_RDR_FILE_SERVICE, request), VEV_NO_REDIRECTOR);
    EXPECT_EQ(RedirFileRequest(VEV_RDR_COMMAND, VEV_RDR_FILE_SERVICE, request), VEV_NO_REDIRECTOR);
}

} // namespace

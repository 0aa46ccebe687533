#include "orvex/client_common.h"
#include "orvex/workstation_service.h"
#include "platform/base/library.h"
#include "platform/base/nt_port.h"
#include "platform/base/process.h"
#include "platform/base/service.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"
#include "tests/support/staged_files.h"
#include "tests/support/wait.h"
#include "tests/support/workstation_service.h"

#include <gmock/gmock.h>

#include <atomic>
#include <list>

namespace test {
namespace {

std::string g_localMessage;
std::atomic<int> g_requestsInService;

constexpr uint32_t kAwaitCompany = 100;
constexpr int kCompany = 4;

int WINAPI ServeRequest(void* data)
{
    auto& request = *static_cast<VEV_WS_REQUEST*>(data);
    if (request.code == VEV_WS_INSTALL_EVENT_LOGGING) {
        request.call.result = 77;
    } else if (request.code == VEV_WS_LOCAL_MESSAGE) {
        // Spelt out in offsets, which the service's other clients rely on.
        g_localMessage = base::Format("%d %s", static_cast<char*>(data)[4], static_cast<char*>(data) + 5);
    } else if (request.code == kAwaitCompany) {
        ++g_requestsInService;
        request.call.result += Eventually([] { return g_requestsInService == kCompany; });
    }
    return request.code != 0;
}

class Requests : public testing::Test {
protected:
    Requests() { test::StopWorkstationService(); }
    ~Requests() override { StopIpServer(&server); }

    uint32_t Start(uint32_t workers) { return StartIpServer(VEV_WS_PORT_NAME, &server, workers, ServeRequest); }

    static uint32_t Call(VEV_WS_REQUEST& request)
    {
        return CallSvc(VEV_WS_PORT_NAME, &request, sizeof request, &request, sizeof request);
    }

    VEV_IP_SERVER server{};
};

TEST_F(Requests, AreAnsweredOnlyWhileTheServerRuns)
{
    EXPECT_EQ(Start(0), 1u);
    EXPECT_EQ(Start(33), 1u);
    EXPECT_EQ(IsOrvexRunning(), 1u);
    EXPECT_EQ(SendLocalMsg("lost", 0), 0u);

    for (const uint32_t workers : {1, 32}) {
        ASSERT_EQ(Start(workers), 0u);
        EXPECT_EQ(IsOrvexRunning(), 0u);
        EXPECT_EQ(InstallOrvexEventLogging(), 77u);
        SendLocalMsg(std::string(100, 'm').c_str(), 3);
        EXPECT_EQ(g_localMessage, "3 " + std::string(82, 'm'));

        VEV_IP_SERVER second;
        EXPECT_EQ(StartIpServer(VEV_WS_PORT_NAME, &second, 1, ServeRequest), uint32_t(base::kNtNameCollision));
        StopIpServer(&server);
        EXPECT_EQ(InstallOrvexEventLogging(), uint32_t(base::kNtNameNotFound));
    }
}

TEST_F(Requests, AreServedSideBySideAndEachCallerGetsItsOwnReply)
{
    g_requestsInService = 0;
    ASSERT_EQ(Start(kCompany), 0u);
    std::vector<base::KernelHandle> callers;
    for (uint32_t caller = 0; caller < kCompany; ++caller) {
        callers.push_back(base::StartThread([caller] {
            VEV_WS_REQUEST request{.code = kAwaitCompany, .call = {caller * 10}};
            EXPECT_EQ(Call(request), 0u);
            EXPECT_EQ(request.call.result, caller * 10 + 1);
        }));
    }
    for (const auto& caller : callers)
        WaitForSingleObject(caller.Get(), INFINITE);
    EXPECT_EQ(IsOrvexRunning(), 0u);
}

TEST_F(Requests, ThatAreNotAnsweredLetTheCallerGo)
{
    const auto doomed = base::StartProcess("port_peer serve");
    ASSERT_TRUE(Eventually([] { return InstallOrvexEventLogging() != uint32_t(base::kNtNameNotFound); }));
    ASSERT_TRUE(base::WaitForExit(doomed.Get(), kPatience));

    ASSERT_EQ(Start(1), 0u);
    VEV_WS_REQUEST unknown{.code = 0, .call = {5}};
    EXPECT_NE(Call(unknown), 0u);
    EXPECT_EQ(unknown.call.result, 5u);
    EXPECT_EQ(IsOrvexRunning(), 0u);
}

VEV_NETMSG Pass(const char* text)
{
    VEV_NETMSG message{};
    base::CopyText(message.body.text, text);
    SendPopmsg(&message);
    return message;
}

/// Signs each message with its letter, and returns the letter as its result.
template <char kLetter>
uint32_t WINAPI Sign(VEV_NETMSG_BODY* message)
{
    base::CopyText(message->text, message->text + std::string(1, kLetter));
    return kLetter;
}

base::KernelHandle g_wakeUp = base::MakeManualEvent();

uint32_t WINAPI SleepOnRequest(VEV_NETMSG_BODY* message)
{
    if (std::string_view(message->text).starts_with("sleep"))
        WaitForSingleObject(g_wakeUp.Get(), INFINITE);
    return Sign<'s'>(message);
}

class Receiver {
public:
    /// Returns once a message comes back with one more signature.
    Receiver(const char* name, VEV_NETMSG_CALLBACK callback)
    {
        const size_t others = strlen(Pass("").body.text);
        m_thread = base::StartThread([=, this] { m_result = VevPopmsgConnect(name, callback); });
        EXPECT_TRUE(Eventually([&] { return strlen(Pass("").body.text) > others; }));
    }

    uint32_t Result() const
    {
        EXPECT_EQ(WaitForSingleObject(m_thread.Get(), kPatience), WAIT_OBJECT_0);
        return m_result;
    }

private:
    uint32_t m_result = 0;
    base::KernelHandle m_thread;
};

class Messages : public testing::Test {
protected:
    Messages()
    {
        test::StopWorkstationService();
        EXPECT_EQ(StartPopmsgServer(), 0u);
    }

    ~Messages() override
    {
        StopPopmsgServer();
        for (const Receiver& receiver : receivers)
            EXPECT_EQ(receiver.Result(), 0u);
    }

    void Register(const char* name, VEV_NETMSG_CALLBACK callback)
    {
        // Receivers of the same tick would go by slot.
        for (const DWORD tick = GetTickCount(); GetTickCount() == tick;)
            Sleep(1);
        receivers.emplace_back(name, callback);
    }

    std::list<Receiver> receivers;
};

TEST_F(Messages, PassThroughTheReceiversNewestFirst)
{
    EXPECT_EQ(Pass("nobody").kind, 0u);
    EXPECT_NE(StartPopmsgServer(), 0u);
    Register(nullptr, Sign<'a'>);
    Register("Second", Sign<'b'>);
    VevPopmsgDisconnect("Stranger");
    VevPopmsgDisconnect(nullptr);
    EXPECT_EQ(receivers.front().Result(), 0u);
    Register("Third", Sign<'c'>); // into the first slot
    Register("Fourth", Sign<'d'>);

    const VEV_NETMSG message = Pass("hello ");
    EXPECT_STREQ(message.body.text, "hello dcb");
    EXPECT_EQ(message.kind, uint32_t{'b'});
}

TEST_F(Messages, ARefusedReceiverLearnsWhy)
{
    std::list<std::string> names;
    for (int number = 0; number < VEV_NETMSG_MAX_RECEIVERS; ++number)
        Register(names.emplace_back(base::Format("Name%d", number)).c_str(), Sign<'x'>);
    EXPECT_EQ(VevPopmsgConnect("NAME3", Sign<'y'>), uint32_t{VEV_NETMSG_NAME_TAKEN});
    EXPECT_EQ(VevPopmsgConnect("Seventeenth", Sign<'y'>), uint32_t{VEV_NETMSG_TABLE_FULL});
    StopPopmsgServer();
    EXPECT_EQ(VevPopmsgConnect("Late", Sign<'y'>), uint32_t(base::kNtNameNotFound));
}

TEST_F(Messages, AReceiverThatDiesLosesNoMessageAndFreesItsName)
{
    Register("Steady", Sign<'a'>);
    const auto doomed = base::StartProcess("port_peer");
    ASSERT_TRUE(Eventually([&] {
        EXPECT_STREQ(Pass("hello ").body.text, "hello a");
        return base::WaitForExit(doomed.Get(), 0).has_value();
    }));
    Register("Doomed", Sign<'b'>);
}

TEST_F(Messages, ALateAnswerIsNotTakenForTheNextMessage)
{
    Register("Steady", Sign<'a'>);
    ResetEvent(g_wakeUp.Get());
    Register("Sleeper", SleepOnRequest);
    EXPECT_STREQ(Pass("sleep ").body.text, "sleep a");
    SetEvent(g_wakeUp.Get());
    EXPECT_STREQ(Pass("next ").body.text, "next sa");
}

TEST(WorkstationService, ItsStateTellsStoppedFromAboutToStart)
{
    auto service = std::make_optional<base::Service>(VEV_WORKSTATION_SERVICE, SERVICE_ALL_ACCESS);
    const auto stop = [&] {
        SERVICE_STATUS status;
        ControlService(service->Get(), SERVICE_CONTROL_STOP, &status);
        return Eventually([&] { return service->Status()->dwCurrentState == SERVICE_STOPPED; });
    };
    EXPECT_EQ(VevStartWorkstation(), 0u);
    EXPECT_EQ(WaitServiceStart(kPatience), uint32_t{VEV_WS_RUNNING});
    ASSERT_TRUE(stop());
    EXPECT_EQ(WaitServiceStart(kPatience), uint32_t{VEV_WS_STOPPED});
    EXPECT_EQ(VevGetWorkstationExitCode(), 0);

    ChangeServiceConfigA(service->Get(), SERVICE_NO_CHANGE, SERVICE_AUTO_START, SERVICE_NO_CHANGE, nullptr, nullptr,
                         nullptr, nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(VevGetWorkstationStatus(), uint32_t{VEV_WS_STARTING});
    EXPECT_EQ(WaitServiceStart(1), uint32_t{VEV_WS_STARTING});
    const auto starter = base::StartThread([] { EXPECT_EQ(VevStartWorkstation(), 0u); });
    EXPECT_EQ(WaitServiceStart(kPatience), uint32_t{VEV_WS_RUNNING});
    WaitForSingleObject(starter.Get(), INFINITE);

    ASSERT_TRUE(stop());
    DeleteService(service->Get());
    service.reset();
    EXPECT_TRUE(Eventually([] { return VevGetWorkstationStatus() == VEV_WS_NOT_INSTALLED; }));
    EXPECT_EQ(VevStartWorkstation(), uint32_t{ERROR_SERVICE_DOES_NOT_EXIST});
    EXPECT_EQ(VevGetWorkstationExitCode(), -1);
}

TEST(ServiceLibrary, DoesNotLoadWhileSetupReplacesFiles)
{
    PlaceCopy("C:\\Orvex\\ORXNT.dll", "C:\\Copies\\second.dll");
    base::KernelHandle lock(CreateSemaphoreA(nullptr, 0, 1, VEV_LIBRARY_LOAD_LOCK));
    EXPECT_FALSE(base::Library(LoadLibraryA("C:\\Copies\\second.dll")));
    lock.Reset();
    EXPECT_TRUE(base::Library(LoadLibraryA("C:\\Copies\\second.dll")));
}

} // namespace
} // namespace test

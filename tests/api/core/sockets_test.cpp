#include "lib/wire/port.h"
#include "orvex/orvex.h"
#include "platform/base/process.h"
#include "platform/base/sync.h"
#include "tests/api/core/peer/peer.h"
#include "tests/support/fenced.h"
#include "tests/support/lab_test.h"
#include "tests/support/wait.h"

#include <atomic>

namespace {

using test::FromHex;

class Sockets : public test::LabTest {
protected:
    ~Sockets() override
    {
        lab.SetDriversRunning(true);
        VevDone();
    }

    VEV_STATUS Open(uint16_t port)
    {
        request = {.data = buffer, .length = sizeof buffer, .timeout = 300};
        return VevOpenSocket(&request.socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, &own, port);
    }

    void SendToSelf(std::string text)
    {
        VEV_SOCKET_REQ send{.socket = request.socket, .data = text.data(), .length = text.size(), .peer = own};
        ASSERT_EQ(VevSocketSend(&send) | send.status, 0u);
    }

    VEV_SOCKET_REQ request;
    VEV_PORT own;
    char buffer[8];
};

TEST_F(Sockets, ADatagramOfAnotherProcessArrivesWithItsSender)
{
    ASSERT_EQ(Open(peer::kPingPort), VEV_OK);
    ASSERT_EQ(base::WaitForExit(base::StartProcess("api_peer ping").Get()), 0u);
    ASSERT_EQ(VevSocketReceive(&request) | request.status, 0u);
    EXPECT_EQ(std::string(buffer, request.count), "ping");
    EXPECT_EQ(request.peer, wire::WithNumber(own, 301));

    request.timeout = 1;
    EXPECT_EQ(VevSocketReceive(&request), VEV_OK);
    EXPECT_EQ(request.status, VEV_TIMED_OUT);
    EXPECT_EQ(Open(peer::kPingPort), VEV_PORT_IN_USE);
}

TEST_F(Sockets, AMissingDriverGivesItsStatusUntilItIsBack)
{
    char name[VEV_NAME_SIZE];
    for (const bool wasOpen : {true, false}) {
        ASSERT_EQ(Open(VEV_ANY_PORT) | VevGetUserName(name), VEV_OK);
        if (!wasOpen)
            VevDone();
        lab.SetDriversRunning(false);
        EXPECT_EQ(Open(VEV_ANY_PORT), VEV_NO_PROTOCOL_STACK);
        EXPECT_THAT(VevGetUserName(name), wasOpen ? testing::Matcher<int>(testing::Ne(VEV_OK)) : VEV_NO_REDIRECTOR);
        lab.SetDriversRunning(true);
    }
    // From another thread, which would block if the failed opening had kept its lock.
    const auto thread = base::StartThread([&] { EXPECT_EQ(Open(VEV_ANY_PORT), VEV_OK); });
    EXPECT_EQ(WaitForSingleObject(thread.Get(), test::kPatience), WAIT_OBJECT_0);
}

TEST_F(Sockets, AnApcDoesNotEndAPendingReceive)
{
    static std::atomic<bool> apcRan;
    lab.LeaveRequestsPending(true);
    ASSERT_EQ(Open(VEV_ANY_PORT), VEV_OK);
    const auto receiver = base::StartThread([&] { EXPECT_EQ(VevSocketReceive(&request), VEV_OK); });
    QueueUserAPC([](ULONG_PTR) WINAPI { apcRan = true; }, receiver.Get(), 0);
    ASSERT_TRUE(test::Eventually([] { return apcRan.load(); }));
    SendToSelf("late");
    WaitForSingleObject(receiver.Get(), INFINITE);
    EXPECT_EQ(std::string(buffer, request.count), "late");
}

TEST_F(Sockets, AWaitingReceiveCanBeCancelled)
{
    ASSERT_EQ(Open(VEV_ANY_PORT), VEV_OK);
    VEV_SOCKET_REQ same = request;
    const auto receiver = base::StartThread([&] { VevSocketReceive(&request); });
    ASSERT_TRUE(test::Eventually([&] {
        VevCancelSocketRequest(&same);
        return WaitForSingleObject(receiver.Get(), 0) == WAIT_OBJECT_0;
    }));
    EXPECT_EQ(request.status, VEV_INTERRUPTED);
}

TEST_F(Sockets, NoticesReachACallbackThatAnyThreadCanCancel)
{
    static std::atomic<uint32_t> noticed;
    ASSERT_EQ(Open(VEV_ANY_PORT), VEV_OK);
    const auto callback = [](uint32_t notice, VEV_STATUS status)
                              WINAPI -> uint16_t { return status == VEV_OK && (noticed = notice); };
    ASSERT_EQ(VevSocketNotify(callback, 0, 0), VEV_OK);
    SendToSelf("news");
    EXPECT_TRUE(test::Eventually([&] { return noticed == request.socket; }));
    EXPECT_EQ(VevSocketNotify(nullptr, 0, 0), VEV_OK);
}

TEST_F(Sockets, AShortBufferGetsTheStartOfTheAdapterAddress)
{
    const test::Fenced<uint8_t> address(4);
    int32_t length = 4;
    EXPECT_EQ(VevGetNicAddress(address, &length), VEV_WOULD_BLOCK);
    EXPECT_EQ(length, 6);
    EXPECT_EQ(lab::Bytes(address.Get(), address.Get() + 4), FromHex("02000012"));
}

TEST(IpSockets, CarryADatagramAndTimeOut)
{
    char text[] = "ip";
    VEV_SOCKET_REQ request{.data = text, .length = 2, .timeout = 300};
    ASSERT_EQ(RpcOpenSocket(&request.socket, VEV_SOCKET_KIND_IP, 1, VEV_ANY_PROTOCOL, &request.peer, 0), VEV_OK);
    std::ranges::copy(FromHex("7f000001"), request.peer.bytes + 4);
    ASSERT_EQ(RpcSocketSend(VEV_SOCKET_KIND_IP, 1, &request), VEV_OK);
    EXPECT_EQ(RpcSocketReceive(VEV_SOCKET_KIND_IP, 1, &request) | request.status, 0u);
    EXPECT_EQ(request.count, 2u);
    request.timeout = 0;
    RpcSocketReceive(VEV_SOCKET_KIND_IP, 1, &request);
    EXPECT_EQ(request.status, VEV_TIMED_OUT);
    EXPECT_EQ(RpcCloseSocket(request.socket, VEV_SOCKET_KIND_IP, 1), VEV_OK);
    EXPECT_EQ(RpcCloseSocket(request.socket, VEV_SOCKET_KIND_IP, 1), VEV_NOT_A_SOCKET);
}

TEST(Ports, KeepTheirStoredLayout)
{
    VEV_PORT port{};
    uint16_t family = VEV_FAMILY_NATIVE;
    const uint32_t network = 1234567;
    const uint16_t subnetwork = 1, number = 0x209;
    VevSetPortFields(&family, &network, &subnetwork, &number, nullptr, nullptr, nullptr, &port);
    EXPECT_THAT(port.bytes, testing::ElementsAreArray(FromHex("0003 0012d687 0001 0209 000000000000")));
    EXPECT_STREQ(VevAddrToStr(&port), "1234567:1[9]");

    family = VEV_FAMILY_IP;
    VevSetPortFields(&family, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, &port);
    EXPECT_THAT(port.bytes, testing::ElementsAreArray(FromHex("0200 0012d687 0001 0209 000000000000")));
    VevSetPortNull(&port);
    EXPECT_EQ(VevComparePorts(&port, nullptr), 1);
}

class Location : public test::LabTest {
protected:
    VEV_STATUS Find(uint32_t lowest, int32_t capacity)
    {
        found.resize(capacity);
        const VEV_STATUS status = FindRevs(VEV_SERVICE_DIRECTORY, 0, 5, lowest, VEV_HIGHEST_REVISION, 0, nullptr, 0,
                                           nullptr, 0, nullptr, 0, nullptr, &capacity, found.data());
        found.resize(capacity);
        return status;
    }

    std::vector<VEV_FOUND_SERVICE> found;
};

TEST_F(Location, CollectsTheServicesOfARevisionRange)
{
    ASSERT_EQ(Find(60000, 5), VEV_OK);
    ASSERT_EQ(found.size(), 2u);
    EXPECT_EQ(found[1].revision, 85650u);
    EXPECT_EQ(found[1].port, lab.PortOf("S2", VEV_SERVICE_DIRECTORY));
    ASSERT_EQ(Find(60000, 1), VEV_OK);
    EXPECT_EQ(found.size(), 1u);
    EXPECT_EQ(Find(90000, 5), VEV_TIMED_OUT);
    EXPECT_TRUE(found.empty());
}

TEST_F(Location, AnEasySearchFallsBackOnOlderServers)
{
    lab.SetServerUp("S1", false);
    lab.SetRevision("S2", 41000);
    VEV_PORT port;
    ASSERT_EQ(VevEasyFindSvc(VEV_SERVICE_DIRECTORY, &port), VEV_OK);
    EXPECT_EQ(port, lab.PortOf("S2", VEV_SERVICE_DIRECTORY));
}

} // namespace

#include "lib/wire/port.h"
#include "lib/wire/rpc.h"
#include "orvex/orvex.h"
#include "platform/base/sync.h"
#include "tests/support/lab_test.h"
#include "tests/support/sweep.h"
#include "tests/support/wait.h"

namespace {

using lab::kEcho;
using test::FromHex;

constexpr rpc::Procedure kEchoProcedure{{kEcho.interfaceId}, kEcho.procedure, 300_ticks};

Status Echo(const VEV_PORT& port, const std::string& text)
{
    std::string answer;
    const Status status = rpc::Call(port, kEchoProcedure, rpc::In(wire::Text(text, UINT16_MAX)),
                                    rpc::Out(wire::Text(answer, UINT16_MAX)));
    EXPECT_TRUE(status != VEV_OK || answer == text) << answer;
    return status;
}

class RemoteCall : public test::LabTest {
protected:
    const VEV_PORT echo = lab.PortOf("S2", lab::kEchoPort);
};

TEST_F(RemoteCall, SendsTheHeaderAndTheFields)
{
    ASSERT_EQ(Echo(echo, "abc"), VEV_OK);
    EXPECT_EQ(rpc::Call(echo, {{VEV_RPC_STATUS_INTERFACE, 2}, 7, 5_ticks}, rpc::In()), VEV_NO_SUCH_PROCEDURE);

    const auto requests = lab.Requests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].server, "S2");
    EXPECT_EQ(requests[0].body, FromHex("0003 616263 00"));
    EXPECT_EQ(requests[1].target, (lab::Target{VEV_RPC_STATUS_INTERFACE, 7}));
    EXPECT_EQ(requests[1].version, 2);
}

TEST_F(RemoteCall, RepliesOfAnySizeArriveWholeWhetherOrNotTheDriverPends)
{
    for (const bool pending : {false, true}) {
        lab.LeaveRequestsPending(pending);
        for (const size_t size : {10, 3000, 100, 20000, 1494, 1495})
            EXPECT_EQ(Echo(echo, std::string(size, 'x')), VEV_OK) << size;
    }
}

TEST_F(RemoteCall, AReplyThatComesTooLateIsNotTakenForTheNextCalls)
{
    lab.DelayNext(kEcho);
    EXPECT_EQ(Echo(echo, "late"), VEV_TIMED_OUT);
    EXPECT_EQ(Echo(echo, "next"), VEV_OK);
}

TEST_F(RemoteCall, AReplyThatNobodyAwaitsIsNotTakenForTheNextCalls)
{
    constexpr rpc::Procedure kUnawaited{kEchoProcedure.owner, kEchoProcedure.number, rpc::kNoReply};
    EXPECT_EQ(rpc::Call(echo, kUnawaited, rpc::In("unawaited")), VEV_OK);
    EXPECT_EQ(Echo(echo, "next"), VEV_OK);
}

TEST_F(RemoteCall, EachBadReplyGivesItsStatusAndTheNextCallWorks)
{
    const std::pair<const char*, Status> kCases[] = {
        {"0001 0000 0065", 101},
        {"0003 0000 03f5", 1013},
        {"0003 0000 0000", 107},
        {"0001 0000 0000", 107},
        {"0003 0000", 107},
        {"0002 00", 107},
        {"00", 107},
        {"", 107},
        {"0002 0000", 107},
        {"0002 0000 0009 6162", 107},
    };
    for (const auto& [reply, status] : kCases) {
        lab.ReplaceNext(kEcho, reply);
        EXPECT_EQ(Echo(echo, "ab"), status) << reply;
        EXPECT_EQ(Echo(echo, "ab"), VEV_OK);
    }
}

TEST_F(RemoteCall, AMessageOfAnotherTypeIsPassedOver)
{
    lab.ReplaceNext(kEcho, "000d 0001");
    lab.SetTick(1);
    EXPECT_EQ(Echo(echo, "ab"), VEV_TIMED_OUT);
}

TEST_F(RemoteCall, OnlyTheCalledMachineCanAnswer)
{
    lab.ForgeNext(kEcho, "0002 0000 0006 666f72676564 00");
    EXPECT_EQ(Echo(echo, "ab"), VEV_OK);
}

TEST_F(RemoteCall, ANeighbourThatKeepsSendingDoesNotHoldIt)
{
    std::atomic<bool> hasEnded = false;
    const auto neighbour = base::StartThread([&] {
        VEV_PORT own;
        uint32_t socket;
        ASSERT_EQ(VevOpenSocket(&socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, &own, 0), VEV_OK);
        constexpr ULONGLONG kPatience = 10'000;
        for (const ULONGLONG start = GetTickCount64(); !hasEnded && GetTickCount64() - start < kPatience;) {
            for (uint16_t number = 1; number <= wire::kPortNumberMask; ++number) {
                VEV_SOCKET_REQ request{.socket = socket, .peer = wire::WithNumber(own, number)};
                VevSocketSend(&request);
            }
        }
        EXPECT_TRUE(hasEnded);
        VevCloseSocket(socket);
    });
    lab.IgnoreNext(kEcho);
    lab.SetSilentTick(200);
    EXPECT_EQ(rpc::Call(echo, {kEchoProcedure.owner, kEchoProcedure.number, 5_ticks}, rpc::In()), VEV_TIMED_OUT);
    hasEnded = true;
    WaitForSingleObject(neighbour.Get(), INFINITE);
}

TEST_F(RemoteCall, ALoginDoesNotTakeTheSocketOfACallInProgress)
{
    lab.IgnoreNext(kEcho);
    lab.SetSilentTick(5);
    const auto waiting = base::StartThread([&] { EXPECT_EQ(Echo(echo, "ab"), VEV_TIMED_OUT); });
    EXPECT_TRUE(test::Eventually([&] { return !lab.Requests(kEcho).empty(); }));
    lab.LogIn();
    EXPECT_EQ(VevUserLogout(), VEV_OK);
    WaitForSingleObject(waiting.Get(), INFINITE);
}

TEST_F(RemoteCall, AServiceThatIsNotThereGivesTheNetworksStatus)
{
    lab.IgnoreNext(kEcho);
    EXPECT_EQ(Echo(echo, "ab"), VEV_TIMED_OUT);
    EXPECT_EQ(Echo(wire::WithNumber(echo, 101), "ab"), VEV_NO_SUCH_PORT);
    EXPECT_EQ(Echo(wire::ServerPort(77, lab::kEchoPort), "ab"), VEV_UNREACHABLE);
    lab.SetDriversRunning(false);
    EXPECT_EQ(Echo(echo, "ab"), VEV_NO_PROTOCOL_STACK);
}

TEST_F(RemoteCall, ToAnIpPortTravelsOnAnIpSocket)
{
    uint8_t message[64];
    VEV_SOCKET_REQ served{.data = message, .length = sizeof message, .timeout = 300};
    VEV_PORT port;
    ASSERT_EQ(RpcOpenSocket(&served.socket, VEV_FAMILY_IP, 1, VEV_ANY_PROTOCOL, &port, VEV_ANY_PORT), VEV_OK);
    std::ranges::copy(FromHex("7f000001"), port.bytes + 4);
    const auto server = base::StartThread([&] {
        RpcSocketReceive(VEV_FAMILY_IP, 1, &served);
        served.length = VevReject(message, VEV_DV_BUSY);
        RpcSocketSend(VEV_FAMILY_IP, 1, &served);
    });

    EXPECT_EQ(Echo(port, "abc"), VEV_DV_BUSY);
    WaitForSingleObject(server.Get(), INFINITE);
    RpcCloseSocket(served.socket, VEV_FAMILY_IP, 1);
}

TEST_F(RemoteCall, AStaleCachedSocketIsReplaced)
{
    ASSERT_EQ(Echo(echo, "ab"), VEV_OK);
    ASSERT_EQ(VevThreadDoneEx(0), VEV_OK);
    EXPECT_EQ(Echo(echo, "cd"), VEV_OK);
}

TEST_F(RemoteCall, TwentySocketsCanBeBusyAndAnIdleOneIsGivenUp)
{
    VevDone();
    std::vector<uint32_t> sockets(20);
    for (uint16_t number = 1; uint32_t & socket : sockets) {
        const VEV_PORT destination = wire::WithNumber(echo, number++);
        ASSERT_EQ(v__locate(VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, &destination, &socket, 0), VEV_OK);
    }
    EXPECT_EQ(Echo(echo, "ab"), VEV_ALL_SOCKETS_BUSY);
    v__release(sockets[4], VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM);
    EXPECT_EQ(Echo(echo, "ab"), VEV_OK);
    EXPECT_EQ(VevCloseSocket(sockets[4]), VEV_NOT_A_SOCKET);
    VevDone();
}

TEST_F(RemoteCall, SurvivesDamagedReplies)
{
    test::Sweep({{"echo", kEcho, [&] {
                      const test::Fenced<char> answer(8);
                      return rpc::Call(echo, kEchoProcedure, rpc::In("a longer text"),
                                       rpc::Out(wire::Text(answer.Get(), 8)));
                  }}});
}

TEST(Marshallers, CutTextsButKeepTheirPlace)
{
    lab::Bytes buffer(8, 0xEE);
    EXPECT_EQ(_PString("abc", buffer.data(), VEV_MARSHAL_WRITE, 64), 6);
    EXPECT_EQ(buffer, FromHex("0003 616263 00 eeee"));
    EXPECT_EQ(_PString(std::string(70, 'x').c_str(), nullptr, VEV_MARSHAL_COUNT, 64), 66);

    buffer = FromHex("0005 6162636465 00");
    const test::Fenced<char> text(3);
    EXPECT_EQ(_UString(text, buffer.data(), VEV_MARSHAL_WRITE, 3), 8);
    EXPECT_STREQ(text, "ab");

    char* allocated = nullptr;
    EXPECT_EQ(_PtrUString(&allocated, buffer.data(), VEV_MARSHAL_WRITE, 5), 8);
    EXPECT_EQ(_PtrPString(allocated, buffer.data(), VEV_MARSHAL_WRITE_AND_FREE, 64), 6);
    EXPECT_EQ(buffer, FromHex("0004 61626364 6500"));

    uint16_t error = VEV_NO_MEMORY;
    EXPECT_EQ(_PStringPE("z", buffer.data(), VEV_MARSHAL_WRITE, 64, &error), 0);
    _Header(buffer.data(), VEV_RPC_REJECTION, 0, 101);
    EXPECT_EQ(buffer, FromHex("0001 0000 0065 6500"));
}

} // namespace

#include "orvex/workstation_service.h"
#include "tests/client/dos_box/dos_test.h"

#include <atomic>

namespace test {
namespace {

using testing::Contains;
using testing::ElementsAre;

class DosSockets : public DosTest {
protected:
    DosSockets()
    {
        EXPECT_EQ(program.Socket(VEV_OP_OPEN_SESSION), 0);
        socket = program.OpenSocket();
    }

    dos::SocketRecord& RecordAt(uint16_t offset) const { return program.Near<dos::SocketRecord>(offset); }
    void Send(std::string_view text) { ASSERT_EQ(program.Socket(VEV_OP_SEND, program.PutSend(socket, text)), 0); }
    uint16_t Post()
    {
        const uint16_t record = program.PutReceive(socket, dos::kLeavePending);
        EXPECT_EQ(program.Socket(VEV_OP_RECEIVE, record), 0);
        return record;
    }

    lab::DosProgram::OpenedSocket socket;
};

TEST_F(DosSockets, ANoticeFillsTheRecordAndRaisesOneInterruptOnceItHasSomewhereToGo)
{
    static std::atomic<int> interrupts;
    static dos::NotificationRecord* notification;
    program.machine.interruptHandler = [] { notification->answer = 77, ++interrupts; };
    const auto answered = [](const char* answer) {
        Await(answer, [&] { return std::ranges::count(lab::HostCalls(), answer) > 0; });
    };
    const uint16_t routine = program.PutRecord(dos::NotifyRecord{0x1234, 0x5678});
    ASSERT_EQ(program.Socket(VEV_OP_NOTIFY, routine, 0x2000), 0);

    const uint16_t early = Post();
    Send("early");
    Await("the datagram", [&] { return RecordAt(early).count == 5; });
    answered("driver stack answer 10");
    EXPECT_EQ(interrupts, 0);
    EXPECT_EQ(std::string(program.machine.memory, 18), std::string(18, '\0'));

    notification = &program.Near<dos::NotificationRecord>(AtEnd(18));
    program.Call("ORXVDDRegisterInit", {.ax = AtEnd(18)});
    lab.LeaveRequestsPending(true);
    const uint16_t record = Post();
    Send("ping");
    answered("driver stack answer 77");
    EXPECT_EQ(interrupts, 1);
    EXPECT_STREQ(program.Received(record), "ping");
    EXPECT_EQ(std::memcmp(&RecordAt(record).peer, &socket.address, sizeof socket.address), 0);
    EXPECT_EQ(uint32_t{notification->key}, program.Far(record).Packed());
    EXPECT_EQ(lab::Bytes(program.TextAt(-10), program.TextAt(-10) + 10), FromHex("78560090 34120020 0090"));

    EXPECT_EQ(program.Socket(VEV_OP_NOTIFY, program.PutRecord(dos::NotifyRecord{})), 51);
}

TEST_F(DosSockets, PendingRequestsAreTakenOrCancelledAndThereAreFiftyAtMost)
{
    Send("at once");
    const uint16_t waited = program.PutReceive(socket);
    ASSERT_EQ(program.Socket(VEV_OP_RECEIVE, waited), 0);
    EXPECT_STREQ(program.Received(waited), "at once");

    // The driver refuses to cancel what it has sent, so the block must stay until it is taken.
    const uint16_t sent = program.PutSend(socket, "later", dos::kLeavePending);
    ASSERT_EQ(program.Socket(VEV_OP_SEND, sent), 0);
    EXPECT_NE(program.Socket(VEV_OP_CANCEL, sent), 0);
    ASSERT_EQ(program.Socket(VEV_OP_WAIT, AtEnd(2)), 0);
    EXPECT_EQ(program.Near<uint16_t>(-2), sent);

    std::vector<uint16_t> posted;
    while (posted.size() < 50)
        posted.push_back(Post());
    const auto refused = [&](uint16_t opcode, uint16_t record, const char* text) {
        const ExpectedMessageBox box;
        const uint16_t result = program.Socket(opcode, record);
        EXPECT_EQ(box.Text(), text);
        return result;
    };
    EXPECT_EQ(refused(VEV_OP_RECEIVE, waited, "Out of Sockreq Control Blocks."), 162);
    EXPECT_EQ(program.Socket(VEV_OP_CANCEL, posted[7]), 0);
    EXPECT_EQ(refused(VEV_OP_CANCEL, posted[7], "FreeSockreqCB failed to locate CB."), 153);
    RecordAt(sent).flags = dos::kVectored;
    EXPECT_EQ(refused(VEV_OP_SEND, sent, "Received invalid vectored I/O buffer count."), 153);
    Post();

    Await("the datagram", [&] { return program.Socket(VEV_OP_WAIT, AtEnd(2)) == 0; });
    EXPECT_STREQ(program.Received(program.Near<uint16_t>(-2)), "later");
}

TEST_F(DosSockets, AReceiveWithoutATimeOutWaitsForAsLongAsItTakes)
{
    lab.SetTick(0);
    const uint16_t record = program.PutReceive(socket, dos::kLeavePending);
    RecordAt(record).timeout = 0xFFFF;
    ASSERT_EQ(program.Socket(VEV_OP_RECEIVE, record), 0);
    EXPECT_NE(program.Socket(VEV_OP_WAIT, AtEnd(2)), 0);
    Send("at last");
    Await("the datagram", [&] { return program.Socket(VEV_OP_WAIT, AtEnd(2)) == 0; });
    EXPECT_STREQ(program.Received(record), "at last");
}

TEST_F(DosSockets, VectorsTravelInBothFormsAndStayInsideTheProgramsMemory)
{
    const uint16_t pieces = program.PutRecord(
        std::array<dos::BufferEntry, 2>{{{{0, program.Put("vec")}, 3}, {{kSegment, program.Put("tor")}, 3}}});
    const uint16_t send =
        program.PutRecord(dos::SocketRecord{0, 0, socket.number, pieces, 2, dos::kVectored, socket.address});
    ASSERT_EQ(program.Socket(VEV_OP_SEND, send), 0);

    const uint16_t head = program.Reserve(3);
    const uint16_t rooms =
        program.PutRecord(std::array<dos::BufferEntry, 2>{{{{head, kSegment}, 2}, {{AtEnd(4), kSegment}, 4}}});
    const uint16_t receive = program.PutRecord(dos::SocketRecord{.socket = socket.number,
                                                                 .length = 2,
                                                                 .flags = dos::kVectored,
                                                                 .timeout = 300,
                                                                 .shortFormBuffer = program.Far(rooms)});
    const uint16_t block =
        program.PutRecord(dos::RequestBlock{.opcode = VEV_OP_RECEIVE, .record = program.Far(receive)});
    ASSERT_EQ(program.Call("ORXVTolInt", {.bx = block, .cx = kSegment, .gs = 15}).ax, 0);
    EXPECT_EQ(program.TextAt(head) + BytesAt(-4, 4), "vector");

    program.Near<dos::BufferEntry>(pieces).length = 0xFFFF;
    EXPECT_EQ(program.Socket(VEV_OP_SEND, send), 153);
    EXPECT_EQ(program.Socket(VEV_OP_RECEIVE, program.PutRecord(dos::SocketRecord{0, 0, socket.number, AtEnd(4), 5})),
              153);
    EXPECT_EQ(program.Socket(VEV_OP_OPEN_SOCKET, -19), 153);
    EXPECT_EQ(program.Call("ORXVTolInt", {.bx = uint16_t(-15), .gs = 1}).ax, 153);

    const dos::OpenRecord open{AtEnd(2), VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, program.Reserve(16)};
    ASSERT_EQ(program.Socket(VEV_OP_OPEN_SOCKET, program.PutRecord(open)), 0);
    EXPECT_EQ(program.Socket(VEV_OP_CLOSE_SOCKET, -2), 0);
    EXPECT_EQ(program.Socket(VEV_OP_NIC_ADDRESS, AtEnd(8)), 0);
    EXPECT_EQ(program.Near<uint16_t>(-8), 6);
    EXPECT_THAT((std::array{program.Socket(21), program.Socket(6), program.Socket(9), program.Socket(12, AtEnd(2))}),
                ElementsAre(0, 153, 164, 0));
}

TEST_F(DosSockets, EachProcessLosesOnlyItsOwnSockets)
{
    const auto closeGives = [&](uint16_t number) {
        return program.Socket(VEV_OP_CLOSE_SOCKET, program.PutRecord(number));
    };
    {
        lab::DosProgram stranger(0x2000);
        EXPECT_EQ(stranger.Socket(VEV_OP_CLOSE_SOCKET, stranger.PutRecord(socket.number)), 162);
    }
    EXPECT_THAT(lab::HostCalls("driver stack done"), ElementsAre());

    uint16_t foreign;
    {
        lab::DosProgram other(0x3000);
        const uint16_t block =
            other.PutRecord(dos::RequestBlock{VEV_OP_OPEN_SESSION, dos::RequestBlock::kCarriesProcess});
        const auto number = [&] {
            other.Call("ORXVTolInt", {.bx = block, .gs = 1});
            return other.Near<dos::RequestBlock>(block).process;
        };
        const uint16_t first = number();
        EXPECT_EQ(number(), first + 1);
        EXPECT_THAT(lab::HostCalls("driver stack done"), ElementsAre("driver stack done " + std::to_string(first)));
        foreign = other.OpenSocket().number;
    }
    EXPECT_EQ(closeGives(foreign), VEV_NOT_A_SOCKET);
    EXPECT_EQ(closeGives(socket.number), 0);

    HWND listener = nullptr;
    Await("the library's window", [&] { return listener = FindWindowA("ORXVDD_LISTEN", nullptr); });
    SendMessageA(listener, RegisterWindowMessageA(OXM_STOP), 0, 0);
    EXPECT_THAT(lab::HostCalls(), Contains("driver stack done 0"));
    EXPECT_EQ(closeGives(socket.number), 162);
}

} // namespace
} // namespace test

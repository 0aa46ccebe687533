// Plays one DOS program that uses the network: it maps a drive, lists the redirections, asks for the client's version
// and sends itself a datagram, whose arrival an interrupt announces.
#include "lab/hosts/dos_box/dos_program.h"
#include "platform/base/sync.h"

#include <cstdio>

namespace {

using namespace std::literals;

void Require(uint16_t result, const char* step)
{
    if (result != 0)
        throw std::runtime_error("cannot "s + step + " (result " + std::to_string(result) + ')');
}

void ShowDrives(lab::DosProgram& program)
{
    // The view includes the written zero and Put leaves room for another, so the target ends in
    // two zeros. The first text takes 0x100 to 0x102, the second starts at 0x103, and the next
    // free offset is 0x114.
    const lab::Registers mapping{.dx = 0x5F03, .si = program.Put("G:"), .di = program.Put("Docs@Sales@Acme\0"sv)};
    Require(program.Call("ORXVInt21", mapping).ax, "map the drive");

    const uint16_t local = program.Reserve(16);
    const uint16_t remote = program.Reserve(128);
    // Asks for entries 0, 1, 2 and so on until the carry flag reports that there are no more.
    for (uint16_t entry = 0;; ++entry) {
        const lab::Registers answer = program.Call("ORXVInt21", {.bx = entry, .dx = 0x5F02, .si = local, .di = remote});
        if (answer.carry)
            return;
        std::printf("%s is %s (BX %u)\n", program.TextAt(local), program.TextAt(remote), answer.bx);
    }
}

void ShowVersion(lab::DosProgram& program)
{
    constexpr uint16_t kLength = 6;
    const uint16_t text = program.Reserve(kLength);
    Require(program.Call("ORXVTolInt", {.cx = kLength, .di = text, .gs = 0x0500}).ax, "read the version");
    std::printf("Version %s\n", program.TextAt(text));
}

void Ping(lab::DosProgram& program)
{
    constexpr DWORD kPatience = 60'000;
    // Static, so that the handler below can use it without a capture; a lambda with one would not
    // convert to the plain function pointer that the machine holds.
    static const base::KernelHandle interrupted = base::MakeAutoEvent();
    program.machine.interruptHandler = [] { SetEvent(interrupted.Get()); };
    const uint16_t notification = program.Reserve(sizeof(dos::NotificationRecord));
    program.Call("ORXVDDRegisterInit", {.ax = notification});

    Require(program.Socket(VEV_OP_OPEN_SESSION), "register");
    Require(program.Socket(VEV_OP_NOTIFY, program.PutRecord(dos::NotifyRecord{}), program.segment), "be notified");
    const auto socket = program.OpenSocket();
    // The receive is left pending before the send, so that it is the arrival of the datagram that
    // completes it. The send goes to the socket's own address.
    Require(program.Socket(VEV_OP_RECEIVE, program.PutReceive(socket, dos::kLeavePending)), "receive");
    Require(program.Socket(VEV_OP_SEND, program.PutSend(socket, "ping")), "send");

    // Success is 0. A timeout is 258, which still differs from 0 after narrowing to 16 bits, so
    // Require throws.
    Require(WaitForSingleObject(interrupted.Get(), kPatience), "wait for the interrupt");
    // Socket uses the far address of the request's record as its key, so the low word is the
    // offset at which Received finds that record.
    const uint32_t key = program.Near<dos::NotificationRecord>(notification).key;
    std::printf("Interrupt for request %04X:%04X: %s\n", HIWORD(key), LOWORD(key), program.Received(LOWORD(key)));
}

} // namespace

int main()
{
    try {
        // Segment 0x1000 covers 0x10000 to 0x1FFFF, well inside the emulator's memory.
        lab::DosProgram program(0x1000);
        ShowDrives(program);
        ShowVersion(program);
        Ping(program);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "ntvdm: %s\n", failure.what());
        return 1;
    }
}

#include "client/hooks/dos_device/sockets/processes.h"

#include "client/hooks/dos_device/sockets/control_blocks.h"
#include "client/hooks/dos_device/sockets/notifications.h"
#include "client/hooks/dos_device/sockets/relay.h"
#include "client/hooks/dos_device/sockets/stack_device.h"
#include "platform/base/immortal.h"

#include <algorithm>
#include <list>

namespace dos {
namespace {

struct Process {
    uint16_t program = 0;
    uint16_t data = 0;
    /// 0 until it registers.
    uint16_t number = 0;
};

constexpr uint16_t kFirstNumber = 2;

/// The newest first.
base::Immortal<std::list<Process>> g_processes;
uint16_t g_nextNumber = kFirstNumber;

Process* FindProcess(const auto& matches)
{
    const auto found = std::ranges::find_if(*g_processes, matches);
    return found == g_processes->end() ? nullptr : &*found;
}

Process* WithProgram(uint16_t program)
{
    return FindProcess([&](const Process& process) { return process.program == program; });
}

Process* WithData(uint16_t data)
{
    return FindProcess([&](const Process& process) { return process.number && process.data == data; });
}

void CancelRegistration(Process& process)
{
    // To the driver, number 0 is the whole box.
    const uint16_t number = std::exchange(process.number, 0);
    if (number == 0)
        return;
    StopNotifications(number);
    CallStack(VEV_OP_DONE, number);
    FreeBlocksOf(number);
}

/// After the count has gone round, a resident program may still have its number.
uint16_t NewNumber()
{
    while (g_nextNumber < kFirstNumber || IsRegistered(g_nextNumber))
        ++g_nextNumber;
    return g_nextNumber++;
}

} // namespace

void AddProcess(uint16_t program)
{
    const auto lock = LockRelay();
    if (!WithProgram(program))
        g_processes->push_front({program});
}

void EndProcess(uint16_t program)
{
    auto lock = LockRelay();
    Process* process = WithProgram(program);
    if (!process) {
        lock.unlock();
        return Tell("Delete PDB failed.");
    }
    CancelRegistration(*process);
    g_processes->remove_if([&](const Process& listed) { return &listed == process; });
}

Result RegisterProcess(uint16_t program, uint16_t data, uint16_t& number)
{
    const auto lock = LockRelay();
    Process* process = program ? WithProgram(program) : WithData(data);
    if (!process)
        process = &g_processes->emplace_front(program);
    CancelRegistration(*process);
    process->data = data;
    process->number = number = NewNumber();
    return CallStack(VEV_OP_OPEN_SESSION, number);
}

uint16_t ProcessWithData(uint16_t data)
{
    const auto lock = LockRelay();
    const Process* process = WithData(data);
    return process ? process->number : 0;
}

bool IsRegistered(uint16_t number)
{
    const auto lock = LockRelay();
    return number != 0 && std::ranges::count(*g_processes, number, &Process::number);
}

void CloseSockets()
{
    const auto lock = LockRelay();
    ForgetNotifications();
    CloseStack();
    FreeBlocksOf(0);
    for (Process& process : *g_processes)
        process.number = 0;
}

} // namespace dos

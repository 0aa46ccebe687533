#include "lab/shared/workstation.h"

#include "platform/base/fixed_string.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace lab {
namespace {

constexpr char kMappingName[] = "Global\\OrvexLabWorkstation";
constexpr char kMutexName[] = "Global\\OrvexLabWorkstationLock";
constexpr char kServerMarkName[] = "Global\\OrvexLabServerRuns";

struct Block {
    base::FixedString<32> name;
    size_t offset;
};

struct Memory {
    Workstation workstation;
    Block blocks[32];
    size_t blockCount;
    size_t used;
    alignas(8) uint8_t space[16 << 20];
};

std::atomic<Memory*> memory;

/// The view and the handle stay for the life of the process. The name lasts only as long as a handle does, and by it
/// the successor of a killed server finds the programs that still run.
Memory* Map(HANDLE mapping)
{
    return !mapping ? nullptr : static_cast<Memory*>(MapViewOfFile(mapping, FILE_MAP_WRITE, 0, 0, sizeof(Memory)));
}

HANDLE Mutex()
{
    static const HANDLE mutex = CreateMutexA(base::OpenToEveryone(), FALSE, kMutexName);
    return mutex;
}

/// Variables are read for nearly every call, too often for a kernel object.
void CopyUnder(std::atomic_flag& busy, void* destination, const void* source, size_t size)
{
    // No copy takes this long, unless its process was killed in the middle.
    constexpr DWORD kAbandonedAfter = 5000;
    const DWORD start = GetTickCount();
    while (busy.test_and_set(std::memory_order_acquire) && GetTickCount() - start < kAbandonedAfter)
        SwitchToThread();
    std::memcpy(destination, source, std::min(size, Variable::kSize));
    busy.clear(std::memory_order_release);
}

} // namespace

void Variable::Read(void* buffer, size_t size)
{
    CopyUnder(m_busy, buffer, m_bytes, size);
}

void Variable::Write(const void* data, size_t size)
{
    CopyUnder(m_busy, m_bytes, data, size);
}

Workstation* FindWorkstation()
{
    if (!memory)
        memory = Map(OpenFileMappingA(FILE_MAP_WRITE, FALSE, kMappingName));
    return memory ? &memory.load()->workstation : nullptr;
}

Workstation& CreateWorkstation()
{
    static const base::KernelHandle mark(CreateEventA(base::OpenToEveryone(), TRUE, FALSE, kServerMarkName));
    if (!mark || GetLastError() == ERROR_ALREADY_EXISTS)
        throw std::runtime_error("this workstation already has a lab");
    memory = Map(CreateFileMappingA(INVALID_HANDLE_VALUE, base::OpenToEveryone(), PAGE_READWRITE, 0, sizeof(Memory),
                                    kMappingName));
    if (!memory)
        throw std::runtime_error("no shared memory for the workstation");
    return memory.load()->workstation;
}

void ClearWorkstation()
{
    const WorkstationLock lock;
    const uint8_t zeros[Variable::kSize] = {};
    for (Variable& variable : memory.load()->workstation.variables)
        variable.Write(zeros, sizeof zeros);
    std::memset(memory.load()->space, 0, memory.load()->used);
}

void* FindSharedBlock(const char* name, size_t size)
{
    const WorkstationLock lock;
    if (!FindWorkstation())
        throw std::runtime_error("no lab is running");
    Memory& shared = *memory;
    for (const Block& block : std::span(shared.blocks, shared.blockCount)) {
        if (block.name == name)
            return shared.space + block.offset;
    }
    if (shared.blockCount == std::size(shared.blocks) || size > sizeof shared.space - shared.used)
        throw std::length_error("the workstation's shared memory is full");
    shared.blocks[shared.blockCount++] = {name, shared.used};
    return shared.space + std::exchange(shared.used, shared.used + (size + 7) / 8 * 8);
}

WorkstationLock::WorkstationLock() : MutexHold(Mutex(), INFINITE) {}

} // namespace lab

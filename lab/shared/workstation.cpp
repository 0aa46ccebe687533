#include "lab/shared/workstation.h"

#include "platform/base/fixed_string.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace lab {
namespace {

constexpr char kMappingName[] = "Global\\OrvexLabWorkstation";
constexpr char kMutexName[] = "Global\\OrvexLabWorkstationLock";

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

/// The view stays for the life of the process, and keeps the mapping alive.
Memory* Map(HANDLE mapping)
{
    return static_cast<Memory*>(MapViewOfFile(mapping, FILE_MAP_WRITE, 0, 0, sizeof(Memory)));
}

HANDLE Mutex()
{
    static const HANDLE mutex = CreateMutexA(base::OpenToEveryone(), FALSE, kMutexName);
    return mutex;
}

/// Variables are read for nearly every call, too often for a kernel object.
void CopyUnder(std::atomic_flag& busy, void* destination, const void* source, size_t size)
{
    while (busy.test_and_set(std::memory_order_acquire))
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
    if (!memory) {
        if (const base::KernelHandle mapping{OpenFileMappingA(FILE_MAP_WRITE, FALSE, kMappingName)})
            memory = Map(mapping.Get());
    }
    return memory ? &memory.load()->workstation : nullptr;
}

Workstation& CreateWorkstation()
{
    // The name lasts only as long as a handle does.
    static const base::KernelHandle mapping(CreateFileMappingA(INVALID_HANDLE_VALUE, base::OpenToEveryone(),
                                                               PAGE_READWRITE, 0, sizeof(Memory), kMappingName));
    if (!mapping || GetLastError() == ERROR_ALREADY_EXISTS || !(memory = Map(mapping.Get())))
        throw std::runtime_error("this workstation already has a lab");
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

/*
 * Supplies the functions that a library for DOS programs expects from its emulator, all working on
 * one Machine. Whoever plays the DOS side gets that object from LabMachine, fills in registers and
 * memory, and calls the library, which reads and changes the same state through these exports. The
 * library's process hooks are stored here for the player to call, while an interrupt travels the
 * other way, to the player's handler.
 */
#include "lab/hosts/dos_box/machine.h"

#define EXPORTED extern "C" __declspec(dllexport)

namespace {

char* AllocateMemory()
{
    constexpr size_t kPage = 0x1000;
    constexpr size_t kSize = lab::Machine::kMemorySize;
    // Reserves 0xA2000 bytes but commits only the middle 0xA0000. The outer pages stay
    // inaccessible, so an access just outside DOS memory faults at once.
    char* fenced = static_cast<char*>(VirtualAlloc(nullptr, kPage + kSize + kPage, MEM_RESERVE, PAGE_NOACCESS));
    return static_cast<char*>(VirtualAlloc(fenced + kPage, kSize, MEM_COMMIT, PAGE_READWRITE));
}

// Only the memory is given; the registers, hooks and interrupt handler start as zero.
lab::Machine machine{AllocateMemory()};
lab::Registers& registers = machine.registers;

} // namespace

// clang-format off
EXPORTED lab::Machine* WINAPI LabMachine() { return &machine; }

EXPORTED uint16_t WINAPI getAX() { return registers.ax; }
EXPORTED uint16_t WINAPI getBX() { return registers.bx; }
EXPORTED uint16_t WINAPI getCX() { return registers.cx; }
EXPORTED uint16_t WINAPI getDX() { return registers.dx; }
EXPORTED uint16_t WINAPI getSI() { return registers.si; }
EXPORTED uint16_t WINAPI getDI() { return registers.di; }
EXPORTED uint16_t WINAPI getDS() { return registers.ds; }
EXPORTED uint16_t WINAPI getES() { return registers.es; }
EXPORTED uint16_t WINAPI getFS() { return registers.fs; }
EXPORTED uint16_t WINAPI getGS() { return registers.gs; }
EXPORTED uint16_t WINAPI getMSW() { return 0; }
EXPORTED void WINAPI setAX(uint16_t value) { registers.ax = value; }
EXPORTED void WINAPI setBX(uint16_t value) { registers.bx = value; }
EXPORTED void WINAPI setCF(uint32_t carry) { registers.carry = carry; }
// clang-format on

EXPORTED void* WINAPI MGetVdmPointer(uint32_t address, uint32_t size, uint8_t)
{
    // A real-mode address: 1000:0100 becomes 0x10000 + 0x100 = 0x10100.
    const uint32_t linear = HIWORD(address) * 16 + LOWORD(address);
    return linear + size <= machine.kMemorySize ? machine.memory + linear : nullptr;
}

EXPORTED BOOL WINAPI VDDInstallUserHook(HANDLE, ProcessHook created, ProcessHook ended, void*, void*)
{
    machine.processCreated = created;
    machine.processEnded = ended;
    return TRUE;
}

EXPORTED BOOL WINAPI VDDDeInstallUserHook(HANDLE library)
{
    return VDDInstallUserHook(library, nullptr, nullptr, nullptr, nullptr);
}

EXPORTED void WINAPI call_ica_hw_interrupt(int controller, uint8_t line, int count)
{
    // Other lines and counts are ignored, as is an interrupt that comes before the player has set
    // a handler.
    if (machine.interruptHandler && controller == 1 && line == 2 && count == 1)
        machine.interruptHandler();
}

// The state of the lab's DOS emulator. It runs no code: whoever plays the DOS side sets the registers and calls out.
#pragma once

#include "client/hooks/dos_device/emulator/emulator.h"

namespace lab {

struct Registers {
    uint16_t ax, bx, cx, dx, si, di, ds, es, fs, gs;
    bool carry;
};

struct Machine {
    /// Between two pages that cannot be touched.
    static constexpr size_t kMemorySize = 0xA0000;

    char* memory;
    Registers registers;
    ProcessHook processCreated;
    ProcessHook processEnded;
    /// Runs inside the call that raises the interrupt.
    void (*interruptHandler)();
};

} // namespace lab

/// Exported beside the emulator's own functions.
extern "C" lab::Machine* WINAPI LabMachine();

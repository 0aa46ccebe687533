// What the stack protector needs. The toolchain's library would load and unload a cryptographic provider for its
// random number, under the loader's lock and once for every binary.
#include <windows.h>

#include <ntsecapi.h>

#include <cstdint>

extern "C" {

uintptr_t __stack_chk_guard;

[[noreturn]] void __stack_chk_fail()
{
    TerminateProcess(GetCurrentProcess(), STATUS_STACK_BUFFER_OVERRUN);
    __builtin_trap();
}
}

namespace {

/// Before any function with a guard is under way.
[[gnu::constructor(101)]] void ChooseGuard()
{
    // No string copy can write past a zero, a line feed and 0xFF.
    constexpr uintptr_t kTerminators = 0xFF0A0000;
    if (!RtlGenRandom(&__stack_chk_guard, sizeof __stack_chk_guard))
        __stack_chk_guard = kTerminators;
}

} // namespace

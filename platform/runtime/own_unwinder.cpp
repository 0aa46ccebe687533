// Keeps exceptions working in a binary that links the C++ runtime statically.
//
// When the shared libgcc is already in the process, the compiler's start-up code hands it the binary's unwind tables.
// The unwinder that is linked into the binary then finds none, and the first exception aborts the process.
#include <windows.h>

extern "C" {

/// The start of this binary's section .eh_frame, which the link defines.
extern const char orvex_unwind_tables[];

void __register_frame(const void* tables);
void __deregister_frame(const void* tables);
}

namespace {

/// Right after the compiler's start-up code, and before any static object, whose constructor may throw.
constexpr int kFirst = 101;

bool registered = false;

[[gnu::constructor(kFirst)]] void RegisterTables()
{
    // The test that the start-up code has just made. It holds on to the library that it found.
    registered = GetModuleHandleA("libgcc_s_dw2-1.dll");
    if (registered)
        __register_frame(orvex_unwind_tables);
}

[[gnu::destructor(kFirst)]] void DeregisterTables()
{
    if (registered)
        __deregister_frame(orvex_unwind_tables);
}

} // namespace

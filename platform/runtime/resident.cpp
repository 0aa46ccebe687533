// Keeps a library in its process once it has been loaded.
//
// The C++ runtime takes a thread-local slot, and memory for each thread, that it never gives back. A process that loads
// and frees a library again and again, as Windows does with providers and extensions, would run out of slots.
#include <windows.h>

namespace {

[[gnu::constructor]] void StayLoaded()
{
    HMODULE self = nullptr;
    GetModuleHandleExA(GET_MODULE_HANDLE_EX_FLAG_PIN | GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS,
                       reinterpret_cast<const char*>(&StayLoaded), &self);
}

} // namespace

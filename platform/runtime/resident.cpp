// The entry point of a library, which keeps it in the process once it has started.
//
// The C++ runtime takes a thread-local slot, and memory for each thread, that it never gives back. A process that loads
// and frees a library again and again, as Windows does with providers and extensions, would run out of slots.
#include <windows.h>

extern "C" {

BOOL WINAPI DllMainCRTStartup(HINSTANCE library, DWORD reason, void* processIsEnding);

BOOL WINAPI StartResident(HINSTANCE library, DWORD reason, void* processIsEnding)
{
    const BOOL ok = DllMainCRTStartup(library, reason, processIsEnding);
    // One that refused to start must be loaded anew at the next try.
    if (ok && reason == DLL_PROCESS_ATTACH) {
        HMODULE pinned = nullptr;
        GetModuleHandleExA(GET_MODULE_HANDLE_EX_FLAG_PIN | GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS,
                           reinterpret_cast<const char*>(library), &pinned);
    }
    return ok;
}
}

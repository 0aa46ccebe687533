// Start-up and shut-down of the library in a process.
#include "lib/api/resources.h"
#include "lib/api/rpc/socket_cache.h"
#include "lib/api/transport/protocol_stack.h"
#include "lib/api/transport/redirector.h"
#include "lib/api/variables/variable_store.h"

VEV_STATUS WINAPI VevDone()
{
    api::CloseAllSockets();
    api::CloseStackSession();
    api::CloseRedirector();
    return VEV_OK;
}

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void* processIsEnding)
{
    if (reason == DLL_PROCESS_ATTACH) {
        return Guarded([] { return api::LoadResources() ? api::CreateVariableStore() : VEV_NO_VARIABLE_STORE; }) ==
               VEV_OK;
    }
    // When the process ends, the drivers clean up after it, and a thread that was ended may still hold a lock.
    if (reason == DLL_PROCESS_DETACH && !processIsEnding) {
        api::FreeResources();
        VevDone();
        api::DestroyVariableStore();
    }
    return TRUE;
}

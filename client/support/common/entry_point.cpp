#include "client/support/common/logo_windows.h"
#include "platform/base/library.h"

extern "C" BOOL WINAPI DllMain(HINSTANCE instance, DWORD reason, void*)
{
    // The WinSock helper uses this as its entry point too; its coming and going must not touch our classes.
    if (instance != base::ThisModule())
        return TRUE;
    if (reason == DLL_PROCESS_ATTACH)
        common::RegisterLogoClasses();
    else if (reason == DLL_PROCESS_DETACH)
        common::UnregisterLogoClasses();
    return TRUE;
}

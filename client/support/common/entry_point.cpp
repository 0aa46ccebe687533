#include "client/support/common/logo_windows.h"
#include "platform/base/library.h"

extern "C" BOOL WINAPI DllMain(HINSTANCE instance, DWORD reason, void*)
{
    // The WinSock helper uses this as its entry point too.
    if (instance == base::ThisModule() && reason == DLL_PROCESS_ATTACH)
        common::RegisterLogoClasses();
    return TRUE;
}

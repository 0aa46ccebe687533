/*
 * Lets the library load only if VevIsLibraryLoadAllowed accepts its name.
 */
#include "orvex/client_common.h"

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*)
{
    return reason != DLL_PROCESS_ATTACH || VevIsLibraryLoadAllowed("POPMSGRES");
}

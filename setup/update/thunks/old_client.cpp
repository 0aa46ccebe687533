// OLDREVRM32, which connects as soon as it is loaded.
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "setup/update/thunks/flat_thunk.h"

using update::FlatThunk;

namespace {

update::OldClientPartner g_partner;
FlatThunk g_thunk("OLDREVRM", g_partner);

bool Attach()
{
    g_thunk.LoadResources(base::SystemFolder(), "OLDREVRM32: Failed to load %s.");
    return g_thunk.Connect("Oldrevrm16.DLL", "Oldrevrm32.DLL");
}

} // namespace

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void* isProcessEnding)
{
    if (reason == DLL_PROCESS_DETACH && !isProcessEnding)
        g_thunk.Detach();
    return reason != DLL_PROCESS_ATTACH || base::Guarded(false, Attach);
}

FileList WINAPI GetOldFileList32Call()
{
    return FlatThunk::Flatten(FlatThunk::Call(g_partner.getOldFileList));
}

BOOL WINAPI RegToIni32Call()
{
    return FlatThunk::Call(g_partner.regToIni);
}

BOOL WINAPI RemoveOldClient32Call()
{
    return FlatThunk::Call(g_partner.removeOldClient);
}

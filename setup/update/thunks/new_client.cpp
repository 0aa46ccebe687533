// REVTHUNK32, which is told where its partner is.
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "setup/update/folders.h"
#include "setup/update/thunks/flat_thunk.h"
#include "setup/update/thunks/new_files.h"

using update::FlatThunk;

namespace {

update::NewClientPartner g_partner;
FlatThunk g_thunk("REVTHUNK", g_partner);

bool Attach()
{
    g_thunk.LoadResources(update::ClientFolder(), "Failed to load %s.");
    return true;
}

} // namespace

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void* isProcessEnding)
{
    if (reason == DLL_PROCESS_DETACH && !isProcessEnding)
        g_thunk.Detach();
    return reason != DLL_PROCESS_ATTACH || base::Guarded(false, Attach);
}

BOOL WINAPI CreateConnection(const char* folder)
{
    return folder && base::Guarded(false, [&] {
               return g_thunk.Connect(base::JoinPath(folder, "REVTHUNK16.DLL"),
                                      base::JoinPath(folder, "REVTHUNK32.DLL"));
           });
}

BOOL WINAPI CopyOrvexFiles32Call(const char* source, DWORD installedRevision, BOOL isUpgrade)
{
    const BOOL isCopied = FlatThunk::Call(g_partner.copyOrvexFiles, source, installedRevision, isUpgrade);
    if (isCopied)
        base::Guarded([] { update::PrepareNewFiles(update::TemporaryFolder()); });
    return isCopied;
}

FileList WINAPI CompareFileList32Call(FileList oldFiles)
{
    return FlatThunk::Flatten(FlatThunk::Call(g_partner.compareFileList, oldFiles));
}

BOOL WINAPI DeleteFiles32Call(FileList files)
{
    return FlatThunk::Call(g_partner.deleteFiles, files);
}

BOOL WINAPI CopyFilesFromTmpToDest32Call(BOOL isUpgrade)
{
    return FlatThunk::Call(g_partner.copyFilesFromTmpToDest, isUpgrade);
}

BOOL WINAPI InstallNewClient32Call()
{
    return FlatThunk::Call(g_partner.installNewClient);
}

BOOL WINAPI IniToReg32Call()
{
    return FlatThunk::Call(g_partner.iniToReg);
}

BOOL WINAPI CleanUp32Call()
{
    return FlatThunk::Call(g_partner.cleanUp);
}

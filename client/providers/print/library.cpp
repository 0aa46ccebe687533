#include "client/providers/print/library.h"

#include "client/providers/print/edition.h"
#include "client/providers/print/listener.h"
#include "platform/base/library.h"
#include "platform/base/trace.h"

namespace spooler {
namespace {

/// Never freed: the listener keeps this library loaded until the process ends.
HMODULE g_resources;

void Attach()
{
    g_resources = LoadResources();
    if (!g_resources)
        base::Trace("ORXPRNR.DLL load not succeed \n");
    StartListener();
}

} // namespace

std::string Text(UINT id)
{
    return g_resources ? base::LoadText(g_resources, id) : "";
}

} // namespace spooler

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*)
{
    if (reason == DLL_PROCESS_ATTACH)
        base::Guarded(spooler::Attach);
    return TRUE;
}

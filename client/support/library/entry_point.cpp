#include "client/support/library/edition.h"
#include "client/support/library/list_box/list_box.h"
#include "client/support/library/resources.h"
#include "client/support/library/spin_button.h"
#include "orvex/client_common.h"
#include "orvex/client_support.h"
#include "platform/base/library.h"

namespace {

HMODULE g_resources;

} // namespace

HMODULE support::Resources()
{
    return g_resources;
}

extern "C" BOOL WINAPI DllMain(HINSTANCE instance, DWORD reason, void*)
{
    if (instance != base::ThisModule() || reason != DLL_PROCESS_ATTACH)
        return TRUE;
    if (!VevIsLibraryLoadAllowed("ORXSUP32"))
        return FALSE;
    g_resources = LoadResourceLibrary(support::kResourceLibrary);
    if (!g_resources)
        return FALSE;
    support::RegisterSpinButton();
    support::RegisterListBox();
    return TRUE;
}

int WINAPI FindHelpFile(HINSTANCE, const char*, char*)
{
    return 0;
}

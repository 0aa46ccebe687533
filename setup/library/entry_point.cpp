#include "orvex/client_common.h"
#include "orvex/setup.h"
#include "platform/base/window_placement.h"
#include "setup/library/dialogs/gauge.h"
#include "setup/library/dialogs/texts.h"

namespace {

HMODULE g_resources;

} // namespace

HMODULE setup::Resources()
{
    return g_resources;
}

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*)
{
    if (reason != DLL_PROCESS_ATTACH)
        return TRUE;
    g_resources = LoadResourceLibrary("ORXCLIR.DLL");
    if (!g_resources)
        return FALSE;
    setup::RegisterGauge();
    return TRUE;
}

BOOL WINAPI CenterWindowOnScreen(HWND window)
{
    return base::CenterOnScreen(window);
}

BOOL WINAPI CenterWindowOnWindow(HWND window, HWND other)
{
    return base::CenterOnWindow(window, other);
}

int WINAPI VevSetupOem()
{
    return 0;
}

int WINAPI VevWorkstationInit()
{
    return 0;
}

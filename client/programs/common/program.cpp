#include "client/programs/common/program.h"

#include "client/programs/common/resource_ids.h"
#include "orvex/client_common.h"
#include "orvex/workstation.h"
#include "platform/base/guarded.h"
#include "platform/base/library.h"

namespace programs {
namespace {

base::Library g_resources;

} // namespace

int RunProgram(const char* resourceLibrary, int (*body)(), int noResources)
{
    g_resources.Reset(LoadResourceLibrary(resourceLibrary));
    const int exitCode = g_resources ? base::Guarded(noResources, body) : noResources;
    g_resources.Reset();
    VevDone();
    return exitCode;
}

HMODULE Resources()
{
    return g_resources.Get();
}

std::string Text(UINT id)
{
    return base::LoadText(Resources(), id);
}

void SetProgramIcon(HWND window)
{
    for (const auto& [kind, metric] : {std::pair{ICON_SMALL, SM_CXSMICON}, {ICON_BIG, SM_CXICON}}) {
        const int size = GetSystemMetrics(metric);
        // A window does not free its icon, so all of them share one.
        const HANDLE icon =
            LoadImageA(base::ThisModule(), MAKEINTRESOURCEA(IDI_PROGRAM), IMAGE_ICON, size, size, LR_SHARED);
        SendMessageA(window, WM_SETICON, kind, reinterpret_cast<LPARAM>(icon));
    }
}

} // namespace programs

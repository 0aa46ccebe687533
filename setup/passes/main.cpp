// usage: GUISETUP /PASS1 | /PASS2 | /PASS3 | /PASS4 | /UNINSTALL [/NETWORK] [/OEMINST] [/PATCH | /REVTHUNK] [/DEBUG]
//
// One pass of an installation, with the values that setup has written for it.
#include "orvex/client_common.h"
#include "platform/base/files.h"
#include "platform/base/library.h"
#include "platform/base/trace.h"
#include "setup/common/program_window.h"
#include "setup/passes/passes.h"

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    using namespace setup;
    // The setup library looks for the set in the current directory.
    SetCurrentDirectoryA((base::FolderOf(base::ModulePath()) + '\\').c_str());
    const Switches switches(GetCommandLineA());
    const base::Library resources(LoadResourceLibrary("GUISETUPR.DLL"));
    if (!resources)
        return kBroken;
    const int result = WorkBehind({"ORVEXREVTHUNK", "Orvex Revthunk", "RevthunkIcon", switches.Has("DEBUG")}, kBroken,
                                  [&] { return Passes(resources.Get(), switches).Run(); });
    base::Trace("[REVTHUNK] Exit:%d\r\n", result);
    return result;
}

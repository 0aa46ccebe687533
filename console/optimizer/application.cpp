// What happens when the library is loaded.
#include "platform/appfw/application.h"
#include "console/plugin/settings.h"
#include "platform/base/files.h"

namespace optimizer {
namespace {

class COptimizerApp : public appfw::CWinApp {
    bool InitInstance() override
    {
        char folder[MAX_PATH] = {};
        GetCurrentDirectoryA(sizeof folder, folder);
        State().SetHelpFile(base::JoinPath(folder, "DvOpt.hlp"));
        return console::UseInstalledLanguage("DvOpt");
    }
};

COptimizerApp app;

} // namespace
} // namespace optimizer

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*)
{
    return optimizer::app.RunLibrary(reason);
}

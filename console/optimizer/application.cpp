// What happens when the library is loaded.
#include "platform/appfw/application.h"
#include "console/plugin/settings.h"

namespace optimizer {
namespace {

class COptimizerApp : public appfw::CWinApp {
    bool InitInstance() override { return console::UseInstalledLanguage("DvOpt"); }
};

COptimizerApp app;

} // namespace
} // namespace optimizer

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*)
{
    return optimizer::app.RunLibrary(reason);
}

// A library with a string under the same id as one of the test program's.
#include "platform/appfw/application.h"
#include "platform/appfw/message_box.h"
#include "platform/base/process.h"
#include "tests/appfw/windows/resource.h"

namespace {

class SampleApp : public appfw::CWinApp {
    bool InitInstance() override
    {
        State().SetTitle("Sample");
        return !base::ReadEnvironment("SAMPLE_REFUSES");
    }
};

SampleApp app;

} // namespace

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*)
{
    return app.RunLibrary(reason);
}

extern "C" void ShowGreeting()
{
    appfw::ShowMessage(IDS_GREETING);
}

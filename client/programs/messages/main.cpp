// usage: messages [/ON | /OFF] [/WAIT[:seconds]] [/BEEP]
//
// Keeps the network messages that arrive in a list. A second start applies its switches and shows the first's window.
#include "client/programs/common/program.h"
#include "client/programs/messages/edition.h"
#include "client/programs/messages/main_window.h"
#include "client/programs/messages/resources/resource_ids.h"
#include "client/programs/messages/settings.h"
#include "orvex/client_support.h"
#include "orvex/messages.h"
#include "platform/base/guarded.h"
#include "platform/base/immortal.h"

namespace messages {
namespace {

using programs::Resources;

constexpr int kNoResources = 1;

/// The receiving thread may use it to the end of the process.
base::Immortal<MainWindow> g_window;

uint32_t WINAPI Receive(VEV_NETMSG_BODY* message)
{
    // Deliver copies the record into the queue and posts a notice, so the receiving thread does no
    // list work here.
    base::Guarded([&] { g_window->Deliver(*message); });
    return 0;
}

bool ShowRunningInstance()
{
    // Class and title must both match, so the title text has to be the one the running window was
    // created with.
    const HWND running = FindWindowA(MainWindow::kClass, programs::Text(IDS_TITLE).c_str());
    if (!running)
        return false;
    SetForegroundWindow(running);
    if (IsIconic(running))
        ShowWindow(running, SW_RESTORE);
    return true;
}

bool OpenWindow()
{
    const bool isRegistered = MainWindow::Register();
    if (isRegistered && g_window->Create()) {
        ShowWindow(g_window->Window(), SW_SHOWDEFAULT);
        return true;
    }
    // Create is not tried after a failed registration, and each of the two failures has its own
    // text.
    IDMessageBox(Resources(), nullptr, isRegistered ? IDS_NO_WINDOW : IDS_NO_CLASS, IDS_TITLE, MB_ICONERROR);
    return false;
}

int Run()
{
    if (!VevIsClientRunning(0)) {
        MessageBoxA(nullptr, programs::Text(IDS_NO_SERVICE).c_str(), "Messages", MB_ICONERROR);
        return 0;
    }
    // The switches come before the search, so a second start still applies them, and before the
    // window, because OnCreate reads the sound setting that BEEP stores.
    ApplySwitches(GetCommandLineA());
    if (ShowRunningInstance() || !OpenWindow())
        return 0;

    // Receiving starts only once the window exists, because Deliver and ReportEnd post to its
    // handle.
    StartReceiving(Receive, [](uint32_t error) { g_window->ReportEnd(error); });
    const HACCEL accelerators = LoadAcceleratorsA(Resources(), "MessagesAccel");
    // GetMessageA returns 0 for WM_QUIT and -1 for an error; comparing with 0 ends the loop on
    // both.
    for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;) {
        if (!TranslateAcceleratorA(g_window->Window(), accelerators, &message)) {
            TranslateMessage(&message);
            DispatchMessageA(&message);
        }
    }
    VevUnregisterPopMsgHandler(kReceiverName);
    return 0;
}

} // namespace
} // namespace messages

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    return programs::RunProgram("messager.dll", messages::Run, messages::kNoResources);
}

// usage: OLDREVRM [/STOP | /QUERYCONFIG | /KILL [/KEEP]] [/DEBUG]
//
// Takes down the client with which it was installed, on behalf of a later setup. It is the one program that may load
// the client's libraries while setup replaces them.
#include "orvex/login.h"
#include "orvex/setup.h"
#include "orvex/workstation_service.h"
#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "platform/base/trace.h"
#include "platform/base/wait_cursor.h"
#include "setup/common/child_program.h"
#include "setup/common/program_window.h"
#include "setup/common/switches.h"

namespace setup {
namespace {

enum ExitCode {
    kDone = 0,
    kNotStopped = 2,
};

void Dismiss(const std::string& program, bool debug)
{
    constexpr char kCancel[] = "/CANCEL";
    if (debug)
        ShowDebugNote(base::Format("Executing: %s \r\nCmdLine: %s \r\nCWD: ", program.c_str(), kCancel) +
                      base::FolderOf(program));
    const int exitCode = RunChild(program, kCancel);
    if (debug)
        ShowDebugNote(base::Format("Exit code is %d", exitCode));
}

ExitCode Stop(bool debug)
{
    constexpr int kServicesStopped = 1;
    VevPcLogout();
    PostMessageA(HWND_BROADCAST, RegisterWindowMessageA(OXM_STOP), 0, 0);
    if (char home[MAX_PATH]; VevSetupGetHomeDirectory(home)) {
        for (const char* program : {"apps\\POPMSG.EXE", "apps\\POPPRINT.EXE"})
            Dismiss(base::JoinPath(home, program), debug);
    }
    return VevSetupClose() == kServicesStopped ? kDone : kNotStopped;
}

ExitCode Act(const Switches& switches)
{
    const std::string_view action = switches.LastOf({"STOP", "QUERYCONFIG", "KILL"});
    if (action == "STOP")
        return Stop(switches.Has("DEBUG"));
    if (action == "QUERYCONFIG")
        VevSetupQueryConfig();
    else if (action == "KILL")
        VevSetupUnload(switches.Has("KEEP"));
    return kDone;
}

} // namespace
} // namespace setup

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    using namespace setup;
    base::Trace("[OLDREVRM] Running Oldrevrm: %s.\r\n", GetCommandLineA());
    const Switches switches(GetCommandLineA());
    const base::WaitCursor hourglass;
    const int exitCode = WorkBehind({"ORVEXOLDREVRM", "ORVEX OLDREVRM", "OldrevrmIcon", switches.Has("DEBUG")},
                                    kNotStopped, [&] { return Act(switches); });
    base::Trace("[OLDREVRM] Exit:%d\r\n", exitCode);
    return exitCode;
}

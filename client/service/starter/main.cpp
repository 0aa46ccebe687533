// Brings the client up at each interactive logon, and takes it down before setup changes it.
#include "client/providers/last_login.h"
#include "client/service/starter/options.h"
#include "client/service/starter/resources/resource_ids.h"
#include "client/shared/login_state.h"
#include "orvex/client_common.h"
#include "orvex/setup.h"
#include "orvex/workstation_service.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/library.h"

#include <optional>

namespace starter {
namespace {

enum ExitCode {
    kDone = 0,
    kNotStarted = 1,
    kNotStopped = 2,
    kNoResources = 4,
};

constexpr char kPrintRedirector[] = "POPPRINT.EXE";
constexpr char kMessagePopUp[] = "POPMSG.EXE";
constexpr char kLogin[] = "LOGIN.EXE";

void ShowError(HMODULE resources, UINT text)
{
    MessageBoxA(nullptr, base::LoadText(resources, text).c_str(), "TOL", MB_ICONERROR | MB_SETFOREGROUND);
}

void RunCompanion(const char* home, const char* program, const std::string& arguments, bool wait = false)
{
    SpawnProgram(base::JoinPath(base::JoinPath(home, "apps"), program).c_str(), arguments.c_str(), nullptr, FALSE,
                 wait);
}

UINT ReasonForStopping()
{
    switch (VevGetWorkstationExitCode()) {
    case VEV_WS_AWAITS_RESTART:
        return IDS_AWAITS_RESTART;
    case VEV_WS_SETUP_RUNS:
        return IDS_SETUP_RUNS;
    default:
        return IDS_NOT_STARTED;
    }
}

/// Returns the text to show when the service does not come up. One that Windows starts is not waited for.
std::optional<UINT> StartWorkstation()
{
    constexpr int kChecks = 11;
    constexpr DWORD kCheckInterval = 1000;
    if (VevGetWorkstationStatus() != VEV_WS_STOPPED)
        return std::nullopt;
    VevStartWorkstation();
    uint32_t state = VEV_WS_STARTING;
    for (int check = 0; check < kChecks && state == VEV_WS_STARTING; ++check) {
        Sleep(kCheckInterval);
        state = VevGetWorkstationStatus();
    }
    if (state == VEV_WS_RUNNING)
        return std::nullopt;
    return state == VEV_WS_STOPPED ? ReasonForStopping() : IDS_NOT_STARTED;
}

std::string TakeLoginArguments(const Options& options)
{
    const std::string lastLogin = provider::ReadLastLogin();
    if (lastLogin.empty())
        return options.loginSwitches;
    provider::WriteLastLogin("");
    return client::LoggedInUser().empty() ? options.loginSwitches : provider::kRunProfileSwitch + lastLogin;
}

ExitCode Start(HMODULE resources, const Options& options)
{
    char home[MAX_PATH];
    if (!VevSetupGetHomeDirectory(home)) {
        ShowError(resources, IDS_NO_HOME);
        return kDone;
    }
    if (const auto failure = StartWorkstation()) {
        ShowError(resources, *failure);
        return kNotStarted;
    }
    RunCompanion(home, kPrintRedirector, "/START");
    if (options.popUpMessages)
        RunCompanion(home, kMessagePopUp, "/TOP");
    RunCompanion(home, kLogin, TakeLoginArguments(options));
    return kDone;
}

ExitCode Stop()
{
    constexpr int kServicesStopped = 1;
    if (char home[MAX_PATH]; VevSetupGetHomeDirectory(home)) {
        for (const char* program : {kMessagePopUp, kPrintRedirector})
            RunCompanion(home, program, "/CANCEL", true);
    }
    return VevSetupClose() == kServicesStopped ? kDone : kNotStopped;
}

} // namespace
} // namespace starter

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    using namespace starter;
    const base::Library resources(LoadResourceLibrary("TOLR.DLL"));
    if (!resources)
        return kNoResources;
    return base::Guarded(kNotStarted, [&] {
        const Options options = ParseOptions(GetCommandLineA());
        return options.stop ? Stop() : Start(resources.Get(), options);
    });
}

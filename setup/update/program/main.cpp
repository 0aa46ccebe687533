// usage: REVUPDATE [/AUTO | SERVER]
//
// Replaces the Windows 95 client by a revision that a server offers, and restarts Windows. /AUTO is for the login
// programs, when a server has refused the installed revision.
#include "client/shared/login_state.h"
#include "orvex/login.h"
#include "platform/base/registry.h"
#include "platform/base/sync.h"
#include "platform/base/system_call.h"
#include "setup/update/program/replacement.h"
#include "setup/update/program/revision_dialog.h"
#include "setup/update/program/search.h"
#include "setup/update/program/status_window.h"
#include "setup/update/program/texts.h"

#include <cstdlib>
#include <cstring>

namespace update {
namespace {

struct Options {
    bool isAutomatic = false;
    /// Empty to search the network.
    std::string server;
};

Options ParseArguments(std::string_view arguments)
{
    constexpr size_t kLongestServerName = 15;
    if (const size_t slash = arguments.rfind('/'); slash != arguments.npos)
        return {.isAutomatic = base::StartsWithNoCase(arguments.substr(slash + 1), "AUTO")};
    return {.server = std::string(base::Trim(arguments, " \"").substr(0, kLongestServerName))};
}

/// The installer of Windows 95 writes numbers as binary values.
uint32_t InstalledRevision()
{
    base::RegistryKey::Value value;
    base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "Software\\Tolmar").Read("Version", value);
    uint32_t revision;
    if ((value.type != REG_DWORD && value.type != REG_BINARY) || value.data.size() != sizeof revision)
        throw Failure{Text(IDS_VERSION_UNKNOWN)};
    std::memcpy(&revision, value.data.data(), sizeof revision);
    return revision;
}

/// False when the user wants none of the revisions.
bool UpdateClient(const Options& options)
{
    const StatusWindow status;
    // A login that was refused for the client's age has left no user.
    if (!options.isAutomatic && client::LoggedInUser().empty())
        throw Failure{Text(IDS_NOT_LOGGED_IN)};
    status.Show(Text(IDS_SEARCHING));
    const std::vector<REV_LIST_ENTRY> entries = FindRevisions(options.server);
    const uint32_t installed = InstalledRevision();
    status.Hide();
    const REV_LIST_ENTRY* chosen = ChooseRevision(entries);
    if (!chosen)
        return false;

    RequireRoomFor(chosen->Source());
    status.Announce(Text(IDS_PROGRESS, Text(IsUpgrade(*chosen, installed) ? IDS_TO_NEWER : IDS_TO_OLDER).c_str(),
                         chosen->servers.front().c_str()));
    ReplaceClient(*chosen, installed, /*logOutEarly*/ options.isAutomatic);
    VevPcLogout();
    RegFlushKey(HKEY_LOCAL_MACHINE);
    if (options.isAutomatic) {
        status.Announce(Text(IDS_RESTARTING));
    } else {
        status.Hide();
        MessageBoxA(nullptr, Text(IDS_RESTARTING).c_str(), "REVUPDATE", MB_ICONINFORMATION | MB_SETFOREGROUND);
    }
    return true;
}

void RestartWindows()
{
    static const auto exitWindows = base::BindSystemCall<decltype(ExitWindowsEx)>("user32.dll", "ExitWindowsEx");
    if (!exitWindows(EWX_REBOOT, 0))
        throw Failure{FailureOfCall("ExitWindowsEx()", GetLastError())};
}

int Run(const Options& options)
{
    try {
        if (UpdateClient(options))
            RestartWindows();
        return EXIT_SUCCESS;
    } catch (const Failure& failure) {
        ShowError(failure.text);
    } catch (const std::bad_alloc&) {
        ShowError(Text(IDS_NO_MEMORY));
    }
    return EXIT_FAILURE;
}

} // namespace
} // namespace update

int WINAPI WinMain(HINSTANCE, HINSTANCE, char* arguments, int)
{
    using namespace update;
    const Options options = ParseArguments(arguments);
    const bool hasTexts = LoadResources();
    // A second run would change the files under the first, and its logout would take away the server.
    const base::KernelHandle mutex(CreateMutexA(nullptr, FALSE, "VevUpdateRunning"));
    const base::MutexHold onlyRun(mutex.Get(), 0);
    if (!onlyRun) {
        if (hasTexts)
            ShowError(Text(IDS_ALREADY_RUNNING));
        return EXIT_SUCCESS;
    }
    const int exitCode = hasTexts ? Run(options) : EXIT_FAILURE;
    // However it ended, the outdated client is not to be used.
    if (options.isAutomatic)
        VevPcLogout();
    return exitCode;
}

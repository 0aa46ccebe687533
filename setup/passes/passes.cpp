#include "setup/passes/passes.h"

#include "orvex/client_common.h"
#include "orvex/setup.h"
#include "orvex/workstation_service.h"
#include "platform/base/files.h"
#include "platform/base/library.h"
#include "platform/base/service.h"
#include "platform/base/strings.h"
#include "setup/common/child_program.h"
#include "setup/common/program_window.h"
#include "setup/common/waiting.h"
#include "setup/library/registry/keys.h"
#include "setup/library/registry/services.h"
#include "setup/passes/dialogs.h"
#include "setup/passes/resources/resource_ids.h"
#include "setup/passes/shell_extensions.h"

#include <algorithm>
#include <array>
#include <set>

namespace setup {
namespace {

constexpr char kOldClientProgram[] = "OLDREVRM.EXE";
constexpr UINT kErrorBox = MB_ICONERROR | MB_SETFOREGROUND;

bool HasHome()
{
    char home[MAX_PATH];
    return VevSetupGetHomeDirectory(home);
}

/// The path of a file that exists in the home directory; nothing without a home.
std::optional<std::string> FindAtHome(const char* name)
{
    char home[MAX_PATH];
    if (!VevSetupGetHomeDirectory(home) || !base::FileExists(base::JoinPath(home, name)))
        return std::nullopt;
    return base::JoinPath(home, name);
}

/// False only when there is a client and it keeps running, which it has then told the user.
bool StopOldClient()
{
    const auto program = FindAtHome(kOldClientProgram);
    const int exitCode = program ? RunChild(*program, "/STOP", Environment::Empty) : kNotStarted;
    return exitCode == 0 || exitCode == kNotStarted;
}

/// While it is held, no program can start with a mixture of old and new libraries.
base::KernelHandle LockLibraries()
{
    return base::KernelHandle(CreateSemaphoreA(nullptr, 0, 1, VEV_LIBRARY_LOAD_LOCK));
}

/// ERROR_SERVICE_EXISTS for a service that is there to stay. A deleted one stays until no program has it open, and only
/// the answer to an attempt to create it tells.
DWORD RegistrationOf(const char* name)
{
    const base::Service service(name, SERVICE_QUERY_STATUS);
    if (!service)
        return service.OpenError();
    const base::ServiceHandle manager = base::OpenServiceManager(SC_MANAGER_CREATE_SERVICE);
    const base::ServiceHandle created(
        CreateServiceA(manager.Get(), name, nullptr, SERVICE_QUERY_STATUS, SERVICE_WIN32_OWN_PROCESS,
                       SERVICE_DEMAND_START, SERVICE_ERROR_NORMAL, name, nullptr, nullptr, nullptr, nullptr, nullptr));
    return GetLastError();
}

bool IsBeingDeleted(const char* service)
{
    return RegistrationOf(service) == ERROR_SERVICE_MARKED_FOR_DELETE;
}

/// Nobody could log on to Windows any more without the client.
bool WindowsLogonNeedsClient()
{
    const auto library =
        OpenMachineKey("SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion\\Winlogon").ReadString("GinaDLL");
    return base::ToUpper(library.value_or("")).find("ORXGINA.DLL") != std::string::npos;
}

/// Folders in which a program still runs. With the client gone, nobody would come back for them.
void LeaveTrashToRestart()
{
    std::set<std::string, std::greater<>> innermostFirst;
    const auto trash = OpenMachineKey(kTrashKey);
    for (const std::string& name : trash.ValueNames())
        innermostFirst.insert(trash.ReadString(name.c_str()).value_or(""));
    // Windows removes only those that are empty by then.
    for (const std::string& folder : innermostFirst)
        MoveFileExA(folder.c_str(), nullptr, MOVEFILE_DELAY_UNTIL_REBOOT);
    DeleteMachineTree(kInstallationKey);
}

} // namespace

Passes::Passes(HMODULE resources, const Switches& switches)
    : m_resources(resources), m_switches(switches), m_isFromNetwork(switches.Has("NETWORK")),
      m_isComponent(switches.Has("OEMINST")), m_isPatch(switches.Has("PATCH")),
      m_isRevisionUpdate(switches.Has("REVTHUNK"))
{
}

PassResult Passes::Run() const
{
    if (FindAtHome("boot"))
        return Refuse(IDS_RESTART_PENDING);
    if (m_switches.Has("Uninstall"))
        return Uninstall();
    const std::string_view pass = m_switches.LastOf({"PASS1", "PASS2", "PASS3", "PASS4"});
    if (pass == "PASS1")
        return ChooseLocation();
    if (pass == "PASS2")
        return Prepare();
    if (pass == "PASS3")
        return Install();
    return pass == "PASS4" ? Finish(/*hasInstalled*/ false) : kStop;
}

PassResult Passes::Uninstall() const
{
    if (!IsUserWorkstationAdministrator())
        return Refuse(IDS_NOT_ADMINISTRATOR);
    if (WindowsLogonNeedsClient()) {
        MessageBoxA(nullptr, "Cannot uninstall ORVEX client with ORVEX GINA installed.", "ORVEX Setup", kErrorBox);
        return kStop;
    }
    if (HasHome()) {
        StopOldClient();
        UnregisterShellExtensions();
        VevSetupUnload(/*keep*/ FALSE);
        VevSetupDeleteFiles(/*force*/ FALSE);
        LeaveTrashToRestart();
    }
    VevSetupInstallCleanup();
    return kStop;
}

PassResult Passes::ChooseLocation() const
{
    BOOL wasChosen;
    const bool goesOn =
        m_isRevisionUpdate || m_isPatch || VevSetupChooseUserLocation(nullptr, /*setupMode*/ TRUE, &wasChosen) == 0;
    return goesOn ? kRunPass2 : kStop;
}

PassResult Passes::Prepare() const
{
    if (m_isPatch && !FitsInstalledVersion())
        return Refuse(IDS_WRONG_PATCH);
    if (!IsUserWorkstationAdministrator())
        return Refuse(IDS_NOT_ADMINISTRATOR);
    if (std::ranges::any_of(std::array{VEV_WORKSTATION_SERVICE, kRedirectorService, kTransportService}, IsBeingDeleted))
        return Refuse(IDS_RESTART_PENDING);
    if (!ChoosePath())
        return kStop;

    BOOL isStaged = FALSE;
    if (!VevSetupInstallBegin(nullptr, /*force*/ m_isFromNetwork || m_isRevisionUpdate, &isStaged)) {
        Refuse(IDS_NOT_STAGED);
        return kRunCleanUp;
    }
    return isStaged || m_isComponent ? kRunPass3 : Install();
}

PassResult Passes::Install() const
{
    if (CopyAndReplace())
        return Finish(/*hasInstalled*/ true);
    VevSetupRemoveTempFiles();
    return kRunCleanUp;
}

PassResult Passes::Finish(bool hasInstalled) const
{
    char installPath[MAX_PATH];
    const bool hasInstallPath = VevSetupReturnPath(installPath);
    // The current directory may be among those that go.
    SetCurrentDirectoryA("\\");
    VevSetupInstallCleanup();
    // It is empty when it was made for an installation that did not happen.
    if (hasInstallPath && !hasInstalled)
        RemoveDirectoryA(installPath);
    if (hasInstalled && RegistrationOf(VEV_WORKSTATION_SERVICE) != ERROR_SERVICE_EXISTS) {
        Refuse(IDS_NOT_REGISTERED);
        return kBroken;
    }
    if (hasInstalled && !m_isComponent && AskToRestart(m_resources))
        VevSetupBootSystem();
    return kStop;
}

bool Passes::FitsInstalledVersion() const
{
    const DWORD wanted = GetIniVersion(), installed = GetClientVersion();
    if (wanted != installed && m_switches.Has("DEBUG"))
        ShowDebugNote(base::Format("INI Version:   %ld\nClient Version: %ld", wanted, installed));
    return wanted == installed;
}

bool Passes::ChoosePath() const
{
    if (m_isRevisionUpdate)
        return VevSetupChoosePath(nullptr, /*showDialog*/ FALSE) == IDOK;
    const auto stopAndChoose = [this](HWND owner) {
        return m_isFromNetwork || StopOldClient() ? VevSetupChoosePath(owner, m_isComponent || !m_isPatch) : IDCANCEL;
    };
    return (m_isComponent ? stopAndChoose(nullptr)
                          : WelcomeDialog(m_resources, m_isPatch, stopAndChoose).Run(nullptr)) == IDOK;
}

/// False while nothing of an installed client has been touched.
bool Passes::CopyAndReplace() const
{
    constexpr DWORD kSettlingTime = 1000;
    StatusDialog status(m_resources, m_isRevisionUpdate);
    status.Show(nullptr);
    base::KernelHandle lock;
    if (!m_isFromNetwork && !(lock = LockLibraries()))
        return false;

    if (FindAtHome(kOldClientProgram))
        VevSetupQueryConfig();
    BOOL isFromIni;
    if (VevSetupGetConfig(status.Window(), /*showDialogs*/ !m_isPatch && !m_isRevisionUpdate, /*setupMode*/ TRUE,
                          /*fromRegistry*/ HasHome(), &isFromIni) != IDOK ||
        !VevSetupCopyFiles(status.Window()))
        return false;
    if (m_isFromNetwork) {
        if (!StopOldClient())
            return false;
        lock = LockLibraries();
    }
    Replace();
    VevSetupInitEventLog();
    PausePumping(kSettlingTime);
    return true;
}

void Passes::Replace() const
{
    if (m_isPatch) {
        VevSetupNameFiles(0);
        return;
    }
    if (FindAtHome(kOldClientProgram))
        VevSetupUnload(/*keep*/ TRUE);
    VevSetupDeleteFiles(/*force*/ TRUE);
    VevSetupNameFiles(0);
    VevSetupSetConfig(/*full*/ TRUE, /*skipBindingReview*/ m_isComponent);
    RegisterShellExtensions();
}

PassResult Passes::Refuse(UINT reason) const
{
    MessageBoxA(nullptr, base::LoadText(m_resources, reason).c_str(), "GUISETUP", kErrorBox);
    return kStop;
}

} // namespace setup

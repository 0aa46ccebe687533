// usage: setup [/UNINSTALL] [/NETWORK] [/DEBUG] [/EMBEDDED] [/OEMINST]
//
// Installs or removes the client by running GUISETUP pass after pass. It stands on nothing of the client, and ends
// with 0 only when the work was done.
#include "orvex/mappings.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/late_call.h"
#include "platform/base/profile_file.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"
#include "setup/common/child_program.h"
#include "setup/common/pass_results.h"
#include "setup/common/program_window.h"
#include "setup/common/switches.h"
#include "setup/library/machine.h"
#include "setup/library/registry/keys.h"

#include <cstdlib>

namespace setup {
namespace {

using base::JoinPath;

constexpr char kTitle[] = "ORVEX Setup";
constexpr char kPassProgram[] = "GUISETUP.EXE";

std::string OwnFolder()
{
    return base::FolderOf(base::ModulePath());
}

std::optional<FILETIME> LastWriteTime(const std::string& path)
{
    WIN32_FIND_DATAA file;
    return base::FindHandle(FindFirstFileA(path.c_str(), &file)) ? std::optional(file.ftLastWriteTime) : std::nullopt;
}

/// For a set that brings the C runtime library along.
void RefreshRuntimeLibrary()
{
    constexpr char kRuntime[] = "MSVCRT.DLL";
    const std::string ours = JoinPath(OwnFolder(), kRuntime), installed = JoinPath(base::SystemFolder(), kRuntime);
    const auto ourTime = LastWriteTime(ours), installedTime = LastWriteTime(installed);
    if (ourTime && (!installedTime || CompareFileTime(&*ourTime, &*installedTime) > 0))
        CopyFileA(ours.c_str(), installed.c_str(), FALSE);
}

/// The client that serves the set must then keep running until the files are copied.
bool RunsFromNetwork()
{
    const std::string path = base::ModulePath();
    if (path.starts_with("\\\\"))
        return true;
    const base::LateCall<decltype(VevGetDriveMapping)> getMapping("orxapi32.dll", "VevGetDriveMapping");
    char service[VEV_NAME_SIZE] = "", root[VEV_DRIVE_ROOT_SIZE];
    return getMapping && getMapping(base::ToUpper(path.front()) - 'A' + 1, service, root) == VEV_OK && *service;
}

std::string CommonSwitches(const Switches& switches)
{
    // RunsFromNetwork keeps a library of the client in use, which a removal could then not delete.
    const bool isFromNetwork = !switches.Has("UNINSTALL") && RunsFromNetwork();
    std::string text = switches.Has("NETWORK") || switches.Has("N") || isFromNetwork ? " /NETWORK" : "";
    for (const char* word : {"DEBUG", "EMBEDDED", "OEMINST"}) {
        if (switches.Has(word))
            text.append(" /").append(word);
    }
    return text;
}

std::string SetFolder()
{
    const std::string below = JoinPath(OwnFolder(), "FILES");
    return base::FileExists(JoinPath(below, kPassProgram)) ? below : OwnFolder();
}

bool PointAtSet()
{
    const auto key = CreateMachineKey(kSetupKey);
    return key.WriteString("SetupPath", SetFolder()) == ERROR_SUCCESS &&
           key.WriteString("SourcePath", SetFolder()) == ERROR_SUCCESS;
}

std::string LocationForUser(bool debug)
{
    const std::string path = JoinPath(SetFolder(), "language.ini");
    if (debug)
        ShowDebugNote(path, "Language INI filename");
    const LANGID user = GetUserDefaultLangID();
    const std::string language = base::Format("%X", PRIMARYLANGID(user));
    const std::string variant = base::Format("%X", SUBLANGID(user));
    const base::ProfileFile ini(path);
    std::string location = ini.Text(language, variant);
    if (location.empty())
        location = ini.Text(language, "default");
    if (location.empty())
        location = kDefaultLocation;
    if (debug)
        ShowDebugNote("Language ID: " + language + ", SubLang ID: " + variant + " , Location: " + location, "Location");
    return location;
}

void RecordLocation(bool debug)
{
    // The client of a server speaks the server's language.
    const std::string location = OpenMachineKey(kServerKey)
                                     ? OpenMachineKey(kProductKey).ReadString("Location").value_or(kDefaultLocation)
                                     : LocationForUser(debug);
    for (const char* name : {"Location", "IconicLocation"})
        CreateMachineKey(kSetupKey).WriteString(name, location);
}

int RunPass(const std::string& arguments, bool debug)
{
    // The folder changes when a pass has copied GUISETUP to the local disk.
    const auto folder = OpenMachineKey(kSetupKey).ReadString("SetupPath");
    if (!folder)
        return kBroken;
    const std::string program = JoinPath(*folder, kPassProgram);
    if (debug)
        ShowDebugNote("Executing: " + program + " CmdLine: " + arguments);
    const int result = RunChild(program, arguments);
    if (debug)
        ShowDebugNote(base::Format("Exit code is %d", result));
    return result;
}

void ShowRefusal(const char* reason)
{
    MessageBoxA(nullptr, reason, kTitle, MB_ICONERROR | MB_SETFOREGROUND);
}

/// False when a pass failed.
bool RunPasses(const Switches& switches)
{
    const bool debug = switches.Has("DEBUG");
    const std::string common = CommonSwitches(switches);
    // Without these values GUISETUP could not even find the text of its own refusal.
    if (!PointAtSet()) {
        ShowRefusal("Setup may not change the settings of this computer. Log on to Windows as an administrator, and "
                    "then run Setup again.");
        return false;
    }
    RecordLocation(debug);

    int result = RunPass((switches.Has("UNINSTALL") ? "/UNINSTALL" : "/PASS1") + common, debug);
    while (result == kRunPass2 || result == kRunPass3)
        result = RunPass((result == kRunPass2 ? "/PASS2" : "/PASS3") + common, debug);
    // The local copy cannot remove itself.
    if (result == kRunCleanUp && PointAtSet())
        RunPass("/PASS4" + common, debug);
    return result == kStop;
}

int Work()
{
    // A second run would change and then delete the Setup key under the first, which would install half a client.
    const base::KernelHandle mutex(CreateMutexA(base::OpenToEveryone(), FALSE, "VevSetupRunning"));
    const base::MutexHold onlyRun(mutex.Get(), 0);
    if (!onlyRun) {
        ShowRefusal("Setup is already running.");
        return EXIT_FAILURE;
    }
    RefreshRuntimeLibrary();
    const bool hasEndedWell = RunPasses(Switches(GetCommandLineA()));
    // GUISETUP removes the key when it has finished. It is still there after a refusal or an early Cancel.
    const bool wasFinished = DeleteMachineKey(kSetupKey) == ERROR_FILE_NOT_FOUND;
    return hasEndedWell && wasFinished ? EXIT_SUCCESS : EXIT_FAILURE;
}

void RaisePassWindow()
{
    if (const DWORD window = OpenMachineKey(kSetupKey).ReadDword("Window").value_or(0))
        SetForegroundWindow(reinterpret_cast<HWND>(window));
}

/// The window only shows that setup runs: it can be moved, but neither opened nor closed.
LRESULT CALLBACK WindowProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    constexpr WPARAM kCommandBits = 0xFFF0;
    if (message == WM_SYSCOMMAND && (wParam & kCommandBits) != SC_MOVE)
        return 0;
    if (message == WM_SETFOCUS)
        base::Guarded(RaisePassWindow);
    return DefWindowProcA(window, message, wParam, lParam);
}

} // namespace
} // namespace setup

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    using namespace setup;
    return WorkBehind({"ORVEXSETUP", kTitle, "TolmarSetup", true, WindowProcedure}, EXIT_FAILURE, Work);
}

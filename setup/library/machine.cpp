#include "setup/library/machine.h"

#include "orvex/setup.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"
#include "setup/library/registry/keys.h"

#include <cstdlib>

namespace setup {
namespace {

constexpr DWORD kFirstSelfContainedServer = 80000;

// Removal deletes the home directory's value before it has finished with the directory.
base::CriticalSection g_homeLock;
std::string g_lastKnownHome;

std::string RegisteredHome()
{
    if (!IsServerMachine())
        return OpenMachineKey(kProductKey).ReadString("Home").value_or("");
    const std::string serverHome = OpenMachineKey(kServerKey).ReadString("Home").value_or("");
    return serverHome.empty() ? "" : serverHome + "\\Vev";
}

BOOL GivePath(char* buffer, std::string (*read)())
{
    return buffer && base::Guarded(false, [&] {
               const std::string path = read();
               const bool isUsable = !path.empty() && path.size() < MAX_PATH;
               base::CopyText({buffer, MAX_PATH}, isUsable ? path : "");
               return isUsable;
           });
}

} // namespace

bool IsServerMachine()
{
    return IsMachineDV4NTServer() != 0;
}

bool IsOldServerMachine()
{
    const DWORD revision = IsMachineDV4NTServer();
    return revision != 0 && revision < kFirstSelfContainedServer;
}

bool IsWindowsNt31()
{
    return LOWORD(GetVersion()) == MAKEWORD(3, 10);
}

std::string HomeDirectory()
{
    std::string home = RegisteredHome();
    if (!home.empty()) {
        const std::scoped_lock lock(g_homeLock);
        g_lastKnownHome = home;
    }
    return home;
}

std::string LastKnownHome()
{
    HomeDirectory();
    const std::scoped_lock lock(g_homeLock);
    return g_lastKnownHome;
}

std::string InstallPath()
{
    return SetupValue("OrvexPath");
}

std::string ClientPath()
{
    const std::string path = InstallPath();
    return path.empty() ? LastKnownHome() : path;
}

std::string ResourcePath(const std::string& location)
{
    return base::JoinPath(ClientPath(), location.empty() ? "resource" : "resource\\" + location);
}

std::string SetupValue(const char* name)
{
    return OpenMachineKey(kSetupKey).ReadString(name).value_or("");
}

void SetSetupValue(const char* name, const std::string& text)
{
    CreateMachineKey(kSetupKey).WriteString(name, text);
}

std::string SetupLocation()
{
    const std::string location = SetupValue("Location");
    return location.empty() ? kDefaultLocation : location;
}

std::string QuoteIfBlank(const std::string& path)
{
    return path.find(' ') == std::string::npos ? path : '"' + path + '"';
}

std::string ShortenIfBlank(const std::string& path)
{
    const std::string folder = ClientPath();
    if (folder.find(' ') == std::string::npos || !base::StartsWithNoCase(path, folder))
        return path;
    char shortened[MAX_PATH];
    const DWORD length = GetShortPathNameA(folder.c_str(), shortened, sizeof shortened);
    return length > 0 && length < sizeof shortened ? shortened + path.substr(folder.size()) : path;
}

} // namespace setup

using namespace setup;

DWORD WINAPI IsMachineDV4NTServer()
{
    return base::Guarded<DWORD>(0, []() -> DWORD {
        const auto server = OpenMachineKey(kServerKey);
        if (!server)
            return 0;
        const DWORD revision = std::strtoul(server.ReadString("Revision").value_or("").c_str(), nullptr, 10);
        return revision ? revision : 1;
    });
}

BOOL WINAPI VevSetupGetHomeDirectory(char* path)
{
    return GivePath(path, HomeDirectory);
}

BOOL WINAPI VevSetupReturnPath(char* path)
{
    return GivePath(path, InstallPath);
}

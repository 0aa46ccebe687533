// usage: labsetup [start]
//
// Registers the staged client with Windows through the setup library, or starts its workstation service. The areas of
// the drivers are left out, since the lab's devices stand in for those.
#include "orvex/setup.h"
#include "orvex/workstation_service.h"
#include "platform/base/files.h"
#include "platform/base/library.h"
#include "platform/base/registry.h"
#include "platform/base/service.h"

#include <cstdio>
#include <stdexcept>

namespace {

void Require(bool succeeded, const std::string& step)
{
    if (!succeeded)
        throw std::runtime_error("cannot " + step + " (error " + std::to_string(GetLastError()) + ')');
}

/// Setup registers these files where it installs them, which is not where the build stages them.
void PlaceComponents(const std::string& home, const std::string& lab)
{
    const std::string folder = home + "\\orxws";
    const auto place = [&](const std::string& staged, const char* name) {
        return CreateHardLinkA(base::JoinPath(folder, name).c_str(), staged.c_str(), nullptr);
    };
    Require(base::CreateFolders(folder), "create " + folder);
    // A partial build does without the provider, and with a service that only runs.
    place(home + "\\ORXNET32.dll", "orxnet32.dll");
    place(home + "\\ORXVDD.dll", "orxvdd.dll");
    place(lab + "\\labrecord.exe", "ORXMAP.DLL");
    Require(place(home + "\\ORXWS.exe", "orxws.exe") || place(lab + "\\labservice.exe", "orxws.exe"),
            "place the service");

    // The starter looks for its programs here, and they for each other.
    const std::string apps = home + "\\apps";
    Require(base::CreateFolders(apps), "create " + apps);
    for (const char* program : {"TOL.exe", "login.exe", "logout.exe", "NTPASSWD.exe", "POPMSG.exe", "POPPRINT.exe",
                                "messages.exe", "SENDMSG.exe"})
        CreateHardLinkA(base::JoinPath(apps, program).c_str(), base::JoinPath(home, program).c_str(), nullptr);
}

void Register()
{
    Require(VevSetupWsGetConfig(nullptr, /*showDialogs*/ FALSE, /*setupMode*/ FALSE, /*fromRegistry*/ FALSE, nullptr) ==
                IDOK,
            "read the settings");
    VevSetupWsSetConfig(/*full*/ TRUE);
    Require(VevSetupInitEventLog() == ERROR_SUCCESS, "register the event sources");

    // The service needs the drivers, and the lab's come up only after Windows has started its services.
    const base::Service service(VEV_WORKSTATION_SERVICE, SERVICE_CHANGE_CONFIG);
    Require(ChangeServiceConfigA(service.Get(), SERVICE_NO_CHANGE, SERVICE_DEMAND_START, SERVICE_NO_CHANGE, nullptr,
                                 nullptr, nullptr, nullptr, nullptr, nullptr, nullptr),
            "have the service started on demand");
}

/// Setup does this with the transport's driver, and lodctr adds the two indexes.
void RegisterCounters()
{
    const auto key =
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SYSTEM\\CurrentControlSet\\Services\\Vev\\Performance");
    key.WriteString("Library", "orxperf.dll");
    for (const std::string step : {"Open", "Collect", "Close"})
        key.WriteString(step.c_str(), step + "VevPerformanceData");
    key.WriteDword("First Counter", 1000);
    key.WriteDword("First Help", 1001);
}

void StartWorkstationService()
{
    const base::Service service(VEV_WORKSTATION_SERVICE, SERVICE_START | SERVICE_QUERY_STATUS);
    Require(service && StartServiceA(service.Get(), 0, nullptr), "start the service");
    constexpr DWORD kPollInterval = 10;
    while (service.Status().value().dwCurrentState == SERVICE_START_PENDING)
        Sleep(kPollInterval);
}

} // namespace

int main(int count, char** arguments)
{
    try {
        if (count > 1 && std::string_view(arguments[1]) == "start") {
            StartWorkstationService();
            return 0;
        }
        const std::string lab = base::FolderOf(base::ModulePath());
        char home[MAX_PATH];
        Require(SetCurrentDirectoryA(lab.c_str()) && VevSetupGetHomeDirectory(home), "find the client");
        PlaceComponents(home, lab);
        Register();
        RegisterCounters();
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "labsetup: %s\n", failure.what());
        return 1;
    }
}

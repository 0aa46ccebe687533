// Does to the client what a restart of Windows and the next logon would. Other programs keep running.
#include "lab/hosts/restart/restart.h"
#include "orvex/workstation_service.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"
#include "platform/base/service.h"
#include "platform/base/strings.h"

#include <cstdio>

namespace {

// A service whose status cannot be read counts as stopped.
DWORD StateOf(const base::Service& service)
{
    const auto status = service.Status();
    return status ? status->dwCurrentState : SERVICE_STOPPED;
}

template <typename Condition>
bool Await(const Condition& condition)
{
    // Gives up after 1000 tries with pauses of 20 ms, about 20 seconds. The first test comes
    // before any pause.
    constexpr DWORD kPause = 20, kTries = 1000;
    for (DWORD tries = 0; tries < kTries; ++tries, Sleep(kPause)) {
        if (condition())
            return true;
    }
    return false;
}

bool Stop(const base::Service& service)
{
    SERVICE_STATUS status;
    // The result is ignored because the state decides: a service that is already stopped passes at
    // the first test.
    ControlService(service.Get(), SERVICE_CONTROL_STOP, &status);
    return Await([&] { return StateOf(service) == SERVICE_STOPPED; });
}

bool Start(const base::Service& service)
{
    // The manager refuses while it still counts the last process as alive.
    return Await([&] {
        // Tried again at each poll while the service is stopped, but not while it is still
        // starting.
        if (StateOf(service) == SERVICE_STOPPED)
            StartServiceA(service.Get(), 0, nullptr);
        return StateOf(service) == SERVICE_RUNNING;
    });
}

base::RegistryKey Key(const char* path)
{
    return base::RegistryKey::Open(HKEY_LOCAL_MACHINE, path);
}

void LogOn()
{
    // Userinit is a list separated by commas, and each program in it is started.
    const std::string programs =
        Key("SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion\\Winlogon").ReadString("Userinit").value_or("");
    for (const std::string_view program : base::Split(programs, ','))
        base::StartProcess(std::string(program));
}

} // namespace

int main()
{
    const base::Service service(VEV_WORKSTATION_SERVICE, SERVICE_ALL_ACCESS);
    const bool startsWithWindows =
        Key("SYSTEM\\CurrentControlSet\\Services\\" VEV_WORKSTATION_SERVICE).ReadDword("Start") == SERVICE_AUTO_START;
    // The service stops first, since files that it holds open could not be moved or deleted. It
    // starts again only if it is set to start automatically, and the logon programs come last,
    // when it is running.
    const bool hasStopped = Stop(service);
    lab::SimulateRestart();
    if (!hasStopped || (startsWithWindows && !Start(service))) {
        std::fprintf(stderr, "labrestart: the workstation service did not %s\n", hasStopped ? "start" : "stop");
        return 1;
    }
    LogOn();
    return 0;
}

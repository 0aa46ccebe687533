#include "orvex/setup.h"
#include "orvex/workstation_service.h"
#include "platform/base/service.h"
#include "platform/base/strings.h"
#include "setup/library/areas/area.h"
#include "setup/library/dialogs/busy_dialog.h"
#include "setup/library/dialogs/texts.h"
#include "setup/library/machine.h"
#include "setup/library/registry/services.h"

#include <algorithm>

namespace setup {
namespace {

struct ClientService {
    const char* name;
    const char* title;
    DWORD timeToEnd;
};

/// Each stands on the next.
constexpr ClientService kServices[] = {
    {VEV_WORKSTATION_SERVICE, VEV_WORKSTATION_SERVICE, 4000},
    {kRedirectorService, "Orvex Installable File System", 4000},
    {kTransportService, "Orvex IP Transport Driver", 2000},
};

void AwaitEnd(const ClientService& service)
{
    constexpr DWORD kPollInterval = 100;
    const base::Service stopping(service.name, SERVICE_QUERY_STATUS);
    for (DWORD waited = 0; waited < service.timeToEnd; waited += kPollInterval, Sleep(kPollInterval)) {
        if (const auto status = stopping.Status(); !status || status->dwCurrentState == SERVICE_STOPPED)
            return;
    }
}

bool Stop(const ClientService& service)
{
    if (const DWORD error = SetupStopService(service.name)) {
        ShowMessage(nullptr,
                    base::Format("Windows NT\xAE error %ld occured trying to stop %s service.", error, service.title),
                    "Service Error", MB_ICONERROR | MB_SETFOREGROUND);
        return false;
    }
    AwaitEnd(service);
    return true;
}

} // namespace
} // namespace setup

int WINAPI VevSetupClose()
{
    using namespace setup;
    constexpr int kStillRunning = 2;
    const bool isStopped = base::Guarded(false, [] {
        return HomeDirectory().empty() ||
               WorkBehindNotice(IDD_STOPPING, nullptr, [] { return std::ranges::all_of(kServices, Stop); });
    });
    return isStopped ? kDone : kStillRunning;
}

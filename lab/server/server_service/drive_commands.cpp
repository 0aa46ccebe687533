// The servers' side of the workstation's drive mappings.

#include "lab/server/directory/names.h"
#include "lab/server/server_service/hosted_services.h"
#include "lab/shared/drives.h"

namespace lab {
namespace {

class DriveCommands {
public:
    explicit DriveCommands(Network& network)
    {
        // The redirector asks this before it maps a drive.
        network.OnCommand("drives.can-serve", [&network](const Network::Words& words) {
            const HostedService* service = network.Service<HostedServices>().Find(PcToLatin1(words.at(0)));
            return service && service->IsRunning() && service->server->up ? "yes" : "no";
        });
        network.OnCommand("drives.open-files", [](const Network::Words& words) {
            const WorkstationLock lock;
            SharedDrives().OpenFiles(ToNumber(words.at(0))) = ToNumber(words.at(1));
            return "";
        });
    }
};

const ServiceRegistration<DriveCommands> kRegistration;

} // namespace
} // namespace lab

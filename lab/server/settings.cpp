// The state in which a reset leaves the workstation's drivers, and the commands that change it and the servers.
#include "lab/server/settings.h"

#include "lab/shared/workstation.h"
#include "orvex/rpc.h"
#include "orvex/workstation.h"

#include <algorithm>

namespace lab {
namespace {

using Words = Network::Words;

class Settings {
public:
    explicit Settings(Network& network)
    {
        const auto add = [&](const char* name, auto change) {
            network.OnCommand(name, [=](const Words& words) { return change(words), ""; });
        };
        Workstation* workstation = FindWorkstation();
        add("drivers.running", [=](const Words& w) { workstation->driversRunning = ToNumber(w.at(0)); });
        add("drivers.pending", [=](const Words& w) { workstation->leaveRequestsPending = ToNumber(w.at(0)); });
        add("drivers.tick", [=](const Words& w) { workstation->tickMilliseconds = ToNumber(w.at(0)); });
        add("drivers.silent-tick", [=](const Words& w) { workstation->silentTickMilliseconds = ToNumber(w.at(0)); });
        add("drivers.adapter-byte", [=](const Words& w) { workstation->adapter[5] = ToNumber(w.at(0)); });

        const auto server = [&network](const Words& w) -> Server& { return network.ServerNamed(w.at(0)); };
        add("server.up", [=](const Words& w) { server(w).up = ToNumber(w.at(1)); });
        add("server.revision", [=](const Words& w) { server(w).revision = ToNumber(w.at(1)); });
        add("server.close-port", [=, &network](const Words& w) { network.ClosePort(server(w), ToNumber(w.at(1))); });
        network.OnCommand("server.network", [=](const Words& w) { return std::to_string(server(w).network); });

        network.OnCommand("network.text", [&network](const Words& path) {
            Config value = network.Section(path.at(0));
            for (const std::string& key : std::span(path).subspan(1))
                value = value[key];
            return value.Text();
        });

        // A service that is nothing but transport, for the tests and figures of the transport.
        constexpr uint16_t kEcho = 100;
        network.Serve(kEcho, kEcho, 1, [](Call& call) { call.out.Raw(call.in.Rest()); });
    }
};

const ServiceRegistration<Settings> kRegistration;

} // namespace

void ResetWorkstation(Config file)
{
    const Config settings = file["workstation"];
    Workstation& workstation = *FindWorkstation();
    ClearWorkstation();

    const Server own{.network = file["servers"].Items().at(0)["network"].Number()};
    workstation.address = {own.network, static_cast<uint16_t>(settings["subnetwork"].Number())};
    std::ranges::transform(settings["adapter"].Items(), workstation.adapter, [](Config byte) { return byte.Number(); });
    workstation.leaveRequestsPending = false;
    workstation.tickMilliseconds = 200;
    workstation.silentTickMilliseconds = 1;
    workstation.driversRunning = true;

    const std::string location = settings["location"].Text();
    workstation.variables[VEV_VAR_LOCATION].Write(location.c_str(), location.size() + 1);
    const VEV_PORT routing = own.AddressOf(VEV_SERVICE_SERVER).Record();
    workstation.variables[VEV_VAR_ROUTING_PORT].Write(&routing, sizeof routing);
    const VEV_PORT driveZ = own.AddressOf(settings["driveZPort"].Number()).Record();
    workstation.variables[VEV_VAR_DRIVE_Z_PORT].Write(&driveZ, sizeof driveZ);
}

} // namespace lab

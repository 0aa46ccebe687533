#include "lib/nsm/agents.h"

#include "orvex/directory.h"
#include "orvex/sockets.h"
#include "orvex/workstation.h"

namespace nsm {
namespace {

/// A port of this workstation, moved to another network.
Status PortOnNetwork(uint32_t network, VEV_PORT& port)
{
    uint32_t socket = 0;
    if (const Status status =
            VevOpenSocket(&socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, &port, VEV_ANY_PORT))
        return status;
    VevCloseSocket(socket);
    VevSetPortFields(nullptr, &network, nullptr, nullptr, nullptr, nullptr, nullptr, &port);
    return VEV_OK;
}

Status PortOfServerNamed(std::string_view name, VEV_PORT& port)
{
    if (name.empty())
        return VEV_NSM_BAD_SERVER;
    return FindService(base::Format("SS@%s@Servers", std::string(name).c_str()).c_str(), port);
}

} // namespace

Status FindAgent(const VEV_NSM_SERVER* server, VEV_PORT& agent)
{
    if (!server)
        return VEV_NSM_BAD_SERVER;
    // A name may fill its field, and is then terminated by the first byte of the next.
    const std::string_view name = base::TextIn({reinterpret_cast<const char*>(server), sizeof server->name + 1});
    if (name.size() > sizeof server->name)
        return VEV_NSM_BAD_SERVER;
    if (wire::AddressOf(server->port).network != 0) {
        agent = server->port;
        return VEV_OK;
    }

    if (const Status status = server->number ? PortOnNetwork(server->number, agent) : PortOfServerNamed(name, agent))
        return status;
    VevSetPortFields(nullptr, nullptr, &wire::kServerSubnetwork, &kCurrentAgent.id, nullptr, nullptr, nullptr, &agent);
    return VEV_OK;
}

Status FindService(const char* name, VEV_PORT& port)
{
    char fullName[VEV_NAME_SIZE];
    return VevGetRpcPort(name, &port, fullName);
}

Location WorkstationLocation()
{
    Location location;
    return VevGetIntlLoc(location.data()) == VEV_OK ? location : Location();
}

} // namespace nsm

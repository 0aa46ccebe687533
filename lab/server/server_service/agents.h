// The servers' agents, which take their requests under interface 0, and the services hosted on Windows NT.
#pragma once

#include "lab/server/server_service/hosted_services.h"

namespace lab {

/// What a server answers to a request that its operating system has no use for.
constexpr VEV_STATUS kNotOnThisServer = 5015;

class Agents {
public:
    explicit Agents(Network& network);

    bool RunsOnNt(const Server& server) const { return m_ntServers.contains(&server); }

private:
    void MoveToNt(const Server& server);
    void Describe(Call& call) const;
    void ReadRegistry(Call& call) const;
    void ListDrives(Call& call) const;
    void ControlService(Call& call) const;
    void DeleteService(Call& call) const;

    Network& m_network;
    HostedServices& m_hosted;
    std::set<const Server*> m_ntServers;
};

} // namespace lab

// The services that the servers run. At first these are the directory's service objects, all running.
#pragma once

#include "lab/server/network.h"
#include "orvex/services.h"

#include <list>

namespace lab {

struct HostedService {
    std::string name;
    uint16_t type = 0;
    const Server* server = nullptr;
    /// Stays open while the service is stopped, so that it can say so.
    uint16_t port = 0;
    std::string program;
    std::vector<std::string> fields;
    uint16_t options = 0;

    uint32_t startTime = 0; ///< 0 while it is stopped
    /// What it reports while it runs; a print service's stand-in keeps its queue's bits here.
    uint16_t runningState = VEV_SVC_RUNNING;
    std::vector<std::string> users;

    bool IsRunning() const { return startTime != 0; }
};

class HostedServices {
public:
    explicit HostedServices(Network& network);

    /// Null when there is none. Names are compared as the directory does.
    HostedService* Find(std::string_view name);
    HostedService* Find(std::string_view name, const Server& server);
    HostedService* At(const Server& server, uint16_t port);
    std::vector<HostedService*> On(const Server& server);
    /// For a test's command; throws when there is none.
    HostedService& Named(const std::string& name);

    /// A stopped service on a port of its own, which its directory object then names.
    HostedService& Add(const std::string& name, uint16_t type, const Server& server);
    void Remove(const HostedService& service);
    void Start(HostedService& service);
    /// Starts or stops it; any other command changes nothing.
    void Obey(HostedService& service, uint16_t command);
    /// Reads a credential, and ends the call unless it is that of an administrator of the server.
    void RequireAdministrator(Call& call) const;

private:
    HostedService& Host(const std::string& name, uint16_t type, const Server& server, uint16_t port);
    HostedService Addressee(Call& call);
    void ReportStatus(Call& call);
    void ReportUsers(Call& call);

    Network& m_network;
    std::list<HostedService> m_services;
};

} // namespace lab

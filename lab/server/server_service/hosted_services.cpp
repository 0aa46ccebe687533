/*
 * Holds the services of all servers in one list and reports their status and users. The
 * constructor fills the list from the directory's service objects and starts each; later changes
 * come through the public methods and two commands. Because it is a std::list, the pointers and
 * references handed out stay valid until that very service is removed. A report finds its service
 * by the name in the request, then by the port that was called.
 */
#include "lab/server/server_service/hosted_services.h"

#include "lab/server/credentials.h"
#include "lab/server/directory/directory.h"
#include "lab/server/server_service/batch.h"
#include "lab/server/server_service/server_clock.h"
#include "orvex/rpc.h"

#include <algorithm>
#include <stdexcept>

namespace lab {
namespace {

const ServiceRegistration<HostedServices> kRegistration;

constexpr uint16_t kUsers = 245;
constexpr uint16_t kStatus = 246;
constexpr uint16_t kOldUsers = 252;
constexpr uint16_t kOldStatus = 253;

/// Above the well-known ports.
constexpr uint16_t kFirstFreePort = 200;

// The result points into the list itself, so changes made through it last. If several match, the
// earliest hosted wins.
template <typename Condition>
HostedService* FirstOf(std::list<HostedService>& services, const Condition& condition)
{
    const auto found = std::ranges::find_if(services, condition);
    return found == services.end() ? nullptr : &*found;
}

} // namespace

HostedServices::HostedServices(Network& network) : m_network(network)
{
    for (const auto& [key, object] : network.Service<Directory>().All()) {
        const Server* server = network.FindServer(object.server);
        if (object.objectClass != VEV_CLASS_SERVICE || !server)
            continue;
        // An object that already has an address keeps its port; the others get a free one from
        // Add. Both leave the service stopped, hence the Start.
        Start(object.rpcPort ? Host(object.name, object.subtype, *server, Address::From(*object.rpcPort).port)
                             : Add(object.name, object.subtype, *server));
    }

    // The old and the new procedure number share one handler and get the same answer.
    for (const uint16_t procedure : {kStatus, kOldStatus})
        network.Serve(kAnyPort, VEV_RPC_STATUS_INTERFACE, procedure, [this](Call& call) { ReportStatus(call); });
    for (const uint16_t procedure : {kUsers, kOldUsers})
        network.Serve(kAnyPort, VEV_RPC_STATUS_INTERFACE, procedure, [this](Call& call) { ReportUsers(call); });

    network.OnCommand("services.users", [this](const Network::Words& words) {
        // The whole list is replaced, so a command with only the service's name empties it.
        Named(words.at(0)).users.assign(words.begin() + 1, words.end());
        return "";
    });
    network.OnCommand("services.state", [this](const Network::Words& words) {
        // This sets what a running service reports; whether it runs depends on the start time
        // alone.
        Named(words.at(0)).runningState = ToNumber(words.at(1));
        return "";
    });
}

HostedService* HostedServices::Find(std::string_view name)
{
    return FirstOf(m_services, [&](const HostedService& service) { return SameName(service.name, name); });
}

HostedService* HostedServices::Find(std::string_view name, const Server& server)
{
    return FirstOf(m_services, [&](const HostedService& service) {
        return service.server == &server && SameName(service.name, name);
    });
}

HostedService* HostedServices::At(const Server& server, uint16_t port)
{
    return FirstOf(m_services,
                   [&](const HostedService& service) { return service.server == &server && service.port == port; });
}

std::vector<HostedService*> HostedServices::On(const Server& server)
{
    std::vector<HostedService*> services;
    for (HostedService& service : m_services) {
        if (service.server == &server)
            services.push_back(&service);
    }
    return services;
}

HostedService& HostedServices::Named(const std::string& name)
{
    if (HostedService* service = Find(name))
        return *service;
    throw std::invalid_argument("no service named " + name);
}

HostedService& HostedServices::Add(const std::string& name, uint16_t type, const Server& server)
{
    uint16_t port = kFirstFreePort;
    // If 200 and 201 are taken on this server, the new service gets 202. The same port on another
    // server does not count.
    while (m_network.IsOpen(server, port) || At(server, port))
        ++port;
    // The directory object must name the new port before clients can look it up. A name without an
    // object is hosted all the same.
    if (DirectoryObject* object = m_network.Service<Directory>().Find(name))
        object->rpcPort = server.AddressOf(port).Record();
    return Host(name, type, server, port);
}

HostedService& HostedServices::Host(const std::string& name, uint16_t type, const Server& server, uint16_t port)
{
    m_network.OpenPort(server, port);
    HostedService& service = m_services.emplace_back(HostedService{name, type, &server, port});
    if (type == VEV_SVC_TYPE_PRINT)
        service.runningState = VEV_SVC_ACCEPTS_JOBS | VEV_SVC_PRINTS_JOBS;
    return service;
}

void HostedServices::Remove(const HostedService& service)
{
    // Ports below 200 are left open, since they are not among those that Add gives out.
    if (service.port >= kFirstFreePort)
        m_network.ClosePort(*service.server, service.port);
    // Compared by address, so a namesake on another server stays. The caller's reference is dead
    // after this, which is why the port is closed first.
    m_services.remove_if([&](const HostedService& other) { return &other == &service; });
}

void HostedServices::Start(HostedService& service)
{
    // Starting a running service keeps its first start time.
    if (!service.IsRunning())
        service.startTime = m_network.Service<ServerClock>().Now(*service.server);
}

void HostedServices::Obey(HostedService& service, uint16_t command)
{
    // Stopping clears only the start time; users and running state are kept for the next start.
    if (command == VEV_COMMAND_START)
        Start(service);
    else if (command == VEV_COMMAND_STOP)
        service.startTime = 0;
}

void HostedServices::RequireAdministrator(Call& call) const
{
    // The credential is taken from the request at this point, so callers must call this exactly
    // where it stands among their arguments.
    const std::string* user = m_network.Service<Credentials>().UserOf(call.in.Nonce());
    if (!user)
        Fail(VEV_DV_FOREIGN_NONCE);
    if (!m_network.Service<Directory>().IsServerAdministrator(*user, call.server.name))
        Fail(VEV_SVR_NOT_ADMINISTRATOR);
}

/// The service that the request names, or else the one behind its port.
HostedService HostedServices::Addressee(Call& call)
{
    // The answer is a copy because the login service below is made up for this one call.
    if (const HostedService* named = Find(call.in.Text(), call.server))
        return *named;
    if (const HostedService* behindPort = At(call.server, call.port))
        return *behindPort;
    if (call.port != VEV_SERVICE_LOGIN)
        Fail(VEV_SVC_NOT_FOUND);
    // The login service has no directory object.
    HostedService service{"Login@" + ServerGroup(call.server.name), VEV_SVC_TYPE_LOGIN, &call.server, call.port};
    Start(service);
    return service;
}

void HostedServices::ReportStatus(Call& call)
{
    const HostedService service = Addressee(call);
    const size_t users = service.users.size();
    call.out.Text(service.name).U16(service.type).Text(call.server.name);
    // The first count is of active users, the second is the list's length: a stopped service with
    // three users sends 0 and 3.
    call.out.U16(service.IsRunning() ? users : 0).U32(users).U32(service.startTime);
    // A print service's state is bits, of which the value for "stopped" would be one.
    const uint16_t stopped = service.type == VEV_SVC_TYPE_PRINT ? 0 : VEV_SVC_STOPPED;
    call.out.U16(service.IsRunning() ? service.runningState : stopped);
}

void HostedServices::ReportUsers(Call& call)
{
    // The batch is a view into this copy's users, so the copy needs a name to live through the
    // loop.
    const HostedService service = Addressee(call);
    for (const std::string& user : StartBatch(call, service.users, VEV_SVC_USERS_PER_CALL))
        call.out.Text(user);
}

} // namespace lab

/*
 * Answers the agents' requests under interface 0 and keeps the set of servers that count as
 * Windows NT machines. The constructor binds each procedure either to whichever port is asked or
 * to the server service's port alone. A server enters the set through the command "agents.nt", and
 * the handlers consult that set to decide what they answer. Work on services is passed to
 * HostedServices, which holds them, while the deletion of names goes through the directory's
 * sessions.
 */
#include "lab/server/server_service/agents.h"

#include "lab/server/credentials.h"
#include "lab/server/directory/sessions.h"
#include "lab/server/server_service/batch.h"
#include "lab/shared/hex.h"
#include "orvex/rpc.h"

namespace lab {
namespace {

const ServiceRegistration<Agents> kRegistration;

constexpr uint16_t kAgentInterface = 0;
constexpr uint16_t kDeleteName = 2;
constexpr uint16_t kDeleteService = 22;
constexpr uint16_t kDescribe = 26;
constexpr uint16_t kRegistryValue = 29;
constexpr uint16_t kDrives = 63;
constexpr uint16_t kControlService = 254;

/// Where a Windows NT server takes the commands for its file and print services, by the registry value that tells.
const std::map<std::string, uint16_t> kHostPorts{{"DVFilePort", 60}, {"DVPrintPort", 61}};
constexpr AttributeId kNtComputerAttribute{5, 10003};
constexpr size_t kDrivesPerPage = 1;
constexpr uint16_t kAssistanceType = 18;

void DeleteName(DirectoryCall& call)
{
    // The request holds the class, the record type and then the name, so the class has to be kept
    // until the name is read.
    const uint16_t objectClass = call.in.U16();
    if (call.in.U16() != VEV_RECORD_MAIN)
        Fail(VEV_DV_BAD_ARGUMENT);
    const DirectoryObject& object = call.Require(call.in.Text(), objectClass);
    call.RequireAdministrator(object);
    call.directory.Remove(object.name);
}

} // namespace

Agents::Agents(Network& network) : m_network(network), m_hosted(network.Service<HostedServices>())
{
    // The bound handlers keep this object's address, so it must stay in place as long as the
    // network can call them.
    const auto serve = [&](uint16_t port, uint16_t procedure, void (Agents::*handler)(Call&) const) {
        network.Serve(port, kAgentInterface, procedure, std::bind_front(handler, this));
    };
    serve(kAnyPort, kDescribe, &Agents::Describe);
    serve(VEV_SERVICE_SERVER, kRegistryValue, &Agents::ReadRegistry);
    serve(VEV_SERVICE_SERVER, kDrives, &Agents::ListDrives);
    serve(VEV_SERVICE_SERVER, kDeleteService, &Agents::DeleteService);
    serve(kAnyPort, kControlService, &Agents::ControlService);
    network.Service<DirectorySessions>().Serve({{kDeleteName, DeleteName}}, kAgentInterface);

    network.OnCommand("agents.nt", [this](const Network::Words& words) {
        MoveToNt(m_network.ServerNamed(words.at(0)));
        return "";
    });
}

void Agents::MoveToNt(const Server& server)
{
    // Servers are told apart by address, so a second move of the same server leaves the set as it
    // was.
    m_ntServers.insert(&server);
    for (const auto& [value, port] : kHostPorts)
        m_network.OpenPort(server, port);
    // Only the reported state changes. The start time is untouched, so a stopped service stays
    // stopped, and a print service loses its queue bits here.
    for (HostedService* service : m_hosted.On(server)) {
        service->runningState = VEV_SVC_RUNNING;
        if (DirectoryObject* object = m_network.Service<Directory>().Find(service->name))
            object->attributes[kNtComputerAttribute] = Attribute::OfText("NT" + server.name);
    }
}

void Agents::Describe(Call& call) const
{
    call.out.U16(0).Text(call.server.name).U16(0).Text(RunsOnNt(call.server) ? "NT" : "ORVEX").U32(call.server.network);
}

void Agents::ReadRegistry(Call& call) const
{
    if (!m_network.Service<Credentials>().UserOf(call.in.Nonce()))
        Fail(VEV_DV_FOREIGN_NONCE);
    call.in.U16();
    const std::string key = call.in.Text();
    const auto value = kHostPorts.find(call.in.Text());
    // The lookup goes by the value's name alone; the key is merely echoed in the answer.
    if (!RunsOnNt(call.server) || value == kHostPorts.end())
        Fail(kNotOnThisServer);
    call.out.Text(key).Text(value->first).Text(ToHex(call.server.AddressOf(value->second).Record().bytes));
}

void Agents::ListDrives(Call& call) const
{
    const auto disks = m_network.Section("serverService")["servers"][call.server.name]["disks"].Items();
    for (const Config& disk : StartBatch(call, disks, kDrivesPerPage)) {
        // The batch is a view into disks, so the pointer difference is the place in the whole
        // list, not in the page. The third disk has index 2 and becomes "E:".
        const std::string name{static_cast<char>('C' + (&disk - disks.data())), ':'};
        call.out.Text(name).U32(disk["size"].Number()).U32(disk["used"].Number());
    }
}

void Agents::ControlService(Call& call) const
{
    // A missing service is not reported yet: the password and the administrator's credential are
    // checked first.
    HostedService* const service = m_hosted.Find(call.in.Text(), call.server);
    // On any server, a directory-assistance service that runs takes notices at its own port.
    const bool takesNotices = service && service->type == kAssistanceType && service->IsRunning();
    if (!RunsOnNt(call.server) && !takesNotices)
        Reject(VEV_NO_SUCH_PROCEDURE);
    const uint16_t command = call.in.U16();
    if (call.in.Text() != m_network.Section("serverService")["agentPassword"].Text())
        Fail(VEV_DV_WRONG_PASSWORD);
    m_hosted.RequireAdministrator(call);
    if (!service)
        Fail(VEV_SVC_NOT_FOUND);
    m_hosted.Obey(*service, command);
}

void Agents::DeleteService(Call& call) const
{
    m_hosted.RequireAdministrator(call);
    // The credential stands ahead of the name in this request, so the administrator check has to
    // run before this read.
    const HostedService* const service = m_hosted.Find(call.in.Text(), call.server);
    if (!service)
        Fail(kNotOnThisServer);
    m_hosted.Remove(*service);
}

} // namespace lab

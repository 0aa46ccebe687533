// The server service: what a server has installed, and the administration of its services.

#include "lab/server/server_service/agents.h"
#include "lab/server/server_service/batch.h"
#include "lab/server/server_service/hosted_services.h"
#include "orvex/rpc.h"
#include "platform/base/strings.h"

namespace lab {
namespace {

enum Procedure : uint16_t {
    kPrograms = 5,
    kFields = 8,
    kOldConfiguration = 9,
    kAddService = 21,
    kRemoveService = 22,
    kAdminCommand = 23,
    kFirstSlots = 27,
    kSecondSlots = 28,
    kOptions = 30,
    kServices = 33,
    kRevision = 39,
    kLocations = 43,
    kConfiguration = 60,
    kRegisterProcess = 64,
};

// Answers the server service's procedures. What is installed comes from the configuration at each
// call, while services are looked up and changed through HostedServices, so changes made there
// show up here at once.
class ServerService {
public:
    explicit ServerService(Network& network) : m_network(network), m_hosted(network.Service<HostedServices>())
    {
        // The hosted services are already listed by now, because fetching them in the initializer
        // has built them from the directory.
        for (const Server& server : network.Servers())
            AssignPrograms(server);
        network.Advertise(VEV_SERVICE_SERVER);
        Serve(kPrograms, &ServerService::ListPrograms);
        Serve(kServices, &ServerService::ListServices);
        Serve(kRevision, &ServerService::ReportRevision);
        Serve(kLocations, &ServerService::ListLocations);
        Serve(kConfiguration, &ServerService::ReportConfiguration);
        Serve(kOldConfiguration, &ServerService::ReportConfiguration);
        Serve(kFirstSlots, &ServerService::ListCards);
        Serve(kSecondSlots, &ServerService::ListLines);
        Serve(kAddService, &ServerService::AddService);
        Serve(kRemoveService, &ServerService::RemoveService);
        Serve(kAdminCommand, &ServerService::RunCommand);
        Serve(kFields, &ServerService::ReportFields);
        Serve(kOptions, &ServerService::ReportOptions);
        Serve(kRegisterProcess, &ServerService::RegisterProcess);
    }

private:
    void Serve(Procedure procedure, void (ServerService::*handler)(Call&))
    {
        // The service's number serves as both port and interface. The handler keeps this object's
        // address, so the object must outlive its registrations.
        m_network.Serve(VEV_SERVICE_SERVER, VEV_SERVICE_SERVER, procedure, std::bind_front(handler, this));
    }

    Config Section() const { return m_network.Section("serverService"); }
    Config Own(const Server& server) const { return Section()["servers"][server.name]; }

    /// Those of every server, then its own.
    std::vector<Config> ProgramsOf(const Server& server) const
    {
        // The order decides between programs that clash: TypeOfProgram takes the first of a name,
        // so a common one wins, while AssignPrograms lets the last of a type win, so the server's
        // own does.
        std::vector<Config> programs = Section()["programs"].Items();
        std::ranges::copy(Own(server)["programs"].Items(), std::back_inserter(programs));
        return programs;
    }

    void AssignPrograms(const Server& server)
    {
        for (const Config& program : ProgramsOf(server)) {
            for (HostedService* service : m_hosted.On(server)) {
                // Services from the directory come with a type but no program, so the type is what
                // joins the two.
                if (service->type != program["type"].Number())
                    continue;
                service->program = program["name"].Text();
                service->fields = program["fields"].Texts();
            }
        }
    }

    void ListPrograms(Call& call) { SendPrograms(call, ProgramsOf(call.server)); }

    void ListServices(Call& call)
    {
        std::vector<std::pair<std::string, uint16_t>> services;
        for (const HostedService* service : m_hosted.On(call.server))
            services.emplace_back(service->name, service->type);
        SendServices(call, services);
    }

    void ReportRevision(Call& call)
    {
        const uint32_t revision = call.server.revision;
        // Revision 50123 becomes "5.01": 50123 / 10000 is 5, and 501 % 100 is 1. The last two
        // digits appear only in the number sent beside the text.
        const std::string text = base::Format("%u.%02u", revision / 10000, revision / 100 % 100);
        call.out.Text(call.server.name).U32(revision).Text(text).U32(call.server.network);
    }

    void ListLocations(Call& call)
    {
        // The locations are the same whichever server is asked.
        const auto locations = Section()["locations"].Texts();
        call.out.U16(locations.size());
        for (const std::string& location : locations)
            call.out.Text(location);
    }

    /// Writes the count of one of the server's lists, and yields its entries.
    std::vector<Config> StartList(Call& call, const char* list) const
    {
        std::vector<Config> entries = Own(call.server)[list].Items();
        // The count goes out here, so the caller must write its entries next, before anything
        // else.
        call.out.U16(entries.size());
        return entries;
    }

    void ReportConfiguration(Call& call)
    {
        // A server on Windows NT refuses this before anything is written; its drives are listed by
        // the agents.
        if (m_network.Service<Agents>().RunsOnNt(call.server))
            Fail(kNotOnThisServer);
        for (const Config& disk : StartList(call, "disks"))
            call.out.Text(disk["name"].Text()).U32(disk["size"].Number()).U32(disk["used"].Number());
        // The printers' count follows the last disk directly, so a reader has to use up all the
        // disks to find it.
        for (const Config& printer : StartList(call, "printers"))
            call.out.Text(printer["name"].Text()).U16(printer["kind"].Number()).U16(printer["inUse"].Flag());
    }

    void ListCards(Call& call)
    {
        for (const Config& card : StartList(call, "cards")) {
            call.out.U16(card["slot"].Number()).Text(card["name"].Text()).U16(card["kind"].Number());
            call.out.Text(card["text"].Text()).U16(card["interrupt"].Number());
        }
    }

    void ListLines(Call& call)
    {
        for (const Config& line : StartList(call, "lines")) {
            call.out.U16(line["slot"].Number()).U16(line["line"].Number()).Text(line["name"].Text());
            call.out.U16(line["kind"].Number()).Text(line["text"].Text());
        }
    }

    HostedService& NamedService(Call& call)
    {
        // This reads the name from the request, so it has to be called where the name stands. Only
        // services of the called server are found.
        if (HostedService* service = m_hosted.Find(call.in.Text(), call.server))
            return *service;
        Fail(VEV_SVC_NOT_FOUND);
    }

    uint16_t TypeOfProgram(const Server& server, const std::string& name) const
    {
        for (const Config& program : ProgramsOf(server)) {
            // Program names must match exactly, unlike service names, which are compared as the
            // directory does.
            if (program["name"].Text() == name)
                return program["type"].Number();
        }
        Fail(VEV_SVC_NO_PROGRAM);
    }

    void AddService(Call& call)
    {
        // The credential comes first in the request, ahead of the name, so this check also moves
        // the reader to the right place.
        m_hosted.RequireAdministrator(call);
        const std::string name = call.in.Text();
        call.in.Text(); // the password, which a stand-in never needs to present
        const std::string program = call.in.Text();
        // The count precedes the fields and sizes the list, 65535 at most; each field is then read
        // in order.
        std::vector<std::string> fields(call.in.U16());
        for (std::string& field : fields)
            field = call.in.Text();
        // Only this server is searched, so a service of the same name elsewhere is no obstacle.
        if (m_hosted.Find(name, call.server))
            Fail(VEV_SVC_EXISTS);

        // The type is found before Add runs, so an unknown program ends the call before a port is
        // opened or a service listed. The new service stays stopped until a start command.
        HostedService& service = m_hosted.Add(name, TypeOfProgram(call.server, program), call.server);
        service.program = program;
        service.fields = std::move(fields);
    }

    void RemoveService(Call& call)
    {
        m_hosted.RequireAdministrator(call);
        // The service and the reference to it are gone after this call, so nothing may use them
        // afterwards.
        m_hosted.Remove(NamedService(call));
    }

    void RunCommand(Call& call)
    {
        m_hosted.RequireAdministrator(call);
        // The name stands before the command word, so the service is found first; an unknown name
        // ends the call with the command unread.
        HostedService& service = NamedService(call);
        m_hosted.Obey(service, call.in.U16());
    }

    void ReportFields(Call& call)
    {
        const HostedService& service = NamedService(call);
        // Program and fields are those given when the service was added or, for one from the
        // directory, those assigned at construction.
        call.out.Text(service.program).U16(service.fields.size());
        for (const std::string& field : service.fields)
            call.out.Text(field);
    }

    /// Of a service, or else of a software option that the server may have installed.
    void ReportOptions(Call& call)
    {
        const std::string name = call.in.Text();
        const Config installed = Own(call.server)["options"][name];
        // The name is tried both ways, and a service takes precedence over an option of the same
        // name. The call fails only if neither exists.
        const HostedService* const service = m_hosted.Find(name, call.server);
        if (!service && !installed)
            Fail(VEV_SVC_NOT_FOUND);
        call.out.U16(service ? service->options : installed.Number());
    }

    void RegisterProcess(Call& call)
    {
        const uint32_t process = call.in.U32();
        const bool unregisters = call.in.U16();
        // Registering the same process again changes nothing. Removing one that is not registered
        // erases nothing, which is reported as not found.
        if (!unregisters)
            m_processes.insert(process);
        else if (!m_processes.erase(process))
            Fail(VEV_SVC_NOT_FOUND);
    }

    Network& m_network;
    HostedServices& m_hosted;
    // One set for all servers: a process registered at one can be removed at another.
    std::set<uint32_t> m_processes;
};

const ServiceRegistration<ServerService> kRegistration;

} // namespace
} // namespace lab

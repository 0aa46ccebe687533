// The log masks that servers keep for their services, and the reports of their log generators.
#include "orvex/logs.h"
#include "lab/server/credentials.h"
#include "lab/server/directory/directory.h"
#include "lab/server/server_service/hosted_services.h"
#include "lab/shared/drives.h"
#include "orvex/rpc.h"

namespace lab {
namespace {

constexpr uint16_t kServiceAttribute = 29;
constexpr uint16_t kLogReport = 44;
constexpr uint16_t kTellEventMask = 249;
constexpr uint16_t kTellLogMask = 250;

constexpr uint16_t kSetAttribute = 1;
constexpr uint16_t kReserveName = 0;
constexpr uint8_t kStillRunning = 1;
constexpr uint8_t kUnknownReport = 101;

class Logs {
public:
    explicit Logs(Network& network)
        : m_services(network.Service<HostedServices>()), m_credentials(network.Service<Credentials>()),
          m_directory(network.Service<Directory>())
    {
        for (const auto& [attribute, value] : network.Section("logs")["masks"].Members())
            m_usualMasks[attribute] = value.Text();
        network.Serve(VEV_SERVICE_SERVER, VEV_SERVICE_SERVER, kServiceAttribute,
                      [this](Call& call) { AccessAttribute(call); });
        network.Serve(kAnyPort, VEV_SERVICE_SERVER, kLogReport, [this](Call& call) { DriveReport(call); });
        for (const uint16_t procedure : {kTellEventMask, kTellLogMask})
            network.Serve(kAnyPort, VEV_SERVICE_SERVER, procedure, [this](Call& call) { TakeMask(call); });
    }

private:
    struct Report {
        std::string command;
        bool polled = false;
    };

    std::string Caller(Call& call) const
    {
        const std::string* user = m_credentials.UserOf(call.in.Nonce());
        if (!user)
            Fail(VEV_NOT_LOGGED_IN);
        return *user;
    }

    void AccessAttribute(Call& call)
    {
        const std::string user = Caller(call);
        const uint16_t operation = call.in.U16();
        const std::string service = call.in.Text();
        const std::string attribute = call.in.Text();
        if (!m_services.Find(service, call.server))
            Fail(m_directory.WhyMissing(service));
        std::string& value = m_masks.try_emplace(FoldName(service), m_usualMasks).first->second[attribute];
        if (operation == kSetAttribute) {
            if (!m_directory.IsAdministrator(user, service))
                Fail(VEV_DV_ACCESS_DENIED);
            value = call.in.Text();
        }
        call.out.Text(attribute).Text(value).Text("");
    }

    void TakeMask(Call& call) const
    {
        const HostedService* service = m_services.At(call.server, call.port);
        if (!service || !service->IsRunning())
            Reject(VEV_NO_SUCH_PROCEDURE);
        if (!SameName(call.in.Text(), service->name))
            Fail(VEV_LOG_OTHER_SERVICE);
        call.out.U32(call.in.U32());
    }

    void DriveReport(Call& call)
    {
        Caller(call);
        const uint16_t operation = call.in.U16();
        const std::string text = Attribute{VEV_ATTR_STRING, call.in.Raw(call.in.U16())}.Text();
        uint8_t state = 0;
        std::string answer;
        switch (operation) {
        case kReserveName:
            answer = base::Format("%04u", ++m_lastReport);
            break;
        case VEV_REPORT_START:
            answer = Start(text);
            break;
        case VEV_REPORT_POLL:
            state = Poll(call.server, text);
            break;
        case VEV_REPORT_CANCEL:
            m_reports.erase(text);
            break;
        case VEV_REPORT_REMOVE:
            DeleteFileA(PathOf(call.server, text).c_str());
            break;
        case VEV_REPORT_SEND_VALUES:
            break;
        default:
            Fail(VEV_BAD_ARGUMENT);
        }
        call.out.U16(operation).U16(answer.size() + 2).U8(state).Raw(answer).U8(0);
    }

    /// Returns the handle, which here is the report's name.
    std::string Start(const std::string& command)
    {
        constexpr std::string_view kNameOption = " -lp";
        if (!command.starts_with(kNameOption))
            Fail(VEV_BAD_ARGUMENT);
        const std::string name(base::Split(std::string_view(command).substr(kNameOption.size()), ' ').front());
        m_reports[name] = {command};
        return name;
    }

    /// A report is still running at the first poll, and finished at the second.
    uint8_t Poll(const Server& server, const std::string& handle)
    {
        const auto report = m_reports.find(handle);
        if (report == m_reports.end())
            return kUnknownReport;
        if (!std::exchange(report->second.polled, true))
            return kStillRunning;

        std::string text = "Log report of server " + server.name + "\r\n";
        for (const HostedService* service : m_services.On(server)) {
            if (FoldName(report->second.command).find('"' + FoldName(service->name) + '"') != std::string::npos)
                text += "[INFO ] " + service->name + (service->IsRunning() ? " is running\r\n" : " is stopped\r\n");
        }
        const std::string path = PathOf(server, handle);
        return base::CreateFolders(base::FolderOf(path)) && base::WriteWholeFile(path, text) ? 0 : kUnknownReport;
    }

    static std::string PathOf(const Server& server, const std::string& name)
    {
        if (!base::ParseUnsigned(name))
            Fail(VEV_BAD_ARGUMENT);
        return VolumePath(std::string(kSystemFiles) + '@' + ServerGroup(server.name), "logfiles\\log" + name + ".rpt");
    }

    HostedServices& m_services;
    Credentials& m_credentials;
    Directory& m_directory;

    using Masks = std::map<std::string, std::string>;
    Masks m_usualMasks;
    std::map<std::string, Masks> m_masks;
    uint32_t m_lastReport = 0;
    std::map<std::string, Report> m_reports;
};

const ServiceRegistration<Logs> kRegistration;

} // namespace
} // namespace lab

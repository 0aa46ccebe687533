// The gateway to a NetWare server. The directory knows of it only after the command "netware.attach".

#include "lab/server/directory/directory.h"
#include "lab/server/server_service/batch.h"
#include "orvex/servers.h"

namespace lab {
namespace {

constexpr uint16_t kGatewayPort = 120;
constexpr uint16_t kGatewayInterface = 5001;

enum Procedure : uint16_t {
    kPrograms = 4,
    kVolumeUsage = 5,
    kServices = 6,
    kVolumes = 7,
    kOtherVolumes = 13,
};

constexpr uint32_t kSetUsage = 1024;
// The limit that a user has on a volume until one is set.
constexpr uint32_t kNoLimit = 0xFFFFFFFF;

// Answers for the NetWare server from the "netware" part of the configuration. The procedures are
// served from construction on; Attach only adds the directory objects by which clients can find
// them. The limits are the one thing that calls can change.
class NetWareGateway {
public:
    explicit NetWareGateway(Network& network)
        : m_network(network), m_config(network.Section("serverService")["netware"])
    {
        Serve(kPrograms, [this](Call& call) { SendPrograms(call, m_config["programs"].Items()); });
        Serve(kServices, [this](Call& call) { ListServices(call); });
        Serve(kVolumes, [this](Call& call) { ListVolumes(call, "volumes"); });
        Serve(kOtherVolumes, [this](Call& call) { ListVolumes(call, "otherVolumes"); });
        Serve(kVolumeUsage, [this](Call& call) { ExchangeUsage(call); });
        network.OnCommand("netware.attach", [this](const auto&) { return Attach(), ""; });
    }

private:
    void Serve(Procedure procedure, Network::CallHandler handler)
    {
        m_network.Serve(kGatewayPort, kGatewayInterface, procedure, [handler](Call& call) {
            // Each request opens with a 32-bit word that is not used. It must be consumed here, or
            // a list handler would take it for its cursor.
            call.in.U32();
            handler(call);
        });
    }

    void Attach()
    {
        // The first server of the network plays host to the gateway, so there must be at least
        // one.
        const Server& host = m_network.Servers().front();
        const std::string group = m_config["name"].Text() + "@NetWare Servers";
        Directory& directory = m_network.Service<Directory>();
        directory.Add({.name = group, .objectClass = VEV_CLASS_GROUP, .server = host.name});
        directory.Add({.name = "BT@" + group,
                       .objectClass = VEV_CLASS_SERVICE,
                       .server = host.name,
                       .rpcPort = host.AddressOf(kGatewayPort).Record()});
        // A list already under this name gives way to one with the configured administrators.
        directory.Remove(VEV_ADMIN_LIST_NAME "@" + group);
        directory.Add({.name = VEV_ADMIN_LIST_NAME "@" + group,
                       .objectClass = VEV_CLASS_LIST,
                       .subtype = VEV_ADMIN_LIST_TYPE,
                       .members = m_config["administrators"].Texts()});
    }

    void ListServices(Call& call) const
    {
        std::vector<std::pair<std::string, uint16_t>> services;
        for (const auto& [name, type] : m_config["services"].Members())
            services.emplace_back(name, type.Number());
        SendServices(call, services);
    }

    void ListVolumes(Call& call, const char* list) const
    {
        std::vector<std::string> volumes = m_config[list].Texts();
        // The answer has a fixed number of names, so this cuts a longer list and fills a shorter
        // one with empty strings, which go out as zeros.
        volumes.resize(VEV_NW_VOLUMES_PER_CALL);
        call.out.U32(0);
        // Each name is padded to a fixed width, so it may have at most VEV_NW_VOLUME_NAME_SIZE
        // bytes; the difference is unsigned.
        for (const std::string& volume : volumes)
            call.out.Raw(volume).Zeros(VEV_NW_VOLUME_NAME_SIZE - volume.size());
    }

    void ExchangeUsage(Call& call)
    {
        constexpr size_t kThreeWords = 12;
        const std::string user = call.in.Text();
        call.in.Raw(kThreeWords);
        call.in.Text();
        const std::string volume = call.in.Text();
        // Skips 16 bytes: three words and one more.
        call.in.Raw(kThreeWords + sizeof(uint32_t));
        const uint32_t newLimit = call.in.U32();

        // The first request for a user and volume creates the entry without a limit, even if it
        // only asks. The user's name is folded for the key, while the volume's is taken as
        // written.
        uint32_t& limit = m_limits.try_emplace({FoldName(user), volume}, kNoLimit).first->second;
        // The word that tells setting from asking comes after the new limit, so that limit is read
        // in either case and dropped when only asking.
        if (call.in.U32() == kSetUsage)
            limit = newLimit;
        call.out.Zeros(kThreeWords).Text(user).Text(volume).Zeros(kThreeWords);
        // The used blocks are one configured number for all users and volumes; the limit is the
        // one in force after this call.
        call.out.U32(m_config["usedBlocks"].Number()).U32(limit);
    }

    Network& m_network;
    Config m_config;
    /// In blocks, by user and volume.
    std::map<std::pair<std::string, std::string>, uint32_t> m_limits;
};

const ServiceRegistration<NetWareGateway> kRegistration;

} // namespace
} // namespace lab

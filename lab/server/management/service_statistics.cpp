// The statistics of a server's services, and the attributes that every service offers for management.
#include "lab/server/directory/directory.h"
#include "lab/server/management/managed_servers.h"
#include "lab/server/server_service/hosted_services.h"
#include "orvex/management_services.h"

namespace lab {
namespace {

constexpr uint16_t kServerService = 7;
constexpr uint16_t kOlderAgent = 18;
constexpr uint16_t kServiceAttributes = 9007;
// The type of the services that the command services.fill adds.
constexpr uint16_t kSpareType = 8;

struct ManagedAttribute {
    std::string name;
    uint16_t type;
    /// As it travels.
    Bytes value;
};

using ManagedAttributes = std::map<uint32_t, ManagedAttribute>;

// Reads a count and that many ids. A list shorter than its count rejects the call, through the
// decoder.
std::vector<uint32_t> ReadIds(Decoder& in)
{
    std::vector<uint32_t> ids(in.U16());
    for (uint32_t& id : ids)
        id = in.U32();
    return ids;
}

ManagedAttribute& FindAttribute(ManagedAttributes& attributes, uint32_t id)
{
    // The check must come first, because the index operator of the map would add an empty
    // attribute for an unknown id.
    if (!attributes.contains(id))
        Fail(VEV_NSM_UNKNOWN_SELECTOR);
    return attributes[id];
}

// Attributes start as one set of defaults from the network file. Each service address gets its own
// copy when it is first asked, and SetAttributes changes that copy alone.
class ServiceStatistics {
public:
    explicit ServiceStatistics(Network& network)
        : m_servers(network.Service<ManagedServers>()), m_directory(network.Service<Directory>()),
          m_hosted(network.Service<HostedServices>())
    {
        for (const Config& item : network.Section("management")["serviceAttributes"].Items()) {
            // An item that has a text is a text, even if it has a value too.
            const bool isText = static_cast<bool>(item["text"]);
            Encoder value;
            isText ? value.Text(item["text"].Text()) : value.U32(item["value"].Number());
            const uint16_t type = isText ? VEV_NSM_TYPE_TEXT : VEV_NSM_TYPE_U32;
            // The value is kept encoded, so it can be sent without looking at its type: the text
            // "ab" is 00 02 61 62, the number 5 is 00 00 00 05. When an id appears twice, the
            // later item replaces the earlier one.
            m_defaults[item["id"].Number()] = {item["name"].Text(), type, value.Written()};
        }
        network.Serve(kServerService, kServerService, 46, std::bind_front(&ServiceStatistics::TellServices, this));
        network.Serve(kOlderAgent, kOlderAgent, 6, std::bind_front(&ServiceStatistics::TellOlderServices, this));
        // Every port answers for its own attributes, so these two are not tied to one;
        // AttributesOf tells the services apart by the port of the call.
        network.Serve(kAnyPort, kServiceAttributes, 243, std::bind_front(&ServiceStatistics::TellAttributes, this));
        network.Serve(kAnyPort, kServiceAttributes, 244, std::bind_front(&ServiceStatistics::SetAttributes, this));

        // SERVER COUNT: adds stopped services until the server has so many.
        network.OnCommand("services.fill", [this, &network](const auto& words) {
            const Server& server = network.ServerNamed(words.at(0));
            // Counts on from the services already there: with 3 present and 5 asked, it adds
            // Spare3 and Spare4. It adds none when the server has enough.
            for (size_t i = m_hosted.On(server).size(); i < ToNumber(words.at(1)); ++i)
                m_hosted.Add("Spare" + std::to_string(i) + '@' + server.name + "@Servers", kSpareType, server);
            return "";
        });
    }

private:
    std::vector<std::string> ServicesOn(const Server& server) const
    {
        std::vector<std::string> names;
        for (const HostedService* service : m_hosted.On(server))
            names.push_back(service->name);
        return names;
    }

    void TellServices(Call& call) const
    {
        const auto names = ServicesOn(call.server);
        // Thirty services take three replies, with the next cursors 14, 28 and 0.
        const Page page(call.in.U32(), names.size(), 14);
        call.out.U32(page.nextCursor).U16(page.Count());
        for (size_t i = page.first; i < page.end; ++i)
            Figures(call.out.Text(names[i])).Longs(9);
    }

    void TellOlderServices(Call& call) const
    {
        const auto names = ServicesOn(call.server);
        // This older procedure reads no cursor, so services after the fortieth are not told.
        const Page page(0, names.size(), 40);
        call.out.U16(page.Count());
        for (size_t i = 0; i < page.end; ++i)
            Figures(call.out.Text(names[i])).Longs(4);
    }

    // try_emplace copies the defaults only when the address is new; after that it returns the same
    // set with its changes. The key holds both server and port, so two services on one server do
    // not share values.
    ManagedAttributes& AttributesOf(const Call& call)
    {
        return m_attributes.try_emplace(call.server.AddressOf(call.port), m_defaults).first->second;
    }

    void TellAttributes(Call& call)
    {
        Encoder block;
        // The caller may ask for a list of all attributes, which gives names, types and sizes but
        // no values. The ids that follow are read either way, and their values go into the same
        // block.
        if (call.in.U16() == VEV_SVC_STATS_ATTRIBUTES) {
            for (const auto& [id, attribute] : AttributesOf(call))
                block.U32(id).Text(attribute.name).U16(attribute.type).U16(attribute.value.size());
        }
        for (const uint32_t id : ReadIds(call.in)) {
            // One unknown id fails the whole call, and nothing of the block is sent.
            const ManagedAttribute& attribute = FindAttribute(AttributesOf(call), id);
            block.U32(id).U16(attribute.type).U16(attribute.value.size()).Raw(attribute.value);
        }
        PutBlock(call.out, block.Written());
        call.out.Text("USA");
    }

    void SetAttributes(Call& call)
    {
        // The credential comes first in the request, and its user must administer the very server
        // that was called.
        if (!m_directory.IsServerAdministrator(m_servers.ReadUser(call), call.server.name))
            Fail(VEV_ACCESS_DENIED);
        const auto ids = ReadIds(call.in);
        // The length must cover exactly what is left of the message. A mismatch is a rejection,
        // not a failure of the procedure, and comes before any value is changed.
        if (const size_t length = call.in.U16(); length != call.in.Remaining())
            Reject(VEV_BAD_MESSAGE);
        for (const uint32_t id : ids) {
            ManagedAttribute& attribute = FindAttribute(AttributesOf(call), id);
            // Values stand in the order of the ids and carry no type, so the stored type decides
            // how much to read. A text is read and encoded again to keep its count and pad byte; a
            // number is taken as its four bytes.
            attribute.value = attribute.type == VEV_NSM_TYPE_TEXT ? Encoder().Text(call.in.Text()).Written()
                                                                  : call.in.Raw(sizeof(uint32_t));
        }
    }

    ManagedServers& m_servers;
    Directory& m_directory;
    HostedServices& m_hosted;
    // Copied for each new address and not changed after construction.
    ManagedAttributes m_defaults;
    std::map<Address, ManagedAttributes> m_attributes;
};

const ServiceRegistration<ServiceStatistics> kRegistration;

} // namespace
} // namespace lab

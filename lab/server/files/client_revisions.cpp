// The revisions of the Windows 95 client that the servers' system file services offer. At first there are none.
#include "lab/server/network.h"
#include "platform/base/strings.h"

namespace lab {
namespace {

constexpr uint16_t kSystemFilesPort = 6;
constexpr uint16_t kSystemFiles = 469;
constexpr uint16_t kListLocations = 1;
constexpr uint16_t kDescribe = 11;
constexpr uint16_t kNoSuchFolder = 3;

class ClientRevisions {
public:
    explicit ClientRevisions(Network& network)
    {
        network.Serve(kSystemFilesPort, kSystemFiles, kListLocations, [this](Call& call) { ListLocations(call); });
        network.Serve(kSystemFilesPort, kSystemFiles, kDescribe, [this](Call& call) { Describe(call); });
        network.OnCommand("revisions.offer", [this, &network](const Network::Words& words) {
            const Server& server = network.ServerNamed(words.at(0));
            // The port is advertised with a server's first offer only. The lookup already creates
            // the empty map, which the assignment below fills.
            if (m_offers[&server].empty())
                network.Advertise(server, kSystemFilesPort, kSystemFilesPort);
            m_offers[&server][words.at(1)] = {ToNumber(words.at(2)), words.size() > 3 ? words[3] : ""};
            return "";
        });
    }

private:
    struct Offer {
        uint32_t revision;
        std::string configuration;
    };
    /// By location.
    using Offers = std::map<std::string, Offer, base::LessNoCase>;

    // Takes the first text from the call, so it must run before anything else is read. A server
    // without offers gets an empty map, not a failure.
    const Offers& OffersFor(Call& call)
    {
        if (call.in.Text() != "WIN32")
            Fail(kNoSuchFolder);
        return m_offers[&call.server];
    }

    void ListLocations(Call& call)
    {
        const Offers& offers = OffersFor(call);
        std::string names;
        for (const auto& offer : offers)
            names += offer.first + '\0';
        // Each name ends in a zero and one more closes the list, and the size counts them all: "A"
        // and "BC" make 2 + 3 + 1 = 6 bytes, no offers make 1.
        names += '\0';
        call.out.U16(offers.size()).U16(names.size()).Raw(names);
    }

    void Describe(Call& call)
    {
        const Offers& offers = OffersFor(call);
        // The map's order ignores case, so a location is found in whatever case the client spells
        // it.
        const auto offer = offers.find(call.in.Text());
        if (offer == offers.end())
            Fail(kNoSuchFolder);
        call.out.U16(0).U32(offer->second.revision).Text(offer->second.configuration);
    }

    std::map<const Server*, Offers> m_offers;
};

const ServiceRegistration<ClientRevisions> kRegistration;

} // namespace
} // namespace lab

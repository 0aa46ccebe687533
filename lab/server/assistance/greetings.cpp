// How a directory-assistance service answers to its labels: its server's name, or the start of its own.
#include "lab/server/assistance/index.h"
#include "orvex/dvda.h"
#include "orvex/rpc.h"

#include <algorithm>

namespace lab {
namespace {

constexpr uint16_t kGreetingPort = 22;
constexpr uint16_t kGreet = 11;
constexpr uint32_t kClosingDatagram = 3;

constexpr size_t kProbeSize = 98;
/// The probe's kind and version, and the location.
constexpr size_t kProbeHeadSize = 18;

class Greetings {
public:
    explicit Greetings(Network& network) : m_network(network), m_index(network.Service<AssistanceIndex>())
    {
        network.OnDatagram(kGreetingPort, [this](const Datagram& datagram) { return AnswerProbe(datagram); });
        network.Serve(kAnyPort, VEV_SERVICE_DVDA, kGreet, [this](Call& call) { AnswerCall(call); });
        network.OnCommand("assistance.miss-probes", [this](const Network::Words& words) {
            m_probesToMiss = ToNumber(words.at(0));
            return "";
        });
    }

private:
    const DirectoryObject* ServiceFor(const Server& server, const std::string& label) const
    {
        const DirectoryObject* service = m_index.ServiceOn(server);
        // The label may be the server's whole name or a leading piece of the service's name; both
        // sides are folded before the prefix is compared. The result is null both for a server
        // without a service and for a label that does not fit.
        const bool answers =
            service && (SameName(label, server.name) || FoldName(service->name).starts_with(FoldName(label)));
        return answers ? service : nullptr;
    }

    bool AnswerProbe(const Datagram& datagram)
    {
        // A closing datagram counts as handled without a reply, and is settled before the size
        // check, which it need not pass.
        if (datagram.kind == kClosingDatagram)
            return true;
        if (datagram.data.size() != kProbeSize)
            return false;
        // The label is the tail of the probe and ends at its first zero, or fills the whole field
        // when there is none.
        const auto label = datagram.data.last(VEV_DVDA_LABEL_SIZE);
        const DirectoryObject* service = ServiceFor(datagram.server, {label.begin(), std::ranges::find(label, 0)});
        if (!service)
            return false;
        // Only probes that would have been answered use up the count. After a command with 2, two
        // matching probes go unanswered and the third gets its reply.
        if (m_probesToMiss > 0) {
            --m_probesToMiss;
            return false;
        }

        const std::string& server = datagram.server.name;
        Encoder reply;
        // The probe's first 18 bytes are echoed, then both names follow in fields of fixed width,
        // which they must not exceed: the padding is the field's size less the name's length.
        reply.Raw(datagram.data.first(kProbeHeadSize));
        reply.Raw(service->name).Zeros(VEV_NAME_SIZE - service->name.size());
        reply.Raw(server).Zeros(VEV_DVDA_LABEL_SIZE - server.size());
        m_network.Send(datagram.server.AddressOf(kGreetingPort), datagram.sender, reply.Written());
        return true;
    }

    void AnswerCall(Call& call) const
    {
        // Read only to bring the decoder to the label, so the order matters.
        call.in.Nonce();
        call.in.Text(); // the user
        call.in.Raw(12);
        call.in.Text(); // the location
        call.in.Raw(5);
        const DirectoryObject* service = ServiceFor(call.server, call.in.Text());
        if (!service)
            Fail(VEV_DVDA_NO_MATCH);
        call.out.U32(0).Text(call.server.name).Text(service->name).U32(0);
    }

    Network& m_network;
    AssistanceIndex& m_index;
    uint32_t m_probesToMiss = 0;
};

const ServiceRegistration<Greetings> kRegistration;

} // namespace
} // namespace lab

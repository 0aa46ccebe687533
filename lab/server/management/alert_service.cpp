// The alert service: its receivers, the texts of its alerts and its log.
#include "lab/server/management/managed_servers.h"
#include "orvex/alerts.h"

#include <algorithm>

namespace lab {
namespace {

// Keeps track of who wants to hear of alerts, and answers questions about alert texts and the
// alert log. Register and Cancel change a receiver list kept per server, and ListReceivers pages
// through those under one key. The log and the texts are shared by the servers: both are filled
// from the network file at construction, and the alerts.text command can add or replace a text
// later. Receivers are stored in encoded form, so they can be compared and listed without
// decoding.
constexpr uint16_t kAlertService = 32;
constexpr size_t kReceiversPerPage = 8;
/// Small, so that a block ends inside a record.
constexpr size_t kLogBlockSize = 64;
// The low 24 bits of a log position are the offset; the upper 8 are handed back unchanged while
// the log goes on.
constexpr uint32_t kLogOffsetMask = 0xFFFFFF;

struct Receiver {
    Bytes key;
    /// As it travels, key included.
    Bytes record;

    bool operator==(const Receiver&) const = default;
};

Bytes ReadKey(Decoder& in)
{
    Encoder key;
    key.Text(in.Text());
    return key.Raw(in.Raw(8)).Written();
}

/// Keeps only the address that the receiver's kind uses.
Receiver ReadReceiver(Decoder& in)
{
    const Bytes key = ReadKey(in);
    const VEV_PORT port = in.Port();
    const std::string text = in.Text();
    const std::string name = in.Text();
    const uint16_t kind = in.U16();
    // The unused address is blanked so that two requests differing just there give equal
    // receivers, which Register needs to spot a duplicate and Cancel to find its target.
    const bool byPort = kind == VEV_ALERT_TO_PORT;
    return {
        key,
        Encoder().Raw(key).Port(byPort ? port : VEV_PORT{}).Text(text).Text(byPort ? "" : name).U16(kind).Written()};
}

class AlertService {
public:
    explicit AlertService(Network& network)
    {
        const Config alerts = network.Section("management")["alerts"];
        for (const auto& [name, text] : alerts["texts"].Members())
            m_messages[name] = {"USA", "", text.Text()};
        // A record of 10 bytes takes 12 here, its length first.
        for (const std::string& record : alerts["log"].Texts())
            m_log.U16(record.size()).Raw(record);

        const auto serve = [&](uint16_t procedure, void (AlertService::*answer)(Call&)) {
            network.Service<ManagedServers>().ServeAgent(
                kAlertService, procedure, [this, answer](Call& call, uint32_t) { (this->*answer)(call); });
        };
        serve(3, &AlertService::Cancel);
        serve(5, &AlertService::ListReceivers);
        serve(6, &AlertService::ReadLog);
        serve(102, &AlertService::Register);
        network.Serve(kAlertService, kAlertService, 4, std::bind_front(&AlertService::TellMessage, this));

        // ALERT TEXT [MESSAGE-FILE]: with a file, the text is a key in it.
        network.OnCommand("alerts.text", [this](const auto& words) {
            // Two words give a plain text in locale USA; a third names the file and leaves the
            // locale empty. With fewer than two, at() throws.
            const bool isKey = words.size() > 2;
            m_messages[words.at(0)] = {isKey ? "" : "USA", isKey ? words[2] : "", words.at(1)};
            return "";
        });
    }

private:
    struct Message {
        std::string locale;
        std::string file;
        std::string text;
    };

    void Register(Call& call)
    {
        const Receiver receiver = ReadReceiver(call.in);
        if (auto& receivers = m_receivers[call.server.name]; !std::ranges::count(receivers, receiver))
            receivers.push_back(receiver);
    }

    void Cancel(Call& call) { std::erase(m_receivers[call.server.name], ReadReceiver(call.in)); }

    void ListReceivers(Call& call)
    {
        const Bytes key = ReadKey(call.in);
        // This is a copy, so filtering it leaves the registrations alone. The cursor counts places
        // in the filtered list, which is why filtering comes before paging.
        auto receivers = m_receivers[call.server.name];
        std::erase_if(receivers, [&](const Receiver& receiver) { return receiver.key != key; });
        const Page page(call.in.U32(), receivers.size(), kReceiversPerPage);
        call.out.U32(page.nextCursor).U16(page.Count());
        for (size_t i = page.first; i < page.end; ++i)
            call.out.Raw(receivers[i].record);
    }

    void ReadLog(Call& call)
    {
        const uint32_t position = call.in.U32();
        const std::span log(m_log.Written());
        const Page page(position & kLogOffsetMask, log.size(), kLogBlockSize);
        // Position 0x05000040 reads from offset 0x40; if the log goes on at 0x80, the caller gets
        // 0x05000080. At the end it gets a plain 0, with the upper bits dropped too.
        call.out.U32(page.nextCursor ? (position & ~kLogOffsetMask) | page.nextCursor : 0);
        PutBlock(call.out, log.subspan(page.first, page.Count()));
    }

    void TellMessage(Call& call)
    {
        call.out.U32(call.in.U32());
        const auto found = m_messages.find(call.in.Text());
        if (found == m_messages.end())
            Fail(VEV_ALERT_NO_TEXT);
        call.out.Text(found->second.locale).Text(found->second.file).Text(found->second.text);
    }

    std::map<std::string, std::vector<Receiver>> m_receivers;
    std::map<std::string, Message> m_messages;
    Encoder m_log;
};

const ServiceRegistration<AlertService> kRegistration;

} // namespace
} // namespace lab

// History tables and events. Callers name the service that they ask, and in the lab any service will answer.
#include "lab/server/management/managed_servers.h"
#include "orvex/history.h"

namespace lab {
namespace {

constexpr uint16_t kHistory = 43;
constexpr uint16_t kEvents = 32;

// Each reply is written straight into the call's output, while samples and events go into a block
// of their own first, since PutBlock writes the length ahead of the bytes.
class HistoryService {
public:
    // Procedures are registered under kAnyPort, so Network uses them for a port that has no
    // handler of its own. The list of events is taken once, at construction.
    explicit HistoryService(Network& network)
        : m_servers(network.Service<ManagedServers>()), m_tables(network.Section("management")["history"]),
          m_events(network.Section("management")["events"].Items())
    {
        network.Serve(kAnyPort, kHistory, 0, std::bind_front(&HistoryService::ListTables, this));
        network.Serve(kAnyPort, kHistory, 1, std::bind_front(&HistoryService::TellSamples, this));
        network.Serve(kAnyPort, kHistory, 2, std::bind_front(&HistoryService::DescribeTable, this));
        network.Serve(kAnyPort, kEvents, 108, std::bind_front(&HistoryService::TellEvents, this));
    }

private:
    // An unknown name ends the call with an error status, so the handlers never go on with an
    // empty table.
    Config FindTable(const std::string& name) const
    {
        if (!m_tables[name])
            Fail(VEV_HCS_BAD_TABLE_NAME);
        return m_tables[name];
    }

    void ListTables(Call& call) const
    {
        const auto tables = m_tables.Members();
        call.out.U32(call.in.U32()).U32(tables.size());
        // The reply has a fixed number of name fields. Those past the last table are empty, so the
        // caller can read the same count every time.
        for (size_t i = 0; i < VEV_HCS_MAX_TABLES; ++i)
            call.out.Text(i < tables.size() ? tables[i].first : "");
    }

    void DescribeTable(Call& call) const
    {
        call.out.U32(call.in.U32());
        const std::string name = call.in.Text();
        // Called only for its check. Fail throws, and Network::Perform then drops the word already
        // written to the output.
        FindTable(name);
        Figures(call.out.Text(name)).Longs(4);
        call.out.Text("Collected in the lab").U16(5).Text("").Text(call.server.name).U16(6);
        for (int i = 0; i < 10; ++i)
            call.out.Text("");
        call.out.U16(7).Text("").Text("").Text("End of " + name);
    }

    // A text wins over a value when a sample has both. The text "abc" is written as 3, 3 and three
    // raw bytes, with no pad; a value as the size 4 and the number; a sample with neither as the
    // size 0.
    static void PutSample(Encoder& block, uint32_t index, const Config& sample)
    {
        block.U32(index).Text(sample["name"].Text());
        if (const std::string text = sample["text"].Text(); !text.empty())
            block.U32(VEV_HCS_BYTES).U32(text.size()).U32(text.size()).Raw(text);
        else if (sample["value"])
            block.U32(VEV_HCS_GAUGE).U32(sizeof(uint32_t)).U32(sample["value"].Number());
        else
            block.U32(VEV_HCS_NOTHING).U32(0);
    }

    void TellSamples(Call& call) const
    {
        call.out.U32(call.in.U32());
        // The user is not needed, but the credential must be checked and taken from the input
        // before the table name can be read.
        m_servers.ReadUser(call);
        const auto samples = FindTable(call.in.Text()).Items();
        call.in.Raw(8);
        Encoder block;
        // The caller says where to go on. With 5 samples and a start of 3 the block holds samples
        // 3 and 4, under their places in the whole list; a start of 5 or more gives an empty
        // block.
        for (size_t i = call.in.U32(); i < samples.size(); ++i)
            PutSample(block, i, samples[i]);
        PutBlock(call.out.U32(samples.size()).Text("end"), block.Written());
    }

    /// Passes over the filter, which lets every event through.
    static uint32_t ReadValueFormat(Decoder& in)
    {
        in.Text();
        in.Raw(4);
        in.Text();
        in.Text();
        in.Raw(8);
        const uint32_t format = in.U32();
        // Must be read although it is unused, since the start index of TellEvents follows it.
        in.Text();
        return format;
    }

    void TellEvents(Call& call) const
    {
        call.in.U32();
        m_servers.ReadUser(call);
        const uint32_t format = ReadValueFormat(call.in);
        Encoder block;
        for (size_t i = call.in.U32(); i < m_events.size(); ++i) {
            const Config& event = m_events[i];
            block.Text(event["name"].Text()).U16(1).U32(2).Text(call.server.name).U16(3).Text(event["text"].Text());
            // The format chooses the tail of each event: the subject alone, or a longer form that
            // ends with the event's number.
            if (format == VEV_EVENT_ONE_TEXT)
                block.Text(event["subject"].Text());
            else
                block.U16(0).Text("2a0a3").Text(event["subject"].Text()).U32(event["number"].Number());
        }
        // The count is that of all events, not of those in the block.
        PutBlock(call.out.U32(m_events.size()).U32(0), block.Written());
    }

    ManagedServers& m_servers;
    Config m_tables;
    std::vector<Config> m_events;
};

const ServiceRegistration<HistoryService> kRegistration;

} // namespace
} // namespace lab

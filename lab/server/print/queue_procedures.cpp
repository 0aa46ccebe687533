// The print service's procedures about a queue's settings, paper formats, destinations and filters.
#include "lab/server/print/print_queues.h"
#include "lab/server/server_service/hosted_services.h"

#include <algorithm>

namespace lab {
namespace {

template <typename Item>
auto FindNamed(std::vector<Item>& items, const std::string& name)
{
    const auto found = std::ranges::find(items, name, &Item::name);
    if (found == items.end())
        Fail(kPrintNoSuchObject);
    return found;
}

std::vector<std::string> ReadNames(Decoder& in)
{
    std::vector<std::string> names(in.U16());
    for (std::string& name : names)
        name = in.Text();
    return names;
}

void SetSettings(QueueCall& call)
{
    const Bytes settings = call.in.Rest();
    Decoder record(settings);
    record.Text();
    record.Raw(10);
    call.queue.maxJobs = record.U32();
    record.Raw(10);
    ReadNames(record);
    call.queue.operators = ReadNames(record);
    call.queue.settings = settings;
}

/// The service's status shows the switches too.
void Switch(HostedServices& hosted, QueueCall& call, bool on)
{
    uint16_t& switches = call.queue.switches;
    switches = on ? switches | call.in.U16() : switches & ~call.in.U16();
    if (HostedService* service = hosted.Find(call.queue.name)) {
        service->runningState = (switches & PrintQueue::kQueuing ? VEV_SVC_ACCEPTS_JOBS : 0) |
                                (switches & PrintQueue::kPrinting ? VEV_SVC_PRINTS_JOBS : 0);
    }
}

PaperFormat ReadFormat(Decoder& in)
{
    const PaperFormat format{in.Text(), in.U16(), in.U16()};
    in.U16();
    return format;
}

void ListFormats(QueueCall& call)
{
    call.out.U16(call.queue.paperFormats.size());
    for (const PaperFormat& format : call.queue.paperFormats)
        call.out.Text(format.name).U16(format.width).U16(format.lines).U16(0);
}

void AddFormat(QueueCall& call)
{
    const PaperFormat format = ReadFormat(call.in);
    if (std::ranges::count(call.queue.paperFormats, format.name, &PaperFormat::name))
        Fail(kPrintDuplicate);
    call.queue.paperFormats.push_back(format);
}

void ChangeFormat(QueueCall& call)
{
    const PaperFormat format = ReadFormat(call.in);
    *FindNamed(call.queue.paperFormats, format.name) = format;
}

void DeleteFormat(QueueCall& call)
{
    call.queue.paperFormats.erase(FindNamed(call.queue.paperFormats, ReadFormat(call.in).name));
}

void ListDestinations(QueueCall& call)
{
    PutPrintPage(call, call.queue.destinations, [&](const PrintDestination& destination) {
        call.out.Text(destination.name).U16(1).Text(destination.text).Text(destination.paperFormat).Zeros(6);
    });
}

void DescribeDestination(QueueCall& call)
{
    const PrintDestination& destination = *FindNamed(call.queue.destinations, call.in.Text());
    call.out.Text(destination.name).Text(destination.paperFormat).Zeros(6).Raw(destination.settings);
    call.out.Text(destination.text).Raw(destination.data);
}

/// A name that the queue does not have yet makes a new destination.
void SetDestination(QueueCall& call)
{
    Decoder& in = call.in;
    const std::string name = in.Text();
    PrintDestination destination{in.Text(), ReadFormat(in).name};
    Encoder settings;
    settings.Raw(in.Raw(15 * sizeof(uint16_t)));
    destination.settings = settings.Text(in.Text()).Written();
    destination.text = in.Text();
    destination.data = in.Rest();

    auto& destinations = call.queue.destinations;
    const auto found = std::ranges::find(destinations, name, &PrintDestination::name);
    (found == destinations.end() ? destinations.emplace_back() : *found) = destination;
}

void DeleteDestination(QueueCall& call)
{
    call.queue.destinations.erase(FindNamed(call.queue.destinations, call.in.Text()));
}

PrintFilter ReadFilter(Decoder& in)
{
    Encoder record;
    record.U16(in.U16());
    const std::string name = in.Text();
    record.Text(name).Text(in.Text()).Raw(in.Raw(8)).Text(in.Text()).Raw(in.Raw(4)).Text(in.Text());
    return {name, record.Written()};
}

void ListFilters(QueueCall& call)
{
    call.in.U16();
    PutPrintPage(call, call.queue.filters, [&](const PrintFilter& filter) { call.out.Raw(filter.record); });
}

/// The closing steps repeat the last piece, which is not part of the filter.
void TransferFilter(QueueCall& call)
{
    enum {
        kStart = 9,
        kData = 10,
        kEnd = 12
    };
    const PrintFilter filter = ReadFilter(call.in);
    const uint16_t step = call.in.U16();
    const Bytes piece = call.in.Raw(call.in.U16());
    auto& arriving = call.queue.arrivingFilter;
    if (step == kStart) {
        arriving = filter;
    } else if (step != kData && step != kEnd) {
        arriving.reset();
    } else if (!arriving || arriving->name != filter.name) {
        Fail(kPrintBadArgument);
    } else if (step == kData) {
        arriving->content.append(piece.begin(), piece.end());
    } else {
        std::erase_if(call.queue.filters, [&](const PrintFilter& old) { return old.name == filter.name; });
        call.queue.filters.push_back(*std::exchange(arriving, std::nullopt));
    }
}

void DeleteFilter(QueueCall& call)
{
    call.queue.filters.erase(FindNamed(call.queue.filters, ReadFilter(call.in).name));
}

struct QueueProcedures {
    explicit QueueProcedures(Network& network)
    {
        using enum PrintQueues::Who;
        PrintQueues& queues = network.Service<PrintQueues>();
        HostedServices& hosted = network.Service<HostedServices>();
        queues.Serve(126, AnyUser, [](QueueCall& call) { call.out.Raw(call.queue.settings); });
        queues.Serve(127, Operators, SetSettings);
        queues.Serve(130, Operators, [&hosted](QueueCall& call) { Switch(hosted, call, true); });
        queues.Serve(131, Operators, [&hosted](QueueCall& call) { Switch(hosted, call, false); });
        queues.Serve(132, AnyUser, [](QueueCall& call) { call.out.U16(call.queue.switches).Zeros(10); });
        queues.Serve(146, AnyUser, DescribeDestination);
        queues.Serve(147, Operators, SetDestination);
        queues.Serve(148, AnyUser, ListDestinations);
        queues.Serve(149, Operators, DeleteDestination);
        queues.Serve(166, AnyUser, ListFormats);
        queues.Serve(167, Operators, AddFormat);
        queues.Serve(168, Operators, DeleteFormat);
        queues.Serve(169, Operators, ChangeFormat);
        queues.Serve(236, AnyUser, ListFilters);
        queues.Serve(237, Operators, TransferFilter);
        queues.Serve(238, Operators, DeleteFilter);

        // QUEUE FILTER
        network.OnCommand("print.filter", [&queues](const auto& words) {
            return FindNamed(queues.Named(words.at(0)).filters, words.at(1))->content;
        });
    }
};

const ServiceRegistration<QueueProcedures> kRegistration;

} // namespace
} // namespace lab

#include "lab/server/print/print_queues.h"

#include "lab/server/credentials.h"
#include "orvex/print.h"
#include "orvex/services.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstring>

namespace lab {
namespace {

const ServiceRegistration<PrintQueues> kRegistration;

constexpr uint16_t kCancelJob = 188;

bool IsQueue(const DirectoryObject& object)
{
    return object.objectClass == VEV_CLASS_SERVICE && object.subtype == VEV_SVC_TYPE_PRINT;
}

/// The fields that the lab does not interpret hold something all the same, so that a test sees them survive.
Bytes FirstSettings(const std::string& name)
{
    Encoder settings;
    settings.Text(name).U16(1).U32(2).U32(3).U32(0).U32(0).U16(4).U32(5);
    settings.U16(1).Text("AdminList").U16(0).U16(1).Text("*@*@*").U16(0);
    return settings.Text("Set up by the lab").U16(3).Raw("lab").Written();
}

PrintQueue NewQueue(const std::string& name, const Config& section)
{
    PrintQueue queue{.name = name, .settings = FirstSettings(name)};
    for (const auto& [format, size] : section["paperFormats"].Members())
        queue.paperFormats.emplace_back(format, size["width"].Number(), size["lines"].Number());
    for (const auto& [destination, item] : section["destinations"][name].Members()) {
        Encoder settings;
        for (uint16_t setting = 1; setting <= 15; ++setting)
            settings.U16(setting);
        const std::string data = item["data"].Text();
        queue.destinations.push_back({destination, item["paperFormat"].Text(), item["text"].Text(),
                                      settings.Text(item["port"].Text()).Written(),
                                      Encoder().U16(data.size()).Raw(data).Written()});
    }
    return queue;
}

/// Whoever began a job may give it up, even with a credential that has lapsed since.
bool GiveUpSpooling(PrintQueue& queue, const VEV_NONCE& credential, Decoder& in)
{
    const uint32_t number = in.U32();
    return queue.jobs.remove_if([&](const PrintJob& job) {
        return job.number == number && job.state == PrintJob::kSpooling &&
               std::memcmp(&job.creator, &credential, sizeof credential) == 0;
    });
}

} // namespace

void CheckOwner(const QueueCall& call, const PrintJob& job)
{
    if (!call.isOperator && job.owner != call.user)
        Fail(kPrintDenied);
}

std::list<PrintJob>::iterator PrintQueue::FindJob(uint32_t number, bool spooling)
{
    const auto found = std::ranges::find(jobs, number, &PrintJob::number);
    if (found == jobs.end() || (found->state == PrintJob::kSpooling) != spooling)
        Fail(kPrintNoSuchJob);
    return found;
}

PrintJob& PrintQueue::Accept(PrintJob job)
{
    if (!(switches & kQueuing) || jobs.size() >= (maxJobs ? maxJobs : VEV_PRINT_LAST_JOB))
        Fail(kPrintQueueClosed);
    do
        lastNumber = lastNumber % VEV_PRINT_LAST_JOB + 1;
    while (std::ranges::count(jobs, lastNumber, &PrintJob::number));
    job.number = lastNumber;
    return jobs.emplace_back(std::move(job));
}

PrintQueues::PrintQueues(Network& network) : m_network(network), m_directory(network.Service<Directory>()) {}

void PrintQueues::Serve(uint16_t procedure, Who who, std::function<void(QueueCall&)> handler)
{
    m_network.Serve(kAnyPort, kInterface, procedure, [this, procedure, who, handler](Call& call) {
        PrintQueue& queue = At(call);
        const VEV_NONCE credential = call.in.Nonce();
        const std::string* user = m_network.Service<Credentials>().UserOf(credential);
        if (!user && procedure == kCancelJob && GiveUpSpooling(queue, credential, call.in))
            return;
        if (!user)
            Fail(kPrintDenied);
        const auto isUser = [&](const std::string& name) { return base::EqualsNoCase(name, *user); };
        const bool isOperator =
            std::ranges::any_of(queue.operators, isUser) || m_directory.IsAdministrator(*user, queue.name);
        if (who == Who::Operators && !isOperator)
            Fail(kPrintDenied);
        QueueCall queueCall{call, call.in, call.out, queue, credential, *user, isOperator};
        handler(queueCall);
    });
}

PrintQueue& PrintQueues::At(const Call& call)
{
    constexpr uint16_t kLastOlderProcedure = 120;
    PrintQueue& queue = Behind(call.server.AddressOf(call.port));
    if (queue.isOlder != (call.procedure <= kLastOlderProcedure))
        Reject(VEV_NO_SUCH_PROCEDURE);
    return queue;
}

PrintQueue& PrintQueues::Behind(const Address& address)
{
    if (const auto known = m_byAddress.find(address); known != m_byAddress.end())
        return *known->second;
    for (const auto& [key, object] : m_directory.All()) {
        if (IsQueue(object) && object.rpcPort && Address::From(*object.rpcPort) == address)
            return *(m_byAddress[address] = &QueueOf(object));
    }
    Reject(VEV_NO_SUCH_PROCEDURE);
}

PrintQueue& PrintQueues::Named(std::string_view name)
{
    const DirectoryObject* service = m_directory.Resolve(name, VEV_CLASS_SERVICE);
    if (!service || !IsQueue(*service))
        Fail(kPrintNoSuchObject);
    return QueueOf(*service);
}

PrintQueue& PrintQueues::QueueOf(const DirectoryObject& service)
{
    if (!m_queues.contains(service.name))
        m_queues[service.name] = NewQueue(service.name, m_network.Section("print"));
    return m_queues[service.name];
}

} // namespace lab

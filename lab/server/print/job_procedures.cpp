// The print service's procedures about jobs, and the commands through which tests see and change them.
#include "lab/server/print/print_queues.h"

#include <algorithm>
#include <stdexcept>

namespace lab {
namespace {

constexpr size_t kTimeSize = 24;
constexpr size_t kFileMarkSize = 76;
constexpr size_t kFormatNameSize = 64;

/// In the workstation's time zone, which the lab shares.
Bytes TimeRecord(std::time_t time)
{
    const std::tm local = *std::localtime(&time);
    Encoder record;
    for (const int field : {local.tm_sec, local.tm_min, local.tm_hour, local.tm_mday, local.tm_mon, local.tm_year,
                            local.tm_wday, local.tm_yday, local.tm_isdst})
        record.U16(field);
    return record.Zeros(6).Written();
}

/// When the clock next shows so many minutes after midnight.
std::time_t NextOccurrence(uint32_t minutes)
{
    const std::time_t now = std::time(nullptr);
    std::tm local = *std::localtime(&now);
    local.tm_mday += minutes < static_cast<uint32_t>(local.tm_hour * 60 + local.tm_min);
    local.tm_hour = minutes / 60;
    local.tm_min = minutes % 60;
    local.tm_sec = 0;
    local.tm_isdst = -1;
    return std::mktime(&local);
}

uint32_t ReportedSize(const PrintJob& job, const Server& server)
{
    const bool countsFileMarks = server.revision / 10000 == 5;
    return job.data.size() + (countsFileMarks ? job.fileCount * kFileMarkSize : 0);
}

/// Reads the number of a queued job that the user may change.
std::list<PrintJob>::iterator ReadOwnJob(QueueCall& call)
{
    const auto job = call.queue.FindJob(call.in.U32());
    CheckOwner(call, *job);
    return job;
}

void Create(QueueCall& call)
{
    Decoder& in = call.in;
    PrintJob job{.owner = call.user, .creator = call.credential, .created = std::time(nullptr)};
    in.Raw(20);
    job.flags = in.U16();
    in.U32();
    in.Text();
    in.Text();
    job.startTime = in.Raw(kTimeSize);
    job.deleteAfter = in.Raw(kTimeSize);
    in.Raw(3 * kTimeSize + 2);
    job.options = in.U16();
    in.Raw(6);
    in.Text();
    const uint16_t names = in.U16();
    job.extension = in.Raw(in.U16());
    if (names != 0 || job.extension.size() < kFormatNameSize || in.Rest() != Bytes(4))
        Fail(kPrintBadArgument);
    call.out.U32(call.queue.Accept(std::move(job)).number);
}

void Spool(Call& call, PrintQueue& queue)
{
    enum {
        kData = 0,
        kEnd = 1,
        kFileMark = 4
    };
    PrintJob& job = *queue.FindJob(call.in.U32(), true);
    const uint16_t kind = call.in.U16();
    const Bytes bytes = call.in.Raw(call.in.U16());
    if (kind == kData)
        job.data.append(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    else if (kind == kFileMark && bytes.size() == kFileMarkSize)
        ++job.fileCount;
    else if (kind == kEnd)
        job.state = PrintJob::kWaiting;
    else
        Fail(kPrintBadArgument);
    call.out.U32(job.number);
}

/// A job that is printing goes only when it is cancelled for the second time.
void Cancel(QueueCall& call)
{
    constexpr uint16_t kQueuedJob = 2;
    const uint32_t number = call.in.U32();
    const auto job = call.queue.FindJob(number, call.in.U16() != kQueuedJob);
    CheckOwner(call, *job);
    if (job->state & PrintJob::kPrinting)
        job->state = PrintJob::kDeleted;
    else
        call.queue.jobs.erase(job);
}

void Describe(QueueCall& call)
{
    call.in.Text();
    const uint32_t number = call.in.U32();
    const PrintJob& job = *call.queue.FindJob(number, call.in.U16());
    Encoder& out = call.out;
    out.U32(job.number).U32(0).U32(job.state).Zeros(8).U16(job.flags).U32(ReportedSize(job, call.call.server));
    out.Text(job.owner).Text(call.queue.name).Raw(job.startTime).Raw(job.deleteAfter).Raw(TimeRecord(job.created));
    out.Zeros(2 * kTimeSize + 2).U16(job.options).U32(0).U16(job.fileCount).Text("").U16(0);
    out.U16(job.extension.size()).Raw(job.extension).U16(0);
}

void List(QueueCall& call)
{
    std::vector<const PrintJob*> queued;
    for (const PrintJob& job : call.queue.jobs) {
        if (job.state != PrintJob::kSpooling)
            queued.push_back(&job);
    }
    PutPrintPage(call, queued, [&](const PrintJob* job) {
        call.out.U32(job->number).U32(job->state).Text(job->owner).U32(ReportedSize(*job, call.call.server)).U16(0);
        call.out.Text("");
    });
}

void SetPriority(QueueCall& call)
{
    auto& jobs = call.queue.jobs;
    const auto job = ReadOwnJob(call);
    jobs.splice(call.in.U16() == 1 ? jobs.begin() : jobs.end(), jobs, job);
}

void Change(QueueCall& call)
{
    constexpr uint16_t kStartTime = 1;
    PrintJob& job = *ReadOwnJob(call);
    const uint32_t minutes = call.in.U32();
    std::string format = call.in.Text();
    if (call.in.U16() == kStartTime) {
        job.startTime = minutes == UINT32_MAX ? Bytes(kTimeSize) : TimeRecord(NextOccurrence(minutes));
    } else {
        format.resize(kFormatNameSize);
        std::ranges::copy(format, job.extension.begin());
    }
}

void TellDestinationStatus(QueueCall& call)
{
    const PrintJob& job = *call.queue.FindJob(call.in.U32());
    if (call.queue.destinations.empty())
        Fail(kPrintNoSuchObject);
    call.out.Zeros(10).Text(job.owner).U32(0).Text(call.queue.name).Zeros(4).Text("");
    call.out.Text(call.queue.destinations.front().name).Text("Ready").U32(job.number).Text("Idle");
}

PrintJob& JobNamedBy(PrintQueues& queues, const Network::Words& words)
{
    try {
        return *queues.Named(words.at(0)).FindJob(ToNumber(words.at(1)));
    } catch (const Refusal&) {
        throw std::invalid_argument("no such job in " + words[0]);
    }
}

struct JobProcedures {
    explicit JobProcedures(Network& network)
    {
        PrintQueues& queues = network.Service<PrintQueues>();
        const auto serve = [&](uint16_t procedure, std::function<void(QueueCall&)> handler) {
            queues.Serve(procedure, PrintQueues::Who::AnyUser, std::move(handler));
        };
        serve(187, Create);
        serve(188, Cancel);
        network.Serve(kAnyPort, PrintQueues::kInterface, 189, [&queues](Call& call) { Spool(call, queues.At(call)); });
        serve(190, [](QueueCall& call) { ReadOwnJob(call)->state |= PrintJob::kHeld; });
        serve(191, [](QueueCall& call) { ReadOwnJob(call)->state &= ~PrintJob::kHeld; });
        serve(192, [&queues](QueueCall& call) {
            const auto job = ReadOwnJob(call);
            call.out.U32(queues.Named(call.in.Text()).Accept(*job).number);
            call.queue.jobs.erase(job);
        });
        serve(193, [](QueueCall& call) { ReadOwnJob(call)->state = PrintJob::kWaiting; });
        serve(194, List);
        serve(195, SetPriority);
        serve(196, Change);
        serve(197, TellDestinationStatus);
        serve(223, Describe);

        // QUEUE
        network.OnCommand("print.spooling", [&queues](const auto& words) {
            const auto& jobs = queues.Named(words.at(0)).jobs;
            return std::to_string(std::ranges::count(jobs, PrintJob::kSpooling, &PrintJob::state));
        });
        // QUEUE JOB, and QUEUE JOB STATE-WORD
        network.OnCommand("print.data", [&queues](const auto& words) { return JobNamedBy(queues, words).data; });
        network.OnCommand("print.set-state", [&queues](const auto& words) {
            JobNamedBy(queues, words).state = ToNumber(words.at(2));
            return "";
        });
    }
};

const ServiceRegistration<JobProcedures> kRegistration;

} // namespace
} // namespace lab

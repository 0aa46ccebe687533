// What a print service knew before it had the current procedures. A queue knows either these or those.
#include "lab/server/print/print_queues.h"

#include <algorithm>

namespace lab {
namespace {

void Create(QueueCall& call)
{
    Decoder& in = call.in;
    in.Text();
    in.U16();
    in.Text();
    if (in.Text() != "PCtext")
        Fail(kPrintBadArgument);
    in.Raw(8);
    in.Text();
    call.out.U32(call.queue.Accept({.owner = call.user, .created = std::time(nullptr)}).number);
}

void Spool(Call& call, PrintQueue& queue)
{
    constexpr size_t kLargestPiece = 512;
    PrintJob& job = *queue.FindJob(call.in.U32(), true);
    const Bytes bytes = call.in.Raw(call.in.U16());
    if (bytes.size() > kLargestPiece)
        Fail(kPrintBadArgument);
    job.data.append(bytes.begin(), bytes.end());
}

void EndData(Call& call, PrintQueue& queue)
{
    PrintJob& job = *queue.FindJob(call.in.U32(), true);
    job.state = PrintJob::kWaiting;
    call.out.U16(job.number);
}

void Control(QueueCall& call)
{
    enum {
        kDelete = 1,
        kHold = 5,
        kRelease = 6,
        kRestart = 8
    };
    call.in.Text();
    const auto job = std::ranges::find(call.queue.jobs, call.in.U16(), &PrintJob::number);
    if (job == call.queue.jobs.end())
        Fail(kPrintNoSuchJob);
    CheckOwner(call, *job);
    const uint16_t action = call.in.U16();
    if (action == kDelete)
        call.queue.jobs.erase(job);
    else if (action == kHold)
        job->state |= PrintJob::kHeld;
    else if (action == kRelease)
        job->state &= ~PrintJob::kHeld;
    else if (action == kRestart)
        job->state = PrintJob::kWaiting;
    else
        Fail(kPrintBadArgument);
}

uint16_t OlderState(const PrintJob& job)
{
    enum {
        kSpooling = 1,
        kWaiting = 2,
        kHeld = 4,
        kPrinting = 5
    };
    if (job.state & PrintJob::kHeld)
        return kHeld;
    return job.state & PrintJob::kSpooling ? kSpooling : job.state & PrintJob::kPrinting ? kPrinting : kWaiting;
}

void List(QueueCall& call)
{
    constexpr size_t kPageSize = 10;
    call.in.Text();
    std::vector<const PrintJob*> jobs;
    for (const PrintJob& job : call.queue.jobs)
        jobs.push_back(&job);
    const auto put = [&](const PrintJob* job) {
        call.out.U16(job->number).U16(OlderState(*job)).Text(job->owner).U32(job->data.size());
    };
    PutPrintPage(call, jobs, put, kPageSize);
}

struct OlderProcedures {
    explicit OlderProcedures(Network& network)
    {
        PrintQueues& queues = network.Service<PrintQueues>();
        network.Serve(kAnyPort, PrintQueues::kInterface, 12, [&queues](Call& call) { EndData(call, queues.At(call)); });
        network.Serve(kAnyPort, PrintQueues::kInterface, 22, [&queues](Call& call) { Spool(call, queues.At(call)); });
        queues.Serve(24, PrintQueues::Who::AnyUser, Create);
        queues.Serve(117, PrintQueues::Who::AnyUser, Control);
        queues.Serve(120, PrintQueues::Who::AnyUser, List);

        // QUEUE
        network.OnCommand("print.older", [&queues](const auto& words) {
            queues.Named(words.at(0)).isOlder = true;
            return "";
        });
    }
};

const ServiceRegistration<OlderProcedures> kRegistration;

} // namespace
} // namespace lab

/*
 * Talks to a queue's service by remote procedure calls, in a current and an older form. ControlJob
 * and ListJobs try the current procedure and turn to the older one on VEV_NO_SUCH_PROCEDURE; for a
 * queue marked isOlder they set that status themselves and so skip the first attempt. FindJob is
 * built on ListJobs and tells both ways of cancelling what has become of a job. An older job goes
 * through CreateJob, SpoolPiece and EndSpooling, or ends early with CancelSpooling.
 */
#include "client/providers/print/service_calls.h"

#include "client/providers/print/interface.h"
#include "lib/print/print_service.h"

namespace spooler {
namespace {

using print::ServiceProcedure;

constexpr rpc::Procedure kOlderEndData = ServiceProcedure(12);
constexpr rpc::Procedure kOlderSpool = ServiceProcedure(22);
constexpr rpc::Procedure kOlderCreateJob = ServiceProcedure(24);
constexpr rpc::Procedure kOlderControlJob = ServiceProcedure(117);
constexpr rpc::Procedure kOlderListJobs = ServiceProcedure(120);
constexpr rpc::Procedure kListJobs = ServiceProcedure(194);

enum class OlderAction : uint16_t {
    Delete = 1,
    Hold = 5,
    Release = 6,
    Restart = 8,
};

struct JobCommand {
    DWORD command;
    decltype(VevHoldPrintJob)* current;
    OlderAction older;
};

const JobCommand kJobCommands[] = {
    {JOB_CONTROL_PAUSE, VevHoldPrintJob, OlderAction::Hold},
    {JOB_CONTROL_RESUME, VevReleasePrintJob, OlderAction::Release},
    {JOB_CONTROL_CANCEL, VevDeletePrintJob, OlderAction::Delete},
    {JOB_CONTROL_RESTART, VevRestartPrintJob, OlderAction::Restart},
};

// The callers compare the result with VEV codes, so the raw status of the call is mapped here, in
// one place.
Status CallQueue(const VEV_PORT& port, const rpc::Procedure& procedure, const auto& in, const auto&... out)
{
    return print::MapStatus(rpc::Call(port, procedure, in, out...));
}

Status ControlOlderJob(const VEV_PORT& port, const VEV_NONCE& nonce, const std::string& queue, uint32_t job,
                       OlderAction action)
{
    // Cut to 16 bits, the number would be another job's.
    if (job > UINT16_MAX)
        return VEV_PRINT_NO_SUCH_JOB;
    // The check above keeps this cast exact; without it 65,537 would go out as 1.
    return CallQueue(port, kOlderControlJob,
                     rpc::In(nonce, wire::Text(queue, VEV_NAME_SIZE), static_cast<uint16_t>(job), action));
}

struct CurrentEntry : ListedJob {
    void ReadFrom(wire::Reader& reader)
    {
        // The order of the arguments is the layout on the wire. Fields without a use are still
        // read past, or the next entry would start at the wrong place.
        reader(number, state, wire::Text(owner, VEV_NAME_SIZE), size, wire::Unused{2}, wire::kUnusedText);
    }
};

struct OlderEntry : ListedJob {
    void ReadFrom(wire::Reader& reader)
    {
        // Tells the users of `state` that it holds a number here and not flags.
        isOlder = true;
        reader(wire::As<uint16_t>(number), wire::As<uint16_t>(state), wire::Text(owner, VEV_NAME_SIZE), size);
    }
};

/// `selection` is what a request has before the cursor. A page shorter than `fullPage` is the last.
template <typename Entry, typename Selection>
Status ListPages(const VEV_PRINT_SESS& session, const rpc::Procedure& procedure, const Selection& selection,
                 size_t fullPage, size_t most, std::vector<ListedJob>& jobs)
{
    // ListJobs may come here a second time with the same vector, after the current procedure has
    // failed, so earlier entries must go.
    jobs.clear();
    uint16_t cursor = 0;
    std::vector<Entry> page;
    do {
        // Each reply replaces the page and the cursor, which the next request sends back to go on
        // from there. A failure midway leaves the earlier pages in `jobs`, so the status has to be
        // looked at first.
        if (const Status status = CallQueue(session.port, procedure, rpc::In(session.nonce, selection, cursor),
                                            rpc::Out(cursor, wire::List(page, VEV_PRINT_JOB_PAGE))))
            return status;
        jobs.insert(jobs.end(), page.begin(), page.end());
    } while (cursor != 0 && page.size() >= fullPage && jobs.size() < most);
    // Pages are added whole: with `most` at 5 and a page of 10, all 10 are in the vector and 5 are
    // dropped here.
    jobs.resize(std::min(jobs.size(), most));
    return VEV_OK;
}

} // namespace

VEV_STATUS older::CreateJob(const VEV_PRINT_SESS& session, const VEV_PRINT_JOB_INFO& settings, VEV_PRINT_JOB& job)
{
    constexpr size_t kShortText = 16;
    constexpr size_t kFormatSize = 80;
    constexpr uint32_t kJobOptions[] = {0x780000, 0};
    // The request has this flag the other way round: 1 when no banner is wanted.
    const uint16_t noBanner = !settings.banner;
    uint32_t number = 0;
    const Status status =
        CallQueue(session.port, kOlderCreateJob,
                  rpc::In(session.nonce, wire::Text(settings.bannerText, kShortText), noBanner, settings.bannerText,
                          wire::Text("PCtext", kShortText), kJobOptions, wire::Text(settings.paperFormat, kFormatSize)),
                  rpc::Out(number));
    // The job carries its own port and nonce, which is what lets it be cancelled after the session
    // has ended. On failure `job` is left as it was.
    if (status == VEV_OK)
        job = {.port = session.port, .nonce = session.nonce, .number = number};
    return status;
}

VEV_STATUS older::SpoolPiece(const VEV_PRINT_JOB& job, std::span<const uint8_t> piece)
{
    // One call takes up to kPieceSize bytes, so longer data has to come in pieces: 1,200 bytes
    // need three calls, of 512, 512 and 176.
    return CallQueue(job.port, kOlderSpool, rpc::In(job.number, wire::List(piece, kPieceSize)));
}

VEV_STATUS older::EndSpooling(const VEV_PRINT_JOB& job, uint32_t& number)
{
    return CallQueue(job.port, kOlderEndData, rpc::In(job.number), rpc::Out(wire::As<uint16_t>(number)));
}

VEV_STATUS older::CancelSpooling(const VEV_PRINT_JOB& job, const Queue& queue)
{
    // The request would delete a job that has been queued too.
    ListedJob listed;
    // The listing goes through the queue's present session, while the deletion uses the port and
    // nonce kept with the job. When the listing fails nothing is deleted, and Queue::Cancel keeps
    // the cancellation if the failure was an outage.
    if (const VEV_STATUS status = FindJob(queue, job.number, listed))
        return status;
    return listed.state == ListedJob::kSpooling
               ? ControlOlderJob(job.port, job.nonce, queue.name, job.number, OlderAction::Delete)
               : VEV_PRINT_NO_SUCH_JOB;
}

VEV_STATUS ControlJob(const Queue& queue, uint32_t job, DWORD command)
{
    const auto* known = std::ranges::find(kJobCommands, command, &JobCommand::command);
    if (known == std::end(kJobCommands))
        return VEV_OK;
    Status status = queue.isOlder ? VEV_NO_SUCH_PROCEDURE : known->current(&queue.session, job);
    if (status == VEV_NO_SUCH_PROCEDURE)
        status = ControlOlderJob(queue.session.port, queue.session.nonce, queue.name, job, known->older);
    // Only a cancellation with an unclear result goes on from here. The listing could not show
    // whether a job was restarted, for instance, so other commands return their status as it is.
    if (command != JOB_CONTROL_CANCEL || !status || status == VEV_PRINT_NO_SUCH_JOB ||
        status == VEV_PRINT_ACCESS_DENIED)
        return status;
    // Perhaps only an answer was lost.
    ListedJob listed;
    // When the listing fails too, or still shows the job, the first status stands.
    return FindJob(queue, job, listed) == VEV_PRINT_NO_SUCH_JOB ? VEV_OK : status;
}

VEV_STATUS ListJobs(const Queue& queue, std::vector<ListedJob>& jobs, size_t most)
{
    constexpr size_t kOlderPage = 10;
    const VEV_PRINT_SESS& session = queue.session;
    // A full page of 1 means that any page with a job in it may have a successor, so the listing
    // ends at an empty page, at cursor 0 or at `most`.
    const Status status =
        queue.isOlder ? VEV_NO_SUCH_PROCEDURE : ListPages<CurrentEntry>(session, kListJobs, rpc::In(), 1, most, jobs);
    if (status != VEV_NO_SUCH_PROCEDURE)
        return status;
    // Older pages are full at 10 jobs, so one with 7 ends the listing whatever its cursor says.
    return ListPages<OlderEntry>(session, kOlderListJobs, rpc::In(session.queue), kOlderPage, most, jobs);
}

VEV_STATUS FindJob(const Queue& queue, uint32_t number, ListedJob& job)
{
    std::vector<ListedJob> jobs;
    if (const VEV_STATUS status = ListJobs(queue, jobs))
        return status;
    const auto found = std::ranges::find(jobs, number, &ListedJob::number);
    if (found == jobs.end())
        return VEV_PRINT_NO_SUCH_JOB;
    job = *found;
    return VEV_OK;
}

} // namespace spooler

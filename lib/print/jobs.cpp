#include "lib/print/cancellation.h"
#include "lib/print/job_record.h"

#include <ctime>

namespace print {
namespace {

constexpr rpc::Procedure kHoldJob = ServiceProcedure(190);
constexpr rpc::Procedure kReleaseJob = ServiceProcedure(191);
constexpr rpc::Procedure kMoveJob = ServiceProcedure(192);
constexpr rpc::Procedure kRestartJob = ServiceProcedure(193);
constexpr rpc::Procedure kListJobs = ServiceProcedure(194);
constexpr rpc::Procedure kSetPriority = ServiceProcedure(195);
constexpr rpc::Procedure kChangeJob = ServiceProcedure(196);
constexpr rpc::Procedure kGetDestinationStatus = ServiceProcedure(197);
constexpr rpc::Procedure kGetJob = ServiceProcedure(223);

constexpr uint16_t kHoldUntilReleased = 2;
constexpr uint16_t kFromTheBeginning = 0;
constexpr uint16_t kFirstPlace = 1;
constexpr uint16_t kLastPlace = 0xFFFF;
constexpr uint32_t kAtOnce = 0xFFFFFFFF;

enum class Change : uint16_t {
    StartTime = 1,
    PaperFormat = 2,
};

/// The service numbers the jobs that are being spooled apart from the queued ones.
struct JobAddress {
    explicit JobAddress(uint32_t job)
        : isSpooling(job > VEV_PRINT_LAST_JOB), number(isSpooling ? job - VEV_PRINT_LAST_JOB : job)
    {
    }

    uint16_t isSpooling;
    uint32_t number;
};

struct ListedJob {
    uint32_t number;

    void ReadFrom(wire::Reader& reader)
    {
        reader(number, wire::Unused{4}, wire::kUnusedText, wire::Unused{6}, wire::kUnusedText);
    }
};

template <typename Request, typename Reply>
Status CallForQueuedJob(const VEV_PRINT_SESS* session, const rpc::Procedure& procedure, uint32_t job, const Request& in,
                        const Reply& out)
{
    return job > VEV_PRINT_LAST_JOB ? VEV_PRINT_BAD_ARGUMENT : Call(session, procedure, rpc::In(job, in), out);
}

template <typename... Field>
Status ChangeQueuedJob(const VEV_PRINT_SESS* session, const rpc::Procedure& procedure, uint32_t job,
                       const Field&... fields)
{
    if (!IsValid(session))
        return VEV_PRINT_BAD_SESSION;
    return CallForQueuedJob(session, procedure, job, rpc::In(fields...), rpc::Out());
}

} // namespace
} // namespace print

using namespace print;

VEV_STATUS WINAPI VevGetPrintJobInfo(const VEV_PRINT_SESS* session, uint32_t job, VEV_PRINT_JOB_INFO* info)
{
    if (!IsValid(session))
        return VEV_PRINT_BAD_SESSION;
    if (!info)
        return VEV_PRINT_BAD_ARGUMENT;
    const JobAddress address(job);
    JobRecord record{};
    if (const Status status =
            Call(session, kGetJob, rpc::In(session->queue, address.number, address.isSpooling), rpc::Out(record)))
        return status;
    *info = DescribeJob(record, session->serverRevision);
    info->number = job;
    return VEV_OK;
}

VEV_STATUS WINAPI VevGetPrintJobList(const VEV_PRINT_SESS* session, uint32_t* cursor, uint32_t jobs[VEV_PRINT_JOB_PAGE],
                                     uint32_t* count)
{
    if (count)
        *count = 0;
    if (!IsValid(session))
        return VEV_PRINT_BAD_SESSION;
    if (!cursor || !jobs || !count)
        return VEV_PRINT_BAD_ARGUMENT;
    auto next = static_cast<uint16_t>(*cursor);
    std::vector<ListedJob> listed;
    if (const Status status =
            Call(session, kListJobs, rpc::In(next), rpc::Out(next, wire::List(listed, VEV_PRINT_JOB_PAGE))))
        return status;
    std::ranges::transform(listed, jobs, &ListedJob::number);
    *count = listed.size();
    *cursor = next;
    return VEV_OK;
}

VEV_STATUS WINAPI VevGetPrintJobDestStatus(const VEV_PRINT_SESS* session, uint32_t job,
                                           VEV_PRINT_JOB_DEST_STATUS* status)
{
    if (!status)
        return VEV_PRINT_BAD_ARGUMENT;
    return Call(session, kGetDestinationStatus, rpc::In(job),
                rpc::Out(wire::Unused{10}, wire::kUnusedText, wire::Unused{4}, wire::kUnusedText, wire::Unused{4},
                         wire::kUnusedText, status->destination, status->text, status->opaque, status->opaqueText));
}

VEV_STATUS WINAPI VevCancelPrintJob(const VEV_PRINT_SESS* session, uint32_t job)
{
    if (!IsValid(session))
        return VEV_PRINT_BAD_SESSION;
    const JobAddress address(job);
    const Cancel kind = address.isSpooling ? Cancel::SpoolingJob : Cancel::QueuedJob;
    return Call(session, kCancelJob, rpc::In(address.number, kind));
}

VEV_STATUS WINAPI VevDeletePrintJob(const VEV_PRINT_SESS* session, uint32_t job)
{
    if (const Status status = VevCancelPrintJob(session, job))
        return status;
    VEV_PRINT_JOB_INFO info;
    const Status status = VevGetPrintJobInfo(session, job, &info);
    if (status == VEV_OK)
        return VevCancelPrintJob(session, job);
    return status == VEV_PRINT_NO_SUCH_JOB ? VEV_OK : status;
}

VEV_STATUS WINAPI VevHoldPrintJob(const VEV_PRINT_SESS* session, uint32_t job)
{
    return ChangeQueuedJob(session, kHoldJob, job, kHoldUntilReleased);
}

VEV_STATUS WINAPI VevReleasePrintJob(const VEV_PRINT_SESS* session, uint32_t job)
{
    return ChangeQueuedJob(session, kReleaseJob, job);
}

VEV_STATUS WINAPI VevMovePrintJob(const VEV_PRINT_SESS* session, uint32_t job, const VEV_PRINT_SESS* target,
                                  uint32_t* newNumber)
{
    if (!IsValid(session) || !target)
        return VEV_PRINT_BAD_SESSION;
    uint32_t number = 0;
    const Status status = CallForQueuedJob(session, kMoveJob, job, rpc::In(target->queue), rpc::Out(number));
    if (status == VEV_OK && newNumber)
        *newNumber = number;
    return status;
}

VEV_STATUS WINAPI VevRestartPrintJob(const VEV_PRINT_SESS* session, uint32_t job)
{
    return ChangeQueuedJob(session, kRestartJob, job, kFromTheBeginning);
}

VEV_STATUS WINAPI VevDeferPrintJob(const VEV_PRINT_SESS* session, uint32_t job)
{
    return ChangeQueuedJob(session, kSetPriority, job, kLastPlace);
}

VEV_STATUS WINAPI VevExpeditePrintJob(const VEV_PRINT_SESS* session, uint32_t job)
{
    return ChangeQueuedJob(session, kSetPriority, job, kFirstPlace);
}

VEV_STATUS WINAPI VevSetPrintJobStartTime(const VEV_PRINT_SESS* session, uint32_t job, VEV_TIME_T startTime)
{
    return IsValid(session) ? VevSetPrintJobStartTimeAlt(session, job, startTime) : VEV_PRINT_BAD_SESSION;
}

VEV_STATUS WINAPI VevSetPrintJobStartTimeAlt(const VEV_PRINT_SESS* session, uint32_t job, VEV_TIME_T startTime)
{
    if (!session)
        return VEV_PRINT_BAD_SESSION;
    // Only the time of day travels.
    const int64_t delay = int64_t{startTime} - std::time(nullptr);
    if (delay >= kSecondsPerDay)
        return VEV_PRINT_BAD_ARGUMENT;
    const uint32_t minutes = delay > 0 ? PrintTime::FromRaw(startTime, session->zoneMinutes).MinutesOfDay() : kAtOnce;
    return CallForQueuedJob(session, kChangeJob, job, rpc::In(minutes, FormatName(), Change::StartTime), rpc::Out());
}

VEV_STATUS WINAPI VevSetPrintJobFormat(const VEV_PRINT_SESS* session, uint32_t job, const char* paperFormat)
{
    if (!IsValid(session))
        return VEV_PRINT_BAD_SESSION;
    const auto name = paperFormat ? FormatNameOnWire(paperFormat) : std::nullopt;
    if (!name)
        return VEV_PRINT_BAD_ARGUMENT;
    return ChangeQueuedJob(session, kChangeJob, job, wire::Unused{4}, *name, Change::PaperFormat);
}

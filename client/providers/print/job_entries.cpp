// Listing and controlling the jobs of a queue.
#include "client/providers/print/edition.h"
#include "client/providers/print/entries.h"
#include "client/providers/print/printer.h"
#include "client/providers/print/records.h"
#include "client/providers/print/resources/resource_ids.h"
#include "client/providers/print/service_calls.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace spooler {
namespace {

struct JobStatus {
    DWORD bits;
    UINT text;
};

/// The first row whose flags are all set holds.
constexpr struct {
    uint32_t flags;
    JobStatus status;
} kStatusByFlags[] = {
    {0x100, {JOB_STATUS_ERROR, IDS_JOB_FAILED}},         {0x80, {JOB_STATUS_DELETED, IDS_JOB_DELETED}},
    {0x10, {JOB_STATUS_PAUSED, IDS_JOB_HELD}},           {0x2, {JOB_STATUS_PRINTING, IDS_JOB_PRINTING}},
    {0x204, {JOB_STATUS_PAPEROUT, IDS_JOB_NEEDS_PAPER}}, {0x44, {JOB_STATUS_PAUSED, IDS_JOB_SCHEDULED}},
    {0x4, {JOB_STATUS_PAUSED, IDS_JOB_WAITING}},         {ListedJob::kSpooling, {JOB_STATUS_PRINTED, IDS_JOB_SPOOLING}},
    {0, {JOB_STATUS_PRINTED, IDS_JOB_PRINTED}},
};

/// The last row also stands for every state above it.
constexpr JobStatus kStatusByOlderState[] = {
    {JOB_STATUS_ERROR, IDS_JOB_UNKNOWN},       {JOB_STATUS_SPOOLING, IDS_JOB_ARRIVING},
    {JOB_STATUS_SPOOLING, IDS_JOB_QUEUED},     {JOB_STATUS_SPOOLING, IDS_JOB_QUEUED},
    {JOB_STATUS_PAUSED, IDS_JOB_HELD_BY_USER}, {JOB_STATUS_PRINTING, IDS_JOB_PRINTING},
    {JOB_STATUS_PRINTED, IDS_JOB_PRINTED},     {JOB_STATUS_PRINTED, IDS_JOB_PRINTED},
    {JOB_STATUS_ERROR, IDS_JOB_ABORTED},       {JOB_STATUS_DELETED, IDS_JOB_CANCELLED},
    {JOB_STATUS_DELETED, IDS_JOB_DELETED},     {JOB_STATUS_PAUSED, IDS_JOB_HELD},
    {JOB_STATUS_ERROR, IDS_JOB_ARRIVING},
};

JobStatus StatusOf(const ListedJob& job)
{
    if (job.isOlder)
        return kStatusByOlderState[std::min<size_t>(job.state, std::size(kStatusByOlderState) - 1)];
    return std::ranges::find_if(kStatusByFlags, [&](const auto& row) { return (job.state & row.flags) == row.flags; })
        ->status;
}

/// The latest time of a job's passage; now, when it has none.
SYSTEMTIME SubmittedTime(const VEV_PRINT_JOB_INFO& details)
{
    constexpr uint64_t kSecondsFrom1601To1970 = 11'644'473'600;
    constexpr uint64_t kUnitsPerSecond = 10'000'000;
    SYSTEMTIME calendar;
    GetSystemTime(&calendar);
    for (const VEV_TIME_T time : {details.startTime, details.times[2], details.times[1], details.times[0]}) {
        if (time == 0)
            continue;
        const uint64_t units = (kSecondsFrom1601To1970 + time) * kUnitsPerSecond;
        const FILETIME fileTime{static_cast<DWORD>(units), static_cast<DWORD>(units >> 32)};
        FileTimeToSystemTime(&fileTime, &calendar);
        break;
    }
    return calendar;
}

/// All zero when the service does not tell them.
VEV_PRINT_JOB_INFO DetailsOf(const Queue& queue, const ListedJob& job)
{
    VEV_PRINT_JOB_INFO details{};
    if (!job.isOlder)
        VevGetPrintJobInfo(&queue.session, job.number, &details);
    return details;
}

template <typename Info>
void AddJobRecord(Records& records, Info info, const ListedJob& job, const VEV_PRINT_JOB_INFO& details)
{
    const JobStatus status = StatusOf(job);
    info.JobId = job.number;
    info.Status = status.bits;
    info.Priority = 1;
    info.Submitted = SubmittedTime(details);
    records.Add(info, {{&Info::pUserName, job.owner},
                       {&Info::pDocument, base::Format(Text(IDS_DOCUMENT_NAME).c_str(), job.number)},
                       {&Info::pStatus, Text(status.text)}});
}

void AddJobAtLevel(Records& records, DWORD level, const ListedJob& job, const VEV_PRINT_JOB_INFO& details)
{
    if (level == 1)
        AddJobRecord(records, JOB_INFO_1A{}, job, details);
    else
        AddJobRecord(records, JOB_INFO_2A{.Size = job.size}, job, details);
}

/// What comes before any question about jobs.
DWORD Prepare(Queue& queue, DWORD level)
{
    return level == 1 || level == 2 ? ErrorFor(queue.Use()) : ERROR_BAD_NETPATH;
}

BOOL WINAPI List(HANDLE handle, DWORD first, DWORD count, DWORD level, BYTE* buffer, DWORD size, DWORD* needed,
                 DWORD* returned)
{
    *needed = *returned = 0;
    return PrinterEntry(handle, [&](Printer& printer) -> DWORD {
        if (const DWORD error = Prepare(printer.queue, level))
            return error;
        std::vector<ListedJob> jobs;
        if (ListJobs(printer.queue, jobs, std::min<uint64_t>(uint64_t{first} + count, VEV_PRINT_LAST_JOB)) != VEV_OK)
            return ERROR_NOT_READY;
        jobs.erase(jobs.begin(), jobs.begin() + std::min<size_t>(first, jobs.size()));

        Records records;
        for (const ListedJob& job : jobs)
            AddJobAtLevel(records, level, job, buffer ? DetailsOf(printer.queue, job) : VEV_PRINT_JOB_INFO{});
        return records.Deliver(buffer, size, jobs.size() * kEdition.jobSize[level - 1], needed, returned);
    });
}

DWORD FindJob(const Printer& printer, uint32_t number, ListedJob& job, VEV_PRINT_JOB_INFO& details)
{
    // The listing leaves out what is still being spooled.
    if (const uint32_t spooling = printer.document.ServiceNumberOf(number); spooling != number) {
        const VEV_STATUS status = VevGetPrintJobInfo(&printer.queue.session, spooling, &details);
        job = {number, ListedJob::kSpooling, details.owner, details.size};
        return status == VEV_PRINT_NO_SUCH_JOB ? ERROR_INVALID_PARAMETER : ErrorFor(status);
    }
    const VEV_STATUS status = FindJob(printer.queue, number, job);
    if (status == VEV_OK)
        details = DetailsOf(printer.queue, job);
    return status == VEV_PRINT_NO_SUCH_JOB ? ERROR_INVALID_PARAMETER : ErrorFor(status);
}

BOOL WINAPI Describe(HANDLE handle, DWORD number, DWORD level, BYTE* buffer, DWORD size, DWORD* needed)
{
    return PrinterEntry(handle, [&](Printer& printer) -> DWORD {
        if (const DWORD error = Prepare(printer.queue, level))
            return error;
        ListedJob job;
        VEV_PRINT_JOB_INFO details{};
        if (const DWORD error = FindJob(printer, number, job, details))
            return error;
        Records records;
        AddJobAtLevel(records, level, job, details);
        return records.Deliver(buffer, size, kEdition.jobSize[level - 1], needed);
    });
}

BOOL WINAPI Control(HANDLE handle, DWORD number, DWORD level, BYTE*, DWORD command)
{
    return PrinterEntry(handle, [&](Printer& printer) -> DWORD {
        if (level != 0 || command < JOB_CONTROL_PAUSE || command > JOB_CONTROL_RESTART)
            return ERROR_CALL_NOT_IMPLEMENTED;
        if (command == JOB_CONTROL_CANCEL)
            printer.document.NoteCancelled(number);
        if (printer.queue.Use() != VEV_OK)
            return ERROR_NOT_READY;
        return ErrorFor(ControlJob(printer.queue, printer.document.ServiceNumberOf(number), command));
    });
}

} // namespace

void AddJobEntries(PRINTPROVIDOR& table)
{
    table.fpEnumJobs = List;
    table.fpGetJob = Describe;
    table.fpSetJob = Control;
}

} // namespace spooler

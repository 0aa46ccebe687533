// A job as it travels, and its translation from and to what callers see.
#pragma once

#include "lib/print/print_time.h"
#include "orvex/print.h"

namespace print {

/// What stands at the start of each file of a job; some servers count it in the job's size.
constexpr size_t kFileMarkSize = 76;

/// The fields that this library neither fills nor reads travel as zeros.
struct JobRecord {
    uint32_t state;
    uint16_t opaque;
    uint16_t layout;
    uint16_t flags;
    uint32_t size;
    base::FixedString<64> owner;
    base::FixedString<64> unusedName;
    PrintTime startTime;
    PrintTime deleteAfter;
    PrintTime times[3];
    uint16_t options;
    uint16_t fileCount;
    base::FixedString<128> unusedText;
    std::vector<base::FixedString<64>> unusedNames;
    wire::Bytes extension;
    wire::Bytes unusedBytes;
};

void Fields(auto& io, wire::Record<JobRecord> auto& job)
{
    io(wire::Unused{8}, job.state, job.opaque, wire::Unused{2}, job.layout, wire::Unused{2}, job.flags, job.size,
       job.owner, job.unusedName, job.startTime, job.deleteAfter, job.times, wire::Unused{2}, job.options,
       wire::Unused{4}, job.fileCount, job.unusedText, wire::List(job.unusedNames), wire::List(job.extension),
       wire::List(job.unusedBytes));
}

JobRecord NewJobRecord(const VEV_PRINT_JOB_INFO& info, int32_t zoneMinutes);
/// Everything but the job's number.
VEV_PRINT_JOB_INFO DescribeJob(const JobRecord& job, uint32_t serverRevision);

} // namespace print

#include "lib/print/job_record.h"

#include "orvex/convert.h"

#include <ctime>

namespace print {
namespace {

// JobRecord::state
constexpr uint32_t kSpooling = 0x1;
constexpr uint32_t kPrinting = 0x2;
constexpr uint32_t kWaiting = 0x4;
constexpr uint32_t kHeld = 0x10;
constexpr uint32_t kDeleted = 0x80;
constexpr uint32_t kFailed = 0x100;
constexpr uint32_t kNeedsPaper = 0x200;

// JobRecord::flags
constexpr uint16_t kBanner = 0x1;
constexpr uint16_t kNewJobFlags = 0x60;

// JobRecord::options
constexpr uint16_t kStatusMessages = 0x2;

constexpr uint16_t kNewJobLayout = 72;

/// What the service keeps for the client in a job's extension. Its texts travel as whole fields.
struct Extension {
    char paperFormat[64];
    char bannerText[64];
    char userName[64];
    uint16_t copies;
};

void Fields(auto& io, wire::Record<Extension> auto& extension)
{
    constexpr size_t kEmptyFields = 3 * 32 + 2;
    const auto whole = [](auto& text) { return wire::Raw(text, sizeof text); };
    io(whole(extension.paperFormat), whole(extension.bannerText), whole(extension.userName), extension.copies,
       wire::Unused{kEmptyFields});
}

uint32_t StateOf(uint32_t word, VEV_TIME_T startTime)
{
    if (word & kFailed)
        return VEV_PRINT_JOB_FAILED;
    if (word & kDeleted)
        return VEV_PRINT_JOB_DELETED;
    if (word & kPrinting)
        return VEV_PRINT_JOB_PRINTING;
    if (word & kNeedsPaper)
        return VEV_PRINT_JOB_NEEDS_PAPER;
    if (word & kWaiting)
        return startTime != 0 && startTime < std::time(nullptr) ? VEV_PRINT_JOB_DUE : VEV_PRINT_JOB_WAITING;
    return word & kSpooling ? VEV_PRINT_JOB_SPOOLING : VEV_PRINT_JOB_UNKNOWN;
}

uint32_t SizeOfData(const JobRecord& job, uint32_t serverRevision)
{
    const bool countsFileMarks = serverRevision >= 50000 && serverRevision <= 59999;
    const uint32_t marks = countsFileMarks ? job.fileCount * kFileMarkSize : 0;
    return job.size - std::min(job.size, marks);
}

} // namespace

JobRecord NewJobRecord(const VEV_PRINT_JOB_INFO& info, int32_t zoneMinutes)
{
    Extension extension{.copies = info.copies};
    base::CopyText(extension.paperFormat, info.paperFormat);
    VevConvLatin1ToPcm(extension.paperFormat);
    base::CopyText(extension.bannerText, info.bannerText);
    base::CopyText(extension.userName, info.userName);
    return {
        .layout = kNewJobLayout,
        .flags = static_cast<uint16_t>(kNewJobFlags | (info.banner ? kBanner : 0)),
        .startTime = PrintTime::FromRaw(info.startTime, zoneMinutes),
        .deleteAfter = PrintTime::FromSeconds(info.deleteSeconds),
        .options = static_cast<uint16_t>(info.statusMessages ? kStatusMessages : 0),
        .extension = wire::Encode(extension),
    };
}

VEV_PRINT_JOB_INFO DescribeJob(const JobRecord& job, uint32_t serverRevision)
{
    // Jobs from other kinds of client have a shorter extension, or none; what is missing reads as empty.
    Extension extension{};
    wire::Reader(job.extension)(extension);

    const VEV_TIME_T startTime = job.startTime.Raw();
    VEV_PRINT_JOB_INFO info{
        .times = {job.times[0].Raw(), job.times[1].Raw(), job.times[2].Raw()},
        .size = SizeOfData(job, serverRevision),
        .fileCount = job.fileCount,
        .state = StateOf(job.state, startTime),
        .held = (job.state & kHeld) != 0,
        .opaque = job.opaque,
        .startTime = startTime,
        .deleteSeconds = job.deleteAfter.SecondsOfDay(),
        .copies = extension.copies,
        .banner = (job.flags & kBanner) != 0,
        .statusMessages = (job.options & kStatusMessages) != 0,
    };
    base::CopyText(info.owner, job.owner);
    base::CopyText(info.paperFormat, base::TextIn(extension.paperFormat));
    VevConvPcmToLatin1(info.paperFormat);
    base::CopyText(info.bannerText, base::TextIn(extension.bannerText));
    base::CopyText(info.userName, base::TextIn(extension.userName));
    return info;
}

} // namespace print

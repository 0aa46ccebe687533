/*
 * Creates print jobs and sends their data to the queue. A new job gets the port, nonce and number
 * it needs, so the spooling calls work from the job alone, without the session. Creation already
 * sends a file mark; then come data pieces and further marks, until the job is ended or cancelled.
 * Each successful spool request stores the number from its reply in the job, and the next request
 * uses that one.
 */
#include "lib/print/cancellation.h"
#include "lib/print/job_record.h"
#include "orvex/convert.h"

namespace print {
namespace {

constexpr rpc::Procedure kCreateJob = ServiceProcedure(187);
constexpr rpc::Procedure kSpool = ServiceProcedure(189);

enum class Piece : uint16_t {
    Data = 0,
    End = 1,
    FileMark = 4,
};

/// The only request without a nonce.
Status Spool(VEV_PRINT_JOB* job, Piece piece, wire::ByteView bytes)
{
    if (!job)
        return VEV_PRINT_BAD_ARGUMENT;
    uint32_t number = 0;
    const Status status =
        rpc::Call(job->port, kSpool, rpc::In(job->number, piece, wire::List(bytes)), rpc::Out(number));
    // A failed request leaves the old number in place.
    if (status == VEV_OK)
        job->number = number;
    return MapStatus(status);
}

bool IsTerminated(std::span<const char> field)
{
    // A field without a terminator yields a text as long as the array: four characters in char[4]
    // fail, three pass.
    return base::TextIn(field).size() < field.size();
}

/// Also takes the accents from the texts that go on the banner page.
bool PrepareSettings(VEV_PRINT_JOB_INFO& info)
{
    for (auto* text : {&info.bannerText, &info.userName}) {
        // This check must precede the conversion, which gets no length and relies on the
        // terminator. The texts change in the caller's own struct.
        if (!IsTerminated(*text))
            return false;
        VevConvLatin1ToAscii(*text);
    }
    // The deletion time must stay under 86400 seconds, because the hour, minute and second fields
    // cannot express a day. Zero copies are refused.
    return info.deleteSeconds < kSecondsPerDay && IsTerminated(info.paperFormat) && info.copies != 0 &&
           info.statusMessages <= 1;
}

Status CreateJob(const VEV_PRINT_SESS& session, VEV_PRINT_JOB_INFO& info, VEV_PRINT_JOB& job)
{
    uint32_t number = 0;
    if (const Status status = Call(&session, kCreateJob,
                                   rpc::In(NewJobRecord(info, session.zoneMinutes), wire::Unused{2}), rpc::Out(number)))
        return status;
    // The caller's reserved field is read before the assignment and so survives it.
    job = {job.reserved, session.port, session.nonce, number, session.serverRevision};
    if (const Status status = VevSpoolEof(&job))
        return status;
    // The file mark may have changed the number, so the job's is used and not the local one. The
    // caller's settings are then replaced by what the service reports for the job.
    return VevGetPrintJobInfo(&session, job.number + VEV_PRINT_LAST_JOB, &info);
}

} // namespace
} // namespace print

VEV_STATUS WINAPI VevCreatePrintJob(const VEV_PRINT_SESS* session, VEV_PRINT_JOB_INFO* info, VEV_PRINT_JOB* job)
{
    if (!session)
        return VEV_PRINT_BAD_SESSION;
    if (!info || !job || !print::PrepareSettings(*info))
        return VEV_PRINT_BAD_ARGUMENT;
    return Guarded([&] { return print::CreateJob(*session, *info, *job); });
}

VEV_STATUS WINAPI VevSpoolData(VEV_PRINT_JOB* job, const void* data, uint32_t length)
{
    if (!data && length > 0)
        return VEV_PRINT_BAD_ARGUMENT;
    // 3000 bytes go out as pieces of 1400, 1400 and 200. The first failure stops the loop, with
    // the earlier pieces already sent. A length of zero sends nothing and succeeds.
    for (wire::ByteView rest(static_cast<const uint8_t*>(data), length); !rest.empty();) {
        const wire::ByteView piece = rest.first(std::min(rest.size(), print::kPieceSize));
        if (const Status status = print::Spool(job, print::Piece::Data, piece))
            return status;
        rest = rest.subspan(piece.size());
    }
    return VEV_OK;
}

VEV_STATUS WINAPI VevSpoolEof(VEV_PRINT_JOB* job)
{
    // The mark is a block of zeros; the piece type tells it from data.
    constexpr uint8_t kFileMark[print::kFileMarkSize] = {};
    return print::Spool(job, print::Piece::FileMark, kFileMark);
}

VEV_STATUS WINAPI VevEndSpooling(VEV_PRINT_JOB* job, uint32_t* number)
{
    const Status status = print::Spool(job, print::Piece::End, {});
    if (status == VEV_OK && number)
        *number = job->number;
    return status;
}

VEV_STATUS WINAPI VevCancelSpooling(const VEV_PRINT_JOB* job)
{
    if (!job)
        return VEV_PRINT_BAD_ARGUMENT;
    // Goes past the session's Call, so the nonce is added and the status mapped here.
    return print::MapStatus(
        rpc::Call(job->port, print::kCancelJob, rpc::In(job->nonce, job->number, print::Cancel::OwnSpooling)));
}

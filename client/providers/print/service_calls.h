// The calls to a queue's service that the print API lacks: the older procedures, and the listing with its details.
// Each needs the queue's session open and the print API locked.
#pragma once

#include "client/providers/print/queue.h"

#include <span>

namespace spooler {

namespace older {

constexpr size_t kPieceSize = 512;

VEV_STATUS CreateJob(const VEV_PRINT_SESS& session, const VEV_PRINT_JOB_INFO& settings, VEV_PRINT_JOB& job);
VEV_STATUS SpoolPiece(const VEV_PRINT_JOB& job, std::span<const uint8_t> piece);
VEV_STATUS EndSpooling(const VEV_PRINT_JOB& job, uint32_t& number);
/// VEV_PRINT_NO_SUCH_JOB also when the job has been queued. This one works after the session has ended too.
VEV_STATUS CancelSpooling(const VEV_PRINT_JOB& job, const Queue& queue);

} // namespace older

struct ListedJob {
    /// The state of one that has not arrived whole, by either procedure.
    static constexpr uint32_t kSpooling = 1;

    uint32_t number = 0;
    /// Flags, or from the older procedure a number.
    uint32_t state = 0;
    std::string owner;
    uint32_t size = 0;
    bool isOlder = false;
};

/// The first `most` jobs, in the order in which they will print.
VEV_STATUS ListJobs(const Queue& queue, std::vector<ListedJob>& jobs, size_t most = VEV_PRINT_LAST_JOB);
/// VEV_PRINT_NO_SUCH_JOB when the queue does not list it.
VEV_STATUS FindJob(const Queue& queue, uint32_t number, ListedJob& job);

/// Carries out JOB_CONTROL_PAUSE, _RESUME, _CANCEL or _RESTART by the procedure that the service knows. Any other
/// command does nothing.
VEV_STATUS ControlJob(const Queue& queue, uint32_t job, DWORD command);

} // namespace spooler

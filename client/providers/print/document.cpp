/*
 * Carries one print job from creation through its data to its end, over either the newer service
 * calls or the older ones. Start sets the state that Write and End rely on. The first failure is
 * kept in m_failure, so later writes send nothing and End cancels the job. From a successful Start
 * until End, the document counts among its queue's jobs in progress.
 */
#include "client/providers/print/document.h"

#include "client/providers/print/edition.h"
#include "client/providers/print/service_calls.h"
#include "client/shared/login_state.h"
#include "lib/wire/outcome.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace spooler {
namespace {

/// The service has moved or was restarted.
bool IsBrokenSession(VEV_STATUS status)
{
    constexpr VEV_STATUS kStaleSession = 565;
    return status == VEV_NO_SUCH_PORT || status == kStaleSession;
}

bool IsQueued(const Queue& queue, uint32_t number)
{
    ListedJob job;
    // A service that was restarted may have given the number to somebody else's job.
    return queue.isOpen && FindJob(queue, number, job) == VEV_OK &&
           base::EqualsNoCase(job.owner, client::LoggedInUser());
}

} // namespace

uint32_t Document::ServiceNumberOf(uint32_t job) const
{
    // Number 7, if it is this open job on a newer service, becomes 7 + VEV_PRINT_LAST_JOB; others
    // stay as they are.
    return m_isOpen && !m_isOlder && job == m_job.number ? job + VEV_PRINT_LAST_JOB : job;
}

VEV_STATUS Document::Start(const VEV_PRINT_JOB_INFO& settings)
{
    // Noted before Create can change it: only a session that was open already can have gone stale
    // and earns a second try.
    const bool wasOpen = m_queue.isOpen;
    VEV_STATUS status = Create(settings);
    if (wasOpen && IsBrokenSession(status)) {
        m_queue.EndSession();
        status = Create(settings);
    }
    if (status != VEV_OK)
        return status;
    m_isOpen = true;
    m_isOlder = m_queue.isOlder;
    m_failure = VEV_OK;
    ++m_queue.jobsInProgress;
    return VEV_OK;
}

VEV_STATUS Document::Create(VEV_PRINT_JOB_INFO settings)
{
    if (const VEV_STATUS status = m_queue.Use())
        return status;
    if (!m_queue.isOlder) {
        m_job = {};
        const VEV_STATUS status = VevCreatePrintJob(&m_queue.session, &settings, &m_job);
        // A failed call may still have made a job, which a number other than 0 shows.
        if (status != VEV_OK && m_job.number != 0)
            m_queue.Cancel({m_job, false});
        if (status != VEV_NO_SUCH_PROCEDURE)
            return status;
        // Start copies this into the document, so that one job keeps to one set of calls.
        m_queue.isOlder = true;
    }
    return older::CreateJob(m_queue.session, settings, m_job);
}

VEV_STATUS Document::Write(std::span<const uint8_t> data, DWORD& written)
{
    if (!m_isOpen)
        return VEV_PRINT_NO_SUCH_JOB;
    // Only the first piece is taken here, and `written` tells the caller how much that was.
    if (m_isOlder && kEdition.writesOnePiece)
        data = data.first(std::min(data.size(), older::kPieceSize));
    if (m_failure == VEV_OK)
        m_failure = Send(data);
    if (m_failure == VEV_OK)
        written = data.size();
    return m_failure;
}

VEV_STATUS Document::Send(std::span<const uint8_t> data)
{
    if (!m_queue.isOpen)
        return VEV_PRINT_BAD_SESSION;
    m_queue.isUsed = true;
    if (!m_isOlder)
        return VevSpoolData(&m_job, data.data(), data.size());
    while (!data.empty()) {
        const auto piece = data.first(std::min(data.size(), older::kPieceSize));
        if (const VEV_STATUS status = older::SpoolPiece(m_job, piece))
            return status;
        data = data.subspan(piece.size());
    }
    return VEV_OK;
}

void Document::NoteCancelled(uint32_t job)
{
    // An earlier failure is kept; otherwise the next Write or End reports the job as gone.
    if (m_isOpen && job == m_job.number && m_failure == VEV_OK)
        m_failure = VEV_PRINT_NO_SUCH_JOB;
}

VEV_STATUS Document::End(uint32_t& number)
{
    number = 0;
    // Cleared before anything can fail, so each way out leaves the document closed. Call End once
    // for each successful Start, as it takes one from the count of jobs.
    m_isOpen = false;
    m_queue.isUsed = true;
    --m_queue.jobsInProgress;
    const Queue::Cancellation cancellation{m_job, m_isOlder};
    if (m_failure != VEV_OK) {
        m_queue.Cancel(cancellation);
        return m_failure;
    }
    uint32_t queued = 0;
    m_failure = m_isOlder ? older::EndSpooling(m_job, queued) : VevEndSpooling(&m_job, &queued);
    if (m_failure == VEV_OK) {
        number = queued;
        return VEV_OK;
    }
    // Perhaps only the answer was lost. What can still be cancelled has not been queued.
    const VEV_STATUS cancelled = m_queue.Cancel(cancellation);
    if (!wire::MayBeDone(m_failure) || cancelled == VEV_OK)
        return m_failure;
    number = m_job.number;
    // Success needs both signs: the job can no longer be cancelled, and the queue lists its number
    // under the user's name. `number` is set even when the failure is returned.
    return cancelled == VEV_PRINT_NO_SUCH_JOB && IsQueued(m_queue, number) ? VEV_OK : m_failure;
}

} // namespace spooler

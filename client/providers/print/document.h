// The job that a handle is spooling. It is queued whole or not at all. Use it with the print API locked.
#pragma once

#include "client/providers/print/queue.h"

#include <span>

namespace spooler {

class Document {
public:
    explicit Document(Queue& queue) : m_queue(queue) {}

    bool IsOpen() const { return m_isOpen; }
    /// The service's number for it while it is being spooled; 0 when there is none.
    uint32_t Number() const { return m_isOpen ? m_job.number : 0; }
    /// The number by which the service knows what the spooler calls `job`, which may be this one.
    uint32_t ServiceNumberOf(uint32_t job) const;

    VEV_STATUS Start(const VEV_PRINT_JOB_INFO& settings);
    /// May take less than all. After a failure the document is lost, and takes nothing more.
    VEV_STATUS Write(std::span<const uint8_t> data, DWORD& written);
    /// When `job` is this one, it will not be queued, whatever becomes of the request that cancels it.
    void NoteCancelled(uint32_t job);
    /// Queues it under `number`, or else cancels it and returns why. Even then it may have been printed, unless
    /// `number` is 0.
    VEV_STATUS End(uint32_t& number);

private:
    VEV_STATUS Create(VEV_PRINT_JOB_INFO settings);
    VEV_STATUS Send(std::span<const uint8_t> data);

    Queue& m_queue;
    VEV_PRINT_JOB m_job{};
    bool m_isOpen = false;
    bool m_isOlder = false;
    VEV_STATUS m_failure = VEV_OK;
};

} // namespace spooler

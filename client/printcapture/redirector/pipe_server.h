// The named pipe to which a captured port leads.
#pragma once

#include "client/printcapture/redirector/job.h"

#include <vector>

namespace capture {

/// Copies what its clients write into the port's job, one client at a time.
class PipeServer {
public:
    PipeServer(uint32_t port, Job& job);
    /// A client that is still connected gets a few seconds to finish the document, by going or by the port's time-out.
    /// If it goes on writing, the job is abandoned.
    ~PipeServer();

private:
    class Instance;

    void Serve(Instance& pipe);
    void Copy(Instance& pipe);
    bool IsStopping() const { return m_deadline != UINT64_MAX; }
    bool IsOverdue() const { return GetTickCount64() > m_deadline; }
    /// Whether a client that is silent while the server stops may still be in the middle of a document.
    bool AwaitsMore() const { return m_job.IsOpen() && !IsOverdue(); }

    const uint32_t m_port;
    Job& m_job;
    const base::KernelHandle m_stopping = base::MakeManualEvent();
    std::atomic<ULONGLONG> m_deadline = UINT64_MAX;
    base::CriticalSection m_turn;
    std::vector<base::KernelHandle> m_threads;
};

} // namespace capture

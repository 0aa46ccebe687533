// The queues that the process has opened, each with the one print session that all its handles share.
#pragma once

#include "orvex/print.h"
#include "platform/base/sync.h"

#include <string>
#include <vector>

namespace spooler {

/// Held for every call of the print API, and while a queue or a job in progress is looked at.
[[nodiscard]] std::unique_lock<base::CriticalSection> LockPrintApi();

/// Lives as long as the process.
struct Queue {
    const std::string name;
    VEV_PRINT_SESS session{};
    bool isOpen = false;
    /// Its service knows only the older procedures.
    bool isOlder = false;
    /// Since the last sweep.
    bool isUsed = false;
    int handles = 0;
    int jobsInProgress = 0;

    struct Cancellation {
        VEV_PRINT_JOB job;
        /// The job was begun by the older procedures.
        bool isOlder;
    };
    /// Those that the service has not answered.
    std::vector<Cancellation> lostCancellations;

    /// Marks it as used, starts its session unless one of the present user is open, and repeats the lost cancellations.
    VEV_STATUS Use();
    void EndSession();
    /// Leaves nothing of a job that was not spooled to its end. VEV_PRINT_NO_SUCH_JOB when it is not being spooled.
    VEV_STATUS Cancel(const Cancellation& cancellation);
};

/// Adds a handle to the queue of a full name; null when there can be no session. `port` joins the port names.
Queue* AttachQueue(const std::string& fullName, const std::string& port);
/// The session ends with the last handle.
void ReleaseQueue(Queue& queue);

/// Every name under which a queue has been opened, the newest first.
std::vector<std::string> PortNames();

void EndAllSessions();
/// Ends those that have not been used since the last call, unless they have a job in progress.
void EndIdleSessions();

} // namespace spooler

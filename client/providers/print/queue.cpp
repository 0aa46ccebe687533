/*
 * Keeps one entry per name for as long as the process runs, and lets all handles of a queue share
 * its session. AttachQueue finds or adds an entry and opens its session through Use; ReleaseQueue
 * ends the session with the last handle, but the entry stays for PortNames and the next attach.
 * The list lock guards which entries exist, the print API lock what happens to their sessions.
 * Code that needs both takes the list lock first.
 */
#include "client/providers/print/queue.h"

#include "client/providers/print/edition.h"
#include "client/providers/print/service_calls.h"
#include "lib/wire/outcome.h"
#include "lib/wire/session_owner.h"
#include "platform/base/immortal.h"

#include <algorithm>
#include <list>

namespace spooler {
namespace {

base::Immortal<base::CriticalSection> g_printApi;

/// Taken before the other lock. The list also holds, without a session, the names that were not full ones.
base::Immortal<base::CriticalSection> g_listLock;
base::Immortal<std::list<Queue>> g_queues;

Queue* FindQueue(const std::string& name)
{
    const auto found = std::ranges::find(*g_queues, name, &Queue::name);
    return found == g_queues->end() ? nullptr : &*found;
}

VEV_STATUS Send(const Queue::Cancellation& cancellation, const Queue& queue)
{
    return cancellation.isOlder ? older::CancelSpooling(cancellation.job, queue) : VevCancelSpooling(&cancellation.job);
}

} // namespace

std::unique_lock<base::CriticalSection> LockPrintApi()
{
    return std::unique_lock(*g_printApi);
}

VEV_STATUS Queue::Use()
{
    isUsed = true;
    // Work must not go on in another user's session, so that one is ended and the next step starts
    // a new one.
    if (isOpen && !wire::OwnsSessionOf(session.nonce))
        EndSession();
    if (!isOpen) {
        if (const VEV_STATUS status = VevStartPrintSession(name.c_str(), &session))
            return status;
        isOpen = true;
    }
    // Any answer, even a refusal, settles a cancellation. An outage breaks off before the pop, so
    // that one and those before it wait for the next use, and Use still succeeds.
    for (; !lostCancellations.empty(); lostCancellations.pop_back()) {
        // The service may have moved.
        lostCancellations.back().job.port = session.port;
        if (wire::IsOutage(Send(lostCancellations.back(), *this)))
            break;
    }
    return VEV_OK;
}

void Queue::EndSession()
{
    if (std::exchange(isOpen, false))
        VevEndPrintSession(&session);
}

VEV_STATUS Queue::Cancel(const Cancellation& cancellation)
{
    const VEV_STATUS status = Send(cancellation, *this);
    if (wire::IsOutage(status))
        lostCancellations.push_back(cancellation);
    return status;
}

Queue* AttachQueue(const std::string& fullName, const std::string& port)
{
    const std::scoped_lock list(*g_listLock);
    const auto lock = LockPrintApi();
    // A new queue waits here until its session has started, and vanishes with this local if that
    // fails. Splicing moves the node itself, so `queue` stays valid.
    std::list<Queue> added;
    Queue* queue = FindQueue(fullName);
    if (!queue)
        queue = &added.emplace_front(fullName);

    const bool wasOpen = queue->isOpen;
    if (queue->Use() != VEV_OK)
        return nullptr;
    g_queues->splice(g_queues->begin(), added);
    if (!wasOpen)
        OnSessionStarted(fullName);
    // The full name is already listed by now, so a port of the same name adds no duplicate.
    if (!FindQueue(port))
        g_queues->emplace_front(port);
    ++queue->handles;
    return queue;
}

void ReleaseQueue(Queue& queue)
{
    const auto lock = LockPrintApi();
    if (--queue.handles == 0)
        queue.EndSession();
}

std::vector<std::string> PortNames()
{
    const std::scoped_lock list(*g_listLock);
    std::vector<std::string> names;
    for (const Queue& queue : *g_queues)
        names.push_back(queue.name);
    return names;
}

void EndAllSessions()
{
    const std::scoped_lock list(*g_listLock);
    const auto lock = LockPrintApi();
    for (Queue& queue : *g_queues)
        queue.EndSession();
    OnSessionsEnded();
}

void EndIdleSessions()
{
    const std::scoped_lock list(*g_listLock);
    const auto lock = LockPrintApi();
    for (Queue& queue : *g_queues) {
        // The flag is cleared even for a queue with a job in progress. A queue used just before
        // one sweep survives it and is ended by the next if it stays unused.
        if (!std::exchange(queue.isUsed, false) && queue.jobsInProgress == 0)
            queue.EndSession();
    }
}

} // namespace spooler

// The reads that are under way, each on a thread of its own.
//
// A worker sees no item. It works from copies, fills a list of its own, and posts a ticket to the main window. So an
// item may go at any time: its worker is merely told to stop, and its ticket is no longer honoured.
#pragma once

#include "console/plugin/dvda_client.h"
#include "platform/appfw/texts.h"

#include <list>
#include <stdexcept>

namespace console {

class CContainerItem;

// Posted to the main window with a ticket as lParam.
constexpr UINT WM_ENUM_CURRENT = WM_APP + 1; ///< the children had been read before
constexpr UINT WM_ENUM_ERROR = WM_APP + 2;
constexpr UINT WM_ENUM_DONE = WM_APP + 3;
constexpr UINT WM_PATTERN_DONE = WM_APP + 4; ///< directory assistance has found them, one type after the other

using Member = CDvdaClient::Match;

/// What a reader throws.
class ReadFailure : public std::runtime_error {
public:
    explicit ReadFailure(const appfw::Text& reason) : runtime_error(reason.str()) {}
};

/// What a worker shares with the main thread.
struct Reading {
    std::atomic<bool> stopped = false;
    std::vector<Member> members;
    std::string error;
};

/// Runs on the worker, and returns the message that reports its success.
using Reader = std::function<UINT(Reading&)>;

/// For the main thread only.
class Enumerations {
public:
    struct Outcome {
        CContainerItem& container;
        /// After a failure: those that were read before it.
        std::vector<Member> members;
        std::string error;
    };

    Enumerations() = default;
    Enumerations(const Enumerations&) = delete;
    Enumerations& operator=(const Enumerations&) = delete;
    /// Waits briefly for the workers.
    ~Enumerations();

    void ReportTo(HWND window) { m_window = window; }

    void Start(CContainerItem& container, Reader reader, int priority);
    /// Posts a result that needed no worker.
    void Announce(CContainerItem& container, UINT message);
    /// Nothing when the read was stopped, or its container is gone.
    std::optional<Outcome> Take(LPARAM ticket);

    bool IsBusy() const;
    bool IsReading(const CContainerItem& container) const;
    /// These three return at once.
    void Stop(const CContainerItem& container);
    void StopAll();
    /// Also drops what was announced.
    void Forget(const CContainerItem& container);

private:
    struct Run {
        LPARAM ticket;
        /// Null once nobody waits for the result.
        CContainerItem* container;
        std::shared_ptr<Reading> reading = std::make_shared<Reading>();
        appfw::WorkerThread worker;

        bool IsAtWork() const { return container && worker.Handle(); }
        void Abandon();
    };

    Run& Add(CContainerItem& container);

    HWND m_window = nullptr;
    LPARAM m_lastTicket = 0;
    std::list<Run> m_runs;
};

} // namespace console

// What is being printed on a port: one document, from its first byte until no more has come for the port's time-out.
#pragma once

#include "platform/base/sync.h"

#include <winspool.h>

#include <atomic>
#include <functional>
#include <span>
#include <string>

namespace capture {

/// Any thread may call.
class Job {
public:
    explicit Job(uint32_t port) : m_port(port) {}

    bool IsOpen() const { return m_isOpen; }
    /// An event that is set whenever a document begins.
    HANDLE Started() const { return m_started.Get(); }

    /// Notes the port's printer, which the back end forgets as soon as the port is given back. A document that is open
    /// for another one, with other settings or for a former user, ends.
    void NotePrinter();
    /// Prints what `take` gets from a client that is waiting with it. Begins a document when none is open, or when a
    /// program has ended the last one. Without a printer the data is dropped.
    void Write(const std::function<std::span<char>()>& take);

    void RestartCountDown();
    /// Once a second; ends the document when the count has run out.
    void CountDown();
    void End();
    /// For a document that has lost data: it will not be queued.
    void Abandon();

private:
    /// What the data of one document has in common.
    struct Destination {
        std::string printer;
        std::string user;
        std::string documentName;
        bool operator==(const Destination&) const = default;
    };

    void Begin();
    void OpenDocument();
    /// Of the last error, in the event log and to the user. `format` takes the printer and the error.
    void ReportFailure(const char* format) const;
    std::string DocumentName() const;

    const uint32_t m_port;
    const base::KernelHandle m_started = base::MakeAutoEvent();
    std::atomic<bool> m_isOpen = false;

    base::CriticalSection m_lock;
    Destination m_destination;
    /// Empty when the document could not be started.
    base::Handle<HANDLE, ClosePrinter> m_printer;
    DWORD m_number = 0;
};

} // namespace capture

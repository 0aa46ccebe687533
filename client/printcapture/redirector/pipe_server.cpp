#include "client/printcapture/redirector/pipe_server.h"

#include "orvex/print_backend.h"
#include "platform/base/strings.h"

#include <memory>
#include <optional>

namespace capture {
namespace {

constexpr int kInstances = 5;
constexpr DWORD kClientPatience = 2000;

/// A multiple of what one request to a print service carries, so that the requests go out full.
constexpr size_t kPieceSize = 48 * 1400;

/// While the port is being given back: the silence after which a client counts as finished, and the time that all of
/// them have. The back end waits ten seconds for its next signal.
constexpr DWORD kLastPause = 500;
constexpr DWORD kLastSeconds = 5000;

} // namespace

/// One instance of the pipe, whose waits end when the server stops.
class PipeServer::Instance {
public:
    Instance(uint32_t port, HANDLE stopping)
        : m_pipe(CreateNamedPipeA(base::Format(VEV_PSB_PIPE_FORMAT, port + 1).c_str(),
                                  PIPE_ACCESS_DUPLEX | FILE_FLAG_OVERLAPPED, PIPE_TYPE_BYTE | PIPE_WAIT,
                                  PIPE_UNLIMITED_INSTANCES, 0, 0, kClientPatience, nullptr)),
          m_stopping(stopping)
    {
    }

    explicit operator bool() const { return m_pipe && m_done; }

    bool Connect()
    {
        OVERLAPPED request{.hEvent = m_done.Get()};
        if (ConnectNamedPipe(m_pipe.Get(), &request))
            return true;
        // The client may have come, and even gone, already.
        if (GetLastError() == ERROR_PIPE_CONNECTED || GetLastError() == ERROR_NO_DATA)
            return true;
        return GetLastError() == ERROR_IO_PENDING && Finish(request, 0);
    }

    /// Nothing when the client has gone.
    std::optional<DWORD> Read(std::span<char> buffer)
    {
        OVERLAPPED request{.hEvent = m_done.Get()};
        if (!ReadFile(m_pipe.Get(), buffer.data(), buffer.size(), nullptr, &request) &&
            GetLastError() != ERROR_IO_PENDING)
            return std::nullopt;
        return Finish(request, kLastPause);
    }

    void Disconnect() { DisconnectNamedPipe(m_pipe.Get()); }

private:
    std::optional<DWORD> Finish(OVERLAPPED& request, DWORD patienceWhenStopping)
    {
        const HANDLE events[] = {m_done.Get(), m_stopping};
        if (WaitForMultipleObjects(std::size(events), events, FALSE, INFINITE) != WAIT_OBJECT_0 &&
            WaitForSingleObject(m_done.Get(), patienceWhenStopping) != WAIT_OBJECT_0)
            CancelIo(m_pipe.Get());
        DWORD count = 0;
        return GetOverlappedResult(m_pipe.Get(), &request, &count, TRUE) ? std::optional(count) : std::nullopt;
    }

    const base::FileHandle m_pipe;
    const base::KernelHandle m_done = base::MakeManualEvent();
    const HANDLE m_stopping;
};

PipeServer::PipeServer(uint32_t port, Job& job) : m_job(job)
{
    for (int i = 0; i < kInstances; ++i) {
        const auto pipe = std::make_shared<Instance>(port, m_stopping.Get());
        if (!*pipe)
            break;
        m_threads.push_back(base::StartThread([this, pipe] { Serve(*pipe); }));
    }
}

PipeServer::~PipeServer()
{
    m_deadline = GetTickCount64() + kLastSeconds;
    SetEvent(m_stopping.Get());
    for (const base::KernelHandle& thread : m_threads)
        WaitForSingleObject(thread.Get(), INFINITE);
}

void PipeServer::Serve(Instance& pipe)
{
    while (!IsOverdue() && pipe.Connect()) {
        // Reading nothing tells that the client is there, and leaves it waiting for its turn.
        char nothing;
        if (pipe.Read({&nothing, 0}))
            Copy(pipe);
        pipe.Disconnect();
    }
}

void PipeServer::Copy(Instance& pipe)
{
    const std::scoped_lock turn(m_turn);
    if (IsOverdue())
        return;
    m_job.NotePrinter();
    std::vector<char> buffer(kPieceSize);
    while (const auto count = pipe.Read(buffer)) {
        if (IsOverdue())
            return m_job.Abandon();
        if (*count > 0)
            m_job.Write(std::span(buffer).first(*count));
    }
}

} // namespace capture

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

/// While the port is being given back: the silence after which a client without a document counts as finished, and the
/// time that all of them have. The back end waits ten seconds for its next signal.
constexpr DWORD kLastPause = 500;
constexpr DWORD kLastSeconds = 8000;
constexpr int32_t kUsualTimeOut = 10;

} // namespace

/// One instance of the pipe, whose waits end when the server stops.
class PipeServer::Instance {
public:
    Instance(uint32_t port, const PipeServer& server)
        : m_pipe(CreateNamedPipeA(base::Format(VEV_PSB_PIPE_FORMAT, port + 1).c_str(),
                                  PIPE_ACCESS_DUPLEX | FILE_FLAG_OVERLAPPED, PIPE_TYPE_BYTE | PIPE_WAIT,
                                  PIPE_UNLIMITED_INSTANCES, 0, 0, kClientPatience, nullptr)),
          m_server(server)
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
        return GetLastError() == ERROR_IO_PENDING && Finish(request, IsDoneBeforeStop());
    }

    /// Reading nothing tells when the client has written something, and leaves it waiting. False when the client has
    /// gone, or has finished by the time that the server stops.
    bool AwaitData()
    {
        const auto isDone = [this] {
            if (IsDoneBeforeStop())
                return true;
            do {
                if (IsDoneWithin(kLastPause))
                    return true;
            } while (m_server.AwaitsMore());
            return false;
        };
        return Read({}, isDone).has_value();
    }

    /// What the client is waiting with.
    std::span<char> Take(std::span<char> buffer)
    {
        return buffer.first(Read(buffer, [this] { return IsDoneWithin(kLastPause); }).value_or(0));
    }

    void Disconnect() { DisconnectNamedPipe(m_pipe.Get()); }

private:
    bool IsDoneWithin(DWORD milliseconds) const
    {
        return WaitForSingleObject(m_done.Get(), milliseconds) == WAIT_OBJECT_0;
    }
    bool IsDoneBeforeStop() const
    {
        const HANDLE events[] = {m_done.Get(), m_server.m_stopping.Get()};
        return WaitForMultipleObjects(std::size(events), events, FALSE, INFINITE) == WAIT_OBJECT_0;
    }

    std::optional<DWORD> Read(std::span<char> buffer, const auto& isDone)
    {
        OVERLAPPED request{.hEvent = m_done.Get()};
        if (!ReadFile(m_pipe.Get(), buffer.data(), buffer.size(), nullptr, &request) &&
            GetLastError() != ERROR_IO_PENDING)
            return std::nullopt;
        return Finish(request, isDone());
    }

    /// Nothing for a request that failed or is given up.
    std::optional<DWORD> Finish(OVERLAPPED& request, bool isDone)
    {
        if (!isDone)
            CancelIo(m_pipe.Get());
        DWORD count = 0;
        return GetOverlappedResult(m_pipe.Get(), &request, &count, TRUE) ? std::optional(count) : std::nullopt;
    }

    const base::FileHandle m_pipe;
    const base::KernelHandle m_done = base::MakeManualEvent();
    const PipeServer& m_server;
};

PipeServer::PipeServer(uint32_t port, Job& job) : m_port(port), m_job(job)
{
    // All of them before any is served, so that a program which prints at once does not find the pipe busy.
    std::vector<std::shared_ptr<Instance>> pipes;
    for (int i = 0; i < kInstances; ++i) {
        const auto pipe = std::make_shared<Instance>(port, *this);
        if (!*pipe)
            break;
        pipes.push_back(pipe);
    }
    for (const auto& pipe : pipes)
        m_threads.push_back(base::StartThread([this, pipe] { Serve(*pipe); }));
}

PipeServer::~PipeServer()
{
    constexpr DWORD kSecond = 1000;
    m_deadline = GetTickCount64() + kLastSeconds;
    SetEvent(m_stopping.Get());
    for (const base::KernelHandle& thread : m_threads) {
        while (WaitForSingleObject(thread.Get(), kSecond) == WAIT_TIMEOUT)
            m_job.CountDown();
    }
}

void PipeServer::Serve(Instance& pipe)
{
    while (!IsOverdue() && pipe.Connect()) {
        if (pipe.AwaitData())
            Copy(pipe);
        pipe.Disconnect();
    }
}

void PipeServer::Copy(Instance& pipe)
{
    const std::scoped_lock turn(m_turn);
    m_job.NotePrinter();
    std::vector<char> buffer(kPieceSize);
    bool isGoingOn = false;
    do {
        if (IsOverdue())
            return m_job.Abandon();
        isGoingOn = IsStopping();
        m_job.Write([&] { return pipe.Take(buffer); });
    } while (pipe.AwaitData());
    // A client that was silent all the while has finished, unless the port's time-out allows for longer pauses.
    if (IsOverdue() && (isGoingOn || PsbGetTimeout(m_port) > kUsualTimeOut))
        m_job.Abandon();
}

} // namespace capture

/*
 * Moves port messages over named pipes, one structure of fixed size to a message. The server
 * offers an end and awaits a client, the client dials the same name, and both then read and write.
 * These operations are overlapped and run through Complete, which also watches the hang-up event,
 * so that another thread can end a wait.
 */
#include "lab/devices/port_pipe.h"

#include "platform/base/sync.h"

namespace lab {
namespace {

constexpr DWORD kBufferSize = 0x10000;
constexpr DWORD kWriteTimeout = 5000;

std::string PipeName(const std::string& portName)
{
    return "\\\\.\\pipe\\OrvexLabPort" + portName;
}

std::shared_ptr<PortPipe> Share(base::FileHandle pipe)
{
    return pipe ? std::make_shared<PortPipe>(std::move(pipe)) : nullptr;
}

} // namespace

std::shared_ptr<PortPipe> PortPipe::Offer(const std::string& portName)
{
    return Share(
        base::FileHandle(CreateNamedPipeA(PipeName(portName).c_str(), PIPE_ACCESS_DUPLEX | FILE_FLAG_OVERLAPPED,
                                          PIPE_TYPE_MESSAGE | PIPE_READMODE_MESSAGE, PIPE_UNLIMITED_INSTANCES,
                                          kBufferSize, kBufferSize, 0, base::OpenToEveryone())));
}

std::shared_ptr<PortPipe> PortPipe::Dial(const std::string& portName)
{
    // A busy pipe may be one that is going away, so a wait for it cannot be left to run out.
    constexpr DWORD kBusyWait = 20;
    const std::string name = PipeName(portName);
    // Only a busy pipe is tried again; another error, such as a name that does not exist, ends the
    // loop with null.
    for (;; WaitNamedPipeA(name.c_str(), kBusyWait)) {
        base::FileHandle pipe(CreateFileA(name.c_str(), GENERIC_READ | GENERIC_WRITE, 0, nullptr, OPEN_EXISTING,
                                          FILE_FLAG_OVERLAPPED, nullptr));
        if (pipe || GetLastError() != ERROR_PIPE_BUSY)
            return Share(std::move(pipe));
    }
}

PortPipe::PortPipe(base::FileHandle pipe) : m_pipe(std::move(pipe)), m_hungUp(base::MakeManualEvent()) {}

template <typename Start>
bool PortPipe::Complete(DWORD timeout, const Start& start)
{
    // Each operation has an event of its own, so a read and a write that overlap do not wake each
    // other.
    const base::KernelHandle done = base::MakeManualEvent();
    OVERLAPPED operation{.hEvent = done.Get()};
    // A client that connected before ConnectNamedPipe was called is reported as an error, yet the
    // pipe is ready.
    if (start(&operation) || GetLastError() == ERROR_PIPE_CONNECTED)
        return true;
    if (GetLastError() != ERROR_IO_PENDING)
        return false;

    const HANDLE events[] = {done.Get(), m_hungUp.Get()};
    // The finished operation stands first, so it wins when both events are set. A hang-up or a
    // time-out cancels what is pending.
    if (WaitForMultipleObjects(std::size(events), events, FALSE, timeout) != WAIT_OBJECT_0)
        CancelIoEx(m_pipe.Get(), &operation);
    DWORD transferred = 0;
    // Waits even after a cancel, because the system may use the operation and the buffer until it
    // is done. An operation that finished before the cancel took hold still counts as a success.
    return GetOverlappedResult(m_pipe.Get(), &operation, &transferred, TRUE);
}

bool PortPipe::AwaitClient()
{
    // A client that has come and gone already shows at the first read.
    return Complete(INFINITE, [&](OVERLAPPED* operation) {
        return ConnectNamedPipe(m_pipe.Get(), operation) || GetLastError() == ERROR_NO_DATA;
    });
}

// Every message travels whole, whatever its length says.
bool PortPipe::Read(base::PortMessage& message)
{
    return Complete(INFINITE, [&](OVERLAPPED* operation) {
        return ReadFile(m_pipe.Get(), &message, sizeof message, nullptr, operation);
    });
}

bool PortPipe::Write(const base::PortMessage& message)
{
    // The time-out of 5 seconds bounds the wait for a reader that has let the pipe fill up.
    return Complete(kWriteTimeout, [&](OVERLAPPED* operation) {
        return WriteFile(m_pipe.Get(), &message, sizeof message, nullptr, operation);
    });
}

void PortPipe::HangUp()
{
    // The event is never reset, so waits that begin later end as well.
    SetEvent(m_hungUp.Get());
}

} // namespace lab

#include "client/printcapture/redirector/port.h"

#include "client/printcapture/redirector/pipe_server.h"
#include "orvex/client_common.h"
#include "orvex/print_backend.h"
#include "platform/base/profile_file.h"
#include "platform/base/strings.h"

#include <optional>

namespace capture {
namespace {

class Port {
public:
    Port(uint32_t number, HANDLE signalled) : m_number(number), m_signalled(signalled), m_job(number) {}

    void Run()
    {
        PsbSetState(m_number, VEV_PSB_STATE_BUSY, TRUE);
        TakeOver();
        PsbSetState(m_number, VEV_PSB_STATE_SERVING, TRUE);
        for (bool goesOn = true; goesOn;) {
            // The back end stores no signal for a busy port, so a job is counted down while it is not.
            PsbSetState(m_number, VEV_PSB_STATE_BUSY, FALSE);
            AwaitSignal();
            PsbSetState(m_number, VEV_PSB_STATE_BUSY, TRUE);
            goesOn = Obey(PsbGetSignal(m_number));
        }
        PsbSetState(m_number, VEV_PSB_STATE_SERVING, FALSE);
        PsbSetState(m_number, VEV_PSB_STATE_BUSY, FALSE);
    }

private:
    /// An instance that was killed, as at a Windows logoff, may have left the port captured. Capturing it again then
    /// sends no signal.
    void TakeOver()
    {
        PsbGetSignal(m_number);
        PsbSetState(m_number, VEV_PSB_STATE_JOB_OPEN, FALSE);
        if (PsbGetQueue(m_number, nullptr))
            Obey(VEV_PSB_SIGNAL_START);
    }

    void AwaitSignal()
    {
        constexpr DWORD kSecond = 1000;
        const HANDLE events[] = {m_signalled, m_job.Started()};
        DWORD woken;
        do {
            woken = WaitForMultipleObjects(std::size(events), events, FALSE, m_job.IsOpen() ? kSecond : INFINITE);
            if (woken == WAIT_TIMEOUT)
                m_job.CountDown();
        } while (woken != WAIT_OBJECT_0);
    }

    /// False when the thread is to end.
    bool Obey(uint32_t signal)
    {
        if (signal == VEV_PSB_SIGNAL_START && !m_pipes) {
            Log("Beginning redirection of LPT%d:.");
            m_pipes.emplace(m_number, m_job);
        } else if (signal == VEV_PSB_SIGNAL_JOB) {
            m_job.RestartCountDown();
        } else if (signal == VEV_PSB_SIGNAL_STOP || signal == VEV_PSB_SIGNAL_EXIT) {
            Log("Stopping redirection of LPT%d:.");
            m_pipes.reset();
            m_job.End();
        }
        if (signal == VEV_PSB_SIGNAL_EXIT)
            Log("Exiting daemon thread for LPT%d:.");
        return signal != VEV_PSB_SIGNAL_EXIT;
    }

    void Log(const char* format) const
    {
        if (base::ProfileFile("ORVEX.INI").Number("EventLog", "Status", 0))
            OrvexLogInformation(VEV_EVENT_STATUS, base::Format(format, m_number + 1).c_str());
    }

    const uint32_t m_number;
    const HANDLE m_signalled;
    Job m_job;
    std::optional<PipeServer> m_pipes;
};

} // namespace

void ServePort(uint32_t port)
{
    const std::string name = base::Format(VEV_PSB_EVENT_FORMAT, port + 1);
    const base::KernelHandle signalled(CreateEventA(base::OpenToEveryone(), FALSE, FALSE, name.c_str()));
    // An instance that was killed has left its mark, but its event has gone with it.
    const bool isTaken = GetLastError() == ERROR_ALREADY_EXISTS && PsbGetState(port, VEV_PSB_STATE_SERVING);
    if (signalled && !isTaken)
        Port(port, signalled.Get()).Run();
}

} // namespace capture

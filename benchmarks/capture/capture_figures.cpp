#include "benchmarks/support/figures.h"

#include "orvex/mappings.h"
#include "orvex/print.h"
#include "orvex/print_backend.h"
#include "platform/base/process.h"

void bench::Measure(const lab::Lab&)
{
    constexpr char kQueue[] = "Laser@Sales@Acme";
    constexpr size_t kSize = 1024 * 1024;
    constexpr int kRounds = 15;
    const std::vector<char> data(kSize, 'x');

    VEV_PRINT_SESS session;
    VEV_PRINT_JOB_INFO info{.copies = 1};
    VEV_PRINT_JOB job{};
    Check(VevStartPrintSession(kQueue, &session), "starting the session");
    Check(VevCreatePrintJob(&session, &info, &job), "creating the job");
    const auto spool = [&] { Check(VevSpoolData(&job, data.data(), data.size()), "spooling"); };

    // With no time-out, all rounds go into one document, as they do for the baseline.
    uint32_t never = 0;
    PsbPsFunction(0, VEV_PSB_SET_TIMEOUT, &never);
    const base::KernelHandle redirector = base::StartProcess("POPPRINT /START");
    Check(VevSetPrinterMapping("LPT1", kQueue), "capturing the port");
    for (int tries = 0; tries < 1000 && !WaitNamedPipeA("\\\\.\\pipe\\VEV_LPT1", NMPWAIT_USE_DEFAULT_WAIT); ++tries)
        Sleep(10);

    uint32_t sent = 0;
    const auto capture = [&] {
        base::FileHandle port(CreateFileA("LPT1", GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr));
        DWORD written = 0;
        Check(!WriteFile(port.Get(), data.data(), data.size(), &written, nullptr), "writing to the port");
        port.Reset();
        // Until the service has the last byte.
        for (sent += written, info.size = 0; info.size < sent; Sleep(1))
            Check(VevGetPrintJobInfo(&session, VEV_PRINT_LAST_JOB + job.number + 1, &info), "watching the job");
    };
    Report("capture_vs_spool", Ratio(capture, spool, kRounds));
}

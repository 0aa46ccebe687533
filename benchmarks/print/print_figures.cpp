#include "benchmarks/support/figures.h"

#include "orvex/print.h"

void bench::Measure(const lab::Lab&)
{
    constexpr size_t kJobSize = 1024 * 1024;
    constexpr size_t kPieceSize = 1400;
    constexpr int kRounds = 15;

    VEV_PRINT_SESS session;
    Check(VevStartPrintSession("Laser@Sales@Acme", &session), "starting the session");
    const std::vector<char> data(kJobSize, 'x');
    const auto print = [&] {
        VEV_PRINT_JOB_INFO info{.copies = 1};
        VEV_PRINT_JOB job{};
        Check(VevCreatePrintJob(&session, &info, &job), "creating the job");
        Check(VevSpoolData(&job, data.data(), data.size()), "spooling");
        Check(VevEndSpooling(&job, nullptr), "ending the job");
    };

    BareDatagrams bare;
    const auto bareTrips = [&] {
        for (size_t sent = 0; sent < kJobSize; sent += kPieceSize)
            bare.RoundTrip(kPieceSize);
    };
    Report("spool_vs_bare_datagram", Ratio(print, bareTrips, kRounds));
}

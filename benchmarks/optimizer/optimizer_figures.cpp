#include "benchmarks/support/figures.h"

#include "console/optimizer/dv_opt.h"
#include "console/optimizer/resource.h"
#include "platform/base/sync.h"

namespace {

constexpr DWORD kPollInterval = 10;

/// From the start of an audit of Sales until its report is offered.
double AuditSeconds(uint32_t expectedUsers)
{
    base::KernelHandle run;
    HWND dialog = nullptr;
    const double seconds = bench::Seconds([&] {
        run = base::StartThread([] {
            ClDvOpt optimizer;
            optimizer.setPattern("Sales@Acme");
            optimizer.setAuditDefaults();
            optimizer.Go();
        });
        while (!IsWindowEnabled(GetDlgItem(dialog, IDC_REPORT))) {
            bench::Check(WaitForSingleObject(run.Get(), kPollInterval) != WAIT_TIMEOUT, "auditing");
            dialog = FindWindowA(nullptr, "Processing *@Sales@Acme");
        }
    });
    const bool complete = GetDlgItemInt(dialog, IDC_USERS, nullptr, FALSE) >= expectedUsers;
    PostMessageA(dialog, WM_COMMAND, IDCANCEL, 0);
    WaitForSingleObject(run.Get(), INFINITE);
    bench::Check(!complete, "counting the users");
    return seconds;
}

/// The mean of several audits of a group that holds so many more users.
double SecondsPerUser(const lab::Lab& lab, uint32_t users, int audits)
{
    lab.Reset();
    lab.LogIn();
    lab.Command("directory.add-users", "Sales@Acme", users);
    double seconds = 0;
    for (int i = 0; i < audits; ++i)
        seconds += AuditSeconds(users);
    return seconds / audits / users;
}

} // namespace

void bench::Measure(const lab::Lab& lab)
{
    // The small audits surround the large one, so that a change in the machine's load falls on both sides.
    const double before = SecondsPerUser(lab, 1'000, 3);
    const double large = SecondsPerUser(lab, 10'000, 1);
    const double after = SecondsPerUser(lab, 1'000, 3);
    Report("audit_10k_vs_1k", large / ((before + after) / 2));
}

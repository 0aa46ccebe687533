#include "benchmarks/support/figures.h"

#include "automation/client/container_driver.h"
#include "orvex/directory.h"

namespace {

constexpr int kFew = 1'000;
constexpr int kMany = 10'000;

void AddGroup(const lab::Lab& lab, const char* name, int users)
{
    dirvale::CDirvaleContainerDriver group;
    group.SetContainerName(name);
    group.SetServerName("S1");
    group.New();
    group.CommitChanges();
    bench::Check(group.ObjectErrorCode(), "creating a group");
    lab.Command("directory.add-users", name, users);
}

void Walk(const char* name, int users)
{
    dirvale::CDirvaleContainerDriver group;
    group.SetContainerName(name);
    group.SetReadMemberType(dirvale::kUser);
    while (group.ReadNextMember())
        --users;
    bench::Check(users != 0 || group.ObjectErrorCode() != VEV_DV_NO_MORE, "the listing");
}

} // namespace

void bench::Measure(const lab::Lab& lab)
{
    const appfw::OleApartment apartment;
    AddGroup(lab, "Few@Acme", kFew);
    AddGroup(lab, "Many@Acme", kMany);
    const double ratio = Ratio([] { Walk("Many@Acme", kMany); }, [] { Walk("Few@Acme", kFew); }, 7);
    Report("container_walk_10k_vs_1k", ratio * kFew / kMany);

    const size_t handles = HandleCount();
    const int sessions = std::stoi(lab.Command("directory.sessions"));
    for (int round = 0; round < 2'000; ++round)
        dirvale::CDirvaleContainerDriver().SetContainerName("Acme");
    Report("automation_handle_growth", static_cast<double>(HandleCount()) - handles);
    Report("automation_session_growth", std::stoi(lab.Command("directory.sessions")) - sessions);
}

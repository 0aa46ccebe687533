#include "tests/support/change_sweep.h"

#include "orvex/directory.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace test {
namespace {

constexpr std::pair<const char*, void (*)(const lab::Lab&, lab::Target, lab::Occasion)> kFaults[] = {
    {"refused", [](const lab::Lab& lab, lab::Target target,
                   lab::Occasion when) { lab.FailNext(target, VEV_DV_ACCESS_DENIED, when); }},
    {"unanswered", [](const lab::Lab& lab, lab::Target target, lab::Occasion when) { lab.DelayNext(target, when); }},
    {"lost", [](const lab::Lab& lab, lab::Target target, lab::Occasion when) { lab.IgnoreNext(target, when); }},
    {"without a session",
     [](const lab::Lab& lab, lab::Target target, lab::Occasion when) { lab.DropSessionOnNext(target, when); }},
};

class Sweeper {
public:
    Sweeper(const std::function<std::string()>& contents, const ChangeRow& row) : m_contents(contents), m_row(row) {}

    void Run()
    {
        Start();
        const std::string before = m_contents();
        m_lab.ClearRequests();
        ASSERT_EQ(m_row.change(), VEV_OK) << "fails without a fault";
        const auto requests = m_lab.Requests();
        const std::string after = m_contents();
        ASSERT_NE(before, after) << "changes nothing";

        for (size_t i = 0; i < requests.size(); ++i) {
            const lab::Target target = requests[i].target;
            const auto earlier = std::count_if(requests.begin(), requests.begin() + i,
                                               [&](const lab::Request& request) { return request.target == target; });
            for (const auto& [fault, order] : kFaults) {
                SCOPED_TRACE(testing::Message()
                             << "request " << i + 1 << " of " << requests.size() << " (interface " << target.interfaceId
                             << ", procedure " << target.procedure << ") " << fault);
                Start();
                order(m_lab, target, {.skip = static_cast<uint32_t>(earlier)});
                const VEV_STATUS status = m_row.change();
                m_lab.ClearFaults();
                EXPECT_EQ(m_contents(), status ? before : after) << "after status " << status;
                if (status) {
                    EXPECT_EQ(m_row.change(), VEV_OK) << "again, after status " << status;
                    EXPECT_EQ(m_contents(), after) << "again, after status " << status;
                }
            }
        }
    }

private:
    void Start()
    {
        m_lab.Reset();
        m_lab.LogIn();
        if (m_row.prepare)
            m_row.prepare();
    }

    const lab::Lab m_lab{};
    const std::function<std::string()>& m_contents;
    const ChangeRow& m_row;
};

} // namespace

void SweepChanges(const std::function<std::string()>& contents, const std::vector<ChangeRow>& rows)
{
    for (const ChangeRow& row : rows) {
        SCOPED_TRACE(row.name);
        Sweeper(contents, row).Run();
    }
}

} // namespace test

/*
 * Tests changes under faults. A first run without a fault records the requests of a change and the
 * contents before and after it; then the change is repeated from a fresh start for each pair of
 * request and fault, and its status is compared with the contents it left.
 */
#include "tests/support/change_sweep.h"

#include "lib/wire/outcome.h"
#include "orvex/directory.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace test {
namespace {

struct Fault {
    const char* name;
    /// `when` tells the request at `index` from the earlier calls to the same procedure.
    void (*order)(const lab::Lab& lab, lab::Target target, lab::Occasion when, uint32_t index);
    /// Whether it goes on, so that nothing can be put back either.
    bool lasts = false;
};

void EndService(const lab::Lab& lab, uint32_t index)
{
    // This `skip` counts calls to all procedures together, unlike the one in `when`, so it takes
    // the request's index in the whole run.
    lab.FailNext(lab::kEveryProcedure, VEV_DV_UNAVAILABLE, {.skip = index, .times = UINT32_MAX});
}

constexpr Fault kFaults[] = {
    {"refused", [](const lab::Lab& lab, lab::Target target, lab::Occasion when,
                   uint32_t) { lab.FailNext(target, VEV_DV_ACCESS_DENIED, when); }},
    {"unanswered",
     [](const lab::Lab& lab, lab::Target target, lab::Occasion when, uint32_t) { lab.DelayNext(target, when); }},
    {"lost",
     [](const lab::Lab& lab, lab::Target target, lab::Occasion when, uint32_t) { lab.IgnoreNext(target, when); }},
    {"without a session", [](const lab::Lab& lab, lab::Target target, lab::Occasion when,
                             uint32_t) { lab.DropSessionOnNext(target, when); }},
    {"in an outage", [](const lab::Lab& lab, lab::Target, lab::Occasion, uint32_t index) { EndService(lab, index); },
     true},
    {"unanswered before an outage",
     [](const lab::Lab& lab, lab::Target target, lab::Occasion when, uint32_t index) {
         lab.DelayNext(target, when);
         EndService(lab, index);
     },
     true},
};

class Sweeper {
public:
    // Keeps references only, so both arguments must outlive the sweeper.
    Sweeper(const std::function<std::string()>& contents, const ChangeRow& row) : m_contents(contents), m_row(row) {}

    void Run()
    {
        Start();
        const std::string before = m_contents();
        // Again, since reading may have opened a session.
        Start();
        m_lab.ClearRequests();
        ASSERT_EQ(m_row.change(), VEV_OK) << "fails without a fault";
        const auto requests = m_lab.Requests();
        const std::string after = m_contents();
        // If both states looked alike, the comparisons below could not tell a change made from one
        // not made.
        ASSERT_NE(before, after) << "changes nothing";

        for (size_t i = 0; i < requests.size(); ++i) {
            const lab::Target target = requests[i].target;
            // For requests A, B, A the last has one earlier call to its procedure, so skipping one
            // places the fault on the second A.
            const auto earlier = std::count_if(requests.begin(), requests.begin() + i,
                                               [&](const lab::Request& request) { return request.target == target; });
            for (const Fault& fault : kFaults) {
                SCOPED_TRACE(testing::Message()
                             << "request " << i + 1 << " of " << requests.size() << " (interface " << target.interfaceId
                             << ", procedure " << target.procedure << ") " << fault.name);
                Start();
                fault.order(m_lab, target, {.skip = static_cast<uint32_t>(earlier)}, i);
                const VEV_STATUS status = m_row.change();
                // Reading the contents and repeating the change need a lab that works again.
                m_lab.ClearFaults();
                const std::string left = m_contents();
                // Success, or a fault that has passed, leaves no excuse for a state in between.
                if (!status || !fault.lasts) {
                    EXPECT_EQ(left, status ? before : after) << "after status " << status;
                } else if (wire::MayBeDone(status) && left == after) {
                    // The change was made in full and the status allowed for that, so there is
                    // nothing to repeat.
                    continue;
                } else if (m_row.clearUp) {
                    // Runs even if the outage left nothing behind, so it must bear finding nothing
                    // to clear.
                    m_row.clearUp();
                }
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
        // The order matters: the reset comes first, and `prepare` relies on the login.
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

#include "tests/support/sweep.h"

#include "orvex/rpc.h"

#include <gtest/gtest.h>

#include <set>

namespace test {
namespace {

constexpr uint32_t kSeeds = 12;

void SweepOne(const SweepRow& row)
{
    const lab::Lab lab;
    const auto run = [&](const auto& orderFault) {
        lab.Reset();
        lab.LogIn();
        orderFault();
        return row.call();
    };

    ASSERT_EQ(run([] {}), VEV_OK) << "fails on a sound reply";
    const auto requests = lab.Requests(row.target);
    ASSERT_FALSE(requests.empty()) << "never calls its procedure";
    size_t length = 0;
    for (const lab::Request& request : requests)
        length = std::max(length, request.replyLength);

    for (const size_t kept : std::set<size_t>{1, 3, VEV_RPC_REPLY_HEADER_SIZE, length / 2, length - 1}) {
        if (kept < length) {
            EXPECT_NE(run([&] { lab.CutNext(row.target, kept, lab::kAlways); }), VEV_OK)
                << "succeeds on " << kept << " of " << length << " bytes";
        }
    }
    for (uint32_t seed = 1; seed <= kSeeds && length > VEV_RPC_REPLY_HEADER_SIZE; ++seed)
        run([&] { lab.GarbleNext(row.target, seed, {.skip = seed % requests.size()}); });
}

} // namespace

void Sweep(const std::vector<SweepRow>& rows)
{
    for (const SweepRow& row : rows) {
        SCOPED_TRACE(row.name);
        SweepOne(row);
    }
}

} // namespace test

/*
 * Runs the peer program as a server process and checks how it answers concurrent calls, finds and
 * timeout settings; the last test exercises call statistics inside the test process itself. Each
 * Daemon test starts its own process, waits until a find returns its port, and sends its calls
 * there. These tests run once for each tasking mode.
 */
#include "lib/wire/rpc.h"
#include "orvex/orvex.h"
#include "platform/base/process.h"
#include "platform/base/sync.h"
#include "tests/api/core/peer/peer.h"
#include "tests/support/lab_test.h"
#include "tests/support/wait.h"

namespace {

constexpr rpc::Interface kNewest{peer::kInterface, 2};

VEV_STATUS Find(VEV_PORT& port, uint32_t lowest, uint32_t highest, const lab::Bytes& second = {},
                const lab::Bytes& third = {})
{
    return VevFindSvc(peer::kDaemonPort, &port, 0, 0, lowest, highest, 0, nullptr, second.size(), second.data(),
                      third.size(), third.data(), 0, nullptr);
}

/// The parameter is the tasking mode.
class Daemon : public test::LabTest, public testing::WithParamInterface<int> {
protected:
    void SetUp() override
    {
        // The new process needs time before it answers. The find that succeeds also fills `port`,
        // which is not set before.
        ASSERT_TRUE(test::Eventually([&] { return Find(port, 80000, 80000) == VEV_OK; }));
    }
    ~Daemon() override
    {
        // Termination is not immediate, so the wait keeps the old process from answering the next
        // test's finds.
        TerminateProcess(daemon.Get(), 0);
        base::WaitForExit(daemon.Get());
    }

    const base::KernelHandle daemon = base::StartProcess("api_peer daemon " + std::to_string(GetParam()));
    VEV_PORT port;
};

TEST_P(Daemon, GivesEachOfManyCallersItsOwnAnswer)
{
    std::vector<base::KernelHandle> callers;
    for (uint32_t caller = 0; caller < 12; ++caller) {
        callers.push_back(base::StartThread([this, caller] {
            for (uint32_t round = 0; round < 20; ++round) {
                // All 240 texts differ, so an answer given to the wrong caller is noticed. The
                // longest has 19 characters and fits into 32 bytes.
                const std::string text = base::Format("caller %u, round %u", caller, round);
                char answer[32];
                ASSERT_EQ(
                    rpc::Call(port, {kNewest, peer::kEcho, 300_ticks}, rpc::In(wire::Text(text, 32)), rpc::Out(answer)),
                    VEV_OK);
                ASSERT_EQ(answer, text);
            }
        }));
    }
    for (const auto& caller : callers)
        WaitForSingleObject(caller.Get(), INFINITE);
}

TEST_P(Daemon, TakesLargeMessagesRejectsAndDropsWhatItDoesNotServe)
{
    // Goes out as zeros and is overwritten by the reply, so an 'x' in each place shows that all of
    // it arrived.
    std::array<uint8_t, peer::kLargeReplySize> large{};
    EXPECT_EQ(rpc::Call(port, {kNewest, peer::kLargeReply, 300_ticks}, rpc::In(large), rpc::Out(large)), VEV_OK);
    EXPECT_THAT(large, testing::Each('x'));

    // More than it has receive slots, so each must have been freed.
    for (int i = 0; i < 12; ++i)
        rpc::Call(port, {{peer::kInterface, 3}, peer::kEcho, rpc::kNoReply}, rpc::In());
    EXPECT_EQ(rpc::Call(port, {kNewest, 99, 300_ticks}, rpc::In()), VEV_NO_SUCH_PROCEDURE);

    EXPECT_EQ(Find(port, 0, 99999, test::FromHex("0507 0001"), test::FromHex("0000")), VEV_OK);
    lab.SetTick(5);
    // SetUp() finds the daemon at exactly 80000, so a range from 80001 misses it.
    EXPECT_EQ(Find(port, 80001, 99999), VEV_TIMED_OUT);
    EXPECT_EQ(Find(port, 0, 99999, test::FromHex("0001"), test::FromHex("0900")), VEV_TIMED_OUT);
}

TEST_P(Daemon, ReportsAndTakesTimeoutsInSeconds)
{
    uint16_t seconds[3];
    const auto read = [&] { return VevGetNetrpcTimeOutValues(&port, &seconds[0], &seconds[1], &seconds[2]); };
    ASSERT_EQ(read(), VEV_OK);
    EXPECT_THAT(seconds, testing::ElementsAre(5, 15, 300));
    // Zero is refused as the first value but accepted as the second.
    EXPECT_EQ(VevSetNetrpcTimeOutValues(&port, 0, 1, 1), VEV_BAD_ARGUMENT);
    ASSERT_EQ(VevSetNetrpcTimeOutValues(&port, 10, 0, 60) | read(), VEV_OK);
    EXPECT_THAT(seconds, testing::ElementsAre(10, 0, 60));
}

INSTANTIATE_TEST_SUITE_P(Modes, Daemon, testing::Values(VEV_TASKING_COOPERATIVE, 2));

TEST(Statistics, CountOnlyWhenEnabledAndAreListedInPages)
{
    std::vector<VEV_PROC_NAME> procedures;
    // The numbers run from 0 to 624 in steps of 16, which makes 512 the 33rd.
    for (uint16_t number = 0; number < 40; ++number)
        procedures.push_back({static_cast<uint16_t>(number * 16), "procedure"});
    VevInitNetrpcStats(procedures.size(), procedures.data());
    VEV_TIME_T start;
    EXPECT_EQ(VevStartNetrpcStatsRecord(512, 0, 0, &start), 0);

    VEV_RPC_CONTROL control{VEV_CONTROL_STATISTICS};
    control.settings = {VEV_STATISTICS_CONFIGURE, 1, 5};
    s_NetrpcStats(0, &control, &control);
    // 513 is not in the table. It must not be added to its neighbour 512, whose count stays at 1.
    for (const uint16_t procedure : {512, 513}) {
        ASSERT_EQ(VevStartNetrpcStatsRecord(procedure, 0, 0, &start), 1);
        // Moving the start back by 7 takes the call past the 5 configured above, so it counts as
        // slow.
        VevEndNetrpcStatsRecord(procedure, 0, 0, start - 7);
    }

    control = {VEV_CONTROL_LIST};
    // `control` is both request and reply, so the index returned here tells the next call where to
    // go on: 40 - 32 = 8 entries, beginning with 512.
    s_NetrpcStats(0, &control, &control);
    EXPECT_EQ(control.list.count, 32);
    EXPECT_EQ(control.list.index, 512);
    s_NetrpcStats(0, &control, &control);
    EXPECT_EQ(control.list.count, 8);
    const VEV_PROC_COUNTERS counters = control.list.entries[0].counters;
    EXPECT_EQ(std::tuple(counters.calls, counters.inProgress, counters.slowCalls), std::tuple(1u, 0u, 1u));
}

} // namespace

// The sweep of cut and garbled replies. Each library has a table of rows in its own tests:
//
//     TEST(Clock, SurvivesDamagedReplies)
//     {
//         test::Sweep({
//             {"VevGetTime", {kClock, 1}, [] { return VevGetTime(test::Fenced<VEV_TIME>()); }},
//         });
//     }
#pragma once

#include "lab/control/lab.h"
#include "tests/support/fenced.h"

#include <functional>

namespace test {

struct SweepRow {
    const char* name;
    /// The procedure whose replies are damaged.
    lab::Target target;
    /// Succeeds on the sample network with the administrator logged in. Its buffers should be Fenced.
    std::function<VEV_STATUS()> call;
};

/// Makes each call many times, each after a reset of the lab. With its replies cut short it must fail; with them
/// garbled, from fixed seeds, it must return.
void Sweep(const std::vector<SweepRow>& rows);

} // namespace test

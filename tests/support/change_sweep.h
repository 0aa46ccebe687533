// The sweep of refusals and losses. Each library that changes something has a table of its changes in its own tests:
//
//     TEST(Changes, TellTheTruth)
//     {
//         test::SweepChanges(contents, {
//             {"delete a list", [] { return VevDeleteDvList("L@G@N"); }},
//         });
//     }
#pragma once

#include "lab/control/lab.h"

#include <functional>

namespace test {

struct ChangeRow {
    const char* name;
    /// Succeeds on the sample network with the administrator logged in, once `prepare` has run.
    std::function<VEV_STATUS()> change;
    std::function<void()> prepare;
    /// What a caller does about a creation that an outage left half done.
    std::function<void()> clearUp;
};

/// Makes each change again and again, each time after a reset of the lab. Each of its requests in turn is refused, or
/// its answer, itself or its session is lost, or an outage begins. The status must tell the truth about `contents`, the
/// state that the changes alter: it is as after the whole change, or else as before. Only an outage may leave more,
/// when the status says that the change may have been made. A change that failed must succeed when it is made again.
void SweepChanges(const std::function<std::string()>& contents, const std::vector<ChangeRow>& rows);

} // namespace test

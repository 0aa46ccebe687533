// What logout tells its starter, besides programs::kNoResources.
#pragma once

namespace logout {

enum ExitCode {
    kDone = 0,
    kNobodyLoggedIn = 1,
    kFilesOpen = 2,
    kNoStatusWindow = 3,
    kFailed = 5,
    kDeclined = 6,
};

} // namespace logout

// What login tells its starter, besides programs::kNoResources.
#pragma once

namespace login {

enum ExitCode {
    /// Cancelled, refused on the network files drive, handed over to the update, or only the profile was to be run.
    kNoLogin = 0,
    /// A user is logged in, or has given up after a refusal.
    kSettled = 1,
    kNoDialog = 3,
};

} // namespace login

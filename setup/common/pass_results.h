#pragma once

namespace setup {

/// GUISETUP's exit codes, which tell setup what to run next.
enum PassResult {
    kBroken = -1,
    kStop = 0,
    kRunPass2 = 1,
    kRunPass3 = 2,
    /// Pass 4 by itself, after a failure.
    kRunCleanUp = 3,
};

} // namespace setup

// What steers one run of the optimizer.
#pragma once

#include "console/optimizer/dv_opt.h"

namespace optimizer {

// GENCFGSTRUCT::Mode
constexpr int32_t kPatternMode = 0;
constexpr int32_t kServerMode = 1;

enum class Purpose {
    Audit,
    Optimize,
};

struct Settings {
    GENCFGSTRUCT general;
    LISTCFGSTRUCT lists;
    NICKCFGSTRUCT nicknames;
    USERCFGSTRUCT users;
    SVCCFGSTRUCT services;
    /// The report's name in the temporary folder; empty for one that is made up.
    std::string reportFile;

    /// Sets everything but the target, and then lets the installation's settings override it.
    void UseDefaults(Purpose purpose);
};

} // namespace optimizer

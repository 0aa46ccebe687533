// The groups that a run's target covers.
#pragma once

#include "console/optimizer/dv_opt.h"
#include "console/optimizer/session.h"

#include <vector>

namespace optimizer {

struct Groups {
    /// Who is logged in.
    Name user;
    /// Those that the user administers.
    std::vector<std::string> toProcess;
    std::vector<std::string> notProcessed;
    /// Which objects of each group are meant.
    std::string itemPattern;
    /// Why there may be more groups than these; empty when all were found.
    std::string failure;
};

Groups FindGroups(const GENCFGSTRUCT& target);

} // namespace optimizer

// The one procedure that both a job's handle and a session use.
#pragma once

#include "lib/print/print_service.h"

namespace print {

constexpr rpc::Procedure kCancelJob = ServiceProcedure(188);

enum class Cancel : uint16_t {
    OwnSpooling = 1,
    QueuedJob = 2,
    SpoolingJob = 3,
};

} // namespace print

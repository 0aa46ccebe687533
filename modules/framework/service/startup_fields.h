// The start-up arguments that each kind of service is created with.
#pragma once

#include "orvex/services.h"

#include <string>

namespace modules {

struct StartupChoices {
    int category = 0;
    std::string drive;
    uint32_t serverRevision = 0;
    /// Lines that end in line feeds.
    std::string configuration;
};

VEV_FIELD_LIST StartupFields(const StartupChoices& choices);

} // namespace modules

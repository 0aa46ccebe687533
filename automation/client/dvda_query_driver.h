// The connector that is reserved for directory-assistance queries.
#pragma once

#include "platform/appfw/automation/dispatch_driver.h"

namespace dirvale {

/// Always empty: nothing registers this name, and the reserved object, "DVDA.Query", has nothing to answer.
class CDvdaQueryDriver : public appfw::CDispatchDriver {
public:
    CDvdaQueryDriver() : CDispatchDriver(appfw::Connect("Dirvale.DVDAQuery")) {}
};

} // namespace dirvale

// DVDA.Query: an interface that is published but reserved. Every member gives a fixed answer, and nothing is sent.
#pragma once

#include "automation/server/objects/dirvale_class.h"

namespace ole {

class CDvdaQuery final : public CDirvaleClass {
private:
    const DispatchTable& Members() const override;
};

} // namespace ole

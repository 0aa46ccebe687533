// Dirvale.Service: one service. Only its attributes can be changed here; the service modules do the rest.
#pragma once

#include "automation/server/objects/dirvale_class.h"

namespace ole {

class CDirvaleService final : public CDirvaleClass {
private:
    const DispatchTable& Members() const override;

    Status Bind(const std::string& name);
    Status ReadService();
};

} // namespace ole

// The wrapper of Dirvale.Service.
#pragma once

#include "automation/client/object_driver.h"

namespace dirvale {

/// It only reads, attributes apart: CommitChanges and Renew do nothing.
class CDirvaleServiceDriver : public CObjectDriver<kServiceClass> {
public:
    std::string ServiceName() const { return GetText("ServiceName"); }
    /// Binds the object and reads the service.
    void SetServiceName(std::string_view name) { Put("ServiceName", name); }
};

} // namespace dirvale

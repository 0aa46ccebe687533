// The wrapper of Dirvale.ServerEnumeration.
#pragma once

#include "automation/client/object_driver.h"

namespace dirvale {

class CDvServerEnumerationDriver : public appfw::CConnector<kServerEnumerationClass> {
public:
    /// Empty when the driver is.
    appfw::ComPtr<IEnumVARIANT> NewEnum() const;
    /// The bare names of all servers, in the directory's order. Throws appfw::COleException when the listing fails;
    /// the low word of its code is then the status, if a session could not be started.
    std::vector<std::string> Names() const;
};

} // namespace dirvale
